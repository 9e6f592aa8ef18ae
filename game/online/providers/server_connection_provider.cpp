/*
 * Watches the connection to the backend and tells the player when it is lost or when this build
 * isn't compatible. It is a state machine: messages and Watch set a state, and PerformOperation
 * acts on it in later frames, so that a dialog can wait until a match allows it. From Active a
 * loss leads to the network dialog and, once the connection is back, to Active again, while the
 * update dialog is final. Timeouts and request statistics go to analytics alongside. The run
 * condition of ServerDestinationProvider is defined at the end.
 */
#include "game/online/providers/server_connection_provider.h"

#include "engine/text/markup.h"
#include "engine/time/clock.h"
#include "game/core/data/version_number.h"
#include "game/core/services/internet.h"
#include "game/core/settings/settings.h"
#include "game/core/text/text.h"
#include "game/core/utilities/presentation_random.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/online/providers/online_surroundings.h"
#include "game/online/providers/server_maintenance_provider.h"
#include "game/platform/privacy/compliance.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/standard_dialogs/update_required.h"
#include "game/ui/ui_surroundings.h"
#include "services/analytics.h"
#include "services/backend/backend_client.h"

namespace {

// Needs a live GameServerBackend, which ShouldRun checks before the provider may run.
bool SessionIsNotAvailable() {
    return GameServerBackend::Instance()->State() == BackEndState::NotAvailable;
}

void ReportTimeout(const GSTrackedRequestSummary& summary) {
    const GameServerBackend& backend = *GameServerBackend::Instance();
    // Read once, so that both time fields and the time since sign-in rest on the same instant.
    const double now = engine::Clock::SinceStartUnscaled();
    services::Analytics::CustomEvent(
        "conn_requestTimedOut",
        services::Json::Object({{"requestId", summary.m_eventKey.value_or("")},
                                {"requestDuration", double{summary.RequestDuration_ms()}},
                                {"playerId", backend.UserId()},
                                {"gs_available", services::BackendClient::Current().IsAvailable()},
                                {"fsmState", ApplicationStatus::Get().GameStateName()},
                                {"realTimeSinceBoot", now},
                                {"engineTime", now},
                                {"engineTimeSinceFocus", double{ApplicationStatus::Get().SecondsSinceFocus()}},
                                {"engineTimeSinceAuth", now - backend.EngineTimeOfLastAuth()}}));
}

// Of some event keys, drawn by chance. Their counting starts again.
void ReportRequestStatistics(int sendCount) {
    // A reference, so the erasing below changes the tracker's own statistics.
    GSRequestTracker::Statistics& all = GSRequestTracker::GetAllRequestTrackingData();
    // sendCount is only an upper limit. With 3 keys tracked and a sendCount of 5, three events go
    // out and the loop ends on the empty map; as drawn keys are erased, none is sent twice.
    for (int sent = 0; sent < sendCount && !all.empty(); ++sent) {
        const auto drawn = std::next(all.begin(), QM::PresentationRandom().Range(0, static_cast<int>(all.size())));
        const AggregatedRequestTrackingData& data = drawn->second;
        services::Analytics::CustomEvent(
            "conn_requestTracking",
            services::Json::Object({{"requestId", drawn->first},
                                    {"playerId", GameServerBackend::Instance()->UserId()},
                                    {"sentCount", data.SentCount},
                                    {"timeoutCount", data.TimeoutCount},
                                    {"responseCount", data.ResponseCount},
                                    {"totalResponseDuration", double{data.TotalResponseDuration}},
                                    {"engineTime", engine::Clock::SinceStartUnscaled()}}));
        // Must come last, because data and drawn->first refer into this entry.
        all.erase(drawn);
    }
}

}  // namespace

void ServerConnectionProvider::Describe(engine::TypeBuilder<ServerConnectionProvider>& type) {
    type.Class<Provider>("ServerConnectionProvider");
}

// The boot may begin before this provider's first frame.
void ServerConnectionProvider::OnCreated() {
    Provider::OnCreated();
    Messaging::AddListener(Messages::OnBootStart, this, &ServerConnectionProvider::OnBootStart);
}

bool ServerConnectionProvider::ShouldRun() const {
    return GameServerBackend::IsInstanceValid() && !GameConfigurationProvider::GameIsReloading();
}

void ServerConnectionProvider::BeginPerformOperation() {
    using Self = ServerConnectionProvider;
    m_loggingOut = false;
    m_rebootElapsedTime = 0;
    m_hasBackEndAuthenticated = GameServerBackend::IsSignedIn();  // a session may outlast a reload
    m_listening.To(Messages::OnBackEndStateChange, this, &Self::OnBackEndStateChange);
    m_listening.To(Messages::OnReceivedClientCompatibilityResponse, this, &Self::OnCompatibilityResponse);
    m_listening.To(Messages::OnBackEndReqSucceeded, this, &Self::OnRequestAnswered);
    m_listening.To(Messages::OnBackEndReqReturnedWithError, this, &Self::OnRequestAnswered);
    m_listening.To(Messages::OnBackEndReqTimeout, this, &Self::OnRequestTimedOut);
    m_listening.To(Messages::OnApplicationFocusChanged, this, &Self::OnFocusChanged);
    SetState(ProviderState::Active);
}

void ServerConnectionProvider::EndPerformOperation() {
    m_listening.Stop();
    m_hasBackEndAuthenticated = false;
    SetState(ProviderState::Inactive);
}

void ServerConnectionProvider::SetState(ProviderState state) {
    // A required update is final: not even the Active of a later run replaces it.
    if (m_providerState == ProviderState::ClientUpdateRequired) return;
    // From Inactive only Active is accepted. A TriggeringNetworkDialog that comes after the run
    // has ended is dropped and can't open a dialog.
    if (m_providerState != ProviderState::Inactive || state == ProviderState::Active) m_providerState = state;
}

void ServerConnectionProvider::PerformOperation() {
    // Messages may set a state before this flag is true; that state is kept and acted on later.
    if (!m_bootSceneLoaded) return;
    switch (m_providerState) {
        case ProviderState::Active:
            return Watch();
        case ProviderState::TriggeringNetworkDialog:
            return ShowNetworkDialog();
        case ProviderState::TriggeringUpdateRequiredDialog:
            return ShowUpdateRequiredDialog();
        case ProviderState::WaitingForNetworkDialogResponse:
            return WaitForConnection();
        default:
            return;
    }
}

// A missing session counts as a loss only if there was one and the player isn't logging out.
// Before the first sign-in, NotAvailable is therefore no reason for a dialog.
bool ServerConnectionProvider::BackEndNotAvailable() const {
    return SessionIsNotAvailable() && m_hasBackEndAuthenticated && !m_loggingOut;
}

void ServerConnectionProvider::TriggerNetworkDialog() {
    // Only from Active, so that a dialog already waiting or shown isn't triggered again and a
    // pending update dialog isn't displaced.
    if (m_providerState == ProviderState::Active) SetState(ProviderState::TriggeringNetworkDialog);
}

void ServerConnectionProvider::Watch() {
    if (!QM::Internet::IsConnected()) {
        // Offline, a logout no longer explains the missing session, so BackEndNotAvailable may
        // count it again.
        m_loggingOut = false;
        return TriggerNetworkDialog();
    }
    // While maintenance bars play, a missing session raises no connection dialog; being offline
    // still does, as it is tested above.
    if (!ServerMaintenanceProvider::CanPlayGame()) return;
    if (BackEndNotAvailable()) return TriggerNetworkDialog();
    if (!SessionIsNotAvailable()) CloseNetworkDialog();
}

void ServerConnectionProvider::ShowNetworkDialog() {
    RunningMatch& match = RunningMatch::Get();
    if (!match.IsIdle() && !match.IsTutorialMatch()) return;  // it sees to its own connection
    // The connection may have returned while a match held the dialog back; then there is nothing
    // left to show.
    if (QM::Internet::IsConnected() && !BackEndNotAvailable()) return SetState(ProviderState::Active);
    UIConnectionLostPopup& popup = UIConnectionLostPopup::Get();
    // The state stays as it is, so the next frame tries again.
    if (!UIConnectionLostPopup::IsHandedIn() || popup.IsShown()) return;

    SetState(ProviderState::WaitingForNetworkDialogResponse);
    if (match.IsTutorialMatch()) {
        // Remembered so that CloseNetworkDialog lifts only a freeze made here. A match that was
        // already frozen stays frozen afterwards.
        m_gamePausedFromOutside = match.IsFrozen();
        match.FreezeGame(true);
        match.BlockPlayerInteraction(true);
    }
    popup.Show(false, "STR_DIALOG_CONNECTFAIL_TITLE", "STR_DIALOG_CONNECTFAIL_BODY");
}

void ServerConnectionProvider::WaitForConnection() {
    m_rebootElapsedTime += engine::Clock::UnscaledDeltaTime();
    // Waiting time adds up over the frames, and each full c_rebootTime asks for one reload check
    // before counting starts again from zero.
    if (m_rebootElapsedTime >= c_rebootTime) {
        m_rebootElapsedTime = 0;
        GameConfigurationProvider::Instance()->CheckForServerChangesReloadIfNeeded();
    }
    if (!QM::Internet::IsConnected() || SessionIsNotAvailable()) return;
    CloseNetworkDialog();
    SetState(ProviderState::Active);
}

void ServerConnectionProvider::CloseNetworkDialog() {
    UIConnectionLostPopup& popup = UIConnectionLostPopup::Get();
    // A popup that is already on its way out is left alone, so the match isn't released a second
    // time.
    if (!popup.IsShown() || popup.IsTweeningOut()) return;
    popup.Hide();
    RunningMatch& match = RunningMatch::Get();
    if (match.IsTutorialMatch()) {
        if (!m_gamePausedFromOutside) match.FreezeGame(false);
        match.BlockPlayerInteraction(false);
    }
    m_rebootElapsedTime = 0;
}

void ServerConnectionProvider::ShowUpdateRequiredDialog() {
    // During a match the state remains TriggeringUpdateRequiredDialog, and the dialog follows once
    // the match is idle.
    if (!RunningMatch::Get().IsIdle()) return;
    // Set before anything is queued. PerformOperation does nothing in this state, so the dialog is
    // queued once and not every frame.
    SetState(ProviderState::ClientUpdateRequired);
    CloseNetworkDialog();

    constexpr const char* c_title = "STR_DIALOG_UPDATE_REQUIRED_TITLE";
    const std::string& wanted = ClientCompatibilityProvider::Instance()->ServerClientVersion();
    const std::string& own = QM::Settings::Instance().ReleaseVersion;
    // Compared as version numbers, since as text "1.10" would sort before "1.9". The body that
    // names both versions is used only if the server's is higher; an equal or lower one gets the
    // plain body.
    if (QM::VersionNumber::ConvertFromString(wanted) > QM::VersionNumber::ConvertFromString(own)) {
        // The wanted version is text from the server, so it is escaped to keep its characters from
        // acting as markup.
        const std::string body =
            QM::Text::GetFormatted("STR_DIALOG_DATA_INCOMPATIBLE_BODY", engine::EscapeMarkup(wanted), own);
        DialogDefinition_UpdateRequired(true, QM::Text::Get(c_title), body).EnqueueNow();
    } else {
        DialogDefinition_UpdateRequired(false, c_title, "STR_DIALOG_UPDATE_REQUIRED_BODY").EnqueueNow();
    }
}

void ServerConnectionProvider::OnBackEndStateChange(BackEndState state) {
    // Stores the new state and yields the old one in one step, so m_previousState is right even
    // after the early return.
    const BackEndState previous = std::exchange(m_previousState, state);
    // This is the expected end of a logout. m_loggingOut stays true, which keeps
    // BackEndNotAvailable false while the player is signed out.
    if (state == BackEndState::NotAvailable && previous == BackEndState::LoggingOut) return;
    m_loggingOut = state == BackEndState::LoggingOut;
    if (state == BackEndState::NotAvailable) {
        if (m_hasBackEndAuthenticated) TriggerNetworkDialog();
    } else if (state == BackEndState::Authenticated) {
        // The popup isn't closed here: WaitForConnection does that in a later frame, when the
        // internet is there as well.
        m_hasBackEndAuthenticated = true;
    } else if (state != BackEndState::LoggingOut) {
        // Reached in the states other than NotAvailable, Authenticated and LoggingOut; watching
        // resumes without waiting for the sign-in.
        CloseNetworkDialog();
        SetState(ProviderState::Active);
    }
}

void ServerConnectionProvider::OnCompatibilityResponse() {
    if (!ClientCompatibilityProvider::IsCompatible()) SetState(ProviderState::TriggeringUpdateRequiredDialog);
}

void ServerConnectionProvider::OnRequestTimedOut(const GSTrackedRequestSummary& summary) {
    ++m_countOfConsecutiveTimeouts;
    // A timeout alone opens no dialog; the session must be gone too.
    if (BackEndNotAvailable()) TriggerNetworkDialog();
    if (m_connectivitySettings.telemetry.sendTimeoutTelemetry) ReportTimeout(summary);
}

void ServerConnectionProvider::OnFocusChanged(bool hasFocus) {
    const auto& tracking = m_connectivitySettings.telemetry.generalRequestTracking;
    if (!hasFocus && tracking.enabled) ReportRequestStatistics(tracking.sendCount);
}

void ServerDestinationProvider::Describe(engine::TypeBuilder<ServerDestinationProvider>& type) {
    type.Class<Provider>("ServerDestinationProvider");
}

// A process that only shows a match has no session.
bool ServerDestinationProvider::ShouldRun() const {
    // An active dialog only delays the start, as the condition can hold once it has closed,
    // whereas m_hasCompleted rules out a further run while it is set.
    return !m_hasCompleted && GameServerBackend::IsInstanceValid() && Compliance::GDPRAccepted() &&
           !UIDialogManager::Instance()->IsDialogActive();
}
