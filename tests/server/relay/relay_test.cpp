#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <random>

#include "tests/server/relay/scripted_match.h"

namespace server {
namespace {

using namespace MatchCode;
using services::Delivery;
using services::Json;
using services::Packet;
using testing::IsEmpty;
using testing::SizeIs;
using Kind = server::RoomOutcome::Kind;
using Rows = std::vector<std::vector<int>>;
using Row = std::vector<int>;
namespace RelayCode = services::RelayCode;

Packet PacketOf(int opCode, const Row& values) {
    Packet packet{opCode};
    for (size_t i = 0; i < values.size(); ++i) packet.data.SetInt(static_cast<int>(i) + 1, values[i]);
    return packet;
}

class RelayRoom : public testing::Test, public ScriptedMatch {
protected:
    void ExpectOutcome(Kind kind, int winner, std::array<bool, 2> leftEarly = {}) {
        ASSERT_THAT(outcomes, SizeIs(1));
        EXPECT_EQ(outcomes[0].kind, kind);
        EXPECT_EQ(outcomes[0].winnerPeerId, winner);
        EXPECT_EQ(outcomes[0].leftEarly, leftEarly);
    }
};

TEST_F(RelayRoom, GreetsBothOnceBothHaveEntered) {
    ann.Enter("ann's token");
    EXPECT_EQ(ann.Heard(RelayCode::Entered), Rows{{1}});
    EXPECT_THAT(ann.All(AllPlayersConnected), IsEmpty());
    bob.Enter("bob's token");
    EXPECT_EQ(ann.Heard(RelayCode::PlayerConnected), Rows{{2}});
    for (const Peer* peer : {&ann, &bob}) {
        EXPECT_THAT(peer->All(AllPlayersConnected), SizeIs(1));
        ASSERT_THAT(peer->All(TestUdp), SizeIs(15)) << "five that arrive are enough";
        EXPECT_EQ(peer->Heard(TestUdp).back(), (Row{15, 5}));
        EXPECT_EQ(peer->All(TestUdp)[0].delivery, Delivery::UnreliableSequenced);
    }
}

TEST_F(RelayRoom, ClosesWhenOneStaysAway) {
    ann.Enter("ann's token");
    Pass(9900, {});
    EXPECT_FALSE(ann.closed);
    Pass(100, {});
    EXPECT_TRUE(ann.closed);
    EXPECT_TRUE(bob.closed) << "who shows no token doesn't stay either";
    ExpectOutcome(Kind::NeverStarted, -1);
    Peer late(relay);
    late.Enter("bob's token");
    EXPECT_TRUE(late.closed);
    EXPECT_EQ(relay.RoomCount(), 0u);
}

TEST_F(RelayRoom, LetsNobodyInWithoutAnUnusedToken) {
    ann.Enter("ann's token");
    for (const char* token : {"ann's token", "bob's toke", ""}) {
        Peer intruder(relay);
        intruder.Enter(token);
        EXPECT_TRUE(intruder.closed) << token;
        EXPECT_THAT(intruder.heard, IsEmpty());
    }
    ann.Enter("bob's token");  // one connection takes one seat
    bob.Enter("bob's token");
    EXPECT_EQ(bob.Heard(RelayCode::Entered), Rows{{2}});
    EXPECT_FALSE(ann.closed);
}

TEST_F(RelayRoom, AnswersPingsAndTheFirstUdpTest) {
    Gather();
    Packet ping{PingRequest};
    ping.data.SetFloat(1, 12.5f);
    ann.Say(ping);
    EXPECT_EQ(ann.All(PingResponse).at(0).data.GetFloat(1), 12.5f);
    for (const int arrived : {3, 4, 5}) {
        ann.Say(TestUdp, {arrived, 5});
        EXPECT_THAT(ann.All(SupportsUdp), SizeIs(1));
    }
    EXPECT_THAT(bob.All(PingResponse), IsEmpty());
}

TEST_F(RelayRoom, TellsWhoPlaysWhenBothHaveAsked) {
    Gather();
    for (Peer* peer : {&ann, &bob}) peer->SayText(ReadyToStart, 1, "1.0_UD77");  // too early
    ann.Say(ClientGameInit);
    ann.Say(ClientGameInit);
    EXPECT_THAT(ann.All(ServerGameInit), IsEmpty());
    bob.Say(ClientGameInit);
    const Packet init = ann.All(ServerGameInit).at(0);
    EXPECT_EQ(init.data.GetText(1), R"({"gameSpeedMultiplier":1})");
    EXPECT_EQ(init.data.GetText(2), R"({"players":[{"peerId":1},{"peerId":2}]})");
    EXPECT_THAT(bob.All(ServerGameInit), SizeIs(1));
    EXPECT_THAT(ann.All(AllPlayersReady), IsEmpty());
}

TEST(RelayStart, NeedsTheServersVersions) {
    for (const auto& [versions, error] : {std::pair{"1.1_UD77", 1}, {"", 1}, {"1.0_UD778", 2}}) {
        ScriptedMatch match;
        match.Start(versions);
        EXPECT_EQ(match.ann.Heard(AllPlayersReady), Rows{{error}}) << versions;
        EXPECT_THAT(match.ann.All(ServerTick), IsEmpty());
        EXPECT_EQ(match.outcomes.at(0).kind, Kind::NeverStarted);
    }
}

TEST(RelayClock, AnnouncesThirtyFramesASecondTimesTheGameSpeed) {
    for (const auto& [speed, frame] : {std::pair{"1", 39}, {"1.5", 54}}) {
        ScriptedMatch match(speed);
        match.Start();
        EXPECT_EQ(match.bob.Heard(AllPlayersReady), Rows{{0}});
        EXPECT_EQ(match.bob.Heard(ServerTick), (Rows{{9, 0, -1, 0}}));
        match.Pass(1000);
        EXPECT_THAT(match.bob.All(ServerTick), SizeIs(11));
        EXPECT_EQ(match.bob.LastTick(), (Row{frame, 0, -1, 0}));
    }
}

TEST(RelayClock, LetsAPlayerBeTwoSecondsBehindAtAnyGameSpeed) {
    ScriptedMatch match("6");
    match.Start();
    match.Pass(1900, {&match.ann});
    EXPECT_EQ(match.ann.LastTick(), (Row{351, 0, -1, 0}));
    match.Pass(200, {&match.ann});
    EXPECT_EQ(match.ann.LastTick(), (Row{369, 0, 2, 0}));
}

TEST_F(RelayRoom, NoCommandIsForAFrameThatWasAnnouncedBefore) {
    Start();
    std::mt19937 random(1);
    for (int step = 0; step < 300; ++step) {
        (random() % 2 ? ann : bob).Say(Command, {int(random()), int(random())});
        const bool bobStalls = step > 100 && step < 130;
        bobStalls ? Pass(int(random() % 400), {&ann}) : Pass(int(random() % 400));
    }
    int announced = 0, index = 0;
    for (const Packet& packet : bob.heard) {
        if (packet.opCode == ServerTick) {
            announced = packet.data.GetInt(1);
            ASSERT_EQ(packet.data.GetInt(2), index);
        } else if (packet.opCode == Command) {
            ASSERT_EQ(packet.data.GetInt(1), announced + 1);
            ASSERT_EQ(packet.data.GetInt(2), ++index);
        }
    }
    EXPECT_EQ(index, 300);
    EXPECT_EQ(ann.Heard(Command), bob.Heard(Command));
}

TEST_F(RelayRoom, LetsNobodyPlayTheOthersCards) {
    Start();
    for (const int entity : {200'006, 5, -100'005, 300'000}) ann.Say(Command, {0, 0, entity});
    EXPECT_THAT(bob.All(Command), IsEmpty());
    ann.Say(Command, {0, 0, 199'999});
    EXPECT_THAT(bob.All(Command), SizeIs(1));
}

TEST_F(RelayRoom, LimitsCommandsAndDropsAFlood) {
    Start();
    ann.SayText(Command, 5, std::string(65, 'x'));
    ann.SayText(Command, 6, "\xff");
    EXPECT_THAT(bob.All(Command), IsEmpty());
    for (int i = 0; i < 100; ++i) ann.Say(Command);
    EXPECT_THAT(bob.All(Command), SizeIs(20));
    EXPECT_FALSE(ann.closed);
    for (int i = 0; i < 600; ++i) ann.Say(PingRequest);
    EXPECT_TRUE(ann.closed);
    EXPECT_EQ(bob.Heard(PlayerKicked), Rows{{1}});
}

TEST_F(RelayRoom, WaitsForAPlayerWhoFallsBehindForFifteenSeconds) {
    Start();
    Pass(1800 + 10'000, {&ann});
    EXPECT_EQ(ann.LastTick(), (Row{63, 0, 2, 0}));
    bob.Say(ClientState, {63});
    Pass(100, {&ann});
    EXPECT_EQ(ann.LastTick(), (Row{66, 0, -1, 0}));
    Pass(2000 + 4900, {&ann});
    EXPECT_FALSE(bob.closed);
    Pass(600, {&ann});  // two good seconds have forgiven some of it
    EXPECT_TRUE(bob.closed);
    EXPECT_EQ(ann.Heard(RelayCode::PlayerDisconnected), Rows{{2}});
    for (const Peer* peer : {&ann, &bob}) EXPECT_EQ(peer->Heard(PlayerKicked), Rows{{2}});
}

TEST_F(RelayRoom, ForgivesWhoLosesAFewSecondsNowAndThen) {
    Start();
    for (int tunnel = 0; tunnel < 10; ++tunnel) {
        Pass(2000 + 3000, {&ann});
        Pass(15'000);
    }
    EXPECT_FALSE(bob.closed);
}

TEST_F(RelayRoom, ItsOwnStandstillIsNotHeldAgainstThePlayers) {
    Start();
    now += 60'000;
    relay.Tick();
    EXPECT_EQ(ann.LastTick(), (Row{39, 0, -1, 0}));
}

TEST_F(RelayRoom, ComparesHashesAndVoidsTheMatchWhenTheyDiffer) {
    Start();
    Pass(3000);
    const Packet hashList{.opCode = DesyncInfo, .bytes = std::vector<std::uint8_t>{1, 2, 3}, .receivers = {2}};
    ann.Say(hashList);            // unasked
    ann.Say(SyncCheck, {15, 1});  // Bob's is lost
    for (Peer* peer : {&ann, &bob}) peer->Say(SyncCheck, {30, 2});
    for (const int frame : {45, 60}) {
        ann.Say(SyncCheck, {frame, 3});
        bob.Say(SyncCheck, {frame, 4});
    }
    for (const Peer* peer : {&ann, &bob}) EXPECT_EQ(peer->Heard(Desync), (Rows{{45, 30}}));
    EXPECT_THAT(bob.All(SyncCheck), IsEmpty());
    ann.Say(hashList);
    ASSERT_THAT(bob.All(DesyncInfo), SizeIs(1));
    EXPECT_EQ(bob.All(DesyncInfo)[0].bytes, hashList.bytes);
    Pass(100);
    EXPECT_EQ(ann.LastTick(), (Row{102, 0, -1, 30}));
    for (Peer* peer : {&ann, &bob}) peer->Say(FinishGame, {1});
    ExpectOutcome(Kind::Void, -1);
    EXPECT_THAT(outcomes[0].recording, testing::HasSubstr(R"([{"f":45,"h":{"1":3,"2":4}},{"f":45,"h":{"1":3,"2":4}}])"))
        << "its replay fails there: playback never compares the first";
}

TEST_F(RelayRoom, PassesOnOnlyLoadingProgressAndStampsItsSender) {
    Start();
    ann.heard.clear();
    bob.heard.clear();
    for (const int code : {AllPlayersReady, ServerTick, PlayerKicked, Desync, ServerGameInit, FinishGame, 2099,
                           RelayCode::PlayerDisconnected, LoadingProgress}) {
        Packet forged{.opCode = code, .sender = services::c_relayPeer, .receivers = {1, 2}};
        forged.data.SetInt(1, 1);
        ann.Say(forged);
    }
    EXPECT_THAT(ann.heard, IsEmpty());
    ASSERT_THAT(bob.heard, SizeIs(1));
    EXPECT_EQ(bob.Heard(LoadingProgress), Rows{{1}});
    EXPECT_EQ(bob.heard[0].sender, 1);
}

TEST_F(RelayRoom, LeavingBeforeTheStartIsNoMatch) {
    Gather();
    bob.Say(FinishGame, {2});
    ann.Leave();
    EXPECT_EQ(bob.Heard(RelayCode::PlayerDisconnected), Rows{{1}});
    EXPECT_THAT(bob.All(PlayerKicked), IsEmpty());
    ExpectOutcome(Kind::NeverStarted, -1, {true, false});
}

TEST_F(RelayRoom, WhoNeverGetsReadyHoldsTheOtherForThreeMinutes) {
    Gather();
    ann.Say(ClientGameInit);
    Pass(179'900, {});
    EXPECT_FALSE(ann.closed);
    Pass(100, {});
    ExpectOutcome(Kind::NeverStarted, -1, {false, true});
}

TEST_F(RelayRoom, WhoHasWaitedForTheOtherMayLeave) {
    Gather();
    ann.Say(ClientGameInit);
    Pass(10'000, {});  // a client's patience
    ann.Leave();
    ExpectOutcome(Kind::NeverStarted, -1, {false, true});
}

TEST(RelayResult, IsWhatBothReport) {
    const struct {
        int anns, bobs, winner;
        Kind kind;
    } cases[] = {{2, 2, 2, Kind::Decided}, {-1, -1, -1, Kind::Decided}, {1, 2, -1, Kind::Void}};
    for (const auto& [anns, bobs, winner, kind] : cases) {
        ScriptedMatch match;
        match.Start();
        match.bob.Say(FinishGame, {3});  // nobody
        match.ann.Say(FinishGame, {anns});
        match.Pass(5000, {&match.bob});
        EXPECT_EQ(match.bob.LastTick()[0], 159) << "one report ends nothing";
        match.bob.Say(FinishGame, {bobs});
        ASSERT_THAT(match.outcomes, SizeIs(1));
        EXPECT_EQ(match.outcomes[0].kind, kind);
        EXPECT_EQ(match.outcomes[0].winnerPeerId, winner);
        EXPECT_EQ(match.bob.Heard(FinishGame), Rows{{winner}});
        EXPECT_EQ(match.ann.heard.at(match.heardByAnnWhenSettled).opCode, FinishGame) << "settled first";
    }
}

TEST(RelayResult, FollowsWhoReportsAndWhoLeaves) {
    const Packet annWins = PacketOf(FinishGame, {1, 0, 2, 1}), bobWins = PacketOf(FinishGame, {2, 0, 3, 0});
    using Match = ScriptedMatch;
    const struct {
        const char* story;
        std::function<void(Match&)> happens;
        Kind kind;
        int winner;
        std::array<bool, 2> leftEarly;
        std::array<int, 2> scores;
    } cases[] = {
        {"the loser keeps quiet until the winner has left, then claims the win",
         [&](Match& match) { match.ann.Say(annWins), match.ann.Leave(), match.bob.Say(bobWins); },
         Kind::Void,
         -1,
         {},
         {0, 1}},
        {"the winner leaves at once, and the loser says so",
         [&](Match& match) {
             match.ann.Leave(), match.bob.Say(PacketOf(FinishGame, {1, 0, 0, 3}));
         },
         Kind::Decided,
         1,
         {},
         {3, 0}},
        {"the winner reports, and the loser leaves without a word",
         [&](Match& match) { match.ann.Say(annWins), match.bob.Leave(); },
         Kind::Decided,
         1,
         {false, true},
         {2, 1}},
        {"the loser never says a word",
         [&](Match& match) { match.ann.Say(annWins), match.Pass(155'000); },
         Kind::Decided,
         1,
         {},
         {2, 1}},
        {"one leaves in mid-battle",
         [&](Match& match) { match.ann.Leave(), match.Pass(100, {&match.bob}); },
         Kind::Decided,
         2,
         {true, false},
         {0, 1}},
        {"both agree on the winner, but not on the score",
         [&](Match& match) {
             match.ann.Say(annWins), match.bob.Say(PacketOf(FinishGame, {1, 0, 2, 1}));
         },
         Kind::Decided,
         1,
         {},
         {1, 1}},
        {"the loser has said so, and takes it back",
         [&](Match& match) {
             match.bob.Say(PacketOf(FinishGame, {1, 0, 0, 3})), match.bob.Say(bobWins), match.ann.Say(annWins);
         },
         Kind::Decided,
         1,
         {},
         {2, 0}},
        {"the two battles have come apart, and both go",
         [&](Match& match) {
             match.ann.Say(SyncCheck, {300, 1}), match.bob.Say(SyncCheck, {300, 2});
             match.ann.Leave(), match.bob.Leave();
         },
         Kind::Void,
         -1,
         {},
         {0, 0}},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.story);
        Match match;
        match.Start();
        match.Pass(15'000);
        one.happens(match);
        ASSERT_THAT(match.outcomes, SizeIs(1));
        EXPECT_EQ(match.outcomes[0].kind, one.kind);
        EXPECT_EQ(match.outcomes[0].winnerPeerId, one.winner);
        EXPECT_EQ(match.outcomes[0].leftEarly, one.leftEarly);
        EXPECT_EQ(match.outcomes[0].scores, one.scores);
        for (const auto* peer : {&match.ann, &match.bob}) {
            EXPECT_EQ(peer->Heard(FinishGame), peer->closed ? Rows() : Rows{{one.winner}});
        }
    }
}

TEST(RelayResult, WaitsForTheSecondReportAsLongAsABattleMayLast) {
    ScriptedMatch match("1", 0, 180 * 30);
    match.Start();
    match.ann.Say(FinishGame, {1});
    match.Pass(179'000);
    EXPECT_THAT(match.outcomes, IsEmpty());
    match.Pass(1000);
    EXPECT_THAT(match.outcomes, SizeIs(1));
}

TEST_F(RelayRoom, ALieInMidBattleWinsNothing) {
    Start();
    Pass(15'000);
    ann.Say(FinishGame, {1, 0, 9, 0});  // nobody scores nine
    ann.Say(FinishGame, {1, 0, 3, 0});
    Pass(60'000);
    ann.Leave();
    Pass(10'000, {&bob});
    EXPECT_THAT(outcomes, IsEmpty());
    bob.Say(FinishGame, {2, 0, 1, 0});
    ExpectOutcome(Kind::Void, -1);
}

TEST_F(RelayRoom, TellsWhoIsLeftAloneOnceHisIntroIsOver) {
    Start();
    Pass(2000);
    bob.Leave();
    Pass(6500, {&ann});
    EXPECT_THAT(outcomes, IsEmpty());
    Pass(500, {&ann});
    ExpectOutcome(Kind::Decided, 1, {false, true});
    const int end = ann.LastTick()[0];
    Pass(10'000, {});
    EXPECT_EQ(ann.LastTick()[0], end + 300) << "the battle goes on behind the results";
}

TEST_F(RelayRoom, LetsGoOfWhoWontComeBack) {
    Start();
    Pass(15'000);
    EXPECT_FALSE(relay.Abandon("match", "bob"));
    EXPECT_THAT(outcomes, IsEmpty()) << "who asked is told later";
    Pass(200, {&ann});
    EXPECT_TRUE(bob.closed);
    ExpectOutcome(Kind::Decided, 1, {false, true});
}

TEST_F(RelayRoom, ClosesForWhoWontCome) {
    ann.Enter("ann's token");
    Pass(6000, {});
    EXPECT_TRUE(relay.Abandon("match", "bob"));
    Pass(100, {});
    EXPECT_TRUE(ann.closed);
    EXPECT_EQ(outcomes.at(0).stayedAway, (std::array{false, true}));
}

TEST_F(RelayRoom, NobodyWinsWhenTheRelaysOwnLineBreaks) {
    Start();
    Pass(15'000);
    ann.Leave();
    bob.Leave();
    ExpectOutcome(Kind::Void, -1, {true, true});
}

TEST(RelayResult, IsNotTakenBeforeABattleCanBeOver) {
    for (const bool couldBeOver : {false, true}) {
        ScriptedMatch match("1", 600);
        match.Start();
        match.Pass(15'000);
        for (auto* peer : {&match.ann, &match.bob}) peer->Say(FinishGame, {1});
        EXPECT_THAT(match.outcomes, IsEmpty());
        if (couldBeOver) match.Pass(10'000);
        match.bob.Leave();
        match.Pass(10'000, {&match.ann});
        ASSERT_THAT(match.outcomes, SizeIs(1));
        EXPECT_EQ(match.outcomes[0].winnerPeerId, 1);
        EXPECT_EQ(match.outcomes[0].countsFor, (std::array{couldBeOver, true}))
            << "Bob has lost, and Ann gains nothing by who leaves too soon";
    }
}

TEST_F(RelayRoom, AfterwardsOnlyEmotesTravelForTwentySeconds) {
    Start();
    for (Peer* peer : {&ann, &bob}) peer->Say(FinishGame, {1});
    ann.SayText(Command, 4, "dc");
    ann.SayText(Command, 4, "em");
    ASSERT_THAT(bob.All(Command), SizeIs(1));
    EXPECT_EQ(bob.All(Command)[0].data.GetText(4), "em");
    Pass(19'900);
    EXPECT_FALSE(ann.closed);
    Pass(100);
    EXPECT_EQ(ann.Heard(PlayerKicked), Rows{{1}});
    EXPECT_EQ(bob.Heard(PlayerKicked), Rows{{2}});
    EXPECT_TRUE(ann.closed && bob.closed);
    ExpectOutcome(Kind::Decided, 1);
}

TEST_F(RelayRoom, IsVoidAfterTenMinutes) {
    Start();
    Pass(599'900);
    EXPECT_THAT(outcomes, IsEmpty());
    Pass(100);
    ExpectOutcome(Kind::Void, -1);
    EXPECT_EQ(relay.RoomCount(), 0u);
}

TEST_F(RelayRoom, RecordsTheMatch) {
    Start();
    Packet command{Command};
    command.data.SetInt(3, 200006);
    command.data.SetText(4, "dc");
    command.data.SetInt(7, -4);
    bob.Say(command);
    Pass(11'000);
    for (const int frame : {285, 300}) {
        for (Peer* peer : {&ann, &bob}) peer->Say(SyncCheck, {frame, -frame});
    }
    ann.Say(FinishGame, {2, 77, 1, 3, 320});
    bob.Say(FinishGame, {2, 77, 3, 1, 320});
    EXPECT_EQ(Json::Parse(outcomes.at(0).recording), Json::Parse(R"({
        "gameSettings": {"gameSpeedMultiplier": 1, "matchType": 1, "sessionId": "session"},
        "playerData": {"players": [{"peerId": 1, "score": 1}, {"peerId": 2, "score": 3}]},
        "commands": [{"xfr": 10, "ent": 200006, "act": "dc", "tx": -4}],
        "syncChecks": [{"f": 300, "h": {"1": -300, "2": -300}}],
        "unitDefsId": 77, "sessionId": "session", "timeStampStarted": 1234, "matchId": "match",
        "winnerPeerId": 2, "numSimulatedFrames": 320, "desynced": 0})")
                                                         .value())
        << outcomes[0].recording;
}

TEST_F(RelayRoom, LeversDelayPacketsAndLoseUnreliableOnes) {
    relay.LoseUnreliablePackets(true);
    relay.DelayPackets(300);
    Gather();
    Pass(200, {});
    EXPECT_THAT(ann.heard, IsEmpty());
    Pass(100, {});
    EXPECT_THAT(ann.All(AllPlayersConnected), SizeIs(1));
    EXPECT_THAT(ann.All(TestUdp), SizeIs(5)) << "of 15";
}

}  // namespace
}  // namespace server
