#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "tests/server/rules/test_server.h"

namespace server_test {
namespace {

class Quests : public testing::Test {
protected:
    Json Set() { return ann.Do("Quests_GetDailyQuests")["quests"]; }
    Json In(const std::string& slot) {
        const Json quests = Set();
        for (const Json& quest : quests.Items()) {
            if (quest["slot"].AsString() == slot) return quest;
        }
        return {};
    }
    static Json Named(const Json& quest) {
        return Json::Object({{"questId", quest["questId"]}, {"slot", quest["slot"]}});
    }
    static Json ClaimOf(const Json& quest) {
        Json claim = Named(quest);
        claim["rewardId"] = -1;
        claim["claimAllRewards"] = 1;
        return claim;
    }
    static Json RerollOf(const Json& quest, std::string_view payment) {
        Json reroll = Named(quest);
        reroll["rerollRequestType"] = payment;
        return reroll;
    }
    Json Report(const std::string& progress) {
        return ann.Do("Quests_SignalProgress", Json::Object({{"progress", J(progress)}}))["quests"];
    }
    Json Upgrade(const char* unitId) {
        return ann.Do("Player_UpgradeUnit", Json::Object({{"upgradeType", "Level"}, {"targetUnitId", unitId}}));
    }

    TestServer host;
    NewPlayer ann{host, "Ann"};
};

TEST_F(Quests, BeginWithThreeThatLeadThroughTheFirstHour) {
    EXPECT_EQ(In("daily1")["questId"], "ftueWin");
    EXPECT_EQ(In("daily1")["type"], "fixed_ftue");
    EXPECT_EQ(ann.ErrorOf("Quests_ClaimCompletedQuest", ClaimOf(In("daily1"))), "QUEST_IS_NOT_COMPLETE");
    ann.Fight(0);
    const Json upgrade = Upgrade("uArcher");
    EXPECT_EQ(upgrade["contextAgnosticPayloads"]["updatedQuestsState"].At(1)["currentScore"], 1)
        << "the answer tells what it has moved";

    const int64_t gold = ann.Gold();
    const Json first = In("daily1");
    ann.inbox.clear();
    const Json claim = ann.Do("Quests_ClaimCompletedQuest", ClaimOf(first));
    EXPECT_TRUE(ann.inbox.empty()) << "the client adds the rewards itself";
    EXPECT_FALSE(claim.Has("contextAgnosticPayloads")) << "the panel that claimed shows the new set";
    EXPECT_EQ(claim["claimedRewards"], first["rewardOptions"].At(0));
    EXPECT_EQ(ann.Gold(), gold + 50);
    EXPECT_EQ(claim["quests"].At(0)["type"], "daily");
    EXPECT_EQ(ann.ErrorOf("Quests_ClaimCompletedQuest", ClaimOf(first)), "NO_SUCH_QUEST") << "once";
}

TEST_F(Quests, CountNoMoreThanTheBattlesSinceTheLastReport) {
    Set();
    host.Levers().ChangeData("quests", [](Json& quests) {
        quests["first"] =
            J("[{'id': 'a', 'text': 'A', 'deed': 'cardPlayed', 'target': 1000, 'pays': [{'currencyType': "
              "'softCurrency', 'amountToGive': 1}]}, {'id': 'b', 'text': 'B', 'deed': 'wonWithGeneral', "
              "'target': 1000, 'pays': [{'currencyType': 'softCurrency', 'amountToGive': 1}]}, {'id': "
              "'c', 'text': 'C', 'deed': 'inviteFriendToGame', 'target': 9, 'pays': [{'currencyType': "
              "'softCurrency', 'amountToGive': 1}]}]");
    });
    NewPlayer eve(host, "Eve");
    eve.Do("Quests_GetDailyQuests");
    const auto report = [&](const char* progress) {
        const Json quests = eve.Do("Quests_SignalProgress", Json::Object({{"progress", J(progress)}}))["quests"];
        return std::vector{quests.At(0)["currentScore"].AsInt(), quests.At(1)["currentScore"].AsInt(),
                           quests.At(2)["currentScore"].AsInt()};
    };
    const char* const lies =
        "{'cardPlayed': {'uArcher': 1000000, 'uSquad': 5}, 'wonWithGeneral': {'generalBrugnarr': 7}}";
    EXPECT_THAT(report(lies), testing::ElementsAre(0, 0, 0)) << "without a battle";
    eve.Fight(1);
    EXPECT_THAT(report(lies), testing::ElementsAre(60, 0, 0)) << "a lost one";
    EXPECT_THAT(report(lies), testing::ElementsAre(60, 0, 0)) << "told twice";
    eve.Fight(0);
    EXPECT_THAT(report("{'cardPlayed': {'uArcher': 3, 'uGrunt': 9, 'generalBrugnarr': 1, 'nobody': 4, 'sFrost': -5}, "
                       "'wonWithGeneral': {'generalBrugnarr': 1}, 'nonsense': {'a': 1}}"),
                testing::ElementsAre(63, 1, 0))
        << "cards alone";
    for (int tries = 0; tries < 3; ++tries) report("{'inviteFriendToGame': {'count': 50}}");
    EXPECT_THAT(report("{}"), testing::ElementsAre(63, 1, 1)) << "once a day";
}

TEST_F(Quests, PointsBuyTheCometWhoseTurnItIs) {
    host.Levers().ChangeData("new_player", [](Json& start) { start["currencies"]["questPoints"] = 10'000; });
    NewPlayer eve(host, "Eve");
    const auto buy = [&](const char* comet, int points) {
        return eve.ErrorOf("Store_PurchaseItemRequest", Json::Object({{"shortCode", comet},
                                                                      {"quantity", 1},
                                                                      {"currencyShortCode", "questPoints"},
                                                                      {"currencyToSpend", points}}));
    };
    const auto next = [&] { return eve.Do("Quests_AdvanceCometCycle")["cycledCometDetail"]["cometType"].AsString(); };
    next();
    EXPECT_NE(buy("shopComet3", 250), "") << "out of turn, however often the cycle is told to move on";
    EXPECT_NE(buy("shopComet1", 1), "");
    for (const auto& [comet, points] : std::vector<std::pair<const char*, int>>{{"shopComet1", 100},
                                                                                {"shopComet1", 100},
                                                                                {"shopComet3", 250},
                                                                                {"shopComet1", 100},
                                                                                {"shopComet1", 100},
                                                                                {"shopComet5", 600},
                                                                                {"shopComet1", 100}}) {
        EXPECT_EQ(next(), comet);
        EXPECT_EQ(buy(comet, points), "") << comet;
    }
}

}  // namespace
}  // namespace server_test
