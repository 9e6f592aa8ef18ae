/*
 * Lists the component and data classes of the battle HUD and the results screen in the engine's
 * type registry. One function makes all the registrations, in groups that largely follow the
 * folders of the battle view. A new class that content is to name needs its header included above
 * and an entry in one of the lists.
 */
#include "game/battleview/hud_types.h"

#include "engine/types/type_info.h"
#include "game/battleview/bars/bar.h"
#include "game/battleview/bars/bar_config.h"
#include "game/battleview/bars/bar_manager.h"
#include "game/battleview/bars/combat_text.h"
#include "game/battleview/bars/health_bar.h"
#include "game/battleview/bars/world_tracking.h"
#include "game/battleview/emotes/art.h"
#include "game/battleview/emotes/emote.h"
#include "game/battleview/emotes/panels.h"
#include "game/battleview/hand/action_bar.h"
#include "game/battleview/hand/action_button.h"
#include "game/battleview/hand/bonus_card_sequence.h"
#include "game/battleview/hand/card.h"
#include "game/battleview/hand/general_ability_button.h"
#include "game/battleview/hand/placement_unit_info.h"
#include "game/battleview/hand/resource_bar.h"
#include "game/battleview/hud/aspect_scaler.h"
#include "game/battleview/hud/game_mode.h"
#include "game/battleview/hud/hud.h"
#include "game/battleview/hud/player_panel.h"
#include "game/battleview/notices/banners.h"
#include "game/battleview/notices/connection.h"
#include "game/battleview/notices/intro.h"
#include "game/battleview/notices/messages.h"
#include "game/battleview/results/panel.h"
#include "game/battleview/results/rewards.h"
#include "game/battleview/results/victory_point_animator.h"
#include "game/battleview/score/capture_bar.h"
#include "game/battleview/score/capture_counter.h"
#include "game/battleview/score/victory_points.h"
#include "game/battleview/toolbar/buttons.h"
#include "game/battleview/toolbar/replay_controls.h"
#include "game/battleview/toolbar/timer.h"
#include "game/battleview/toolbar/toolbar.h"
#include "game/meta/chests/records/comet_definition.h"
#include "game/meta/chests/records/gacha_reward_data.h"

// Has to run before content that names one of these classes is loaded. The name for content is the
// string that a class passes in its Describe, as HUDIntro does, so it is separate from the C++
// identifier and has to be kept when a class is renamed.
void RegisterHUDTypes() {
    // Parts are listed beside the wholes they belong to, such as the segment beside the resource
    // bar, because content names each class for itself.
    engine::TypeRegistry::Add<HUDCard, HUDActionButton, HUDActionBar, HUDBonusCardSequence, HUDBurnCard,
                              HUDResourceBarSegment, HUDResourceBar, HUDResource,
                              GeneralAbilityButtonMaterialController, HUDGeneralAbilityButton, HUDGeneralWounds,
                              HUDPlacementUnitInfo>();
    // UnitInfoBarConfig is listed with the bars although it is named as a configuration: the
    // registry takes more than the visible pieces.
    engine::TypeRegistry::Add<UnitInfoBarConfig, HUDTrackWorldPosition, HUDUnitInfoBarInline, HUDBarBase,
                              HUDUnitInfoBar, HUDHealthSubBar, HUDHealthBar, HUDBarManager, HUDCombatText>();
    // The general art class and its icon and phrase variants each have an entry of their own.
    engine::TypeRegistry::Add<HUDEmoteArt, HUDEmoteArt_Icon, HUDEmoteArt_Phrase, HUDEmote, HUDEmoteActive,
                              HUDEmotePickable, HUDEmotesActivePanel, HUDEmotesPickerPanel>();
    // The reward and comet data come from the chest records outside the battle view, but are
    // registered in the same call.
    engine::TypeRegistry::Add<HUD, HUDGameMode, HUDGameModeStandard, HUDGameModeReplay, HUDGameModeReparenter,
                              HUDAspectScaler, HUDPlayer, HUDDebugTargettingInfo, GachaRewardData,
                              CometDefinitionsData>();
    // HUDAbilityWarnings holds references to HUDAbilityWarning objects, so both classes are
    // listed, the single notice as well as its owner.
    engine::TypeRegistry::Add<HUDMessages, HUDIntro, HUDIntroArenaInfo, HUDIntroPlayerName, HUDNetworkError,
                              HUDHideIfDisconnected, HUDResumeGameFadeToBlack, HUDAbilityWarning, HUDAbilityWarnings,
                              HUDExtraPowerController>();
    // Each button class is listed separately, so content can choose the behaviour of a button by
    // its class.
    engine::TypeRegistry::Add<HUDTimer, HUDToolbar, HUDToolbarButton, HUDExitButton, HUDArButton, HUDEnvButton,
                              HUDToggleButton, HUDPhotoButton, HUDMicButton, HUDRecButton, HUDToolbarReplayControls>();
    engine::TypeRegistry::Add<HUDCaptureBarSegment, HUDCaptureBar, HUDCaptureSparkles, HUDCaptureCounter,
                              HUDAnimatedVictoryPoint, HUDVictoryPoints>();
    // The results are registered together with the HUD, so one call to this function covers both.
    engine::TypeRegistry::Add<GameResultsCurrencyReward, GameResultsGachaReward, GameResultsRankPointsReward,
                              ResultsScreenAnimatedValues, ResultsScreenGachaImpactTrigger,
                              GameResultsVictoryPointAnimator, GameResultsUIPanel>();
}
