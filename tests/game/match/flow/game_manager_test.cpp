/*
 * Drives whole matches through GameManager, from idle through preparation, loading and play to the
 * results and back to the front end, and checks the states, the winner and the quit reason that
 * listeners hear. The MatchTest fixture starts matches and steps frames, while small test doubles
 * register themselves as the current backend, dialogs, quests or view. Offline tests end a battle
 * by letting a player fall; online tests hand in the relay's messages themselves and must keep to
 * the order that the states expect. Further tests cover server settings, the questions that other
 * code asks the manager, and MatchConfiguration on its own.
 */
#include "game/match/flow/game_manager.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/error.h"
#include "engine/objects/object_life.h"
#include "game/core/services/tutorial_progress.h"
#include "game/match/arena/arena.h"
#include "game/match/arena/arena_entity_selector.h"
#include "game/match/flow/game_init_messages.h"
#include "game/match/flow/match_result.h"
#include "game/online/requests/request_tracker.h"
#include "game/sim/sync/lockstep_messages.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/general_unit.h"
#include "server/host/own_server.h"
#include "server/levers.h"
#include "services/backend/backend_client.h"
#include "tests/game/match/small_match.h"
#include "tests/game/sim/test_session.h"

using testing::ElementsAre;
using testing::IsEmpty;
using State = GameManager::State;
using QuitType = GameManager::QuitType;
using MatchType = MatchConfiguration::MatchType;
using Mode = LockstepManager::Mode;

namespace {

// The account in the hands of the test.
class TestBackend : public MatchBackend {
public:
    // Registered for as long as the object lives, as TestDialogs is too. A local variable at the
    // top of a test is enough, and leaving the scope removes it even when an assertion returns
    // early.
    TestBackend() { MatchBackend::Set(this); }
    ~TestBackend() override { MatchBackend::Set(nullptr); }
    std::optional<AchievementSettings> Achievements() const override { return AchievementSettings{0, 80}; }
    void LogDisconnect(const std::string& reason) override { disconnects.push_back(reason); }

    std::vector<std::string> disconnects;
};

// The name by which both the server's levers and GSRequestTracker know the report of a finished
// bot match.
constexpr const char* c_endBotMatch = "Matchmaking_EndBotMatch";

// The server is installed before the client initialises. Tests call this before they start a
// match, so that the levers are set by the time the report goes out.
server::Levers& ConnectToOwnServer() {
    server::OwnServer& own = server::OwnServer::Install(server::HostSettings::ForTests());
    services::BackendClient::Current().Initialise();
    return own.GetServer().TestLevers();
}

class TestRelay : public TestSession {
public:
    bool IsConnected() const override { return !disconnected; }
    // The flag marks this device: peer 5 is the local player and peer 3 the opponent. The local
    // one stands second, so its player index is 1 in online matches.
    std::vector<Participant> Participants() const override { return {{3, false}, {5, true}}; }
    // Comes back in the analytics id as "MP-m1".
    std::string MatchId() const override { return "m1"; }
};

// Shows nothing. It notes what would have been shown and keeps the callback, so that a test
// decides when, and how often, the dialog is answered.
class TestDialogs : public MatchDialogs {
public:
    TestDialogs() { MatchDialogs::Set(this); }
    ~TestDialogs() override { MatchDialogs::Set(nullptr); }
    void EnqueueGeneralDialog(const std::string&, const std::string&, const std::string& body, const std::string&,
                              Answered answered) override {
        // A general dialog is noted by its body and any other by its name, so expectations on this
        // list can hold both kinds of text.
        shown.push_back(body);
        pending = std::move(answered);
    }
    void Enqueue(const std::string& name, Answered answered) override {
        shown.push_back(name);
        pending = std::move(answered);
    }

    std::vector<std::string> shown;
    // Empty until the first dialog, which is what tests wait for. It holds the latest callback
    // only and isn't cleared by calling it.
    Answered pending;
};

class MatchTest : public testing::Test, public SmallMatch {
protected:
    // Collects the quit type told for each match, in order. Tests that loop over cases clear it
    // themselves, since the fixture lives through the whole loop.
    QuitMatches left;
};

}  // namespace

TEST_F(MatchTest, RunsFromIdleToResultsAndBackAgainAndAgain) {
    // Both rounds use the same manager, so a player, an arena or a result left over from the first
    // would show in the second.
    for (int match = 0; match < 2; ++match) {
        StartAndReach(State::Gameplay);
        EXPECT_EQ(Match().GetPlayers().size(), 2u);
        EXPECT_EQ(Match().GetArenaEnvironmentId(), "meadow");
        // Player 1 is the opponent offline, so its fall is a win for the local player; letting
        // player 0 fall is a loss.
        PlayerAt(1).hasFallen = true;
        RunUntil([] { return Match().GetState() == State::Finishing; });
        EXPECT_EQ(Match().WinnerPeerId(), Match().GetLocalPlayer()->PeerId());
        EXPECT_EQ(Match().MatchResults()->MatchOutcome(), MatchResult::Outcome::Win);
        RunUntil([] { return Match().GetState() == State::Results; });
        EXPECT_EQ(Match().GetState(), State::Results);
        RunToFrontEnd();
        EXPECT_TRUE(Match().IsInIdleState());
        EXPECT_EQ(Match().GetArena(), nullptr);
        EXPECT_THAT(Match().GetPlayers(), IsEmpty());
    }
    EXPECT_THAT(left.heard, ElementsAre(QuitType::Won, QuitType::Won));
}

TEST_F(MatchTest, AResultIsANameOrAWholeNumber) {
    const auto outcomeOf = [](const std::string& result) {
        QM::QMDataObject answer(std::string_view(R"({"result": ")" + result + R"("})"));
        return MatchResult(answer).MatchOutcome();
    };
    EXPECT_EQ(outcomeOf("Tie"), MatchResult::Outcome::Tie);
    EXPECT_EQ(outcomeOf("1"), MatchResult::Outcome::Win);
    // The whole text has to match: trailing characters, a number that stands for no outcome and a
    // name in the wrong case all throw instead of falling back to some result.
    for (const char* wrong : {"1x", "1 ", "3", "", "win"}) EXPECT_THROW(outcomeOf(wrong), engine::Error) << wrong;
}

TEST_F(MatchTest, EveryWayOutLeavesOnce) {
    TestRelay relay;
    // One way to end a running match, and the single reason that listeners must hear for it.
    struct Way {
        const char* name;
        MatchType type;
        std::function<void()> leave;
        QuitType told;
    };
    // The absence of 30.5 s is just over the limit: ABotMatchCatchesUpAfterThirtySeconds shows
    // that 30 s in a ranked match is still made up for.
    const Way ways[] = {
        {"quit", MatchType::Unranked, [] { Match().QuitGame(); }, QuitType::Quit},
        {"desync", MatchType::Unranked, [&] { relay.Receive(LockstepNetMessageOpCodes::LockstepDesync, {}); },
         QuitType::Desynced},
        {"30.5 s away", MatchType::Ranked,
         [] { QM::Messaging::Dispatch(Messages::OnApplicationFocusChangedWithTime, true, 30.5f); },
         QuitType::Disconnected},
        {"lost", MatchType::Unranked, [] { PlayerAt(0).hasFallen = true; }, QuitType::Lost},
        {"session ended", MatchType::Unranked,
         [&] {
             // Gives the reason first and then moves the application on directly, without waiting
             // for the manager to do so.
             Match().ExitGame(QuitType::SessionKilled);
             application->UpdateState(GameStates::ExitingGame);
         },
         QuitType::SessionKilled},
    };
    for (const Way& way : ways) {
        SCOPED_TRACE(way.name);
        left.heard.clear();
        // Has to be set before the start, since the match is prepared from this configuration.
        config.m_type = way.type;
        StartAndReach(State::Gameplay);
        RunFrame();
        way.leave();
        // Lets the first reason take hold. The further QuitGame must neither be heard as a second
        // one nor replace it: after a defeat the list stays at Lost and doesn't become Lost, Quit.
        RunFrame();
        Match().QuitGame();  // impatient
        RunToFrontEnd();
        EXPECT_THAT(left.heard, ElementsAre(way.told));
        EXPECT_TRUE(Match().IsInIdleState());
    }
}

TEST_F(MatchTest, WhoQuitsWhileItLoadsSeesNoBattle) {
    // Keeps only whether quests are being tracked, which is enough to see that leaving during
    // loading also stops what loading has started.
    class Quests : public BattleQuests {
    public:
        Quests() { BattleQuests::Set(this); }
        ~Quests() override { BattleQuests::Set(nullptr); }
        void StartRunning(Player&, Player&) override { running = true; }
        void StopRunning(bool) override { running = false; }
        bool IsRunning() const override { return running; }
        bool running = false;
    } quests;
    // Without this the quests wouldn't be started, and the check at the end that they have stopped
    // would prove nothing.
    config.m_trackDailyQuests = true;
    StartAndReach(State::LoadGame);
    EXPECT_TRUE(quests.running);
    Match().QuitGame();
    bool battle = false;
    RunUntil([&] {
        // Remembers a battle seen in any step on the way out; a single look at the end would miss
        // one that began and was left again.
        battle = battle || Match().IsInGame();
        return application->CurrentState() == GameStates::FrontEnd;
    });
    EXPECT_FALSE(battle);
    EXPECT_FALSE(quests.running);
    EXPECT_THAT(left.heard, ElementsAre(QuitType::Quit));
}

TEST_F(MatchTest, ABotMatchCatchesUpAfterThirtySeconds) {
    config.m_type = MatchType::Ranked;
    StartAndReach(State::Gameplay);
    const int before = LockstepManager::Instance()->CurrentFrame();
    QM::Messaging::Dispatch(Messages::OnApplicationFocusChangedWithTime, true, 30.0f);
    for (int i = 0; i < 80; ++i) RunFrame();
    // At 30 simulated frames a second, 30 s make 900. They have to fit into 80 rendered frames, so
    // the simulation must run more than 11 of its frames in each on average.
    EXPECT_GE(LockstepManager::Instance()->CurrentFrame() - before, 900);
    EXPECT_TRUE(Match().IsInGameplayState());
}

TEST_F(MatchTest, AFailedPreparationLeavesNothingForTheNextMatch) {
    TestDialogs dialogs;
    QM::QMDataObject settings(R"({"riftdoorUnits": {"units": [{"unitId": "footman", "level": 1}]}})");
    Match().ApplyGameSettingsFromServer(settings, false);
    // The switch is static and outlives this match, so it must be set back below, for the second
    // start here as well as for later tests.
    SmallUnitLoader::s_playable = false;
    Start();
    RunFrame();
    EXPECT_EQ(application->CurrentState(), GameStates::FrontEnd);
    EXPECT_THAT(dialogs.shown, ElementsAre("STR_DIALOG_DISCONNECTED_BODY"));
    EXPECT_TRUE(Match().IsInIdleState());
    // The card was accepted before the preparation failed; it must be dropped with the failed
    // match and not be handed to the next one.
    EXPECT_THAT(Match().RiftdoorBonusCards(), IsEmpty());

    SmallUnitLoader::s_playable = true;
    StartAndReach(State::Gameplay);
    EXPECT_EQ(Match().GetPlayers().size(), 2u);
}

TEST_F(MatchTest, AnEventsDeckAndTowersAreForItsOwnMatchesOnly) {
    QM::QMDataObject event(R"({"deckOverride": {"general": {"unitId": "general"}}, "structureLevelOverride": 7})");
    // The settings come before PrepareGame and must survive it, but not the way back to the front
    // end.
    Match().ApplyGameSettingsFromServer(event, false);
    Match().PrepareGame(Mode::Singleplayer, config);
    application->StartMatch();
    RunUntil([] { return Match().IsInGameplayState(); });
    EXPECT_TRUE(Match().OverrideDeck());
    EXPECT_EQ(Match().OverrideStructureLevel(), 7);
    Match().QuitGame();
    RunToFrontEnd();
    EXPECT_FALSE(Match().OverrideDeck()) << "a lesson is told no settings that would replace it";
    // -1 means that no level is overridden.
    EXPECT_EQ(Match().OverrideStructureLevel(), -1);
}

// --- Against a computer opponent, the backend judges the result

TEST_F(MatchTest, TheBackendConfirmsOrRejectsTheEndOfARankedBotMatch) {
    server::Levers& levers = ConnectToOwnServer();
    // Answers are handed out in the order in which they are queued: the first match is rejected,
    // the second confirmed.
    levers.AnswerNextWith(c_endBotMatch, R"({"scriptData": {"success": false}})");
    levers.AnswerNextWith(c_endBotMatch, R"({"scriptData": {"success": true}})");
    TestDialogs dialogs;
    config.m_type = MatchType::Ranked;

    StartAndReach(State::Gameplay);
    PlayerAt(1).hasFallen = true;
    // The simulation is over here, but the manager stays in Gameplay until the backend has judged
    // the result. The next line depends on looking before that answer arrives.
    RunUntil([] { return LockstepManager::MatchHasEnded(); });
    EXPECT_TRUE(Match().IsInGameplayState());
    RunUntil([] { return !Match().IsInGameplayState(); });
    EXPECT_EQ(Match().GetState(), State::Invalidated);
    // Answers the dialog that the rejection has opened; only then is the match run out to the
    // front end.
    dialogs.pending("");
    RunToFrontEnd();

    StartAndReach(State::Gameplay);
    PlayerAt(1).hasFallen = true;
    RunUntil([] { return !Match().IsInGameplayState(); });
    EXPECT_EQ(Match().GetState(), State::Finishing);
    RunToFrontEnd();
    // The rejected match is told as Quit although the opponent had fallen, so a win that the
    // backend refuses never reaches listeners as Won.
    EXPECT_THAT(left.heard, ElementsAre(QuitType::Quit, QuitType::Won));
}

TEST_F(MatchTest, AResultThatTheServerCantWriteIsReportedAgain) {
    server::Levers& levers = ConnectToOwnServer();
    // The first report fails and the second is confirmed. In between, the match must wait in
    // Gameplay for the player's answer to the dialog.
    levers.FailNext(c_endBotMatch, "SERVER_ERROR");
    levers.AnswerNextWith(c_endBotMatch, R"({"scriptData": {"success": true}})");
    TestDialogs dialogs;
    config.m_type = MatchType::Ranked;
    StartAndReach(State::Gameplay);
    PlayerAt(1).hasFallen = true;
    RunUntil([&] { return static_cast<bool>(dialogs.pending); });
    EXPECT_THAT(dialogs.shown, ElementsAre("SimpleDialog_ResultNotSaved"));
    EXPECT_TRUE(Match().IsInGameplayState());
    // This button sends the report again, which then uses up the queued success.
    dialogs.pending("button0");
    RunUntil([] { return !Match().IsInGameplayState(); });
    EXPECT_EQ(Match().GetState(), State::Finishing);
}

TEST_F(MatchTest, ALateAnswerDoesNotEndTheNextMatch) {
    // The report gets no answer, so its request stays open until it times out. By then the first
    // match has been left and the second is running.
    ConnectToOwnServer().LoseNextAnswer(c_endBotMatch);
    config.m_type = MatchType::Ranked;
    StartAndReach(State::Gameplay);
    PlayerAt(1).hasFallen = true;
    RunUntil([] { return LockstepManager::MatchHasEnded(); });
    Match().ExitGame(QuitType::Quit);
    RunToFrontEnd();
    StartAndReach(State::Gameplay);
    const auto timeouts = [] { return GSRequestTracker::GetRequestTrackingData(c_endBotMatch).TimeoutCount; };
    // If the timeout had already come, the wait below would show nothing about the second match,
    // so the test stops here in that case.
    ASSERT_EQ(timeouts(), 0);
    RunUntil([&] { return timeouts() == 1; });
    EXPECT_TRUE(Match().IsInGameplayState());
}

TEST_F(MatchTest, ADialogAnsweredAfterTheDisconnectionIsOverChangesNothing) {
    TestRelay relay;
    TestDialogs dialogs;
    StartAndReach(State::Gameplay);
    RunFrame();
    relay.Receive(LockstepNetMessageOpCodes::LockstepDesync, {});
    RunUntil([&] { return static_cast<bool>(dialogs.pending); });
    EXPECT_THAT(dialogs.shown, ElementsAre("SimpleDialog_Desynced"));
    // A copy, so that the same callback can be called twice whatever happens to pending. The first
    // answer leaves the match; the second comes when the front end is already showing and must not
    // move the application again.
    const auto answer = dialogs.pending;
    answer("");
    EXPECT_EQ(application->CurrentState(), GameStates::ExitingGame);
    RunToFrontEnd();
    answer("");
    EXPECT_EQ(application->CurrentState(), GameStates::FrontEnd);
}

// --- Settings

TEST_F(MatchTest, GameSettingsAreClampedAndIncompleteCardsSkipped) {
    struct Case {
        const char* json;
        int tier;
        const char* environmentOverride;
        std::size_t cards;
    };
    // A missing tier and 0 both give 1, and 99 is cut to 2, the highest. -1 passes unclamped, as
    // it says that no tier's arena is to be used. Of the three cards, one has level 0 and one
    // lacks its unit, which leaves one.
    const Case cases[] = {
        {"{}", 1, "", 0},
        {R"({"matchTier": 0})", 1, "", 0},
        {R"({"matchTier": 99})", 2, "", 0},
        {R"({"matchTier": -1})", -1, "", 0},
        {R"({"arenaEnvOverride": "festival"})", 1, "festival", 0},
        {R"({"arenaEnvOverride": "nowhere"})", 1, "", 0},
        {R"({"riftdoorUnits": {"units": [{"unitId": "a", "level": 0}, {"level": 3}, {"unitId": "b", "level": 2}]}})", 1,
         "", 1},
    };
    for (const Case& c : cases) {
        QM::QMDataObject settings(c.json);
        // All cases go to the same manager, so each call must replace what the one before has set:
        // the "festival" of one row must be gone in the next.
        Match().ApplyGameSettingsFromServer(settings, false);
        EXPECT_EQ(Match().MatchTier(), c.tier) << c.json;
        EXPECT_EQ(Match().ArenaEnvironmentOverrideId(), c.environmentOverride) << c.json;
        EXPECT_EQ(Match().RiftdoorBonusCards().size(), c.cards) << c.json;
    }
}

// --- Online

TEST_F(MatchTest, TheServerSaysWhoPlaysAndHow) {
    struct Case {
        const char* name;
        const char* players;
        const char* settings;
        State expected;
        // Matters only for rows that get as far as loading; the others end before an arena is
        // chosen.
        const char* environment = "";
    };
    // Loading begins only with exactly the two peers that the relay knows, 3 and 5. Too few, too
    // many, a stranger or text that can't be parsed ends the match.
    const Case cases[] = {
        {"two players", R"({"players": [{"peerId": 3, "displayName": "Ada"}, {"peerId": 5}]})", R"({"matchTier": 2})",
         State::LoadGame, "harbour"},
        {"an event where the tiers' arenas are missing",
         R"({"players": [{"peerId": 3, "displayName": "Ada"}, {"peerId": 5}]})",
         R"({"matchTier": -1, "arenaEnvOverride": "festival"})", State::LoadGame, "festival"},
        {"one player", R"({"players": [{"peerId": 3}]})", "{}", State::Idle},
        {"three players", R"({"players": [{"peerId": 3}, {"peerId": 5}, {"peerId": 6}]})", "{}", State::Idle},
        {"a stranger", R"({"players": [{"peerId": 3}, {"peerId": 6}]})", "{}", State::Idle},
        {"broken players", R"({"players": [{"peerId": )", "{}", State::Idle},
        {"broken settings", R"({"players": [{"peerId": 3}, {"peerId": 5}]})", R"({"matchTier)", State::Idle},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        // Relay and dialogs are new for each row, so their lists begin empty and a disconnection
        // in one row can't carry over to the next.
        TestRelay relay;
        TestDialogs dialogs;
        left.heard.clear();
        Start(Mode::Multiplayer);
        // The device speaks first. The match then stays in PrepareGame, however many frames pass
        // in this test, until 2100 arrives with the settings in field 1 and the players in field
        // 2.
        EXPECT_EQ(relay.sent.back().opcode, 2000);
        EXPECT_EQ(Match().GetLocalPlayer()->PlayerIdx(), 1);
        RunFrame();
        EXPECT_EQ(Match().GetState(), State::PrepareGame);
        NetData data;
        data.SetText(1, c.settings);
        data.SetText(2, c.players);
        relay.Receive(2100, data);
        // Looked at without running a frame: the message is handled within Receive.
        EXPECT_EQ(Match().GetState(), c.expected);
        if (c.expected == State::LoadGame) {
            EXPECT_EQ(Match().GetRemotePlayer()->DisplayName(), "Ada");
            EXPECT_EQ(Match().GetArenaEnvironmentId(), c.environment);
            EXPECT_EQ(Match().GetAnalyticsMatchId(), "MP-m1");
            // A match that loads isn't played out here but taken down by hand, so that the next
            // row can start.
            Match().UnloadGame();
            application->StartProgressCheck();
        } else {
            RunToFrontEnd();
            EXPECT_FALSE(relay.IsConnected());
            EXPECT_THAT(dialogs.shown, ElementsAre("STR_DIALOG_DISCONNECTED_BODY"));
            EXPECT_THAT(left.heard, ElementsAre(QuitType::Quit));
            EXPECT_THAT(Match().GetPlayers(), IsEmpty());
        }
    }
}

// Each line break becomes one blank, and neighbouring ones aren't merged: two breaks between
// "Night" and "Owls" leave two blanks. The breaks are JSON escapes in a raw string, so the parser
// makes them.
TEST_F(MatchTest, WhatAStrangerIsCalledIsOneLine) {
    Player& stranger = engine::SceneObject::New().AddComponent<Player>();
    const std::string_view names = R"({"displayName": "Ada\nwins", "guildName": "Night\n\nOwls"})";
    stranger.OnGameInitMessage(QM::QMDataObject(names));
    EXPECT_EQ(stranger.DisplayName(), "Ada wins");
    EXPECT_EQ(stranger.GuildName(), "Night  Owls");
}

TEST_F(MatchTest, AReplayThatIsMissingIsNotPlayed) {
    TestDialogs dialogs;
    // Asked before a match has started, the count is 0 and not an error.
    EXPECT_EQ(Match().GetNumEntitiesAlive<LockstepEntity>(0), 0);
    Start(Mode::Replay);
    RunToFrontEnd();
    EXPECT_THAT(dialogs.shown, ElementsAre("STR_DIALOG_DISCONNECTED_BODY"));
}

TEST_F(MatchTest, AServerThatStaysSilentEndsThePreparation) {
    TestRelay relay;
    TestDialogs dialogs;
    Start(Mode::Multiplayer);
    // The frames add up to 9.9 s, which must still be waiting, and then to 10.2 s. One more short
    // frame lets the timeout act, so the limit lies at about ten seconds.
    RunFrame(0.1);
    RunFrame(9.8);
    EXPECT_EQ(relay.disconnectReason, "");
    RunFrame(0.3);
    RunFrame(0.1);
    EXPECT_EQ(relay.disconnectReason, "PrepareGameTimedOut");
    RunToFrontEnd();
    EXPECT_THAT(dialogs.shown, ElementsAre("STR_DIALOG_DISCONNECTED_BODY"));
    EXPECT_EQ(left.heard.size(), 1u);
}

// A device that lacks the arena plays in another one, and its clock still starts with the opponent's.
TEST_F(MatchTest, TheIntroLastsAsLongAsTheSettingsSay) {
    class WithoutArenas : public TestBackend {
        QM::QMDataObjectPtr VerifyGameSettings(QM::QMDataObjectPtr settings) const override {
            // Overrides the server's tier 2 on this device only, which is why the arena below is
            // the training level and not the one for that tier.
            settings->SetValue("matchTier", -1);
            return settings;
        }
    } backend;
    TestRelay relay;
    Start(Mode::Multiplayer);
    NetData data;
    data.SetText(1, R"({"matchTier": 2})");
    data.SetText(2, R"({"players": [{"peerId": 3}, {"peerId": 5}]})");
    relay.Receive(2100, data);
    EXPECT_EQ(Match().GetArenaEnvironmentId(), "traininglevel");
    RunUntil([] { return Match().GetState() == State::WaitForReadyToStart; });
    MatchController& clock = *Match().GetMatchController();
    int frames = 0;
    // Steps the clock directly, at 30 steps a second, so the intro is measured in simulated time:
    // 7 s are 210 steps, with 2 to spare. The cap of 500 ends the loop if the intro never
    // finishes.
    for (; !clock.HasIntroFinished() && frames < 500; ++frames) clock.LockstepSimulate(Fixed::One / 30);
    EXPECT_NEAR(frames, 7 * 30, 2);
}

TEST_F(MatchTest, TheRelayDecidesABattleThatNobodyHasWon) {
    // Notes the peer id of an opponent reported as gone, to tell that case from a plain end of the
    // battle.
    struct View : MatchView {
        View() { MatchView::Set(this); }
        ~View() override { MatchView::Set(nullptr); }
        void OnOpponentLeft(Player& opponent) override { whoLeft.push_back(opponent.PeerId()); }
        std::vector<int> whoLeft;
    } view;
    // Seen from peer 5, the local player: 5 is a win, 3 a defeat and -1 a tie.
    for (const int winner : {5, 3, -1}) {
        TestRelay relay;
        Start(Mode::Multiplayer);
        NetData data;
        data.SetText(1, "{}");
        data.SetText(2, R"({"players": [{"peerId": 3}, {"peerId": 5}]})");
        relay.Receive(2100, data);
        RunUntil([] { return Match().GetState() == State::WaitForReadyToStart; });
        // Sent only once loading has reached WaitForReadyToStart; play begins after this message.
        relay.Receive(LockstepNetMessageOpCodes::LockstepAllPlayersReady, {});
        RunUntil([] { return Match().GetState() == State::Gameplay; });
        // Field 1 carries the winner's peer id. No general has fallen, so the outcome rests on
        // this message alone.
        relay.Receive(LockstepNetMessageOpCodes::LockstepFinishGame, {{1, winner}});
        EXPECT_EQ(Match().GetState(), State::Finishing);
        EXPECT_TRUE(Match().HasMatchEnded());
        EXPECT_EQ(Match().WinnerPeerId(), winner);
        RunToFrontEnd();
    }
    EXPECT_THAT(left.heard, ElementsAre(QuitType::Won, QuitType::Lost, QuitType::Tied));
    EXPECT_THAT(view.whoLeft, ElementsAre(3)) << "only who wins is left alone";
}

// --- Questions

TEST_F(MatchTest, LoadingScreenOfTheFirstMatches) {
    class Beginner : public LocalProfile {
    public:
        int MatchesPlayed() const override { return played; }
        int Tier() const override { return tier; }
        int played = 5;
        int tier = 1;
    } profile;
    LocalProfile::Set(&profile);
    // The screen follows the profile as long as no match index is forced: tier 1 with 5 matches
    // has one and tier 2 has none. A forced index brings a screen back even though the profile
    // still says tier 2.
    EXPECT_EQ(Match().GetSpecialFTUELoadingScreenId(), "FTUELoadingScreen_04");
    profile.tier = 2;
    EXPECT_EQ(Match().GetSpecialFTUELoadingScreenId(), "");
    Match().SetForcedSpMatchIdx(1);
    EXPECT_EQ(Match().GetSpecialFTUELoadingScreenId(), "FTUELoadingScreen_03");
    // This double doesn't register itself, so it must be taken out by hand before it goes out of
    // scope.
    LocalProfile::Set(nullptr);
}

TEST_F(MatchTest, AnArenasObjectsSuitItsEnvironmentAndHearTaps) {
    struct Tower : SpawnPointEnvUnit {
        static void Describe(engine::TypeBuilder<Tower>& type) { type.Class<SpawnPointEnvUnit>("Tower"); }
        Tower() { m_unitId = "tower"; }
    };
    struct Bell : LockstepEntity {
        static void Describe(engine::TypeBuilder<Bell>& type) { type.Class<LockstepEntity>("Bell"); }
        void OnClickSelect() override { ++rung; }
        int rung = 0;
    };
    // The types must be registered before AddComponent can create them.
    engine::TypeRegistry::Add<Tower, Bell>();
    StartAndReach(State::Gameplay);
    engine::SceneObject& object = engine::SceneObject::New();
    // The point asks for "tower" and gets the variant for the running match's environment,
    // "meadow", so a match has to be running first.
    EXPECT_EQ(object.AddComponent<Tower>().GetUnitIdToSpawn(), "towerMeadow");
    const Bell& bell = object.AddComponent<Bell>();
    // The selector passes the tap on to the entity on the same object, so both components must be
    // added to one object.
    EXPECT_TRUE(object.AddComponent<ArenaEntitySelector>().OnSelected());
    EXPECT_EQ(bell.rung, 1);
}

TEST_F(MatchTest, EveryFactionHasItsColours) {
    StartAndReach(State::Gameplay);
    for (const Player* const player : Match().GetPlayers())
        EXPECT_EQ(Match().GetTeamColours(player->Faction()), player->GetTeamColors());
    const TeamColors* const neutral = Match().GetTeamColours(EntityFaction::Neutral);
    ASSERT_TRUE(neutral);
    // The neutral faction has to have colours of its own, not a pointer to those of either player.
    for (const Player* const player : Match().GetPlayers()) EXPECT_NE(neutral, player->GetTeamColors());
}

TEST_F(MatchTest, ALessonWeakensTheOtherGeneralUntilAllIsTaught) {
    StartAndReach(State::Gameplay);
    // Says whether the last set of lessons is finished; the manager is expected to ask for it on
    // each override.
    struct Lessons : TutorialProgress {
        Lessons() { TutorialProgress::Set(this); }
        ~Lessons() override { TutorialProgress::Set(nullptr); }
        bool IsLastSetComplete() const override { return areOver; }
        bool areOver = false;
    } lessons;
    engine::SceneObject& original = engine::ObjectLife::NewOwnTemplate("general");
    engine::ObjectLife::AddTemplateComponent(original, engine::TypeInfo::Of<GeneralUnit>());
    engine::ObjectLife::AddTemplateComponent(original, engine::TypeInfo::Of<LockstepAttackable>());
    Player& opponent = *Match().GetRemotePlayer();
    // The general is built from a template made on the spot, and the callback gives it to the
    // remote player, whose general the override below must find.
    LockstepEntity& general = LockstepManager::Instance()->EntityManager()->SpawnInternal(
        original, nullptr, {}, EntitySpawnType::Default, [&](LockstepEntity& made) { made.SetPlayer(&opponent); });
    LockstepAttackable& health = *LockstepAttackable::Of(general);
    health.SetInitialHealth(Fixed(100), true);
    // The order matters. While lessons remain, the health drops from 100 to 5; once they are over,
    // the request for 90 must be ignored, so 5 is right both times.
    for (const bool areOver : {false, true}) {
        lessons.areOver = areOver;
        Match().OverrideRemotePlayerGeneralCurrentHealth(Fixed(areOver ? 90 : 5));
        EXPECT_EQ(health.CurrentHP(), Fixed(5)) << areOver;
    }

    EXPECT_EQ(opponent.GetHero(), nullptr);
    opponent.SetHero(general.AsUnit()->AsHero());
    EXPECT_EQ(opponent.GetHero(), &general);
    // The player still holds its hero when the entity goes. After a frame it must answer null and
    // not the destroyed unit.
    general.Destroy();
    RunFrame();
    EXPECT_EQ(opponent.GetHero(), nullptr) << "it has left the match";
}

TEST_F(MatchTest, ALessonGivesTheGeneralsTheirNumbers) {
    // Counts the announcements of a changed configuration; the listening member ends with the
    // object.
    struct Heard : QM::MessageTarget {
        Heard() { listening.To(Messages::OnMatchConfigChanged, this, &Heard::Hear); }
        void Hear() { ++times; }
        int times = 0;
        QM::Listening listening;
    } heard;
    Match().SetMatchConfigById("first");
    EXPECT_TRUE(Match().MatchConfig().m_isFtueMatch);
    EXPECT_EQ(Match().GeneralHealthOverride(true), Fixed(500));
    // Choosing a configuration by its id isn't announced; only the setters below are.
    EXPECT_EQ(heard.times, 0);

    // A copy, so the setters change and announce this one while the match's own keeps its 500.
    MatchConfiguration lesson = Match().MatchConfig();
    // Pairs each setter with the field that it must write, so a setter that writes to another
    // field fails in the loop.
    const std::pair<void (MatchConfiguration::*)(Fixed), Fixed MatchConfiguration::*> numbers[] = {
        {&MatchConfiguration::SetLocalGeneralHealthOverride, &MatchConfiguration::m_localGeneralHealthOverride},
        {&MatchConfiguration::SetRemoteGeneralHealthOverride, &MatchConfiguration::m_remoteGeneralHealthOverride},
        {&MatchConfiguration::SetLocalGeneralDamagePerHitOverride,
         &MatchConfiguration::m_localGeneralDamagePerHitOverride},
        {&MatchConfiguration::SetRemoteGeneralDamagePerHitOverride,
         &MatchConfiguration::m_remoteGeneralDamagePerHitOverride},
        {&MatchConfiguration::SetLocalGeneralAbilityDamage, &MatchConfiguration::m_localGeneralAbilityDamage},
        {&MatchConfiguration::SetLocalGeneralAbilityCooldownOverride,
         &MatchConfiguration::m_localGeneralAbilityCooldownOverride},
        {&MatchConfiguration::SetLocalSpireHealthOverride, &MatchConfiguration::m_localSpireHealthOverride},
        {&MatchConfiguration::SetRemoteSpireHealthOverride, &MatchConfiguration::m_remoteSpireHealthOverride}};
    // Each setter gets a number of its own, from 1 to 8, and each call must add one announcement.
    // That the first field still holds 1 afterwards shows that the later setters left it alone.
    int set = 0;
    for (const auto& [setter, number] : numbers) {
        (lesson.*setter)(Fixed(++set));
        EXPECT_EQ(lesson.*number, Fixed(set));
        EXPECT_EQ(heard.times, set);
    }
    EXPECT_EQ(lesson.m_localGeneralHealthOverride, Fixed(1)) << "no other setter has touched it";
    EXPECT_EQ(Match().GeneralHealthOverride(true), Fixed(500)) << "they are only announced";

    // An unknown id replaces the old configuration with an invalid one instead of keeping "first".
    Match().SetMatchConfigById("unknown");
    EXPECT_FALSE(Match().MatchConfig().IsValid());
}

TEST(MatchConfigurationTest, ALogSaysWhoPlaysWhat) {
    MatchConfiguration config;
    config.m_type = MatchType::Ranked;
    config.m_mode = MatchConfiguration::MatchGameMode::PvP;
    config.m_localPlayerType = MatchConfiguration::MatchPlayer::Human;
    config.m_remotePlayerType = MatchConfiguration::MatchPlayer::AI;
    EXPECT_EQ(config.ToString(), "Type: Ranked; Game Mode: PvP; Local Player: Human; Remote Player: AI");
}

TEST(MatchConfigurationTest, OnlySomeCombinationsAreValid) {
    using Config = MatchConfiguration;
    struct Case {
        const char* name;
        Config::MatchType type;
        Config::MatchGameMode mode;
        Config::MatchPlayer remote;
        bool isTutorial, tutorialArena, sturdyGeneral;
        bool valid;
    };
    using enum Config::MatchGameMode;
    using enum Config::MatchPlayer;
    // The tutorial's arena and an overridden general's health are allowed only in a tutorial
    // match. A scripted opponent is refused in ranked PvP but accepted when the match is unranked
    // or PvE.
    const Case cases[] = {
        {"nothing set", MatchType::Unranked, Invalid, Scripted, false, false, false, false},
        {"tutorial arena outside the tutorial", MatchType::Unranked, PvP, AI, false, true, false, false},
        {"tutorial with its own health", MatchType::Unranked, PvP, Scripted, true, true, true, true},
        {"own health outside the tutorial", MatchType::Unranked, PvP, AI, false, false, true, false},
        {"ranked against a script", MatchType::Ranked, PvP, Scripted, false, false, false, false},
        {"unranked against a script", MatchType::Unranked, PvP, Scripted, false, false, false, true},
        {"adventure against a script", MatchType::Ranked, PvE, Scripted, false, false, false, true},
    };
    for (const Case& c : cases) {
        Config config;
        config.m_type = c.type;
        config.m_mode = c.mode;
        config.m_remotePlayerType = c.remote;
        config.m_isFtueMatch = c.isTutorial;
        config.m_useFtueArena = c.tutorialArena;
        // Setting the override at all is what counts here; one point of health is enough to make
        // the match invalid outside the tutorial.
        if (c.sturdyGeneral) config.m_localGeneralHealthOverride = Fixed::One;
        EXPECT_EQ(config.IsValid(), c.valid) << c.name;
    }
}
