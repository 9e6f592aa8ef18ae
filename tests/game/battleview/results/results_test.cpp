/*
 * Plays ranked matches against a server through the client and checks what follows their end: the
 * results screen, its rewards and emotes, and the way out of the match. Play signs in, starts a
 * match, ends it with a win or a loss and stops once the results are there but not yet shown. A
 * test can therefore still change the server's next answer or send another result before
 * AwaitShown runs on to the screen. One test uses Begin alone, to watch the notice of a stalled
 * connection during the battle.
 */
#include <gmock/gmock.h>

#include <string>

#include "engine/canvas/text_label.h"
#include "engine/device/input.h"
#include "engine/objects/scene.h"
#include "game/battleview/hud/hud.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/text/text.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_controller.h"
#include "game/match/surroundings/match_surroundings.h"
#include "game/meta/chests/records/comet_definition.h"
#include "game/meta/quests/match_rewards.h"
#include "game/online/matchmaking/matchmaking_manager.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/rewards/pending_rewards.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/ui/standard_dialogs/general.h"
#include "game/ui/standard_dialogs/guidance.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "services/backend/real_time_client.h"
#include "services/net_data.h"
#include "tests/game/battleview/hud/played_battle.h"
#include "tests/game/client/online/test_client.h"

namespace {

// A ranked match with the real server, up to the moment before its results.
class RankedResults : public testing::Test, public TestClient {
public:
    // The size of the screen is set before the arena and the HUD are made. A failed ASSERT leaves
    // only this function, so callers wrap it in ASSERT_NO_FATAL_FAILURE to stop as well.
    void Begin() {
        engine::InputSource::SetTouchSupported(true);
        engine::Device::Current().screenWidth = TestScreen().width;
        engine::Device::Current().screenHeight = TestScreen().height;
        Application().ShowArena();
        Application().ShowHUD();
        MatchmakingManager::Instance()->BeginMatch(LockstepManager::Mode::Multiplayer,
                                                   MatchmakingManager::MatchEntryPoint::RemotePvp);
        ASSERT_TRUE(RunUntil([] { return GameManager::Instance()->IsInGameplayState(); }, 200));
        RunFor(1);
    }
    void Play(bool wins) {
        SignIn();
        ASSERT_NO_FATAL_FAILURE(Begin());
        GameManager::Instance()->GetMatchController()->EndMatch(wins, "3");
        // The results may come later than the end of the match, so the pointer is tested before
        // its rewards are asked for.
        ASSERT_TRUE(RunUntil([] {
            return GameManager::Instance()->IsInGameFinishedState() && GameManager::Instance()->MatchResults() &&
                   GameManager::Instance()->MatchResults()->HasAnyRewards();
        }));
    }
    void Tap(const char* name) {
        TapOn(PlayedBattle::Named(name), [this] { Frame(); });
    }
    // True once the game is in its results and an object of this name exists. A short limit makes
    // it a test of speed as well, as for a tap that must skip an animation.
    bool AwaitShown(const char* name, double seconds = 20) {
        return RunUntil(
            [&] { return Application().CurrentState() == GameStates::GameResults && engine::Scenes::FindObject(name); },
            seconds);
    }
    static std::string TextOf(const char* name) {
        return PlayedBattle::Named(name).GetComponent<engine::TextLabel>()->Text();
    }
    bool Leaves() {
        return RunUntil([&] { return !IsInMatch(); });
    }
};

using RankedBattle = RankedResults;

TEST_F(RankedBattle, ANoticeTellsOfALongStallUntilItEnds) {
    SignIn();
    const auto other = AnotherPlayer();
    services::RealTimeClient relay(*other);
    const auto answerRelay = [&](const services::Packet& packet) {  // just enough to get the match started
        services::NetData version;
        version.SetText(1, ClientCompatibilityProvider::Instance()->GetMatchmakingVersionString(true));
        if (packet.opCode == 9100) relay.SendData(2000, services::Delivery::Reliable, {}, {0});
        if (packet.opCode == 2100) relay.SendData(1000, services::Delivery::Reliable, version, {0});
    };
    // The handler is in place before the request goes out, so the match can't be found unheard.
    other->matchFound.Add([&](const services::MatchFound& match) {
        relay.Configure(match, {[](bool) {}, [](int) {}, [](int) {}, answerRelay});
        relay.Connect();
    });
    other->Send(services::BackendRequest::Matchmaking("MULTI_1VS1", ""));
    // The other side never says how far it is: the relay waits for it, and at last goes on without it.
    std::string waitedFor;
    // Begin returns only when the battle is running, and by then this notice is gone. So its text
    // is caught from within the frames: once, after at least 2 s of stall.
    beforeFrame = [&] {
        if (!waitedFor.empty() || !engine::Scenes::FindObject("WaitingFor") ||
            LockstepManager::Instance()->TimeStalled() < 2)
            return;
        waitedFor = TextOf("WaitingFor");
        LeavePicture("network_player");
    };
    ASSERT_NO_FATAL_FAILURE(Begin());
    // The function refers to locals of this test and has done its work, so it is taken out before
    // more frames run.
    beforeFrame = nullptr;
    EXPECT_EQ(waitedFor, QM::Text::GetFormatted("STR_NETWORK_WAITING_FOR_PLAYER", "Other"));
    ASSERT_TRUE(LockstepManager::Instance()->IsMultiplayer());
    EXPECT_EQ(FirstLabelOfNobody(), "");
    const engine::SceneObject& notice = *PlayedBattle::Named("Network").FindChild("Waiting");
    // Holding the packets back makes the lockstep stall. Just past 1 s the notice must still be
    // hidden, and 0.8 s later it must be there: a short hitch isn't reported, a long one is.
    Own().GetRelay().DelayPackets(3000);
    ASSERT_TRUE(RunUntil([] { return LockstepManager::Instance()->TimeStalled() > 1; }, 3));
    EXPECT_FALSE(notice.IsActiveInHierarchy());
    RunFor(0.8);
    ASSERT_TRUE(notice.IsActiveInHierarchy());
    EXPECT_EQ(TextOf("WaitingFor"), QM::Text::Get("STR_NETWORK_WAITING_FOR_SERVER"));
    LeavePicture("network");
    Own().GetRelay().DelayPackets(0);
    EXPECT_TRUE(RunUntil([&] { return !notice.IsActiveInHierarchy(); }, 5));
    EXPECT_TRUE(GameManager::Instance()->IsInGameplayState());
}

TEST_F(RankedResults, AWinCountsItsPointsPaysAndHandsTheRewardsOn) {
    Play(true);
    // Kept from the results themselves, then compared with the label and with what is handed to
    // the player, so the test needs no fixed number of points.
    const int change = GameManager::Instance()->MatchResults()->RankPointsChange();
    ASSERT_TRUE(AwaitShown("Continue"));
    RunFor(0.5);
    LeavePicture("ranked_win");
    EXPECT_EQ(FirstLabelOfNobody(), "");
    EXPECT_EQ(TextOf("RankPoints"), "+" + std::to_string(change));
    Tap("Continue");
    ASSERT_TRUE(Leaves());
    const auto rewards = PlayerManager::Player().LastMatchRewards;
    ASSERT_TRUE(rewards);
    EXPECT_EQ(rewards->RankPointsEarned, change);
    EXPECT_THAT(rewards->ItemsEarned, testing::SizeIs(1));

    // As the server does after a break of the line.
    const std::string session = GameManager::Instance()->MatchResults()->SessionId();
    // The same session is reported a second time. If its points were counted again, a change would
    // be pending; it has to be 0.
    GameManager::Instance()->BackEndServerMessageListener(
        "matchResult", R"({"data": {"result": "Win", "rankPointsAfter": 30, "sessionId": ")" + session + R"("}})");
    EXPECT_EQ(PlayerManager::Player().PendingVisibleRankPointChange(), 0) << "they were counted already";
    EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(RankedResults, ALastWordCanStillBeSaid) {
    Play(true);
    ASSERT_TRUE(AwaitShown("Continue"));
    Tap("Toggle");
    RunFor(0.4);
    LeavePicture("results_emotes");
    TapOn(PlayedBattle::Named("Entries").Child(7), [this] { Frame(); });
    ASSERT_TRUE(AwaitShown("BubbleLocal", 2));
    RunFor(0.4);
    LeavePicture("results_bubble");
    // Sending an emote must not take the HUD out of its results.
    EXPECT_EQ(HUD::Instance()->State(), HUDState::Results);
    Tap("Continue");
    EXPECT_TRUE(Leaves());
}

TEST_F(RankedResults, TheEmotesCloseOnceNoneCanBeSent) {
    Play(true);
    ASSERT_TRUE(AwaitShown("Continue"));
    Tap("Toggle");
    RunFor(0.4);
    // The list is opened while emotes can still be sent, so that the end of the connection finds
    // it open. Continue has to work afterwards all the same.
    ASSERT_TRUE(engine::Scenes::FindObject("Entries"));
    ASSERT_TRUE(RunUntil([] { return LockstepManager::Instance()->PlayerKickedOut(); }));
    RunFor(0.1);
    LeavePicture("results_without_emotes");
    Tap("Continue");
    EXPECT_TRUE(Leaves());
}

TEST_F(RankedResults, ADemotionCanBeSkipped) {
    Play(false);
    // Replaces the result of the match before the screen opens: from 410 to 385 points, which the
    // label has to show as -25, together with a step down in tier.
    GameManager::Instance()->BackEndServerMessageListener(
        "matchResult",
        R"({"data": {"result": "Loss", "rankPointsBefore": 410, "rankPointsAfter": 385, "tierChange": -1, "rewardPlayedId": "MatchPlayed"}})");
    ASSERT_TRUE(AwaitShown("Versus"));
    Tap("Vignette");
    // The limit of 0.3 s is the point of the test: after the tap, Continue has to be there almost
    // at once.
    ASSERT_TRUE(AwaitShown("Continue", 0.3));
    RunFor(0.6);
    LeavePicture("ranked_loss");
    EXPECT_EQ(TextOf("RankPoints"), "-25");
    EXPECT_EQ(TextOf("DemotionText"), QM::Text::Get("STR_RESULTS_SCREEN_DEMOTED"));
    for (const char* explained : {"RankInfo", "Currency"}) {
        Tap(explained);
        RunFor(0.5);
        EXPECT_TRUE(CorvaneTooltip::Instance()->IsVisible()) << explained;
        LeavePicture(std::string("tooltip_") + explained);
        // A tap elsewhere closes the tooltip. Were it still open, the next round would find it
        // visible whatever its own tap did.
        Tap("Vignette");
        RunFor(0.5);
        ASSERT_FALSE(CorvaneTooltip::Instance()->IsVisible());
    }
    Tap("DemotionInfo");
    EXPECT_TRUE(AwaitDialog<DialogDefinition_Guidance>());
    EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(RankedResults, AWonChestGetsRoomBesideWhatIsKnownOfAStrangeAnswer) {
    Play(true);
    // Has to be queued before the results claim their rewards. One result and one item are empty,
    // and the currency is one made up for the test; only its amount of 7 can be checked, as the
    // "+7" on the label.
    Levers().AnswerNextWith("ConsumePendingRewards", R"({"scriptData": {"results": [
        {}, {"rewardItems": [{}, {"currencyType": "seashells", "amountToGive": 7}]}]}})");
    // At first the place beside the reward is held by a filler without a chest's name; the name is
    // there by the time Continue is.
    ASSERT_TRUE(AwaitShown("Filler"));
    EXPECT_EQ(engine::Scenes::FindObject("ChestName"), nullptr);
    ASSERT_TRUE(AwaitShown("Continue"));
    RunFor(0.5);
    LeavePicture("ranked_chest");
    EXPECT_THAT(TextOf("Amount"), testing::StartsWith("+7"));
    EXPECT_EQ(TextOf("ChestName"), CometDefinition::Get("MatchWinBronze").LocalizedName());
    Tap("Continue");
    ASSERT_TRUE(Leaves());
    EXPECT_THAT(PlayerManager::Player().LastMatchRewards->GachaBoxesEarned, testing::SizeIs(1));
    EXPECT_TRUE(PlayerManager::Player().Inventory()->GetCometForMatchWinSlot(0)->isFromMatchRewards);
}

TEST_F(RankedResults, ALearnerWhoseChestNeverComesIsAskedToRestart) {
    // Stands in for the learner's progress, with a save that the test can hold open. It lives on
    // the stack, so its destructor takes the registered pointer back before it would dangle.
    struct Learner : TutorialProgress {
        ~Learner() override { Set(nullptr); }
        bool IsLastSetComplete() const override { return false; }
        bool IsSavePending() const override { return saves; }
        bool saves = true;
    } learner;
    Play(true);
    // Two claims in a row are answered without a result, so the chest is missing from the second
    // answer too.
    for (int claim = 0; claim < 2; ++claim) Levers().AnswerNextWith("ConsumePendingRewards", R"({"scriptData": {}})");
    TutorialProgress::Set(&learner);
    MatchConfiguration(GameManager::Instance()->MatchConfig()).SetIsFtueMatch(true);
    ASSERT_TRUE(AwaitShown("RankPoints"));
    // Eight seconds with the save still pending must bring no dialog. Only after `saves` turns
    // false may the question come, and accepting it has to ask for exactly one reload.
    RunFor(8);
    EXPECT_FALSE(HasDialog()) << "the wait begins once the progress is saved";
    learner.saves = false;
    ASSERT_TRUE(AwaitDialog<DialogDefinition_General>());
    AnswerDialog("STR_ACCEPT");
    EXPECT_TRUE(RunUntil([&] { return !reloads.empty(); }, 2));
    EXPECT_THAT(reloads, testing::ElementsAre("server_requested_reboot"));
}

TEST_F(RankedResults, WithoutAResultThePlayerCanStillGoOn) {
    Play(true);
    ASSERT_TRUE(RunUntil([] { return GameManager::Instance()->IsInResultsState(); }));
    // Play has waited for the results, so they are cleared only now, once the game has reached the
    // state that shows them. Continue must appear without them, and the points must not.
    GameManager::Instance()->ClearMatchResults();
    ASSERT_TRUE(AwaitShown("Continue"));
    EXPECT_EQ(engine::Scenes::FindObject("RankPoints"), nullptr);
}

TEST_F(RankedResults, AFailedClaimLeavesThem) {
    Play(true);
    // The claim is answered with an error. Nobody taps Continue here: the match has to be left
    // without it.
    Levers().FailNext("ConsumePendingRewards", "NOPE");
    EXPECT_TRUE(Leaves());
}

TEST_F(RankedResults, ARefusedClaimLeavesThem) {
    Play(true);
    // This claim is begun ahead of the one from the results and its answer is lost, so it is still
    // open when the game goes on. The player has to get out of the match even then, again without
    // a tap.
    Levers().LoseNextAnswer("ConsumePendingRewards");
    ASSERT_TRUE(
        MatchRewardsClaimProvider::Instance()->StartClaim("MatchPlayed", "", [](bool, const ConsumedRewards*) {}));
    EXPECT_TRUE(Leaves());
}

}  // namespace
