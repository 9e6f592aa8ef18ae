#include <gtest/gtest.h>

#include "tests/server/rules/all_rules.h"
#include "tests/server/rules/test_server.h"

namespace server_test {
namespace {

class Developers : public testing::Test {
protected:
    Json Inventory() { return ann.Do("Player_GetInventory")["playerInventory"]; }

    TestServer host{false, [](server::Settings& settings) { settings.development = true; }};
    NewPlayer ann{host, "Ann"};
};

TEST_F(Developers, CardsStayWithinTheirLevels) {
    const struct {
        const char* request;
        int archer, general;
    } cases[] = {
        {R"({"upgradeType": "Level", "upgradeAmount": 2, "unitFilter": {"cardType": 0}})", 1, 3},
        {R"({"upgradeType": "Level", "upgradeAmount": 0, "setupLevel": 4, "unitFilter": {}})", 4, 4},
        {R"({"upgradeType": "Level", "upgradeAmount": -1000})", 1, 1},
    };
    for (const auto& c : cases) {
        const Json inventory = ann.Do("DEV_UpgradeUnits", J(c.request))["inventory"];
        const auto levelOf = [&](const char* unitId) {
            for (const Json& card : inventory["unitList"].Items()) {
                if (card["unitId"] == unitId) return static_cast<int>(card["level"].AsInt());
            }
            return -1;
        };
        EXPECT_EQ(levelOf("uArcher"), c.archer) << c.request;
        EXPECT_EQ(levelOf("generalVesperine"), c.general) << c.request;
    }
}

TEST_F(Developers, CannotSpoilAnAccount) {
    const auto attributes = [](const server::Rule& rule, int64_t number) {
        Json all = Json::Object();
        for (const server::Attribute& attribute : rule.attributes) {
            using Kind = server::Attribute::Kind;
            const Json inRange = std::clamp(number, attribute.least, attribute.most);
            all[attribute.name] = attribute.kind == Kind::Int      ? inRange
                                  : attribute.kind == Kind::Object ? Json::Object({{"rarity", number}, {"no key", "x"}})
                                                                   : Json("Level");
        }
        return all;
    };
    for (const int64_t number : {INT64_MIN, int64_t{-1}, int64_t{0}, INT64_MAX, INT64_MAX}) {
        for (const server::Rule& rule : AllRules()) {
            if (rule.access != server::Rule::Access::Development) continue;
            host.Pass(10 * kSecond);
            EXPECT_NE(ann.ErrorOf(rule.key, attributes(rule, number)), "SERVER_ERROR") << rule.key << host.log;
        }
    }
    const Json inventory = Inventory();
    for (const auto& [currency, count] : inventory["currencies"].Members()) EXPECT_GE(count.AsInt(-1), 0) << currency;
    for (const Json& card : inventory["unitList"].Items()) EXPECT_GE(card["level"].AsInt(), 1);
    EXPECT_GE(ann.PlayerData()["rankPoints"].AsInt(-1), 0);
    EXPECT_TRUE(ann.Do("Player_GetDecks").IsObject());
}

TEST_F(Developers, TheTrainingIsSkippedAndBegunAnew) {
    ann.Do("DEV_SetPlayerIsBeginner", J(R"({"isBeginner": 1})"));
    EXPECT_FALSE(ann.Do("FTUE_GetProgress")["progressRecord"]["isComplete"].AsBool(true));
    EXPECT_EQ(ann.PlayerData()["rankPoints"], 0);
    ann.Do("DEV_SkipIntroBattles");
    EXPECT_TRUE(ann.Do("FTUE_GetProgress")["progressRecord"]["isComplete"].AsBool());
    EXPECT_GE(ann.PlayerData()["rankPoints"].AsInt(), 200) << "the lessons lead to the ladder";
    ann.Do("DEV_SkipIntroBattles");
    EXPECT_EQ(ann.PlayerData()["rankPoints"], 200) << "once";
}

TEST_F(Developers, TheirQuestsComeAtOnce) {
    const Json drawn = ann.Do("DEV_LogRandomQuests")["quests"];
    EXPECT_EQ(drawn.Size(), 3u);
    const Json before = ann.Do("Quests_GetDailyQuests");
    const Json after = ann.Do("DEV_RerollDailyQuests")["quests"];
    for (size_t slot = 0; slot < 3; ++slot) {
        EXPECT_NE(after.At(slot)["questId"], before["quests"].At(slot)["questId"]);
    }
    EXPECT_EQ(ann.Do("Dev_QuestsRequestGainRerollPoint")["rerolls"].AsInt(), before["rerolls"].AsInt() + 1);
}

TEST_F(Developers, VictoryRewardsFillAndOpen) {
    const Json slots = ann.Do("DEV_ContributeToVictoryRewards", J(R"({"points": 1000000})"))["slots"];
    for (const Json& slot : slots.Items()) EXPECT_GT(slot["progress"].AsInt(), 0);
    EXPECT_GT(slots.At(1)["availableAt"].AsInt(), host.now);
    EXPECT_LE(ann.Do("DEV_SpeedUpComets")["victoryRewardsProgress"].At(1)["availableAt"].AsInt(), host.now);
}

}  // namespace
}  // namespace server_test
