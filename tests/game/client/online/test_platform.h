#pragma once

#include "game/social/presence/social_manager.h"
#include "server/host/host.h"

// A games service whose user is signed in to the device.
class TestPlatform : public SocialPlatformController {
public:
    static void BelieveEveryCredential(server::HostSettings& settings) {
        settings.server.verifySocial = [](std::string_view, std::string_view credential) {
            return std::string(credential);
        };
    }

    void Install(LoginResult result = LoginResult::Success, bool becomesReady = true) {
        SocialManager::Register(*this);
        m_result = result;
        m_becomesReady = becomesReady;
        m_isLoggedIn = false;
    }

    SocialPlatform GetSocialPlatform() const override { return platform; }
    bool IsAvailable() const override { return true; }
    void Init() override {}
    bool IsInitialized() const override { return isInitialized; }
    bool IsLoggedIn() const override { return m_isLoggedIn; }
    bool SupportsLogOut() const override { return true; }
    AuthState GetAuthState() const override { return authState; }
    std::string DisplayName() const override { return "Marrow"; }
    std::string UserId() const override { return "marrow"; }
    std::string Credential() const override { return "marrow"; }
    void RequestDisplayName() override {}
    bool PlatformCanGetScoresDirectly() const override { return false; }
    void LogOut() override { m_isLoggedIn = false; }
    void Login(LoginContext context) override {
        Messaging::Dispatch(Messages::OnPlatformStartedLogin, platform, false);
        m_isLoggedIn = m_result == LoginResult::Success && m_becomesReady;
        Messaging::Dispatch(Messages::OnPlatformLoginResult, platform, m_result, context);
    }

    SocialPlatform platform = SocialPlatform::NATIVE;
    bool isInitialized = true;
    AuthState authState = AuthState::AuthSucceeded;

private:
    LoginResult m_result = LoginResult::Success;
    bool m_becomesReady = true;
};
