#include "engine/base/work_done.h"
#include "game/core/messages/application_messages.h"
#include "game/meta/progression/ui/dialogs/definitions.h"
#include "game/meta/progression/ui/ladder/tier_progression_screen.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/ui/text/tag.h"
#include "game/widgets/currency/timers/time_left.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "server/store/database.h"
#include "tests/game/client/frontend/front_end_client.h"

namespace {

class OnTheRoad : public FrontEndClient {
protected:
    void SetUp() override { EnterFrontEnd(); }

    static TierProgressionScreen& Ladder() {
        return *ScreenManager::Instance()->GetLoadedScreenByType<TierProgressionScreen>();
    }
    static bool IsOpen() { return ScreenManager::Instance()->IsScreenActive<TierProgressionScreen>(); }
    static void Open() {
        Tap("HomeScreen/Ladder");
        Await("the ladder", IsOpen);
        Wait(1);
    }
    static TierRewardPip& Reward(const std::string& id) {
        for (TierRewardPip* const pip : engine::Scenes::FindAll<TierRewardPip>()) {
            if (pip->RovorodRewardItem() && pip->RovorodRewardItem()->rewardId == id) return *pip;
        }
        throw engine::Error("no reward " + id);
    }
    std::int64_t ServerGold() {
        server::Database database(ServerDatabase());
        return database.First("SELECT amount FROM balances WHERE currency = 'softCurrency'")->Int(0);
    }
    // As the way home from a match that led from one realm to the other.
    void ArriveWithAChange(int from, int to) {
        const int points = to == 1 ? 350 : 500;
        if (Me().RankPoints() != points) AwardRankPoints(points - Me().RankPoints());
        Me().SetPendingTierChange(to - from);
        EXPECT_EQ(Me().Tier(), from);
        TierProgressionScreen::ShowTierChange(from, to, to > from, StackInteraction::PushOnto);
        Await("the animation", [] { return IsOpen() && Ladder().IsShowingTierChange(); });
    }
    static void ExpectTheNewTier() {
        EXPECT_EQ(PointerInputModule_QM::BlockedBy(), "");
        EXPECT_EQ(Me().Tier(), Me().ActualTier());
    }
};

TEST_F(OnTheRoad, ARewardIsClaimedWhereItStandsAndFoundInTheDeck) {
    AwardRankPoints(250);  // the second realm, whose first reward is a new card
    EXPECT_TRUE(Find("Realms/Waiting"));
    Open();
    EXPECT_TRUE(Reward("realm2_600").Locked());
    const std::int64_t gold = Me().GetCurrencyCount(CurrencyType::softCurrency);
    Reward("realm1_400").OnClicked();
    Await("the gold", [&] { return Me().GetCurrencyCount(CurrencyType::softCurrency) == gold + 100; });
    EXPECT_TRUE(Reward("realm1_400").Claimed());
    const int copies = Me().GetUnitOrDefault("uGunner").levelProgress;
    for (int tap = 0; tap < 2; ++tap) {  // the second only shows the card
        Reward("realm1_300").OnClicked();
        Wait(2);
        EXPECT_EQ(Me().GetUnitOrDefault("uGunner").levelProgress, copies + 8);
        PressEscape();
    }
    Restart();
    EnterFrontEnd();
    Open();
    EXPECT_TRUE(Reward("realm1_300").Claimed());
}

// Whatever gets lost, it is paid once, and in the end the ladder shows what the server holds.
TEST_F(OnTheRoad, ALostClaimIsPaidOnce) {
    AwardRankPoints(2700);
    Await("the season's entry", [] { return SeasonsProvider::Instance()->CurrentSeasonEntry() != nullptr; });
    SeasonsProvider::Instance()->SetShouldShowWelcomeToSeasonsTransition(false);
    const std::tuple<const char*, const char*, int> claims[] = {{"realm1_400", "Player_ClaimRovorodReward", 100},
                                                                {"silver_2800", "Seasons_ClaimLeagueReward", 600}};
    for (const auto& [id, request, amount] : claims) {
        for (const bool answerOnly : {false, true}) {
            SCOPED_TRACE(std::string(id) + (answerOnly ? ": the answer" : ": the request"));
            Open();
            const std::int64_t gold = Me().GetCurrencyCount(CurrencyType::softCurrency);
            const bool wasClaimed = Reward(id).Claimed();
            if (answerOnly) {
                Levers().LoseNextAnswer(request);
            } else {
                Levers().LoseNextRequest(request);
            }
            Reward(id).OnClicked();
            Wait(25);
            GoHome();
            Wait(2);
            const std::int64_t gained = Me().GetCurrencyCount(CurrencyType::softCurrency) - gold;
            EXPECT_EQ(gained, answerOnly && !wasClaimed ? amount : 0);
            EXPECT_EQ(gained > 0, ServerGold() - gold > 0);
        }
    }
}

// The server has paid, and the client never heard of it.
TEST_F(OnTheRoad, AClientThatIsKilledDuringAClaimShowsTheRewardLater) {
    AwardRankPoints(250);
    Open();
    const std::int64_t gold = Me().GetCurrencyCount(CurrencyType::softCurrency);
    Levers().LoseNextAnswer("Player_ClaimRovorodReward");
    Reward("realm1_400").OnClicked();
    Await("the payment", [&] { return ServerGold() == gold + 100; });
    Kill();
    EnterFrontEnd();
    Await("the news of it", [] { return Dialog() == "DLG_TrackedResponseRecovery"; });
    GoHome();
    EXPECT_EQ(Me().GetCurrencyCount(CurrencyType::softCurrency), gold + 100);
    Open();
    EXPECT_TRUE(Reward("realm1_400").Claimed());
}

TEST_F(OnTheRoad, ASeasonThatEndsInViewIsToldOnceAndItsLeaguesRewardsComeBack) {
    AwardRankPoints(2700);
    Await("the season's entry", [] { return SeasonsProvider::Instance()->CurrentSeasonEntry() != nullptr; });
    SeasonsProvider::Instance()->SetShouldShowWelcomeToSeasonsTransition(false);
    Open();
    Reward("silver_2800").OnClicked();
    Await("the claim", [] { return Reward("silver_2800").Claimed(); });
    Levers().MoveClock(std::int64_t{28} * 24 * 3600 * 1000);
    AwardRankPoints(1);  // any answer tells the time
    Await(
        "the new season", [] { return Dialog() == "DLG_NewSeasonTransition"; }, 120);
    Wait(1);
    EXPECT_EQ(TextAt("Last/LastName"), "Silver League");
    PressEscape();  // or its button
    Await("home", [] { return Shown() == "HomeScreen" && !ScreenManager::Instance()->IsActiveTransition(); });
    Open();
    EXPECT_EQ(Dialog(), "");
    EXPECT_FALSE(Reward("silver_2800").Claimed());
}

TEST_F(OnTheRoad, AtRestItWritesOnlyItsCountdown) {
    Open();
    Wait(2);
    const engine::WorkDone before = engine::WorkDone::SoFar();
    Wait(0.5);
    EXPECT_EQ(engine::WorkDone::Since(before), engine::WorkDone{});
}

// A link, a reload, or nothing at all ends it, at any moment.
TEST_F(OnTheRoad, AChangeOfTierCountsHoweverItsAnimationEnds) {
    for (const auto& [from, to] : {std::pair(1, 2), std::pair(2, 1)}) {
        SCOPED_TRACE("to realm " + std::to_string(to));
        for (const double seconds : {0.0, 0.7, 1.5, 2.2}) {
            SCOPED_TRACE(seconds);
            ArriveWithAChange(from, to);
            Wait(seconds);
            EXPECT_TRUE(Ladder().IsShowingTierChange());
            EXPECT_NE(PointerInputModule_QM::BlockedBy(), "");
            ScreenManager::Instance()->Show("DeckScreen");
            Await("the deck", [] { return Shown() == "DeckScreen"; });
            Wait(1);
            ExpectTheNewTier();
            Show("HomeScreen");
        }
        for (const double seconds : {0.0, 1.5}) {
            SCOPED_TRACE("reloaded after " + std::to_string(seconds));
            ArriveWithAChange(from, to);
            Wait(seconds);
            Messaging::Dispatch(Messages::OnRequestReloadGame, "test");
            Wait(1);
            EnterFrontEnd();
            ExpectTheNewTier();
        }
        ArriveWithAChange(from, to);
        Levers().SetOffline(true);
        Await("the end", [] { return !Ladder().IsShowingTierChange(); });
        Levers().SetOffline(false);
        ExpectTheNewTier();
        EXPECT_FALSE(Ladder().EntryOf(to)->IsLocked());
        EXPECT_TRUE(Ladder().EntryOf(to + 1)->IsLocked());
        GoHome();
    }
    ArriveWithAChange(1, 2);
    Kill();
    EnterFrontEnd();
    ExpectTheNewTier();
}

TEST_F(OnTheRoad, ADemotionLocksTheTierAndThenScrolls) {
    AwardRankPoints(500 - Me().RankPoints());
    AwardRankPoints(-150);
    Me().SetPendingTierChange(-1);
    TierProgressionScreen::ShowTierChange(2, 1, false, StackInteraction::PushOnto);
    Await("the animation", [] { return IsOpen() && Ladder().IsShowingTierChange(); });
    const auto middle = [](int tier) { return MiddleOf(Ladder().EntryOf(tier)->sceneObject()).x; };
    Wait(0.4);  // it slides in
    const float before = middle(2);
    Wait(0.6);
    EXPECT_EQ(middle(2), before);
    Await("the end", [] { return !Ladder().IsShowingTierChange(); });
    EXPECT_GT(middle(2), before);
    ExpectTheNewTier();
}

TEST_F(OnTheRoad, TheBarIsFullUpToThePlayerAndTheFlagFliesOnce) {
    AwardRankPoints(150);  // 350: between the rewards at 300 and 400
    for (int show = 0; show < 2; ++show) {
        Open();
        TierRewardsProgressBar& bar = *Ladder().sceneObject().GetComponentBelow<TierRewardsProgressBar>();
        bar.CreateBarSegments();  // once more, as when points come
        const auto& segments = bar.Segments();
        for (const auto& segment : segments) EXPECT_GT(segment->Root().GetRect().width, 0);
        constexpr std::size_t c_ofTraining = 3;  // one after each battle
        const auto fill = [&](std::size_t place) {
            place += c_ofTraining;
            const engine::RectTransform& root = segments[place]->Root();
            return engine::RectTransform::Of(*root.sceneObject().FindChild("Fill"))->GetRect().width /
                   root.GetRect().width;
        };
        EXPECT_FLOAT_EQ(fill(0), 1);  // from the training's end
        EXPECT_FLOAT_EQ(fill(1), 0.5f);
        EXPECT_FLOAT_EQ(fill(2), 0);
        EXPECT_EQ(FindAll("Flag").size(), 1u);
        EXPECT_EQ(TextAt("Flag/Number"), "350");
        Tap("Titles/OwnPoints");
        EXPECT_TRUE(CorvaneTooltip::Instance()->IsVisible()) << "what they are";
        PressEscape();
        PressEscape();
    }
}

TEST_F(OnTheRoad, NoRewardCoversAnother) {
    Open();
    std::map<const engine::Transform*, std::map<float, std::string>> rows;
    for (const TierRewardPip* const pip : engine::Scenes::FindAll<TierRewardPip>()) {
        if (!pip->RovorodRewardItem()) continue;
        const auto& place = *engine::RectTransform::Of(pip->sceneObject());
        auto& row = rows[pip->transform().Parent()];
        const std::string& id = pip->RovorodRewardItem()->rewardId;
        for (const auto& [x, other] : row) {
            EXPECT_GE(std::abs(place.AnchoredPosition().x - x), place.GetRect().width) << id << " and " << other;
        }
        row[place.AnchoredPosition().x] = id;
    }
    EXPECT_GT(rows.size(), 5u);
}

TEST_F(OnTheRoad, TheFlagFliesWhereverThePointsLead) {
    SeasonsProvider& seasons = *SeasonsProvider::Instance();
    for (const bool hasSeason : {true, false}) {
        if (!hasSeason) {
            Levers().AnswerNextWith("Seasons_GetCurrentSeason", R"({"scriptData": {}})");
            seasons.FetchNow(true, true);
            Await("no season", [&] { return !seasons.HasActiveSeason(); });
        }
        for (const int points : {200, 350, 1700, 2500, 2900, 4000, 4150, CurrentLadder().FinalRankPointsMax()}) {
            SCOPED_TRACE(std::to_string(points) + (hasSeason ? "" : ", without a season"));
            if (points != Me().RankPoints()) AwardRankPoints(points - Me().RankPoints());
            Wait(1);
            seasons.SetShouldShowWelcomeToSeasonsTransition(false);
            Open();
            ASSERT_EQ(FindAll("Flag").size(), 1u);
            EXPECT_EQ(At("Flag/Number").GetComponent<UIText>()->Text(), std::to_string(points));
            const engine::Rect flag = engine::RectTransform::Of(At("Flag"))->WorldRect();
            for (const TierRewardPip* const pip : engine::Scenes::FindAll<TierRewardPip>()) {
                if (!pip->RovorodRewardItem()) continue;
                const auto place = [&](const char* part) {
                    return engine::RectTransform::Of(*pip->sceneObject().FindChild(part))->WorldRect();
                };
                EXPECT_GT(place("Panel").y, flag.YMax()) << "it covers no reward";
                EXPECT_LT(place("Points").YMax(), flag.y);
            }
            const bool isBeyondAll = points > (hasSeason ? 4100 : 2700);
            const auto isAim = [](const engine::SceneObject* icon) {
                return icon->GetComponentAbove<TierRewardPip>() != nullptr;
            };
            EXPECT_EQ(std::ranges::count_if(FindAll("Trophy"), isAim), isBeyondAll ? 0 : 1) << "what to aim at next";
            GoHome();
        }
    }
}

TEST_F(OnTheRoad, ANewSeasonIsNamedAlsoToWhoIsInNoLeague) {
    Open();
    const auto ofLeague = [](const char* label) {
        return FindAll(label).back()->GetComponent<engine::TextLabel>()->Text();
    };
    const std::string season = ofLeague("TierTitle");
    const auto left = TimeUntil(*SeasonsProvider::Instance()->GetActiveSeason()->EndDate()).value();
    Levers().MoveClock(std::chrono::ceil<std::chrono::milliseconds>(left).count() + 1000);
    AwardRankPoints(1);  // any answer tells the time
    Await(
        "the new season", [&] { return ofLeague("TierTitle") != season; }, 120);
    Wait(1);
    EXPECT_EQ(ofLeague("SeasonEnd"), "4 weeks");
}

TEST_F(OnTheRoad, ALearnerIsShownTheNextCardAndTheTrainingsOwnRewards) {
    AwardRankPoints(50);  // the next reward is a card
    const auto frameOf = [](const TierRewardPip& pip) {
        return pip.sceneObject().FindChild("Panel/Frame")->IsActive();
    };
    Open();
    EXPECT_FALSE(frameOf(Reward("realm1_300")));
    GoHome();

    const UnfinishedTutorial learner;
    const std::string season = std::to_string(SeasonsProvider::Instance()->ActiveSeasonId());
    Levers().AnswerNextWith("GetCombinedRovorodRewardDefinitions",
                            R"({"scriptData": {"seasonIndex": )" + season + R"(, "results": [
        {"tierIndex": 0, "rewards": [{"rewardId": "first", "rankPointsRequired": 50, "amountToGive": 10, "currencyType": "softCurrency"}]},
        {"tierIndex": 1, "rewards": [{"rewardId": "realm1_300", "rankPointsRequired": 300, "amountToGive": 8, "unitId": "uGunner"}]}]}})");
    RovorodRewardsProgressProvider::Instance()->InvalidateAndRefresh();
    Await("the rewards", [] { return RovorodRewardsProgressProvider::Instance()->IsReady(); });
    TierProgressionScreen::HighlightTier(0, StackInteraction::PushOnto);
    Await("the ladder", IsOpen);
    Wait(1);
    EXPECT_TRUE(frameOf(Reward("realm1_300")));
    EXPECT_EQ(&UITag::Find("RovorodTutorialReward")->sceneObject(), &Reward("first").sceneObject());
}

TEST_F(OnTheRoad, SomebodyReachesTheLeaguesAndIsWelcomedOnce) {
    AwardRankPoints(2500);
    Await("the season's entry", [] { return SeasonsProvider::Instance()->CurrentSeasonEntry() != nullptr; });
    Wait(1);
    Open();
    Wait(1);
    EXPECT_EQ(Dialog(), "DLG_SeasonsFirstTimeEntry");
    Tap("DLG_SeasonsFirstTimeEntry/Button");
    Wait(1);
    EXPECT_EQ(Dialog(), "");
    const std::int64_t gems = Me().GetCurrencyCount(CurrencyType::hardCurrency);
    EXPECT_TRUE(Reward("silver_2800").Locked());
    Reward("silver_2700").OnClicked();
    Wait(2);
    EXPECT_TRUE(Reward("silver_2700").Claimed());
    EXPECT_TRUE(Me().IsUnitOwned("hHaldor"));
    EXPECT_EQ(Me().GetCurrencyCount(CurrencyType::hardCurrency), gems);
}

}  // namespace
