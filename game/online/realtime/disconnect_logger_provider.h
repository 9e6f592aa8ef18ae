#pragma once

#include <chrono>
#include <optional>
#include <string>
#include <vector>

#include "game/core/messages/listening.h"
#include "game/core/services/provider.h"
#include "game/core/text/date_time_helper.h"
#include "game/platform/device_info.h"
#include "services/json.h"

// Tells the backend why and how an online match lost its connection: at once, or when it can be reached again.
class DisconnectLoggerProvider : public QM::Provider<DisconnectLoggerProvider> {
public:
    static void Describe(engine::TypeBuilder<DisconnectLoggerProvider>& type);
    static constexpr float c_timeToCacheNetworkType = 5;  // seconds

    void LogDisconnect(const std::string& reason);  // nothing outside a match between two people

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override;
    void OnCreated() override;

private:
    services::Json RecordOf(const std::string& reason) const;
    void OnGameplayStart();
    void OnFocusChanged(bool hasFocus);

    std::vector<services::Json> m_disconnectLogs;  // not sent yet
    int m_disconnectsSinceLastResumedSession = 0;
    int m_appSuspensionsDuringMatch = 0;
    std::optional<QM::DateTime> m_lastAppSuspendedTime;
    QM::DateTime::duration m_longestSuspensionTime{};
    DeviceInfo_QM::NetworkType m_cachedNetworkType = DeviceInfo_QM::NetworkType::Unknown;
    float m_elapsedTimeToCacheNetworkType = 0;
    QM::Listening m_listening;  // only while it runs
};
