/*
 * Drives platform logins, logouts and avatar downloads through a front-end client, with two fakes
 * in place of the games service and the social network. The fixture hands the fakes over in a
 * callback set before the first frame. A test then goes home and, if it is about logins, calls
 * Listen, so that the login messages reach the fixture. Login starts one attempt, waits, and
 * returns the text that the message handlers put together meanwhile. Both fakes pass their answers
 * to engine::Loop::Deliver, and tests steer them by changing their fields between calls.
 */
#include "engine/shown/pictures/picture_edits.h"
#include "game/core/messages/application_messages.h"
#include "game/social/presence/platforms/platform_controllers.h"
#include "game/social/presence/platforms/social_manager.h"
#include "services/web_request.h"
#include "tests/game/client/frontend/front_end_client.h"

namespace {

struct GamesPhone : services::GamesService {
    bool IsSupported() const override { return true; }
    void Initialise(const Configuration&) override { isInitialised = true; }
    bool IsInitialised() const override { return isInitialised; }
    bool IsAuthenticated() const override { return isSignedIn; }
    void Authenticate(Answer answered) override {
        // isSignedIn takes over the value of answers before the callback runs, so a callback that
        // asks IsAuthenticated already sees the outcome it is being told. With answers left at
        // false an attempt is refused, and text goes along as the reason.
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
        // The lambda captures this, so answer is read at delivery and not when the login is asked
        // for. An empty optional becomes a null pointer, which stands for a network that gave no
        // answer; otherwise the callback gets the address of the fake's own answer. isLoggedIn
        // isn't touched here, so a test that needs a signed-in player sets it itself.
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
            // Both calls get the address of a member, so the fixture keeps ownership, and a field
            // changed later in a test is what the next login sees.
            services::GamesService::Set(&service);
            services::SocialNetwork::Set(&network);
        };
    }
    void Listen() {
        Messaging::AddListener(Messages::OnPlatformStartedLogin, this, &Accounts::OnStarted);
        Messaging::AddListener(Messages::OnPlatformLoginResult, this, &Accounts::OnResult);
    }
    // The handlers append to one string, so the comparison also covers the order and number of
    // messages: a second result for the same attempt would show up as extra text.
    void OnStarted(SocialPlatform, bool silent) { heard += silent ? "starts silently, " : "starts, "; }
    void OnResult(SocialPlatform, LoginResult result, LoginContext context) {
        // Whatever is neither Success nor Cancelled is written as failed, and below, a context
        // other than AutomaticLogin is written as the player's.
        heard += result == LoginResult::Success ? "success" : result == LoginResult::Cancelled ? "cancelled" : "failed";
        heard += context == LoginContext::AutomaticLogin ? " by itself" : " of the player";
    }
    std::string Login(SocialPlatform platform, double seconds) {
        // Emptied first, so that the returned text covers this attempt alone. The login is asked
        // for with AutomaticLogin on either platform; the ending "by itself" or "of the player"
        // shows which context the controller put into its result.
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
    // answers is still false, so the service refuses. That one refusal gives a start, a single
    // result and a failure count of 1.
    EXPECT_EQ(Login(SocialPlatform::NATIVE, 0.2), "starts silently, failed by itself");
    EXPECT_EQ(native.GetFailedLoginAttemps(), 1);
    EXPECT_FALSE(SocialManager::GetPlatformController(SocialPlatform::NONE)) << "another device's";
}

TEST_F(Accounts, OfTheSocialNetworkAlwaysEndWithOneResult) {
    GoHome();
    Listen();
    Tolerate("login");
    // The network is asked three times with a different answer: first none, then a cancelled one,
    // then one with nothing filled in.
    EXPECT_EQ(Login(SocialPlatform::FACEBOOK, 0.2), "starts, failed of the player") << "no answer";
    network.answer.emplace().cancelled = true;
    EXPECT_EQ(Login(SocialPlatform::FACEBOOK, 0.2), "starts, cancelled of the player");
    // A default answer isn't cancelled, but it doesn't count as a success either, so it ends like
    // the null answer above.
    network.answer = services::SocialNetwork::Answer{};
    EXPECT_EQ(Login(SocialPlatform::FACEBOOK, 0.2), "starts, failed of the player") << "it said nothing";
    EXPECT_EQ(network.permissions, (std::vector<std::string>{"public_profile", "email"}));
    // The cancelled login counts as a failed attempt too, which makes three.
    EXPECT_EQ(SocialManager::GetPlatformController(SocialPlatform::FACEBOOK)->GetFailedLoginAttemps(), 3);
}

TEST_F(Accounts, ThatAreLeftTakeWhatTheyToldOfPeopleWithThem) {
    GoHome();
    SocialManager::Instance()->AddFriend(SocialPlatform::FACEBOOK, "F1", "Ada", "", {});
    SocialPlatformController& controller = *SocialManager::GetPlatformController(SocialPlatform::FACEBOOK);
    // isLoggedIn is false at this point, so this logout must leave the friend F1 alone. The same
    // call further down, with the flag set, removes F1.
    controller.LogOut();
    EXPECT_TRUE(SocialManager::Instance()->GetPlayerWithId("F1")) << "nobody was signed in";
    network.isLoggedIn = true;
    // Inactive labels are included, so the label is found even where the copied part keeps it
    // hidden. The part has to contain one named State, because the result of the search is
    // dereferenced straight away.
    const auto labels = CopyOf("frontend/account/parts/log_in", Find("HomeScreen"))
                            .GetComponentsBelow<engine::TextLabel>(engine::Inactive::Include);
    engine::TextLabel& state = **std::ranges::find(labels, std::string("State"), &engine::TextLabel::Name);
    // Emptied so that the text found afterwards can only have been written since, and not be what
    // the label showed from the start.
    state.SetText("");
    controller.LogOut();
    EXPECT_EQ(state.Text(), QM::Text::Get("STR_PLATFORM_LOG_IN"));
    EXPECT_FALSE(network.isLoggedIn);
    EXPECT_FALSE(SocialManager::Instance()->GetPlayerWithId("F1"));
}

// Only from the web, and not the small picture that stands for none.
TEST_F(Accounts, OfOthersShowTheirPictures) {
    GoHome();
    Tolerate("avatar");
    // Returns the width of the picture that the player ended up with, or 0 for none. A new player
    // object for each call keeps an earlier picture from being counted again.
    const auto pictureAt = [](const std::string& address) {
        const auto player =
            std::make_shared<QM::SocialPlayerPlatformData>(SocialPlatform::FACEBOOK, "7", "Ada", "", address);
        Messaging::Dispatch(Messages::OnStartAvatarDownload, player);
        Wait(0.3);
        return player->Avatar ? player->Avatar->Width() : 0;
    };
    const std::string web(services::c_localFileAddress);
    services::WebRequest::ServeLocally([](std::string_view target) -> services::WebResponse {
        // The address decides the size: 16 by 16 for /large, 8 by 8 for the others. /lost
        // therefore carries the same small picture as /small, but with status 404.
        const int side = target == "/large" ? 16 : 8;
        const std::vector<engine::Color32> pixels(static_cast<std::size_t>(side) * static_cast<std::size_t>(side));
        return {target == "/lost" ? 404 : 200, engine::ToJpeg({side, side, pixels}), ""};
    });
    EXPECT_EQ(pictureAt(web + "large"), 16);
    EXPECT_EQ(pictureAt(web + "small"), 0);
    EXPECT_EQ(pictureAt(web + "lost"), 0);
    EXPECT_EQ(pictureAt("file:///etc/hostname"), 0);
    EXPECT_EQ(pictureAt(""), 0);

    // A Head request goes to the same handler, which supplies a picture, yet the body has to stay
    // empty. Only the error tells the pages apart: none for the 200 of "large", some text for the
    // 404 of "lost".
    std::vector<bool> answers;
    for (const char* const page : {"large", "lost"}) {
        const auto request = services::WebRequest::Head(web + page);
        Wait(0.1);
        EXPECT_TRUE(request->Body().empty());
        answers.push_back(request->Error().empty());
    }
    EXPECT_THAT(answers, testing::ElementsAre(true, false));
}

}  // namespace
