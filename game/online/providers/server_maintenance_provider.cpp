#include "game/online/providers/server_maintenance_provider.h"

#include <utility>

#include "engine/time/clock.h"
#include "game/core/services/internet.h"
#include "game/core/services/module_log.h"
#include "game/core/services/tutorial_progress.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/online/providers/online_surroundings.h"
#include "game/online/providers/server_connection_provider.h"
#include "game/online/requests/server_time.h"
#include "game/online/session/game_server_backend.h"
#include "game/online/session/server_message_provider.h"
#include "game/platform/privacy/compliance.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/standard_dialogs/server_maintenance.h"
#include "services/backend/backend_client.h"

namespace {

std::optional<ServerMaintenanceProvider::ServerConfig> ReadStatusFile(const services::WebRequest& file) {
    const std::optional<services::Json> json = services::Json::Parse(file.Body());
    if (!json || !json->IsObject()) return std::nullopt;
    return TryReadRecord<ServerMaintenanceProvider::ServerConfig>(*json);
}

}  // namespace

void ServerMaintenanceProvider::ServerConfig::Fields(RecordFields& field) {
    field("ServerState", ServerState)("PullRate", PullRate)("EstTimeUp", EstTimeUp);
    if (PullRate <= 0) PullRate = c_defaultPullRate;
}

ServerMaintenanceProvider::ServerStates ServerMaintenanceProvider::ServerConfig::GetServerState() const {
    return ServerState >= 0 && ServerState <= 2 ? static_cast<ServerStates>(ServerState) : ServerStates::Offline;
}

void ServerMaintenanceProvider::Describe(engine::TypeBuilder<ServerMaintenanceProvider>& type) {
    type.Class<Provider>("ServerMaintenanceProvider");
}

void ServerMaintenanceProvider::OnCreated() {
    Provider::OnCreated();
    UIServerStatus::Set(this);
}

void ServerMaintenanceProvider::OnDestroyed() {
    UIServerStatus::Set(nullptr);
    Provider::OnDestroyed();
}

// Most who read when it ends have just started the game, and not heard the server's time.
std::optional<QM::DateTime> ServerMaintenanceProvider::ServerTimeNow() const {
    return ServerTime::UTCTimeNowOrOfDevice();
}

bool ServerMaintenanceProvider::ShouldRun() const {
    return ServerDestinationProvider::HasCompleted();
}

void ServerMaintenanceProvider::BeginPerformOperation() {
    using Self = ServerMaintenanceProvider;
    m_listening.To(Messages::OnBootStart, this, &Self::OnBootStart);
    m_listening.To(Messages::OnFEStart, this, &Self::OnFEStart);
    m_listening.To(Messages::OnBattleLoadingScreenStart, this, &Self::OnBattleLoadingScreenStart);
    m_listening.To(Messages::OnReloadGame, this, &Self::OnReloadGame);
    ServerMessageProvider::AddServerMessageListener({this, &Self::OnServerMessage});
    m_terminationSubscription =
        services::BackendClient::Current().sessionTerminated.Add(WhileAlive(this, &Self::OnSessionTerminated));
}

void ServerMaintenanceProvider::EndPerformOperation() {
    using Self = ServerMaintenanceProvider;
    m_listening.Stop();
    ServerMessageProvider::RemoveServerMessageListener({this, &Self::OnServerMessage});
    services::BackendClient::Current().sessionTerminated.Remove(m_terminationSubscription);
}

void ServerMaintenanceProvider::PerformOperation() {
    if (!Compliance::GDPRAccepted()) return;
    if (m_inBootScene) {
        PullWhenDue();
        if (!m_serverConfig) return;
        if (HeldState() == ServerStates::Available && !m_forceReboot) m_triggerDialog = false;
    }
    if (UIConnectionLostPopup::Get().IsShown()) CloseDialog();
    if (!m_serverConfig || !m_triggerDialog) return;
    if (!m_dialog.IsOpen()) return ShowDialog();
    m_triggerDialog = false;
}

// --- The status file

bool ServerMaintenanceProvider::CanPull() const {
    return !m_retrievingServerConfig && QM::Internet::IsConnected();
}

void ServerMaintenanceProvider::PullWhenDue() {
    if (HeldState() == ServerStates::Available || !CanPull()) return;
    m_timeToNextPull -= engine::Clock::UnscaledDeltaTime();
    if (m_timeToNextPull <= 0) Pull(&ServerMaintenanceProvider::OnPulled);
}

void ServerMaintenanceProvider::Pull(void (ServerMaintenanceProvider::*onAnswer)(const Response&)) {
    m_retrievingServerConfig = true;
    S3FileRetriever::S3Request_GET(c_configFilePath, WhileAlive(this, onAnswer));
}

void ServerMaintenanceProvider::OnPulled(const Response& response) {
    constexpr float c_pauseWithoutFile = 1;  // seconds: everybody who is starting the game asks
    m_retrievingServerConfig = false;
    if (response.Succeeded()) m_serverConfig = ReadStatusFile(*response.WebResponse);
    m_timeToNextPull = m_serverConfig ? m_serverConfig->PullRate : c_pauseWithoutFile;
    if (!response.Succeeded()) {
        if (response.WebResponse) LogOnce(response.WebResponse->Error());
        UIConnectionLostPopup& popup = UIConnectionLostPopup::Get();
        if (!UIConnectionLostPopup::IsHandedIn() || popup.IsShown()) return;
        if (RunningMatch::Get().IsTutorialMatch()) RunningMatch::Get().BlockPlayerInteraction(true);
        return popup.Show(false, "STR_DIALOG_CONNECTFAIL_TITLE", "STR_DIALOG_CONNECTFAIL_BODY");
    }
    // Once the game can be played, that provider does so itself.
    if (HeldState() != ServerStates::Available) ServerConnectionProvider::Instance()->CloseNetworkDialog();
    if (!m_serverConfig) return ShowDialog();
    services::BackendClient::Current().settings.serverName = "Public";
    TriggerServerState(HeldState());
}

// However often it is tried: players only read that there is no connection.
void ServerMaintenanceProvider::LogOnce(const std::string& error) {
    if (std::exchange(m_loggedError, error) == error) return;
    const bool isCertificate = error == services::WebRequest::c_untrusted;
    QM::ModuleLog::Get("ServerMaintenanceProvider")
        .Warning("can't read the server's status: " + error +
                 (isCertificate ? " (--trust names that of a server which signed it itself)" : ""));
}

void ServerMaintenanceProvider::OnPulledDuringMaintenance(const Response& response) {
    m_retrievingServerConfig = false;
    if (!response.Succeeded()) return;
    m_serverConfig = ReadStatusFile(*response.WebResponse);
    if (HeldState() == ServerStates::Available) TriggerServerState(ServerStates::Available);
}

// --- The dialog

void ServerMaintenanceProvider::TriggerServerState(ServerStates state) {
    m_triggerDialog = state != ServerStates::Available;
    if (!m_triggerDialog) CloseDialog();
}

void ServerMaintenanceProvider::OnServerMessage(const services::ScriptMessage& message) {
    if (message.ExtCode() == "ServerUnderMaintenance") m_triggerDialog = true;
}

void ServerMaintenanceProvider::OnSessionTerminated() {
    m_triggerDialog = m_forceReboot = true;
    if (!RunningMatch::Get().IsIdle()) RunningMatch::Get().EndBecauseSessionWasKilled();
}

void ServerMaintenanceProvider::ShowDialog() {
    if (m_dialog.IsOpen() || UIConnectionLostPopup::Get().IsShown()) return;
    if (m_forceReboot) {
        // Claims, purchases and names wait until somebody is signed in, and nobody is before this dialog has its
        // answer.
        const DialogInstancePtr current = UIDialogManager::Instance()->CurrentDialog();
        if (current && current->BaseDefinition() && current->BaseDefinition()->EndsWithSession()) {
            Messaging::Dispatch(Messages::OnInterruptFTUE);  // a lesson would take its end for the player's answer
            current->CloseNow();
        }
    } else if (!RunningMatch::Get().IsIdle() || Purchases::Get().IsPurchaseInProgress()) {
        return;
    }
    if (UIDialogManager::Instance()->IsDialogActive()) return;

    const auto onClosed = WhileAlive(this, &ServerMaintenanceProvider::OnDialogClosed);
    if (HeldState() != ServerStates::Offline) {
        m_dialog = DialogDefinition_General(false, "STR_DIALOG_DISCONNECT_UNKNOWN_REASON_TITLE", "",
                                            "STR_DIALOG_DISCONNECT_UNKNOWN_REASON_BODY", "STR_OK", "", false)
                       .EnqueueNow(onClosed);
        return;
    }
    if (CanPull()) Pull(&ServerMaintenanceProvider::OnPulledDuringMaintenance);
    m_dialog = DialogDefinition_ServerMaintenance(false, "STR_DIALOG_SERVER_MAINTENANCE_TITLE",
                                                  "STR_DIALOG_SERVER_MAINTENANCE_BODY", m_inBootScene ? "" : "STR_OK")
                   .EnqueueNow(onClosed);
}

void ServerMaintenanceProvider::OnDialogClosed(const DialogChoice& /*choice*/) {
    m_triggerDialog = m_forceReboot = false;
    if (GameConfigurationProvider::GameIsReloading()) return;
    m_serverConfig.reset();
    m_timeToNextPull = 0;
    ClientCompatibilityProvider::Instance()->Invalidate();
    GameServerBackend& backend = *GameServerBackend::Instance();
    if (backend.IsAuthenticated()) backend.LogOutKeepingAccount();
    backend.SetPermissionToConnect(false);
    Messaging::Dispatch(Messages::OnRequestReloadGame, "server_maint_dialog_closed");
}
