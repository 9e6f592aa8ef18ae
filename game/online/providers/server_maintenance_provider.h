#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "game/core/messages/listening.h"
#include "game/core/services/provider.h"
#include "game/online/requests/record.h"
#include "game/online/session/blocking_spinner.h"
#include "game/online/session/s3_file_retriever.h"
#include "game/ui/ui_surroundings.h"
#include "services/backend/messages.h"

// Reads the server's status file before the client may connect, and tells the player when the server is, or goes, away.
// Closing its dialog reloads the game.
class ServerMaintenanceProvider : public QM::Provider<ServerMaintenanceProvider>, private UIServerStatus {
public:
    static void Describe(engine::TypeBuilder<ServerMaintenanceProvider>& type);
    static constexpr const char* c_configFilePath = "config/config.json";

    enum class ServerStates { Offline, Available, Rebooting };
    struct ServerConfig {
        static constexpr float c_defaultPullRate = 5;
        void Fields(RecordFields& field);
        ServerStates GetServerState() const;

        int ServerState = 1;
        float PullRate = c_defaultPullRate;  // seconds
        std::int64_t EstTimeUp = 0;          // Unix seconds; 0: not known
    };

    static bool CanPlayGame() { return HasInstance() && Instance()->HeldState() == ServerStates::Available; }
    bool HasConfigDownloaded() const { return m_serverConfig.has_value(); }
    std::int64_t EstTimeUp() const override { return m_serverConfig ? m_serverConfig->EstTimeUp : 0; }

    void ShowDialog();  // unless something else has the player's attention
    void CloseDialog() { m_dialog.Close(); }
    void TriggerServerState(ServerStates state);

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override;
    void OnCreated() override;
    void OnDestroyed() override;

private:
    using Response = S3FileRetriever::S3Response;

    std::optional<QM::DateTime> ServerTimeNow() const override;
    ServerStates HeldState() const { return m_serverConfig ? m_serverConfig->GetServerState() : ServerStates::Offline; }

    bool CanPull() const;
    void Pull(void (ServerMaintenanceProvider::*onAnswer)(const Response&));
    void PullWhenDue();
    void OnPulled(const Response& response);
    void OnPulledDuringMaintenance(const Response& response);
    void LogOnce(const std::string& error);
    void OnDialogClosed(const DialogChoice& choice);

    void OnBootStart() { m_inBootScene = true; }
    void OnFEStart(bool /*firstTime*/) { m_inBootScene = false; }
    void OnBattleLoadingScreenStart() { m_inBootScene = false; }
    void OnReloadGame() { m_forceReboot = false; }
    void OnServerMessage(const services::ScriptMessage& message);
    void OnSessionTerminated();

    std::optional<ServerConfig> m_serverConfig;
    bool m_retrievingServerConfig = false;
    float m_timeToNextPull = 0;  // seconds
    std::string m_loggedError;
    bool m_triggerDialog = false;
    OpenDialog<> m_dialog;
    bool m_forceReboot = false;  // the server ended the session: the dialog doesn't wait for a match
    bool m_inBootScene = true;
    engine::Event<>::Token m_terminationSubscription = 0;
    QM::Listening m_listening;
};
