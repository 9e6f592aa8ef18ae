#include "game/core/messages/application_messages.h"
#include "game/social/presence/platform_controllers.h"
#include "game/social/presence/social_manager.h"
#include "tests/game/client/frontend/front_end_client.h"

namespace {

struct GamesPhone : services::GamesService {
    bool IsSupported() const override { return true; }
    void Initialise(const Configuration&) override { isInitialised = true; }
    bool IsInitialised() const override { return isInitialised; }
    bool IsAuthenticated() const override { return isSignedIn; }
    void Authenticate(Answer answered) override {
        engine::Loop::Deliver([this, answered] {
            isSignedIn = answers;
            answered(answers, text);
        });
    }
    void SignOut() override { isSignedIn = false; }

    bool isInitialised = false, isSignedIn = false, answers = false;
    std::string text = "disabled by the player";
};

struct SocialPhone : services::SocialNetwork {
    bool IsSupported() const override { return true; }
    bool IsInitialised() const override { return isInitialised; }
    void Initialise(std::function<void()> completed) override {
        isInitialised = true;
        engine::Loop::Deliver(completed);
    }
    bool IsLoggedIn() const override { return isLoggedIn; }
    void LogInWithReadPermissions(const Permissions& wanted, Answered answered) override {
        permissions = wanted;
        engine::Loop::Deliver([this, answered] { answered(answer ? &*answer : nullptr); });
    }
    void LogOut() override { isLoggedIn = false; }

    bool isInitialised = false, isLoggedIn = false;
    std::optional<Answer> answer;
    Permissions permissions;
};

class Accounts : public FrontEndClient, public QM::MessageTarget {
protected:
    Accounts() {
        beforeFirstFrame = [this] {
            services::GamesService::Set(&service);
            services::SocialNetwork::Set(&network);
        };
    }
    void Listen() {
        Messaging::AddListener(Messages::OnPlatformStartedLogin, this, &Accounts::OnStarted);
        Messaging::AddListener(Messages::OnPlatformLoginResult, this, &Accounts::OnResult);
    }
    void OnStarted(SocialPlatform, bool silent) { heard += silent ? "starts silently, " : "starts, "; }
    void OnResult(SocialPlatform, LoginResult result, LoginContext context) {
        heard += result == LoginResult::Success ? "success" : result == LoginResult::Cancelled ? "cancelled" : "failed";
        heard += context == LoginContext::AutomaticLogin ? " by itself" : " of the player";
    }
    std::string Login(SocialPlatform platform, double seconds) {
        heard.clear();
        SocialManager::GetPlatformController(platform)->Login(LoginContext::AutomaticLogin);
        Wait(seconds);
        return heard;
    }

    GamesPhone service;
    SocialPhone network;
    std::string heard;
};

TEST_F(Accounts, OfTheGamesServiceTellHowTheLoginWent) {
    GoHome();
    Listen();
    const SocialPlatformController& native = *SocialManager::GetPlatformController(SocialPlatform::NATIVE);
    EXPECT_EQ(native.GetAuthState(), SocialPlatformController::AuthState::AuthCancelled) << "at the start";
    EXPECT_EQ(Login(SocialPlatform::NATIVE, 0.2), "starts silently, failed by itself");
    EXPECT_EQ(native.GetFailedLoginAttemps(), 1);
    EXPECT_FALSE(SocialManager::GetPlatformController(SocialPlatform::NONE)) << "another device's";
}

TEST_F(Accounts, OfTheSocialNetworkAlwaysEndWithOneResult) {
    GoHome();
    Listen();
    Tolerate("login");
    EXPECT_EQ(Login(SocialPlatform::FACEBOOK, 0.2), "starts, failed of the player") << "no answer";
    network.answer.emplace().cancelled = true;
    EXPECT_EQ(Login(SocialPlatform::FACEBOOK, 0.2), "starts, cancelled of the player");
    network.answer = services::SocialNetwork::Answer{};
    EXPECT_EQ(Login(SocialPlatform::FACEBOOK, 0.2), "starts, failed of the player") << "it said nothing";
    EXPECT_EQ(network.permissions, (std::vector<std::string>{"public_profile", "email"}));
    EXPECT_EQ(SocialManager::GetPlatformController(SocialPlatform::FACEBOOK)->GetFailedLoginAttemps(), 3);
}

}  // namespace
