#include "game/match/match_types.h"

#include "game/abilities/abilities_types.h"
#include "game/core/utilities/reflection_helper.h"
#include "game/match/arena/arena.h"
#include "game/match/arena/arena_definition_data.h"
#include "game/match/arena/arena_entity_selector.h"
#include "game/match/arena/arena_grid.h"
#include "game/match/arena/arena_selector.h"
#include "game/match/arena/capture_point.h"
#include "game/match/arena/layer_helper.h"
#include "game/match/arena/spawn_point.h"
#include "game/match/arena/spawn_unit_component.h"
#include "game/match/arena/spawn_units_from_timeline.h"
#include "game/match/arena/spawn_zone.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_config_conditional_enable.h"
#include "game/match/flow/match_configuration.h"
#include "game/match/flow/match_controller.h"
#include "game/match/placement/aiming_meshes.h"
#include "game/match/placement/area_indicator.h"
#include "game/match/placement/hud.h"
#include "game/match/placement/indicator_aiming_cone.h"
#include "game/match/placement/indicator_rounded_box.h"
#include "game/match/placement/toggle_object_for_valid_position.h"
#include "game/match/players/battle_cheat.h"
#include "game/match/players/player_deck.h"
#include "game/match/players/player_input_handler.h"
#include "game/match/players/team_colors.h"
#include "game/match/players/unit_ai_data.h"
#include "game/match/surroundings/match_monitor.h"
#include "game/match/territory/territory_manager.h"

void RegisterMatchTypes() {
    RegisterAbilitiesTypes();
    using engine::TypeRegistry;
    TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));
    TypeRegistry::Add<AimingArrowMesh>();
    TypeRegistry::Add<AimingBoxMesh>();
    TypeRegistry::Add<AimingConeMesh>();
    TypeRegistry::Add<AimingRangeMesh>();
    TypeRegistry::Add<AreaIndicator>();
    TypeRegistry::Add<Arena>();
    TypeRegistry::Add<ArenaDefinitionData>();
    TypeRegistry::Add<ArenaEntitySelector>();
    TypeRegistry::Add<ArenaGrid>();
    TypeRegistry::Add<ArenaSelector>();
    TypeRegistry::Add<CapturePoint>();
    TypeRegistry::Add<GameManager>();
    TypeRegistry::Add<LayerHelper>();
    TypeRegistry::Add<LockstepAction_BattleCheat>();
    TypeRegistry::Add<MatchConfigConditionalEnable>();
    TypeRegistry::Add<MatchConfigurationLibrary>();
    TypeRegistry::Add<MatchConfigurationSerializable>();
    TypeRegistry::Add<MatchController>();
    TypeRegistry::Add<MatchMonitorProvider>();
    TypeRegistry::Add<PlacementHUD>();
    TypeRegistry::Add<PlacementIndicatorAimingCone>();
    TypeRegistry::Add<PlacementIndicatorRoundedBox>();
    TypeRegistry::Add<Player>();
    TypeRegistry::Add<PlayerDeck>();
    TypeRegistry::Add<PlayerInputHandler>();
    TypeRegistry::Add<PlayerTerritory>();
    TypeRegistry::Add<SpawnPoint>();
    TypeRegistry::Add<SpawnPointEnvUnit>();
    TypeRegistry::Add<SpawnPointGeneral>();
    TypeRegistry::Add<SpawnUnitComponent>();
    TypeRegistry::Add<SpawnUnitsFromTimeline>();
    TypeRegistry::Add<SpawnZone>();
    TypeRegistry::Add<TeamColors>();
    TypeRegistry::Add<TerritoryGrid>();
    TypeRegistry::Add<TerritoryManager>();
    TypeRegistry::Add<ToggleObjectForValidPosition>();
    TypeRegistry::Add<UnitAIData>();
}
