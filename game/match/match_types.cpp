#include "game/match/match_types.h"

#include "game/abilities/abilities_types.h"
#include "game/core/reflection_helper.h"
#include "game/match/aiming_meshes.h"
#include "game/match/area_indicator.h"
#include "game/match/arena.h"
#include "game/match/arena_definition_data.h"
#include "game/match/arena_entity_selector.h"
#include "game/match/arena_grid.h"
#include "game/match/arena_selector.h"
#include "game/match/capture_point.h"
#include "game/match/game_manager.h"
#include "game/match/layer_helper.h"
#include "game/match/match_config_conditional_enable.h"
#include "game/match/match_configuration.h"
#include "game/match/match_controller.h"
#include "game/match/match_monitor.h"
#include "game/match/placement_hud.h"
#include "game/match/placement_indicator_aiming_cone.h"
#include "game/match/placement_indicator_rounded_box.h"
#include "game/match/player_deck.h"
#include "game/match/player_input_handler.h"
#include "game/match/spawn_point.h"
#include "game/match/spawn_unit_component.h"
#include "game/match/spawn_units_from_timeline.h"
#include "game/match/spawn_zone.h"
#include "game/match/team_colors.h"
#include "game/match/territory_manager.h"
#include "game/match/toggle_object_for_valid_position.h"
#include "game/match/unit_ai_data.h"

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
