#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/online/session/game_server_backend.h"

// One way to sign in. Every attempt ends with "OnAuthEnded", here or in a resolver.
class AuthModule : public std::enable_shared_from_this<AuthModule> {
public:
    struct Attempt {
        LoginContext loginMethod = LoginContext::UserInstantiated;
        std::shared_ptr<AuthConflictResolver> conflictResolver;
        std::shared_ptr<AuthNewPlayerResolver> newPlayerResolver;
        std::function<void(const services::BackendAnswer*)> authenticatedCallback;  // none for a failure
        std::vector<std::string> authDetails;
    };

    virtual ~AuthModule() = default;

    virtual bool CanCancelResolution() const { return true; }
    // With `swap` it leaves the present player for the one that the account belongs to, or a new one.
    void Login(Attempt attempt, bool swap = false);
    void Reconnect(bool swap) { Login(m_attempt, swap); }

protected:
    // False when the attempt can't be made.
    virtual bool Send(const std::vector<std::string>& authDetails, bool swap, GSRequestTracker::Callback onEnded) = 0;

private:
    void OnAuthEnded(const services::BackendAnswer& response);
    void OnLoginFail(const services::BackendAnswer& response);
    void EndAsFailure();

    Attempt m_attempt;
};

class UsernamePassAuthModule : public AuthModule {
protected:
    bool Send(const std::vector<std::string>& authDetails, bool swap, GSRequestTracker::Callback onEnded) override;
};

// By the account that a platform's controller is signed in to.
class SocialAuthModule : public AuthModule {
public:
    explicit SocialAuthModule(SocialPlatform platform) : m_platform(platform) {}

protected:
    bool Send(const std::vector<std::string>& authDetails, bool swap, GSRequestTracker::Callback onEnded) override;

private:
    SocialPlatform m_platform;
};
