#include "game/online/session/game_server_backend.h"

#include <climits>
#include <cstdio>

#include "engine/base/guard.h"
#include "engine/device/device.h"
#include "engine/device/stored_settings.h"
#include "engine/time/clock.h"
#include "game/core/services/module_log.h"
#include "game/core/settings/settings.h"
#include "game/core/utilities/presentation_random.h"
#include "game/online/requests/log_requests.h"
#include "game/online/requests/retry_timer.h"
#include "game/online/session/login/modules_hub.h"
#include "game/online/session/login/resolvers.h"
#include "game/online/session/requests_handler.h"
#include "game/platform/performance/performance_manager.h"
#include "game/platform/privacy/compliance.h"
#include "game/social/presence/platforms/social_manager.h"
#include "services/backend/backend_client.h"

namespace {

services::BackendClient& Client() {
    return services::BackendClient::Current();
}

std::string SecretKey(const char* name) {
    return Client().settings.keyPrefix + name;
}

void WarnOfState(const std::string& text, BackEndState state) {
    QM::ModuleLog::Get("GameServerBackend").Warning(text + std::string(engine::EnumName(state)));
}

// The local time as yyMMddHHmmss, then a random number.
std::string NewDeviceId() {
    using namespace std::chrono;
    const auto now = floor<seconds>(engine::Clock::UtcNow() + engine::Clock::LocalOffset());
    const year_month_day date(floor<days>(now));
    const hh_mm_ss time(now - floor<days>(now));
    char text[64];
    std::snprintf(text, sizeof text, "%02d%02u%02u%02d%02d%02d%d", static_cast<int>(date.year()) % 100,
                  static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()),
                  static_cast<int>(time.hours().count()), static_cast<int>(time.minutes().count()),
                  static_cast<int>(time.seconds().count()), QM::PresentationRandom().Range(0, INT_MAX));
    return text;
}

services::Json DeviceReport() {
    const engine::Device& device = engine::Device::Current();
    const engine::PixelSize screen = device.PhysicalSize();
    services::Json report = services::Json::Object({
        {"supports2DArrayTextures", device.supports2DArrayTextures},
        {"supportsComputeShaders", device.supportsComputeShaders},
        {"supportsMotionVectors", device.supportsMotionVectors},
        {"supports3DTextures", device.supports3DTextures},
        {"graphicsDeviceType", device.graphicsApi},
        {"graphicsDeviceName", device.graphicsName},
        {"graphicsDeviceVendor", device.graphicsVendor},
        {"graphicsDeviceVersion", device.graphicsVersion},
        {"copyTextureSupport", device.copyTextureSupport},
        {"processorCount", device.processorCount},
        {"maxTextureSize", device.maxTextureSize},
        {"graphicsMemorySize", device.graphicsMemory},
        {"systemMemorySize", device.systemMemory},
        {"graphicsShaderLevel", device.shaderLevel},
        {"screenResolution", std::to_string(screen.width) + " x " + std::to_string(screen.height) + " @ " +
                                 std::to_string(device.refreshRate) + "Hz"},
        {"screenDPI", static_cast<double>(device.dpi)},
    });
    if (const auto performance = PerformanceManager::Instance()) {
        const services::Json entries = ToJson(performance->GetAnalyticsData());
        for (const auto& [key, value] : entries.Members()) report[key] = value;
    }
    return report;
}

}  // namespace

const engine::EnumTable& EnumTableOf(BackEndState) {
    static constexpr engine::EnumMember members[] = {{"NotPermitted", 0},   {"NotAvailable", 1},  {"Available", 2},
                                                     {"Authenticating", 3}, {"Authenticated", 4}, {"Bypassed", 5},
                                                     {"LoggingOut", 6}};
    static constexpr engine::EnumTable table{"BackEndState", members};
    return table;
}

void GameServerBackend::Describe(engine::TypeBuilder<GameServerBackend>& type) {
    type.Class<Singleton>("GameServerBackend");
}

GameServerBackend::GameServerBackend() = default;
GameServerBackend::~GameServerBackend() = default;

void GameServerBackend::OnCreated() {
    OnAwake(this);
    m_userDeviceID = engine::StoredSettings::GetText(c_deviceIdKey);
    if (m_userDeviceID.empty()) {
        m_userDeviceID = NewDeviceId();
        engine::StoredSettings::SetText(c_deviceIdKey, m_userDeviceID);
    }
    Messaging::AddListener(Messages::OnPlatformLoginResult, this, &GameServerBackend::OnPlatformLoginResult);
}

// --- Connecting

void GameServerBackend::Init() {
    if (!Compliance::GDPRAccepted() || Client().IsAuthenticated()) return;
    SetState(BackEndState::NotAvailable);
    if (!std::exchange(m_initialized, true)) {
        Client().authenticated.Add(WhileAlive(this, &GameServerBackend::OnAuthenticationStateChange));
        m_loginModulesHub = std::make_unique<LoginModulesHub>();
        m_authConflictResolver = std::make_shared<AuthConflictResolver>();
        m_authNewPlayerResolver = std::make_shared<AuthNewPlayerResolver>();
        SocialManager::SetBackendIsInitialized(true);
    }
    Client().Initialise();
}

void GameServerBackend::SwitchServer(const std::vector<std::string>& credentials) {
    if (credentials.size() < 2) throw engine::Error("a server needs an API key and an API secret");
    Client().settings.apiKey = credentials[0];
    Client().settings.apiSecret = credentials[1];
    Client().settings.serverName = credentials.size() > 2 ? credentials[2] : "(Unknown)";
    Client().Disconnect();
    Client().Initialise();
}

BackEndState GameServerBackend::State() {
    if (std::exchange(m_frameOfLastRefresh, engine::Clock::FrameCount()) != engine::Clock::FrameCount()) RefreshState();
    return m_state;
}

void GameServerBackend::RefreshState() {
    using enum BackEndState;
    if (Client().IsAvailable()) {
        if (m_permittedToConnect && m_state == NotAvailable) SetState(Available);
        if (!m_permittedToConnect && m_state != NotPermitted) {
            Client().Disconnect();
            SetState(NotPermitted);
        }
        if ((m_state != Authenticating && m_state != Authenticated) || m_detailsAnswered == m_detailsAsked) return;
        m_accountDetailsRetryTimer -= engine::Clock::DeltaTime();
        if (m_accountDetailsRetryTimer < 0) RequestPlayerDetails();
    } else if (m_state == Available || m_state == Authenticating || m_state == Authenticated) {
        SetState(NotAvailable);
    } else if (m_permittedToConnect && (m_state == LoggingOut || m_state == NotPermitted)) {
        if (!m_initialized) return Init();
        Client().Reconnect();
        SetState(NotAvailable);
    }
}

void GameServerBackend::SetState(BackEndState newState) {
    if (std::exchange(m_state, newState) == newState) return;
    m_savedPlayerRefused = false;
    Messaging::Dispatch(Messages::OnBackEndStateChange, newState);
    if (newState != BackEndState::Authenticated) return;
    RetryTimer::OnSignedIn();
    m_engineTimeOfLastAuth = static_cast<float>(engine::Clock::SinceStartUnscaled());
    CheckUserDeviceIDMatching();
}

// --- Signing in

void GameServerBackend::Login(const std::vector<std::string>& loginParams) {
    Messaging::Dispatch(Messages::OnBackEndAuthenticationStarted);
    if (!m_initialized || State() != BackEndState::Available) {
        WarnOfState("Unable to login. Provider state must be Available but is currently ", m_state);
        return ProviderAuthenticated(false);
    }
    if (loginParams.size() == 2)
        return LoginThroughModule(SocialPlatform::NONE, LoginContext::UserInstantiated, loginParams);
    if (!loginParams.empty()) return;
    if (GSRequestsHandler::HasGameServerAuthToken()) return ProviderAuthenticated(true);
    if (KnowsPlayer()) return LoginWithSavedCredentials();
    GSRequestsHandler::RegisterNewPlayer([self = engine::Ref(this)](const auto& answer, const auto& credentials) {
        if (!self) return;
        // An earlier registration was answered late: the account details tell of its player.
        if (answer.HasErrors() && Client().IsAuthenticated()) return;
        if (!answer.HasErrors()) SaveCredentials(credentials.username, credentials.password);
        self->OnAuthentication(&answer);
    });
}

void GameServerBackend::SocialAuthentication(SocialPlatform platform, LoginContext loginContext) {
    if (m_initialized) return LoginThroughModule(platform, loginContext, {});
    ProviderAuthenticated(false);
    Messaging::Dispatch(Messages::OnAuthEnded, AuthEndResult::Failure);
}

void GameServerBackend::LoginThroughModule(SocialPlatform platform, LoginContext loginContext,
                                           const std::vector<std::string>& authDetails) {
    const auto onEnded = [platform, self = engine::Ref(this)](const services::BackendAnswer* response) {
        if (!self) return;
        // By name only a refusal fails.
        if (!response && platform == SocialPlatform::NONE) self->m_savedPlayerRefused = true;
        self->OnAuthentication(response);
    };
    m_loginModulesHub->Login(platform,
                             {loginContext, m_authConflictResolver, m_authNewPlayerResolver, onEnded, authDetails});
}

void GameServerBackend::OnPlatformLoginResult(SocialPlatform platform, LoginResult result, LoginContext context) {
    if (result == LoginResult::Success) return SocialAuthentication(platform, context);
    Messaging::Dispatch(Messages::OnAuthEnded, AuthEndResult::Failure);
}

void GameServerBackend::OnAuthentication(const services::BackendAnswer* response) {
    if (!response || response->HasErrors()) return ProviderAuthenticated(false);
    SetPlayer(response->body);
    m_newPlayer = response->body["newPlayer"].AsBool();
    ProviderAuthenticated(true);
}

void GameServerBackend::ProviderAuthenticated(bool success) {
    m_providerAuthenticated = success || Client().IsAuthenticated();  // a refused link leaves the player signed in
    Messaging::Dispatch(Messages::OnBackEndAuthenticated, success);
}

// Every sign-in comes by here, the one by the saved token too.
void GameServerBackend::OnAuthenticationStateChange(const std::string& userId) {
    if (!Client().IsAuthenticated() || userId.empty()) return;
    ++m_sessionNumber;
    SetState(BackEndState::Authenticating);
    RefreshPlayerDetails();
}

// --- The player

void GameServerBackend::RefreshPlayerDetails() {
    ++m_detailsAsked;
    RequestPlayerDetails();
}

void GameServerBackend::RequestPlayerDetails() {
    m_accountDetailsRetryTimer = c_accountDetailsRetryDelay;
    const auto onAnswer = [self = engine::Ref(this), session = m_sessionNumber,
                           asked = m_detailsAsked](const services::BackendAnswer& answer) {
        if (!self || self->m_sessionNumber != session || !Client().IsAuthenticated()) return;
        self->OnAccountDetailsResponse(answer, asked);
    };
    GSRequestTracker::Send(services::BackendRequest::AccountDetails(), onAnswer);
}

void GameServerBackend::OnAccountDetailsResponse(const services::BackendAnswer& response, int asked) {
    if (response.HasErrors() || response.body["userId"].AsString().empty()) return;
    m_detailsAnswered = asked;
    SetPlayer(response.body);
    if (std::exchange(m_sendDeviceDetails, false)) SendDeviceDetails(response.body["location"]["country"].AsString());
    SetState(BackEndState::Authenticated);
    // Nobody has heard of a sign-in that was answered after its time-out. Whatever was asked of the server before these
    // details is answered by now: the player doesn't change any more.
    if (!m_providerAuthenticated) ProviderAuthenticated(true);
    Messaging::Dispatch(Messages::OnBackEndAccountDetailsUpdated, ToDataObject(response.body));
    if (!HasLoginCredentials()) GenerateCredentials();
}

void GameServerBackend::SetPlayer(const services::Json& details) {
    m_UserId = details["userId"].AsString();
    QM::CrashContext::SetPlayerId(m_UserId);
    m_ScriptData = details["scriptData"];
    SetDisplayName(details["displayName"].AsString());
}

void GameServerBackend::SetDisplayName(const std::string& displayName) {
    m_DisplayName = displayName;
    Messaging::Dispatch(Messages::OnBackEndDisplayNameChanged, displayName);
}

void GameServerBackend::ChangeDisplayName(const std::string& newDisplayName) {
    GSRequestsHandler::RenamePlayer(newDisplayName);
    SetDisplayName(newDisplayName);
}

// One change at a time: were the answer to a second one lost, the saved ones would open nothing.
void GameServerBackend::GenerateCredentials() {
    const std::string userId = Client().UserId();
    if (userId.empty() || std::exchange(m_playerGettingCredentials, userId) == userId) return;
    const auto credentials = GSRequestsHandler::Credentials::Generate();
    GSRequestsHandler::ChangeUsernamePassword(credentials, [=, self = engine::Ref(this)](const auto& answer) {
        if (!self) return;
        if (self->m_playerGettingCredentials == userId) self->m_playerGettingCredentials.clear();
        if (answer.HasErrors() || Client().UserId() != userId) return;
        SaveCredentials(credentials.username, credentials.password);
    });
}

// --- Signing out

void GameServerBackend::LogOut() {
    ClearSavedCredentials();
    LogOutKeepingAccount();
}

void GameServerBackend::LogOutKeepingAccount() {
    Client().Secrets().Delete(SecretKey(services::BackendClient::c_tokenKey));
    m_providerAuthenticated = false;
    if (!IsAuthenticated()) {
        return WarnOfState("Unable to logout. Provider state must be Authenticated but is currently ", m_state);
    }
    ++m_sessionNumber;
    SetPlayer({});
    m_newPlayer = false;
    SetState(BackEndState::LoggingOut);
    Client().Reset();
    LogOutSocialPlatforms();
    Messaging::Dispatch(Messages::OnLogout);
}

void GameServerBackend::LogOutSocialPlatforms() {
    if (m_loginModulesHub) m_loginModulesHub->LogOutAll();
}

// --- The device

void GameServerBackend::OnApplicationPaused(bool paused) {
    if (!paused && IsAuthenticated()) CheckUserDeviceIDMatching();
}

void GameServerBackend::CheckUserDeviceIDMatching() {
    GSRequestTracker::Send(SetUserDeviceIdRequest(m_userDeviceID));
}

void GameServerBackend::SendDeviceDetails(const std::string& country) {
    const engine::Device& device = engine::Device::Current();
    GSRequestTracker::Send(Tideglass_Analytics_EventRequest::CreateDeviceAndBuildInfo(
        country, std::string(engine::EnumName(m_state)), QM::Settings::Instance().ReleaseVersion, device.model,
        device.operatingSystem, DeviceReport().ToText()));
}

void GameServerBackend::OnRemoteNotifTokenReceived(const std::string& token) {
    if (!token.empty()) GSRequestTracker::Send(SetPushNotificationTokenRequest(token));
}

std::string GameServerBackend::Username() {
    return Client().Secrets().Get(SecretKey(PREFS_KEY_USERNAME)).value_or("");
}

std::string GameServerBackend::Password() {
    return Client().Secrets().Get(SecretKey(PREFS_KEY_PASSWORD)).value_or("");
}

void GameServerBackend::SetUsername(const std::string& username) {
    Client().Secrets().Set(SecretKey(PREFS_KEY_USERNAME), username);
}

void GameServerBackend::SetPassword(const std::string& password) {
    Client().Secrets().Set(SecretKey(PREFS_KEY_PASSWORD), password);
}

// On a disk that can't be written they hold for this run, and the sign-in still ends.
void GameServerBackend::SaveCredentials(const std::string& username, const std::string& password) {
    engine::Guarded(nullptr, "saving the user name", [&] { SetUsername(username); });
    engine::Guarded(nullptr, "saving the password", [&] { SetPassword(password); });
}

void GameServerBackend::GetSavedCredentials(std::string& username, std::string& password) {
    username = Username();
    password = Password();
}

void GameServerBackend::ClearSavedCredentials() {
    Client().Secrets().Delete(SecretKey(PREFS_KEY_USERNAME));
    Client().Secrets().Delete(SecretKey(PREFS_KEY_PASSWORD));
}
