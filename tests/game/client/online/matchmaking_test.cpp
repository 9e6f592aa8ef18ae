#include <gmock/gmock.h>

#include "engine/canvas/event_system.h"
#include "game/frontend/shell/carousel_listener.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/meta/events/model/data/event_requests.h"
#include "game/online/matchmaking/game_server_real_time.h"
#include "game/online/matchmaking/matchmaking_requests.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/online/realtime/disconnect_logger_provider.h"
#include "game/player/catalogue/unit_definition.h"
#include "game/sim/replay/replay.h"
#include "game/social/presence/presence.h"
#include "server/relay/match_codes.h"
#include "services/backend/real_time_client.h"
#include "tests/game/client/online/computer_plays.h"
#include "tests/game/client/online/test_client.h"

namespace {

using services::BackendRequest;
using services::Json;
using testing::ElementsAre;
using testing::IsEmpty;
using State = MatchmakingState;
using SessionState = GameServerRealTime::State;
using SearchResult = GameServerRealTime::MatchmakingResult;

class Matchmaking : public testing::Test, public TestClient {
public:
    void Begin(bool verifiedSearches = false) {
        Stop();
        Start();
        Levers().ChangeData("properties", [&](Json& properties) {
            properties["KillSwitches"]["matchmakingForProgressiveBundlesEnabled"] = verifiedSearches;
        });
        SignIn();
        LetTheComputerPlay();
    }
    static MatchmakingManager& Manager() { return *MatchmakingManager::Instance(); }
    static GameServerRealTime& RealTime() { return *GameServerRealTime::Instance(); }
    static void Search() {
        Manager().BeginMatch(LockstepManager::Mode::Multiplayer, MatchmakingManager::MatchEntryPoint::RemotePvp);
    }
    bool Reaches(State state, double seconds = 30) {
        return RunUntil([=] { return Manager().State() == state; }, seconds);
    }
    void LetSearch(services::BackendClient& other) { other.Send(BackendRequest::Matchmaking("MULTI_1VS1", "")); }
};

TEST_F(Matchmaking, AloneASearchBecomesAMatchAgainstTheComputerWhoseResultArrives) {
    Begin();
    Search();
    ASSERT_TRUE(Reaches(State::SearchingSingleplayer));
    EXPECT_EQ(OwnPresence::Code(), "MM");
    EXPECT_TRUE(MatchInviteLocks::AnyIsHeld());
    Levers().DelayNext("Matchmaking_StartBotMatch", 200);
    ASSERT_TRUE(Reaches(State::Connecting, 3.1));
    EXPECT_EQ(engine::EventSystem::Current(), nullptr);
    ASSERT_TRUE(Reaches(State::Connected));
    EXPECT_NE(engine::EventSystem::Current(), nullptr);

    GameManager& match = *GameManager::Instance();
    ASSERT_TRUE(RunUntil([&] { return match.IsInGameFinishedState(); }, 400));
    const int points[] = {30, 0};  // nobody has fewer than none
    const bool won = match.WinnerPeerId() == match.GetLocalPlayer()->PeerId();
    EXPECT_EQ(match.MatchResults()->RankPointsChange(), points[won ? 0 : 1]);
    EXPECT_THAT(RequestsSeen("Matchmaking_OnMatchLoaded"), testing::SizeIs(1));
    EXPECT_TRUE(RunUntil([&] { return !IsInMatch(); }));
    EXPECT_EQ(Manager().State(), State::Idle);
    EXPECT_FALSE(MatchInviteLocks::AnyIsHeld());
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(Matchmaking, TheReplayOfABattleThatOneLeftEndsThereWithTheOtherAsItsWinner) {
    Begin();
    const auto other = AnotherPlayer();
    services::RealTimeClient line(*other);
    const auto playAlong = [&](const services::Packet& packet) {  // with no battle of his own
        const auto say = [&](int code, const NetData& data = {}) {
            line.SendData(code, services::Delivery::Reliable, data, {services::c_relayPeer});
        };
        NetData version, frame;
        version.SetText(1, ClientCompatibilityProvider::Instance()->GetMatchmakingVersionString(true));
        frame.SetInt(1, packet.data.GetInt(1));
        if (packet.opCode == server::MatchCode::AllPlayersConnected) say(server::MatchCode::ClientGameInit);
        if (packet.opCode == server::MatchCode::ServerGameInit) say(server::MatchCode::ReadyToStart, version);
        if (packet.opCode == server::MatchCode::ServerTick) say(server::MatchCode::ClientState, frame);
    };
    other->matchFound.Add([&](const services::MatchFound& found) {
        line.Configure(found, {[](bool) {}, [](int) {}, [](int) {}, playAlong});
        line.Connect();
    });
    LetSearch(*other);
    Search();
    GameManager& match = *GameManager::Instance();
    ASSERT_TRUE(RunUntil([&] { return match.IsInGameplayState(); }));
    ASSERT_TRUE(LockstepManager::Instance()->IsMultiplayer());
    // A made-up packet plays no card while the other player still watches the intro.
    ASSERT_FALSE(match.HasIntroFinished());
    auto& early = dynamic_cast<LockstepAction_Spawn&>(*match.GetLocalPlayer()->Deck()->Hand().front()->SpawnAction());
    const FixedVec3 home = match.GetLocalPlayer()->GetGeneralUnit()->Position.Current();
    early.QueueCommand(home);
    RunFor(5);
    EXPECT_FALSE(early.SpawnedUnit());
    // Nor one that isn't in the hand.
    int inTheDeck = 0;
    for (LockstepAction* const action : match.GetLocalPlayer()->Deck()->Actions()->ActionList()) {
        auto* const spawn = dynamic_cast<LockstepAction_Spawn*>(action);
        if (!spawn || !spawn->GetEntity() || spawn->CurrentCardSlot()) continue;
        ++inTheDeck;
        spawn->QueueCommand(home);
        RunFor(1);
        EXPECT_FALSE(spawn->SpawnedUnit()) << spawn->UnitId();
    }
    EXPECT_GT(inTheDeck, 0);
    // Nor one that he can't pay for, or the general's ability before its time.
    PlayerDeck& deck = *match.GetLocalPlayer()->Deck();
    auto& tooDear = dynamic_cast<LockstepAction_Spawn&>(*deck.Hand().front()->SpawnAction());
    const EntityHandle lastOne = tooDear.SpawnedUnit();
    GeneralUnit& general = *match.GetLocalPlayer()->GetGeneralUnit();
    const Fixed toWait = general.AbilityChargeTimeRemaining();
    ASSERT_GT(toWait, Fixed(1));
    deck.ResourceBar()->ConsumeResources(deck.ResourceBar()->MaxValue);
    tooDear.QueueCommand(home);
    general.Actions()->FindAction(NetMessageLockstepCommand::HeroAbilityActionId)->QueueCommand(FixedVec2::Zero);
    RunFor(1);
    EXPECT_EQ(tooDear.SpawnedUnit().Get(), lastOne.Get());
    EXPECT_LT(general.AbilityChargeTimeRemaining(), toWait);
    // Nor does it burn a hero's ability for the next card, or use it at the other end of the arena.
    match.SetAiEnabled(false);
    PlayerDeck::CardSlot* ability = deck.Hand().front().get();
    for (int played = 0; !ability->IsHeroAbility() && played < 10; ++played) {
        for (const auto& slot : deck.Hand()) {
            if (slot->IsHeroCard()) ability = slot.get();
        }
        deck.ResourceBar()->AddResources(deck.ResourceBar()->MaxValue);
        ability->CurrentAction()->QueueCommand(home);
        RunFor(0.5);
    }
    ASSERT_TRUE(ability->IsHeroAbility());
    deck.ResourceBar()->AddResources(deck.ResourceBar()->MaxValue);
    LockstepActions& hero = *ability->Hero()->Actions();
    const FixedVec2 place = ability->Hero()->Position.Current().xz();
    for (const char* const slot : {"0", "1", "2", "3"}) {
        hero.QueueCommand(*hero.FindAction(NetMessageLockstepCommand::BurnCardActionId), {}, "", slot);
    }
    const FixedVec2 farOff = place + FixedVec2(Fixed(), Fixed(40));
    hero.QueueCommand(*ability->CurrentAction(), farOff, "", "");
    RunFor(0.5);
    EXPECT_TRUE(ability->IsHeroAbility());
    // But in a fast event he may have been there when the ability was aimed.
    LockstepManager::Instance()->SetServerGameSpeedMultiplier(3);
    hero.QueueCommand(*ability->CurrentAction(), farOff, "", "");
    RunFor(0.5);
    EXPECT_FALSE(ability->IsHeroAbility());
    LockstepManager::Instance()->SetServerGameSpeedMultiplier(1);
    // Nor does it place troops beside the other's general.
    for (const auto& slot : deck.Hand()) {
        LockstepAction* const card = slot->CurrentAction();
        if (!card || card->Targeting().m_targetArea != LockstepActionArea::Territory) continue;
        deck.ResourceBar()->AddResources(deck.ResourceBar()->MaxValue);
        card->QueueCommand(match.GetRemotePlayer()->GetGeneralUnit()->Position.Current());
        RunFor(0.5);
        EXPECT_EQ(slot->CurrentAction(), card) << card->UnitId();
    }
    // Nor with a gate's card that has just been replaced: that may come late, but to own ground.
    const PlayerDeck::CardSlot& gate = *deck.Hand()[PlayerDeck::c_firstBonusCardSlot];
    deck.BeginAwardBonusCard("uFootman", 1);
    ASSERT_TRUE(RunUntil([&] { return !gate.IsEmpty(); }));
    for (const bool isHonest : {false, true}) {
        auto& replaced = dynamic_cast<LockstepAction_Spawn&>(*gate.CurrentAction());
        deck.BeginAwardBonusCard("uArcher", 1);
        ASSERT_TRUE(RunUntil([&] { return gate.CurrentAction() != &replaced; }));
        replaced.QueueCommand(isHonest ? home : match.GetRemotePlayer()->GetGeneralUnit()->Position.Current());
        RunFor(0.5);
        EXPECT_EQ(static_cast<bool>(replaced.SpawnedUnit()), isHonest);
    }
    Own().GetRelay().DropPlayer(other->UserId());
    ASSERT_TRUE(RunUntil([&] { return match.IsInGameFinishedState(); }, 10));
    const int lastFrame = LockstepManager::Instance()->CurrentFrame();
    const float toWaitAtTheEnd = general.AbilityChargeTimeRemaining().FloatValue();
    ASSERT_TRUE(RunUntil([&] { return !IsInMatch(); }));

    const Json feed = Json::Object({{"feedId", Session().UserId()}, {"feedType", "player"}});
    const Json events = Ask("Feeds_Get", feed.ToText()).ScriptData()["feedData"]["events"];
    const Json battle =
        *std::ranges::find(events.Items(), "match", [](const Json& event) { return event["type"].AsString(); });
    const Json id = Json::Object({{"sessionId", battle["payload"]["sessionId"]}});
    FrontEndCarouselListener::StartLocalMatch_Replay(
        std::make_shared<GameReplay>(ToDataObject(Ask("Replay_RequestData", id.ToText()).ScriptData()["replayData"])));
    ASSERT_TRUE(RunUntil([&] { return match.IsReplayMode() && match.IsInGameFinishedState(); }, 60));
    EXPECT_NEAR(LockstepManager::Instance()->CurrentFrame(), lastFrame, 15);
    EXPECT_EQ(match.WinnerPeerId(), match.GetLocalPlayer()->PeerId());
    EXPECT_NEAR(match.GetLocalPlayer()->GetGeneralUnit()->AbilityChargeTimeRemaining().FloatValue(), toWaitAtTheEnd, 1)
        << "what was refused then is played now";
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(Matchmaking, AMatchInAnEventCountsForItsEntry) {
    Begin();
    const auto running = ReadRecord<ReceivedTimedEvents>(Ask("Events_GetEventsData").ScriptData());
    const std::string event = running.eventInstances->at(0).eventInstanceId;
    EXPECT_TRUE(running.eventInstances->at(0).config.progression.battleLadder);
    Ask("Events_EnrollPlayer", Json::Object({{"eventInstanceId", event}}).ToText());
    Manager().BeginMatch(LockstepManager::Mode::Multiplayer, MatchmakingManager::MatchEntryPoint::RemotePvpEvent, event,
                         event);
    GameManager& match = *GameManager::Instance();
    ASSERT_TRUE(RunUntil([&] { return match.IsInGameFinishedState(); }, 400));
    const int winner = match.WinnerPeerId(), self = match.GetLocalPlayer()->PeerId();
    const auto after = ReadRecord<ReceivedTimedEvents>(Ask("Events_GetEventsData").ScriptData());
    const BattleLadderState& ladder = *after.playerEntries->at(0).state->progression.battleLadder;
    EXPECT_EQ(ladder.wins, winner == self);
    EXPECT_EQ(ladder.losses, winner > 0 && winner != self);
    EXPECT_EQ(match.MatchResults()->RankPointsChange(), 0);
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(Matchmaking, MaintenanceWaitsForTheMatchButAnEndedSessionEndsIt) {
    Begin();
    const std::string player = Session().UserId();
    Search();
    ASSERT_TRUE(RunUntil([] { return GameManager::Instance()->IsInGameplayState(); }));
    Levers().Push(player, "ServerUnderMaintenance", Json::Object());
    RunFor(1);
    EXPECT_FALSE(HasDialog());

    Levers().EndSessions(player);
    ASSERT_TRUE(AwaitDialog<DialogDefinition_General>());
    EXPECT_EQ(Manager().State(), State::Idle);
    AnswerDialog("button0");
    RunFor(5);
    EXPECT_FALSE(IsInMatch());
    EXPECT_EQ(Session().UserId(), player);
}

TEST_F(Matchmaking, ACancelInAnyFrameLeavesTheQueueEmptyAndTheNextSearchWorks) {
    for (const bool verified : {false, true}) {
        Begin(verified);
        const auto other = AnotherPlayer();
        for (int frames = 0; frames < 8; ++frames) {
            SCOPED_TRACE(testing::Message() << "verified " << verified << ", frames " << frames);
            Search();
            for (int frame = 0; frame < frames; ++frame) Frame();
            Manager().CancelFindMatch();
            ASSERT_TRUE(Reaches(State::Idle, 1));
            RunFor(0.2);
            EXPECT_THAT(Levers().Queue(), IsEmpty());

            Search();
            RunFor(1);
            EXPECT_EQ(Manager().State(), State::SearchingMultiplayer);
            EXPECT_EQ(Levers().Queue().size(), 1u);
            Messaging::Dispatch(Messages::OnFEPanelShown, "options");
            ASSERT_TRUE(Reaches(State::Idle, 1));
        }
        EXPECT_EQ(RequestsSeen("Matchmaking_VerifiedSearch").empty(), !verified);
        EXPECT_EQ(RequestsSeen("CancelCustomMatchmakingRequest").empty(), !verified);
    }
}

TEST_F(Matchmaking, ACancelThatCrossesTheFoundMatchEnds) {
    Begin();
    const auto other = AnotherPlayer();
    for (int frames = 0; frames < 4; ++frames) {
        LetSearch(*other);
        Search();
        for (int frame = 0; frame < frames; ++frame) Frame();
        if (Manager().State() == State::Connecting) break;
        Manager().CancelFindMatch();
        EXPECT_TRUE(Reaches(State::Idle, 1)) << frames;
        RunFor(12);  // the room closes
    }
}

TEST_F(Matchmaking, ABreakEndsTheSearchAndSaysSo) {
    Begin();
    const auto other = AnotherPlayer();
    Search();
    ASSERT_TRUE(Reaches(State::SearchingMultiplayer));
    Levers().SetOffline(true);
    ASSERT_TRUE(AwaitDialog<DialogDefinition_General>());
    Levers().SetOffline(false);
    AnswerDialog("button0");
    ASSERT_TRUE(Reaches(State::Idle));
    Search();
    EXPECT_TRUE(Reaches(State::SearchingMultiplayer));
}

TEST_F(Matchmaking, AFailedSearchDoesNotSpoilTheNextAndAReloadEndsThat) {
    Begin();
    const auto other = AnotherPlayer();
    Levers().FailNext("Matchmaking_Search", "NOPE");
    Search();
    ASSERT_TRUE(AwaitDialog<DialogDefinition_General>());
    EXPECT_EQ(Manager().State(), State::Idle);
    AnswerDialog("button0");

    Levers().DelayNext("CheckIsReloadRequired", 500);
    Search();
    EXPECT_TRUE(Reaches(State::SearchingMultiplayer, 2));
    Messaging::Dispatch(Messages::OnRequestReloadGame, "test");
    RunFor(1);
    EXPECT_EQ(Manager().State(), State::Idle);
    EXPECT_THAT(Levers().Queue(), IsEmpty());
}

TEST_F(Matchmaking, AnOpponentWhoNeverComesIsNotWaitedForAgain) {
    Begin();
    const auto other = AnotherPlayer();
    LetSearch(*other);
    Search();
    ASSERT_TRUE(Reaches(State::Connecting));
    RunFor(1);
    RealTime().OnPacket({.opCode = 9100, .sender = RealTime().AllRemotePeerIds().at(0)});
    RunFor(1);
    EXPECT_EQ(RealTime().GetState(), SessionState::Connecting);
    ASSERT_TRUE(Reaches(State::SearchingSingleplayer, 10));
    EXPECT_EQ(RequestsSeen("LogMatchmakingRetry").size(), 1u);
    ASSERT_TRUE(Reaches(State::Connected));
    EXPECT_TRUE(LockstepManager::Instance()->IsSingleplayer());
}

TEST_F(Matchmaking, AMatchAgainstTheComputerThatCannotStartEndsWithInputOn) {
    Begin();
    for (
        const char* data :
        {R"({})", R"({"botData": 3, "gameSettings": {}})", R"({"botData": {"botDeck": {}}})",
         R"({"botData": {"botDeck": {"units": 3}}, "gameSettings": {"matchTier": "high"}})",
         R"({"botData": {"aiDef": "standard", "botDeck": {"general": {"unitId": "nobody"}, "units": []}}, "gameSettings": {}})"}) {
        SCOPED_TRACE(data);
        const std::size_t searches = RequestsSeen("Matchmaking_Search").size();
        Levers().AnswerNextWith("Matchmaking_StartBotMatch", std::string(R"({"scriptData": )") + data + "}");
        Search();
        RunFor(5);
        EXPECT_EQ(Manager().State(), State::Idle);
        EXPECT_FALSE(IsInMatch());
        EXPECT_NE(engine::EventSystem::Current(), nullptr);
        EXPECT_EQ(RequestsSeen("Matchmaking_Search").size(), searches + 1);
        EXPECT_TRUE(HasDialog());
        while (HasDialog()) {
            AnswerDialog("button0");
            RunFor(0.5);
        }
    }
    Levers().LoseNextRequest("Matchmaking_StartBotMatch");
    Search();
    EXPECT_TRUE(AwaitDialog<DialogDefinition_General>()) << "or home would come back without a word";
}

// Such as a double tap on a replay's button.
TEST_F(Matchmaking, NoMatchBeginsWhileOneIsUnderWay) {
    Begin();
    Search();
    const GameManager& match = *GameManager::Instance();
    ASSERT_TRUE(RunUntil([&] { return match.IsInGameplayState(); }));
    Manager().BeginMatch(LockstepManager::Mode::Replay, MatchmakingManager::MatchEntryPoint::Replay);
    EXPECT_TRUE(match.IsInGameplayState());
}

TEST_F(Matchmaking, AFoundMatchWithAWrongListOfPlayersIsAFailedSearch) {
    Begin();
    const auto other = AnotherPlayer();
    const std::string me = R"({"peerId": 1, "userId": ")" + Session().UserId() + "\"}";
    const std::pair<std::string, SearchResult> cases[] = {
        {R"({"peerId": 1, "userId": "a"})", SearchResult::Failure},
        {me + R"(, {"peerId": 1, "userId": "a"})", SearchResult::Failure},
        {"", SearchResult::Success}};
    for (const auto& [participants, result] : cases) {
        RealTime().BeginMatchmaking("MULTI_1VS1", "");
        Levers().SendText(Session().UserId(), R"({"type": "matchFound", "body": {"matchId": "m", "relayAddress": "r",
            "matchToken": "t", "participants": [)" +
                                                  participants + "]}}");
        RunFor(1);
        EXPECT_EQ(RealTime().GetMatchmakingResult(), result) << participants;
        EXPECT_EQ(RealTime().GetState(), SessionState::Idle);  // the last because no relay knows it
    }
}

class ScarceContent : public MatchContent, public ReceivedCatalogue {
public:
    BundleBits OnDevice() const override { return {1, 0}; }
    BundleBits OfEquippedDeck() const override { return {1, 1}; }
    bool HasUnit(const BundleBits&, const std::string& unitId) const override { return !unitId.starts_with("away"); }
    bool HasArena(const BundleBits&, const std::string&) const override { return hasArenas; }
    bool HasRoomFor(int) override { return hasRoom; }
    void RequestToDownloadBundleSet(const BundleBits& set, bool) override { downloaded = set; }
    std::vector<std::string> GetAllUnitIDs() const override { return {"kept", "away3", "unknown", "spare"}; }
    const UnitDefinition* GetUnitDefinition(const std::string& id) const override {
        return id == "unknown" ? nullptr : card;
    }

    const UnitDefinition* card = nullptr;
    bool hasArenas = true;
    bool hasRoom = false;
    BundleBits downloaded;
};

TEST_F(Matchmaking, WhatIsNotOnTheDeviceIsReplacedOrFetched) {
    Begin();
    const Json definitions = Ask("GetUnitDefinitions").ScriptData()["results"];
    const UnitDefinition footman(ToDataObject(*std::ranges::find_if(definitions.Items(), [](const Json& unit) {
        return UnitDefinition(ToDataObject(unit)).UnitId() == "uFootman";
    })));
    ScarceContent content;
    content.card = &footman;
    MatchContent::Set(&content);
    ReceivedCatalogue::Set(&content);

    BotInitData bot;
    bot.botDeck.emplace("general", std::vector<std::string>{"away1", "kept", "away2"});
    EXPECT_THAT(MatchmakingManager::VerifyBotDeckFromBotMatch(bot).botDeck->UnitIds(),
                ElementsAre("spare", "kept", "away2"));

    const auto tierFor = [](int tier) {
        return MatchmakingManager::VerifyGameSettingsFromBotMatch(std::make_shared<QM::QMDataObject>("matchTier", tier))
            ->GetInt("matchTier");
    };
    EXPECT_EQ(tierFor(1), 1);
    EXPECT_THAT(tierFor(99), testing::AllOf(testing::Ge(1), testing::Lt(99)));
    content.hasArenas = false;
    EXPECT_EQ(tierFor(1), -1);

    EXPECT_FALSE(RealTime().CheckBundlesForOwnDeck());
    EXPECT_TRUE(HasDialog());
    content.hasRoom = true;
    EXPECT_TRUE(RealTime().CheckBundlesForOwnDeck());
    EXPECT_THAT(content.downloaded, ElementsAre(1, 1));
}

TEST(PingHistory, LeavesTheLongestOutFromFourOn) {
    PingHistory pings;
    const std::pair<float, float> pingsAndJitters[] = {{0.1f, 0}, {0.9f, 0.8f}, {0.2f, 0.8f}, {0.3f, 0.2f}};
    for (const auto& [ping, jitter] : pingsAndJitters) {
        pings.Record(ping);
        EXPECT_NEAR(pings.Jitter(), jitter, 1e-6);
    }
}

}  // namespace
