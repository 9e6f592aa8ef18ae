/*
 * Makes the tutorial's interface types known to the engine in a single call, which also tells the
 * timelines what may end them and adds the check of the lessons to the content checks. It creates
 * no objects and keeps no state of its own.
 */
#include "game/tutorial/ui/tutorial_ui_types.h"

#include "engine/content/content_checks.h"
#include "engine/types/type_info.h"
#include "game/match/flow/match_messages.h"
#include "game/meta/chests/opening/chest_messages.h"
#include "game/tutorial/model/tutorial_messages.h"
#include "game/tutorial/ui/engine/lessons_check.h"
#include "game/tutorial/ui/engine/tutorials_manager.h"
#include "game/tutorial/ui/lessons/event_dispatcher.h"
#include "game/tutorial/ui/lessons/gameplay_trigger_example.h"
#include "game/tutorial/ui/looks/animation_anchors.h"
#include "game/tutorial/ui/looks/battle_progress_widget.h"
#include "game/tutorial/ui/looks/button_highlight.h"
#include "game/tutorial/ui/looks/dimmed_page.h"
#include "game/tutorial/ui/looks/disable_during_tutorial.h"
#include "game/tutorial/ui/looks/first_comet_hint.h"
#include "game/tutorial/ui/looks/gesture_manager.h"
#include "game/tutorial/ui/looks/health_bar_listener.h"
#include "game/tutorial/ui/looks/popups.h"
#include "game/tutorial/ui/looks/seen_while_uncovered.h"
#include "game/tutorial/ui/looks/spotlighter.h"
#include "game/tutorial/ui/looks/tooltips.h"
#include "game/widgets/display/timelines/timeline_manager.h"

// What the hands of tutorial/guide may wait for.
static constexpr QM::Message<> c_endsOfHands[] = {Messages::OnFTUE_CardUsed, Messages::OnFTUE_HideTooltip,
                                                  Messages::OnFTUE_HideTooltip_Large, Messages::OnCometUnlockSucceeded};

void RegisterTutorialUITypes() {
    // The array has static storage, so it stays valid after this call however long the timelines
    // refer to it. A further message that a hand should wait for belongs in that array.
    MetaAnimTimelineManager::SetCompletionMessages(c_endsOfHands);
    // The three calls differ only in the types they name. A new component or asset type of the
    // tutorial's interface needs its place in one of them, along with the include of its header.
    engine::TypeRegistry::Add<TutorialsManager, FTUE_EventDispatcher, FTUE_ButtonHighlightManager, FTUEGestureManager,
                              FirstCometHint>();
    engine::TypeRegistry::Add<UISpotlighter, TutorialPopupDefinition, TutorialTooltipReference, UIToolTip_Tutorial,
                              UISlowMoTutorial_Simple>();
    engine::TypeRegistry::Add<FTUE_ButtonHighlight, DimmedPage, FTUE_BattleProgressWidget, FTUE_Tooltip,
                              FTUE_Tooltip_Large, FTUE_HUDAnimationAnchors, FTUE_HealthBarListener,
                              DisableDuringTutorial, SeenWhileUncovered, TutorialGameplayTriggerExample>();
    // Only the function is handed over here. The lessons aren't checked during registration, so
    // this doesn't depend on their content being loaded already.
    engine::ContentChecks::Add(CheckLessons);
}
