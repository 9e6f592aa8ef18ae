/*
 * Plays the victory rewards through the client: points fill a row of slots, and full slots are
 * claimed from the home panel or from the reward screen. Some tests write the row straight into
 * the player's data with SetRow and watch how it is shown. Others call Start, OfferQuickRewards
 * and EnterFrontEnd in this order and then win three matches, so that the server knows the slots
 * as well. Those are the ones that can claim, lose an answer, kill the client, change the season
 * or buy the pass.
 */
#include "engine/canvas/scroll_view.h"
#include "game/frontend/pages/messages.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_controller.h"
#include "game/meta/chests/ui/previews/gacha_details_tooltip.h"
#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/meta/progression/ui/victory/victory_panel.h"
#include "game/meta/progression/ui/victory/victory_screen.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "tests/game/client/frontend/front_end_client.h"

namespace {

class VictoryRewardsAtHome : public FrontEndClient {
protected:
    using State = VictoryRewardsPanel::DisplayState;

    static VictoryRewardsPanel& Panel() { return The<VictoryRewardsPanel>(); }
    // The text may carry white colour tags, which would get in the way of comparing it. One
    // opening and one closing tag are cut out where present, so "<color=#ffffff>8</color>/10"
    // reads "8/10".
    static std::string Points() {
        std::string text = TextAt("Victory/Points");
        for (const char* tag : {"<color=#ffffff>", "</color>"}) {
            if (const auto place = text.find(tag); place != std::string::npos) text.erase(place, std::strlen(tag));
        }
        return text;
    }
    // Replaces the whole row with new slots that have nothing but their progress set, so whatever
    // an earlier row held, such as availableAt, is gone.
    static void SetRow(std::vector<int> progress) {
        std::vector<VictoryRewardsSlot> row(progress.size());
        for (std::size_t place = 0; place < row.size(); ++place) row[place].progress = progress[place];
        Me().UpdateVictoryRewardsSlots(row);
    }
    // Lowers the price of a slot to 3 points and drops the cooldown, so that one won match is
    // enough and its slot can be claimed at once. Called after Start and before EnterFrontEnd,
    // also when the client is started a second time.
    void OfferQuickRewards() {
        Levers().ChangeData("properties", [](services::Json& data) {
            data["VictoryChestSettings"]["victoryPointRequirement"] = 3;
            data["VictoryChestSettings"]["chestCooldown"] = 0;
        });
        Levers().ChangeData("new_player", [](services::Json& data) { data["currencies"]["hardCurrency"] = 1000; });
    }
    // Counts on the requirement of 3 from OfferQuickRewards.
    void WinThreeMatches() {  // each fills a slot
        for (int match = 0; match < 3; ++match) {
            EnterBattle();
            GameManager::Instance()->GetMatchController()->EndMatch(true, "3");
            Await(GameStates::GameResults);
            GoHome();
        }
    }
    // Being active is not enough, as the screen may still be moving in. The lanes are used only
    // after the transition and another 1.5 s.
    static void AwaitScreen() {
        Await("the victory rewards", [] {
            return ScreenManager::Instance()->IsScreenActive<VictoryRewardProgressionScreen>() &&
                   !ScreenManager::Instance()->IsActiveTransition();
        });
        Wait(1.5);
    }
};

TEST_F(VictoryRewardsAtHome, ThreePointsMoreThanEightFillASlotAndBeginTheNext) {
    EnterFrontEnd();
    // The first row is what the player has seen, the second what the match has made of it: 8 + 3 =
    // 11, of which 10 fill the first slot and 1 goes into the next.
    SetRow({8, 0, 0});
    SetRow({10, 1, 0});
    Panel().PerformFullRefresh();  // as when home comes up
    // The data already says 10 and 1, but the panel holds on to the old 8 until the message lets
    // it count up.
    EXPECT_EQ(Points(), "8/10");
    Messaging::Dispatch(Messages::OnVictoryPointsGained);
    std::vector<std::string> seen;
    // Looks at the text before each frame for 3 s and keeps it only when it differs from the last
    // one kept. The list is therefore the exact sequence shown, and a "0/10" between the two slots
    // would fail the test.
    for (double passed = 0; passed < 3; passed += c_frame) {
        if (seen.empty() || seen.back() != Points()) seen.push_back(Points());
        Frame();
    }
    EXPECT_THAT(seen, testing::ElementsAre("8/10", "9/10", "10/10", "1/10"));
    EXPECT_EQ(Panel().State(), State::Claimable);
    Messaging::Dispatch(Messages::OnVictoryPointsGained);
    Wait(1.5);
    EXPECT_EQ(Points(), "1/10") << "they are shown once";
}

TEST_F(VictoryRewardsAtHome, AMatchFillsThemAndEachIsPaidOnceWhateverGetsLost) {
    Start();
    OfferQuickRewards();
    EnterFrontEnd();
    WinThreeMatches();
    Await("the reward", [] { return Panel().State() == State::Claimable; });
    Tap("Victory/Ready");
    Await("the comet", [] { return Shown() == "CometScreen"; });  // the last slot's
    GoHome();
    ASSERT_EQ(Me().TotalClaimableSlots(), 2);

    // Taken after the comet, so that the 50 expected below belong to the lane's claim alone.
    const std::int64_t gold = Me().GetCurrencyCount(CurrencyType::softCurrency);
    Levers().LoseNextAnswer("VictoryRewards_ClaimAttachedReward");
    ScreenManager::Instance()->Show<VictoryRewardProgressionScreen>();
    AwaitScreen();
    The<VictoryRewardLanes>().Lanes().front()->OnClaimButtonClicked(false);
    // Leaves the screen while the claim is still open; the gold has to arrive without it.
    Show("DeckScreen");
    Await("the gold", [&] { return Me().GetCurrencyCount(CurrencyType::softCurrency) == gold + 50; });
    GoHome();
    // Time enough for a repeated claim to pay again: the gold must stay at 50 more, and one of the
    // two slots must be left.
    Wait(3);
    EXPECT_EQ(Me().GetCurrencyCount(CurrencyType::softCurrency), gold + 50);
    EXPECT_EQ(Me().TotalClaimableSlots(), 1);
}

// The server has paid, and the client never heard of it.
TEST_F(VictoryRewardsAtHome, AClientThatIsKilledDuringAClaimShowsTheRewardLater) {
    Start();
    OfferQuickRewards();
    EnterFrontEnd();
    WinThreeMatches();
    const std::int64_t gold = Me().GetCurrencyCount(CurrencyType::softCurrency);
    ScreenManager::Instance()->Show<VictoryRewardProgressionScreen>();
    AwaitScreen();
    Levers().LoseNextAnswer("VictoryRewards_ClaimAttachedReward");
    The<VictoryRewardLanes>().Lanes().front()->OnClaimButtonClicked(false);
    // Lets the claim reach the server before the client dies. After the restart the reward is
    // announced and shown, yet the gold has grown by 50 only once and two of the three slots
    // remain.
    Wait(1);
    Kill();
    Start();
    OfferQuickRewards();
    EnterFrontEnd();
    Await("the news of it", [] { return Dialog() == "DLG_General"; });
    Tap("DLG_General/First");
    Await("the reward", [] { return Dialog() == "DLG_RewardSuccess"; });
    GoHome();
    EXPECT_EQ(Me().GetCurrencyCount(CurrencyType::softCurrency), gold + 50);
    EXPECT_EQ(Me().TotalClaimableSlots(), 2);
}

TEST_F(VictoryRewardsAtHome, ANewSeasonBeginsTheRowAnewWhileOneLooksAtIt) {
    Start();
    OfferQuickRewards();
    EnterFrontEnd();
    WinThreeMatches();
    ScreenManager::Instance()->Show<VictoryRewardProgressionScreen>();
    AwaitScreen();
    const int ended = SeasonsProvider::Instance()->ActiveSeasonId();
    // 28 days are 2,419,200,000 ms, more than a 32-bit int can hold, so the product has to start
    // as a 64-bit number.
    Levers().MoveClock(std::int64_t{28} * 24 * 3600 * 1000);
    AwardRankPoints(1);  // any answer tells the time
    Await("the new season", [] { return Dialog() == "DLG_General"; });
    EXPECT_EQ(SeasonsProvider::Instance()->ActiveSeasonId(), ended + 1);
    Tap("DLG_General/First");
    AwaitScreen();
    EXPECT_EQ(Me().TotalClaimableSlots(), 0);
    EXPECT_EQ(Dialog(), "") << "it is told once";
}

TEST_F(VictoryRewardsAtHome, ACooldownThatEndsInViewOpensTheClaim) {
    EnterFrontEnd();
    // SetRow comes first because it makes new slots; the time is then written into the full one
    // and the row handed over again.
    const auto coolDown = [](int milliseconds) {
        SetRow({10, 0});
        std::vector<VictoryRewardsSlot> row = Me().VictoryRewardsSlots();
        row.front().availableAt = ServerTime::UnixMillisecondsNow() + milliseconds;
        Me().UpdateVictoryRewardsSlots(row);
    };
    coolDown(4000);
    Panel().PerformFullRefresh();
    EXPECT_EQ(Panel().State(), State::Pending);
    EXPECT_EQ(TextAt("Cooling/NextNumberText"), "0") << "the one that the countdown is for";
    // One second longer than the cooldown, with no refresh called from here: the panel has to
    // notice the end by itself.
    Wait(5);
    EXPECT_EQ(Panel().State(), State::Claimable);

    // Twice as long as before, since AwaitScreen alone takes more than 1.5 s and the claim must
    // still be closed when it returns.
    coolDown(8000);
    ScreenManager::Instance()->Show<VictoryRewardProgressionScreen>();
    AwaitScreen();
    // Looks up lane and button anew on each call, and a missing button counts as one that can't be
    // pressed.
    const auto canClaim = [] {
        const auto& lane = The<VictoryRewardLanes>().Lanes().front();
        const auto* const button = lane->FreeSegment().sceneObject().GetComponentBelow<UIButton_Cor_New>();
        return button && button->Interactable();
    };
    EXPECT_FALSE(canClaim());
    Await("the claim", canClaim);
}

TEST_F(VictoryRewardsAtHome, ADoubleClickExplainsOneUntilItSlidesAway) {
    EnterFrontEnd();
    Show("VictoryRewardProgressionScreen");
    const auto isExplained = [] {
        return CorvaneTooltip::Instance()->IsVisible() || GachaDetailsTooltip::Instance()->IsVisible();
    };
    for (const char* kind : {"Lanes/Currency", "Lanes/Chest"}) {
        // Measured anew for each kind, as the round before has pushed the lanes aside.
        const engine::Vec2 reward = MiddleOf(At(kind));
        // The second touch begins about 0.22 s after the first, at the same point.
        for (int click = 0; click < 2; ++click) {
            Finger(engine::TouchPhase::Began, reward);
            Wait(0.12);  // it has grown by then
            Finger(engine::TouchPhase::Ended, reward);
            Wait(0.1);
        }
        Wait(0.5);
        EXPECT_TRUE(isExplained()) << kind;
        // Moves the lanes without a finger, so it is the sliding that has to close the tooltip and
        // not another touch.
        At("Lanes").GetComponent<engine::ScrollView>()->SetVelocity({-100, 0});
        Wait(0.5);
        EXPECT_FALSE(isExplained()) << kind;
    }
}

TEST_F(VictoryRewardsAtHome, ThePassIsBoughtThereAndOpensItsSide) {
    Start();
    OfferQuickRewards();
    EnterFrontEnd();
    WinThreeMatches();
    Wait(5);
    ScreenManager::Instance()->Show<VictoryRewardProgressionScreen>();
    AwaitScreen();
    EXPECT_EQ(Me().TotalClaimableSlots(), 3);
    Tap("Offer/Buy");
    Await("the pass", [] { return SeasonsProvider::Instance()->IsLocalPlayerVipOfCurrentSeason(); });
    Await("the congratulations", [] { return Dialog() == "DLG_PurchaseSuccess_VipPass"; });
    Wait(1);
    PressEscape();
    EXPECT_EQ(Find("Offer/Buy"), nullptr);
    // The three full slots now have a second reward each on the side of the pass: 3 + 3 = 6.
    EXPECT_EQ(Me().TotalClaimableSlots(), 6);
}

}  // namespace
