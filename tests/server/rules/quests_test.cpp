#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>

#include "server/store/database.h"
#include "tests/server/rules/test_server.h"

namespace server_test {
namespace {

using testing::AllOf;
using testing::Ne;
using testing::StartsWith;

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

TEST_F(Quests, AreThreeAlsoForWhoHasFoughtBeforeHeAsks) {
    ann.Fight(0);
    const Json quests = Set();
    for (size_t slot = 0; slot < 3; ++slot) EXPECT_EQ(quests.At(slot)["type"], "daily");
}

TEST_F(Quests, ForAnotherGeneralNameNeverTheOwn) {
    host.Levers().ChangeData("quests", [](Json& quests) {
        Json general = *std::ranges::find_if(quests["journey"].Items(), [](const Json& quest) {
            return quest["about"].AsString() == "another general";
        });
        general["level"] = 1;
        quests["journey"] = Json::Array({general});
    });
    const std::pair<const char*, const char*> generals[] = {
        {"Bob", "generalBrugnarr"}, {"Cid", "generalLordArgentor"}, {"Dora", "generalVesperine"}};
    for (const auto& [name, own] : generals) {
        NewPlayer player(host, name);
        Json deck = J("{'deckIdx': 0, 'activeDeckIdx': 0, 'unitIds': []}");
        deck["generalId"] = own;
        player.Do("Player_SetDeck", deck);
        const Json quest = player.Do("Quests_GetDailyQuests")["quests"].At(3);
        EXPECT_THAT(quest["extraParams"]["unitId"].AsString(), AllOf(StartsWith("general"), Ne(own)));
    }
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
    eve.Fight(1);
    eve.Fight(1);
    const auto reportAs = [&](int id) {
        const Json report = Json::Object({{"progress", J("{'cardPlayed': {'uArcher': 10}}")}, {"reportId", id}});
        return eve.Do("Quests_SignalProgress", report)["quests"].At(0)["currentScore"].AsInt();
    };
    EXPECT_EQ(reportAs(7), 73);
    EXPECT_EQ(reportAs(7), 73) << "sent again, as its answer was lost";
    EXPECT_EQ(reportAs(8), 83) << "the other battle";
    EXPECT_EQ(reportAs(9), 83);
    for (int tries = 0; tries < 3; ++tries) report("{'inviteFriendToGame': {'count': 50}}");
    EXPECT_THAT(report("{}"), testing::ElementsAre(83, 1, 1)) << "once a day";
}

TEST_F(Quests, CountNoCometAsHurriedThatWasOpenAlready) {
    host.Levers().ChangeData("quests", [](Json& quests) {
        Json first = Json::Array();
        for (Json quest : quests["first"].Items()) {
            quest["deed"] = "cometHurried";
            quest["target"] = 2;
            first.Add(quest);
        }
        quests["first"] = first;
    });
    Set();
    ann.Fight(0);
    ann.Do("Gacha_StartMatchWinBoxUnlock", J("{'slotIndex': 0}"));
    const Json rush = J("{'slotIndex': 0, 'hardCurrencyProvided': 50, 'isAdvert': 0}");
    ann.Do("Gacha_RushMatchWinBox", rush);
    ann.Do("Gacha_RushMatchWinBox", rush);
    EXPECT_EQ(In("daily1")["currentScore"], 1);
}

TEST(OldQuest, PaysNoCardThatTheGameHasLost) {
    TestServer host(true);
    NewPlayer ann(host, "Ann");
    ann.Do("Quests_GetDailyQuests");
    ann.Fight(0);
    server::Database(host.settings.database)
        .Run(R"(UPDATE quests SET quest = replace(quest, '"currencyType":"softCurrency"', '"unitId":"uLost"'))");
    const Json claim = J("{'questId': 'ftueWin', 'slot': 'daily1', 'rewardId': -1, 'claimAllRewards': 1}");
    EXPECT_EQ(ann.Do("Quests_ClaimCompletedQuest", claim)["claimedRewards"],
              J("[{'currencyType': 'questPoints', 'amountToGive': 20}]"));
}

TEST(OldQuest, AboutACardThatTheGameHasLostIsDrawnAnew) {
    TestServer host(true);
    NewPlayer ann(host, "Ann");
    const Json before = ann.Do("Quests_GetDailyQuests")["quests"];
    server::Database(host.settings.database)
        .Run("UPDATE quests SET quest = json_set(quest, '$.record.extraParams.unitId', 'uLost') WHERE slot > 2");
    EXPECT_EQ(ann.Do("Quests_GetDailyQuests")["quests"], before);
}

// Where no request has caused it, a push tells.
TEST_F(Quests, OfBothPlayersHearOfABattleThatTheRelaySettled) {
    NewPlayer bob(host, "Bob");
    for (NewPlayer* player : {&ann, &bob}) {
        player->Do("Quests_GetDailyQuests");
        player->Do("Matchmaking_Search", J("{'matchShortCode': 'MULTI_1VS1', 'matchGroup': ''}"));
        player->inbox.clear();
    }
    host.EndLastRoom({server::RoomOutcome::Kind::Decided, 1, {}, ""});
    EXPECT_EQ(ann.TakePush("questsUpdated")["quests"].At(0), J("{'questId': 'ftueWin', 'slot': 'daily1', 'score': 1}"));
    EXPECT_TRUE(bob.TakePush("questsUpdated").IsNull()) << "he has lost";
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

TEST_F(Quests, OfAchievementsOpenTheNextChapterOnceAllAreClaimed) {
    const auto all = [&] { return ann.Do("Player_GetAchievements"); };
    const auto claim = [&](int chapter, int index) {
        return ann.ErrorOf("Player_ClaimAchievementReward",
                           Json::Object({{"tierIndex", chapter}, {"achievementIndex", index}}));
    };
    const Json claimComet = J("{'claimType': 'AchievementTierChest', 'useResponseTracking': 1, 'slotIndex': 0}");
    const Json start = all();
    EXPECT_EQ(start["achievementTiers"].Size(), 8u);
    EXPECT_EQ(start["playerAchievementData"]["achievementProgress"].Size(), 40u);
    EXPECT_EQ(start["achievementTiers"].At(0)["achievements"].At(2)["currentScore"], 1) << "the training is complete";
    EXPECT_EQ(claim(0, 0), "ACHIEVEMENT_IS_NOT_COMPLETE");
    EXPECT_EQ(claim(1, 1), "CHAPTER_IS_LOCKED");
    EXPECT_EQ(claim(0, 5), "NO_SUCH_ACHIEVEMENT");

    ann.inbox.clear();
    ann.Fight(0);
    const Json risen = ann.TakePush("achievementUpdated")["updatedAchievements"];
    EXPECT_EQ(std::ranges::count(risen.Items(),
                                 J("{'questId': 'wins3', 'currentScore': 1, 'claimed': false, 'isNew': false}")),
              1);
    host.Levers().ChangeData("achievements", [](Json& achievements) {
        Json chapters = Json::Array();
        for (Json chapter : achievements["chapters"].Items()) {
            Json easy = Json::Array();
            for (Json one : chapter["achievements"].Items()) {
                one["target"] = 1;
                easy.Add(one);
            }
            chapter["achievements"] = easy;
            chapters.Add(chapter);
        }
        achievements["chapters"] = chapters;
    });
    Upgrade("uArcher");
    EXPECT_EQ(ann.ErrorOf("Gacha_ClaimBoxContents", claimComet), "NO_CHEST_IS_DUE");
    ann.Do("Gacha_ClaimBoxContents", J("{'claimType': 'Periodic', 'useResponseTracking': 0}"));
    for (int index = 0; index < 5; ++index) {
        EXPECT_EQ(claim(0, index), "");
        EXPECT_EQ(claim(0, index), "ALREADY_CLAIMED");
    }
    EXPECT_EQ(all()["achievementTiers"].At(1)["locked"], false);
    EXPECT_EQ(ann.PlayerData()["currencies"]["hardCurrency"], 50 + 5 * 5);
    ann.inbox.clear();
    EXPECT_EQ(ann.Do("Gacha_ClaimBoxContents", claimComet)["gachaDefId"], "AchievementTierChest");
    EXPECT_EQ(ann.TakePush("achievementUpdated")["updatedTiers"].At(0)["claimed"], true);
    EXPECT_EQ(ann.ErrorOf("Gacha_ClaimBoxContents", claimComet), "NO_CHEST_IS_DUE");
}

TEST_F(Quests, ALaterAchievementBeginsWithWhatIsKnown) {
    ann.Do("Player_GetAchievements");
    ann.Fight(0);
    ann.Fight(0);
    host.Levers().ChangeData("achievements", [](Json& achievements) {
        Json chapter = achievements["chapters"].At(0);
        chapter["id"] = "later";
        Json list = Json::Array();
        for (Json one : chapter["achievements"].Items()) {
            one["id"] = "later " + one["id"].AsString();
            list.Add(one);
        }
        chapter["achievements"] = list;
        achievements["chapters"].Add(chapter);
    });
    ann.Fight(0);
    const Json known = ann.Do("Player_GetAchievements")["playerAchievementData"]["achievementProgress"];
    for (const char* id : {"wins3", "cards12", "rookie"}) {
        EXPECT_EQ(known["later " + std::string(id)]["currentScore"].AsInt(), known[id]["currentScore"].AsInt()) << id;
    }
}

TEST(DailyQuests, PayByWhatABattlePaysInThePlayersRealm) {
    TestServer host(false, [](server::Settings& settings) { settings.development = true; });
    const auto goldOfAnEasyOne = [&](const char* name, int points) {
        NewPlayer player(host, name);
        player.Do("DEV_AwardRankPoints", Json::Object({{"rankPoints", points}}));
        player.Do("Quests_GetDailyQuests");
        player.Fight(0);
        const Json claim = J("{'questId': 'ftueWin', 'slot': 'daily1', 'rewardId': -1, 'claimAllRewards': 1}");
        const Json next = player.Do("Quests_ClaimCompletedQuest", claim)["quests"].At(0);
        for (const Json& reward : next["rewardOptions"].At(0).Items()) {
            if (reward["currencyType"].AsString() == "softCurrency") return reward["amountToGive"].AsInt();
        }
        return int64_t{0};
    };
    EXPECT_EQ(goldOfAnEasyOne("Ann", 0), 10);
    EXPECT_EQ(goldOfAnEasyOne("Eve", 3100), 37);
}

// A player who does what the quests ask, as far as his cards and the data let him.
class Diligent : public NewPlayer {
public:
    explicit Diligent(TestServer& host) : NewPlayer(host, "Ann"), m_host(host) {}

    std::vector<Json> Daily() {
        std::vector<Json> daily;
        const Json quests = Do("Quests_GetDailyQuests")["quests"];
        for (const Json& quest : quests.Items()) {
            if (quest["slot"].AsString().starts_with("daily")) daily.push_back(quest);
        }
        return daily;
    }
    void FightFor(const std::vector<Json>& quests, bool wins) {
        Fight(wins ? 0 : 1);
        Json progress =
            J("{'fighterDefeated': {'uArcher': 8}, 'towerFelled': {'structureTower': 1}, 'gatePassed': "
              "{'generalBrugnarr': 2}, 'gateTaken': {'generalBrugnarr': 1}, 'abilityUsed': "
              "{'generalBrugnarr': 2}, 'emoteSent': {'generalBrugnarr': 1}}");
        for (const Json& quest : quests) {
            const Json& about = quest["extraParams"];
            const std::string& tracker = quest["trackerType"].AsString();
            if (about.Has("unitId")) progress[tracker][about["unitId"].AsString()] = 3;
            for (const Json& unitId : about["unitIdCombo"].Items()) progress[tracker][unitId.AsString()] = 3;
            const std::map<std::string, const char*> ofAlliance{
                {"dawn", "uFootman"}, {"storm", "uArcher"}, {"ruin", "uGunner"}, {"grave", "uSquad"}};
            if (about.Has("alliance")) progress[tracker][ofAlliance.at(about["alliance"].AsString())] = 6;
        }
        Do("Quests_SignalProgress", Json::Object({{"progress", progress}}));
    }
    void OpenAndUpgradeAll() {
        while (ErrorOf("Gacha_ClaimBoxContents", J("{'claimType': 'Periodic', 'useResponseTracking': 0}")).empty()) {
        }
        for (int slot = 0; slot < 4; ++slot) {
            const Json place =
                Json::Object({{"slotIndex", slot}, {"claimType", "MatchWin"}, {"useResponseTracking", 0}});
            ErrorOf("Gacha_ClaimBoxContents", place);
        }
        for (int slot = 0; slot < 4; ++slot) {
            ErrorOf("Gacha_StartMatchWinBoxUnlock", Json::Object({{"slotIndex", slot}}));
        }
        const Json cards = Do("Player_GetInventory")["playerInventory"]["unitList"];
        for (const Json& card : cards.Items()) {
            ErrorOf("Player_UpgradeUnit", Json::Object({{"upgradeType", "Level"}, {"targetUnitId", card["unitId"]}}));
        }
        inbox.clear();
    }

private:
    TestServer& m_host;
};

TEST(SixtyDays, BringQuestsThatFitAndNoneTooSoon) {
    TestServer host;
    Diligent ann(host);
    const int64_t first = host.now / kDay;
    std::map<std::string, int> lastSeen;  // a subject, and the day on which it was last there
    std::set<std::string> known;          // quests
    std::map<std::string, int> times;     // by kind
    for (int day = 0; day < 60; ++day) {
        if (day % 9 == 5 || day % 20 == 11) continue;  // the player was away
        std::map<std::string, int> claims;             // by slot
        for (int hour = 6; hour < 22; hour += 2) {
            host.now = (first + day) * kDay + hour * 3600 * kSecond;
            std::set<std::string> kinds;
            const std::vector<Json> daily = ann.Daily();
            ASSERT_EQ(daily.size(), 3u);
            for (const Json& quest : daily) {
                const std::string& id = quest["questId"].AsString();
                const std::string kind = id.substr(0, id.find('.'));
                EXPECT_TRUE(kinds.insert(kind).second) << kind << " stands there twice";
                const Json& about = quest["extraParams"];
                std::vector<std::string> subjects;
                for (const char* one : {"unitId", "alliance"}) {
                    if (about.Has(one)) subjects.push_back(about[one].AsString());
                }
                for (const Json& unitId : about["unitIdCombo"].Items()) subjects.push_back(unitId.AsString());
                const bool isNew = known.insert(id).second;
                times[kind] += isNew;
                for (const std::string& subject : subjects) {
                    const auto seen = lastSeen.find(subject);
                    EXPECT_FALSE(isNew && seen != lastSeen.end() && day - seen->second < 3)
                        << subject << " is back on day " << day;
                    lastSeen[subject] = day;
                }
            }
            ann.FightFor(daily, hour % 4 == 2);
            ann.OpenAndUpgradeAll();
            for (const Json& quest : ann.Daily()) {
                Json claim = Json::Object({{"questId", quest["questId"]}, {"slot", quest["slot"]}});
                claim["rewardId"] = -1;
                claim["claimAllRewards"] = 1;
                if (ann.ErrorOf("Quests_ClaimCompletedQuest", claim).empty()) ++claims[quest["slot"].AsString()];
            }
        }
        int claimed = 0;
        for (const auto& [slot, count] : claims) {
            EXPECT_LE(count, 2) << slot;
            claimed += count;
        }
        EXPECT_GT(claimed, 0) << "nothing to claim on day " << day;
    }
    EXPECT_GE(times.size(), 15u) << "each kind comes at some time";
}

// Whoever comes day after day gets more; a gap can be paid for.
TEST(LoginWeek, TenDaysWithAGap) {
    TestServer host;  // begins on a Tuesday
    NewPlayer ann(host, "Ann");
    const int64_t first = host.now / kDay;
    const auto claim = [&] {
        const Json answer = ann.Ask("DailyLoginRewards_ClaimReward", J("{'useResponseTracking': 1}"));
        const Json reward = answer["scriptData"]["Reward"];
        return answer.Has("error") ? answer["error"]["error"].AsString()
                                   : reward["amountToGive"].ToText() + " " + reward["currencyType"].AsString();
    };
    struct Day {
        int day;
        int streak;  // before it is taken
        const char* gift;
        const char* restored = nullptr;  // what it is then
    };
    for (const Day& day : {Day{0, 0, "5 hardCurrency"},
                           {1, 1, "144 softCurrency"},
                           {2, 2, "14 shopShard1"},
                           {3, 3, "240 softCurrency"},
                           {4, 4, "18 hardCurrency"},
                           {5, 5, "10 shopShard3"},
                           {6, 6, "240 softCurrency"},
                           {8, 7, "120 softCurrency", "288 softCurrency"},
                           {9, 8, "24 shopShard1"},
                           {11, 9, "10 hardCurrency"},
                           {12, 1, "6 shopShard3"}}) {
        host.now = (first + day.day) * kDay + kSecond;
        const Json week = ann.Do("DailyLoginRewards_GetRewardData");
        EXPECT_EQ(week["daysSinceEpochToday"].AsInt(), first + day.day);
        EXPECT_EQ(week["rewardsStreak"].AsInt(), day.streak) << day.day;
        const Json& today = week["dailyLoginReward"];
        EXPECT_EQ(today["amountToGive"].ToText() + " " + today["currencyType"].AsString(), day.gift);
        if (day.restored) {
            const int64_t gems = ann.PlayerData()["currencies"]["hardCurrency"].AsInt();
            ann.Do("DailyLoginRewards_PayForRestore");
            EXPECT_EQ(ann.PlayerData()["currencies"]["hardCurrency"].AsInt(), gems - 40);
        }
        const bool isBroken = day.day == 11;  // and begins anew
        if (!isBroken) {
            EXPECT_EQ(ann.ErrorOf("DailyLoginRewards_PayForRestore"), "NOTHING_IS_BROKEN");
        }
        EXPECT_EQ(claim(), day.restored ? day.restored : day.gift);
        EXPECT_EQ(claim(), "ALREADY_CLAIMED_TODAY");
    }
}

// Each player has a midnight of his own, and nobody gains more than one gift by turning the clock.
TEST(LoginWeek, TheDayIsThePlayersOwn) {
    TestServer host;
    NewPlayer ann(host, "Ann");
    const int64_t midnight = host.now / kDay * kDay;
    const auto claimAt = [&](int64_t hour, int64_t offset) {
        host.now = midnight + hour * 3600 * kSecond;
        ann.Do("SetClientVersion",
               Json::Object({{"clientVersion", "9.9"}, {"localTime_ms", host.now + offset * 3600 * kSecond}}));
        return ann.ErrorOf("DailyLoginRewards_ClaimReward");
    };
    EXPECT_EQ(claimAt(20, 2), "");
    EXPECT_EQ(claimAt(21, 2), "ALREADY_CLAIMED_TODAY");
    EXPECT_EQ(claimAt(22, 2), "") << "in Berlin it is tomorrow";
    EXPECT_EQ(claimAt(25, 0), "ALREADY_CLAIMED_TODAY") << "that day was taken";
    EXPECT_EQ(claimAt(26, 14), "ALREADY_CLAIMED_TODAY");
    EXPECT_EQ(claimAt(35, 14), "");
    EXPECT_EQ(claimAt(36, -14), "ALREADY_CLAIMED_TODAY");
}

TEST(Gifts, ComeOnceToWhomTheyAreFor) {
    TestServer host;
    NewPlayer ann(host, "Ann"), eve(host, "Eve");
    host.Levers().ChangeData("gifts", [&](Json& gifts) {
        Json sorry =
            J("{'id': 'sorry', 'from': '2026-11-01', 'until': '2026-12-03', 'message': 'Sorry, Ann', "
              "'rewards': [{'unitId': 'uArcher', 'amountToGive': 7}, {'flag': 'Vip'}]}");
        sorry["players"] = Json::Array({ann.userId});
        gifts["gifts"].Add(sorry);
        sorry["id"] = "late";
        sorry["from"] = "2026-12-02";
        sorry.Erase("message");  // clients have one of their own
        gifts["gifts"].Add(sorry);
    });
    const Json ask = J("{'rewardEntryType': 'CSCustomReward', 'useTrackedResponses': 0}");
    const auto taken = [&](NewPlayer& player) { return player.Do("ConsumePendingRewards", ask)["results"]; };
    const int64_t gold = ann.Gold();
    const Json gifts = taken(ann);
    ASSERT_EQ(gifts.Size(), 2u);
    EXPECT_GT(gifts.At(0)["rewardItems"].At(1)["gachaAwarded"]["units"].Size(), 0u);
    EXPECT_GE(ann.Gold(), gold + 200);
    EXPECT_EQ(gifts.At(1)["customMessage"].AsString(), "Sorry, Ann");
    EXPECT_EQ(taken(ann).Size(), 0u);
    EXPECT_EQ(taken(eve).Size(), 1u);
    host.now += kDay;
    EXPECT_EQ(taken(ann).Size(), 1u);
    NewPlayer late(host, "Late");
    EXPECT_EQ(taken(late).Size(), 1u);
}

}  // namespace
}  // namespace server_test
