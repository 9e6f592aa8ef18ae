/*
 * Drives the lessons by matching game messages against the steps of the tutorial sets. A message
 * goes through CheckTrigger_AllSteps, which begins steps, runs their payloads and sets up what
 * will end them; later messages, a tap or a timer end them through CompleteRun. Waiting steps are
 * kept as weak pointers to one run, so whatever comes after that run has ended does nothing. Until
 * the data is loaded and ready, no step begins and questions about completed sets are answered
 * with no. Data is loaded by BeginPerformOperation, after which PerformOperation polls taps and
 * the timer.
 */
#include "game/tutorial/model/tutorials_manager.h"

#include <algorithm>

#include "engine/base/process_state.h"
#include "engine/content/content.h"
#include "engine/device/input.h"
#include "engine/time/clock.h"
#include "game/audio/mix/audio_mixer_manager.h"
#include "game/online/session/game_server_backend.h"
#include "game/tutorial/model/tutorial_messages.h"
#include "game/ui/input/button_handler.h"
#include "game/ui/panels/panel.h"
#include "game/ui/ui_surroundings.h"

namespace {

// Kept in the process state and not in the manager, so the flag can be set and read while no
// manager exists.
struct ThisRun {
    bool isFirstBoot = false;
};

}  // namespace

void TutorialsManager_QM::Describe(engine::TypeBuilder<TutorialsManager_QM>& type) {
    type.Class<Provider>("QM.TutorialsManager_QM");
}

// Without a manager the answer is yes, so that callers don't wait for progress that nobody will
// load.
bool TutorialsManager_QM::HasValidData() {
    const engine::Ref<TutorialsManager_QM> manager = Instance();
    return !manager || manager->IsProgressKnown();
}
bool TutorialsManager_QM::IsFirstBoot() {
    return engine::ProcessState<ThisRun>().isFirstBoot;
}
void TutorialsManager_QM::SetIsFirstBoot(bool first) {
    engine::ProcessState<ThisRun>().isFirstBoot = first;
}

void TutorialsManager_QM::OnCreated() {
    Provider::OnCreated();
    SetupTriggerListeners();
    m_tutorialTimeSlower = sceneObject().AddComponent<TutorialTimeSlower>();
}
void TutorialsManager_QM::OnDestroyed() {
    CleanupTriggerListeners();
    // Withdraws only itself: BeginPerformOperation leaves a progress alone that was handed in
    // before, and that one must stay.
    if (&TutorialProgress::Get() == this) TutorialProgress::Set(nullptr);
    Provider::OnDestroyed();
}

// --- The data, and how far the player is

bool TutorialsManager_QM::ShouldRun() const {
    return GameServerBackend::IsSignedIn();
}
void TutorialsManager_QM::BeginPerformOperation() {
    // The load is started once per manager, however often the operation begins again.
    if (std::exchange(m_dataLoadWasStarted, true)) return;
    if (!TutorialProgress::IsHandedIn()) TutorialProgress::Set(this);  // nobody is taught before he has signed in
    LoadTutorialData();
    m_lastTutorialSet = FindSet(LastSetName());
}
void TutorialsManager_QM::LoadTutorialData() {
    if (!m_data) m_data = engine::Resources::Load<TutorialData_QM>("TutorialData");
    // Data that is ready is left as it is, so a reload has to unload it first, as
    // ReloadTutorialData does.
    if (!m_data || m_data->IsLoadedAndReady()) return;
    // Each set is initialised before the data as a whole; keep this order.
    for (TutorialSet* const set : m_data->TutorialSets()) set->Init(*m_data);
    m_data->Init();
}
void TutorialsManager_QM::ReloadTutorialData() {
    if (m_data) m_data->Unload();
    LoadTutorialData();
    // A timer started before the reload must not end a step afterwards.
    m_endsWithTimer.reset();
    m_waitTimerEnd.reset();
}

void TutorialsManager_QM::PerformOperation() {
    // While the connection popup is shown, neither taps nor the timer count. The timer's end isn't
    // moved, so if it passes meanwhile, the step ends at the first call after the popup has gone.
    if (!IsProgressKnown() || UIConnectionLostPopup::Get().IsShown()) return;
    // The member is emptied before the step is completed, because completing it can begin another
    // step that waits for a tap as well. Emptying it afterwards would lose that one.
    if (engine::Input::PointerPressed()) CompleteRun(std::exchange(m_endsWithTap, {}));
    if (m_waitTimerEnd && engine::Clock::SinceStartPrecise() > *m_waitTimerEnd) {
        m_waitTimerEnd.reset();
        CompleteRun(std::exchange(m_endsWithTimer, {}));
    }
}

// Goes by completion alone, whereas EarliestIncompleteSet asks CanStillRun, so the two can name
// different sets.
TutorialSet* TutorialsManager_QM::GetEarliestIncompleteSet() const {
    if (!m_data) return nullptr;
    const std::vector<TutorialSet*> sets = m_data->TutorialSets();
    const auto found = std::ranges::find(sets, false, &TutorialSet::IsComplete);
    return found == sets.end() ? nullptr : *found;
}
std::string TutorialsManager_QM::EarliestIncompleteSet() const {
    if (!m_data) return {};
    const std::vector<TutorialSet*> sets = m_data->TutorialSets();
    const auto found = std::ranges::find_if(sets, &TutorialSet::CanStillRun);
    return found == sets.end() ? std::string() : (*found)->ShortName();
}
TutorialSet* TutorialsManager_QM::FindSet(const std::string& shortName) const {
    if (!m_data) return nullptr;
    const std::vector<TutorialSet*> sets = m_data->TutorialSets();
    const auto found = std::ranges::find(sets, shortName, &TutorialSet::ShortName);
    return found == sets.end() ? nullptr : *found;
}
int TutorialsManager_QM::GetSetIDFromShortName(const std::string& shortName) const {
    const TutorialSet* const set = FindSet(shortName);
    return set ? set->UniqueSaveID() : -1;
}
// Compares ids as text, so "7" finds the set with id 7 and "07" finds none. An unknown id counts
// as not complete.
bool TutorialsManager_QM::IsTutorialSetComplete_bySaveID(const std::string& integerSaveID) const {
    if (!IsProgressKnown()) return false;
    const std::vector<TutorialSet*> sets = m_data->TutorialSets();
    const auto found = std::ranges::find(sets, integerSaveID,
                                         [](const TutorialSet* set) { return std::to_string(set->UniqueSaveID()); });
    return found != sets.end() && (*found)->IsComplete();
}
bool TutorialsManager_QM::IsTutorialSetComplete_byName(const std::string& shortName) const {
    const TutorialSet* const set = IsProgressKnown() ? FindSet(shortName) : nullptr;
    return set && set->IsComplete();
}
bool TutorialsManager_QM::IsLastSetComplete() const {
    return IsProgressKnown() && m_lastTutorialSet && m_lastTutorialSet->IsComplete();
}

// Looks from the back for the last complete set and ignores gaps before it. With five sets of
// which the first and third are complete, learnt is 3, and the steps of the fourth set, sets[3],
// are looked at. With none complete learnt is 0 and the first set is looked at. If the last set is
// complete, or there are no sets, allComplete is true.
TutorialsManager_QM::CompletionStatus TutorialsManager_QM::GetTutorialCompletionStatus() const {
    CompletionStatus status;
    if (!IsProgressKnown()) return status;
    const std::vector<TutorialSet*> sets = m_data->TutorialSets();
    const auto last = std::ranges::find(sets.rbegin(), sets.rend(), true, &TutorialSet::IsComplete);
    const auto learnt = static_cast<std::size_t>(sets.rend() - last);  // up to that one
    status.lastSetCompleted = static_cast<int>(learnt);
    status.lastStepCompleted = 0;
    status.allComplete = learnt == sets.size();
    if (status.allComplete) return status;

    // Stays only if no step of that set is complete. Otherwise the last complete step in the list
    // wins: with the steps at index 0 and 1 done, lastStepCompleted is 2.
    status.lastStepCompletedName = "Doing 1st step of set #" + std::to_string(learnt);
    for (const TutorialStep& step : sets[learnt]->Steps()) {
        if (!step.IsStepComplete()) continue;
        status.lastStepCompleted = step.StepIndex() + 1;
        status.lastStepCompletedName = step.Name();
    }
    return status;
}

// No set completes by itself here; a derived manager adds its own conditions and falls back on
// this answer.
bool TutorialsManager_QM::IsSetAutocompleteConditionComplete(const TutorialSet& /*set*/) const {
    return false;
}
void TutorialsManager_QM::CheckSetsForAutocompleteConditions() {
    if (!IsProgressKnown()) return;
    for (TutorialSet* const set : m_data->TutorialSets()) {
        // A set that is still locked stays incomplete even if its condition is met, and is looked
        // at again at the next call.
        if (!set->IsComplete() && IsSetAutocompleteConditionComplete(*set) && set->IsUnlocked())
            set->MarkComplete(false);
    }
}
std::string TutorialsManager_QM::WhatIsAwaited() const {
    if (!IsProgressKnown()) return "How far the player is isn't known yet.";
    std::string lines;
    for (TutorialSet* const set : m_data->TutorialSets()) {
        // The first incomplete step stands for its set. A set is listed if that step is in
        // progress or the set is unlocked and could begin it.
        const auto next = std::ranges::find(set->Steps(), false, &TutorialStep::IsStepComplete);
        if (set->IsComplete() || next == set->Steps().end() || !(next->IsStepInProgress() || set->IsUnlocked()))
            continue;
        lines += next->InWords();
        if (next->IsStepInProgress() && next->EndsByDefault())
            lines += " (" + m_data->GetDefaultCompletionString_Editor(next->PayloadType()) + ")";
        lines += '\n';
        for (const std::string& name : set->WhatIsOn().Names()) lines += "    on: " + name + '\n';
    }
    return lines.empty() ? "All is learnt." : lines;
}
void TutorialsManager_QM::Debug_ResetTutorialsData() {
    if (m_data) m_data->Debug_ResetProgress();
}
void TutorialsManager_QM::Debug_CompleteTutorials() {
    if (m_data) m_data->Debug_CompleteAll();
}

// --- What happens: first it begins steps, then it ends those that were waiting before

void TutorialsManager_QM::SetupTriggerListeners() {
    m_listening.To(Messages::OnFEPanelShown, this, &TutorialsManager_QM::OnFEPanelShown);
    m_listening.To(Messages::OnFEPanelClosed, this, &TutorialsManager_QM::OnFEPanelClosed);
    m_listening.To(Messages::OnDialogClosed, this, &TutorialsManager_QM::OnDialogClosed);
    m_listening.To(Messages::OnButtonClicked_NonConsumed, this, &TutorialsManager_QM::OnButtonClicked);
    m_listening.To(Messages::OnTutorialAdvance, this, &TutorialsManager_QM::OnTutorialAdvance);
    m_listening.To(Messages::OnRequestTriggerTutorial, this, &TutorialsManager_QM::OnRequestTriggerTutorial);
}

void TutorialsManager_QM::OnFEPanelShown(const std::string& panelId) {
    CheckTrigger_AllSteps(static_cast<int>(TriggerType_QM::FE_PanelShown), {panelId});
}
void TutorialsManager_QM::OnTutorialAdvance(int setId) {
    CheckTrigger_AllSteps(static_cast<int>(TriggerType_QM::Auto), {std::to_string(setId)});
}
void TutorialsManager_QM::Debug_PressZ() {
    CheckTrigger_AllSteps(static_cast<int>(TriggerType_QM::Debug_PressZ), {});
}
void TutorialsManager_QM::OnDialogClosed(const DialogInstancePtr& /*dialog*/) {
    // The waiting steps are taken out before new ones begin. Otherwise a step begun by this
    // closing dialog, and itself waiting for a dialog to close, would be ended by the same
    // message.
    const std::vector<AwaitedMessage> ended = TakeAwaited(Messages::OnDialogClosed.id, {});
    CheckTrigger_AllSteps(static_cast<int>(TriggerType_QM::DialogClosed), {});
    for (const AwaitedMessage& awaited : ended) CompleteRun(awaited.step);
}
void TutorialsManager_QM::OnRequestTriggerTutorial(const std::string& eventReference) {
    // The same order as for dialogs: a step that this message begins must wait for the next such
    // message to end.
    const std::vector<AwaitedMessage> ended = TakeAwaited(Messages::OnRequestTriggerTutorial.id, eventReference);
    CheckTrigger_AllSteps(static_cast<int>(TriggerType_QM::MessageSentToTutorials), {eventReference});
    for (const AwaitedMessage& awaited : ended) CompleteRun(awaited.step);
}
void TutorialsManager_QM::OnFEPanelClosed(const std::string& panelId) {
    CompleteThoseAwaiting(Messages::OnFEPanelClosed.id, panelId);
}
void TutorialsManager_QM::OnButtonClicked(const std::string& buttonId, ButtonHandler* /*button*/) {
    CompleteThoseAwaiting(Messages::OnButtonClicked_NonConsumed.id, buttonId);
}

// Each incomplete set may begin one step. It is virtual, so the handlers above also reach the
// triggers that a derived manager adds.
void TutorialsManager_QM::CheckTrigger_AllSteps(int trigger, const std::vector<std::string>& dataStrings) {
    if (!IsProgressKnown()) return;  // nothing begins that may be learnt already
    for (TutorialSet* const set : m_data->TutorialSets()) {
        if (set->IsComplete()) continue;
        TutorialStep* const step = set->CheckStepTriggers(trigger, dataStrings);
        if (!step) continue;
        // Taken before the payload runs, because a payload can complete its step at once. The
        // expired pointer then tells that there is nothing left to wait for.
        const std::weak_ptr<TutorialStep> run = step->ThisRun();
        InvokeTutorialStepPayload(*step);
        if (!run.expired()) SetupTutorialStepCompletionListener(*step);  // it may have ended already
    }
}

// The id is kept as a view, so it must come from something that outlives the wait, as the message
// constants do.
void TutorialsManager_QM::Await(std::string_view messageId, TutorialStep& step, const std::string& text,
                                bool takesAnyText) {
    m_awaited.push_back({messageId, text, takesAnyText, step.ThisRun()});
}
// Returns copies and removes the originals, so steps completed by the caller can add new waits
// without disturbing its loop. Waits whose run has ended are dropped along the way, whatever their
// message.
std::vector<TutorialsManager_QM::AwaitedMessage> TutorialsManager_QM::TakeAwaited(std::string_view messageId,
                                                                                  const std::string& text) {
    const auto ends = [&](const AwaitedMessage& awaited) {
        return awaited.id == messageId && (awaited.takesAnyText || awaited.text == text);
    };
    std::vector<AwaitedMessage> taken;
    std::ranges::copy_if(m_awaited, std::back_inserter(taken), ends);
    std::erase_if(m_awaited, [&](const AwaitedMessage& awaited) { return ends(awaited) || awaited.step.expired(); });
    return taken;
}
void TutorialsManager_QM::CompleteThoseAwaiting(std::string_view messageId, const std::string& text) {
    for (const AwaitedMessage& awaited : TakeAwaited(messageId, text)) CompleteRun(awaited.step);
}
// Locking keeps the step alive during the call; a run that has ended, or an empty pointer, is
// passed over.
void TutorialsManager_QM::CompleteRun(const std::weak_ptr<TutorialStep>& run) {
    if (const std::shared_ptr<TutorialStep> step = run.lock()) step->MarkStepComplete(false);
}

void TutorialsManager_QM::TransitionToDefaultAudioMixerSnapshot() {
    AudioMixerManager::Instance()->TransitionToSnapshot(AudioMixerManager::DefaultSnapshot(), 1);
}
