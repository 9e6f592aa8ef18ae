#include "game/online/realtime/disconnect_logger_provider.h"

#include <algorithm>
#include <cstdio>

#include "engine/time/clock.h"
#include "game/core/services/internet.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/requests/log_requests.h"
#include "game/online/session/game_server_backend.h"

namespace {

bool IsMatchBetweenPeople() {
    return LockstepManager::IsInstanceValid() && LockstepManager::Instance()->IsMultiplayer();
}

std::string HoursMinutesSeconds(QM::DateTime::duration span) {
    const auto seconds = static_cast<int>(std::chrono::floor<std::chrono::seconds>(span).count() % 86'400);
    char text[32];
    std::snprintf(text, sizeof text, "%02d:%02d:%02d", seconds / 3600, seconds / 60 % 60, seconds % 60);
    return text;
}

void SendDisconnectLog(const services::Json& record) {
    GSRequestTracker::Send(LogDisconnectRequest(record));
    GSRequestTracker::Send(Tideglass_Analytics_EventRequest("Diagnostic", "DISCONNECT_" + record["reason"].AsString(),
                                                            "WARN", record["matchId"].AsString(), "", 0, 0));
}

}  // namespace

void DisconnectLoggerProvider::Describe(engine::TypeBuilder<DisconnectLoggerProvider>& type) {
    type.Class<Provider>("DisconnectLoggerProvider");
}

void DisconnectLoggerProvider::OnCreated() {
    Provider::OnCreated();
    Messaging::AddListener(Messages::OnGameplayStart, this, &DisconnectLoggerProvider::OnGameplayStart);
}

bool DisconnectLoggerProvider::ShouldRun() const {
    return ClientCompatibilityProvider::IsAuthenticatedAndCompatible();
}

void DisconnectLoggerProvider::BeginPerformOperation() {
    for (const services::Json& record : std::exchange(m_disconnectLogs, {})) SendDisconnectLog(record);
    m_elapsedTimeToCacheNetworkType = 0;
    m_listening.To(Messages::OnApplicationFocusChanged, this, &DisconnectLoggerProvider::OnFocusChanged);
}

void DisconnectLoggerProvider::EndPerformOperation() {
    m_listening.Stop();
}

void DisconnectLoggerProvider::PerformOperation() {
    m_elapsedTimeToCacheNetworkType += engine::Clock::UnscaledDeltaTime();
    if (m_elapsedTimeToCacheNetworkType < c_timeToCacheNetworkType) return;
    m_elapsedTimeToCacheNetworkType = 0;
    const DeviceInfo_QM::NetworkType type = DeviceInfo_QM::Instance().GetActiveNetworkType();
    if (type != DeviceInfo_QM::NetworkType::Unknown) m_cachedNetworkType = type;
}

void DisconnectLoggerProvider::OnGameplayStart() {
    m_appSuspensionsDuringMatch = 0;
    m_longestSuspensionTime = {};
    m_lastAppSuspendedTime.reset();
}

void DisconnectLoggerProvider::OnFocusChanged(bool hasFocus) {
    if (!IsMatchBetweenPeople() || !GameManager::Instance()->IsInGameplayState()) return;
    if (!hasFocus) {
        ++m_appSuspensionsDuringMatch;
        m_lastAppSuspendedTime = engine::Clock::UtcNow();
    } else if (m_lastAppSuspendedTime) {
        m_disconnectsSinceLastResumedSession = 0;
        m_longestSuspensionTime = std::max(m_longestSuspensionTime, engine::Clock::UtcNow() - *m_lastAppSuspendedTime);
    }
}

void DisconnectLoggerProvider::LogDisconnect(const std::string& reason) {
    if (!IsMatchBetweenPeople()) return;
    ++m_disconnectsSinceLastResumedSession;
    if (ShouldRun()) return SendDisconnectLog(RecordOf(reason));
    m_disconnectLogs.push_back(RecordOf(reason));
}

services::Json DisconnectLoggerProvider::RecordOf(const std::string& reason) const {
    constexpr const char* c_networkTypes[] = {"Unknown", "Ethernet", "WiFi", "Mobile", "G2", "G3", "G4"};
    const engine::Device& device = engine::Device::Current();
    return services::Json::Object({
        {"reason", reason},
        {"userId", GameServerBackend::Instance()->UserId()},
        {"device", device.model},
        {"OS", device.operatingSystem},
        {"internetReachability", engine::EnumName(QM::Internet::Reachability())},
        {"activeNetworkType", c_networkTypes[static_cast<int>(m_cachedNetworkType)]},
        {"gameServerAuthenticated", GameServerBackend::IsSignedIn() ? "yes" : "no"},
        {"disconnectsSinceLastResumedSession", std::to_string(m_disconnectsSinceLastResumedSession)},
        {"appSuspensionsDuringMatch", std::to_string(m_appSuspensionsDuringMatch)},
        {"matchId", GameManager::Instance()->GetAnalyticsMatchId()},
        {"longestSuspensionTime", HoursMinutesSeconds(m_longestSuspensionTime)},
    });
}
