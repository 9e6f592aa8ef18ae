#include "engine/device/stored_settings.h"
#include "game/core/text/text.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/chests/opening/chest_messages.h"
#include "game/meta/quests/model/gifts/daily_login_rewards_provider.h"
#include "game/meta/quests/model/messages.h"
#include "game/meta/quests/ui/gifts/daily_login_rewards_screen.h"
#include "game/meta/quests/ui/gifts/daily_reward_button.h"
#include "game/meta/quests/ui/gifts/login_week.h"
#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/online/requests/request_tracker.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/player_requests.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/widgets/currency/timers/front_end_timer.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "tests/game/client/frontend/front_end_client.h"
#include "tests/game/meta/quests/ui/hand_written.h"

namespace {

// --- What customer service gives

class GiftsOfService : public FrontEndClient {
protected:
    // As the first request of home for them finds them.
    void Leave(const std::string& results) {
        Start();
        Levers().AnswerNextWith("ConsumePendingRewards", R"({"scriptData": {"results": )" + results + "}}");
    }
    // The usual way home would tap the dialog away.
    static void AwaitNews() {
        Await("the news", [] {
            const bool isThere = Find("DLG_Info/Body") != nullptr;
            if (!isThere) GoOn();
            return isThere;
        });
        Wait(0.5);
    }
    static std::string CometWith(int gold) {
        return R"({"instantGachaBoxId": "MatchWinGold", "gachaAwarded": {"currencies": {"softCurrency": )" +
               std::to_string(gold) + R"(}, "units": []}})";
    }
    struct Openings : QM::MessageTarget {
        Openings() { Messaging::AddListener(Messages::OnGachaSequenceEnded, this, &Openings::Note); }
        void Note() { ++count; }
        int count = 0;
    };
};

TEST_F(GiftsOfService, AMessageCardsAndTwoCometsWhichOpenOneAfterTheOther) {
    Leave(R"([{"customMessage": "Sorry for the trouble!", "rewardItems": [{"unitId": "uFootman", "amountToGive": 5}]},
              {"customMessage": "", "rewardItems": [)" +
          CometWith(40) + "," + CometWith(60) + "]}]");
    AwaitNews();
    Step("gift_from_service");
    const std::string said = TextAt("DLG_Info/Body");
    EXPECT_TRUE(said.starts_with("Sorry for the trouble!\n")) << said;
    const std::int64_t gold = Me().GetCurrencyCount(CurrencyType::softCurrency);
    const Openings openings;
    Tap("DLG_Info/Button");
    Await("a comet", [] { return Shown() == "CometScreen"; });
    GoHome();
    Wait(2);
    GoHome();
    EXPECT_EQ(openings.count, 2);
    EXPECT_EQ(Me().GetCurrencyCount(CurrencyType::softCurrency), gold + 100);
}

// A comet that opens while a dialog waits would lie under it, and make room unseen for one that the dialog brings.
TEST_F(GiftsOfService, ACometWaitsUntilHomeHasNothingElseToSay) {
    Leave(R"([{"customMessage": "Hello", "rewardItems": [)" + CometWith(40) + "]}]");
    AwaitNews();
    UIDialogManager::Instance()->EnqueueInfoDialog(true, "A comet has arrived", "Here it is.");
    Tap("DLG_Info/Button");
    Wait(2);
    EXPECT_EQ(Shown(), "HomeScreen");
    Tap("DLG_Info/Button");
    Await("the comet", [] { return Shown() == "CometScreen"; });
}

TEST_F(GiftsOfService, AMessageAloneIsNotShownAndUnknownThingsDoNoHarm) {
    Leave(R"([{"customMessage": "Hello", "rewardItems": []},
              {"customMessage": "Hello", "rewardItems": [{"instantGachaBoxId": "Nothing", "amountToGive": -3}, {}]}])");
    EnterFrontEnd();
    Wait(3);
    EXPECT_EQ(Shown(), "HomeScreen");
}

// It can't be opened, but the server has given what it held.
TEST_F(GiftsOfService, ACometThatThisGameDoesNotKnowIsInTheBalances) {
    Leave(R"([{"customMessage": "Hello", "rewardItems": [{"instantGachaBoxId": "OfTomorrow",
              "gachaAwarded": {"currencies": {"softCurrency": 40}, "units": []}}]}])");
    const auto inventories = [this] {
        return std::ranges::count(Levers().RequestsSeen(), "Player_GetInventory", &server::Levers::SeenRequest::key);
    };
    AwaitNews();
    EXPECT_EQ(inventories(), 2) << "the sign-in's, and one for the gift";
}

// A learner would be given nothing, and so would who comes before the server knows of his last lesson.
TEST_F(GiftsOfService, AreAskedForOnceAndOnlyAfterTheLastLesson) {
    Start();
    struct LastLesson : HandedIn<TutorialProgress> {
        bool IsLastSetComplete() const override { return isComplete; }
        bool IsSavePending() const override { return isSaving; }
        bool isComplete = true, isSaving = true;
    } lesson;
    const auto requests = [this] {
        return std::ranges::count(Levers().RequestsSeen(), "ConsumePendingRewards", &server::Levers::SeenRequest::key);
    };
    EnterFrontEnd();
    for (const bool isComplete : {true, false}) {
        lesson.isComplete = isComplete;
        lesson.isSaving = isComplete;
        Wait(2);
        EXPECT_EQ(requests(), 0) << "complete: " << isComplete;
    }
    lesson.isComplete = true;
    Await("the request", [&] { return requests() > 0; });
    Tap("DeckNavButton");
    Wait(1);
    Tap("HomeNavButton");
    Wait(2);
    EXPECT_EQ(requests(), 1);

    GameServerBackend::Instance()->LogOut();
    Messaging::Dispatch(Messages::OnRequestReloadGame, "settings_logout");
    Await(GameStates::Login);
    EnterFrontEnd();
    Await("the next player's", [&] { return requests() == 2; });
}

// --- The gift of the day

class GiftOfTheDay : public FrontEndClient {
protected:
    void SetUp() override { EnterFrontEnd(); }

    static DailyLoginRewardsProvider& Gifts() { return *DailyLoginRewardsProvider::Instance(); }
    // So many days after the last claim. Today is a Monday.
    static DailyLoginRewardsWeek WeekWith(int daysSinceClaim, int streak) {
        DailyLoginRewardsWeek week;
        week.daysSinceEpochToday = 20'002 / 7 * 7 + 4;
        week.lastClaimDay = week.daysSinceEpochToday - daysSinceClaim;
        week.totalRewardsClaimed = week.rewardsStreak = streak;
        week.rewardsForWeek = {{Pays("softCurrency", 100), Pays("hardCurrency", 5), Pays("softCurrency", 120),
                                Pays("shopShard1", 10), Pays("softCurrency", 150), Pays("hardCurrency", 10),
                                Pays("shopShard3", 5)}};
        week.dailyLoginReward = Pays("softCurrency", 140);
        week.unbrokenStreakReward = 140;
        return week;
    }
    static void Know(const DailyLoginRewardsWeek& week) {
        Gifts().SetDailyLoginRewardsData(week);
        Messaging::Dispatch(Messages::OnDailyLoginRewardsUpdate);
        Wait(0.2);
    }
    static void Open(const DailyLoginRewardsWeek& week) {
        Know(week);
        Tap("Gift/OpenGift/Gift");
        Wait(1.5);
    }
    void FailToTakeItAndTakeIt();
};

// Where the server keeps no answers for a client that missed them.
struct UntrackedGift : GiftOfTheDay {
    void SetUp() override {
        Start();
        Levers().ChangeData("properties",
                            [](services::Json& all) { all["KillSwitches"]["trackedResponsesEnabled"] = false; });
        GiftOfTheDay::SetUp();
    }
};

TEST_F(GiftOfTheDay, CallsFromHomeAndShowsTheWeekThatFollows) {
    Open(WeekWith(1, 2));
    EXPECT_EQ(Shown(), "DailyLoginRewardsScreen");
    EXPECT_EQ(TextAt("DaysInARow"), "3");
    EXPECT_EQ(TextAt("Today/Factor"), "x1.4");
    EXPECT_TRUE(Find("Yesterday/Taken"));
    EXPECT_EQ(TextAt("Coming1/Amount"), "x8") << "Tuesday's 5 gems, 1.6 times";
    EXPECT_EQ(TextAt("Coming6/Weekday"), "Sunday");
    EXPECT_EQ(TextAt("Coming6/Streak"), "Max");
    EXPECT_FALSE(Find("Leave")) << "whoever closes it takes the gift";

    const engine::Vec2 tuesday = MiddleOf(At("Coming1"));
    Finger(engine::TouchPhase::Began, tuesday);
    Wait(0.12);  // it has grown by then
    Finger(engine::TouchPhase::Ended, tuesday);
    Wait(0.5);
    EXPECT_TRUE(CorvaneTooltip::Instance()->IsVisible()) << "what it brings";
}

void GiftOfTheDay::FailToTakeItAndTakeIt() {
    const RewardItem gift = *Gifts().DailyLoginReward();
    const auto held = [&] { return Me().GetCurrencyCount(CurrencyHelper::Find(gift.CurrencyType()).value()); };
    const std::int64_t before = held();
    EXPECT_EQ(TextAt("OpenGift/Waiting/Amount"), "1");
    Levers().FailNext("DailyLoginRewards_ClaimReward", "SERVER_ERROR");
    Tap("Gift/OpenGift/Gift");
    Tap("Today/Take");
    Await("the error", [] { return Dialog() == "DLG_Info"; });
    EXPECT_THAT(DialogText(), testing::HasSubstr(QM::Text::Get("STR_DIALOG_NOT_SAVED_BODY")));
    Tap("DLG_Info/Button");
    Tap("Leave");
    Wait(1.5);
    EXPECT_EQ(held(), before);

    Tap("Gift/OpenGift/Gift");
    Tap("Today/Take");
    bool showsTaken = false;
    const auto look = [&] { showsTaken |= !Gifts().IsRewardAvailable() && Find("OpenGift/Waiting"); };
    Await("home", [&] { return look(), Shown() == "HomeScreen"; });
    for (int frame = 0; frame < 45; ++frame, look()) Frame();
    EXPECT_FALSE(showsTaken) << "the badge of a gift that is taken, for a frame";
    EXPECT_EQ(held(), before + gift.AmountToGive());
    EXPECT_FALSE(Gifts().IsRewardAvailable());
    EXPECT_FALSE(Find("OpenGift/Waiting"));
}

TEST_F(GiftOfTheDay, IsTakenOnceAndAFailedClaimCanBeLeftOrTriedAgain) {
    FailToTakeItAndTakeIt();
}

TEST_F(UntrackedGift, IsTakenOnceAndAFailedClaimCanBeLeftOrTriedAgain) {
    ASSERT_FALSE(TrackedResponsesProvider::Instance()->ResponseTrackingEnabled());
    FailToTakeItAndTakeIt();
}

TEST_F(GiftOfTheDay, IsShownAtHomeWhenItsAnswerIsLostForLong) {
    const RewardItem gift = *Gifts().DailyLoginReward();
    const auto held = [&] { return Me().GetCurrencyCount(CurrencyHelper::Find(gift.CurrencyType()).value()); };
    const std::int64_t before = held();
    Levers().LoseNextAnswer("DailyLoginRewards_ClaimReward");
    for (int list = 0; list < 2; ++list) Levers().LoseNextAnswer("TrackedResponses_GetPending");
    Tap("Gift/OpenGift/Gift");
    Tap("Today/Take");
    Await("the news of it", [] {
        TapIfInReach("DLG_FullScreenStorePack/Close");  // an offer may come first
        return Dialog() == "DLG_TrackedResponseRecovery";
    });
    Wait(0.5);
    Step("gift_of_lost_answer");
    GoHome();
    EXPECT_EQ(held(), before + gift.AmountToGive());
}

// A week that was asked for before the claim, and never came, ends the wait for both.
TEST_F(GiftOfTheDay, ReachesWhoIsHomeBeforeItsAnswer) {
    const RewardItem gift = *Gifts().DailyLoginReward();
    const auto held = [&] { return Me().GetCurrencyCount(CurrencyHelper::Find(gift.CurrencyType()).value()); };
    const std::int64_t before = held();
    Levers().DelayNext("DailyLoginRewards_GetRewardData", 12'000);
    Gifts().FetchDailyLoginRewardsData();
    Wait(2);
    Tap("Gift/OpenGift/Gift");
    Tap("Today/Take");
    Tap("Leave");
    Await("home", [] { return Shown() == "HomeScreen" && !ScreenManager::Instance()->IsActiveTransition(); });
    EXPECT_EQ(held(), before);
    Wait(5);
    EXPECT_EQ(held(), before + gift.AmountToGive());
}

// On another device, or by a claim whose answer was lost.
TEST_F(GiftOfTheDay, IsLeftWhenItWasTakenAlready) {
    Tap("Gift/OpenGift/Gift");
    Wait(1.5);
    GSRequestTracker::Send(DailyLoginRewards_ClaimRewardRequest(false), {});
    Wait(1);
    Tap("Today/Take");
    Await("home", [] { return Shown() == "HomeScreen"; });
    EXPECT_FALSE(Gifts().IsRewardAvailable());
}

TEST_F(GiftOfTheDay, TheNextComesAtMidnightWhileOneWaitsForIt) {
    Tap("Gift/OpenGift/Gift");
    for (int streak = 1; streak <= 2; ++streak) {
        Tap("Today/Take");
        Await("home", [] { return Shown() == "HomeScreen"; });
        Show("DailyLoginRewardsScreen");
        EXPECT_TRUE(Find("Today/Taken"));
        EXPECT_EQ(Gifts().RewardsStreak(), streak);
        const auto left = At("Today/Taken/TimeLeft").GetComponent<FrontEndTimer>()->RemainingTime();
        Levers().MoveClock(std::chrono::duration_cast<std::chrono::milliseconds>(left).count() - 1000);
        GSRequestTracker::Send(Player_ValidateLevelRequest());  // any answer tells the time
        Await("the next gift", [] { return Find("Today/Take") != nullptr; });
    }
}

TEST_F(GiftOfTheDay, AfterAMissedDayTheStreakHasAPrice) {
    Open(WeekWith(3, 4));
    EXPECT_EQ(TextAt("Again/Amount"), "x100");
    EXPECT_EQ(TextAt("Again/Factor"), "x1");
    EXPECT_EQ(TextAt("Keep/Amount"), "x140");
    EXPECT_TRUE(TextAt("Keep/Price").ends_with(" " + std::to_string(LoginWeek::RestorePrice(4))));
    EXPECT_FALSE(Find("Today"));
    Tap("Leave");
    Wait(1.5);
    EXPECT_EQ(Shown(), "HomeScreen");
    Open(WeekWith(1, 1));
    EXPECT_TRUE(Find("Yesterday/Taken")) << "the streak that broke has ended";
}

TEST_F(GiftOfTheDay, AStreakThatBrokeIsKeptForItsPriceAlone) {
    const auto gems = [] { return Me().GetCurrencyCount(CurrencyType::hardCurrency); };
    GachaManager::Dev_AwardCurrency(CurrencyType::hardCurrency, 500);
    Await("the gems", [&] { return gems() >= 500; });
    Tap("Gift/OpenGift/Gift");
    Tap("Today/Take");
    Await("home", [] { return Shown() == "HomeScreen"; });
    Levers().MoveClock(2 * 24 * 3'600'000);
    GSRequestTracker::Send(Player_ValidateLevelRequest());  // any answer tells the time
    Await("the next gift", [] { return Gifts().IsRewardAvailable(); });

    const std::int64_t before = gems();
    Tap("Gift/OpenGift/Gift");
    Levers().FailNext("DailyLoginRewards_PayForRestore", "SERVER_ERROR");
    Tap("Keep/Take");
    Tap("DLG_General/First");  // it says so
    EXPECT_EQ(gems(), before) << "nothing was bought";
    EXPECT_EQ(Gifts().RewardsStreak(), 1);
    const bool givesGems = Gifts().DailyLoginReward()->CurrencyType() == "hardCurrency";
    const std::int64_t after = before - LoginWeek::RestorePrice(1) + (givesGems ? Gifts().UnbrokenStreakReward() : 0);
    Tap("Keep/Take");
    Await("home", [] { return Shown() == "HomeScreen"; });
    Wait(5);
    EXPECT_EQ(Gifts().RewardsStreak(), 2);
    EXPECT_EQ(gems(), after);
    GameServerBackend::Instance()->RefreshPlayerDetails();
    Wait(1);
    EXPECT_EQ(gems(), after) << "as the server counts them";
}

TEST_F(GiftOfTheDay, ALinkMayLeadThereBeforeTheWeekIsKnown) {
    Gifts().SetDailyLoginRewardsData({});
    Levers().DelayNext("DailyLoginRewards_GetRewardData", 4000);
    Show("DailyLoginRewardsScreen");
    EXPECT_TRUE(Find("Waiting") && FindInReach("Leave"));
    Await("the week", [] { return Find("Today") != nullptr; });
    Know(WeekWith(0, 1));
    EXPECT_TRUE(Find("Today/Taken"));
    EXPECT_FALSE(Find("Yesterday")) << "today was the very first";
}

TEST_F(GiftOfTheDay, NumbersOutsideTheListsMeanTheNearestEntry) {
    EXPECT_EQ(LoginWeek::GetStreakMultiplierIndex(-1), 0);
    EXPECT_EQ(LoginWeek::GetStreakMultiplierIndex(1000), 6);
    EXPECT_EQ(LoginWeek::RestorePrice(1000), LoginWeek::RestorePrice(6));
    EXPECT_EQ(LoginWeek::GetISOWeekdayFromDaysSinceEpoch(0), 4);
    EXPECT_EQ(LoginWeek::GetISOWeekdayFromDaysSinceEpoch(3), 7);
    EXPECT_EQ(LoginWeek::GetISOWeekdayFromDaysSinceEpoch(4), 1);
}

}  // namespace
