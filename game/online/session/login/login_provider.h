#pragma once

#include <functional>

#include "game/core/messages/listening.h"
#include "game/core/services/provider.h"
#include "game/online/session/blocking_spinner.h"
#include "game/online/session/game_server_backend.h"

// Offers the run's one automatic sign-in with the games service, and shows a spinner while any platform signs in.
class LoginProvider : public QM::Provider<LoginProvider> {
public:
    static void Describe(engine::TypeBuilder<LoginProvider>& type);

    bool CanAutoLogin() const;
    // The callback runs exactly once, however the attempt ends.
    void TryToAutoLoginToNativeSocialPlatform(std::function<void(bool success)> onLoginResultReceived);

    bool ShouldRun() const override { return true; }
    void BeginPerformOperation() override;
    void PerformOperation() override {}
    void EndPerformOperation() override;

private:
    void OnPlatformStartedLogin(SocialPlatform /*platform*/, bool /*silent*/) { m_spinner.Show(); }
    void OnPlatformLoginResult(SocialPlatform platform, LoginResult result, LoginContext context);
    void OnAuthEnded(AuthEndResult result) { EndAutoLogin(result == AuthEndResult::Success); }
    void OnReloadGame() { EndAutoLogin(false); }
    void EndAutoLogin(bool success);

    bool m_canAutoLogin = true;
    std::function<void(bool)> m_onLoginResultReceived;
    BlockingSpinner m_spinner;
    QM::Listening m_listening;  // only while it runs
};
