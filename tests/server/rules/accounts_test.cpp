#include <gtest/gtest.h>

#include <list>

#include <thread>

#include "server/store/database.h"
#include "tests/server/rules/test_server.h"

namespace server_test {
namespace {

const Json kAnnsLogin = J("{'userName': 'Ann', 'password': 'secret'}");
const Json kWrongLogin = J("{'userName': 'Ann', 'password': 'guess'}");

TEST(Accounts, APasswordLeadsBackToItsPlayer) {
    TestServer host;
    NewPlayer ann(host, "Ann");
    TestClient other(host);
    EXPECT_EQ(other.Register("Ann")["error"]["error"], "USERNAME_TAKEN");
    EXPECT_EQ(other.ErrorOf(".authentication", kWrongLogin), "UNRECOGNISED");
    EXPECT_EQ(other.Ask(".authentication", kAnnsLogin)["newPlayer"], false);
    EXPECT_EQ(other.userId, ann.userId);

    ann.Do("SetUserDeviceId", J("{'userDeviceId': 'phone'}"));
    EXPECT_EQ(other.TakePush("playerLoggedInOnDevice"), J("{'currentUserDeviceId': 'phone'}"));

    NewPlayer bob(host, "Bob");
    EXPECT_EQ(bob.ErrorOf(".changeUserDetails", J("{'userName': 'Ann', 'newPassword': 'x'}")), "USERNAME_TAKEN");
    EXPECT_EQ(ann.ErrorOf(".changeUserDetails", J("{'userName': 'Anne', 'newPassword': 'x'}")), "");
    host.Pass(10 * kSecond);
    EXPECT_EQ(other.ErrorOf(".authentication", kAnnsLogin), "UNRECOGNISED");
    host.Pass(10 * kSecond);
    EXPECT_EQ(bob.Ask(".authentication", J("{'userName': 'Anne', 'password': 'x'}"))["userId"], ann.userId);
}

// An error would pass for a wrong password.
TEST(Accounts, WhoeverSignsInWhileNothingCanBeWrittenGetsNoAnswer) {
    TestServer host(true);
    NewPlayer ann(host, "Ann");
    TestClient other(host);
    server::Database disk(host.settings.database);
    disk.Run("CREATE TRIGGER full BEFORE INSERT ON sessions BEGIN SELECT RAISE(FAIL, 'the disk is full'); END");
    EXPECT_TRUE(other.Ask(".authentication", kAnnsLogin).IsNull());
    EXPECT_NE(host.log.find("the disk is full"), std::string::npos) << host.log;
    disk.Run("DROP TRIGGER full");
    EXPECT_EQ(other.Ask(".authentication", kAnnsLogin)["userId"], ann.userId);
}

TEST(Accounts, NamesAreMeasuredInUtf16Units) {
    TestServer host;
    NewPlayer ann(host, "Ann");
    EXPECT_EQ(ann.PlayerData()["hasName"], false);
    const std::pair<std::string, bool> names[] = {
        {"ab", false},
        {"abcdefghijklmnop", false},
        {"a\nb", false},
        {"ab\u0085", false},
        {"😀😀😀😀😀😀😀😀", false},
        {"😀a", true},
        {"ééééééééééééééé", true},
        {"   ", false},
        {"\u200b\u3164\u2800", false},
        {"\u3000剣\u3000", true},
    };
    for (const auto& [name, fits] : names) {
        EXPECT_EQ(ann.ErrorOf(".changeUserDetails", Json::Object({{"displayName", name}})).empty(), fits) << name;
        EXPECT_EQ(ann.PlayerData()["displayName"] == Json(name), fits) << name;
    }
    EXPECT_EQ(ann.PlayerData()["hasName"], true);
}

TEST(Accounts, ANewPasswordEndsThePlayersOtherSessions) {
    TestServer host;
    NewPlayer ann(host, "Ann"), bob(host, "Bob");
    TestClient thief(host);
    thief.Ask(".authentication", kAnnsLogin);
    ASSERT_EQ(thief.userId, ann.userId);
    ann.Ask(".changeUserDetails", J("{'userName': 'Ann', 'newPassword': 'better'}"));
    EXPECT_FALSE(thief.Take("sessionTerminated").IsNull());
    EXPECT_EQ(thief.ErrorOf(".accountDetails"), "NOT_AUTHENTICATED");
    EXPECT_EQ(thief.Connect()["tokenRefused"], true);
    EXPECT_EQ(ann.PlayerData()["displayName"], "Ann");
    EXPECT_EQ(bob.PlayerData()["displayName"], "Bob");
}

TEST(Accounts, AFifthConnectionEndsTheSessionOfTheOldest) {
    TestServer host;
    std::list<TestClient> devices;
    const auto sessionsEnded = [&] {
        return std::ranges::count_if(devices, [](TestClient& one) { return !one.Take("sessionTerminated").IsNull(); });
    };
    devices.emplace_back(host).Register("Ann");
    while (devices.size() < 4) devices.emplace_back(host).Ask(".authentication", kAnnsLogin);
    EXPECT_EQ(sessionsEnded(), 0);
    TestClient& fifth = devices.emplace_back(host);
    fifth.Ask(".authentication", kAnnsLogin);
    EXPECT_EQ(devices.front().ErrorOf(".accountDetails"), "NOT_AUTHENTICATED");
    EXPECT_EQ(sessionsEnded(), 1);
    EXPECT_EQ(devices.front().Connect()["tokenRefused"], true);

    // After breaks of the line the server still has a device's connections from before.
    std::list<TestClient> again;
    for (int times = 0; times < 4; ++times) {
        again.emplace_back(host).token = fifth.token;
        EXPECT_EQ(again.back().Connect()["userId"], fifth.userId);
    }
    EXPECT_EQ(sessionsEnded(), 4);
    EXPECT_EQ(again.back().Connect()["userId"], fifth.userId) << "its session goes on";
}

// The player was told that whatever had no answer is lost, and may have bought it again.
TEST(Accounts, WhatARunningClientSentBeforeItCameAnewIsNotCarriedOut) {
    const Json upgrade = J("{'upgradeType': 'Level', 'targetUnitId': 'uFootman'}");
    for (const auto& [before, now, pays] : {std::tuple("a", "a", 0), {"a", "b", 20}, {"", "", 20}}) {
        SCOPED_TRACE(before + std::string(" and then ") + now);
        TestServer host;
        NewPlayer older(host, "Ann");
        older.client = before;
        older.Connect();
        TestClient newer(host);
        newer.client = now;
        newer.token = older.token;
        EXPECT_EQ(newer.Connect()["userId"], older.userId);
        const int64_t gold = newer.Gold();
        older.Ask("Player_UpgradeUnit", upgrade);
        EXPECT_EQ(gold - newer.Gold(), pays);
    }
}

TEST(Accounts, AClientsOlderConnectionsCostItsPlayerNothing) {
    TestServer host;
    std::list<TestClient> devices;
    devices.emplace_back(host).Register("Ann");
    while (devices.size() < 4) devices.emplace_back(host).Ask(".authentication", kAnnsLogin);
    TestClient &phone = devices.back(), &tablet = devices.front();
    phone.client = "phone";
    phone.Connect();
    TestClient late(host), anew(host);
    late.client = anew.client = "phone";
    late.token = anew.token = phone.token;
    late.OpenWithoutGreeting();
    EXPECT_EQ(anew.Connect()["userId"], phone.userId);
    EXPECT_TRUE(late.Greet().IsNull()) << "a greeting that was held up";
    EXPECT_EQ(anew.ErrorOf(".accountDetails") + tablet.ErrorOf(".accountDetails"), "") << "nobody is signed out";

    TestClient thief(host);
    thief.token = std::exchange(anew.token, "");
    late.token = "";
    late.Connect();
    EXPECT_EQ(thief.Connect()["tokenRefused"], true) << "its client has signed out, though that word didn't arrive";
}

TEST(Accounts, WhoGuessesAtOneNameKeepsNoOtherOut) {
    TestServer host;
    NewPlayer ann(host, "Ann");
    ann.Disconnect();
    std::list<TestClient> guessers;
    for (int count = 0; count < 20; ++count) {
        guessers.emplace_back(host).Send(".authentication", J("{'userName': 'Bob', 'password': 'guess'}"));
    }
    TestClient honest(host);
    honest.Send(".authentication", kAnnsLogin);
    for (int seconds = 0; seconds < 9 && honest.inbox.empty(); ++seconds) {
        for (int ticks = 0; ticks < 10; ++ticks) host.Pass(100);
    }
    EXPECT_FALSE(honest.inbox.empty());

    for (TestClient& guesser : guessers) {
        guesser.Send(".authentication", Json::Object({{"userName", services::RandomHex(4)}, {"password", "guess"}}));
    }
    EXPECT_EQ(TestClient(host).Register("Cid")["newPlayer"], true) << "whoever is new doesn't wait";
}

// Each hash keeps whoever else is new at that address waiting.
TEST(Accounts, ALoginThatWouldBeRefusedIsRefusedBeforeItsPasswordIsHashed) {
    TestServer host(true);
    NewPlayer ann(host, "Ann"), bob(host, "Bob");
    host.settings.passwordCost = 0;  // no hash succeeds
    bob.RestartServer();
    EXPECT_EQ(bob.ErrorOf(".changeUserDetails", J("{'userName': 'Ann', 'newPassword': 'mine'}")), "USERNAME_TAKEN");
    EXPECT_EQ(bob.ErrorOf(".changeUserDetails", J("{'userName': 'Bob', 'newPassword': 'mine'}")), "SERVER_ERROR");
    TestClient eve(host);
    EXPECT_EQ(eve.Register("Ann")["error"]["error"], "USERNAME_TAKEN");
    EXPECT_EQ(eve.Register("a\nb")["error"]["error"], "INVALID_DISPLAY_NAME");
    EXPECT_EQ(eve.Register("Eve")["error"]["error"], "SERVER_ERROR") << "only hers is hashed";
}

TEST(Accounts, AnEndedSessionsTokenIsRefused) {
    TestServer host;
    NewPlayer ann(host, "Ann");
    TestClient copy(host);
    copy.token = ann.token;
    EXPECT_EQ(copy.Connect()["userId"], ann.userId);

    ann.SendText(R"({"type": "endSession"})");
    EXPECT_FALSE(copy.Take("sessionTerminated").IsNull());
    EXPECT_EQ(copy.ErrorOf("Player_GetDecks"), "NOT_AUTHENTICATED");
    EXPECT_EQ(ann.Connect(), J("{'type': 'connected', 'userId': '', 'tokenRefused': true}"));
}

TEST(Accounts, FailedSignInsSlowOnlyTheirAddress) {
    TestServer host;
    NewPlayer ann(host, "Ann");
    TestClient thief(host, "there");
    for (int attempt = 0; attempt < 3; ++attempt)
        EXPECT_EQ(thief.ErrorOf(".authentication", kWrongLogin), "UNRECOGNISED");
    TestClient(host, "there").Register("Eve");  // forgives no guess
    thief.Connect();
    thief.Send(".authentication", kWrongLogin);
    thief.Send(".authentication", kWrongLogin);
    EXPECT_EQ(ann.Ask(".authentication", kAnnsLogin)["userId"], ann.userId);
    for (const auto& [pause, answers] : {std::pair{499, 0u}, {1, 1u}, {999, 1u}, {1, 2u}}) {
        host.Pass(pause);
        EXPECT_EQ(thief.inbox.size(), answers);
    }
}

TEST(Accounts, FailuresAreForgottenWhileOthersSignInThere) {
    TestServer host;
    NewPlayer ann(host, "Ann");
    TestClient thief(host);
    for (int attempt = 0; attempt < 7; ++attempt) {
        thief.Send(".authentication", kWrongLogin);
        host.Pass(8 * kSecond);
    }
    for (int minutes = 0; minutes < 10; minutes += 2) {
        EXPECT_EQ(ann.Ask(".authentication", kAnnsLogin)["userId"], ann.userId);
        host.Pass(2 * kMinute);
    }
    for (int atOnce = 0; atOnce < 3; ++atOnce) EXPECT_EQ(ann.ErrorOf(".authentication", kWrongLogin), "UNRECOGNISED");
}

TEST(Accounts, AnAddressBeginsAHundredAnHour) {
    TestServer host;
    TestClient(host, "elsewhere").Register("Ann");
    TestClient eve(host);
    const auto countNew = [&] {
        int begun = 0;
        while (begun < 200 && eve.Register("Eve " + services::RandomHex(4)).Get("newPlayer").AsBool()) ++begun;
        return begun;
    };
    EXPECT_EQ(countNew(), 100);
    EXPECT_EQ(eve.Register("Ann")["error"]["error"], eve.Register("Bob")["error"]["error"]) << "which names are taken";
    EXPECT_EQ(TestClient(host, "elsewhere").Register("Bob")["newPlayer"], true);
    host.Pass(6 * kMinute);
    EXPECT_EQ(countNew(), 10);
}

TEST(Accounts, RequestsWaitBehindAPasswordHashedOnAnotherThread) {
    TestServer host(false, [](server::Settings& settings) { settings.hashPasswordsOnThread = true; });
    TestClient ann(host);
    ann.Send(".registration", J("{'displayName': 'Ann', 'userName': 'Ann', 'password': 'secret'}"));
    ann.Send(".accountDetails");
    while (ann.inbox.size() < 2) {
        std::this_thread::yield();
        host.server->Tick();
    }
    EXPECT_EQ(ann.inbox[0]["id"], 1);
    EXPECT_EQ(ann.inbox[1]["body"]["displayName"], "Ann");
}

class SocialAccounts : public testing::Test {
protected:
    Json Connect(TestClient& client, const char* id, int swap = 0) {
        return client.Ask(".socialConnect", Json::Object({{"platform", "FB"}, {"credential", id}, {"swap", swap}}));
    }
    static Json Rebind(TestClient& client, int keepMyAccount, int force) {
        return client.Ask("RebindSocialAccount",
                          Json::Object({{"keepMyAccount", keepMyAccount}, {"platform", "FB"}, {"force", force}}));
    }

    TestServer host{false, [](server::Settings& settings) {
                        settings.verifySocial = [](std::string_view, std::string_view credential) {
                            return credential == "forged" ? std::nullopt : std::optional(std::string(credential));
                        };
                    }};
    NewPlayer ann{host, "Ann"};
    NewPlayer bob{host, "Bob"};
};

TEST_F(SocialAccounts, AnIdIsLinkedAndThenSignsIn) {
    TestClient tablet(host);
    EXPECT_EQ(Connect(ann, "forged")["error"]["error"], "UNRECOGNISED");
    EXPECT_EQ(Connect(tablet, "a")["error"]["error"], "NEW_PLAYER");
    Connect(ann, "a");
    EXPECT_EQ(ann.PlayerData()["externalIds"], J("{'FB': 'a'}"));
    EXPECT_EQ(Connect(tablet, "a")["userId"], ann.userId);
    EXPECT_EQ(Connect(ann, "b")["error"], J("{'error': 'ACCOUNT_ALREADY_LINKED'}"));
    EXPECT_EQ(Connect(tablet, "b", 1)["newPlayer"], true);
    EXPECT_NE(tablet.userId, ann.userId);
}

TEST_F(SocialAccounts, TakingAnothersOnlyIdNeedsConsent) {
    Connect(ann, "a");
    EXPECT_EQ(Rebind(bob, 1, 1)["error"]["error"], "NO_CONFLICT");
    Json conflict = Connect(bob, "a");
    EXPECT_TRUE(conflict["error"].Has("errorOnSwitch"));
    EXPECT_EQ(conflict["scriptData"]["displayName"], "Ann");

    EXPECT_EQ(Rebind(bob, 1, 0)["error"]["error"], "CONSENT_NEEDED");
    EXPECT_EQ(ann.PlayerData()["externalIds"], J("{'FB': 'a'}"));
    EXPECT_EQ(Rebind(bob, 1, 1)["scriptData"]["outcome"], "RECONNECT");
    EXPECT_EQ(ann.PlayerData()["externalIds"], J("{}"));
    EXPECT_EQ(Connect(bob, "a")["displayName"], "Bob");
}

TEST_F(SocialAccounts, GivingUpOnesOwnAccountNeedsConsent) {
    Connect(ann, "a");
    Connect(bob, "a");
    EXPECT_EQ(Rebind(bob, 0, 0)["error"]["error"], "CONSENT_NEEDED");
    EXPECT_EQ(Rebind(bob, 0, 1)["scriptData"]["outcome"], "SWAP");
    EXPECT_EQ(Connect(bob, "a", 1)["userId"], ann.userId);
}

}  // namespace
}  // namespace server_test
