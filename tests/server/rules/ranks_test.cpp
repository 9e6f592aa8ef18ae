#include <gtest/gtest.h>

#include "tests/server/rules/test_server.h"

namespace server_test {
namespace {

class Ranks : public testing::Test {
protected:
    void Award(int rankPoints) { ann.Do("DEV_AwardRankPoints", Json::Object({{"rankPoints", rankPoints}})); }
    std::string ClaimRealm(const char* rewardId) {
        return ann.ErrorOf("Player_ClaimRovorodReward",
                           Json::Object({{"rewardId", rewardId}, {"useResponseTracking", 1}}));
    }
    Json LeagueClaim(const char* rewardId, int season = 2, const char* set = "league_1") {
        return Json::Object({{"rewardId", rewardId}, {"rewardSetId", set}, {"seasonIndex", season}});
    }
    Json SlotClaim(int slot, int vip) { return Json::Object({{"slotIndex", slot}, {"vip", vip}}); }
    Json Rows() { return ann.Do("Seasons_GetCurrentSeason")["victoryRewardsSlots"]; }
    // Ranked matches against the computer, which end with this score.
    Json Fight(int score) {
        ann.Do("Matchmaking_StartBotMatch", J("{'type': 1}"));
        ann.Do("Matchmaking_EndBotMatch",
               Json::Object({{"winnerIdx", 1}, {"playerScore", score}, {"opponentScore", 3}}));
        return ann.TakePush("matchResult")["victoryRewardsSlots"];
    }
    void Fill(int slots) {
        for (int match = 0; match * 2 < slots * 10; ++match) Fight(2);
    }
    TestServer& RichHost() {
        host.Levers().ChangeData("new_player", [](Json& start) { start["currencies"]["hardCurrency"] = 1000; });
        return host;
    }
    void BuyPass() {
        ann.Do("Store_PurchaseItemRequest", J("{'shortCode': 'vipPass', 'virtualGoodSourceHint': '', 'quantity': 1, "
                                              "'currencyShortCode': 'hardCurrency', 'currencyToSpend': 300}"));
    }
    int64_t Gems() { return ann.PlayerData()["currencies"]["hardCurrency"].AsInt(); }

    TestServer host{true, [](server::Settings& settings) { settings.development = true; }};
    NewPlayer ann{RichHost(), "Ann"};
};

TEST_F(Ranks, ARealmsRewardIsPaidOnceToWhoHasEverReachedIt) {
    const int64_t gold = ann.Gold();
    EXPECT_EQ(ClaimRealm("realm1_400"), "NOT_REACHED");
    EXPECT_EQ(ClaimRealm("silver_2700"), "UNKNOWN_REWARD");
    Award(200);
    Award(-150);
    ann.inbox.clear();
    const Json claim = J("{'rewardId': 'realm1_400', 'useResponseTracking': 1}");
    Json paid = ann.Do("Player_ClaimRovorodReward", claim);
    EXPECT_EQ(paid["claimedRewards"].At(0)["amountToGive"], 100);
    EXPECT_EQ(paid["playerRovorodProgress"]["rovorodRewardProgress"].At(1)["claimed"], true);
    EXPECT_TRUE(paid["trackedResponseId"].AsString().starts_with("rovorodRewards|"));
    EXPECT_TRUE(ann.inbox.empty()) << "the client adds it itself";
    ann.RestartServer();
    EXPECT_EQ(ClaimRealm("realm1_400"), "ALREADY_CLAIMED");
    EXPECT_EQ(ann.Gold(), gold + 100);
    const Json progress = ann.Do("Player_GetRovorodRewardProgress")["playerRovorodProgressData"];
    EXPECT_EQ(progress, paid["playerRovorodProgress"]);
}

TEST_F(Ranks, ALeaguesRewardComesAgainWithEachSeasonThatIsEntered) {
    Award(2700);
    EXPECT_EQ(ann.ErrorOf("Seasons_ClaimLeagueReward", LeagueClaim("silver_2800")), "NOT_ENROLLED");
    ann.Do("Seasons_EnrollPlayer", J("{'seasonIndex': 2}"));
    const int64_t gold = ann.Gold();
    const Json paid = ann.Do("Seasons_ClaimLeagueReward", LeagueClaim("silver_2800"));
    EXPECT_EQ(paid["awardedReward"]["amountToGive"], 600);
    EXPECT_TRUE(paid["trackedResponseId"].AsString().starts_with("seasonRovorodRewards|"));
    const std::tuple<Json, const char*> refused[] = {
        {LeagueClaim("silver_2800"), "ALREADY_CLAIMED"},
        {LeagueClaim("silver_3000"), "NOT_REACHED"},
        {LeagueClaim("silver_2700", 1), "SEASON_NOT_RUNNING"},
        {LeagueClaim("silver_2700", 2, "league_2"), "UNKNOWN_REWARD"},
        {LeagueClaim("realm1_400", 2, "realms"), "UNKNOWN_REWARD"},
    };
    for (const auto& [claim, error] : refused) EXPECT_EQ(ann.ErrorOf("Seasons_ClaimLeagueReward", claim), error);
    EXPECT_EQ(ann.Gold(), gold + 600);
    EXPECT_EQ(ann.Do("Seasons_GetCurrentSeason")["currentSeasonEntryRecord"]["state"]["claimedRewards"],
              J("[{'rewardId': 'silver_2800', 'claimed': true}]"));

    host.now += 28 * kDay;
    Award(100);
    ann.Do("Seasons_EnrollPlayer", J("{'seasonIndex': 3}"));
    ann.Do("Seasons_ClaimLeagueReward", LeagueClaim("silver_2800", 3));
    EXPECT_EQ(ann.Gold(), gold + 1200);
}

TEST_F(Ranks, ALeaguesRewardThatWasNotClaimedComesOnceWhenItsSeasonIsOver) {
    const auto gifts = [&] {
        return ann.Do("ConsumePendingRewards", J("{'rewardEntryType': 'CSCustomReward'}"))["results"];
    };
    gifts();  // the welcome
    Award(2900);
    ann.Do("Seasons_EnrollPlayer", J("{'seasonIndex': 2}"));
    ann.Do("Seasons_ClaimLeagueReward", LeagueClaim("silver_2900"));
    EXPECT_EQ(gifts().Size(), 0u) << "there is time yet";
    host.now += 2 * 28 * kDay;
    const int64_t gold = ann.Gold();
    const Json late = gifts();
    ASSERT_EQ(late.Size(), 1u);
    EXPECT_EQ(late.At(0)["rewardItems"], J("[{'currencyType': 'softCurrency', 'amountToGive': 1300}, "
                                           "{'unitId': 'hHaldor', 'amountToGive': 1}, "
                                           "{'unitId': 'uBrood', 'amountToGive': 4}]"));
    EXPECT_EQ(ann.Gold(), gold + 1300);
    EXPECT_EQ(gifts().Size(), 0u);
    host.Levers().ChangeData("rank_track", [](Json& track) {
        Json later = track["leagues"]["league_1"].At(0);
        later["rewardId"] = "later";
        track["leagues"]["league_1"] = Json::Array({later});
    });
    EXPECT_EQ(gifts().Size(), 0u) << "what an update adds is for the seasons to come";
}

TEST_F(Ranks, LostMatchesFillTheRowTooAndASlotWaitsForTheOneBefore) {
    EXPECT_EQ(Rows().Size(), 30u);
    Fill(1);
    Json row = Fight(3);
    EXPECT_EQ(row.At(0)["progress"], 10);
    EXPECT_EQ(row.At(1)["progress"], 3);
    EXPECT_EQ(row.At(1)["availableAt"], host.now + 4 * 3600 * kSecond) << "known while it still fills";
    const int64_t gold = ann.Gold();
    const Json claimed = ann.Do("VictoryRewards_ClaimAttachedReward", SlotClaim(0, 0));
    EXPECT_EQ(ann.Gold(), gold + 50);
    EXPECT_EQ(claimed["slots"].At(0)["attachedFreeRewardClaimed"], true);
    EXPECT_TRUE(claimed["trackedResponseId"].AsString().starts_with("victoryChest_claimAttachedReward|"));

    host.now += 3600 * kSecond;
    row = Fight(3), row = Fight(3), row = Fight(3);
    EXPECT_EQ(Json::Array({row.At(1)["progress"], row.At(2)["progress"]}), J("[10, 2]"));
    EXPECT_EQ(row.At(2)["availableAt"].AsInt(), row.At(1)["availableAt"].AsInt() + 4 * 3600 * kSecond);
    EXPECT_EQ(ann.ErrorOf("VictoryRewards_ClaimAttachedReward", SlotClaim(1, 0)), "COOLING_DOWN");
    host.now += 3 * 3600 * kSecond;
    EXPECT_EQ(ann.Do("VictoryRewards_ClaimAttachedReward", SlotClaim(1, 0))["rewards"],
              J("[{'unitId': 'uFootman', 'amountToGive': 6}]"));

    const Json points = ann.PlayerData()["rankPoints"];
    host.now += 27 * kDay;
    EXPECT_EQ(Rows().At(0)["progress"], 0) << "a new season begins a new row";
    EXPECT_EQ(ann.PlayerData()["rankPoints"], points) << "and moves nobody who is below the leagues";
}

TEST_F(Ranks, ThePassOpensItsOwnSideAndNeedsNoCooldown) {
    Fill(3);
    const std::tuple<int, int, const char*> refused[] = {
        {0, 1, "NO_PASS"}, {1, 0, "COOLING_DOWN"}, {3, 0, "NOT_FULL"}, {30, 0, "NO_SUCH_SLOT"}};
    for (const auto& [slot, vip, error] : refused) {
        EXPECT_EQ(ann.ErrorOf("VictoryRewards_ClaimAttachedReward", SlotClaim(slot, vip)), error);
    }
    BuyPass();
    const Json chest = ann.Do("VictoryRewards_ClaimAttachedReward", SlotClaim(0, 1))["rewards"].At(0);
    EXPECT_EQ(chest["instantGachaBoxId"], "VictoryChestVIPCommon");
    EXPECT_GT(chest["gachaAwarded"]["units"].Size(), 0u);
    const int64_t gems = Gems();
    ann.Do("VictoryRewards_ClaimAttachedReward", SlotClaim(1, 1));
    ann.Do("VictoryRewards_ClaimAttachedReward", SlotClaim(2, 0));
    EXPECT_EQ(ann.ErrorOf("VictoryRewards_ClaimAttachedReward", SlotClaim(1, 1)), "ALREADY_CLAIMED");
    EXPECT_EQ(Gems(), gems + 8);
}

TEST_F(Ranks, ABoardShowsItsTopOrTheRowsAroundThePlayer) {
    const auto ask = [&](const char* board, int aroundMe) {
        return ann.Do("Leaderboard_Get",
                      Json::Object({{"leaderboardType", board}, {"aroundMe", aroundMe}, {"entryListSize", 25}}));
    };
    const Json top = ask("player", 0);
    EXPECT_EQ(top["entries"].Size(), 25u);
    const int64_t own = top["localEntry"]["rank"].AsInt();
    EXPECT_GT(own, 60) << "a new player stands below all residents";
    EXPECT_EQ(top["localEntry"]["displayName"], "") << "none was chosen yet";
    const Json last = ask("player", 1);
    EXPECT_EQ(last["entries"].Size(), 25u);
    EXPECT_EQ(last["entries"].At(24), last["localEntry"]);
    Award(1400);
    NewPlayer bob(host, "Bob");
    bob.Do("DEV_AwardRankPoints", J("{'rankPoints': 1400}"));  // as many
    const Json around = ask("player", 1);
    int64_t rank = around["entries"].At(0)["rank"].AsInt(), score = INT32_MAX;
    for (const Json& row : around["entries"].Items()) {
        EXPECT_EQ(row["rank"], rank++);
        EXPECT_LE(row["score"].AsInt(), score);
        score = row["score"].AsInt();
    }
    EXPECT_EQ(around["entries"].Size(), 25u);
    EXPECT_EQ(around["entries"].At(12), around["localEntry"]);
    EXPECT_LT(around["localEntry"]["rank"].AsInt(), own);

    const Json guilds = ask("guild", 1);
    EXPECT_EQ(guilds["entries"].Size(), 8u);
    EXPECT_NE(guilds["entries"].At(0)["leaderDisplayName"], "");
    EXPECT_GT(guilds["entries"].At(0)["score"].AsInt(), guilds["entries"].At(7)["score"].AsInt());
    EXPECT_FALSE(guilds.Has("localEntry"));
    EXPECT_EQ(ann.ErrorOf("Leaderboard_Get", J("{'leaderboardType': 'player', 'aroundMe': 0, "
                                               "'entryListSize': 1000000000}")),
              "INVALID_ATTRIBUTE");
}

TEST_F(Ranks, AWeekendsTournamentIsWonByWhatRankedMatchesBringAndPaysOnce) {
    const auto ask = [&] {
        return ann.Do("Leaderboard_Get",
                      J("{'leaderboardType': 'playerTournament', 'aroundMe': 0, 'entryListSize': 25}"));
    };
    const auto claim = [&] {
        return ann.Do("ConsumePendingRewards", J("{'context': 'TournamentComplete'}"))["results"];
    };
    host.Levers().ChangeData("tournaments", [](Json& data) { data["mostGainOfResidents"] = 300; });
    host.now += 3 * kDay;  // from Tuesday to Friday
    EXPECT_FALSE(ask().Has("localEntry"));
    const int64_t startScore = ann.PlayerData()["rankPoints"].AsInt();
    for (int match = 0; match < 12; ++match) ann.Fight(0);
    host.now += kDay;
    Json running = ask();
    EXPECT_EQ(running["localEntry"]["score"], 360);
    EXPECT_EQ(running["localEntry"]["rank"], 1);
    EXPECT_EQ(running["entries"].At(0)["score"], startScore + 360);
    EXPECT_EQ(running["tournamentRecord"]["players"][ann.userId],
              Json::Object({{"startScore", startScore}, {"endScore", -1}}));
    EXPECT_EQ(claim().Size(), 0u) << "it still runs";
    EXPECT_EQ(ask()["tournamentRecord"]["resultsSeen"], false);

    host.now += 7 * kDay;  // the next one runs already
    const Json over = ask();
    for (const auto& [id, scores] : over["tournamentRecord"]["players"].Members()) {
        EXPECT_GE(scores["endScore"].AsInt(), scores["startScore"].AsInt());
    }
    EXPECT_EQ(over["localEntry"]["rank"], 1);
    const int64_t gold = ann.Gold(), gems = Gems();
    EXPECT_EQ(claim().At(0)["rewardItems"].Size(), 2u);
    EXPECT_EQ(claim().Size(), 0u);
    EXPECT_EQ(ann.Gold(), gold + 1000);
    EXPECT_EQ(Gems(), gems + 30);
    EXPECT_FALSE(ask().Has("localEntry")) << "the one that runs";
}

TEST_F(Ranks, AWeekendsTournamentCountsEachVictoryWholeAndNoDefeat) {
    const auto gain = [&] {
        return ann.Do("Leaderboard_Get", J("{'leaderboardType': 'playerTournament', 'aroundMe': 0, "
                                           "'entryListSize': 25}"))["localEntry"]["score"];
    };
    host.now += 3 * kDay;  // from Tuesday to Friday
    ann.Fight(1);
    EXPECT_EQ(gain(), 0) << "but he takes part";
    ann.Fight(0);
    ann.Fight(1);
    EXPECT_EQ(gain(), 30);
    Award(10'000);
    const Json result = ann.Fight(0);
    EXPECT_EQ(result["rankPointsAfter"], result["rankPointsBefore"]) << "at the ladder's end";
    EXPECT_EQ(gain(), 60);
}

TEST_F(Ranks, EachTournamentsResultAndPrizeWaitsForItsTurn) {
    host.Levers().ChangeData("tournaments", [](Json& data) { data["mostGainOfResidents"] = 0; });
    const auto endShown = [&] {
        return ann.Do(
            "Leaderboard_Get",
            J("{'leaderboardType': 'playerTournament', 'aroundMe': 0, 'entryListSize': 25}"))["tournamentRecord"]
                                                                                             ["endTime"];
    };
    const auto claim = [&](const Json& end) {
        const int64_t gold = ann.Gold();
        ann.Do("ConsumePendingRewards", Json::Object({{"context", "TournamentComplete"}, {"tournamentEnd", end}}));
        return ann.Gold() - gold;
    };
    host.now += 3 * kDay;  // from Tuesday to Friday
    for (int weekend = 0; weekend < 2; ++weekend) {
        ann.Fight(0);
        host.now += 7 * kDay;
    }
    const Json first = endShown();
    EXPECT_EQ(claim(first), 1000);
    EXPECT_EQ(claim(first), 0) << "asked again, since the answer was lost";
    EXPECT_EQ(endShown().AsInt(), first.AsInt() + 7 * kDay);
    EXPECT_EQ(claim(0), 1000) << "the one that is shown";
    EXPECT_EQ(claim(0), 0);
}

}  // namespace
}  // namespace server_test
