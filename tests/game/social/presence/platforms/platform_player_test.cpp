#include "game/social/presence/platforms/platform_player.h"

#include <gmock/gmock.h>

#include "engine/base/reset.h"
#include "engine/content/asset_bundle.h"
#include "engine/content/content.h"
#include "engine/objects/scene_object.h"
#include "game/core/core_types.h"
#include "game/social/presence/platforms/platform_controllers.h"
#include "game/social/presence/platforms/social_leaderboard_manager.h"
#include "game/social/presence/platforms/social_manager.h"
#include "game/social/presence/presence_types.h"
#include "services/social_network.h"

namespace {

using QM::PlayerNameFormat;
using testing::ElementsAre;

class ScorePlatform : public SocialPlatformController {
public:
    SocialPlatform GetSocialPlatform() const override { return SocialPlatform::NATIVE; }
    bool IsAvailable() const override { return true; }
    void Init() override {}
    bool SupportsLogOut() const override { return true; }
    void Login(LoginContext) override {}
    void LogOut() override {}
    void RequestDisplayName() override {}
    bool PlatformCanGetScoresDirectly() const override { return true; }
    int GetMyHighscore(const std::string&) const override { return 70; }
    int GetUserHighscore(const std::string&, const std::string&) const override { return 90; }
    void PostScoreToLeaderboard(const std::string& leaderboard, int score, const services::Json&, bool, bool) override {
        posted.push_back(leaderboard + " " + std::to_string(score));
    }

    std::vector<std::string> posted;
};

class PlatformPlayers : public testing::Test {
protected:
    PlatformPlayers() {
        QM::RegisterCoreTypes();
        RegisterPresenceTypes();
        engine::Content::Open();
        engine::SceneObject::New("People").AddComponent<SocialManager>();
        SocialManager::Register(platform);
        QM::Messaging::AddListener(Messages::OnGotNewHighscore, &heard, &Heard::OnHighscore);
        QM::Messaging::AddListener(Messages::OnStartAvatarDownload, &heard, &Heard::OnAvatar);
        QM::Messaging::AddListener(Messages::OnPostLeaderboardScoreSuccess, &heard, &Heard::OnPosted);
    }
    ~PlatformPlayers() override { engine::ResetProcess(); }

    struct Heard : engine::Object {
        void OnHighscore(const std::string& leaderboard, const int& score, const bool& isMe) {
            scores.push_back(leaderboard + " " + std::to_string(score) + (isMe ? " mine" : ""));
        }
        void OnAvatar(const QM::SocialPlayerPlatformDataPtr& player) { avatars.push_back(player->UserId); }
        void OnPosted(const SocialLeaderboardMessage_PostScoreSuccess& posted) {
            posts.push_back(posted.m_leaderboardId + " " + std::to_string(posted.m_score));
        }
        std::vector<std::string> scores, avatars, posts;
    };

    ScorePlatform platform;
    Heard heard;
};

TEST_F(PlatformPlayers, AreCalledByTheNamesThatThereAre) {
    const auto name = [](const char* first, const char* last, PlayerNameFormat format, bool strict = false) {
        return QM::SocialPlayer(SocialPlatform::NATIVE, "1", first, last)
            .GetName(SocialPlatform::FACEBOOK, format, strict, false);
    };
    EXPECT_EQ(name("Ada", "Byron", PlayerNameFormat::FIRST_NAME), "Ada");
    EXPECT_EQ(name("", "Byron", PlayerNameFormat::FIRST_NAME), "Byron");
    EXPECT_EQ(name("", "Byron", PlayerNameFormat::FIRST_NAME, true), "");
    EXPECT_EQ(name("Ada", "", PlayerNameFormat::LAST_NAME), "Ada");
    EXPECT_EQ(name("Ada", "Byron", PlayerNameFormat::COMBINED), "Ada Byron");
    EXPECT_EQ(name("", "Byron", PlayerNameFormat::COMBINED, true), "Byron");
    EXPECT_EQ(name("", "", PlayerNameFormat::COMBINED), "Unknown");
    EXPECT_EQ(QM::SocialPlayer().GetName(SocialPlatform::SELF, PlayerNameFormat::FIRST_NAME, true, false), "Unknown");

    QM::SocialPlayer me(SocialPlatform::NATIVE, "1", "Ada", "Byron");
    me.SetPlayerAsMe();
    EXPECT_FALSE(me.IsPlayerMe()) << "without the game's own account";
    me.AddPlayerToPlatform(SocialPlatform::SELF, "2", "", "");
    me.SetPlayerAsMe();
    EXPECT_EQ(me.GetName(SocialPlatform::NATIVE, PlayerNameFormat::FIRST_NAME, false, false), "Me");
    EXPECT_EQ(me.GetName(SocialPlatform::NATIVE, PlayerNameFormat::FIRST_NAME, false, true), "Ada");
}

TEST_F(PlatformPlayers, AreKnownOnceOnEachPlatform) {
    QM::SocialPlayer player(SocialPlatform::SELF, "7", "Ada", "");
    player.AddPlayerToPlatform(SocialPlatform::SELF, "8", "Bob", "");
    player.AddPlayerToPlatform(SocialPlatform::NATIVE, "N7", "Ada", "");
    player.SetIsPlayerOnline(SocialPlatform::NATIVE, true);
    std::vector<SocialPlatform> online;
    EXPECT_TRUE(player.IsPlayerOnline(online));
    EXPECT_THAT(online, ElementsAre(SocialPlatform::NATIVE));
    EXPECT_TRUE(player.IsPlayerOnline(SocialPlatform::NATIVE));
    EXPECT_FALSE(player.IsPlayerOnline(SocialPlatform::SELF) || player.IsPlayerOnline(SocialPlatform::FACEBOOK));
    player.DownloadAvatar(SocialPlatform::FACEBOOK);
    player.DownloadAvatar(SocialPlatform::NATIVE);
    EXPECT_THAT(heard.avatars, ElementsAre("N7"));
    EXPECT_TRUE(player.DoesPlayerHaveId("N7"));
    EXPECT_FALSE(player.DoesPlayerHaveId(SocialPlatform::SELF, "8"));
    EXPECT_FALSE(player.DoesPlayerHaveId(SocialPlatform::FACEBOOK, ""));
    player.RemovePlayerFromPlatform(SocialPlatform::NATIVE);
    player.RemovePlayerFromPlatform(SocialPlatform::SELF);
    EXPECT_EQ(player.GetNumberOfConnectedPlatforms(), 1);
    EXPECT_EQ(player.GetUserIdForPlatform(SocialPlatform::SELF), "7");
}

TEST_F(PlatformPlayers, AreFoundByAnyOfTheirIdsAndForgottenWithTheLast) {
    SocialManager& people = *SocialManager::Instance();
    EXPECT_TRUE(people.GetMe()->IsPlayerMe());
    people.SetMe(nullptr);
    EXPECT_TRUE(people.GetMe()->IsPlayerMe()) << "found again";
    EXPECT_TRUE(people.GetLeaderboards(SocialPlatform::NATIVE, "wins", true).empty());
    EXPECT_TRUE(people.AddFriend(SocialPlatform::NATIVE, "N1", "Ada", "", {}));
    EXPECT_FALSE(people.AddFriend(SocialPlatform::NATIVE, "N1", "Bob", "", {}));
    EXPECT_TRUE(people.AddFriend(SocialPlatform::FACEBOOK, "F1", "Ada", "", {"", "N1"})) << "the same person";
    QM::SocialPlayer* const ada = people.GetPlayerWithId("F1");
    EXPECT_EQ(people.GetPlayerWithId(SocialPlatform::NATIVE, "N1"), ada);
    EXPECT_EQ(people.GetPlayerWithId(""), nullptr);
    EXPECT_THAT(people.GetPlayersInPlatforms({SocialPlatform::FACEBOOK, SocialPlatform::NATIVE}), ElementsAre(ada));

    engine::Texture& nobodysPicture = engine::Texture::New(16, 16);
    people.SetDefaultAvatar(nobodysPicture);
    EXPECT_EQ(ada->GetAvatar(SocialPlatform::NATIVE), &nobodysPicture);

    people.RemovePlayersInPlatform(SocialPlatform::FACEBOOK, true);
    people.RemovePlayersWithNoPlatforms();
    EXPECT_THAT(people.GetPlayersInPlatform(SocialPlatform::NATIVE), ElementsAre(ada));
    for (const SocialPlatform each : {SocialPlatform::NATIVE, SocialPlatform::SELF})
        people.RemovePlayersInPlatform(each, true);
    people.RemovePlayersWithNoPlatforms();
    EXPECT_EQ(people.GetPlayerWithId("N1"), nullptr);
    EXPECT_NE(people.GetMe(), nullptr);
}

// What nobody asks for yet.
TEST_F(PlatformPlayers, TheirNetworkMayBeAskedForMore) {
    struct Network : services::SocialNetwork {
        bool IsInitialised() const override { return true; }
        bool IsLoggedIn() const override { return isLoggedIn; }
        void LogInWithPublishPermissions(const Permissions& permissions, Answered answered) override {
            asked = permissions;
            answered(answer ? &*answer : nullptr);
        }
        void Query(const std::string& path, const std::map<std::string, std::string>& fields,
                   Answered answered) override {
            asked = {path, fields.at("fields")};
            answered(nullptr);
        }
        bool isLoggedIn = false;
        std::optional<Answer> answer;
        Permissions asked;
    } network;
    struct Told : engine::Object {
        void OnResult(const SocialPlatform&, const bool& success) { results += success ? "yes " : "no "; }
        void OnLogin(const SocialPlatform&, const LoginResult& result, const LoginContext&) {
            if (result == LoginResult::Cancelled) results += "cancelled ";
        }
        std::string results;
    } told;
    services::SocialNetwork::Set(&network);
    QM::Messaging::AddListener(Messages::OnPlatformRequestFurtherPermissionsResult, &told, &Told::OnResult);
    QM::Messaging::AddListener(Messages::OnPlatformLoginResult, &told, &Told::OnLogin);
    engine::AssetBundle::Open("network", {{"resources/network.json",
                                           R"({"components": [{"class": "SocialPlatformController_FB",
                                               "m_writePermissions": ["publish_scores"]}]})"}});
    auto& controller = *engine::Instantiate(*engine::Resources::Load<engine::SceneObject>("network"))
                            .GetComponent<SocialPlatformController>();
    controller.RequestFurtherPermissions();
    controller.RequestDisplayName();
    EXPECT_THAT(network.asked, ElementsAre()) << "not before he has logged in";
    network.isLoggedIn = true;
    controller.RequestFurtherPermissions();
    network.answer.emplace();
    controller.RequestFurtherPermissions();
    network.answer->cancelled = true;
    controller.RequestFurtherPermissions();
    EXPECT_EQ(told.results, "no yes cancelled ");
    EXPECT_THAT(network.asked, ElementsAre("publish_scores"));
    controller.RequestDisplayName();
    EXPECT_THAT(network.asked, ElementsAre("/me", "name"));
    EXPECT_FALSE(controller.IsBusy());
    services::SocialNetwork::Set(nullptr);
}

TEST_F(PlatformPlayers, TheGamesOwnAccountIsAlwaysThereAndTellsOfItsScores) {
    auto& own = engine::SceneObject::New("Own").AddComponent<SocialPlatformController_Self>();
    own.Init();
    EXPECT_TRUE(own.IsAvailable() && own.IsInitialized() && own.IsLoggedIn());
    SocialManager::Register(own);
    SocialLeaderboardManager::Instance()->AddLeaderboardData({{SocialPlatform::SELF, "wins"}});
    QM::SocialPlayer me(SocialPlatform::SELF, "1", "", "");
    me.SetPlayerAsMe();
    me.UpdateHighscores("wins", 50, {}, true, false, false);
    EXPECT_EQ(me.GetScore(SocialPlatform::SELF, "wins", true), 50) << "it keeps none itself";
    EXPECT_THAT(heard.posts, ElementsAre("wins 50"));
}

TEST_F(PlatformPlayers, PostABestScoreWhereThatBoardExists) {
    SocialLeaderboardManager& boards = *SocialLeaderboardManager::Instance();
    boards.AddLeaderboardData({{SocialPlatform::NATIVE, "lost"}});
    boards.AddLeaderboardData({{SocialPlatform::SELF, "wins"}, {SocialPlatform::NATIVE, "native.wins"}});
    boards.AddLeaderboardData({{SocialPlatform::SELF, "falls"}, {SocialPlatform::NATIVE, ""}});
    EXPECT_EQ(boards.GetLeaderboardID("wins", SocialPlatform::NATIVE), "native.wins");
    EXPECT_EQ(boards.GetLeaderboardID("falls", SocialPlatform::SELF), "falls");
    EXPECT_EQ(boards.GetLeaderboardID("falls", SocialPlatform::NATIVE), "");

    QM::SocialPlayer me(SocialPlatform::SELF, "1", "", ""), other(SocialPlatform::NATIVE, "2", "", "");
    me.SetPlayerAsMe();
    EXPECT_TRUE(me.UpdateHighscores("wins", 0, {}, false, false, false)) << "the first, and nobody hears of a 0";
    EXPECT_TRUE(me.UpdateHighscores("wins", 50, {}, true, false, false));
    EXPECT_FALSE(me.UpdateHighscores("wins", 40, {}, true, false, false));
    EXPECT_TRUE(me.UpdateHighscores("wins", 30, {}, false, true, false));
    EXPECT_TRUE(me.UpdateHighscores("falls", 9, {}, true, false, false));
    EXPECT_TRUE(other.UpdateHighscores("wins", 60, {}, true, false, true));
    EXPECT_THAT(platform.posted, ElementsAre("native.wins 50", "native.wins 30"));
    EXPECT_THAT(heard.scores, ElementsAre("wins 50 mine", "wins 40 mine", "wins 30 mine", "falls 9 mine"));

    EXPECT_EQ(me.GetScore(SocialPlatform::NATIVE, "wins", false), 50);
    EXPECT_EQ(me.GetScore(SocialPlatform::NATIVE, "wins", true), 70);
    EXPECT_EQ(other.GetScore(SocialPlatform::NATIVE, "wins", true), 90);
    EXPECT_EQ(other.GetScore(SocialPlatform::NATIVE, "", true), 0);
}

}  // namespace
