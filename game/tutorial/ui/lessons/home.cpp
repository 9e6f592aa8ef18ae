// The lessons of FTUE_EventDispatcher at home and on the screens that open from there.
#include "game/frontend/home/home_screen.h"
#include "game/frontend/rank/info_widget.h"
#include "game/meta/chests/ui/opening/comet_screen.h"
#include "game/meta/progression/model/messages.h"
#include "game/meta/progression/ui/ladder/tier_progression_screen.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"
#include "game/tutorial/ui/lessons/event_dispatcher.h"
#include "game/tutorial/ui/lessons/listeners.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/dialogs/account_dialogs.h"

namespace {

constexpr const char* c_dragCometTimeline = "FTUE_Drag_Comet1";

// Without a ScreenManager the answer is no, so a routine that polls this goes on waiting instead
// of dereferencing null.
bool AreScreensAtRest() {
    return ScreenManager::Instance() && !ScreenManager::Instance()->IsActiveTransition();
}

// A dialog that goes with the lesson that opened it.
void CloseWithLesson(TutorialStep& step, const DialogInstancePtr& dialog) {
    // The action holds the dialog weakly and so doesn't keep it alive. Once its last owner has let
    // go of it, the lock fails and there is nothing to close.
    step.SwitchOn("dialog", [weak = std::weak_ptr(dialog)] {
        if (const DialogInstancePtr open = weak.lock()) open->CloseNow();
    });
}

// Turns the message into a flag that IntroduceTiers can poll. It hears only what is sent while it
// exists.
struct TierRevealListener : QM::MessageTarget {
    TierRevealListener() {
        listening.To(Messages::OnFTUETierRevealAnimationComplete, this, &TierRevealListener::OnComplete);
    }
    void OnComplete() { isComplete = true; }

    bool isComplete = false;
    QM::Listening listening;
};

}  // namespace

// --- The name

void FTUE_EventDispatcher::TriggerRenameTutorial(TutorialStep& step, const std::string& dialogName) {
    // A player who already has a name is asked nothing: the step ends at once with the same
    // tutorial message that Rename sends at its end, and OnPlayerDataRefreshed goes out as well.
    if (!PlayerManager::Player().HasName()) return Run(step, "rename", Rename(step, dialogName));
    step.MarkStepCompleteIfDefault();
    SendTutorialMessage(c_onEnterFrontendOrRenameTutorialComplete);
    Messaging::Dispatch(Messages::OnPlayerDataRefreshed);
}
// The name is taken by value because the routine outlives the call that starts it; a reference
// could dangle after the first wait.
engine::Routine FTUE_EventDispatcher::Rename(TutorialStep& step, std::string dialogName) {
    co_await engine::Until(&HomeScreen::IsAtRest);
    // Where ShowDialog gives no dialog, the request for a name follows without a speech.
    if (const DialogInstancePtr speech = ShowDialog(dialogName)) {
        CloseWithLesson(step, speech);
        co_await engine::Until([&speech] { return speech->IsCompleted(); });
    }
    const DialogInstancePtr dialog = DialogDefinition_RenamePlayer().EnqueueNow();
    CloseWithLesson(step, dialog);
    // Who closes it without a name can still choose one in the options.
    co_await engine::Until([&dialog] { return dialog->IsCompleted() || PlayerManager::Player().HasName(); });
    step.MarkStepCompleteIfDefault();
    SendTutorialMessage(c_onEnterFrontendOrRenameTutorialComplete);
}

// --- The ladder

void FTUE_EventDispatcher::ShowTiersIntroduction(TutorialStep& step) {
    Run(step, "tiers", IntroduceTiers(step));
}
engine::Routine FTUE_EventDispatcher::IntroduceTiers(TutorialStep& step) {
    // Asked anew at each use, since another screen may have come to the front during a wait. In
    // the first wait AreScreensAtRest stands before it, as that checks the ScreenManager which is
    // dereferenced here.
    const auto openLadder = [] {
        return dynamic_cast<TierProgressionScreen*>(ScreenManager::Instance()->CurrentScreen());
    };
    // Not out of a search for a match.
    co_await engine::Until([&] { return HomeScreen::IsAtRest() || (AreScreensAtRest() && openLadder()); });
    // Made before either way of starting the reveal, or a completion sent early would be missed
    // and the wait below could hang.
    const TierRevealListener reveal;
    if (TierProgressionScreen* const ladder = openLadder()) {
        ladder->PlayFTUETierUpTransition();
    } else {
        TierProgressionScreen::ShowTierChange(0, 1, true, StackInteraction::PushOnto);
        // One frame goes by before the check: were the transition to begin only then, the screens
        // would still seem at rest and the wait would end before the ladder is up.
        co_await engine::NextFrame{};
        co_await engine::Until(AreScreensAtRest);
    }
    // Leaving the ladder ends the wait as well, because the completion message may then never
    // come.
    co_await engine::Until([&] { return reveal.isComplete || !openLadder(); });
    // Runs however the wait ended, so the restrictions don't outlast a reveal that the player
    // walked away from.
    PointerInputModule_QM::ClearTagInputRestrictions();
    Messaging::Dispatch(Messages::OnFTUE_ShowInfoOverlayTierContent, "");
    step.MarkStepCompleteIfDefault();
}

// --- Comets

void FTUE_EventDispatcher::ShowCometRushTutorial(TutorialStep& step, const std::vector<std::string>& uiTagNames) {
    // The callback is empty: a tap on the highlighted button doesn't end the step, RushComet does.
    FTUE_ButtonHighlightManager::Instance()->AddHighlight(step, HighlightType::Tap, uiTagNames, {}, false);
    Run(step, "comet", RushComet(step));
}
// Until it has been opened: what it gives is needed next.
engine::Routine FTUE_EventDispatcher::RushComet(TutorialStep& step) {
    // The inventory decides, not a tap. While it is missing the wait goes on; once it holds no
    // match gacha that is unlocking or unlocked, the step completes, whichever way the player got
    // there.
    co_await engine::Until([] {
        const PlayerInventory* const inventory = std::as_const(PlayerManager::Player()).Inventory();
        return inventory && !inventory->AnyMatchWinGachaUnlockingOrUnlocked();
    });
    step.MarkStepCompleteIfDefault();
    SendTutorialMessage(c_onEnterCometScreenOrCompleteRushTutorial);
}

// The highlight may be asked for before the comet screen is open, as the manager keeps looking for
// the tags. The dragging hand has to wait for the screen itself.
void FTUE_EventDispatcher::ShowCometDragTutorial(TutorialStep& step, const std::vector<std::string>& uiTagNames) {
    FTUE_ButtonHighlightManager::Instance()->AddHighlight(step, HighlightType::Tap, uiTagNames, {}, false);
    Run(step, "comet", DragComet(step));
}
engine::Routine FTUE_EventDispatcher::DragComet(TutorialStep& step) {
    // The player may take long to open the screen, so this looks only every tenth of a second, and
    // asks for the ScreenManager again each time.
    while (!ScreenManager::Instance() || !ScreenManager::Instance()->IsScreenActive<CometScreen>())
        co_await engine::Seconds{0.1f};
    // Listening begins before the timeline, so a comet placed while the hand is just starting
    // counts.
    const CometPlacedListener comet;
    PlayTimeline(c_dragCometTimeline);
    step.SwitchOn("dragging hand", [this] { StopTimeline(c_dragCometTimeline); });
    co_await engine::Until([&comet] { return comet.isPlaced; });
    // The name must be the one given to SwitchOn above. The hand is dealt with before the step is
    // marked complete.
    step.ContainingSet().WhatIsOn().TakeBack("dragging hand");
    step.MarkStepCompleteIfDefault();
}

void FTUE_EventDispatcher::RequestNotificationsPermission(TutorialStep& step, const std::string& /*dialogName*/) {
    step.MarkStepCompleteIfDefault();
}
