#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/device/data_folder.h"
#include "server/play/server_time.h"
#include "server/store/database.h"
#include "tests/server/rules/test_server.h"

namespace server_test {
namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;

std::string ChestOf(const std::string& dropSet) {
    return "[{'gachaBoxType': 'Odd', 'unlockDuration': 1, 'dropByTier': [{'cardDropSets': {'a': " + dropSet + "}}]}]";
}

std::string GoodOf(const std::string& costs, const std::string& rewards) {
    return "[{'shortCode': 'odd', 'tags': [], 'currencyCosts': " + costs + ", 'rewardItems': " + rewards + "}]";
}

std::string GiftOf(const std::string& member) {
    return "[{'id': 'a', 'from': '2026-01-01', 'until': '2027-01-01', 'message': 'Sorry', " + member +
           ", 'rewards': [{'currencyType': 'softCurrency', 'amountToGive': 1}]}]";
}

// An event that always runs, of two rungs.
std::string LadderOf(const std::string& rewards, int gems) {
    return "[{'eventId': 'a', 'runs': [[0, 28]], 'match': {}, 'config': {"
           "'ui': {'type': 'Generic', 'genericConfig': {'colors': {}, 'strings': {"
           "'title': 'a', 'groupTitle': 'a', 'description': 'a'}}},"
           "'entry': {'freeEntries': {'numberPerEvent': 1}, 'cost': {'varying': ["
           "{'currencyType': 'hardCurrency', 'amount': " +
           std::to_string(gems) +
           "}]}}, 'progression': {'battleLadder': {'maxWins': 2, 'lives': 3, 'rewards': " + rewards + "}}}}]";
}

TEST(ServerData, AFaultIsNamedWithItsPlace) {
    TestServer host;
    const std::tuple<const char*, const char*, std::string, const char*> cases[] = {
        {"new_player", "without", "['uFootman']", "new_player.json: /data/decks/0/units/0: a new player doesn't own"},
        {"new_player", "currencies", "{'gold': 1}", "/data/currencies/gold: no such currency"},
        {"opponents", "deckPatterns", "[{'troop': 6}]", "/data/deckPatterns/0: a deck has 7 cards"},
        {"opponents", "deckPatterns", "[{'hero': 700}]", "/data/deckPatterns/0/hero: expected a whole number"},
        {"matches", "gateCards", "[[{'unitId': 'uGrunt', 'level': 1}]]", "no playable card \"uGrunt\""},
        {"matches", "rankPoints", "{'Win': 30, 'Loss': 20, 'Tie': 0}", "/data/rankPoints/Loss: expected a whole"},
        {"seasons", "firstDay", "'2026-02-30'", "/data/firstDay: expected a day"},
        {"seasons", "leagues", "[]", "/data/leagues: expected "},
        {"residents", "players", "[{'id': 'pip', 'name': 'Po', 'rankPoints': 201}]", "no player can have this name"},
        {"residents", "players", "[{'id': 'pip', 'name': 'Pip', 'rankPoints': 201}]", "tier 2 has no residents"},
        {"residents", "guilds", "[{'members': {'Leader': ['pip'], 'Member': ['pip']}}]", "is in a guild already"},
        {"residents", "guilds", "[{'members': {'Leader': ['pip', 'odo']}}]", "/members/Leader: expected 1 entries"},
        {"versions", "newestClient", "'0.9'", "is older than the oldest"},
        {"chests", "winCycle", "['Copper']", "/data/winCycle/0: no such chest"},
        {"chests", "kinds", ChestOf("[{'rarity': 3, 'guaranteed': 1, 'probability': 1}]"),
         "/data/kinds/0/dropByTier/0/cardDropSets/a/0: the tier has unlocked no such card"},
        {"chests", "kinds",
         ChestOf("[{'rarity': 0, 'guaranteed': 1, 'probability': 0.5}, {'rarity': 1, 'guaranteed': 1, 'probability': "
                 "0.4}]"),
         "/data/kinds/0/dropByTier/0/cardDropSets/a: the chances don't add up to 1"},
        {"chests", "kinds",
         "[{'gachaBoxType': 'Odd', 'unlockDuration': 1, 'dropByTier': [{'specificUnitChance': "
         "{'unitId': 'hComet', 'amount': 1, 'chance': 1}}]}]",
         "/specificUnitChance/unitId: the tier has unlocked no such card"},
        {"store", "goods", GoodOf("{}", "[{'flag': 'Vip'}]"), "/data/goods/0: has no price"},
        {"store", "goods", GoodOf("{'hardCurrency': 1}", "[]"), "/data/goods/0/rewardItems: expected at least 1"},
        {"store", "goods", GoodOf("{'hardCurrency': 1}", "[{'flag': 'Vip'}]"), "\"CurrencyPopupContents\" names"},
        {"store", "goods", GoodOf("{'hardCurrency': 10}", "[{'currencyType': 'hardCurrency', 'amountToGive': 11}]"),
         "/data/goods: in tier 1 a circle of purchases makes hardCurrency"},
        {"store", "goods", GoodOf("{'shopShard1': 1}", "[{'unitId': 'hComet', 'amountToGive': 1}]"),
         "/unitId: tier 1 has unlocked no such card"},
        {"offers", "offers", "[{'name': 'a', 'runs': [[0, 13]], 'config': {'targetItems': ['goldPack1']}}]",
         "/data: nothing runs on day 13"},
        {"events", "events", LadderOf("[[], []]", 20), "/battleLadder/rewards/1: expected 1 entries"},
        {"events", "events", LadderOf("[[{'flag': 'Vip'}], [{'flag': 'Vip'}, {'flag': 'Vip'}]]", 20),
         "/battleLadder/rewards/1: expected 1 entries"},
        {"events", "events", LadderOf("[[], [{'instantGachaBoxId': 'EventComet'}]]", 8),
         "/entry/cost/varying/0: the ladder gives more gems than it costs"},
        {"events", "events", LadderOf("[[], [{'instantGachaBoxId': 'EventComet'}]]", 20),
         "/data: none begins within four days of day 1"},
        {"events", "calledOff", "['mirror@2026-11-03']", "/calledOff/0: the calendar has no such event"},
        {"daily_deals", "deals", "[{'dealReference': 'a', 'rarity': 3}]", "/deals/0: the first tier has no such card"},
        {"promo_codes", "codes", "[{'code': 'a'}]", "/data/codes/0/code: expected capitals"},
        {"promo_codes", "codes", "[{'code': 'NEW-YEAR'}]", "/data/codes/0/code: players can't type it"},
        {"gifts", "gifts", GiftOf("'player': ['0123456789abcdef01234567']"),
         "/gifts/0/player: a gift has no such member"},
        {"gifts", "gifts", GiftOf("'players': ['Ann']"), "/gifts/0/players/0: expected a player's id"},
        {"properties", "GachaSettings", "{'matchWinGachaBoxSlots': 5}", "/matchWinGachaBoxSlots: expected a whole"},
        {"properties", "GuildRoles", "{'actionPermissionMatrix': [[], ['kick'], ['kik'], []]}",
         "/data/GuildRoles/actionPermissionMatrix/2/0: no rule asks for \"kik\""},
        {"properties", "GuildRoles", "{'feedPermissionMatrix': [['chats'], [], [], []]}",
         "/data/GuildRoles/feedPermissionMatrix/0/0: no rule asks for \"chats\""},
        {"properties", "ProgressionSettings", "{'tiers': [{'rankPointsMin': 200}, {'rankPointsMin': 200}]}",
         "/data/ProgressionSettings/tiers/1/rankPointsMin: expected a whole number from 201 on"},
    };
    for (const auto& one : cases) {
        const auto change = [&] {
            host.Levers().ChangeData(std::get<0>(one),
                                     [&](Json& data) { data[std::get<1>(one)] = J(std::get<2>(one)); });
        };
        EXPECT_THAT(change, ThrowsMessage<std::runtime_error>(HasSubstr(std::get<3>(one))));
    }
    EXPECT_THAT(server::CheckData(host.folder), testing::ElementsAre(HasSubstr("definitions.json: can't be read")));
}

TEST(ServerData, AnyEventCanBeCalledOffAlsoInTheFirstCycle) {
    TestServer host;
    host.Levers().ChangeData("events", [](Json& data) { data["calledOff"] = J("['doubleTime@2026-11-05']"); });
}

TEST(ServerData, ChangedDefinitionsAskForAReload) {
    TestServer host;
    NewPlayer ann(host, "Ann");
    Json definitions = ann.Do("GetUnitDefinitions");
    EXPECT_THAT(definitions.ToText(), HasSubstr(R"("speedModifier":1.3,)"));
    const Json check = Json::Object({{"unitDefsId", definitions["versionRevision"]}});
    EXPECT_EQ(ann.Do("CheckIsReloadRequired", check)["reloadRequired"], false);
    host.Levers().ChangeData("definitions", [](Json& units) { units.Add(J("{'unitId': 'uNew'}")); });
    EXPECT_EQ(ann.Do("CheckIsReloadRequired", check)["reloadRequired"], true);
}

TEST(ServerData, VersionsCompareByTheirNumbersAndOffsetsComeInQuarters) {
    TestServer host;
    host.Levers().ChangeData("versions", [](Json& versions) {
        versions["oldestClient"] = "1.9";
        versions["newestClient"] = "1.10.2";
    });
    NewPlayer ann(host, "Ann");
    const std::tuple<const char*, int, bool, bool, double> cases[] = {
        {"1.8.9", 7, false, true, 0},       {"1.9.0", 343, true, true, 5.75}, {"1.10.2", -208, true, false, -3.5},
        {"2.0-dev", 9999, true, false, 14}, {"soon", 0, false, true, 0},
    };
    for (const auto& [version, minutes, compatible, update, offset] : cases) {
        Json answer = ann.Do("SetClientVersion",
                             Json::Object({{"clientVersion", version}, {"localTime_ms", host.now + minutes * 60'000}}));
        EXPECT_EQ(answer["compatible"], compatible) << version;
        EXPECT_EQ(answer["updateAvailable"], update) << version;
        EXPECT_EQ(ann.Do("GetServerTime")["clientOffset"].AsDouble(), offset) << version;
    }
}

TEST(ServerData, TheNewsLieWhereThisClientFindsFiles) {
    TestServer host;
    NewPlayer ann(host, "Ann");
    EXPECT_EQ(ann.Ask(".propertySet", J("{'shortCode': 'Client'}"))["propertySet"]["WebData"]["newsFeedRssUrl"],
              "http://files.invalid/corvane/live/news/feed.xml");
}

TEST(ServerTime, GoesOnWhenTheClockIsSetBack) {
    TestServer host(true);
    NewPlayer ann(host, "Ann");
    const int64_t start = host.now;
    const auto time = [&] { return ann.Do("GetServerTime")["SERVER_TIME"].AsInt() - start; };
    host.now = start + 30 * kDay;
    ann.Fight(0);
    host.now = start;
    ann.RestartServer();
    EXPECT_EQ(time(), 30 * kDay);
    EXPECT_THAT(host.log, HasSubstr("the clock was set back"));
    host.now += kSecond;
    ann.Fight(0);
    host.now += kDay;
    ann.RestartServer();
    EXPECT_EQ(time(), 31 * kDay + kSecond) << "the days while it was closed count, too";
    host.now = start + 40 * kDay;
    EXPECT_EQ(time(), 40 * kDay);
}

TEST(ServerTime, DoesNotLeapWhenTheClockIsSetRightOnceMore) {
    constexpr int64_t kHour = 3'600'000;
    server::ServerTime time;
    time.At(kHour);
    EXPECT_EQ(time.At(0), kHour);
    EXPECT_EQ(time.At(kHour - 20), kHour);
    EXPECT_EQ(time.At(kHour + 20), kHour + 20);
}

TEST(Database, TablesGrowByTheStepsNotYetRun) {
    server::Database database({});
    const server::Sql steps[] = {"CREATE TABLE t (a)", "ALTER TABLE t ADD b DEFAULT 7"};
    database.Upgrade("feature", std::span(steps).first(1));
    database.Run("INSERT INTO t VALUES (1)");
    database.Upgrade("feature", steps);
    EXPECT_EQ(database.First("SELECT b FROM t")->Int(0), 7);
    EXPECT_THROW(database.Upgrade("feature", std::span(steps).first(1)), std::runtime_error);
}

TEST(Database, SaysWhatFailed) {
    server::Database database({});
    database.Run("CREATE TABLE t (a INTEGER CHECK (a >= 0))");
    EXPECT_THAT([&] { database.Run("INSERT INTO t VALUES (?)", {-1}); },
                ThrowsMessage<std::runtime_error>(HasSubstr("CHECK constraint failed: a >= 0: INSERT INTO t")));
}

TEST(Database, ADamagedFileIsNamedAndLeftAsItIs) {
    const std::filesystem::path file = engine::DataFolder::Path() / "server.db";
    server::Database(file).Run("CREATE TABLE t AS SELECT zeroblob(20000)");
    const std::string sound = *engine::ReadFile(file);
    constexpr size_t c_page = 4096;
    for (const std::string& damaged : {"no database" + sound, sound.substr(0, 3 * c_page),
                                       std::string(sound).replace(3 * c_page, c_page, c_page, 'x')}) {
        engine::WriteFileSafely(file, damaged);
        EXPECT_THAT([&] { server::Database{file}; },
                    ThrowsMessage<std::runtime_error>(HasSubstr(file.string() + " is damaged")));
        EXPECT_TRUE(engine::ReadFile(file) == damaged);
    }
    engine::WriteFileSafely(file, sound);
    EXPECT_EQ(server::Database(file).All("SELECT 1 FROM t").size(), 1u);
    engine::WriteFileSafely(file, std::string(sound).replace(3 * c_page, c_page, c_page, 'x'));
    std::filesystem::resize_file(file, 300'000'000);
    EXPECT_NO_THROW(server::Database{file}) << "a large one would be read for minutes";
    engine::ResetProcess();
}

TEST(Database, BelongsToOneServerAndCanBeCopiedMeanwhile) {
    TestServer host(true);
    const std::string& file = host.settings.database;
    EXPECT_THAT([&] { server::Server(host.settings, host); },
                ThrowsMessage<std::runtime_error>(HasSubstr("another server already uses")));
    server::Database(file).Run("VACUUM INTO ?", {file + ".copy"});
    host.Restart();
}

TEST(Levers, EachMishapBefallsOneRequest) {
    TestServer host;
    NewPlayer ann(host, "Ann");
    const Json upgrade = J("{'upgradeType': 'Level', 'targetUnitId': 'uFootman'}");
    host.Levers().LoseNextRequest("Player_UpgradeUnit");
    host.Levers().FailNext("Player_UpgradeUnit", "504");
    host.Levers().LoseNextAnswer("Player_UpgradeUnit");
    host.Levers().DelayNext("Player_UpgradeUnit", 500);
    EXPECT_TRUE(ann.Ask("Player_UpgradeUnit", upgrade).IsNull());
    EXPECT_EQ(ann.ErrorOf("Player_UpgradeUnit", upgrade), "504");
    EXPECT_EQ(ann.Gold(), 400);
    EXPECT_TRUE(ann.Ask("Player_UpgradeUnit", upgrade).IsNull());
    EXPECT_EQ(ann.Gold(), 380);

    ann.Send("Player_UpgradeUnit", upgrade);
    ann.Send(".accountDetails");
    EXPECT_TRUE(ann.inbox.empty());
    host.Levers().MoveClock(500);
    host.server->Tick();
    EXPECT_EQ(ann.inbox.at(1)["body"]["currencies"]["softCurrency"], 330);
    EXPECT_EQ(host.Levers().RequestsSeen().at(1).attributes, upgrade);
}

TEST(Levers, EndSessionsAndGoOffline) {
    TestServer host;
    NewPlayer ann(host, "Ann");
    host.Levers().SetOffline(true);
    EXPECT_FALSE(ann.isOpen);
    EXPECT_TRUE(ann.Connect().IsNull());
    host.Levers().SetOffline(false);
    EXPECT_EQ(ann.Connect()["userId"], ann.userId);
    host.Levers().EndSessions(ann.userId);
    EXPECT_FALSE(ann.Take("sessionTerminated").IsNull());
    EXPECT_EQ(ann.Connect()["tokenRefused"], true);
}

}  // namespace
}  // namespace server_test
