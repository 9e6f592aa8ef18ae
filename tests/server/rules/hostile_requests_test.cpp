#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

#include "tests/server/rules/all_rules.h"
#include "tests/server/rules/test_server.h"

namespace server_test {
namespace {

using server::Attribute;
using server::Rule;

Json AttributesFilledWith(const Rule& rule, const std::string& text) {
    Json attributes = Json::Object();
    for (const Attribute& attribute : rule.attributes) {
        const Json byKind[] = {attribute.most, text, Json::Array({text}), Json::Object({{text, text}})};
        attributes[attribute.name] = byKind[static_cast<int>(attribute.kind)];
    }
    return attributes;
}

Json EverythingOf(TestClient& player) {
    Json all = Json::Array({player.PlayerData()});
    for (const char* key : {"Player_GetInventory", "Player_GetDecks", "TrackedResponses_GetPending"}) {
        all.Add(player.Do(key)).Erase("SERVER_TIME");
    }
    return all;
}

TEST(HostileClient, GetsNothingWithoutASession) {
    TestServer host(false, [](server::Settings& settings) { settings.development = true; });
    TestClient eve(host);
    for (const Rule& rule : AllRules()) {
        if (rule.key == ".registration" || rule.key == ".authentication" || rule.key == ".socialConnect") continue;
        EXPECT_EQ(eve.ErrorOf(rule.key, AttributesFilledWith(rule, "x")), "NOT_AUTHENTICATED") << rule.key;
    }
    EXPECT_EQ(eve.ErrorOf(".socialConnect", J("{'platform': 'FB', 'credential': 'x', 'swap': 1}")), "UNRECOGNISED");
}

TEST(HostileClient, ReachesNobodyElseWithIdsSqlOrPaths) {
    TestServer host;
    NewPlayer ann(host, "Ann");
    ann.Fight(0);
    const Json claim = ann.Do("ConsumePendingRewards", J("{'context': 'MatchPlayed', 'useTrackedResponses': 1}"));
    const Json before = EverythingOf(ann);
    NewPlayer eve(host, "Eve");
    for (const std::string& text :
         {ann.userId, claim["trackedResponseId"].AsString(), std::string("' OR 1=1 --"), std::string("%"),
          std::string("'; DROP TABLE players; --"), std::string("../../../etc/passwd"), std::string("Ann\0x", 5),
          std::string("\nforged line"), std::string("\u009b2J")}) {
        for (const Rule& rule : AllRules()) {
            host.Pass(10 * kSecond);
            EXPECT_NE(eve.ErrorOf(rule.key, AttributesFilledWith(rule, text)), "SERVER_ERROR") << rule.key << host.log;
            ASSERT_NE(eve.userId, ann.userId) << rule.key;
        }
    }
    EXPECT_EQ(eve.ErrorOf("PlayerStats_Get", Json::Object({{"id", ann.userId}})), "NOT_ALLOWED");
    EXPECT_EQ(EverythingOf(ann), before);
    EXPECT_NE(host.log.find("forged line"), std::string::npos);
    EXPECT_EQ(host.log.find("\nforged line"), std::string::npos);
    EXPECT_EQ(host.log.find("\u009b"), std::string::npos) << "the operator's terminal would obey";
}

TEST(HostileClient, IsRefusedWhatDoesNotFit) {
    TestServer host;
    NewPlayer eve(host, "Eve");
    const Json before = EverythingOf(eve);
    const auto deck = [](const std::string& change) {
        Json attributes = J("{'deckIdx': 0, 'activeDeckIdx': 1, 'generalId': 'generalBrugnarr', 'unitIds': []}");
        const Json changes = J(change);
        for (const auto& [name, value] : changes.Members()) attributes[name] = value;
        return attributes;
    };
    const auto replay = [](Json content) { return Json::Object({{"replayData", Json::Object({{"a", content}})}}); };
    const std::tuple<const char*, Json, const char*> cases[] = {
        {"Nonsense", {}, "UNKNOWN_EVENT"},
        {"Player_SetDeck", deck("{'deckIdx': 3}"), "INVALID_ATTRIBUTE"},
        {"Player_SetDeck", deck("{'deckIdx': '0'}"), "INVALID_ATTRIBUTE"},
        {"Player_SetDeck", deck("{'activeDeckIdx': 0.5}"), "INVALID_ATTRIBUTE"},
        {"Player_SetDeck", deck("{'unitIds': [1]}"), "INVALID_ATTRIBUTE"},
        {"Player_SetDeck", deck("{'unitIds': ['a', 'b', 'c', 'd', 'e', 'f', 'g', 'h']}"), "INVALID_ATTRIBUTE"},
        {"Player_SetDeck", deck("{'generalId': 'generalDuskAugur'}"), "INVALID_DECK"},
        {"Player_SetDeck", deck("{'generalId': 'uFootman'}"), "INVALID_DECK"},
        {"Player_SetDeck", deck("{'unitIds': ['generalVesperine']}"), "INVALID_DECK"},
        {"Player_SetDeck", deck("{'unitIds': ['uFootman', 'uFootman']}"), "INVALID_DECK"},
        {"Player_SetDeck", deck("{'unitIds': ['hCaller']}"), "INVALID_DECK"},
        {"Player_SetDeck", deck("{'unitIds': ['uGrunt']}"), "INVALID_DECK"},
        {"Matchmaking_StartBotMatch", J("{'type': 3}"), "INVALID_ATTRIBUTE"},
        {"Matchmaking_Search", J("{'matchShortCode': 'MULTI_COOP'}"), "UNKNOWN_SHORT_CODE"},
        {"GetServerTime", Json::Object({{"padding", std::string(65 * 1024, 'x')}}), "REQUEST_TOO_LARGE"},
        {"Replay_PostClientReplay", replay(std::string(server::kMaxReplayBytes, 'x')), "INVALID_ATTRIBUTE"},
        {"Replay_PostClientReplay", replay(J(std::string(20, '[') + std::string(20, ']'))), "INVALID_ATTRIBUTE"},
        {"Replay_PostClientReplay", replay(std::string(server::kMaxReplayBytes - 100, 'x')), ""},
    };
    for (const auto& [key, attributes, error] : cases) {
        EXPECT_EQ(eve.ErrorOf(key, attributes), error) << key << attributes.ToText().substr(0, 200);
    }
    EXPECT_EQ(EverythingOf(eve), before);
}

TEST(HostileClient, IsNoDeveloper) {
    TestServer host;
    NewPlayer eve(host, "Eve");
    const Json before = EverythingOf(eve);
    for (const Rule& rule : AllRules()) {
        if (rule.access != Rule::Access::Development) continue;
        host.Pass(10 * kSecond);
        EXPECT_EQ(eve.ErrorOf(rule.key, AttributesFilledWith(rule, "x")), "UNKNOWN_EVENT") << rule.key;
    }
    EXPECT_EQ(EverythingOf(eve), before);
}

TEST(HostileClient, IsDroppedForWhatIsNoRequest) {
    TestServer host;
    TestClient eve(host);
    for (const std::string& text :
         {std::string("{"), std::string("[]"), std::string(R"({"type": "connect"})"),
          std::string(R"({"type": "request"})"), std::string(R"({"type": "push", "extCode": "matchResult"})"),
          R"({"type": "request", "id": 1, "a": )" + std::string(40, '[') + std::string(40, ']') + "}",
          R"({"type": "endSession"})" + std::string(server::kMaxMessageBytes, ' ')}) {
        eve.Connect();
        eve.SendText(text);
        EXPECT_FALSE(eve.isOpen) << text.substr(0, 80);
    }
    eve.OpenWithoutGreeting();
    eve.Send("GetServerTime");
    EXPECT_FALSE(eve.isOpen);
    eve.OpenWithoutGreeting();
    host.Pass(11 * kSecond);
    EXPECT_FALSE(eve.isOpen);
}

TEST(HostileClient, CannotFillTheMemory) {
    TestServer host;
    TestClient eve(host);
    const std::string large = R"({"type": "request", "id": 1, "key": "x", "attributes": {"a": [)";
    eve.SendText(large + '"' + std::string(65 * 1024, 'x') + "\"]}}");
    EXPECT_FALSE(eve.isOpen) << "a stranger says nothing long";

    eve.Connect();
    host.Levers().DelayNext(".authentication", kSecond);
    for (int count = 0; count < 20; ++count) eve.Send(".authentication");
    EXPECT_FALSE(eve.isOpen) << "nor much at once";

    NewPlayer bob(host, "Bob");
    std::string zeros = "0";
    while (zeros.size() < 200'000) zeros += ",0";
    bob.SendText(large + zeros + "]}}");
    EXPECT_FALSE(bob.isOpen) << "a value costs far more memory than its text";
}

TEST(HostileClient, NeedsTheApiSecretAndAFreePlace) {
    TestServer host(false, [](server::Settings& settings) {
        settings.apiSecret = "sesame";
        settings.maxConnections = 1;
    });
    TestClient eve(host);
    EXPECT_FALSE(eve.isOpen);
    eve.OpenWithoutGreeting();
    eve.SendText(R"({"type": "connect", "apiSecret": "sesame"})");
    EXPECT_TRUE(eve.isOpen);
    EXPECT_FALSE(host.server->Connect({}));
}

TEST(HostileClient, WhoFloodsIsRefusedAndThenDropped) {
    TestServer host(false, [](server::Settings& settings) { settings.requestsPerSecond = 2; });
    NewPlayer eve(host, "Eve");
    TestClient second(host);
    second.token = eve.token;
    second.Connect();
    int answered = 0;
    while (answered < 100 && (answered % 2 ? eve : second).ErrorOf("GetServerTime").empty()) ++answered;
    EXPECT_EQ(answered, 8) << "on both together";
    eve.Connect();
    EXPECT_EQ(eve.ErrorOf("GetServerTime"), "TOO_MANY_REQUESTS") << "a new connection brings nothing";
    host.Pass(2 * kSecond);
    EXPECT_EQ(eve.ErrorOf("GetServerTime"), "");
    for (int more = 0; more < 10; ++more) eve.Send("GetServerTime");
    EXPECT_FALSE(eve.isOpen);
    NewPlayer bob(host, "Bob");
    EXPECT_EQ(bob.ErrorOf("GetServerTime"), "");
}

TEST(HostileClient, FindsNoSecretInDatabaseOrLog) {
    TestServer host(true);
    TestClient ann(host);
    ann.Ask(".registration", J("{'displayName': 'Annabel', 'userName': 'ann', 'password': 'first-password'}"));
    ann.Ask(".changeUserDetails", J("{'userName': 'ann', 'newPassword': 'second-password'}"));
    ann.SendText(R"({"token": ")" + ann.token + R"(", "password": "second-password"})");

    std::ostringstream kept;
    kept << host.log;
    for (const auto& request : host.Levers().RequestsSeen()) kept << request.attributes.ToText();
    for (const auto& file : std::filesystem::directory_iterator(host.folder)) {
        using std::filesystem::perms;
        EXPECT_EQ(file.status().permissions(), perms::owner_read | perms::owner_write) << file;
        kept << std::ifstream(file.path(), std::ios::binary).rdbuf();
    }
    EXPECT_NE(kept.str().find(services::ToHex(services::Sha256(ann.token))), std::string::npos);
    for (const std::string& secret : {ann.token, std::string("first-password"), std::string("second-password")}) {
        EXPECT_EQ(kept.str().find(secret), std::string::npos) << secret;
    }
}

}  // namespace
}  // namespace server_test
