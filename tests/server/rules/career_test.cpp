#include <gtest/gtest.h>

#include <optional>
#include <regex>

#include "server/store/database.h"
#include "tests/server/rules/test_server.h"

namespace server_test {
namespace {

// A player whose server is restarted before every request.
class Career : public testing::Test {
protected:
    Json Do(std::string_view key, const Json& attributes = {}) {
        ann.RestartServer();
        return ann.Do(key, attributes);
    }
    Json Fight(int winnerIdx) {
        const Json start = Do("Matchmaking_StartBotMatch", J("{'type': 1}"));
        Do("Matchmaking_OnMatchLoaded", Json::Object({{"matchId", start["botData"]["botMatchSessionId"]}}));
        Do("Matchmaking_EndBotMatch",
           Json::Object({{"winnerIdx", winnerIdx}, {"playerScore", 3}, {"opponentScore", 0}}));
        return ann.TakePush("matchResult");
    }
    Json Upgrade(const char* unitId) {
        return Do("Player_UpgradeUnit", Json::Object({{"upgradeType", "Level"}, {"targetUnitId", unitId}}));
    }

    void BuildsADeck() {
        const Json decks = Do("Player_GetDecks")["decks"];
        ASSERT_EQ(decks.Size(), 3u);
        for (const Json& deck : decks.Items()) EXPECT_EQ(deck["units"].Size(), 7u);
        Do("Player_SetDeck", J("{'deckIdx': 2, 'activeDeckIdx': 2, 'generalId': 'generalVesperine', 'unitIds': "
                               "['uArcher', 'uFootman', 'uSquad', 'uMedic', 'uDrake', 'sMire', 'hRammer']}"));
        Json stored = Do("Player_GetDecks");
        EXPECT_EQ(stored["selectedDeck"], 2);
        EXPECT_EQ(stored["decks"].At(2)["general"], J("{'unitId': 'generalVesperine', 'unitLevel': 1}"));
    }

    void UpgradesPastALevelUp() {
        for (const char* unitId : {"uArcher", "uFootman", "uSquad", "uGunner"}) {
            EXPECT_FALSE(Upgrade(unitId).Has("playerLevelUp"));
        }
        Json upgrade = Upgrade("uArcher");
        EXPECT_TRUE(ann.inbox.empty()) << "the client adds the XP itself";
        EXPECT_EQ(upgrade["unitData"], J("{'unitId': 'uArcher', 'level': 3, 'levelProgress': 0, 'isNewCard': false}"));
        EXPECT_EQ(upgrade["playerLevelUp"]["newLevel"], 2);
        EXPECT_EQ(upgrade["playerLevelUp"]["currencyReward"]["softCurrency"], 100);
        EXPECT_EQ(upgrade["currencies"]["softCurrency"], 400 - 4 * 20 - 50 + 100);
        EXPECT_EQ(Do("Player_GetDecks")["decks"].At(2)["units"].At(0)["unitLevel"], 3);
    }

    void WinsAndClaims() {
        const int64_t gold = ann.Gold();
        Json result = Fight(0);
        EXPECT_EQ(result["result"], "Win");
        EXPECT_EQ(result["rankPointsAfter"], 230);
        EXPECT_EQ(ann.Gold(), gold);

        const Json claim = Json::Object({{"rewardEntryType", result["rewardPlayedId"]}, {"useTrackedResponses", 1}});
        Json paid = Do("ConsumePendingRewards", claim);
        EXPECT_EQ(paid["results"], J("[{'rewardItems': [{'currencyType': 'softCurrency', 'amountToGive': 20}]}]"));
        Json again = Do("ConsumePendingRewards", claim);
        EXPECT_EQ(again["results"], J("[]"));
        EXPECT_FALSE(again.Has("trackedResponseId"));
        EXPECT_EQ(ann.Gold(), gold + 20);
        EXPECT_EQ(Do("Advert_GiveBonusMatchReward")["rewardItem"]["amountToGive"], 20);
        EXPECT_EQ(ann.ErrorOf("Advert_GiveBonusMatchReward"), "NO_BONUS") << "one a match";
        EXPECT_EQ(ann.Gold(), gold + 40);

        const std::string id = paid["trackedResponseId"].AsString();
        EXPECT_TRUE(id.starts_with("consume_p_rew|"));
        paid.Erase("SERVER_TIME");
        EXPECT_EQ(Do("TrackedResponses_GetPending")["trackedResponses"], Json::Object({{id, paid}}));
        Do("TrackedResponses_MarkResolved", Json::Object({{"trackedResponseId", id}}));
        EXPECT_EQ(Do("TrackedResponses_GetPending")["trackedResponses"], J("{}"));
    }

    void RisesAndFalls() {
        Do("DEV_AwardRankPoints", J("{'rankPoints': 180}"));
        struct Step {
            int winner, points, tierChange;
            bool isNewTier;
        };
        for (const Step step : {Step{0, 440, 1, true},
                                {1, 420, 0, false},
                                {-1, 420, 0, false},
                                {1, 400, -1, false},
                                {0, 430, 0, false},
                                {0, 460, 1, false}}) {
            Json result = Fight(step.winner);
            EXPECT_EQ(result["rankPointsAfter"], step.points);
            EXPECT_EQ(result["tierChange"], step.tierChange) << step.points;
            EXPECT_EQ(result["isNewTier"], step.isNewTier) << step.points;
        }
        Json stats = Do("PlayerStats_Get", Json::Object({{"id", ann.userId}}))["playerStats"];
        EXPECT_EQ(Json::Array({stats["won"], stats["lost"], stats["tied"], ann.PlayerData()["winStreak"]}),
                  J("[4, 2, 1, 2]"));
        Json paid = Do("ConsumePendingRewards", J("{'context': 'MatchPlayed'}"));
        EXPECT_EQ(paid["results"].At(0)["rewardItems"].At(0)["amountToGive"], 3 * 20 + 3 * 25);
    }

    void PlaysASeason() {
        EXPECT_EQ(ann.ErrorOf("Seasons_EnrollPlayer", J("{'seasonIndex': 2}")), "NOT_IN_A_LEAGUE");
        Do("DEV_AwardRankPoints", J("{'rankPoints': 2741}"));
        EXPECT_EQ(Do("Seasons_GetCurrentSeason")["currentSeason"]["endDate"], "2026-12-28T00:00:00Z");
        const Json entry = Do("Seasons_EnrollPlayer", J("{'seasonIndex': 2}"))["newEnrollment"];
        host.now += kDay;
        EXPECT_EQ(Do("Seasons_EnrollPlayer", J("{'seasonIndex': 2}"))["newEnrollment"], entry);
        EXPECT_EQ(Fight(0)["rankPointsAfter"], 3231);

        host.now += 26 * kDay;
        Json seasons = Do("Seasons_GetCurrentSeason");
        EXPECT_EQ(seasons["currentSeason"]["seasonIndex"], 3);
        EXPECT_FALSE(seasons.Has("currentSeasonEntryRecord"));
        EXPECT_EQ(seasons["previousSeasonEntryRecord"]["state"],
                  J("{'claimedRewards': [], 'highestTier': 8, 'highestRankPoints': 3231}"));
        Json decayed = ann.TakePush("playerData")["playerData"];
        EXPECT_EQ(decayed["rankPoints"], 2915);
        EXPECT_EQ(decayed["tier"], 7);
        Do("Seasons_GetCurrentSeason");
        EXPECT_EQ(ann.PlayerData()["rankPoints"], 2915);
        EXPECT_EQ(ann.ErrorOf("Seasons_EnrollPlayer", J("{'seasonIndex': 2}")), "SEASON_NOT_RUNNING");

        host.now += 28 * kDay;
        seasons = Do("Seasons_GetCurrentSeason");
        EXPECT_LT(ann.PlayerData()["rankPoints"].AsInt(), 2915) << "who doesn't enter one keeps no more";
        EXPECT_EQ(seasons["previousSeasonEntryRecord"]["state"]["highestTier"], 8) << "of the last that was entered";
    }

    TestServer host{true, [](server::Settings& settings) { settings.development = true; }};
    NewPlayer ann{host, "Ann"};
};

TEST_F(Career, FromSignInToANewSeason) {
    BuildsADeck();
    UpgradesPastALevelUp();
    WinsAndClaims();
    RisesAndFalls();
    PlaysASeason();
}

using Deed = std::function<Json(NewPlayer&)>;

Deed Asks(const char* key, const char* attributes = "{}") {
    return [=](NewPlayer& who) { return who.Ask(key, J(attributes)); };
}

Json WinsTen(NewPlayer& who) {
    for (int match = 0; match < 9; ++match) who.Fight(0);
    return who.Fight(0);
}

Json BuysADeal(NewPlayer& who) {
    const Json deal = who.Do("DailyDeals_GetDeals")["currentDeals"].At(0);
    return who.Ask("DailyDeals_PurchaseDeal", Json::Object({{"unitId", deal["unitId"]},
                                                            {"currencyCode", "softCurrency"},
                                                            {"currencyAmount", deal["cost"]["amount"]}}));
}

// All that Bob is told in two seasons, but for ids. His neighbours have the same evenings, and are never where he is.
std::vector<std::string> HeardByBob(bool hasNeighbours) {
    const Deed evening[] = {
        Asks("Quests_GetDailyQuests"),
        WinsTen,
        Asks("Quests_ClaimCompletedQuest",
             "{'questId': 'ftueWin', 'slot': 'daily1', 'rewardId': -1, 'claimAllRewards': 1}"),
        Asks("ConsumePendingRewards", "{'context': 'MatchPlayed', 'useTrackedResponses': 1}"),
        Asks("Advert_GiveBonusMatchReward"),
        Asks("ConsumePendingRewards", "{'rewardEntryType': 'CSCustomReward'}"),
        Asks("Gacha_RushMatchWinBox", "{'slotIndex': 0, 'hardCurrencyProvided': 5000, 'isAdvert': 0}"),
        Asks("Gacha_ClaimBoxContents", "{'claimType': 'MatchWin', 'useResponseTracking': 1, 'slotIndex': 0}"),
        Asks("Gacha_StartMatchWinBoxUnlock", "{'slotIndex': 1}"),
        Asks("Gacha_ClaimBoxContents", "{'claimType': 'Periodic', 'useResponseTracking': 1}"),
        Asks("Advert_GiveBonusGachaReward", "{'rewardType': 'currencies', 'rewardId': 'softCurrency'}"),
        Asks("Gacha_ClaimBoxContents", "{'claimType': 'Promo', 'useResponseTracking': 1, 'promoCode': 'FIRSTCOMET'}"),
        Asks("Matchmaking_StartBotMatch", "{'type': 1}"),  // stays open while others fight
        Asks("DailyLoginRewards_PayForRestore"),
        Asks("DailyLoginRewards_ClaimReward"),
        Asks("Player_UpgradeUnit", "{'upgradeType': 'Level', 'targetUnitId': 'uFootman'}"),
        Asks("Player_MarkNewUnitSeen", "{'targetUnitIds': ['uDrake']}"),
        Asks("Player_SetDeck",
             "{'deckIdx': 1, 'activeDeckIdx': 1, 'generalId': 'generalVesperine', 'unitIds': ['uArcher']}"),
        Asks("Store_StartProductTimer", "{'shortCode': 'starterPack', 'timerType': 'expiry'}"),
        Asks("Store_PurchaseItemRequest",
             "{'shortCode': 'goldPack1', 'quantity': 1, 'currencyShortCode': 'hardCurrency', 'currencyToSpend': 50}"),
        Asks("Store_PurchaseItemRequest",
             "{'shortCode': 'vipPass', 'quantity': 1, 'currencyShortCode': 'hardCurrency', 'currencyToSpend': 300}"),
        BuysADeal,
        Asks("DEV_AwardRankPoints", "{'rankPoints': 2700}"),
        Asks("Player_ClaimRovorodReward", "{'rewardId': 'realm1_400', 'useResponseTracking': 1}"),
        Asks("Seasons_EnrollPlayer", "{'seasonIndex': 2}"),
        Asks("Seasons_ClaimLeagueReward", "{'rewardId': 'silver_2800', 'rewardSetId': 'league_1', 'seasonIndex': 2}"),
        Asks("VictoryRewards_ClaimAttachedReward", "{'slotIndex': 0, 'vip': 0}"),
        Asks("TrackedResponses_GetPending"),
        Asks("Player_GetAchievements"),
        Asks("Player_GetInventory"),
        Asks("Player_GetDecks"),
        Asks("Player_GetRovorodRewardProgress"),
        Asks("Seasons_GetCurrentSeason"),
        Asks("Store_GetVirtualGoodsRequest"),
        Asks("DailyLoginRewards_GetRewardData"),
        Asks(".accountDetails"),
    };
    TestServer host(false, [](server::Settings& settings) { settings.development = true; });
    host.Levers().ChangeData("new_player", [](Json& start) { start["currencies"]["hardCurrency"] = 5000; });
    std::optional<NewPlayer> ann, eve;  // one came before him, and one after
    if (hasNeighbours) ann.emplace(host, "Ann");
    NewPlayer bob(host, "Bob");
    if (hasNeighbours) eve.emplace(host, "Eve");
    std::vector<std::string> heard;
    for (int season = 0; season < 2; ++season) {
        for (size_t deed = 0; deed < std::size(evening); ++deed) {
            if (ann) evening[(deed + 11) % std::size(evening)](*ann);
            if (eve) evening[(deed + 20) % std::size(evening)](*eve);
            host.Levers().Seed(1);
            std::string told = evening[deed](bob).ToText();
            for (const Json& message : std::exchange(bob.inbox, {})) told += "\n" + message.ToText();
            heard.push_back(std::regex_replace(told, std::regex("[0-9a-f]{24}"), "id"));
        }
        host.Pass(28 * kDay);
    }
    return heard;
}

TEST(Neighbours, HaveNothingToDoWithEachOther) {
    const std::vector<std::string> alone = HeardByBob(false), beside = HeardByBob(true);
    for (size_t deed = 0; deed < alone.size(); ++deed) ASSERT_EQ(beside[deed], alone[deed]);
}

// Databases of the time when the ladder began at 0.
TEST(OldDatabase, KeepsEverybodyInTheOwnTier) {
    TestServer host(true);
    NewPlayer ann(host, "Ann");
    ann.Disconnect();
    host.server.reset();
    {
        server::Database old(host.settings.database);
        old.Run("UPDATE players SET rank_points = 2450, highest_rank_points = 3050, tier = 7, highest_tier = 8");
        old.Run("INSERT INTO season_entries VALUES ((SELECT id FROM players), 2, 0, 8, 3050, 0)");
        old.Run("UPDATE versions SET version = 6 WHERE feature = 'profiles'");
        old.Run("UPDATE versions SET version = 1 WHERE feature = 'seasons'");
    }
    for (int start = 0; start < 2; ++start) {
        ann.RestartServer();
        const Json profile = ann.PlayerData();
        EXPECT_EQ(Json::Array({profile["rankPoints"], profile["highestRankPoints"], profile["tier"]}),
                  J("[2650, 3250, 7]"));
        EXPECT_EQ(ann.Do("Seasons_GetCurrentSeason")["currentSeasonEntryRecord"]["state"]["highestRankPoints"], 3250);
        EXPECT_EQ(ann.Fight(-1)["tierChange"], 0);
    }
}

TEST(Upgrade, ThatCannotBePaidKeepsTheCopies) {
    TestServer host;
    host.Levers().ChangeData("new_player", [](Json& start) { start["currencies"]["softCurrency"] = 19; });
    NewPlayer ann(host, "Ann");
    const Json before = ann.Do("Player_GetInventory");
    const std::pair<const char*, const char*> refusals[] = {
        {"uFootman", "NOT_ENOUGH_CURRENCY"}, {"uDrake", "NOT_ENOUGH_CARDS"}, {"hCaller", "CARD_NOT_OWNED"}};
    for (const auto& [unitId, error] : refusals) {
        EXPECT_EQ(ann.ErrorOf("Player_UpgradeUnit", Json::Object({{"upgradeType", "Level"}, {"targetUnitId", unitId}})),
                  error);
    }
    EXPECT_EQ(ann.Do("Player_GetInventory"), before);
}

TEST(Upgrade, CostsWhatThePlayerHasAgreedTo) {
    TestServer host;
    NewPlayer ann(host, "Ann");
    const Json upgrade = J("{'upgradeType': 'Level', 'targetUnitId': 'uFootman', 'fromLevel': 1}");
    EXPECT_EQ(ann.ErrorOf("Player_UpgradeUnit", upgrade), "");
    EXPECT_EQ(ann.ErrorOf("Player_UpgradeUnit", upgrade), "LEVEL_HAS_CHANGED");
    EXPECT_EQ(ann.Gold(), 380);
}

TEST(Upgrade, EndsAtTheTablesEnd) {
    TestServer host;
    host.Levers().ChangeData("new_player", [](Json& start) {
        start["currencies"]["softCurrency"] = 1'000'000;
        start["copiesOfGenerals"] = 10'000;
    });
    NewPlayer ann(host, "Ann");
    const Json upgrade = J("{'upgradeType': 'Level', 'targetUnitId': 'generalBrugnarr'}");
    for (int level = 2; level <= 10; ++level)
        EXPECT_EQ(ann.Do("Player_UpgradeUnit", upgrade)["unitData"]["level"], level);
    EXPECT_EQ(ann.ErrorOf("Player_UpgradeUnit", upgrade), "MAX_LEVEL");
}

TEST(DevelopmentXp, SumsTheLevelsRewardsAndPushesNoBalances) {
    TestServer host(false, [](server::Settings& settings) { settings.development = true; });
    NewPlayer ann(host, "Ann");
    Json levelUp = ann.Do("DEV_AwardXP", J("{'xp': 60}"))["playerLevelUp"];
    EXPECT_EQ(levelUp["newLevel"], 3);
    EXPECT_EQ(levelUp["currencyReward"]["softCurrency"], 300);
    Json pushed = ann.TakePush("playerData")["playerData"];
    EXPECT_EQ(pushed["xp"], 60);
    EXPECT_FALSE(pushed.Has("currencies"));
    EXPECT_EQ(ann.Gold(), 700);
}

TEST(Deck, WhoseGeneralTheGameHasLostCanBeEdited) {
    TestServer host(true);
    NewPlayer ann(host, "Ann");
    server::Database(host.settings.database).Run("UPDATE decks SET general = 'generalLost'");
    Json edit = J("{'deckIdx': 0, 'activeDeckIdx': 0, 'generalId': '', 'unitIds': ['uArcher']}");
    EXPECT_EQ(ann.Do("Player_SetDeck", edit)["decks"].At(0)["units"].At(0)["unitId"], "uArcher");
    edit["generalId"] = "generalBrugnarr";
    ann.Do("Player_SetDeck", edit);
    edit["generalId"] = "";
    EXPECT_EQ(ann.ErrorOf("Player_SetDeck", edit), "INVALID_DECK") << "nobody puts his general away";
}

TEST(Inventory, ComesAfterThePlayerDataAndForgetsWhatWasSeen) {
    TestServer host;
    NewPlayer ann(host, "Ann");
    const auto newCards = [&] {
        const Json cards = ann.Do("Player_GetInventory")["playerInventory"]["unitList"];
        return std::ranges::count_if(cards.Items(), [](const Json& card) { return card["isNewCard"].AsBool(); });
    };
    ann.Send("Player_GetInventory");
    ASSERT_EQ(ann.inbox.size(), 2u);
    EXPECT_EQ(ann.inbox[0]["extCode"], "playerData");
    ann.inbox.clear();

    const auto before = newCards();
    ann.Do("Player_MarkNewUnitSeen", J("{'targetUnitIds': ['sMire', 'uFootman', 'nothing']}"));
    EXPECT_EQ(newCards(), before - 1);
}

}  // namespace
}  // namespace server_test
