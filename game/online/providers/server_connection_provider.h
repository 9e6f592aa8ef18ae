#pragma once

#include <string>
#include <vector>

#include "game/core/messages/listening.h"
#include "game/core/services/provider.h"
#include "game/online/session/game_server_backend.h"

// What the server wants to hear about the connection.
struct ConnectivitySettings {
    struct RequestTracking {
        void Fields(RecordFields& field) { field("enabled", enabled)("sendCount", sendCount); }
        bool enabled = false;
        int sendCount = 0;
    };
    struct TelemetrySettings {
        void Fields(RecordFields& field) {
            field("sendTimeoutTelemetry", sendTimeoutTelemetry)("generalRequestTracking", generalRequestTracking);
        }
        bool sendTimeoutTelemetry = false;
        RequestTracking generalRequestTracking;
    };

    void Fields(RecordFields& field) { field("telemetry", telemetry); }
    TelemetrySettings telemetry;
};

// Watches the connection for the whole run: shows the pop-up while it is lost, and the dialog when this build is too
// old.
class ServerConnectionProvider : public QM::Provider<ServerConnectionProvider> {
public:
    static void Describe(engine::TypeBuilder<ServerConnectionProvider>& type);
    static constexpr float c_rebootTime = 300;  // seconds of the pop-up between two questions for a reload

    bool BackEndNotAvailable() const;  // after a sign-in, and not because of a log-out
    void TriggerNetworkDialog();
    void CloseNetworkDialog();
    void InitGameServerConnectivitySettings(const ConnectivitySettings& settings) { m_connectivitySettings = settings; }

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override;
    void OnCreated() override;

private:
    enum class ProviderState {
        Inactive,
        Active,
        TriggeringNetworkDialog,
        TriggeringUpdateRequiredDialog,
        WaitingForNetworkDialogResponse,
        ClientUpdateRequired,  // for good
    };

    void SetState(ProviderState state);
    void Watch();
    void ShowNetworkDialog();
    void WaitForConnection();
    void ShowUpdateRequiredDialog();

    void OnBootStart() { m_bootSceneLoaded = true; }
    void OnBackEndStateChange(BackEndState state);
    void OnCompatibilityResponse();
    void OnRequestAnswered(const GSTrackedRequestSummary& /*summary*/) { m_countOfConsecutiveTimeouts = 0; }
    void OnRequestTimedOut(const GSTrackedRequestSummary& summary);
    void OnFocusChanged(bool hasFocus);

    ConnectivitySettings m_connectivitySettings;
    int m_countOfConsecutiveTimeouts = 0;
    ProviderState m_providerState = ProviderState::Inactive;
    BackEndState m_previousState = BackEndState::NotPermitted;
    float m_rebootElapsedTime = 0;
    bool m_bootSceneLoaded = false;
    bool m_hasBackEndAuthenticated = false;
    bool m_gamePausedFromOutside = false;
    bool m_loggingOut = false;
    QM::Listening m_listening;  // only while it runs
};

// Lets the maintenance check begin, once the player has consented. No choice of server is offered.
class ServerDestinationProvider : public QM::Provider<ServerDestinationProvider> {
public:
    static void Describe(engine::TypeBuilder<ServerDestinationProvider>& type);

    struct ServerConfig {
        void Fields(RecordFields& field) { field("name", name)("apiKey", apiKey)("apiSecret", apiSecret); }
        std::string name;
        std::string apiKey;
        std::string apiSecret;
    };
    struct ServerList {
        void Fields(RecordFields& field) { field("servers", servers); }
        std::vector<ServerConfig> servers;
    };

    static bool HasCompleted() { return HasInstance() && Instance()->m_hasCompleted; }
    static const ServerList* Servers() { return nullptr; }

    bool ShouldRun() const override;
    void BeginPerformOperation() override { m_hasCompleted = true; }
    void PerformOperation() override {}
    void EndPerformOperation() override {}

private:
    bool m_hasCompleted = false;
};
