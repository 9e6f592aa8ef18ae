#include <gtest/gtest.h>

#include <cmath>
#include <memory>
#include <string>
#include <vector>

#include "engine/content/content.h"
#include "engine/device/render_settings.h"
#include "engine/time/clock.h"
#include "game/appflow/screens/general_purpose.h"
#include "game/appflow/units/front_end_unit_loader.h"
#include "game/appflow/units/loaded_unit.h"
#include "game/audio/mix/audio_controller_assistant.h"
#include "game/frontend/home/home_place.h"
#include "game/frontend/home/home_screen.h"
#include "game/frontend/home/reward_reveal.h"
#include "game/frontend/notices/alliance_emblem.h"
#include "game/frontend/notices/connection_lost_popup.h"
#include "game/frontend/player/info_view.h"
#include "game/frontend/rank/info_widget.h"
#include "game/frontend/shell/carousel_listener.h"
#include "game/frontend/stage/character_stage.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_controller.h"
#include "game/match/players/player.h"
#include "game/meta/progression/model/track/rewards.h"
#include "game/meta/quests/model/gifts/daily_login_rewards_provider.h"
#include "game/meta/store/model/store_messages.h"
#include "game/online/matchmaking/matchmaking_manager.h"
#include "game/platform/model/notifications/notification.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"
#include "game/player/ui/currencies/player_currency.h"
#include "game/player/ui/levels/upgrade_dialog.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/dialogs/account_dialogs.h"
#include "game/widgets/dialogs/match_dialogs.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "game/widgets/navigation/locked_carousel_screens.h"
#include "tests/game/client/frontend/front_end_client.h"

namespace {

using RevealState = FrontEndRewardFSM::RewardRevealStates;

class AtHome : public FrontEndClient, public QM::MessageTarget {
protected:
    void SetUp() override {
        EnterFrontEnd();
        Wait(0.5);
    }

    static bool CounterShowsTheGoldHeld() {
        return Find("Balances/Soft")
                   ->GetComponent<UIPlayerCurrency>()
                   ->CompareAgainstCurrentValue(Me().GetCurrencyCount(CurrencyType::softCurrency)) == 0;
    }

    static void Swipe(int pages) {
        const engine::Vec2 middle = MiddleOf(ScreenManager::Instance()->CurrentScreen()->sceneObject());
        const engine::Vec2 half{middle.x * 0.7f * static_cast<float>(pages), 0};
        Drag(middle + half, middle - half);
        Wait(1);
    }

    // As the results of a match leave it.
    void ArriveWith(int rankPoints, int gold) {
        const int tierBefore = Me().ActualTier();
        AwardRankPoints(rankPoints);
        Me().SetPendingTierChange(std::min(0, Me().ActualTier() - tierBefore));
        Me().SetPendingVisibleRankPointChange(rankPoints);
        Messaging::Dispatch(Messages::OnPlayerDataRefreshed);
        RewardItem coins;
        coins.SetCurrencyType("softCurrency");
        coins.SetAmountToGive(gold);
        Me().LastMatchRewards = std::make_shared<MatchRewardsContainer>(MatchRewardsContainer{rankPoints, {coins}, {}});
        FrontEndRewardFSM::Instance()->HasEnteredFrontEnd();
    }
    void AwaitReveal(RevealState state) {
        Await("the reveal", [=] { return FrontEndRewardFSM::Instance()->State() == state; });
    }

    // What the reveal tells, each with the seconds since the one before, to the nearest half.
    void HearTheReveal() {
        m_lastHeard = engine::Clock::SinceStartPrecise();
        Messaging::AddListener(Messages::OnResultsDisplayOnHomeScreen, this, &AtHome::OnHeld);
        Messaging::AddListener(Messages::OnVictoryPointsGained, this, &AtHome::OnVictoryPoints);
        Messaging::AddListener(Messages::OnShowRankPointsChangeImitation, this, &AtHome::OnRankPoints);
        Messaging::AddListener(Messages::OnMatchWinGachaBoxesChanged, this, &AtHome::OnChests);
    }
    void OnHeld(bool held) { Note(held ? "held" : "released"); }
    void OnVictoryPoints() { Note("victory points"); }
    void OnRankPoints(int /*from*/, int /*to*/) { Note("rank points"); }
    void OnChests(bool /*changed*/) { Note("chests"); }
    void Note(const std::string& what) {
        const double now = engine::Clock::SinceStartPrecise();
        m_heard.emplace_back(what, std::round((now - std::exchange(m_lastHeard, now)) * 2) / 2);
    }
    void HearTheCoins() {
        Messaging::AddListener(Messages::OnCurrencySpewAnimationComplete, this, &AtHome::OnCoinsArrived);
    }
    void OnCoinsArrived(CurrencyType /*type*/) { ++m_flights; }

    // Everything that the two counters show while home can be seen at all.
    void WatchTheCounters() {
        m_gold.clear();
        m_rankPoints.clear();
        runFrame = [this](double seconds) {
            engine::Loop::RunFrame(seconds);
            if (State() != GameStates::FrontEnd || LoadingScreenGeneralPurpose::Instance()->IsFullyVisible()) return;
            const auto keep = [](std::vector<std::int64_t>& shown, std::int64_t value) {
                if (shown.empty() || shown.back() != value) shown.push_back(value);
            };
            keep(m_gold, -At("Balances/Soft").GetComponent<UIPlayerCurrency>()->CompareAgainstCurrentValue(0));
            keep(m_rankPoints, The<RovorodInfoWidget>().DisplayedRankPoints());
        };
    }
    std::vector<std::int64_t> m_gold, m_rankPoints;
    int m_flights = 0;

    double m_lastHeard = 0;
    std::vector<std::pair<std::string, double>> m_heard;
};

TEST_F(AtHome, ANewPlayerSeesGeneralLevelRankAndGold) {
    EXPECT_EQ(Shown(), "HomeScreen");
    EXPECT_NE(The<CharacterStage>().GetStagedCharacter(), nullptr);
    EXPECT_EQ(The<PlayerInfoOverlay>().DisplayedLevel(), 1);
    EXPECT_TRUE(The<RovorodInfoWidget>().RewardProgressionLabel().starts_with("200 / <color=#F6F1E4FF>300<"));
    EXPECT_TRUE(CounterShowsTheGoldHeld());

    Tap("Rank");
    Wait(0.5);
    EXPECT_EQ(Dialog(), "DLG_PlayerProfile");
    Tap("DLG_PlayerProfile/Close");
    Tap("Soft/Buy");
    Wait(0.5);
    EXPECT_EQ(Dialog(), "DLG_MiniStore");
}

TEST_F(AtHome, TheHintAboutUpgradesIsGivenOnceForTheSameCards) {
    const auto isShown = [] { return Find("Toast/Message") != nullptr; };
    Await("the hint", isShown);
    Wait(0.5);
    const auto place = [](const char* path) { return engine::RectTransform::Of(At(path))->WorldRect(); };
    EXPECT_LT(place("DeckNavButton/Bubble").YMax(), place("HomeScreen/Matchmaking").y) << "it lies on its tab";
    Await("its end", [&] { return !isShown(); });
    Messaging::Dispatch(Messages::OnPlayerDataRefreshed);
    Wait(1);
    EXPECT_FALSE(isShown());
    for (PlayerInventory::InventoryItem& card : Me().Inventory()->unitList) card.levelProgress += 50;
    Messaging::Dispatch(Messages::OnUpgradeComplete, UpgradeMethod::Level);
    Wait(1);
    EXPECT_TRUE(isShown());
}

TEST_F(AtHome, ANewEventIsToldOfOnce) {
    PlayerManager::Instance()->DEV_AwardXP(60);
    Await("level 3", [] { return Me().Level() >= 3; });
    GoHome();
    const auto isShown = [] { return Find("EventsNavButton/Message") != nullptr; };
    Await("the news", isShown);
    Await("its end", [&] { return !isShown(); });
    Messaging::Dispatch(Messages::OnPlayerDataRefreshed);
    Wait(1);
    EXPECT_FALSE(isShown());
}

TEST_F(AtHome, APlaceWithoutAnythingToShowLeavesNoGap) {
    const auto top = [](const char* place) { return engine::RectTransform::Of(At(place))->WorldRect().YMax(); };
    const float first = top("Left/News");
    CopyOf("ui/shape", &At("Left/Quests"));
    CopyOf("ui/shape", &At("Left/OwnFeed"));
    Wait(0.1);
    EXPECT_LT(top("Left/Quests"), first);
    EXPECT_FLOAT_EQ(top("Left/OwnFeed"), first);

    At("Left/News/OpenNews").SetActive(false);
    DailyLoginRewardsProvider::Instance()->SetDailyLoginRewardsData({});
    for (const auto& shown : At("Left/OwnFeed").Children()) shown->SetActive(false);
    Wait(0.1);
    EXPECT_FLOAT_EQ(top("Left/Realms"), first);
}

TEST_F(AtHome, WhatDevelopersAddStandsInItsPlace) {
    Stop();
    beforeFirstFrame = [] { HomePlace::Add("Wrench", "ui/shape"); };
    EnterFrontEnd();
    EXPECT_FALSE(At("Tools/Wrench").GetComponent<HomePlace>()->IsEmpty());
}

TEST_F(AtHome, SwipesTabsAndEscapeLeadThroughThePages) {
    for (const char* page : {"SocialScreen", "QuestsScreen", "EventsScreen"}) {
        Swipe(1);
        EXPECT_EQ(Shown(), page);
        EXPECT_EQ(CorvaneCarouselScreen::GetScreen(page)->IsLocked(),
                  LockedCarouselScreens::IsScreenVersionLocked(page) ||
                      !LockedCarouselScreens::IsPlayerAtOrAboveUnlockLevel(page));
    }
    EXPECT_EQ(engine::Scenes::FindFirst<CharacterStage>(), nullptr) << "the camp is drawn behind an opaque page";
    Tap("DeckNavButton");
    Wait(1);
    EXPECT_EQ(Shown(), "DeckScreen");
    The<RovorodInfoWidget>().GoToSocialScreen();
    Wait(1);
    EXPECT_EQ(Shown(), "SocialScreen");

    PressEscape();
    EXPECT_EQ(Shown(), "HomeScreen");
    EXPECT_EQ(Dialog(), "");
    EXPECT_EQ(Find("Seen/Waiting"), nullptr) << "the spinner stays over the general";
    PressEscape();
    EXPECT_EQ(Dialog(), "DLG_General");
    UIDialogManager::Instance()->CompleteCurrentDialog("button0");
    EXPECT_FALSE(engine::Loop::QuitRequested());
    PressEscape();
    UIDialogManager::Instance()->CompleteCurrentDialog("button1");
    EXPECT_TRUE(engine::Loop::QuitRequested());
}

TEST_F(AtHome, AWindowOfAnySizeShowsNoPageBesideTheOneThatIsOpen) {
    const auto pagesInSight = [] {
        std::string pages;
        for (int index = 0; const CorvaneCarouselScreen* const page = CorvaneCarouselScreen::GetScreen(index);
             ++index) {
            const engine::Rect place = engine::RectTransform::Of(page->sceneObject())->WorldRect();
            const engine::Rect window = engine::RectTransform::Of(*page->sceneObject().Parent())->WorldRect();
            const bool isOutside = std::abs(place.Center().x - window.Center().x) > 0.999f * window.width;
            if (page->IsActiveAndEnabled() && !isOutside) pages += std::string(page->Name()) + " ";
        }
        return pages;
    };
    std::vector<std::string> seen;
    runFrame = [&](double seconds) {
        engine::Loop::RunFrame(seconds);
        if (const std::string now = pagesInSight(); seen.empty() || seen.back() != now) seen.push_back(now);
    };
    const auto resize = [](int width, int height) {
        engine::RenderSettings::Current().WindowResized(width, height);
        Wait(0.2);
    };
    for (const char* screen : {"GlobalLeaderboardScreen", "OptionsMenuScreen"}) {
        resize(1000, 1000);
        seen.clear();
        Show(screen);
        for (const auto& [width, height] : {std::pair{1920, 1080}, {640, 900}, {2560, 1080}}) resize(width, height);
        EXPECT_EQ(Shown(), screen);
        PressEscape();
        EXPECT_EQ(Shown(), "HomeScreen");
        EXPECT_THAT(seen, testing::ElementsAre("HomeScreen ", "", "HomeScreen ")) << screen;
    }
}

TEST_F(AtHome, CancelOrASwipeEndsTheSearch) {
    const auto isSearching = [] { return MatchmakingManager::IsSearching(MatchmakingManager::Instance()->State()); };
    Tap("Battle");
    EXPECT_TRUE(isSearching());
    Tap("Searching/Cancel");
    EXPECT_FALSE(isSearching());
    Tap("Battle");
    EXPECT_TRUE(isSearching());
    Swipe(-1);
    EXPECT_FALSE(isSearching());
    Wait(20);
    EXPECT_EQ(State(), GameStates::FrontEnd);
}

TEST_F(AtHome, AReturnPageIsUsedOnceAndTripsLeaveNothingBehind) {
    FrontEndUIScene::SetReturnScreen("QuestsScreen+EventDetailsScreen");  // without an event this one leaves at once
    EnterBattle();
    EXPECT_FALSE(FrontEndPresence::Get().IsActive());
    EXPECT_EQ(engine::Scenes::Find("HomeScreen"), nullptr);
    EXPECT_TRUE(FrontEndUnitLoader::Instance()->Units().empty());
    ComeBackFromBattle();
    Await("the page", [] { return Shown() == "QuestsScreen"; });

    Tap("HomeNavButton");
    EnterBattle();
    ComeBackFromBattle();
    Wait(1);
    EXPECT_EQ(Shown(), "HomeScreen");
    EXPECT_EQ(FindAll("HomeScreen").size(), 1u);
    EXPECT_EQ(FrontEndUnitLoader::Instance()->Units().size(), 1u);
}

TEST_F(AtHome, AWinAndALossArriveAsTheServerCountsThem) {
    HearTheCoins();
    AwardRankPoints(245);  // no match leads past a reward, or the ladder would open
    for (const bool wins : {true, false}) {
        const int before = Me().RankPoints();
        const std::int64_t goldBefore = Me().GetCurrencyCount(CurrencyType::softCurrency);
        EnterBattle();
        GameManager::Instance()->GetMatchController()->EndMatch(wins, "3");
        Await(GameStates::GameResults);
        WatchTheCounters();
        EnterFrontEnd();
        AwaitReveal(RevealState::NoRewards);
        EXPECT_EQ(m_gold.front(), goldBefore);
        EXPECT_TRUE(std::ranges::is_sorted(m_gold)) << "the new value was seen before the count";
        EXPECT_EQ(std::exchange(m_flights, 0), 1) << "the coins fly once";
        EXPECT_EQ(m_rankPoints.front(), before);
        EXPECT_TRUE(wins ? std::ranges::is_sorted(m_rankPoints)
                         : std::ranges::is_sorted(m_rankPoints, std::ranges::greater()));
        EXPECT_TRUE(wins ? Me().RankPoints() > before : Me().RankPoints() < before);
        EXPECT_EQ(The<RovorodInfoWidget>().DisplayedRankPoints(), Me().RankPoints());
        EXPECT_EQ(The<RovorodInfoWidget>().DisplayedTier(), 2);
        EXPECT_EQ(Me().Tier(), 2);
        EXPECT_GT(Me().GetCurrencyCount(CurrencyType::softCurrency), goldBefore);
        EXPECT_TRUE(CounterShowsTheGoldHeld());
    }
}

TEST_F(AtHome, AResultThatComesLateHidesNoPoints) {
    const int before = Me().RankPoints();
    AwardRankPoints(30);
    GameManager::Instance()->BackEndServerMessageListener(
        "matchResult",
        R"({"data": {"result": "Win", "rankPointsBefore": 0, "rankPointsAfter": 30, "sessionId": "late"}})");
    Messaging::Dispatch(Messages::OnPlayerDataRefreshed);
    Wait(0.2);
    EXPECT_EQ(The<RovorodInfoWidget>().DisplayedRankPoints(), before + 30);
}

TEST_F(AtHome, TheOldValuesShowAndThenCountThroughAPromotion) {
    int promotions = 0;
    ArriveWith(260, 30);
    RovorodInfoWidget& rank = The<RovorodInfoWidget>();
    Wait(0.9);
    EXPECT_EQ(rank.DisplayedRankPoints(), 200);
    EXPECT_EQ(rank.DisplayedTier(), 1);
    EXPECT_FALSE(CounterShowsTheGoldHeld());

    rank.OnTierChanged().Add([&] { ++promotions; });
    Await(
        "the count", [&] { return rank.DisplayedRankPoints() > 200; }, 3);
    EXPECT_LT(rank.DisplayedRankPoints(), 300);
    AwaitReveal(RevealState::NoRewards);
    EXPECT_EQ(rank.DisplayedRankPoints(), 460);
    EXPECT_EQ(rank.DisplayedTier(), 2);
    EXPECT_EQ(promotions, 1);
    EXPECT_EQ(Me().PendingVisibleRankPointChange(), 0);
    EXPECT_TRUE(CounterShowsTheGoldHeld());
}

TEST_F(AtHome, ADemotionIsSeenAlsoFromPointsThatOnlyTheMarginHeld) {
    AwardRankPoints(250);
    AwardRankPoints(-35);
    ArriveWith(-20, 10);
    RovorodInfoWidget& rank = The<RovorodInfoWidget>();
    Wait(0.5);
    EXPECT_EQ(rank.DisplayedRankPoints(), 415);
    EXPECT_EQ(rank.DisplayedTier(), 2);
    int demotions = 0;
    rank.OnTierChanged().Add([&] { ++demotions; });
    AwaitReveal(RevealState::NoRewards);
    EXPECT_EQ(rank.DisplayedRankPoints(), 395);
    EXPECT_EQ(rank.DisplayedTier(), 1);
    EXPECT_EQ(demotions, 1);
}

TEST_F(AtHome, TheRevealKeepsItsOrderAndItsPauses) {
    using Heard = decltype(m_heard);
    ArriveWith(30, 20);
    VictoryRewardsSlot slot;
    for (slot.progress = 0; slot.progress < 2; ++slot.progress) Me().UpdateVictoryRewardsSlots({slot});
    Me().LastMatchRewards->GachaBoxesEarned.emplace_back();
    HearTheReveal();
    AwaitReveal(RevealState::NoRewards);
    EXPECT_EQ(std::exchange(m_heard, {}),
              (Heard{{"held", 0}, {"victory points", 1}, {"rank points", 1.5}, {"chests", 2}, {"released", 3.5}}));

    Wait(0.1);
    slot.progress = 1;  // as it was
    Me().UpdateVictoryRewardsSlots({slot});
    *Me().LastMatchRewards = {};
    FrontEndRewardFSM::Instance()->HasEnteredFrontEnd();
    AwaitReveal(RevealState::NoRewards);
    EXPECT_EQ(m_heard, (Heard{{"held", 0}, {"victory points", 1}, {"released", 2}}));
}

TEST_F(AtHome, LeavingInAnyStateOfTheRevealShowsTheDemotion) {
    using enum RevealState;
    for (const RevealState state : {BlockOtherSystems, WaitingForHomeScreen, CheckForDialogs, WaitForDailyLogin,
                                    VictoryChest, RankPoints, RewardItems, Comets, UnblockOtherSystems}) {
        SCOPED_TRACE(static_cast<int>(state));
        AwardRankPoints(250);
        ArriveWith(-240, 10);
        AwaitReveal(state);
        ScreenManager::Instance()->Show("StoreScreen");
        Wait(3);
        EXPECT_EQ(The<RovorodInfoWidget>().DisplayedRankPoints(), 210);
        EXPECT_EQ(The<RovorodInfoWidget>().DisplayedTier(), 1);
        EXPECT_EQ(Me().Tier(), 1);
        EXPECT_TRUE(CounterShowsTheGoldHeld());
        PressEscape();
        EXPECT_EQ(FrontEndRewardFSM::Instance()->State(), NoRewards);
        AwardRankPoints(-10);
    }
}

TEST_F(AtHome, TheCountUpNeverLowersTheProfilesLevel) {
    PlayerInfoOverlay& overlay = The<PlayerInfoOverlay>();
    int rises = 0, ends = 0;
    overlay.OnLevelIncreased().Add([&] { ++rises; });
    overlay.SetNextAnimationCompleteCallback([&] { ++ends; });
    Me().SetPlayerLevel(3);
    Me().GainXP(105);
    Await(
        "level 2", [&] { return overlay.DisplayedLevel() == 2; }, 1);
    EXPECT_EQ(Me().Level(), 3);
    Wait(2);
    EXPECT_EQ(overlay.DisplayedLevel(), 3);
    EXPECT_FLOAT_EQ(overlay.ProgressToNextLevel(), 0.5f);
    EXPECT_EQ(rises, 2);
    EXPECT_EQ(ends, 1);
}

TEST_F(AtHome, AThirdRequestWhileTheSecondLoadsLeaksNothing) {
    CharacterStage& stage = The<CharacterStage>();
    stage.DisplayCharacter("generalVesperine", true);
    EXPECT_EQ(stage.GetStagedCharacter(), nullptr);
    Wait(c_frame);
    stage.DisplayCharacter("generalLordArgentor", true);
    Wait(1);
    ASSERT_EQ(FrontEndUnitLoader::Instance()->Units().size(), 1u);
    EXPECT_EQ(FrontEndUnitLoader::Instance()->Units().front()->UnitId(), "generalLordArgentor");
    EXPECT_EQ(stage.sceneObject().ChildCount(), 1);

    const engine::Ref<engine::SceneObject> model = stage.GetStagedCharacter();
    stage.DisplayCharacter("generalLordArgentor", true);
    Wait(0.2);
    EXPECT_TRUE(model);
    EXPECT_FALSE(stage.IsLoadingCharacter());
}

TEST_F(AtHome, ABattleKeepsTheSoundOfAUnitThatWasStillLoadingHere) {
    const std::string unitId = "uArcher";
    for (int frames = 1, isLoaded = 0; !isLoaded; ++frames) {
        FrontEndUnitLoader& models = *FrontEndUnitLoader::Instance();
        const auto model = models.Request(unitId);
        Wait(frames * c_frame);
        isLoaded = model->UnitAsset().IsLoaded();
        models.UnloadAll();
        const auto sound = AudioControllerAssistant::Instance()->LoadBundledAudioController(
            unitId, LoadedUnit::c_audioControllerGroup);
        Await("the end of the model", [&] { return models.Units().empty(); });
        Wait(1);
        EXPECT_TRUE(sound->IsLoaded()) << "left after " << frames << " frames";
        AudioControllerAssistant::Instance()->UnloadBundledAudioController(unitId);
    }
}

TEST_F(AtHome, ALostConnectionCoversHomeUntilItIsBack) {
    Levers().SetOffline(true);
    Await("the popup", [] { return ConnectionLostPopup::Instance()->IsShown(); });
    Wait(0.5);
    EXPECT_EQ(FindInReach("Battle"), nullptr);
    Levers().SetOffline(false);
    Await("home", [] { return !ConnectionLostPopup::Instance()->IsShown() && FindInReach("Battle"); });
}

TEST_F(AtHome, TheTrackOffersOnlyRewardsThatTheProgressKnows) {
    Levers().AnswerNextWith("GetCombinedRovorodRewardDefinitions", R"({"scriptData": {"seasonIndex": 1, "results": [
        {"tierIndex": 1, "rewards": [{"rewardId": "a", "rankPointsRequired": 250, "currencyType": "softCurrency"},
                                     {"rewardId": "unlisted", "rankPointsRequired": 300, "unitId": "uArcher"},
                                     {"rewardId": "b", "rankPointsRequired": 350, "unitId": "uArcher"}]}]}})");
    Levers().AnswerNextWith("Player_GetRovorodRewardProgress", R"({"scriptData": {"playerRovorodProgressData": {
        "rovorodRewardProgress": [{"rewardId": "b", "rankPointsRequired": 350}, {"rewardId": "a", "rankPointsRequired": 250}]}}})");
    RovorodRewardsProgressProvider& track = *RovorodRewardsProgressProvider::Instance();
    track.InvalidateAndRefresh();
    EXPECT_EQ(track.GetPointsUntilNextReward(), -1);
    Await("the track", [&] { return track.IsReady(); });
    EXPECT_EQ(track.PlayerRovorodRewardsProgressData().front().rewardId, "a");
    EXPECT_EQ(track.RewardReadyToClaim(), nullptr);

    AwardRankPoints(70);
    EXPECT_EQ(track.GetPointsUntilNextReward(), 350);
    EXPECT_FLOAT_EQ(The<RovorodInfoWidget>().RewardProgressFloat(), 0.2f);
    EXPECT_NE(Find("Rank/Claim"), nullptr);
    for (const auto& [earned, passedIt] : {std::pair{30, true}, {10, false}, {-30, false}}) {
        Me().LastMatchRewards = std::make_shared<MatchRewardsContainer>(MatchRewardsContainer{earned, {}, {}});
        EXPECT_EQ(track.HasRewardBecomeAvailable() != nullptr, passedIt) << earned;
    }
    AwardRankPoints(80);
    Me().LastMatchRewards = std::make_shared<MatchRewardsContainer>(MatchRewardsContainer{30, {}, {}});
    EXPECT_NE(track.HasRewardBecomeAvailable(), nullptr) << "with exactly its points";
}

TEST_F(AtHome, AnOpenDialogHoldsTheReveal) {
    ArriveWith(30, 0);
    DialogDefinition_ChangeTier(1, 1).EnqueueNow();
    Wait(5);
    EXPECT_EQ(FrontEndRewardFSM::Instance()->State(), RevealState::CheckForDialogs);
    EXPECT_TRUE(Find("DLG_ChangeTier/Down") && !Find("DLG_ChangeTier/Up"));

    Tap("DLG_ChangeTier/Button");
    AwaitReveal(RevealState::NoRewards);
    EXPECT_EQ(The<RovorodInfoWidget>().DisplayedRankPoints(), 230);
}

TEST_F(AtHome, APageOpensAtItsLevel) {
    LockedCarouselScreens::Instance()->m_entries = {
        {.ScreenName = "SocialScreen", .UnlockedLevel = 5, .LastLockedFTUESet = ""}};
    for (const int level : {4, 5}) {
        Me().SetPlayerLevel(level);
        Messaging::Dispatch(Messages::OnPlayerLeveledUp);
        EXPECT_EQ(CorvaneCarouselScreen::GetScreen("SocialScreen")->IsLocked(), level < 5);
        EXPECT_EQ(Find("SocialNavButton/Lock") != nullptr, level < 5);
        EXPECT_FALSE(CorvaneCarouselScreen::GetScreen("StoreScreen")->IsLocked());
    }
}

TEST_F(AtHome, ADailyRewardIsPaidOnceWhenHomeIsShown) {
    const std::int64_t gems = Me().GetCurrencyCount(CurrencyType::hardCurrency);
    Show("DeckScreen");
    Me().CachedDailyLoginRewards_ActiveReward = std::make_shared<RewardItem>();
    Me().CachedDailyLoginRewards_ActiveReward->SetCurrencyType("hardCurrency");
    Me().CachedDailyLoginRewards_ActiveReward->SetAmountToGive(7);
    ArriveWith(30, 0);
    ScreenManager::Instance()->Show("HomeScreen");
    AwaitReveal(RevealState::WaitForDailyLogin);
    Wait(0.1);
    EXPECT_EQ(FrontEndRewardFSM::Instance()->State(), RevealState::WaitForDailyLogin);
    EXPECT_TRUE(Find("HomeScreen/DailyReward"));
    AwaitReveal(RevealState::NoRewards);
    EXPECT_FALSE(Find("HomeScreen/DailyReward"));
    for (const int pages : {1, -1}) Swipe(pages);
    EXPECT_EQ(Me().GetCurrencyCount(CurrencyType::hardCurrency), gems + 7);
}

TEST_F(AtHome, TheNotificationDialogsReachThePlatform) {
    static std::string heard;
    struct Device : NotificationProvider {
        void EnableLocalNotifications() override { heard += "local "; }
        void EnableRemoteNotifications() override { heard += "remote "; }
        void OpenSettingsPage() override { heard += "settings "; }
    };
    QM::Notification::Instance()->Init(std::make_unique<Device>());
    for (const std::string answer : {"No", "Yes"}) {
        DialogDefinition_CometNotifications().EnqueueNow();
        Tap("DLG_CometNotifications/" + answer);
        DialogDefinition_CometNotifications_SettingsOS().EnqueueNow();
        Tap("DLG_CometNotifications_SettingsOS/" + answer);
    }
    EXPECT_EQ(heard, "local remote settings ");
    EXPECT_EQ(Dialog(), "");
}

TEST_F(AtHome, AStoreTileOpensTheDetailsOfItsKind) {
    RewardItem gold;
    gold.SetCurrencyType("softCurrency");
    for (const auto& [tag, name] :
         {std::pair{"daily_deal", "Deal"}, {"comet", "Comet"}, {"pack", "Pack"}, {"", "none: it gives gold"}}) {
        const bool isCurrencyPack = std::string(tag).empty();
        const auto item = std::make_shared<StoreItem>();
        item->VirtualGoodTags = {tag};
        if (isCurrencyPack) item->SetRewardItems({gold});
        Messaging::Dispatch(Messages::OnShopButtonClicked, item, nullptr);
        const DialogInstancePtr details = UIDialogManager::Instance()->PeekDialog();
        EXPECT_EQ(CorvaneTooltip::Instance()->IsVisible(), isCurrencyPack);
        ASSERT_EQ(details != nullptr, !isCurrencyPack);
        if (!details) continue;
        EXPECT_EQ(details->DialogObjectName(), std::string("DLG_StoreItemDetails_") + name);
        details->CloseNow();
    }
}

TEST_F(AtHome, WithMusicOffTheGameStartsAllTheSame) {
    engine::StoredSettings::SetInt("MusicEnabled", 0);
    Restart();
    EnterFrontEnd();
    EXPECT_EQ(The<FrontEndUIScene>().WaitingFor(), "");
}

TEST_F(AtHome, AnEmblemShowsItsAllianceAndAnOverlayTheOpponent) {
    engine::SceneObject& emblem = CopyOf("frontend/alliance_emblem");
    for (const auto alliance : {UnitDefinition::Alliance::Grave, UnitDefinition::Alliance::None}) {
        emblem.GetComponent<UIAllianceEmblemDisplay>()->SetAlliance(alliance);
        EXPECT_EQ(emblem.GetComponent<engine::Image>()->Enabled(), alliance == UnitDefinition::Alliance::Grave);
    }

    EnterBattle();
    PlayerInfoView& view = *CopyOf("frontend/opponent_overlay").GetComponentBelow<PlayerInfoView>();
    EXPECT_EQ(view.DisplayName(), GameManager::Instance()->GetRemotePlayer()->DisplayName());
    EXPECT_EQ(view.HighestRankPoints(), -1);
    view.SetPlayer(ToDataObject(ParseJson(R"({"level": 7})")));
    EXPECT_TRUE(view.HasValidPlayer());
    EXPECT_EQ(view.PlayerLevel(), 7);
    EXPECT_EQ(view.XP(), 0);
}

TEST_F(AtHome, AReplayThatCannotBeHadStartsNothing) {
    Levers().AnswerNextWith("Replay_RequestData", R"({"scriptData": {"replayData": {"broken": 1}}})");
    FrontEndCarouselListener::LaunchDebugReplay("lost");
    Wait(1);
    EXPECT_EQ(State(), GameStates::FrontEnd);
    EXPECT_EQ(Dialog(), "");
    Levers().FailNext("Replay_RequestData", "gone");
    FrontEndCarouselListener::LaunchDebugReplay("lost");
    Wait(1);
    EXPECT_EQ(Dialog(), "DLG_Info");
}

}  // namespace
