#include "game/tutorial/ui/engine/tutorials_manager.h"

#include <algorithm>
#include <utility>

#include "game/audio/playback/audio_controller.h"
#include "game/battleview/hand/resource_bar.h"
#include "game/battleview/results/rewards.h"
#include "game/core/messages/application_messages.h"
#include "game/core/messages/screen_messages.h"
#include "game/frontend/home/home_screen.h"
#include "game/match/flow/match_messages.h"
#include "game/match/flow/quit_type.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/requests/log_requests.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"
#include "game/tutorial/model/progress/backend_store.h"
#include "game/tutorial/model/tutorial_messages.h"
#include "game/tutorial/ui/lessons/event_dispatcher.h"
#include "game/tutorial/ui/payloads/payloads.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/standard_dialogs/server_maintenance.h"
#include "game/ui/ui_surroundings.h"

void TutorialsManager::Describe(engine::TypeBuilder<TutorialsManager>& type) {
    type.Class<TutorialsManager_QM>("TutorialsManager");
}

// --- Its cycle

bool TutorialsManager::ShouldRun() const {
    return !m_isGameReloading && ClientCompatibilityProvider::IsAuthenticatedAndCompatible();
}
void TutorialsManager::BeginPerformOperation() {
    TutorialsManager_QM::BeginPerformOperation();
    FTUE_EventDispatcher::CreateInstance();  // the last lesson begins by what it tells of the menus
    AskForAnalytics();
}
void TutorialsManager::PerformOperation() {
    TutorialsManager_QM::PerformOperation();
    if (!IsProgressKnown()) return;
    TestForStepCompletion();
    // A lesson that waits for the player's way home may fall due when he has long been there.
    if (IsLastSetComplete() || !HomeScreen::IsAtRest()) return;
    OnRequestTriggerTutorial("EnterHomeScreen");
    // Begun before its lesson asked for it, or before a restart.
    const PlayerInventory* const inventory = std::as_const(PlayerManager::Player()).Inventory();
    if (inventory && inventory->AnyMatchWinGachaUnlocking()) OnRequestTriggerTutorial("ReadyToRushComet");
}
void TutorialsManager::ReloadTutorialData() {
    TutorialsManager_QM::ReloadTutorialData();
    m_armed.reset();
    m_counting.Stop();
    m_endsWithCondition.reset();
    SetCometRushed(false);
}

void TutorialsManager::AskForAnalytics() {
    const Tideglass_Analytics_EventRequest request("CheckAnalyticsState", "analytics:ftue", "", 1, 0);
    GSRequestTracker::Send(request, WhileAlive(this, &TutorialsManager::OnAnalyticsAnswer));
}
void TutorialsManager::OnAnalyticsAnswer(const services::BackendAnswer& answer) {
    const auto wanted = ScriptDataOf<AnalyticsState>(answer);
    if (wanted && Data()) Data()->SetShouldSendAnalytics(wanted->shouldSendAnalytics);
}

bool TutorialsManager::SetProgressRequestPending() const {
    const auto* const store = Data() ? dynamic_cast<TutorialDataStore_Corvane*>(Data()->DataStore()) : nullptr;
    return store && store->SetProgressRequestPending();
}
void TutorialsManager::OnNeedReloadGameDialogAction(const DialogChoice& choice) {
    if (choice == "button1") Messaging::Dispatch(Messages::OnRequestReloadGame, "server_requested_reboot");
}

// --- When lessons begin

void TutorialsManager::SetupTriggerListeners() {
    m_listening.To(Messages::OnTutorial_PlayerUnitWasKilled, this, &TutorialsManager::OnPlayerUnitWasKilled);
    m_listening.To(Messages::OnFECarouselBecomesSettled, this, &TutorialsManager::OnCarouselBecomesSettled);
    m_listening.To(Messages::OnPlayerUsedCard, this, &TutorialsManager::OnPlayerUsedCard);
    m_listening.To(Messages::OnResourceGained, this, &TutorialsManager::OnResourceGained);
    m_listening.To(Messages::OnReloadGame, this, &TutorialsManager::OnReloadGame);
    m_listening.To(Messages::OnBootStart, this, &TutorialsManager::OnBootStart);
    m_listening.To(Messages::OnInterruptFTUE, this, &TutorialsManager::OnInterruptFTUE);
    m_listening.To(Messages::OnQuitMatch, this, &TutorialsManager::OnQuitMatch);
    m_listening.To(Messages::OnPrepareGameComplete, this, &TutorialsManager::OnFrontEndLeft);
    m_listening.To(Messages::OnTutorialSetComplete, this, &TutorialsManager::OnSetComplete);
    m_listening.To(Messages::OnFTUEBattlePointsChanged, this, &TutorialsManager::OnRankPointsGiven);
    m_listening.To(Messages::OnLogout, this, &TutorialsManager::ReloadTutorialData);
    // A deed may have been done before its lesson asks for it.
    m_listening.To(Messages::OnEntireInventoryChanged, this, &TutorialsManager::CheckSetsForAutocompleteConditions);
    m_listening.To(Messages::OnTutorialProgressInitialized, this,
                   &TutorialsManager::CheckSetsForAutocompleteConditions);
    m_listening.To(Messages::OnShowHomeScreen, this, &TutorialsManager::CheckSetsForAutocompleteConditions);
    TutorialsManager_QM::SetupTriggerListeners();
}
void TutorialsManager::CleanupTriggerListeners() {
    m_listening.Stop();
    m_counting.Stop();
    TutorialsManager_QM::CleanupTriggerListeners();
}

void TutorialsManager::Trigger(TriggerType_Game trigger, const std::string& data) {
    CheckTrigger_AllSteps(static_cast<int>(trigger), {data});
}
void TutorialsManager::CheckTrigger_AllSteps(int trigger, const std::vector<std::string>& dataStrings) {
    const bool isInterrupted = UIDialogManager::IsInstanceValid() &&
                               UIDialogManager::Instance()->IsDialogActiveOrQueued<DialogInstance_ServerMaintenance>();
    if (!m_isGameReloading && !isInterrupted) TutorialsManager_QM::CheckTrigger_AllSteps(trigger, dataStrings);
}

void TutorialsManager::InvokeTutorialStepPayload(TutorialStep& step) {
    const TutorialPayloadRule* const rule = FindPayloadRule(PayloadType_Game(step.PayloadType()));
    if (!rule) return TutorialsManager_QM::InvokeTutorialStepPayload(step);
    const std::weak_ptr<TutorialStep> run = step.ThisRun();
    rule->act(*this, step);
    if (rule->completesAtOnce && !run.expired()) step.MarkStepCompleteIfDefault();
}

// --- When they are cut off

void TutorialsManager::CutOff(bool (*ends)(const TutorialSet&)) {
    if (!Data()) return;
    for (TutorialSet* const set : Data()->TutorialSets()) {
        if (!set->IsComplete() && ends(*set)) set->SetInternalIsComplete(false);
    }
}
void TutorialsManager::OnInterruptFTUE() {
    CutOff([](const TutorialSet&) { return true; });
}
void TutorialsManager::OnQuitMatch(QuitType /*quitType*/) {
    CutOff([](const TutorialSet& set) { return set.IsBattle(); });
}
void TutorialsManager::OnFrontEndLeft() {
    CutOff([](const TutorialSet& set) { return !set.IsBattle(); });
}
void TutorialsManager::OnSetComplete(const TutorialSet* /*set*/) {
    AudioController::Play("Lesson_Learnt");
    CheckSetsForAutocompleteConditions();  // what now falls due may have been done long ago
}
// No results lead up to those that a lesson in the menus gives.
void TutorialsManager::OnRankPointsGiven(int /*change*/) {
    if (FrontEndPresence::Get().IsActive()) Messaging::Dispatch(Messages::OnShowRankPointsChange);
}
void TutorialsManager::OnReloadGame() {
    m_isGameReloading = true;
    OnInterruptFTUE();
    // Nobody will await the answer to a save, and the server may know better.
    if (SetProgressRequestPending()) TutorialDataStore_Corvane::FetchWhatSetsGave();
    if (Data()) ReloadTutorialData();
}
