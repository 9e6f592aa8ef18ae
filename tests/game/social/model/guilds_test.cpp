#include <gmock/gmock.h>

#include "game/player/model/player_manager.h"
#include "game/social/model/guilds/guilds_provider.h"
#include "game/social/model/players/player_dialogs.h"
#include "game/social/model/players/social_data_store.h"
#include "game/social/model/players/social_presence.h"
#include "game/social/presence/presence.h"
#include "game/ui/standard_dialogs/general.h"
#include "tests/game/client/online/test_client.h"

namespace {

using services::Json;
using testing::ElementsAre;

class GuildOfPlayer : public testing::Test, public TestClient {
protected:
    GuildOfPlayer() {
        changeServerSettings = [](server::HostSettings& settings) { settings.server.development = true; };
        SignIn();
        Ask("DEV_AwardXP", R"({"xp": 60})");  // level 3
        Session().RefreshPlayerDetails();     // what that has paid
        Levers().ChangeData("properties", [](Json& data) { data["GuildConfigInfo"]["creationCost"]["amount"] = 50; });
        other = AnotherPlayer();
        RunFor(0.5);
    }
    ~GuildOfPlayer() override { other.reset(); }

    static GuildsProvider& Provider() { return *GuildsProvider::Instance(); }
    static SocialDataStore& Store() { return *SocialDataStore::Instance(); }
    static GuildConfig Config(const std::string& name, bool isPrivate = false) {
        return {name, "Hoot", isPrivate, 0, "V1:020A00101F00"};
    }
    // What the form hears: "" after success, else the fields at fault, or "?".
    std::string Found(const GuildConfig& config) { return Submit(&GuildsProvider::RequestCreate, config); }
    std::string Edit(const GuildConfig& config) { return Submit(&GuildsProvider::RequestUpdate, config); }
    std::string Submit(void (GuildsProvider::*request)(const GuildConfig&, GuildsProvider::GuildUpdateResults),
                       const GuildConfig& config) {
        std::optional<std::string> heard;
        (Provider().*request)(config, [&](bool succeeded, const std::vector<std::string>& badFields) {
            heard = succeeded ? "" : badFields.empty() ? "?" : badFields[0];
        });
        RunUntil([&] { return heard.has_value(); });
        RunFor(0.5);
        return heard.value_or("nothing");
    }
    Json AskOther(const std::string& key, const Json& attributes) {
        return Ask(*other, services::BackendRequest::Event(key, attributes.ToText())).body;
    }
    void LetOtherJoin() { AskOther("Guilds_Join", Json::Object({{"teamId", Store().CurrentGuildId()}})); }
    static GuildRole RoleOfOther(const std::string& id) {
        const SocialPlayerPtr member = Store().LocalPlayerIsInGuild() ? Store().CurrentGuild()->GetMember(id) : nullptr;
        return member ? member->Role() : GuildRole::NoGuild;
    }
    std::int64_t GoldOnServer() {
        return Ask(services::BackendClient::Current(), services::BackendRequest::AccountDetails())
            .body["currencies"]["softCurrency"]
            .AsInt();
    }
    static std::int64_t Gold() { return PlayerManager::Player().GetCurrencyCount(CurrencyType::softCurrency); }

    std::unique_ptr<services::BackendClient> other;
};

TEST_F(GuildOfPlayer, TwoFoundJoinPromoteAndKick) {
    const std::int64_t gold = Gold();
    EXPECT_EQ(Found(Config("Owls")), "");
    EXPECT_EQ(Gold(), gold - 50);
    EXPECT_EQ(Store().GetLocalPlayerGuildRole(), GuildRole::Leader);
    EXPECT_EQ(PlayerManager::Player().GuildName(), "Owls");
    EXPECT_TRUE(Store().LocalPlayerHasPermissionForGuildAction("disband"));
    EXPECT_TRUE(Session().ScriptData()["guildJoinTime"].IsInt());

    LetOtherJoin();
    const std::string id = other->UserId();
    ASSERT_TRUE(RunUntil([&] { return RoleOfOther(id) == GuildRole::Member; }, 1));
    Provider().RequestChangeRole(id, GuildRole::CoLeader);
    ASSERT_TRUE(RunUntil([&] { return RoleOfOther(id) == GuildRole::CoLeader; }, 1));
    AskOther("Guilds_Update", Json::Object({{"guildConfig", Config("Eagle Owls").ToJson()}}));
    ASSERT_TRUE(RunUntil([&] { return Store().CurrentGuild()->Profile()->GuildDisplayName() == "Eagle Owls"; }, 1));
    Provider().RequestKick(id);
    ASSERT_TRUE(RunUntil([&] { return RoleOfOther(id) == GuildRole::NoGuild; }, 1));

    Provider().RequestInvitePlayerIntoGuild(id);  // else he would have to ask
    RunFor(0.5);
    LetOtherJoin();
    RunFor(0.5);
    Provider().RequestChangeRole(id, GuildRole::Leader);
    RunFor(0.5);
    AskOther("Guilds_Disband", Json::Object());
    ASSERT_TRUE(RunUntil([] { return Store().PlayerGuildState() == PlayerGuildState::NotInGuild; }, 1));
    ASSERT_TRUE(RunUntil([] { return Store().HasAnyGuildsFromSource(GuildSource::Recommended); }, 1));
}

TEST_F(GuildOfPlayer, AFormHearsOfItsOwnAnswerAndOfWhatItCanMend) {
    EXPECT_EQ(Found(Config("Ow")), "guildName");
    EXPECT_FALSE(HasDialog());
    Levers().FailNext("Guilds_CreateAndJoin", "SERVER_ERROR");
    EXPECT_EQ(Found(Config("Owls")), "?");
    EXPECT_TRUE(AwaitDialog<DialogDefinition_General>());
    EXPECT_FALSE(GuildsProvider::PlayerIsInGuild());
}

TEST_F(GuildOfPlayer, NothingArrivedIsSaidOnlyWhenItIsTrue) {
    const struct {
        const char* key;
        GuildConfig config;
    } forms[] = {{"Guilds_CreateAndJoin", Config("Owls")}, {"Guilds_Update", Config("Eagle Owls", true)}};
    for (const auto& [key, config] : forms) {
        const auto submit = [&] { return GuildsProvider::PlayerIsInGuild() ? Edit(config) : Found(config); };
        Levers().LoseNextRequest(key);
        EXPECT_EQ(submit(), "?") << key;
        ASSERT_TRUE(AwaitDialog<DialogDefinition_General>()) << key;
        AnswerDialog({});
        RunFor(1);
        Levers().LoseNextAnswer(key);
        EXPECT_EQ(submit(), "") << key;
        EXPECT_FALSE(HasDialog()) << key;
    }
}

// In the end the client shows what the server holds, whatever was lost on the way.
TEST_F(GuildOfPlayer, LostRequestsAndAnswersLeaveNothingWrong) {
    const auto expectTheTruth = [&](const char* after) {
        RunFor(15);  // the request times out
        while (HasDialog()) {
            AnswerDialog({});
            RunFor(0.5);
        }
        const Json guild = Ask("Guilds_Get", R"({"teamId": ""})").ScriptData()["guild"];
        EXPECT_EQ(Store().CurrentGuildId(), guild["teamId"].AsString()) << after;
        for (const Json& member : guild["members"].Items()) {
            EXPECT_EQ(static_cast<int>(RoleOfOther(member["id"].AsString())), member["role"].AsInt()) << after;
        }
        if (Store().LocalPlayerIsInGuild()) {
            EXPECT_EQ(Store().CurrentGuild()->Members().size(), guild["members"].Size()) << after;
        }
        EXPECT_EQ(Gold(), GoldOnServer()) << after;
    };
    const std::int64_t gold = Gold();
    Levers().LoseNextRequest("Guilds_CreateAndJoin");
    EXPECT_EQ(Found(Config("Owls")), "?");
    expectTheTruth("founding never arrived");
    Levers().LoseNextAnswer("Guilds_CreateAndJoin");
    EXPECT_EQ(Found(Config("Owls")), "");
    expectTheTruth("founding was carried out");
    EXPECT_EQ(Gold(), gold - 50) << "paid once";
    const std::string id = other->UserId();
    for (const bool isAnswer : {false, true}) {
        const auto loseNext = [&](const char* key) {
            isAnswer ? Levers().LoseNextAnswer(key) : Levers().LoseNextRequest(key);
        };
        loseNext("Guilds_SendGuildInvite");
        Provider().RequestInvitePlayerIntoGuild(id);
        expectTheTruth("inviting");
        const FeedPtr feed = Store().GetFeed(FeedType::Guild, Store().CurrentGuildId());
        EXPECT_EQ(feed && feed->HasMembershipInviteOrRequestWithPlayer(id), isAnswer);
        LetOtherJoin();
        RunFor(0.5);
        loseNext("Guilds_SetMemberRole");
        Provider().RequestChangeRole(id, GuildRole::Officer);
        expectTheTruth("a new role");
        EXPECT_EQ(RoleOfOther(id), isAnswer ? GuildRole::Officer : GuildRole::Member);
        loseNext("Guilds_Kick");
        Provider().RequestKick(id);
        expectTheTruth("kicking");
        EXPECT_EQ(RoleOfOther(id), isAnswer ? GuildRole::NoGuild : GuildRole::Member);
        AskOther("Guilds_Leave", Json::Object());
    }
    Levers().LoseNextAnswer("Guilds_Disband");
    Provider().RequestDisband();
    expectTheTruth("disbanding");
    Levers().LoseNextAnswer("Guilds_Join");
    Provider().RequestJoin("foxes");
    expectTheTruth("joining");
    Levers().LoseNextAnswer("Guilds_Leave");
    Provider().RequestLeave();
    expectTheTruth("leaving");
}

TEST_F(GuildOfPlayer, WhatCouldNotBeFetchedIsAskedForAgain) {
    Session().LogOutKeepingAccount();
    for (const char* key : {"Guilds_Get", "Guilds_GetRecommended"}) {
        Levers().FailNext(key, "SERVER_ERROR");
        Levers().FailNext(key, "SERVER_ERROR");
    }
    RunFor(1);
    Session().LoginWithSavedCredentials();
    ASSERT_TRUE(RunUntil([] { return Store().HasAnyGuildsFromSource(GuildSource::Recommended); }, 30));
    Provider().SetSearchQuery("  ");
    EXPECT_FALSE(Provider().HasSearchQuery());
    Provider().SetSearchQuery(" FOX ");
    ASSERT_TRUE(RunUntil([] { return Store().HasAnyGuildsFromSource(GuildSource::SearchResults); }));
    EXPECT_EQ(Store().GetSortedListOfKnownGuilds(GuildSource::SearchResults).at(0)->GuildDisplayName(), "Two Foxes");
}

TEST_F(GuildOfPlayer, ARequestToJoinWaitsAndAGuildForBetterPlayersSaysSo) {
    Provider().RequestJoin("skylarks");
    const auto* const pending = AwaitDialog<DialogDefinition_General>();
    ASSERT_TRUE(pending);
    EXPECT_EQ(pending->BodyText, QM::Text::Get("STR_SOCIAL_GUILDS_JOIN_REQUEST_PENDING_BODY"));
    EXPECT_FALSE(Session().ScriptData().Has("guildJoinTime"));
    AnswerDialog({});
    RunFor(1);
    Levers().MoveClock(60'000);
    ASSERT_TRUE(RunUntil([] { return Store().CurrentGuildId() == "skylarks"; }, 10)) << "it lets everybody in";
    ASSERT_TRUE(RunUntil([&] { return Session().ScriptData()["guildJoinTime"].IsInt(); }, 5));

    Store().UpdateGuildProfile("best", {.teamId = "best", .minRankPoints = PlayerManager::Player().RankPoints() + 2});
    Provider().RequestJoin("best");
    ASSERT_TRUE(AwaitDialog<DialogDefinition_General>());
    EXPECT_EQ(RequestsSeen("Guilds_Join").size(), 1u);
    AnswerDialog({});
    Session().LogOutKeepingAccount();
    RunFor(0.5);
    Provider().RequestJoin("best");
    RunFor(0.5);
    EXPECT_FALSE(HasDialog()) << "who is signed out lacks no points";
}

// One has only switched windows, the other one has left.
TEST_F(GuildOfPlayer, OfThoseWhoAreAwayTheLastToGoStandsFirst) {
    ASSERT_EQ(Found(Config("Owls")), "");
    std::unique_ptr<services::BackendClient> early = AnotherPlayer();
    RunFor(0.5);
    const std::string earlyId = early->UserId(), guild = Store().CurrentGuildId();
    Ask(*early, services::BackendRequest::Event("Guilds_Join", Json::Object({{"teamId", guild}}).ToText()));
    LetOtherJoin();
    early.reset();
    RunFor(0.5);
    Levers().MoveClock(std::chrono::milliseconds(std::chrono::hours(30)).count());
    AskOther("Player_UpdatePresence", Json::Object({{"presenceString", "OFFLINE"}}));
    Provider().RefreshMembers();
    RunFor(0.5);
    std::vector<std::string> ids;
    for (const SocialPlayerPtr& member : Store().CurrentGuild()->GetSortedMemberList(GuildSortOrder::LastSeen))
        ids.push_back(member->PlayerId());
    EXPECT_THAT(ids, ElementsAre(Session().UserId(), other->UserId(), earlyId));
}

TEST_F(GuildOfPlayer, APlayersProfileIsShownToWhoeverAsks) {
    Store().ShowArbitraryPlayerProfile("wren");
    const auto* const shown = AwaitDialog<DialogDefinition_RemotePlayerProfile>();
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->ShownPlayer->DisplayName() + shown->GuildProfile->GuildDisplayName(), "WrenTwo Foxes");
}

// --- What each moment sends

TEST_F(GuildOfPlayer, ThePresenceIsPostedAtOnceAndEveryFiftySeconds) {
    const auto posts = [&] {
        std::vector<std::string> codes;
        for (const Json& post : RequestsSeen("Player_UpdatePresence"))
            codes.push_back(post["presenceString"].AsString());
        return codes;
    };
    OwnPresence::Set("FE");
    RunFor(1);
    EXPECT_THAT(posts(), ElementsAre()) << "nobody is there to see it";
    Found(Config("Owls"));
    EXPECT_THAT(posts(), ElementsAre("FE"));
    RunFor(49);
    EXPECT_THAT(posts(), ElementsAre("FE"));
    RunFor(1.5);
    EXPECT_THAT(posts(), ElementsAre("FE", "FE"));
    OwnPresence::Set("MM");
    RunFor(0.2);
    Messaging::Dispatch(Messages::OnApplicationFocusChanged, false);
    Messaging::Dispatch(Messages::OnApplicationFocusChanged, true);
    RunFor(0.2);
    EXPECT_THAT(posts(), ElementsAre("FE", "FE", "MM", "OFFLINE", "MM"));
}

TEST(PresenceInterest, IsToldAtOnceEndedAfterFiveSecondsAndRenewedInBetween) {
    const auto start = engine::Clock::UtcNow();
    SocialPresenceModel& model = *SocialPresenceModel::Instance();
    const struct {
        double second;
        std::optional<bool> mark, told;
    } moments[] = {{0, true, true}, {1, false, {}},   {3, true, {}}, {5, false, {}},   {9.9, {}, {}}, {10.1, {}, false},
                   {11, {}, {}},    {20, true, true}, {24, {}, {}},  {25.1, {}, true}, {26, {}, {}}};
    for (const auto& [second, mark, told] : moments) {
        engine::Clock::SetUtcNow(start + std::chrono::milliseconds(static_cast<int>(second * 1000)));
        if (mark) model.MarkInterested(*mark);
        EXPECT_EQ(model.PopNewValueIfAvailable(), told) << second;
    }
    engine::ResetProcess();
}

}  // namespace
