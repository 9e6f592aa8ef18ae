#pragma once

#include <string>

#include "game/core/messages/application_messages.h"
#include "game/core/services/installed.h"
#include "game/platform/social_platform.h"

namespace Messages {
// The games service has finished the sign-in that it begins by itself.
inline constexpr QM::Message<> OnPlatformAuthenticationEnded{"OnPlatformAuthenticationEnded"};
}  // namespace Messages

// The player's account with one platform.
class SocialPlatformController {
public:
    enum class AuthState { NotStarted, Authenticating, AuthSucceeded, AuthFailed, AuthCancelled };

    virtual ~SocialPlatformController() = default;

    virtual bool IsInitialized() const = 0;
    virtual bool IsLoggedIn() const = 0;
    virtual bool CanLogIn() const = 0;
    virtual bool SupportsLogOut() const = 0;
    virtual AuthState GetAuthState() const = 0;

    virtual std::string DisplayName() const = 0;
    virtual std::string UserId() const = 0;
    virtual std::string Credential() const = 0;  // secret: the authorisation code or access token for the backend
    virtual std::string RedirectAddress() const { return {}; }

    // Tells "OnPlatformStartedLogin", and at its end "OnPlatformLoginResult".
    virtual void Login(LoginContext loginContext) = 0;
    virtual void LogOut() = 0;
};

// The platforms of this device. Until one is handed in there is none.
class SocialManager : public QM::Installed<SocialManager> {
public:
    virtual ~SocialManager() = default;

    virtual SocialPlatformController* GetPlatformController(SocialPlatform /*platform*/) const { return nullptr; }

    // As the backend names it; empty for one that it doesn't know.
    static std::string GetGameServerShortCode(SocialPlatform platform) {
        return platform == SocialPlatform::NATIVE ? "GY" : platform == SocialPlatform::FACEBOOK ? "FB" : "";
    }
};
