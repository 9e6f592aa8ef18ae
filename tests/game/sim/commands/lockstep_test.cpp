#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/canvas/text_label.h"
#include "engine/time/clock.h"
#include "game/core/data/json.h"
#include "game/core/messages/messaging.h"
#include "game/sim/commands/lockstep_sim_perf_counter.h"
#include "game/sim/commands/sim_messages.h"
#include "game/sim/replay/replay.h"
#include "game/sim/replay/replay_recorder.h"
#include "tests/game/sim/test_match.h"
#include "tests/game/sim/test_session.h"

using testing::ElementsAre;
using testing::HasSubstr;
using Code = LockstepNetMessageOpCodes;
using Mode = LockstepManager::Mode;

namespace {

class LockstepTest : public testing::Test {
protected:
    ~LockstepTest() override { engine::ResetProcess(); }

    void Queue(const char* action, std::int32_t entityId = 1, const char* argument = "") {
        match.Manager().CommandManager()->QueueCommand(entityId, action, "", argument, {});
    }

    TestMatch match;
};

// --- Time

TEST_F(LockstepTest, OfflineAHitchBeyondEightFramesIsDropped) {
    match.Start();
    engine::Loop::RunFrame(0.001);
    engine::Loop::RunFrame(0.5);
    EXPECT_EQ(match.Manager().CurrentFrame(), 8);
    EXPECT_EQ(match.local.LockstepState().m_stalls, 1);
    EXPECT_EQ(engine::Clock::TimeScale(), 0);
    engine::Loop::RunFrame(0.04);
    EXPECT_EQ(match.Manager().CurrentFrame(), 9);
    EXPECT_EQ(engine::Clock::TimeScale(), 1);
}

TEST_F(LockstepTest, OfflineTimeGoesOnThoughEachFrameIsTooLong) {
    match.Start();
    engine::Loop::RunFrame(0.001);
    const float before = engine::Clock::SinceStart();
    for (int frame = 0; frame < 10; ++frame) engine::Loop::RunFrame(0.3);
    EXPECT_GT(engine::Clock::SinceStart(), before + 2) << "or the intro would never end on a slow machine";
}

TEST_F(LockstepTest, TheServersSpeedChangesHowManyFramesRun) {
    struct Case {
        float multiplier;
        double seconds;
        int frames;
    };
    for (const Case& c :
         {Case{1, 0.1, 3}, Case{2, 0.1, 6}, Case{0, 0.1, 3}, Case{1e9f, 0.02, 6}, Case{1e-9f, 0.4, 1}}) {
        match.Start();
        match.Manager().SetServerGameSpeedMultiplier(c.multiplier);
        engine::Loop::RunFrame(0.001);
        engine::Loop::RunFrame(c.seconds);
        EXPECT_EQ(match.Manager().CurrentFrame(), c.frames) << "speed " << c.multiplier;
    }
}

TEST_F(LockstepTest, AFastForwardEndsWithItsMatch) {
    match.Start();
    match.RunFrames(1);
    match.Manager().SetFastForwardDuration(2);
    match.Manager().Shutdown();
    match.Start();
    engine::Loop::RunFrame(0.04);
    EXPECT_FALSE(match.Manager().IsFastForwarding());
    EXPECT_LE(match.Manager().CurrentFrame(), 1);
}

// --- Commands

TEST_F(LockstepTest, OfflineACommandRunsEightFramesAfterItsHandOver) {
    match.Start();
    match.Spawn(*match.idlerTemplate);
    int ranInFrame = 0;
    TestEntity::onCommand = [&](const NetMessageLockstepCommand&) { ranInFrame = match.Manager().CurrentFrame(); };
    Queue(NetMessageLockstepCommand::EmoteActionId);
    match.RunFrames(12);
    EXPECT_EQ(ranInFrame, 9);
}

TEST_F(LockstepTest, CommandsOfAFrameRunInTheServersOrder) {
    TestSession server;
    match.Start(Mode::Multiplayer);
    server.Receive(Code::LockstepAllPlayersReady, {});
    match.Spawn(*match.idlerTemplate);
    std::vector<int> order;
    TestEntity::onCommand = [&](const auto& command) { order.push_back(command.m_commandIdx); };
    for (const int index : {2, 3, 1}) {
        NetMessageLockstepCommand command;
        command.m_executionFrame = 5;
        command.m_commandIdx = index;
        command.m_entityId = 1;
        command.m_actionId = NetMessageLockstepCommand::EmoteActionId;
        NetData data;
        command.Pack(data);
        server.Receive(command.OpCode(), data);
        if (index == 3) server.Receive(command.OpCode(), data, 2);  // a peer is not the server
    }
    server.Receive(Code::LockstepServerTick, {{1, 6}, {2, 3}});
    match.RunFrames(6);
    EXPECT_THAT(order, ElementsAre(1, 2, 3));
}

TEST_F(LockstepTest, AfterTheEndOnlyEmotesAreTaken) {
    match.Start();
    match.Spawn(*match.idlerTemplate);
    int emotes = 0;
    TestEntity::onCommand = [&](const auto&) { ++emotes; };
    match.Manager().EndOfflineMatch();
    Queue("c0");
    Queue(NetMessageLockstepCommand::EmoteActionId);
    match.RunFrames(12);
    EXPECT_EQ(emotes, 1);
    match.Manager().KickLocalOfflinePlayer();
    Queue(NetMessageLockstepCommand::EmoteActionId);
    match.RunFrames(12);
    EXPECT_EQ(emotes, 1);
}

// --- Online pacing

TEST_F(LockstepTest, AClientCatchesUpWithTheServer) {
    struct Case {
        int tickFrame;
        double expectedFrames;  // of 100 that its own clock would bring
    };
    // How far behind the client is: the server's frame less 0.35 s, for its ticks and a connection that jitters.
    for (const Case& c : {Case{20, 115}, Case{11, 100}, Case{8, 99}}) {
        TestSession server;
        match.Start(Mode::Multiplayer);
        server.Receive(Code::LockstepAllPlayersReady, {});
        engine::Loop::RunFrame(0.001);
        server.Receive(Code::LockstepServerTick, {{1, c.tickFrame}});
        double simulated = 0;
        const auto before = match.Manager().CurrentFrame();
        for (int i = 0; i < 4; ++i) engine::Loop::RunFrame(LockstepManager::c_frameTime);
        simulated =
            match.Manager().CurrentFrame() - before + LockstepInterpolationManager::FrameFraction().FloatValue();
        EXPECT_NEAR(simulated, 4 * c.expectedFrames / 100, 0.05) << "server at frame " << c.tickFrame;
        match.Manager().Shutdown();
    }
}

TEST_F(LockstepTest, AfterABreakAClientStopsShortOfTheServerAtAnySpeed) {
    for (const int speed : {1, 2}) {
        TestSession server;
        match.Start(Mode::Multiplayer);
        match.Manager().SetServerGameSpeedMultiplier(static_cast<float>(speed));
        server.Receive(Code::LockstepAllPlayersReady, {});
        engine::Loop::RunFrame(0.001);
        const int secondsOfFrames = 30 * speed;
        server.Receive(Code::LockstepServerTick, {{1, 5 * secondsOfFrames}});
        do engine::Loop::RunFrame(0.001);
        while (match.Manager().IsFastForwarding());
        const int framesBehind = match.Manager().StopFrame() - match.Manager().CurrentFrame();
        EXPECT_NEAR(static_cast<double>(framesBehind) / secondsOfFrames, 0.6, 0.05) << "speed " << speed;
        match.Manager().Shutdown();
    }
}

TEST_F(LockstepTest, ATickWaitsForTheCommandsThatItCovers) {
    TestSession server;
    match.Start(Mode::Multiplayer);
    server.Receive(Code::LockstepServerTick, {{1, 50}});
    EXPECT_EQ(match.Manager().StopFrame(), 0) << "before the start";
    server.Receive(Code::LockstepAllPlayersReady, {});
    server.Receive(Code::LockstepServerTick, {{1, 10}, {2, 1}});
    EXPECT_EQ(match.Manager().StopFrame(), 0);
    match.Manager().UpdateLastCommandIndex(1);
    EXPECT_EQ(match.Manager().StopFrame(), 10);
}

TEST_F(LockstepTest, AStrayTickDoesNotHurryAnOfflineMatch) {
    TestSession server;
    match.Start();
    match.RunFrames(1);
    server.Receive(Code::LockstepServerTick, {{1, 2'000'000'000}});
    match.RunFrames(1);
    EXPECT_EQ(match.Manager().CurrentFrame(), 2);
    EXPECT_FALSE(match.Manager().IsFastForwarding());
}

TEST_F(LockstepTest, OnlyTheServerEndsAMatchOrRemovesAPlayer) {
    TestSession server;
    match.Start(Mode::Multiplayer);
    server.Receive(Code::LockstepAllPlayersReady, {});
    server.Receive(Code::LockstepPlayerKicked, {{1, match.local.PeerId()}}, 2);
    EXPECT_FALSE(match.Manager().PlayerKickedOut());
    server.Receive(Code::LockstepPlayerKicked, {{1, match.local.PeerId()}});
    EXPECT_TRUE(match.Manager().PlayerKickedOut());
    EXPECT_EQ(server.disconnectReason, "ServerKickedPlayer");
}

TEST_F(LockstepTest, TheServerNamesTheWinnerAndAPeerCannot) {
    struct Listener : engine::Component {
        static void Describe(engine::TypeBuilder<Listener>& type) { type.Class<engine::Component>("Listener"); }
        void Note(int winner) { winners.push_back(winner); }
        std::vector<int> winners;
    };
    Listener& listener = engine::SceneObject::New().AddComponent<Listener>();
    QM::Messaging::AddListener(Messages::OnServerConfirmedWinner, &listener, &Listener::Note);
    TestSession server;
    match.Start(Mode::Multiplayer);
    server.Receive(Code::LockstepFinishGame, {{1, 2}}, TestSession::c_otherPeer);
    server.Receive(Code::LockstepFinishGame, {{1, 1}});
    EXPECT_THAT(listener.winners, ElementsAre(1));
}

TEST_F(LockstepTest, AHandlerEndsWithItsManager) {
    TestSession server;
    match.Start(Mode::Multiplayer);
    match.Manager().Shutdown();
    server.Receive(Code::LockstepCommand, {{1, 5}});
    server.Receive(Code::LockstepDesync, {{1, 15}});
    server.Receive(Code::LockstepServerTick, {{1, 50}});
    server.ReceiveBinary(Code::LockstepDesyncInfo, {});
}

TEST_F(LockstepTest, ASecondInitKeepsItsHandlers) {
    TestSession server;
    match.Start(Mode::Multiplayer);
    match.Manager().Init(Mode::Multiplayer, 1);
    match.Manager().ReadyToStart();
    server.Receive(Code::LockstepAllPlayersReady, {});
    server.Receive(Code::LockstepServerTick, {{1, 40}});
    match.RunFrames(15);
    server.Receive(Code::LockstepDesync, {{1, 15}});
    EXPECT_EQ(server.sentBinary.size(), 1u) << "its hashes go to the other player";
}

TEST_F(LockstepTest, EachMessageGoesToWhomItConcernsWithItsKeys) {
    TestSession server;
    match.Start(Mode::Multiplayer);
    match.Manager().SendLoadingProgressUpdate(4);
    server.Receive(Code::LockstepAllPlayersReady, {});
    server.Receive(Code::LockstepServerTick, {{1, 40}});
    match.Manager().CommandManager()->QueueCommand(7, "s1", "uArcher", "more", {Fixed::One, -Fixed::Half});
    match.RunFrames(20);
    const int finishFrame = match.Manager().CurrentFrame();
    match.Manager().EndOnlineMatch(1);
    server.Receive(Code::LockstepDesync, {{1, 15}});

    const auto sent = [&](int code) {
        const auto found = std::ranges::find(server.sent, code, &TestSession::Sent::opcode);
        return found == server.sent.end() ? throw engine::Error(std::to_string(code) + " wasn't sent") : *found;
    };
    constexpr int c_relay = RealTimeSession::c_serverPeer, c_other = TestSession::c_otherPeer;
    const struct {
        int code, addressee;
        bool reliable;
        std::map<int, int> numbers;
        std::map<int, std::string> texts = {};
    } messages[] = {
        {1000, c_relay, true, {}, {{1, ClientIdentity::Get().MatchmakingVersion(true)}}},
        {1001, c_relay, true, {{3, 7}, {7, 4096}, {8, -2048}}, {{4, "s1"}, {5, "uArcher"}, {6, "more"}}},
        {1002, c_relay, true, {{2, 40}}},
        {1003, c_other, false, {{1, 15}}},
        {1004, c_other, true, {}},
        {1005, c_relay, true, {{1, 1}, {5, finishFrame}}},
        {1006, c_other, true, {{1, 4}}},
    };
    for (const auto& expected : messages) {
        SCOPED_TRACE(expected.code);
        const TestSession::Sent message = sent(expected.code);
        EXPECT_THAT(message.peers, ElementsAre(expected.addressee));
        EXPECT_EQ(message.reliable, expected.reliable);
        for (const auto& [key, number] : expected.numbers) EXPECT_EQ(message.data.GetInt(key), number) << key;
        for (const auto& [key, text] : expected.texts) EXPECT_EQ(message.data.GetText(key), text) << key;
    }
}

// --- Finding out who diverged

TEST_F(LockstepTest, TheEntityThatDivergedIsNamed) {
    TestSession server;
    std::vector<std::string> reports;
    LockstepSyncCheckManager::SetDesyncReport([&](const std::string& report) { reports.push_back(report); });
    match.Start(Mode::Multiplayer);
    server.Receive(Code::LockstepAllPlayersReady, {});
    match.SpawnWanderers(3);
    server.Receive(Code::LockstepServerTick, {{1, 40}});
    match.RunFrames(15);

    server.Receive(Code::LockstepDesync, {{1, 15}, {2, 0}});
    ASSERT_EQ(server.sentBinary.size(), 1u);
    std::vector<std::uint8_t> theirs = server.sentBinary[0];
    theirs[12 + 8 + 4] ^= 1;  // the second entity's hash
    server.ReceiveBinary(Code::LockstepDesyncInfo, theirs);

    EXPECT_TRUE(match.Manager().HasDesyncOccurred());
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_THAT(reports[0], HasSubstr("Entity Desync! (between sim frames 0 and 15)\n2 ('wanderer"));

    server.Receive(Code::LockstepSyncCheck, {{1, 30}, {2, 7}});
    EXPECT_THAT(reports.back(), HasSubstr("something's gone wrong on the server"));
    match.Manager().DisplayAndLogDesync("by hand");
    EXPECT_EQ(reports.back(), "by hand");
}

TEST_F(LockstepTest, ADetailedListHasTheSameHashAndLength) {
    match.Start();
    match.SpawnWanderers(3);
    match.RunFrames(2);
    LockStepEntityHashBufferFast fast;
    LockStepEntityHashBufferDetailed detailed, received, none;
    fast.Capture(match.Entities(), 2);
    detailed.Capture(match.Entities(), 2);
    EXPECT_EQ(detailed.FrameHash(), fast.FrameHash());
    EXPECT_EQ(detailed.GetHashes().size(), 3u);

    const std::vector<std::uint8_t> sent = detailed.Serialise();
    ASSERT_TRUE(received.Deserialise(sent));
    EXPECT_EQ(received.Serialise(), sent);
    EXPECT_EQ(received.NumEntities(), 3);
    EXPECT_THAT(detailed.ProcessDesyncedBuffers(received, match.Entities(), 0), HasSubstr("frames appear in sync?!"));
    EXPECT_EQ(none.ProcessMismatchingEntitiesCount(detailed, match.Entities(), 0), "Check other device");
    EXPECT_EQ(fast.ProcessMismatchingEntitiesCount(detailed, match.Entities(), 0), "unimplemented");

    std::vector<std::uint8_t> negative = sent;
    negative[11] = 0xff;
    EXPECT_FALSE(received.Deserialise(negative));
    EXPECT_FALSE(received.Deserialise(std::span(sent).first(8)));
    EXPECT_EQ(received.AfterSimulationFrame(), -1);
}

TEST_F(LockstepTest, TheCounterTellsHowManyFramesRun) {
    engine::SceneObject& object = engine::SceneObject::New();
    auto& counter = object.AddComponent<LockstepSimPerfCounter>();
    const auto addLabel = [&](const char* field) -> const engine::TextLabel& {
        auto& label = engine::SceneObject::New(field, &object).AddComponent<engine::TextLabel>();
        EXPECT_TRUE(counter.Type().FindMember(field)->write(counter, engine::Ref<engine::Object>(label)));
        return label;
    };
    const engine::TextLabel& time = addLabel("m_timeField");
    const engine::TextLabel& steps = addLabel("m_stepsPerFrameField");
    engine::Loop::RunFrame(0.01);
    EXPECT_EQ(time.Text() + steps.Text(), "Idle0 SPF");
    match.Start();
    match.RunFrames(40);
    EXPECT_EQ(steps.Text(), "1.0 SPF");
    EXPECT_THAT(time.Text(), testing::MatchesRegex("[0-9.]+ms"));
}

TEST(HashBufferTest, RefusesWhatIsNoHashList) {
    const auto bytes = [](std::vector<std::int32_t> numbers) {
        std::vector<std::uint8_t> result;
        for (const std::int32_t number : numbers) {
            for (int shift = 0; shift < 32; shift += 8) result.push_back(static_cast<std::uint8_t>(number >> shift));
        }
        return result;
    };
    LockStepEntityHashBufferFast buffer;
    EXPECT_TRUE(buffer.Deserialise(bytes({30, 5, 1, 100001, 77})));
    EXPECT_EQ(buffer.Serialise(), bytes({30, 5, 1, 100001, 77}));
    const std::vector<std::vector<std::int32_t>> broken = {
        {}, {30, 5}, {30, 5, -1}, {30, 5, 2, 100001, 77}, {30, 5, 0x7fffffff}, {30, 5, 0, 1}};
    for (const auto& numbers : broken) {
        EXPECT_FALSE(buffer.Deserialise(bytes(numbers))) << numbers.size() << " numbers";
        EXPECT_EQ(buffer.AfterSimulationFrame(), -1) << "nothing must be compared with it later";
    }
}

// --- The same commands give the same match

struct MatchRun {
    std::vector<std::int32_t> hashes;
    QM::QMDataObjectPtr replay;
};

DeckData TestDeck() {
    QM::QMDataObject deck(R"({"general": {"unitId": "general"}, "units": [{"unitId": "footman", "unitLevel": 3}]})");
    DeckData data;
    data.OnDeckUpdateReceived(deck);
    return data;
}

MatchRun PlayMatch(int frames, GameReplay* replay = nullptr, int disturbAtFrame = -1) {
    MatchRun run;
    {
        TestMatch match;
        match.replay = replay;
        match.Start(replay ? Mode::Replay : Mode::Singleplayer);
        const DeckData deck = TestDeck();
        GameReplayRecorder recorder({}, {{&match.local, &deck}, {&match.remote, &deck}});
        if (!replay) match.recorder = &recorder;
        match.SpawnWanderers(50);
        // An emote turns an entity about: the simplest command that changes the state.
        TestEntity::onCommand = [&](const NetMessageLockstepCommand& command) {
            LockstepEntity* entity = match.Entities().GetEntityById(command.m_entityId);
            entity->Orientation.SetCurrent(Fixed::Zero);
        };
        for (int frame = 0; frame < frames; frame += 15) {
            if (!replay && frame % 150 == 0) {
                match.Manager().CommandManager()->QueueCommand(1 + frame / 150 % 50, "em", "", "", {});
            }
            if (disturbAtFrame >= 0 && frame == disturbAtFrame) {
                LockstepEntity* entity = match.Entities().GetEntityById(7);
                entity->Position.SetCurrent(entity->Position.Current() + FixedVec3::CreateRaw(1, 0, 0));
            }
            match.RunFrames(15);
            run.hashes.push_back(match.Manager().SyncCheckManager()->LastCapture().FrameHash());
        }
        if (replay) {
            EXPECT_EQ(match.Manager().HasDesyncOccurred(), disturbAtFrame >= 0);
        }
        recorder.Finalise(1);
        run.replay = recorder.Document();
        match.Manager().Shutdown();
    }
    engine::ResetProcess();
    return run;
}

TEST(DeterminismTest, AReplayedMatchRunsAsItDid) {
    const MatchRun first = PlayMatch(10000);
    const MatchRun second = PlayMatch(10000);
    ASSERT_EQ(first.hashes.size(), second.hashes.size());
    EXPECT_EQ(first.hashes, second.hashes);
    // Every build and machine must compute this very number. It changes only with the rules of the simulation.
    EXPECT_EQ(first.hashes.back(), -14619);

    const auto stored = std::make_shared<QM::QMDataObject>(QM::Json::Serialize(*first.replay));
    GameReplay replay(stored);
    ASSERT_TRUE(replay.IsValid());
    PlayMatch(10000, &replay);
    EXPECT_FALSE(replay.HasFrameHash(9900)) << "every recorded hash was confirmed";

    replay.PrepareForPlayback();
    PlayMatch(1500, &replay, 600);
}

TEST(ReplayTest, IsValidOnlyWhenAllOfItCanBeRead) {
    const char* players = R"({"players": [
        {"peerId": 2, "deck": {"general": {"unitId": "g"}, "units": []}},
        {"peerId": 1, "deck": {"general": {"unitId": "g"}, "units": []}}]})";
    const auto document = [](std::string playerData, std::string commands) {
        return std::make_shared<QM::QMDataObject>(R"({"gameSettings": {}, "syncChecks": [], "playerData": )" +
                                                  playerData + R"(, "commands": )" + commands + "}");
    };
    const GameReplay whole(document(players, R"([{"xfr": 9, "ent": 1, "act": "c0"}])"));
    ASSERT_TRUE(whole.IsValid());
    EXPECT_EQ(whole.GetPlayer(0).PeerId(), 1) << "in the order of their peer ids";

    const std::pair<std::string, std::string> broken[] = {
        {players, "5"},
        {players, R"([{"xfr": 9, "act": 5}])"},
        {players, R"([{"xfr": 99999999999}])"},
        {R"({"players": [{"peerId": 1}, {"peerId": 2}]})", "[]"},
        {R"({"players": []})", "[]"},
    };
    for (const auto& [playerData, commands] : broken) {
        EXPECT_FALSE(GameReplay(document(playerData, commands)).IsValid()) << playerData << commands;
    }
    EXPECT_FALSE(GameReplay(nullptr).IsValid());

    std::string endless = "[{}";
    for (int i = 0; i < 2000; ++i) endless += ", {}";
    EXPECT_FALSE(GameReplay(document(players, endless + "]")).IsValid()) << "no match has so many commands";
}

}  // namespace
