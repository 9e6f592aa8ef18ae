#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/canvas/image.h"
#include "engine/canvas/sprite.h"
#include "engine/content/asset_bundle.h"
#include "engine/time/clock.h"
#include "game/appflow/screens/loading_screen.h"
#include "game/core/services/tutorial_progress.h"
#include "game/match/flow/game_manager.h"
#include "game/match/surroundings/match_units.h"
#include "game/online/matchmaking/matchmaking_manager.h"
#include "game/tutorial/ui/engine/tutorials_manager.h"
#include "game/ui/skin/label_faults.h"
#include "server/relay/match_codes.h"
#include "services/backend/real_time_client.h"
#include "services/crypto.h"
#include "tests/game/client/application/real_client.h"

namespace {

// The ways into a match that the battle button doesn't take when the player is alone.
class WaysIn : public testing::Test, public RealClient {
protected:
    using EntryPoint = MatchmakingManager::MatchEntryPoint;

    // Another player, who searches, joins, and then loads only as far as the test says.
    class SlowOpponent {
    public:
        explicit SlowOpponent(RealClient& test) : m_client(test.Own().shared_from_this(), test.folder / "other") {
            m_client.matchFound.Add([this](const services::MatchFound& match) {
                services::RealTimeClient::Callbacks callbacks;
                callbacks.packet = [this](const services::Packet& packet) {
                    if (packet.opCode == server::MatchCode::AllPlayersConnected) Say(server::MatchCode::ClientGameInit);
                };
                m_line.Configure(match, callbacks);
                m_line.Connect();
            });
            m_client.Initialise();
            m_client.Send(
                services::BackendRequest::Registration("Other", services::RandomHex(16), services::RandomHex(16)));
            test.Wait(1);
            m_client.Send(services::BackendRequest::Matchmaking("MULTI_1VS1", ""));
        }
        void Say(int opCode, int number = 0) {
            services::NetData data;
            data.SetInt(1, number);
            m_line.SendData(opCode, services::Delivery::Reliable, data, {services::c_relayPeer});
        }

    private:
        services::BackendClient m_client;
        services::RealTimeClient m_line{m_client};
    };

    struct FirstLesson : TutorialProgress {
        FirstLesson() { TutorialProgress::Set(this); }
        ~FirstLesson() override { TutorialProgress::Set(nullptr); }
        bool IsSetComplete(const std::string&) const override { return false; }
        bool IsLastSetComplete() const override { return false; }
        std::string EarliestIncompleteSet() const override { return "battle_FTUE_0"; }
    };

    static void BeginLesson() {
        engine::AssetBundle::Open("lesson", {{"resources/botscripts/lesson.json", R"({"asset": "BotScript",
            "m_generalUnitId": "generalBrugnarr", "m_stages": [{"waypointTag": "front", "spawnableUnitIds": ["uFootman"]}]})"}});
        GameManager::Instance()->SetForcedBotScript("lesson");
        MatchConfiguration config = MatchConfigurationLibrary::Instance()->Lookup(EntryPoint::LocalPvp);
        config.m_remotePlayerType = MatchConfiguration::MatchPlayer::Scripted;
        config.m_isFtueMatch = config.m_useFtueArena = true;
        dynamic_cast<TutorialsManager&>(*TutorialsManager_QM::Instance()).SetFTUEMatchConfig(config);
        MatchmakingManager::Instance()->BeginMatch(LockstepManager::Mode::Singleplayer, EntryPoint::Ftue);
    }
    void ExpectTheLessonPlays() {
        Await(GameStates::ArenaLoader);
        EXPECT_EQ(CorvaneFSM::Instance()->FEFlowState(), CorvaneFSM::FrontendFlowState::NotIntoFrontend);
        Await("the picture", [] { return Find("ArenaPicture") != nullptr; });
        EXPECT_EQ(Find("ArenaPicture")->GetComponent<engine::RawImage>()->GetTexture()->Name(), "loading_training");
        Wait(0.1);
        EXPECT_FALSE(Find("TipPanel"));
        Await(GameStates::InGame);
        EXPECT_TRUE(engine::Scenes::Find("arena_crossing_gameplay_ftue"));
        Wait(15);
        EXPECT_TRUE(IsUncovered());
        EXPECT_EQ(GameManager::Instance()->GetRemotePlayer()->DisplayName(), "FTUE BOT");
        EXPECT_THAT(errors, testing::IsEmpty());
    }

    static std::ptrdiff_t LitSegments() {
        return std::ranges::count_if(Find("OpponentBar")->GetComponentsBelow<engine::Image>(), [](const auto* image) {
            return image->GetSprite() && image->GetSprite()->Name() == "segment_lit";
        });
    }
};

TEST_F(WaysIn, WhoWaitsForTheOpponentSeesHowFarThatOneIsAndGetsHomeWhenNobodyComes) {
    EnterFrontEnd();
    SlowOpponent opponent(*this);
    Tap("Battle");
    Await(GameStates::ArenaLoader);
    Await("the own milestones", [&] {
        opponent.Say(server::MatchCode::LoadingProgress,
                     2 + static_cast<int>(engine::Clock::FrameCount() % 2));  // still there
        return State() == GameStates::WaitForPlayers;
    });
    opponent.Say(server::MatchCode::LoadingProgress, 4);
    Wait(2);
    EXPECT_FALSE(Find("OpponentBar"));
    Wait(1.5);
    ASSERT_TRUE(Find("OpponentBar"));
    EXPECT_EQ(LitSegments(), 4);
    opponent.Say(server::MatchCode::LoadingProgress, 7);
    Wait(0.5);
    EXPECT_EQ(LitSegments(), 7);
    EXPECT_THAT(LabelFaults(), testing::IsEmpty());

    EnterFrontEnd();
    EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(WaysIn, ADeckThatTheServerKnowsOtherwiseIsReportedAndPlayedAsItSays) {
    EnterFrontEnd();
    DeckData& deck = const_cast<DeckData&>(*LocalProfile::Get().EquippedDeck());
    const std::string replaced = deck.UnitIds().front();
    deck.AddUnit("hMiner", 1, deck.RemoveUnit(replaced), false);
    Tolerate("Deck Match Check");
    SlowOpponent opponent(*this);
    Tap("Battle");
    Await(GameStates::ArenaLoader);
    Wait(0.5);

    const auto requests = Levers().RequestsSeen();
    const auto log = std::ranges::find(requests, "GenericLogMessage", &server::Levers::SeenRequest::key);
    ASSERT_NE(log, requests.end());
    EXPECT_EQ(log->attributes["bucketName"].AsString(), "DeckLogging");
    const services::Json& decks = log->attributes["extraJson"];
    EXPECT_THAT(decks["localPlayer"]["localDeck"].ToText(), testing::HasSubstr("hMiner"));
    EXPECT_THAT(decks["localPlayer"]["serverDeck"].ToText(), testing::HasSubstr(replaced));
    EXPECT_TRUE(decks["remotePlayer"].Has("serverDeck"));
    EXPECT_TRUE(GameManager::Instance()->GetUnitLoader()->HasUnitInPlayerDeck(
        GameManager::Instance()->GetLocalPlayer()->PeerId(), replaced));
}

TEST_F(WaysIn, ALessonBeginsFromTheFrontEnd) {
    EnterFrontEnd();
    const FirstLesson lesson;
    BeginLesson();
    ExpectTheLessonPlays();
}

TEST_F(WaysIn, ALessonFollowsAMatchWithoutTheFrontEnd) {
    EnterFrontEnd();
    EnterBattle();
    GameManager::Instance()->ExitGame(GameManager::QuitType::Quit);
    Await("the match to go", [] { return GameManager::Instance()->IsInIdleState(); });
    ASSERT_EQ(State(), GameStates::ExitingGame);
    const FirstLesson lesson;
    BeginLesson();
    LoadingScreen::DismissAndFadeOutLoadingScreen();
    CorvaneFSM::Instance()->UpdateState(GameStates::BundlesCheckProgress);
    ExpectTheLessonPlays();
}

TEST_F(WaysIn, AnEventIsFoughtByItsRulesAndAnUnknownOneEndsInADialog) {
    using services::Json;
    const auto ask = [](const char* key, const Json& attributes) {
        std::optional<Json> answered;
        services::BackendClient::Current().Send(
            services::BackendRequest::Event(key, attributes.ToText()),
            [&](const services::BackendAnswer& answer) { answered = answer.ScriptData(); });
        Await(key, [&] { return answered.has_value(); });
        return *answered;
    };
    const auto begin = [](const std::string& event) {
        MatchmakingManager::Instance()->BeginMatch(LockstepManager::Mode::Multiplayer, EntryPoint::RemotePvpEvent,
                                                   event, event);
    };
    EnterFrontEnd();
    begin("cup");
    Tap("DLG_General/First");
    EnterFrontEnd();
    EXPECT_EQ(MatchmakingManager::Instance()->State(), MatchmakingState::Idle);

    const Json event = ask("Events_GetEventsData", Json::Object())["eventInstances"].At(0);
    const std::string id = event["eventInstanceId"].AsString();
    ask("Events_EnrollPlayer", Json::Object({{"eventInstanceId", id}}));
    begin(id);
    Await(GameStates::InGame);
    const GameManager& match = *GameManager::Instance();
    EXPECT_EQ(match.MatchConfig().m_type, MatchConfiguration::MatchType::Event);
    EXPECT_EQ(match.EventInstanceId(), id);
    EXPECT_FALSE(match.ArenaEnvironmentOverrideId().empty());
    EXPECT_EQ(match.OverrideDeck() != nullptr, event["config"].Has("presetDeckData"));
    WinBattle();
    EnterFrontEnd();
    EXPECT_EQ(match.OverrideDeck(), nullptr) << "a lesson would be fought with it";
    EXPECT_THAT(errors, testing::IsEmpty());
}

}  // namespace
