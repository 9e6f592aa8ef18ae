// What steps can do and what can end them in any game: the kinds of TutorialsManager_QM.
#include <memory>
#include <utility>

#include "engine/time/clock.h"
#include "game/audio/playback/audio_controller.h"
#include "game/core/services/time_manager.h"
#include "game/core/text/text_format.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/tutorial/model/tutorial_messages.h"
#include "game/tutorial/model/tutorials_manager.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/input/button_handler.h"
#include "game/ui/panels/panel.h"

using QM::TimeManager;

namespace {

// Anything else means no, also an empty text, "1" or "True", since case counts.
bool SaysYes(const std::string& text) {
    return text == "yes" || text == "true" || text == "t" || text == "y";
}

// The game stands still until a popup is closed, or dropped unseen, whatever becomes of the step that showed it.
struct StillForPopup {
    StillForPopup() { TimeManager::Instance()->Pause(true); }
    // A copy would end the pause a second time for a single start.
    StillForPopup(const StillForPopup&) = delete;
    StillForPopup& operator=(const StillForPopup&) = delete;
    ~StillForPopup() {
        if (TimeManager::IsInstanceValid()) TimeManager::Instance()->Pause(false);
    }
};

}  // namespace

// The sound plays whatever the kind, also for a step without payload. The tooltip, dialog and
// message kinds read two entries of the data and the HUD message one, so steps of these kinds must
// have them.
void TutorialsManager_QM::InvokeTutorialStepPayload(TutorialStep& step) {
    if (!step.AudioToPlay().empty()) AudioController::Play(step.AudioToPlay());
    const std::vector<std::string>& data = step.PayloadData();
    switch (PayloadType_QM(step.PayloadType())) {
        case PayloadType_QM::SimpleTutorialPopup:
            return Payload_SimplePopup(step, step.PayloadLinkedObject());
        case PayloadType_QM::UIButtonHighlightWithTooltip:
            return Payload_ButtonTooltip(step, data[0], data[1]);
        case PayloadType_QM::GameplayTutorial_Dialog:
            return Payload_GameplayTutorialDialog(step, data[0], SaysYes(data[1]));
        case PayloadType_QM::HUDMessage_Positioned:
            return Payload_HUDMessage_Positioned(step, data[0]);
        case PayloadType_QM::DispatchMessage:
            return Payload_DispatchMessage(step, data[0], data[1]);
        case PayloadType_QM::NoPayload:
        case PayloadType_QM::UIHighlight:
            return;
    }
}

void TutorialsManager_QM::Payload_SimplePopup(TutorialStep& step, engine::Asset* dialogObject) {
    const auto* const dialog = dynamic_cast<DialogDefinitionAsset_Base*>(dialogObject);
    if (!dialog) return;
    // Shared, so that the callback can be copied although StillForPopup can't; the pause ends with
    // the last copy. Outside gameplay the pointer stays null and nothing is paused.
    auto still = GetIsInGameplay() ? std::make_shared<StillForPopup>() : nullptr;
    // The callback doesn't keep the run alive: if the run is gone by the time the popup closes, no
    // step is marked.
    auto onClosed = [still = std::move(still), run = step.ThisRun()](const DialogChoice&) mutable {
        // Let go before the step is marked complete, so that whatever this sets off doesn't begin
        // under this popup's pause.
        still.reset();
        if (const std::shared_ptr<TutorialStep> ended = run.lock()) ended->MarkStepCompleteIfDefault();
    };
    UIDialogManager::Instance()->EnqueueDialog_FromDef(dialog->DefinitionBase(), std::move(onClosed));
}

void TutorialsManager_QM::Payload_ButtonTooltip(TutorialStep& step, const std::string& tutorialTooltipID,
                                                const std::string& buttonID) {
    // With an id, this button alone is allowed, and a click on it ends a step that ends by
    // default. With an empty id no limit is set here, and a click on any button ends it.
    if (!buttonID.empty()) ButtonHandler::SetAllowedButtonIDs({buttonID});
    // What the step puts up is handed to it together with the call that takes it down again.
    step.SwitchOn("buttons", &ButtonHandler::ClearLimitations);
    QM::Messaging::Dispatch(Messages::OnRequestShowTutorialPopup, tutorialTooltipID);
    step.SwitchOn("tooltip", [tutorialTooltipID] {
        QM::Messaging::Dispatch(Messages::OnRequestHideTutorialPopup, tutorialTooltipID);
    });
    if (step.EndsByDefault()) SetupCompletion_UIButtonClicked(step, buttonID);
}

void TutorialsManager_QM::Payload_GameplayTutorialDialog(TutorialStep& step, const std::string& dialogDef,
                                                         bool freezeTime) {
    // The tap that ends the step by default may land on a button, which must not react to it.
    ButtonHandler::DisallowAllButtons();
    const bool freezes = GetIsInGameplay() && freezeTime;
    // If a freeze from before is still on, it isn't begun anew, but this step registers the call
    // that ends it all the same.
    if (freezes && !m_tutorialTimeSlower->IsActive()) {
        m_tutorialTimeSlower->Setup({.RampDownTime = 0.25f,
                                     .TimeScale = 0,
                                     .HoldTime = 0,
                                     .GotoZeroScale = true,
                                     .RampToZeroTime = 0,
                                     .RampToNormalTime = 0.25f});
        m_tutorialTimeSlower->Begin();
    }
    // If the name yields no dialog, there is nothing to close, but the freeze, the buttons and the
    // tap are still set up.
    if (const DialogInstancePtr dialog = UIDialogManager::Instance()->EnqueueDialog_ByName(dialogDef))
        step.SwitchOn("dialog", [dialog] { dialog->CloseNow(""); });
    if (freezes) step.SwitchOn("frozen time", [slower = m_tutorialTimeSlower] { slower->Abort(false); });
    step.SwitchOn("buttons", &ButtonHandler::ClearLimitations);
    if (step.EndsByDefault()) SetupCompletion_TapAnywhere(step);
}

void TutorialsManager_QM::Payload_GameplayTutorialHUDTooltip(TutorialStep& step, const std::string& tutorialTooltipID) {
    if (!GetHUDIsInstantiated()) return;
    QM::Messaging::Dispatch(Messages::OnRequestShowHUDTooltip, tutorialTooltipID);
    step.SwitchOn("HUD tooltip", [tutorialTooltipID] {
        QM::Messaging::Dispatch(Messages::OnRequestHideHUDTooltip, tutorialTooltipID);
    });
    if (step.EndsByDefault()) SetupCompletion_TapAnywhere(step);
}

void TutorialsManager_QM::Payload_HUDMessage_Positioned(TutorialStep& step, const std::string& quickTutMsgID) {
    QM::Messaging::Dispatch(Messages::OnRequestShowQuickBattleTutorialMessage, quickTutMsgID);
    CallLater(c_HUDMessage_Positioned_AudioMixerSnapshotDelay, [this] { TransitionToDefaultAudioMixerSnapshot(); });
    // Ends the step at once, whatever its completion type; the delayed change of sound comes after
    // it.
    step.MarkStepComplete(false);
}

void TutorialsManager_QM::Payload_DispatchMessage(TutorialStep& step, const std::string& messageName,
                                                  const std::string& messagePayload) {
    // The undoing is left to the set, not the step: a step that ends by default is complete as
    // soon as the message is sent, while the speech or the held end of the match has to outlast
    // it.
    SwitchedOn& whatIsOn = step.ContainingSet().WhatIsOn();
    if (messageName == Messages::OnRequestShowBattleTutorialDialog.id) {
        whatIsOn.Add("speech", [messagePayload] {
            QM::Messaging::Dispatch(Messages::OnRequestHideBattleTutorialDialog, messagePayload);
        });
    } else if (messageName == Messages::OnSetPauseOnFinishingGame.id) {
        whatIsOn.Add("held end of the match", [] { GameManager::Instance()->SetFinishHeldByTutorial(false); });
    }
    // Sent after the undoing is registered, so that this is in place whatever the listeners do.
    QM::Messaging::Dispatch(messageName, messagePayload);
    step.MarkStepCompleteIfDefault();
}

void TutorialsManager_QM::SetupTutorialStepCompletionListener(TutorialStep& step) {
    if (step.CompletionTriggerOverridden) return;
    // Read before the kind is known, so a step needs at least one entry of completion data, if
    // only an empty one, unless its trigger is overridden.
    const std::string& data = step.CompletionData().front();
    switch (CompletionType_QM(step.CompletionType())) {
        case CompletionType_QM::DismissAnyDialog:
            return SetupCompletion_DismissAnyDialog(step);
        case CompletionType_QM::TapAnywhere:
            return SetupCompletion_TapAnywhere(step);
        case CompletionType_QM::PressUIButton:
            return SetupCompletion_UIButtonClicked(step, data);
        case CompletionType_QM::TutorialMessage:
            return SetupCompletion_DatalessMessageSentToTutorials(step, data);
        case CompletionType_QM::PressC:
            return SetupCompletion_PressC(step);
        case CompletionType_QM::FE_PanelClosed:
            return SetupCompletion_FE_PanelClosed(step, data);
        case CompletionType_QM::Auto:
            return MARK_COMPLETED(step);
        case CompletionType_QM::WaitForTimer:
            return SetupCompletion_WaitForTimer(step, data);
        case CompletionType_QM::Default:
            return;  // the payload sees to it
    }
}

void TutorialsManager_QM::SetupCompletion_DismissAnyDialog(TutorialStep& step) {
    // No particular dialog is awaited, so the text is empty and the last argument lets any
    // through.
    Await(Messages::OnDialogClosed.id, step, {}, true);
}
void TutorialsManager_QM::SetupCompletion_TapAnywhere(TutorialStep& step) {
    // There is one slot, so a later step that ends with a tap takes the place of the former.
    m_endsWithTap = step.ThisRun();
}
void TutorialsManager_QM::SetupCompletion_UIButtonClicked(TutorialStep& step, const std::string& buttonID) {
    Await(Messages::OnButtonClicked_NonConsumed.id, step, buttonID, buttonID.empty());
}
void TutorialsManager_QM::SetupCompletion_DatalessMessageSentToTutorials(TutorialStep& step,
                                                                         const std::string& message) {
    // The awaited message is a general one, and its payload tells which step is meant.
    Await(Messages::OnRequestTriggerTutorial.id, step, message);
}
void TutorialsManager_QM::SetupCompletion_PressC(TutorialStep& step) {
    m_endsWithPressC = step.ThisRun();
}
void TutorialsManager_QM::Debug_PressC() {
    // The slot is emptied before the run is completed. A second press then does nothing, and a
    // step that starts meanwhile and waits for the same key keeps its own entry.
    CompleteRun(std::exchange(m_endsWithPressC, {}));
}
void TutorialsManager_QM::SetupCompletion_FE_PanelClosed(TutorialStep& step, const std::string& panelID) {
    Await(Messages::OnFEPanelClosed.id, step, panelID);
}
void TutorialsManager_QM::SetupCompletion_WaitForTimer(TutorialStep& step, const std::string& durationString) {
    // The data counts in seconds from now: "2.5", set when the clock shows 10, ends the wait at
    // 12.5.
    if (const auto seconds = QM::ParseNumber(durationString))
        m_waitTimerEnd = engine::Clock::SinceStartPrecise() + *seconds;
    m_endsWithTimer = step.ThisRun();
}
