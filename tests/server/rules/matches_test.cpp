#include <gtest/gtest.h>

#include <set>

#include "server/play/feature.h"
#include "tests/server/rules/test_server.h"

namespace server_test {
namespace {

using Kind = server::RoomOutcome::Kind;

const Json kRanked = J("{'matchShortCode': 'MULTI_1VS1', 'matchGroup': ''}");

class Matches : public testing::Test {
protected:
    void Pair() {
        ann.Do("Matchmaking_Search", kRanked);
        bob.Do("Matchmaking_Search", kRanked);
    }
    // Only members of one guild can challenge each other.
    static void Join(const std::vector<NewPlayer*>& people) {
        for (NewPlayer* one : people) one->Do("Guilds_Join", J("{'teamId': 'foxes'}"));
    }
    std::string Challenge(NewPlayer& who, const NewPlayer& whom) {
        return who.ErrorOf("Matchmaking_RequestPrivateUnrankedMatch", Invitation(whom.userId));
    }
    // As the push tells, of a challenge that has come or gone.
    static Json Heard(TestClient& who) {
        for (Json push = who.TakePush("FeedEvent"); !push.IsNull(); push = who.TakePush("FeedEvent")) {
            if (push["event"]["type"].AsString() == "privateMatchInvite") return push;
        }
        return {};
    }
    Json Invitation(const std::string& invited) {
        return Json::Object({{"invitedPlayerId", invited}, {"bundleData", J("{'playerBundles': [1]}")}});
    }
    static Json Answer(const Json& eventId, int accepted) {
        Json answer = J("{'bundleCompatibility': 0, 'bundlesRequired': {'data': [1, 0]}}");
        answer["eventId"] = eventId;
        answer["accepted"] = accepted;
        return answer;
    }
    static Json Unranked(const Json& group) {
        return Json::Object({{"matchShortCode", "MULTI_1VS1_U"}, {"matchGroup", group}});
    }

    TestServer host{false, [](server::Settings& settings) { settings.development = true; }};
    NewPlayer ann{host, "Ann"};
    NewPlayer bob{host, "Bob"};
};

// A feature that writes down what it is told.
class Witness {
public:
    Witness() {
        s_heard.clear();
        server::Features().push_back({.name = "witness", .onBattleSettled = OnSettled, .onPlayerGone = OnGone});
    }
    ~Witness() { server::Features().pop_back(); }
    static std::string Take() { return std::exchange(s_heard, {}); }
    static void Fail(int times) { s_failures = times; }  // as a full disk would

private:
    static void OnSettled(server::Turn&, server::Player& player, const server::SettledBattle& battle, Json& result) {
        const auto side = [](const server::SettledBattle::Side& one) {
            return one.name + " " + std::to_string(one.rankPoints) + " " + std::to_string(one.score) +
                   (one.outcome == server::Outcome::Win ? " won" : "");
        };
        if (s_failures > 0 && s_failures-- > 0) throw std::runtime_error("the disk is full");
        EXPECT_EQ(battle.Own().id, player.Id());
        s_heard += side(battle.sides[0]) + ", " + side(battle.sides[1]) + ": " + battle.Own().name;
        s_heard += std::string(battle.leftEarly ? " left" : "") + (battle.counts ? "" : " void") + "\n";
        result["seenBy"] = battle.sessionId;
    }
    static void OnGone(server::World&, const std::string& playerId) { s_heard += playerId + " is gone\n"; }

    inline static std::string s_heard;
    inline static int s_failures = 0;
};

TEST_F(Matches, WhoIsAloneIsSentToTheComputer) {
    bob.Disconnect();
    EXPECT_EQ(ann.Do("Matchmaking_Search", kRanked)["forceSp"], true);
    EXPECT_TRUE(host.Levers().Queue().empty());
    EXPECT_TRUE(ann.Ask(".matchmaking", J("{'shortCode': 'MULTI_1VS1'}"))["scriptData"].Has("matchID"));
    host.Pass(9999);
    EXPECT_TRUE(ann.inbox.empty());
    host.Pass(1);
    EXPECT_FALSE(ann.Take("matchNotFound").IsNull());
}

TEST_F(Matches, WhoMissesTheRelayPlaysTheComputerAndNobodyWaitsForHim) {
    Pair();
    host.EndLastRoom({.stayedAway = {false, true}});
    EXPECT_EQ(ann.Do("Matchmaking_Search", kRanked)["forceSp"], true) << "only Bob is there";
    EXPECT_EQ(bob.Do("Matchmaking_Search", kRanked)["forceSp"], true);
    NewPlayer eve(host, "Eve");
    EXPECT_FALSE(ann.Do("Matchmaking_Search", kRanked).Has("forceSp"));
    EXPECT_EQ(bob.Do("Matchmaking_Search", kRanked)["forceSp"], true);
    bob.Ask(".matchmaking", J("{'shortCode': 'MULTI_1VS1'}"));  // can't be sent to the computer, and waits alone
    EXPECT_EQ(host.rooms.size(), 1u);
    ann.Do("CancelCustomMatchmakingRequest");
    host.Pass(5 * 60 * kSecond);
    Pair();
    EXPECT_EQ(host.rooms.size(), 2u) << "he may have another network by now";
}

TEST_F(Matches, WhoLeavesEachBeforeItsStartKeepsNobodyFromFighting) {
    for (int match = 0; match < 4; ++match) {
        Pair();
        host.EndLastRoom({.leftEarly = {false, true}});
    }
    EXPECT_EQ(bob.Do("Matchmaking_Search", kRanked)["forceSp"], true);
    EXPECT_EQ(host.rooms.size(), 4u);
}

TEST_F(Matches, WhoSearchesWhileHisRoomWaitsWontCome) {
    Pair();
    EXPECT_TRUE(host.abandoned.empty());
    host.waitsInVain = true;
    EXPECT_EQ(bob.Do("Matchmaking_Search", kRanked)["forceSp"], true);
    EXPECT_EQ(host.abandoned, std::vector{bob.userId});
}

TEST_F(Matches, WhoCancelsAsHisRoomOpensWontCome) {
    Pair();
    bob.Do("CancelCustomMatchmakingRequest");
    EXPECT_EQ(host.abandoned, std::vector{bob.userId});
}

TEST_F(Matches, WhoStartsAgainHasLeftTheBattle) {
    Pair();
    TestClient sameAgain(host);  // the session began anew, as it does after a short silence
    sameAgain.token = ann.token;
    sameAgain.Connect();
    EXPECT_EQ(ann.Do("MatchMonitor_ResolveMatchState")["result"]["stillInPVPMatch"], true);
    EXPECT_TRUE(host.abandoned.empty());
    const Json state = sameAgain.Do("MatchMonitor_ResolveMatchState")["result"];
    EXPECT_EQ(state["matchWasLeftEarly"], true);
    EXPECT_EQ(state["stillInPVPMatch"], false);
    EXPECT_EQ(host.abandoned, std::vector{ann.userId});
}

TEST_F(Matches, AResultThatCannotBeWrittenIsTriedAgain) {
    const Witness witness;
    Pair();
    Witness::Fail(2);
    host.EndLastRoom({Kind::Decided, 1, {}, ""});
    host.Pass(5 * kSecond);
    EXPECT_TRUE(ann.TakePush("matchResult").IsNull());
    host.Pass(5 * kSecond);
    EXPECT_EQ(ann.TakePush("matchResult")["result"], "Win");
    host.Pass(5 * kSecond);
    EXPECT_EQ(ann.PlayerData()["won"], 1);
}

TEST_F(Matches, GoOnWhenAFeatureFailsByTheClock) {
    for (const auto onTick : {+[](server::World&) { throw std::runtime_error("database is locked"); },
                              +[](server::World&) { throw server::Refusal("NOT_ENOUGH_CURRENCY"); }}) {
        server::Features().push_back({.name = "unlucky", .onTick = onTick});
        EXPECT_NO_THROW(host.Pass(kSecond));
        server::Features().pop_back();
    }
    EXPECT_NE(host.log.find("unlucky failed by the clock: database is locked"), std::string::npos);
    EXPECT_NE(host.log.find("unlucky failed by the clock: NOT_ENOUGH_CURRENCY"), std::string::npos);
}

TEST_F(Matches, WhoCouldNotBePairedHearsOfIt) {
    host.failsToOpen = true;
    Pair();
    host.Pass(10 * kSecond);
    for (TestClient* one : {&ann, &bob}) EXPECT_FALSE(one->Take("matchNotFound").IsNull());
}

TEST_F(Matches, NobodyPicksTheOpponentOfARankedOne) {
    EXPECT_EQ(ann.ErrorOf("Matchmaking_Search", J("{'matchShortCode': 'MULTI_1VS1', 'matchGroup': 'friends'}")),
              "INVALID_ATTRIBUTE");
}

TEST_F(Matches, APlayerHasOneSearchWhichEndsWithItsConnection) {
    ann.Do("Matchmaking_Search", kRanked);
    ann.Do("Matchmaking_Search", kRanked);
    bob.Do("Matchmaking_Search", Unranked(bob.userId + "20260302090503042"));
    EXPECT_EQ(host.Levers().Queue().size(), 2u);
    bob.Do("CancelCustomMatchmakingRequest");
    ann.Disconnect();
    EXPECT_TRUE(host.Levers().Queue().empty());
    EXPECT_TRUE(host.rooms.empty());
}

TEST_F(Matches, NobodyFightsWithHalfADeck) {
    ann.Do("Matchmaking_Search", kRanked);
    ann.Do("Player_SetDeck", J("{'deckIdx': 0, 'activeDeckIdx': 0, 'generalId': 'generalBrugnarr', 'unitIds': []}"));
    bob.Do("Matchmaking_Search", kRanked);
    EXPECT_TRUE(host.rooms.empty());
    EXPECT_EQ(ann.ErrorOf("Matchmaking_Search", kRanked), "DECK_NOT_FULL");
}

TEST_F(Matches, EachHearsOfTheMatchAfterTheAnswerAndOnlyOfTheOwnToken) {
    ann.Do("DEV_AwardRankPoints", J("{'rankPoints': 3000}"));
    ann.Do("Matchmaking_Search", kRanked);
    bob.Send("Matchmaking_VerifiedSearch", J("{'shortCode': 'MULTI_1VS1_MANUAL', 'matchGroup': ''}"));
    ASSERT_EQ(bob.inbox.size(), 2u);
    EXPECT_EQ(bob.inbox[0]["type"], "answer");
    const server::RoomOrder& room = host.rooms.at(0);
    EXPECT_EQ(bob.inbox[1]["body"]["matchToken"], room.participants[1].matchToken);
    EXPECT_EQ(bob.inbox[1].ToText().find(room.participants[0].matchToken), std::string::npos);
    EXPECT_EQ(ann.Take("matchFound")["body"]["participants"].At(0)["userId"], ann.userId);
    EXPECT_EQ(J(room.gameSettingsJson)["matchTier"], 6) << "the leagues have no arena";
    EXPECT_EQ(ann.Do("MatchMonitor_ResolveMatchState")["result"]["stillInPVPMatch"], true);
}

TEST_F(Matches, TheRelayIsToldHowLongABattleMayLast) {
    host.Levers().ChangeData("definitions", [](Json& units) {
        Json changed = Json::Array();
        for (Json unit : units.Items()) {
            if (unit["unitId"] == "logicMatchController")
                unit["unitData"] = J("{'timeLimitInSeconds': 110, 'overtimeDurationInSeconds': 70}");
            changed.Add(unit);
        }
        units = changed;
    });
    Pair();
    EXPECT_EQ(host.rooms.at(0).longestBattle, (9 + 110 + 70 + 1) * 30);
}

TEST_F(Matches, ARoomsEndIsSettledOnce) {
    struct Case {
        server::RoomOutcome outcome;
        const char* annHears;
        const char* bobHears;
        int annPoints, bobPoints;
        bool bobIsPaid;
    };
    const Case cases[] = {
        {{Kind::NeverStarted, -1, {}, ""}, "", "", 200, 200, false},
        {{Kind::Decided, 2, {}, ""}, "Loss", "Win", 200, 230, true},
        {{Kind::Decided, -1, {}, ""}, "Tie", "Tie", 200, 230, true},
        {{Kind::Void, 1, {}, ""}, "Tie", "Tie", 200, 230, false},
        {{Kind::Decided, 1, {false, true}, ""}, "Win", "", 230, 210, false},
        {{.kind = Kind::Decided, .winnerPeerId = 1, .leftEarly = {false, true}, .countsFor = {false, true}},
         "Win",
         "",
         230,
         200,
         false},
    };
    for (const Case& one : cases) {
        Pair();
        host.EndLastRoom(one.outcome);
        host.EndLastRoom(one.outcome);
        EXPECT_EQ(ann.TakePush("matchResult").Get("result").AsString(), one.annHears);
        EXPECT_EQ(bob.TakePush("matchResult").Get("result").AsString(), one.bobHears);
        EXPECT_EQ(bob.TakePush("playerData").IsObject(), one.outcome.leftEarly[1]);
        EXPECT_EQ(ann.PlayerData()["rankPoints"], one.annPoints);
        EXPECT_EQ(bob.PlayerData()["rankPoints"], one.bobPoints);
        EXPECT_EQ(bob.Do("ConsumePendingRewards", J("{'rewardEntryType': 'MatchPlayed'}"))["results"].Size() > 0,
                  one.bobIsPaid);
    }
}

TEST_F(Matches, WhoWasCutOffAsTheBattleEndedHearsItsResultWhenHeIsBack) {
    Pair();
    bob.Disconnect();
    host.EndLastRoom({Kind::Decided, 2, {}, ""});
    host.Pass(9 * kSecond);
    bob.Connect();
    bob.Do("Player_GetInventory");
    const Json result = bob.TakePush("matchResult");
    EXPECT_EQ(result["result"], "Win");
    EXPECT_EQ(result["rewardPlayedId"], "MatchPlayed");
    host.Pass(1 * kSecond);
    bob.Do("Player_GetInventory");
    EXPECT_TRUE(bob.TakePush("matchResult").IsNull()) << "his client waits for it no more";
}

TEST_F(Matches, FeaturesAreToldOfEachPlayersBattle) {
    const Witness witness;
    ann.Do("DEV_AwardRankPoints", J("{'rankPoints': 100}"));
    Pair();
    host.EndLastRoom({Kind::Decided, 2, {true, false}, "", {1, 7}});
    EXPECT_EQ(Witness::Take(), "Ann 300 1, Bob 200 3 won: Ann left\nAnn 300 1, Bob 200 3 won: Bob\n");
    EXPECT_EQ(bob.TakePush("matchResult")["seenBy"], host.rooms.back().sessionId);
    Pair();
    host.EndLastRoom({Kind::Void, 2, {}, "", {}});
    EXPECT_EQ(Witness::Take(), "Ann 280 0, Bob 230 0: Ann void\nAnn 280 0, Bob 230 0: Bob void\n");

    const Json start = ann.Do("Matchmaking_StartBotMatch", J("{'type': 1}"))["botData"];
    const std::string opponent = start["botDisplayName"].AsString() + " " + std::to_string(start["botRank"].AsInt());
    ann.Do("Matchmaking_EndBotMatch", J("{'winnerIdx': 0, 'playerScore': 2, 'opponentScore': 1}"));
    EXPECT_EQ(Witness::Take(), "Ann 280 2 won, " + opponent + " 1: Ann\n");
}

TEST_F(Matches, APlayerIsGoneWithTheLastConnection) {
    const Witness witness;
    TestClient annsTablet(host);
    annsTablet.token = ann.token;
    annsTablet.Connect();
    ann.Disconnect();
    EXPECT_EQ(Witness::Take(), "");
    annsTablet.SendText(R"({"type": "endSession"})");
    EXPECT_EQ(Witness::Take(), ann.userId + " is gone\n");
    annsTablet.Disconnect();
    bob.Disconnect();
    EXPECT_EQ(Witness::Take(), bob.userId + " is gone\n");
}

TEST_F(Matches, TwoAtOneTableMeetInTheGroupOfOneOfThem) {
    NewPlayer eve(host, "Eve");
    const Json group(ann.userId + "20260302090503042");
    eve.Do("Matchmaking_Search", Unranked(group));
    bob.Do("Matchmaking_Search", Unranked(group));
    EXPECT_EQ(host.rooms.size(), 0u) << "whose group it is has not come";
    eve.Do("CancelCustomMatchmakingRequest", Json::Object());
    ann.Do("Matchmaking_Search", Unranked(group));
    EXPECT_EQ(host.rooms.size(), 1u);
    EXPECT_EQ(eve.ErrorOf("Matchmaking_Search", Unranked(Json("strangers"))), "NOT_INVITED");
}

TEST_F(Matches, AnAcceptedInvitationLeadsToAMatchThatChangesNothing) {
    NewPlayer eve(host, "Eve");
    Join({&ann, &bob, &eve});
    const Json eventId = ann.Do("Matchmaking_RequestPrivateUnrankedMatch", Invitation(bob.userId))["feedEventId"];
    const Json group = Heard(bob)["event"]["payload"]["matchGroup"];
    EXPECT_EQ(bob.ErrorOf("Matchmaking_Search", Unranked(group)), "NOT_INVITED");
    for (TestClient* other : {&ann, &eve}) {
        EXPECT_NE(other->ErrorOf("Matchmaking_AcknowledgePrivateUnrankedMatch", Answer(eventId, 1)), "");
    }
    EXPECT_NE(eve.ErrorOf("Matchmaking_AbortPrivateUnrankedMatch", Json::Object({{"eventId", eventId}})), "");
    bob.Do("Matchmaking_AcknowledgePrivateUnrankedMatch", Answer(eventId, 1));
    EXPECT_NE(bob.ErrorOf("Matchmaking_AcknowledgePrivateUnrankedMatch", Answer(eventId, 0)), "");
    EXPECT_EQ(
        ann.TakePush("privateMatchAcknowledgement"),
        Json::Object(
            {{"accepted", true}, {"matchGroup", group}, {"bundleCompatibility", 0}, {"bundlesRequired", J("[1, 0]")}}));

    EXPECT_EQ(eve.ErrorOf("Matchmaking_Search", Unranked(group)), "NOT_INVITED");
    ann.Do("Matchmaking_Search", Unranked(group));
    bob.Do("Matchmaking_Search", Unranked(group));
    ASSERT_EQ(host.rooms.size(), 1u);
    EXPECT_EQ(eve.ErrorOf("Matchmaking_RequestPrivateUnrankedMatch", Invitation(bob.userId)), "INVITEE_UNAVAILABLE");
    const Json player = Json::Parse(host.rooms[0].participants[1].playerJson).value();
    EXPECT_EQ(player["clanId"], "foxes") << "replays show a guild mate on the near side";

    host.EndLastRoom({Kind::Decided, 1, {}, R"({"commands": []})", {3, 0}});
    Json result = ann.TakePush("matchResult");
    EXPECT_EQ(result["result"], "Win");
    EXPECT_EQ(result["rewardPlayedId"], "");
    EXPECT_EQ(result["rewardWonId"], "");
    EXPECT_EQ(ann.Do("Seasons_GetCurrentSeason")["victoryRewardsSlots"].At(0)["progress"], 0);
    EXPECT_EQ(result["playerData"]["won"], 0);
    EXPECT_EQ(
        eve.Do("Replay_RequestData", Json::Object({{"sessionId", result["sessionId"]}}))["replayData"]["commands"],
        J("[]"));
}

TEST_F(Matches, AChallengeComesFromTheOwnGuildAndNotTwice) {
    EXPECT_EQ(Challenge(ann, bob), "INVITEE_UNAVAILABLE") << "a stranger's would end his search";
    Join({&bob});
    EXPECT_EQ(Challenge(ann, bob), "INVITEE_UNAVAILABLE");
    Join({&ann});
    EXPECT_EQ(Challenge(ann, bob), "");
    EXPECT_EQ(Challenge(bob, ann), "INVITEE_UNAVAILABLE") << "she waits for his answer";
    EXPECT_EQ(Heard(bob)["deleted"], false);
    EXPECT_TRUE(Heard(bob).IsNull()) << "hers is still open";
}

TEST_F(Matches, AChallengeGoesWithWhoMadeItUnlessItWasAccepted) {
    Join({&ann, &bob});
    ann.client = "phone";
    ann.Connect();
    Challenge(ann, bob);
    EXPECT_EQ(Heard(bob)["deleted"], false);
    TestClient anew(host);
    anew.client = ann.client;
    anew.token = ann.token;
    anew.Connect();
    EXPECT_FALSE(ann.isOpen);
    EXPECT_TRUE(Heard(bob).IsNull()) << "a break of the line isn't the end";
    anew.Disconnect();
    const Json gone = Heard(bob);
    EXPECT_EQ(gone["deleted"], true);
    EXPECT_EQ(bob.ErrorOf("Matchmaking_AcknowledgePrivateUnrankedMatch", Answer(gone["event"]["id"], 1)),
              "UNKNOWN_INVITATION");

    ann.Connect();
    Challenge(ann, bob);
    const Json event = Heard(bob)["event"];
    bob.Do("Matchmaking_AcknowledgePrivateUnrankedMatch", Answer(event["id"], 1));
    ann.Disconnect();
    ann.Connect();
    for (TestClient* one : {&ann, &bob}) one->Do("Matchmaking_Search", Unranked(event["payload"]["matchGroup"]));
    EXPECT_EQ(host.rooms.size(), 1u) << "they find each other all the same";
}

TEST_F(Matches, AnInvitationCanBeWithdrawnAndExpires) {
    Join({&ann, &bob});
    Json eventId = ann.Do("Matchmaking_RequestPrivateUnrankedMatch", Invitation(bob.userId))["feedEventId"];
    EXPECT_EQ(Heard(bob)["deleted"], false);
    ann.Do("Matchmaking_AbortPrivateUnrankedMatch", Json::Object({{"eventId", eventId}}));
    EXPECT_EQ(Heard(bob)["deleted"], true);
    EXPECT_NE(bob.ErrorOf("Matchmaking_AcknowledgePrivateUnrankedMatch", Answer(eventId, 1)), "");

    for (int again = 0; again < 9; ++again) EXPECT_EQ(Challenge(ann, bob), "") << "friends needn't wait";
    bob.inbox.clear();
    EXPECT_EQ(Challenge(ann, bob), "GUILD_TOO_FAST");
    EXPECT_TRUE(Heard(bob).IsNull()) << "a flood would keep his screen from him";
    host.Pass(30 * kSecond);
    EXPECT_EQ(Heard(bob)["deleted"], true);
    eventId = ann.Do("Matchmaking_RequestPrivateUnrankedMatch", Invitation(bob.userId))["feedEventId"];
    EXPECT_EQ(Heard(bob)["deleted"], false);
    host.Pass(30 * kSecond);
    EXPECT_EQ(Heard(bob)["deleted"], true);
    EXPECT_NE(bob.ErrorOf("Matchmaking_AcknowledgePrivateUnrankedMatch", Answer(eventId, 1)), "");

    bob.Do("Matchmaking_StartBotMatch", J("{'type': 1}"));
    for (const std::string& unavailable : {ann.userId, bob.userId, std::string("nobody"), std::string()}) {
        EXPECT_EQ(
            ann.Ask("Matchmaking_RequestPrivateUnrankedMatch", Invitation(unavailable))["error"]["userErrorLocCode"],
            "private_matchmaking_invitee_unavailable");
    }
}

TEST_F(Matches, AgainstTheComputerOnlyAPlausibleEndOfAnOpenMatchCounts) {
    const auto end = [&](int winner, int score) {
        const Json report = Json::Object({{"winnerIdx", winner}, {"playerScore", score}, {"opponentScore", 0}});
        return ann.Do("Matchmaking_EndBotMatch", report)["success"].AsBool();
    };
    ann.Do("Matchmaking_StartBotMatch", J("{'type': 0}"));
    EXPECT_FALSE(end(0, 3)) << "a deck test opens nothing";
    ann.Do("Matchmaking_StartBotMatch", J("{'type': 1}"));
    EXPECT_FALSE(end(2, 3));
    EXPECT_FALSE(end(0, 4));
    EXPECT_TRUE(end(0, 3));
    EXPECT_FALSE(end(0, 3));
    EXPECT_EQ(ann.PlayerData()["won"], 1);
}

TEST(PublicServer, BelievesNoBattleOfLessThanTwentySeconds) {
    TestServer host(true);
    NewPlayer ann(host, "Ann"), bob(host, "Bob");
    const Json win = J("{'winnerIdx': 0, 'playerScore': 3, 'opponentScore': 0}");
    ann.Do("Matchmaking_StartBotMatch", J("{'type': 1}"));
    host.Levers().MoveClock(kDay);  // the date is set while he plays
    host.Pass(19'900);
    EXPECT_EQ(ann.Do("Matchmaking_EndBotMatch", win)["success"], false);
    host.Pass(100);
    EXPECT_EQ(ann.Do("Matchmaking_EndBotMatch", win)["success"], true);
    ann.Do("Matchmaking_StartBotMatch", J("{'type': 1}"));
    ann.RestartServer();
    EXPECT_EQ(ann.Do("Matchmaking_EndBotMatch", win)["success"], false) << "a restart has not forgotten when it began";
    host.Pass(20'000);
    EXPECT_EQ(ann.Do("Matchmaking_EndBotMatch", win)["success"], true);
    bob.Connect();
    for (TestClient* one : {&ann, &bob}) one->Do("Matchmaking_Search", kRanked);
    EXPECT_EQ(host.rooms.back().shortestBattle, 600);
}

TEST_F(Matches, ALeftMatchIsLostIfItHadBegun) {
    const auto start = [&](bool begins) {
        const Json id = ann.Do("Matchmaking_StartBotMatch", J("{'type': 1}"))["botData"]["botMatchSessionId"];
        if (begins) ann.Do("Matchmaking_OnMatchLoaded", Json::Object({{"matchId", id}}));
    };
    start(false);
    start(true);
    EXPECT_EQ(ann.Do("MatchMonitor_ResolveMatchState")["result"]["matchWasEnded"], false);
    EXPECT_EQ(ann.PlayerData()["lost"], 0);
    start(true);
    EXPECT_EQ(ann.PlayerData()["lost"], 1);
    ann.Connect();
    EXPECT_EQ(ann.Do("MatchMonitor_ResolveMatchState")["result"]["matchWasLeftEarly"], true);
    EXPECT_EQ(ann.TakePush("playerData")["playerData"]["lost"], 2);
    EXPECT_EQ(ann.Do("ConsumePendingRewards", J("{'rewardEntryType': 'MatchPlayed'}"))["results"], J("[]"));
}

// The device slept during a battle, and the line held.
TEST_F(Matches, ALeftMatchThatIsNamedIsLostOnItsOwnConnection) {
    const auto start = [&] {
        const Json id = ann.Do("Matchmaking_StartBotMatch", J("{'type': 1}"))["botData"]["botMatchSessionId"];
        ann.Do("Matchmaking_OnMatchLoaded", Json::Object({{"matchId", id}}));
        return Json::Object({{"matchId", id}});
    };
    const Json first = start();
    EXPECT_EQ(ann.Do("MatchMonitor_ResolveMatchState", first)["result"]["matchWasLeftEarly"], true);
    EXPECT_EQ(ann.PlayerData()["lost"], 1);
    start();
    ann.Connect();
    EXPECT_EQ(ann.Do("MatchMonitor_ResolveMatchState", first)["result"]["matchWasEnded"], false) << "a late retry";
    EXPECT_EQ(ann.PlayerData()["lost"], 1);
}

TEST_F(Matches, OpponentsBringFullDecksOfWhatTheirTierHasUnlocked) {
    std::map<std::string, int64_t> unlockedAt;
    const Json definitions = ann.Do("GetUnitDefinitions")["results"];
    for (const Json& unit : definitions.Items()) unlockedAt[unit["unitId"].AsString()] = unit["unlockedAtTier"].AsInt();
    host.Levers().Seed(1);
    int64_t latestUnlock = 0;
    for (int match = 0; match < 110; ++match) {
        const Json bot = ann.Do("Matchmaking_StartBotMatch", J("{'type': 0}"))["botData"];
        EXPECT_EQ(bot["botTier"], ann.PlayerData()["tier"]);
        std::set<std::string> cards{bot["botDeck"]["general"]["unitId"].AsString()};
        for (const Json& card : bot["botDeck"]["units"].Items()) cards.insert(card["unitId"].AsString());
        EXPECT_EQ(cards.size(), 8u);
        for (const std::string& card : cards) latestUnlock = std::max(latestUnlock, unlockedAt.at(card));
        EXPECT_LE(latestUnlock, bot["botTier"].AsInt());
        ann.Do("DEV_AwardRankPoints", J("{'rankPoints': 50}"));
    }
    EXPECT_GE(latestUnlock, 3);
    EXPECT_EQ(ann.PlayerData()["rankPoints"], 5000);
}

TEST_F(Matches, NoneOfTheLastThreeComputerOpponentsComesBackWhileThereAreOthers) {
    host.Levers().Seed(1);
    std::vector<std::string> met;
    const auto fight = [&] {
        const Json start = ann.Do("Matchmaking_StartBotMatch", J("{'type': 1}"));
        const bool stays = met.size() % 2 == 0;
        if (stays) ann.Do("Matchmaking_EndBotMatch", J("{'winnerIdx': -1, 'playerScore': 0, 'opponentScore': 0}"));
        return start["botData"]["botDisplayName"].AsString();
    };
    for (int battle = 0; battle < 30; ++battle) {
        met.push_back(fight());
        const auto last = met.end() - std::min<int64_t>(std::ssize(met), 4);
        EXPECT_EQ(std::set<std::string>(last, met.end()).size(), met.end() - last) << met.back();
    }
    EXPECT_EQ(std::set<std::string>(met.begin(), met.end()).size(), 8u) << "all of the first tier";

    host.Levers().ChangeData("residents", [](Json& data) {
        Json players = Json::Array();
        for (Json player : data["players"].Items()) {
            if (players.Size() >= 2 && player["rankPoints"].AsInt() < 500) player["rankPoints"] = 500;
            players.Add(std::move(player));
        }
        data["players"] = players;
    });
    for (int battle = 0; battle < 6; ++battle) {  // only two are left in that tier
        met.push_back(fight());
        EXPECT_NE(met.back(), *(met.end() - 2));
    }
}

// Or whoever has the best cards would win until a victory brings no more points.
TEST_F(Matches, OpponentsOfTheLastRealmGrowWithThePlayer) {
    const auto strengthAt = [&](int points) {
        ann.Do("DEV_AwardRankPoints", Json::Object({{"rankPoints", points - ann.PlayerData()["rankPoints"].AsInt()}}));
        int64_t levels = 0;
        for (int match = 0; match < 20; ++match) {
            const Json bot = ann.Do("Matchmaking_StartBotMatch", J("{'type': 0}"))["botData"];
            for (const Json& card : bot["botDeck"]["units"].Items()) {
                EXPECT_LE(card["unitLevel"].AsInt(), 10);
                levels += card["unitLevel"].AsInt();
            }
        }
        return static_cast<double>(levels) / (20 * 7);
    };
    const double first = strengthAt(3200);
    EXPECT_GT(strengthAt(3600), first + 1);
    EXPECT_GT(strengthAt(4100), first + 2);
}

TEST_F(Matches, APlayersLastTwentyReplaysAreKept) {
    host.Levers().ChangeData("versions", [](Json& versions) { versions["matchMakingVersion"] = "battles of today"; });
    const auto post = [](TestClient& client) {
        const Json id = client.Do("Replay_PostClientReplay", J("{'replayData': {'speed': 1.10}}"))["sessionId"];
        return Json::Object({{"sessionId", id}});
    };
    const Json bobs = post(bob);
    std::vector<Json> anns;
    for (int count = 0; count < 21; ++count) anns.push_back(post(ann));
    EXPECT_EQ(bob.ErrorOf("Replay_RequestData", anns[0]), "UNKNOWN_REPLAY");
    EXPECT_EQ(ann.ErrorOf("Replay_RequestData", bobs), "");
    Json replay = bob.Do("Replay_RequestData", anns[1])["replayData"];
    EXPECT_EQ(replay["matchMakingVersion"], "battles of today");
    EXPECT_EQ(replay["speed"].ToText(), "1.10");
}

TEST_F(Matches, APlayersReplaysTakeAtMostTwoMegabytes) {
    const Json large = Json::Object({{"replayData", Json::Object({{"a", std::string(120'000, 'x')}})}});
    ann.Fight(0);
    const Json named = ann.Do("Replay_PostClientReplay", large)["sessionId"];  // by an event of her feed
    const auto isKept = [&] { return ann.ErrorOf("Replay_RequestData", Json::Object({{"sessionId", named}})).empty(); };
    int more = 0;
    for (; more < 50 && isKept(); ++more) ann.Do("Replay_PostClientReplay", large);
    EXPECT_EQ(more, 17);
}

TEST(Replays, ThatNoEventNamesAreKeptForDevelopersAlone) {
    for (const bool development : {false, true}) {
        TestServer host(false, [=](server::Settings& settings) { settings.development = development; });
        NewPlayer ann(host, "Ann");
        const Json id = ann.Do("Replay_PostClientReplay", J("{'replayData': {}}"))["sessionId"];
        EXPECT_EQ(ann.ErrorOf("Replay_RequestData", Json::Object({{"sessionId", id.AsString()}})).empty(), development);
    }
}

}  // namespace
}  // namespace server_test
