/*
 * Translates events of the game into the named messages that lessons wait for, and holds the
 * helpers that lessons share for dialogs, timelines, highlights and routines. One set of listeners
 * lives from creation on and decides whether the object is enabled; the other is filled on
 * enabling and stopped on disabling, so translation ends with the tutorial. The handlers answer
 * mostly through SendTutorialMessage, whose message comes back to OnTutorialMessage, where one
 * name can lead to others. Highlights pass through an optional input lock and get a default
 * completion before they reach the highlight manager.
 */
#include "game/tutorial/ui/lessons/event_dispatcher.h"

#include "engine/time/clock.h"
#include "engine/types/enum_table.h"
#include "game/battleview/hand/bonus_card_sequence.h"
#include "game/core/services/tutorial_progress.h"
#include "game/frontend/deck/deck_screen.h"
#include "game/frontend/pages/messages.h"
#include "game/match/flow/match_messages.h"
#include "game/player/catalogue/unit_definition.h"
#include "game/player/ui/levels/upgrade_dialog.h"
#include "game/sim/host/match_player.h"
#include "game/tutorial/model/tutorial_messages.h"
#include "game/tutorial/ui/looks/gesture_manager.h"
#include "game/tutorial/ui/payloads/payloads.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/units/health/lockstep_attackable.h"

void FTUE_EventDispatcher::Describe(engine::TypeBuilder<FTUE_EventDispatcher>& type) {
    type.Class<Singleton>("FTUE_EventDispatcher");
    // The two templates are filled in from outside the code. DimAllBut leaves the page bright if
    // either is missing.
    ENGINE_FIELDS(m_backgroundFadeTemplate, m_frontEndCardMaskCutout);
}

// --- What happens

void FTUE_EventDispatcher::OnCreated() {
    OnAwake(this);
    // Kept apart from m_translating, as it must be heard while the object is disabled: this
    // message can enable it again.
    m_listening.To(Messages::OnTutorialProgressInitialized, this, &FTUE_EventDispatcher::UpdateEnabledState);
}
void FTUE_EventDispatcher::UpdateEnabledState() {
    SetEnabled(!TutorialProgress::Get().IsLastSetComplete());
}
void FTUE_EventDispatcher::OnEnabled() {
    // Everything that is translated goes into m_translating, so that the single Stop in OnDisabled
    // ends it all. A listener put into m_listening would go on after the tutorial is complete.
    m_translating.To(Messages::OnRequestTriggerTutorial, this, &FTUE_EventDispatcher::OnTutorialMessage);
    m_translating.To(Messages::OnDialogClosed, this, &FTUE_EventDispatcher::OnDialogClosed);
    m_translating.To(Messages::OnUnitKilledByOpponent, this, &FTUE_EventDispatcher::OnUnitKilled);
    m_translating.To(Messages::OnRiftdoorCardShown, this, &FTUE_EventDispatcher::OnRiftdoorCardShown);
    m_translating.To(Messages::OnDeckScreenCardAdded, this, &FTUE_EventDispatcher::OnDeckScreenCardAdded);
    m_translating.To(Messages::OnDailyQuestClaimed, this, &FTUE_EventDispatcher::OnDailyQuestClaimed);
    m_translating.To(Messages::OnUpgradeComplete, this, &FTUE_EventDispatcher::OnUpgradeComplete);
    m_translating.To(Messages::OnFTUE_Completed, this, &FTUE_EventDispatcher::OnFTUECompleted);
}

void FTUE_EventDispatcher::SendTutorialMessage(const std::string& messageName) {
    QM::Messaging::Dispatch(Messages::OnRequestTriggerTutorial, messageName);
}
// Hears its own messages too, since SendTutorialMessage dispatches what this listens to. That
// doesn't loop, because the names sent from here differ from those tested: "EnterFrontend" leads
// to "OnEnterFrontendOrCloseDialog", which matches no branch.
void FTUE_EventDispatcher::OnTutorialMessage(const std::string& message) {
    if (message == "EnterFrontend") {
        SendTutorialMessage(c_onEnterFrontendOrCloseDialog);
        SendTutorialMessage(c_onEnterFrontendOrRenameTutorialComplete);
    } else if (message == "EnterCometScreen") {
        SendTutorialMessage(c_onEnterCometScreenOrCompleteRushTutorial);
    } else if (message == "EnterQuestsScreen") {
        SendTutorialMessage(c_onEnterQuestsScreen);
    }
}
void FTUE_EventDispatcher::OnDialogClosed(const DialogInstancePtr& /*dialog*/) {
    // In a chain of dialogs only the last one to close counts: while another is active or queued,
    // nothing is sent. The time below is noted for each.
    if (!UIDialogManager::Instance()->IsDialogActiveOrQueued()) SendTutorialMessage(c_onEnterFrontendOrCloseDialog);
    m_lastDialogTime = engine::Clock::SinceStart();
}
void FTUE_EventDispatcher::OnUnitKilled(LockstepEntityReference* unit) {
    const LockstepEntity* const killed = unit->IsValid() ? unit->Entity() : nullptr;
    const UnitDefinition* const definition = killed ? killed->GetUnitDefinition() : nullptr;
    // Passes over units without a definition or a player, and those of other players. The message
    // carries the name of the unit's type, not its id.
    if (definition && killed->Player() && killed->Player()->IsLocalPlayer())
        Messaging::Dispatch(Messages::OnTutorial_PlayerUnitWasKilled,
                            std::string(engine::EnumName(definition->Type())));
}
void FTUE_EventDispatcher::OnRiftdoorCardShown(const std::string& /*text*/) {
    SendTutorialMessage("RiftdoorCardShown");
}
void FTUE_EventDispatcher::OnDeckScreenCardAdded(const std::string& /*cardId*/) {
    SendTutorialMessage("DeckScreenCardAdded");
}
void FTUE_EventDispatcher::OnDailyQuestClaimed(const std::string& questId) {
    if (questId == "ftueWin") SendTutorialMessage("QuestClaimTutorialComplete");
}
// Sent for each completed request, without a look at the method or at whether the level rose.
void FTUE_EventDispatcher::OnUpgradeComplete(UpgradeMethod /*method*/) {
    SendTutorialMessage("OnUnitUpgraded");
}

// --- What lessons share

void FTUE_EventDispatcher::Run(const TutorialStep& step, const std::string& name, engine::Routine routine) {
    // The routine is moved into the list of the step's set, where it can be taken back by this
    // name like anything else the lesson switched on.
    step.ContainingSet().WhatIsOn().Run(name, *this, std::move(routine));
}

const DialogDefinition_Base<>* FTUE_EventDispatcher::TryGetDialogDefinition(const std::string& dialogName) {
    if (dialogName.empty()) return nullptr;
    const DialogDefinitionAsset_Base* const asset = UIDialogManager::FindDefinitionByName(dialogName);
    return asset ? &asset->DefinitionBase() : nullptr;
}
DialogInstancePtr FTUE_EventDispatcher::ShowDialog(const std::string& dialogName, DialogResultCallback callback) {
    if (const DialogDefinition_Base<>* const definition = TryGetDialogDefinition(dialogName))
        return UIDialogManager::Instance()->EnqueueDialog_FromDef(*definition, std::move(callback));
    // The callback runs before this returns, with no choice made, so a lesson that waits for an
    // answer isn't left waiting for a dialog that never opens.
    if (callback) callback(std::nullopt);
    return nullptr;
}
void FTUE_EventDispatcher::PlayTimeline(const std::string& timelineId) {
    FTUEGestureManager::PlayTimeline(timelineId);
}
void FTUE_EventDispatcher::StopTimeline(const std::string& timelineId) {
    FTUEGestureManager::StopTimeline(timelineId);
}
void FTUE_EventDispatcher::Debug_StopActiveChecks() {
    // The handle is emptied as it is handed over, so a second call finds nothing left to stop.
    StopRoutine(std::exchange(m_retryBattleRoutine, {}));
    StopRoutine(std::exchange(m_playCardsReminderRoutine, {}));
    Messaging::Dispatch(Messages::OnSetPauseOnFinishingGame, "false");  // which waits for them
}

// --- Highlights

namespace {

// Holds only a weak link to this run of the step. A press that comes after the run is gone does
// nothing.
HighlightActionComplete CompletionOf(TutorialStep& step) {
    return [run = step.ThisRun()](FTUE_ButtonHighlight&) {
        if (const std::shared_ptr<TutorialStep> ended = run.lock()) ended->MarkStepCompleteIfDefault();
    };
}
// Only the first tag takes presses, even if several are highlighted. A flag that can't be read
// counts as no. The undo is tied to the step here, not put directly into the set's list as the
// deck lessons do.
void LockInputIfAsked(TutorialStep& step, const std::vector<std::string>& uiTagNames, const std::string& lockInput) {
    if (!PayloadText::Flag(lockInput).value_or(false) || uiTagNames.empty()) return;
    PointerInputModule_QM::RestrictInputToTag(uiTagNames.front());
    step.SwitchOn("tags", &PointerInputModule_QM::ClearTagInputRestrictions);
}

}  // namespace

void FTUE_EventDispatcher::HighlightButtonPulse(TutorialStep& step, const std::vector<std::string>& uiTagNames,
                                                const std::string& lockInput, HighlightActionComplete onComplete) {
    LockInputIfAsked(step, uiTagNames, lockInput);
    // A callback from the caller takes the place of the default, so the caller then has to end the
    // step itself.
    if (!onComplete) onComplete = CompletionOf(step);
    FTUE_ButtonHighlightManager::Instance()->AddHighlight(step, HighlightType::Pulse, uiTagNames, onComplete, false);
}
void FTUE_EventDispatcher::HighlightButtonTap(TutorialStep& step, const std::vector<std::string>& uiTagNames,
                                              const std::string& lockInput, const std::string& overwriteUISort) {
    LockInputIfAsked(step, uiTagNames, lockInput);
    HighlightButtonTap(step, uiTagNames, {}, PayloadText::Flag(overwriteUISort).value_or(false), true);
}
void FTUE_EventDispatcher::HighlightButtonTap(TutorialStep& step, const std::vector<std::string>& uiTagNames,
                                              HighlightActionComplete onComplete, bool overwriteUISort,
                                              bool completeIfDefault) {
    // With neither a callback nor the default, a press on the highlight has no effect on the step.
    // DragGuide relies on that while it asks for a hold.
    if (!onComplete && completeIfDefault) onComplete = CompletionOf(step);
    FTUE_ButtonHighlightManager::Instance()->AddHighlight(step, HighlightType::Tap, uiTagNames, onComplete,
                                                          overwriteUISort);
}
