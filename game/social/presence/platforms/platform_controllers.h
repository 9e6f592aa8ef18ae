/*
 * Gives four kinds of account one common interface: the game's own, the device's games service,
 * the social network, and one that is never available. SocialManager registers the ones whose
 * IsAvailable is true and from then on finds them by their SocialPlatform value. The two with a
 * service behind them ask its shared object on each call whether it is initialised and who is
 * signed in. Init has to come before Login, because a login before that does nothing and tells
 * nobody.
 */
#pragma once

#include <string>
#include <vector>

#include "game/social/presence/platforms/social_platform_controller.h"
#include "services/games_service.h"
#include "services/social_network.h"

// The game's own account, which is always there.
class SocialPlatformController_Self : public SocialPlatformController {
public:
    static void Describe(engine::TypeBuilder<SocialPlatformController_Self>& type);

    SocialPlatform GetSocialPlatform() const override { return SocialPlatform::SELF; }
    bool IsAvailable() const override { return true; }
    void Init() override;
    bool SupportsLogOut() const override { return false; }
    // Sends no message at all, so a caller must not wait for OnPlatformLoginResult from this
    // platform.
    void Login(LoginContext /*loginContext*/) override {}
    void LogOut() override {}
    void RequestDisplayName() override {}
    // Lets SocialPlayer::GetScore ask this controller before it reads the stored best. The score
    // getters are inherited and answer 0, which can't lower a best of, say, 50.
    bool PlatformCanGetScoresDirectly() const override { return true; }
    // The one controller here that overrides this. The others inherit the empty body, so a score
    // posted to them goes nowhere.
    void PostScoreToLeaderboard(const std::string& leaderboard, int score, const services::Json& additionalData,
                                bool force, bool notify) override;
};

// The device's games service. It may sign in by itself when it is created, and tells nobody of that but the login
// screen.
class SocialPlatformController_GPGS : public SocialPlatformController {
public:
    static void Describe(engine::TypeBuilder<SocialPlatformController_GPGS>& type);

    SocialPlatform GetSocialPlatform() const override { return SocialPlatform::NATIVE; }
    bool IsAvailable() const override { return Service().IsSupported(); }
    void Init() override { Init(true); }
    // This and IsLoggedIn read the service and not the inherited m_hasInit and m_isLoggedIn, so
    // setting those flags changes no answer here.
    bool IsInitialized() const override { return Service().IsInitialised(); }
    bool IsLoggedIn() const override { return Service().IsAuthenticated(); }
    bool SupportsLogOut() const override { return true; }
    void Login(LoginContext loginContext) override;
    void LogOut() override { Service().SignOut(); }
    bool PlatformCanGetScoresDirectly() const override { return false; }

    std::string DisplayName() const override;
    // The name itself is dropped; the call is made only for what DisplayName does on the way.
    void RequestDisplayName() override { static_cast<void>(DisplayName()); }
    std::string UserId() const override { return Service().UserId(); }
    // The backend gets the server auth code as proof, not the ID token, which has its own getter.
    std::string Credential() const override { return AuthCode(); }
    std::string AuthCode() const { return Service().ServerAuthCode(); }
    std::string IDToken() const { return Service().IdToken(); }

    void OnCreated() override;

private:
    static services::GamesService& Service() { return services::GamesService::Get(); }
    void Init(bool sendCallback);
    void OnAutomaticSignInEnded(bool success, const std::string& text);
    engine::Routine TellSuccess(LoginContext loginContext);

    bool m_autoLoginOnCreate = false;
};

// The social network. It takes every login for the player's own.
class SocialPlatformController_FB : public SocialPlatformController {
public:
    static void Describe(engine::TypeBuilder<SocialPlatformController_FB>& type);

    SocialPlatform GetSocialPlatform() const override { return SocialPlatform::FACEBOOK; }
    bool IsAvailable() const override { return Service().IsSupported(); }
    void Init() override;
    bool IsInitialized() const override { return Service().IsInitialised(); }
    bool IsLoggedIn() const override { return Service().IsLoggedIn(); }
    bool SupportsLogOut() const override { return true; }
    void Login(LoginContext loginContext) override;
    void LogOut() override;
    void RequestFurtherPermissions() override;
    bool PlatformCanGetScoresDirectly() const override { return false; }

    void RequestDisplayName() override;
    // Id and credential both come from the current token, so they belong to the same login.
    std::string UserId() const override { return Service().TokenUserId(); }
    std::string Credential() const override { return Service().TokenText(); }

private:
    using Answer = services::SocialNetwork::Answer;
    static services::SocialNetwork& Service() { return services::SocialNetwork::Get(); }
    void OnInitialised();
    void OnLoginAnswered(const Answer* answer);
    void OnFurtherPermissionsAnswered(const Answer* answer);

    std::vector<std::string> m_readPermissions = {"public_profile", "email"};
    std::vector<std::string> m_writePermissions;
};

// The games service of other devices, which none of ours has.
class SocialPlatformController_GC : public SocialPlatformController {
public:
    static void Describe(engine::TypeBuilder<SocialPlatformController_GC>& type);

    SocialPlatform GetSocialPlatform() const override { return SocialPlatform::NONE; }
    // Keeps SocialManager::OnCreated from registering this controller, so a lookup never meets its
    // platform value NONE.
    bool IsAvailable() const override { return false; }
    void Init() override {}
    bool SupportsLogOut() const override { return true; }
    void Login(LoginContext /*loginContext*/) override {}
    void LogOut() override {}
    void RequestDisplayName() override {}
    bool PlatformCanGetScoresDirectly() const override { return false; }

private:
    bool m_autoLoginOnCreate = false;
};
