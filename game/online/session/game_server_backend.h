#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/messages/application_messages.h"
#include "game/core/services/singleton.h"
#include "game/online/requests/request_tracker.h"
#include "game/platform/social_platform.h"

class AuthConflictResolver;
class AuthNewPlayerResolver;
class LoginModulesHub;

enum class BackEndState { NotPermitted, NotAvailable, Available, Authenticating, Authenticated, Bypassed, LoggingOut };
const engine::EnumTable& EnumTableOf(BackEndState);

enum class AuthEndResult { Success, Failure, Canceled };

namespace Messages {
inline constexpr QM::Message<BackEndState> OnBackEndStateChange{"OnBackEndStateChange"};
inline constexpr QM::Message<> OnBackEndAuthenticationStarted{"OnBackEndAuthenticationStarted"};
inline constexpr QM::Message<bool> OnBackEndAuthenticated{"OnBackEndAuthenticated"};  // success?
// The whole answer.
inline constexpr QM::Message<QM::QMDataObjectPtr> OnBackEndAccountDetailsUpdated{"OnBackEndAccountDetailsUpdated"};
inline constexpr QM::Message<std::string> OnBackEndDisplayNameChanged{"OnBackEndDisplayNameChanged"};
inline constexpr QM::Message<> OnLogout{"OnLogout"};
inline constexpr QM::Message<AuthEndResult> OnAuthEnded{"OnAuthEnded"};
inline constexpr QM::Message<> OnAccountSwapped{"OnAccountSwapped"};
}  // namespace Messages

// The session with the backend: whether the client may connect, how it signs in, and who the player is.
class GameServerBackend : public QM::Singleton<GameServerBackend> {
public:
    static void Describe(engine::TypeBuilder<GameServerBackend>& type);
    static constexpr const char* PREFS_KEY_USERNAME = "gameserver.username";
    static constexpr const char* PREFS_KEY_PASSWORD = "gameserver.password";
    static constexpr const char* c_deviceIdKey = "QM.GameServerBackend.PlayerDeviceID";
    static constexpr float c_accountDetailsRetryDelay = 7.5f;  // seconds

    GameServerBackend();
    ~GameServerBackend() override;

    // --- Connecting
    bool PermissionToConnect() const { return m_permittedToConnect; }
    void SetPermissionToConnect(bool permitted) { m_permittedToConnect = permitted; }
    void Init();  // nothing before the player's consent, or while a session is held
    bool IsInitialized() const { return m_initialized; }
    void SwitchServer(const std::vector<std::string>& credentials);  // API key, secret, and perhaps a name

    // The first of these in a frame brings the state up to date.
    BackEndState State();
    bool IsAvailable() { return State() == BackEndState::Available || IsAuthenticated(); }
    bool IsAuthenticated() { return State() == BackEndState::Authenticated; }
    bool IsAuthenticating() { return State() == BackEndState::Authenticating; }
    static bool IsSignedIn() { return IsInstanceValid() && Instance()->IsAuthenticated(); }  // never makes the session

    // --- Signing in. "OnBackEndAuthenticated" tells how it went, and of a player whose answer came after its time-out.
    // With two parameters: by user name and password. Without: as the player whom this device knows, or as a new one.
    void Login(const std::vector<std::string>& loginParams = {});
    void LoginWithSavedCredentials() { Login({Username(), Password()}); }
    // One is saved, and the server hasn't refused him. A new player would take his place for good.
    bool KnowsPlayer() const { return HasLoginCredentials() && !m_savedPlayerRefused; }
    void SocialAuthentication(SocialPlatform platform, LoginContext loginContext);
    bool IsProviderAuthenticated() const { return m_providerAuthenticated; }  // the last sign-in succeeded
    float EngineTimeOfLastAuth() const { return m_engineTimeOfLastAuth; }

    void LogOut();                // this device forgets the player
    void LogOutKeepingAccount();  // the saved user name and password stay, and sign the same player in again
    void LogOutSocialPlatforms();

    // --- The player
    const std::string& UserId() const { return m_UserId; }
    const std::string& DisplayName() const { return m_DisplayName; }
    bool NewPlayer() const { return m_newPlayer; }
    const services::Json& ScriptData() const { return m_ScriptData; }
    void SetPlayerScriptData(std::string_view key, services::Json value) { m_ScriptData[key] = std::move(value); }
    void RefreshPlayerDetails();  // asks until there is a good answer, once for all who want it
    void ChangeDisplayName(const std::string& newDisplayName);
    void SetDisplayName(const std::string& displayName);  // that the server has accepted already

    // --- The device
    const std::string& UserDeviceID() const { return m_userDeviceID; }
    void OnRemoteNotifTokenReceived(const std::string& token);

    // In the protected storage. Empty for none.
    static std::string Username();
    static std::string Password();
    static void SetUsername(const std::string& username);
    static void SetPassword(const std::string& password);
    static bool HasLoginCredentials() { return !Username().empty() && !Password().empty(); }
    static void GetSavedCredentials(std::string& username, std::string& password);
    static void ClearSavedCredentials();

    void OnCreated() override;
    void OnApplicationPaused(bool paused) override;

private:
    static void SaveCredentials(const std::string& username, const std::string& password);

    void RefreshState();
    void SetState(BackEndState newState);
    void LoginThroughModule(SocialPlatform platform, LoginContext loginContext,
                            const std::vector<std::string>& authDetails);
    void OnAuthenticationStateChange(const std::string& userId);
    void RequestPlayerDetails();
    void OnAccountDetailsResponse(const services::BackendAnswer& response, int asked);
    void OnAuthentication(const services::BackendAnswer* response);
    void OnPlatformLoginResult(SocialPlatform platform, LoginResult result, LoginContext context);
    void ProviderAuthenticated(bool success);
    void SetPlayer(const services::Json& details);
    void SendDeviceDetails(const std::string& country);
    void GenerateCredentials();
    void CheckUserDeviceIDMatching();

    bool m_initialized = false;
    bool m_permittedToConnect = false;
    BackEndState m_state = BackEndState::NotPermitted;
    std::int64_t m_frameOfLastRefresh = -1;
    float m_accountDetailsRetryTimer = 0;
    int m_detailsAsked = 0;     // how often somebody has wanted them
    int m_detailsAnswered = 0;  // an answer to an earlier question may lack what the last one is about
    bool m_sendDeviceDetails = true;
    bool m_providerAuthenticated = false;
    bool m_savedPlayerRefused = false;  // until the state changes
    std::string m_playerGettingCredentials;
    float m_engineTimeOfLastAuth = 0;
    int m_sessionNumber = 0;  // tells the answers of an earlier session from this one's

    std::unique_ptr<LoginModulesHub> m_loginModulesHub;
    std::shared_ptr<AuthConflictResolver> m_authConflictResolver;
    std::shared_ptr<AuthNewPlayerResolver> m_authNewPlayerResolver;

    std::string m_UserId;
    std::string m_DisplayName;
    services::Json m_ScriptData;
    bool m_newPlayer = false;
    std::string m_userDeviceID;
};
