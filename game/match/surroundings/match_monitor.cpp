#include "game/match/surroundings/match_monitor.h"

#include "game/match/flow/match_messages.h"
#include "game/match/surroundings/match_surroundings.h"

namespace {

struct MatchMonitor_ResolveMatchStateRequest : BaseRequest {
    MatchMonitor_ResolveMatchStateRequest() : BaseRequest("MatchMonitor_ResolveMatchState") {}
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
    QM::Messaging::AddListener(Messages::OnQuitMatch, this, &MatchMonitorProvider::OnQuitMatch);
}

void MatchMonitorProvider::EndPerformOperation() {
    m_lastResponse = nullptr;
    QM::Messaging::RemoveListener(Messages::OnQuitMatch, this, &MatchMonitorProvider::OnQuitMatch);
    QM::Messaging::Dispatch(Messages::OnMatchStateBecomeUnreliable);
    AutoRefetchProvider::EndPerformOperation();
}

void MatchMonitorProvider::SendFetchRequest(GSRequestTracker::Callback handler) {
    GSRequestTracker::Send(MatchMonitor_ResolveMatchStateRequest(), std::move(handler));
}

void MatchMonitorProvider::OnGotFetchData(const std::string& responseJSON) {
    m_lastResponse = ToDataObject(ParseJson(responseJSON).Get("scriptData").Get("result"));
    if (!m_lastResponse) return;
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
            m_lastResponse = nullptr;
            QM::Messaging::Dispatch(Messages::OnMatchStateBecomeUnreliable);
    }
}
