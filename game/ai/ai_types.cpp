/*
 * Enters the classes of the computer opponent into the engine's type registry, after the match
 * types they build on. The single function does it in one pass: first the lower layer, then the
 * module name, then one Add per class. The long list of includes supplies the definitions of the
 * classes named there.
 */
#include "game/ai/ai_types.h"

#include "game/ai/opponent/ai_category_config.h"
#include "game/ai/opponent/ai_combo.h"
#include "game/ai/opponent/ai_definition.h"
#include "game/ai/opponent/ai_emote_state_machine.h"
#include "game/ai/opponent/appeal_map.h"
#include "game/ai/opponent/player_ai_controlled.h"
#include "game/ai/tasks/ai_cast_spells.h"
#include "game/ai/tasks/ai_choose_cards.h"
#include "game/ai/tasks/ai_control.h"
#include "game/ai/tasks/ai_play_cards.h"
#include "game/ai/tasks/bot.h"
#include "game/ai/tutorial/bot_script.h"
#include "game/ai/tutorial/player_scripted.h"
#include "game/ai/tutorial/waypoint_container.h"
#include "game/core/utilities/reflection_helper.h"
#include "game/match/match_types.h"

void RegisterAITypes() {
    // Runs before BeginModule, so that the module opened below is the current one when the classes
    // of this layer are added, whatever the lower layer opens for its own.
    RegisterMatchTypes();
    using engine::TypeRegistry;
    TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));
    // The list is alphabetical without regard to case, so a new class has one obvious place and a
    // missing one is easy to spot. It holds assets and components such as AIDefinition and
    // AppealMap. Plain records such as AICombo or CategorySettings, which are described as fields
    // of those, have no entry of their own.
    TypeRegistry::Add<AICategoryConfig>();
    TypeRegistry::Add<AIComboList>();
    TypeRegistry::Add<AIDefinition>();
    TypeRegistry::Add<AIEmotePersonalityConfig>();
    TypeRegistry::Add<AIEmoteStateMachine>();
    TypeRegistry::Add<AppealMap>();
    TypeRegistry::Add<ArtificialIntelligence_BehaviourTree>();
    TypeRegistry::Add<ArtificialIntelligenceBase>();
    TypeRegistry::Add<BotScript>();
    TypeRegistry::Add<BT_Corvane_AI_AbstractCardSelector>();
    TypeRegistry::Add<BT_Corvane_AI_AbstractSpellCaster>();
    TypeRegistry::Add<BT_Corvane_AI_AimSpell>();
    TypeRegistry::Add<BT_Corvane_AI_BaseState>();
    TypeRegistry::Add<BT_Corvane_AI_CheckGeneralAbilityTimer>();
    TypeRegistry::Add<BT_Corvane_AI_CheckGeneralAbilityTrigger>();
    TypeRegistry::Add<BT_Corvane_AI_ChooseCardsAndPositionForCombo>();
    TypeRegistry::Add<BT_Corvane_AI_ChooseCardSingle>();
    TypeRegistry::Add<BT_Corvane_AI_ChooseSpell>();
    TypeRegistry::Add<BT_Corvane_AI_IsAbilityGeneralQueued>();
    TypeRegistry::Add<BT_Corvane_AI_PickACard>();
    TypeRegistry::Add<BT_Corvane_AI_PlayCards>();
    TypeRegistry::Add<BT_Corvane_AI_RebuildAppealMap>();
    TypeRegistry::Add<BT_Corvane_AI_ReleaseActionLock>();
    TypeRegistry::Add<BT_Corvane_AI_SetPositionToPlayCard>();
    TypeRegistry::Add<BT_Corvane_AI_SortCombos>();
    TypeRegistry::Add<BT_Corvane_AI_TrimCombos>();
    TypeRegistry::Add<BT_Corvane_AI_TryClaimActionLock>();
    TypeRegistry::Add<BT_Corvane_AI_UseGeneralAbility>();
    TypeRegistry::Add<BT_Corvane_AI_WaitForGeneralAbilityResource>();
    TypeRegistry::Add<BT_Corvane_AI_WaitForReassess>();
    TypeRegistry::Add<BT_Corvane_AI_WaitForResources>();
    TypeRegistry::Add<BT_Corvane_AI_WaitUntilInGameplay>();
    // The tree nodes come in two families with separate base states, and the prefix keeps them
    // apart in the order: BT_Corvane_AI above, BT_Corvane_Bot from here on.
    TypeRegistry::Add<BT_Corvane_Bot_AdvanceToNextStage>();
    TypeRegistry::Add<BT_Corvane_Bot_BaseState>();
    TypeRegistry::Add<BT_Corvane_Bot_CheckForAnyStages>();
    TypeRegistry::Add<BT_Corvane_Bot_CheckForInterruptAdvanceEnabled>();
    TypeRegistry::Add<BT_Corvane_Bot_CheckForIsLoopingEnabled>();
    TypeRegistry::Add<BT_Corvane_Bot_ChooseUnitAndWaypoint>();
    TypeRegistry::Add<BT_Corvane_Bot_PlaceUnitAtWaypoint>();
    TypeRegistry::Add<BT_Corvane_Bot_TriggerGeneralAbility>();
    TypeRegistry::Add<BT_Corvane_Bot_WaitForAdvanceStageInterval>();
    TypeRegistry::Add<BT_Corvane_Bot_WaitForAdvanceStageTrigger>();
    TypeRegistry::Add<Player_AIControlled>();
    TypeRegistry::Add<Player_Scripted>();
    TypeRegistry::Add<WaypointContainer>();
}
