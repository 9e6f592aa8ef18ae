#include "game/match/surroundings/match_monitor.h"

#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/match/surroundings/match_surroundings.h"

namespace {

// Without a name the backend settles what was left on an earlier connection.
struct MatchMonitor_ResolveMatchStateRequest : BaseRequest {
    explicit MatchMonitor_ResolveMatchStateRequest(const std::string& leftMatchId)
        : BaseRequest("MatchMonitor_ResolveMatchState") {
        if (!leftMatchId.empty()) SetEventAttribute("matchId", leftMatchId);
    }
};

}  // namespace

void MatchMonitorProvider::Describe(engine::TypeBuilder<MatchMonitorProvider>& type) {
    type.Class<AutoRefetchProvider<MatchMonitorProvider>>("MatchMonitorProvider");
}

bool MatchMonitorProvider::ShouldRun() const {
    const MatchBackend& backend = MatchBackend::Get();
    return backend.HasAuthenticatedOnceAndCompatible() && backend.ArePropertiesLoaded();
}

void MatchMonitorProvider::BeginPerformOperation() {
    AutoRefetchProvider::BeginPerformOperation();
    m_listening.To(Messages::OnQuitMatch, this, &MatchMonitorProvider::OnQuitMatch);
}

void MatchMonitorProvider::EndPerformOperation() {
    m_lastResponse = nullptr;
    m_listening.Stop();
    QM::Messaging::Dispatch(Messages::OnMatchStateBecomeUnreliable);
    AutoRefetchProvider::EndPerformOperation();
}

void MatchMonitorProvider::SendFetchRequest(GSRequestTracker::Callback handler) {
    GSRequestTracker::Send(MatchMonitor_ResolveMatchStateRequest(m_leftMatchId), std::move(handler));
}

void MatchMonitorProvider::OnGotFetchData(const std::string& responseJSON) {
    m_lastResponse = ToDataObject(ParseJson(responseJSON).Get("scriptData").Get("result"));
    if (!m_lastResponse) return;
    m_leftMatchId.clear();
    m_hasEverHadReliableState = true;
    QM::Messaging::Dispatch(Messages::OnMatchStateBecomeReliable);
}

void MatchMonitorProvider::OnQuitMatch(GameManager::QuitType quitType) {
    switch (quitType) {
        case GameManager::QuitType::Won:
        case GameManager::QuitType::Lost:
        case GameManager::QuitType::Tied:
        case GameManager::QuitType::ReplayEnded:
            return;
        default:
            m_leftMatchId = GameManager::Instance()->JudgedBotMatchId();
            m_lastResponse = nullptr;
            QM::Messaging::Dispatch(Messages::OnMatchStateBecomeUnreliable);
    }
}
