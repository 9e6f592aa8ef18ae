#pragma once

#include <string>

#include "game/core/components/cached_component.h"
#include "game/core/messages/application_messages.h"
#include "game/platform/social_platform.h"
#include "services/json.h"

struct SocialLeaderboardMessage_PostScoreSuccess {
    SocialPlatform m_platform{};
    std::string m_leaderboardId;
    int m_score = 0;
    bool m_isNewHighscore = false;
};

// What the platforms tell. How a login and a logout begin and end is told to the lowest folders, too: it stands with
// the application's messages.
namespace Messages {
inline constexpr QM::Message<SocialPlatform> OnPlatformInit{"OnPlatformInit"};
// The games service has finished the sign-in that it begins by itself.
inline constexpr QM::Message<> OnPlatformAuthenticationEnded{"OnPlatformAuthenticationEnded"};
inline constexpr QM::Message<SocialPlatform> OnPlatformStartedRequestFurtherPermissions{
    "OnPlatformStartedRequestFurtherPermissions"};
inline constexpr QM::Message<SocialPlatform, bool> OnPlatformRequestFurtherPermissionsResult{
    "OnPlatformRequestFurtherPermissionsResult"};  // success?
inline constexpr QM::Message<SocialLeaderboardMessage_PostScoreSuccess> OnPostLeaderboardScoreSuccess{
    "OnPostLeaderboardScoreSuccess"};
}  // namespace Messages

// The player's account with one platform. It lies on the object of the SocialManager.
class SocialPlatformController : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<SocialPlatformController>& type);

    enum class State { IDLE, BUSY, LOGGING_IN };
    enum class AuthState { NotStarted, Authenticating, AuthSucceeded, AuthFailed, AuthCancelled };

    virtual SocialPlatform GetSocialPlatform() const = 0;
    virtual bool IsAvailable() const = 0;  // without it the device shows nothing of this platform
    virtual void Init() = 0;               // tells "OnPlatformInit"
    virtual bool IsInitialized() const { return m_hasInit; }

    // --- Signing in. Before it is initialised nothing happens, and nobody is told.
    virtual bool CanLogIn() const { return true; }
    virtual bool IsLoggedIn() const { return m_isLoggedIn; }
    virtual bool SupportsLogOut() const = 0;
    virtual AuthState GetAuthState() const { return m_authState; }
    // Tells "OnPlatformStartedLogin", and at its end "OnPlatformLoginResult".
    virtual void Login(LoginContext loginContext) = 0;
    virtual void LogOut() = 0;
    virtual void RequestFurtherPermissions() {}
    int GetFailedLoginAttemps() const { return m_failedLoginAttempts; }
    bool IsBusy() const { return m_state != State::IDLE; }  // no platform of ours ever is

    // --- Who it is
    virtual std::string DisplayName() const { return {}; }
    virtual void RequestDisplayName() = 0;
    virtual std::string UserId() const { return {}; }
    virtual std::string Credential() const { return {}; }  // secret: the code or token that proves it to the backend
    virtual std::string RedirectAddress() const { return {}; }

    // --- Scores
    virtual bool PlatformCanGetScoresDirectly() const = 0;
    virtual int GetMyHighscore(const std::string& /*leaderboardId*/) const { return 0; }
    virtual int GetUserHighscore(const std::string& /*userId*/, const std::string& /*leaderboardId*/) const {
        return 0;
    }
    virtual void PostScoreToLeaderboard(const std::string& /*leaderboard*/, int /*score*/,
                                        const services::Json& /*additionalData*/, bool /*force*/, bool /*notify*/) {}

    // --- Friends, which no platform tells yet
    virtual bool CanGetFriends(bool /*force*/) const { return false; }
    virtual void GetFriends(bool /*force*/) {}
    virtual bool CanGetOnlineFriends() const { return false; }
    virtual void RefreshOnlineFriends() {}

protected:
    // Each names the controller's own platform.
    void SendMessage_OnPlatformInitComplete() const;
    void SendMessage_OnPlatformStartedLogin(bool silent) const;
    void SendMessage_OnPlatformLoginResult(LoginResult result, LoginContext context);  // counts those that didn't work
    void SendMessage_OnPlatformStartedLogout() const;
    void SendMessage_OnPlatformLoggedOutResult(bool success) const;
    void SendMessage_OnPlatformStartedRequestFurtherPermissions() const;
    void SendMessage_OnPlatformRequestFurtherPermissionsResult(bool success) const;
    void SendMessage_OnPostLeaderboardSuccess(const std::string& leaderboard, int score, bool isHighscore) const;
    void SendMessage_OnPlatformRequestDisplayNameResult(bool /*success*/, const std::string& /*displayName*/) const {}

    bool m_hasInit = false;
    bool m_isLoggedIn = false;
    int m_failedLoginAttempts = 0;  // and cancelled ones
    State m_state = State::IDLE;
    AuthState m_authState = AuthState::NotStarted;
};
