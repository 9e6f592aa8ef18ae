#include "engine/base/work_done.h"
#include "engine/shown/motion/animator.h"
#include "game/appflow/units/front_end_unit_loader.h"
#include "game/core/settings/settings.h"
#include "game/frontend/home/home_screen.h"
#include "game/frontend/pages/dummy_screen.h"
#include "game/frontend/player/profile_dialog.h"
#include "game/frontend/rank/info_widget.h"
#include "game/frontend/shell/ui_scene.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_controller.h"
#include "game/meta/events/ui/list/events_screen.h"
#include "game/meta/progression/model/tier_ladder.h"
#include "game/meta/quests/model/achievements/achievements_provider.h"
#include "game/meta/quests/model/gifts/daily_login_rewards_provider.h"
#include "game/meta/quests/model/messages.h"
#include "game/meta/store/model/offers/store_pack_interstitials.h"
#include "game/online/matchmaking/matchmaking_manager.h"
#include "game/platform/model/notifications/notification.h"
#include "game/platform/model/rating.h"
#include "game/player/model/player_messages.h"
#include "game/tutorial/model/tutorial_messages.h"
#include "game/ui/input/buttons/styled_button.h"
#include "game/ui/ui_surroundings.h"
#include "game/widgets/navigation/locked_carousel_screens.h"
#include "services/address_opener.h"
#include "tests/game/client/frontend/front_end_client.h"

namespace {

using testing::ElementsAre;

class FrontEndShell : public FrontEndClient, public QM::MessageTarget {
protected:
    void SetUp() override {
        EnterFrontEnd();
        Wait(0.5);
    }
    void HearTriggers() { Messaging::AddListener(Messages::OnRequestTriggerTutorial, this, &FrontEndShell::Note); }
    void Note(const std::string& trigger) { m_triggers.push_back(trigger); }
    void WinOnTheServer() {
        EnterBattle();
        GameManager::Instance()->GetMatchController()->EndMatch(true, "3");
        Await(GameStates::GameResults);
        EnterFrontEnd();
    }
    static void LeaveHomeAndReturn() {
        Show("DeckScreen");
        Show("HomeScreen");
    }

    std::vector<std::string> m_triggers;
};

TEST_F(FrontEndShell, ThreeTripsLeaveNoMoreThanOne) {
    const auto afterATrip = [&] {
        Tap("DeckNavButton");
        Tap("Squad/Card-uFootman");
        Tap("Viewer/Next");
        Tap("Viewer/Back");
        Tap("Done");
        Tap("HomeNavButton");
        WinOnTheServer();
        Wait(10);
        const auto comets = static_cast<std::size_t>(Me().Inventory()->GetOwnedCometNumber());
        return std::map<std::string, std::size_t>{
            {"listeners", Messaging::ListenerCount()},
            {"unit models", FrontEndUnitLoader::Instance()->Units().size()},
            {"models in a scene", engine::Scenes::FindAll<engine::Animator>().size() - comets},
            {"scenes", engine::Scenes::LoadedNames().size()}};
    };
    const auto afterOne = afterATrip();
    afterATrip();
    EXPECT_EQ(afterATrip(), afterOne);
    EXPECT_EQ(afterOne.at("unit models"), 1u);
}

TEST_F(FrontEndShell, AScreenAtRestRebuildsNothing) {
    for (const char* place : {"FreeComet", "Right/Billboard"}) At(place).SetActive(false);  // their countdowns go on
    const auto expectRest = [](const std::string& where) {
        Wait(12);  // a toast has come and gone
        const engine::WorkDone before = engine::WorkDone::SoFar();
        Wait(2);
        EXPECT_EQ(engine::WorkDone::Since(before), engine::WorkDone{}) << where;
    };
    expectRest("home");
    for (const char* way : {"PlayerInfoOverlay/Player", "DLG_PlayerProfile/Close", "CurrencyOverlay/Options",
                            "OptionsMenuScreen/Back", "DeckNavButton", "Squad/Card-uFootman", "Viewer/Back"}) {
        Tap(way);
        expectRest(way);
    }
}

TEST_F(FrontEndShell, AClickedNotificationIsFollowedOnceAndAfterAPromotion) {
    AwardRankPoints(230);
    QM::Notification::Instance()->SetClickedNotificationURL("corvane://goto/StoreScreen");
    WinOnTheServer();
    EXPECT_EQ(Shown(), "TierProgressionScreen");
    GoHome();
    WinOnTheServer();
    Wait(1);
    EXPECT_EQ(Shown(), "StoreScreen");
    EXPECT_EQ(QM::Notification::Instance()->ClickedNotificationURL(), "");
}

// As when another start of the game hands it over.
TEST_F(FrontEndShell, ALinkIsFollowedWheneverItComes) {
    const std::pair<const char*, std::function<bool()>> moments[] = {
        {"in a battle", [] { return State() == GameStates::InGame; }},
        {"while home loads", [] { return ScreenManager::IsInstanceCreated(); }},
    };
    for (const auto& [when, hasCome] : moments) {
        EnterBattle();
        bool isOpened = false;
        runFrame = [&](double seconds) {
            engine::Loop::RunFrame(seconds);
            if (isOpened || !hasCome()) return;
            isOpened = true;
            QM::Notification::Instance()->Open("corvane://goto/StoreScreen");
        };
        GameManager::Instance()->GetMatchController()->EndMatch(true, "3");
        Await(GameStates::GameResults);
        EnterFrontEnd();
        Wait(1.5);
        EXPECT_EQ(Shown(), "StoreScreen") << when;
        runFrame = engine::Loop::RunFrame;
        GoHome();
    }
}

TEST_F(FrontEndShell, ALinkWaitsUntilACometHasShownWhatItHolds) {
    Tap("FreeComet/Comet");
    Await("the reveal", [] { return FindInReach("Reveal/TapArea") != nullptr; });
    QM::Notification::Instance()->Open("corvane://goto/StoreScreen");
    Await("the summary", [] {
        TapIfInReach("Reveal/TapArea");
        return FindInReach("Summary/Done") != nullptr;
    });
    Tap("Summary/Done");
    Await("the store", [] { return Shown() == "StoreScreen"; });
}

TEST_F(FrontEndShell, ARatingIsAskedForFromTheThirdWinOnAndOnceARelease) {
    for (const std::size_t requests : {0, 0, 1, 1}) {
        WinOnTheServer();
        Wait(1.5);
        EXPECT_EQ(Rating::GetRatingRequests().size(), requests);
    }
    GoHome();
    Rating::ShowPlatformRatingPrompt();
    Tap("DLG_ReviewGame/Rate");
    EXPECT_THAT(services::AddressOpener::Opened(), ElementsAre(QM::Settings::Instance().StoreURL()));
}

TEST_F(FrontEndShell, AnUpdateIsOfferedOnce) {
    Restart();
    Levers().ChangeData("versions", [](services::Json& versions) { versions["newestClient"] = "9.0.0"; });
    Await("the offer", [] {
        TapIfInReach("DLG_WhatsNew/Continue");
        return State() == GameStates::FrontEnd && FindInReach("DLG_General/First");
    });
    Tap("DLG_General/First");
    EXPECT_THAT(services::AddressOpener::Opened(), ElementsAre(QM::Settings::Instance().StoreURL()));
    LeaveHomeAndReturn();
    EXPECT_EQ(Dialog(), "");
}

TEST_F(FrontEndShell, TheStarterPackWaitsForItsAchievementAndForQuests) {
    struct Packs : StorePackInterstitialManager {
        static void Describe(engine::TypeBuilder<Packs>& type) { type.Class<StorePackInterstitialManager>("Packs"); }
        bool ShouldShowInterstitial() const override { return true; }
        void AttemptShowInterstital_StarterPacks() override { attempted = true; }
        bool attempted = false;
    };
    auto& packs = engine::SceneObject::New("Packs").AddComponent<Packs>();  // it takes the real one's place
    const auto isAttempted = [&] {
        packs.attempted = false;
        Wait(0.2);
        return packs.attempted;
    };
    DailyLoginRewardsProvider::Instance()->SetDailyLoginRewardsData({});  // the day's gift is taken
    AchievementsProvider::Instance()->SetUpdatedAchievements({}, {});
    EXPECT_FALSE(isAttempted());
    PlayerAchievementData progress;
    progress.achievementProgress["rookie"].currentScore = 1;
    AchievementsProvider::Instance()->SetUpdatedAchievements({}, progress);
    EXPECT_TRUE(isAttempted());
    Messaging::Dispatch(Messages::OnQuestAnimStarted);
    EXPECT_FALSE(isAttempted());
    Messaging::Dispatch(Messages::OnQuestAnimStopped);
    DailyLoginRewardsProvider::Instance()->SetDailyLoginRewardsData(DailyLoginRewardsWeek{
        .rewardsForWeek = std::vector<RewardItem>(), .dailyLoginReward = RewardItem(), .daysSinceEpochToday = 1});
    EXPECT_FALSE(isAttempted());
    Messaging::Dispatch(Messages::OnFTUE_Completed, "");
    EXPECT_TRUE(isAttempted());
}

TEST_F(FrontEndShell, DuringTheTutorialItStartsAtHomeWithItsTriggersAndLocks) {
    FrontEndUIScene::SetReturnScreen("DeckScreen");
    EnterBattle();
    WinBattle();
    Await("the way back", [] {
        GoOn();
        return State() != GameStates::InGame && State() != GameStates::GameResults;
    });
    const UnfinishedTutorial tutorial;
    Me().SetRankPoints_FTUE(50);
    Me().SetPendingVisibleRankPointChange(0);
    LockedCarouselScreens::Instance()->m_entries = {
        {.ScreenName = "QuestsScreen", .FTUELock = true, .LastLockedFTUESet = "quests"}};
    HearTriggers();
    EnterFrontEnd();
    EXPECT_EQ(Shown(), "HomeScreen");
    std::erase(m_triggers, "OnStoreContentsReceived");  // whenever the server answers
    EXPECT_THAT(m_triggers, ElementsAre("EnterFrontend", "StartCometClaimTutorial", "StartUpgradeUnitTutorial",
                                        "StartSquad1Tutorial", "EnterHomeScreen", "ExitLoadingScreen"));
    EXPECT_EQ(The<RovorodInfoWidget>().DisplayedTier(), 0);
    EXPECT_TRUE(CorvaneCarouselScreen::GetScreen("QuestsScreen")->IsLocked());
    EXPECT_FALSE(At("Heading/TestBattle").GetComponent<StyledButton>()->Interactable());

    TutorialProgress::Set(nullptr);
    Messaging::Dispatch(Messages::OnTutorialSetComplete, nullptr);
    Messaging::Dispatch(Messages::OnFTUE_Completed, "");
    EXPECT_FALSE(CorvaneCarouselScreen::GetScreen("QuestsScreen")->IsLocked());
    EXPECT_TRUE(At("Heading/TestBattle").GetComponent<StyledButton>()->Interactable());
}

TEST_F(FrontEndShell, AFetchedReplayIsPlayedAndLeadsBackHome) {
    WatchOwnBattle(2);
    EXPECT_TRUE(GameManager::Instance()->IsReplayMode());
    EXPECT_FALSE(FrontEndPresence::Get().IsActive());
    GameManager::Instance()->ExitGame(GameManager::QuitType::ReplayEnded);
    EnterFrontEnd();
    EXPECT_EQ(Shown(), "HomeScreen");
}

TEST_F(FrontEndShell, ADummyPageTakesThePlaceOfTheOneWithItsIndex) {
    auto& page = *CopyOf("frontend/dummy_page").GetComponentBelow<DummyScreen>();
    EXPECT_EQ(CorvaneCarouselScreen::GetScreen(5), &page);
    EXPECT_EQ(CorvaneCarouselScreen::GetIndex(&engine::TypeInfo::Of<EventsScreen>()), -1);
    EXPECT_FALSE(page.IsLocked());
}

TEST_F(FrontEndShell, ANameIsNeverMarkup) {
    Me().SetDisplayName("<b>Ada</b>");
    Messaging::Dispatch(Messages::OnPlayerDataRefreshed);
    UIDialog_PlayerProfile::Enqueue();
    Wait(1);
    for (const char* label : {"PlayerInfoOverlay/Player/Name", "DLG_PlayerProfile/Placeholder"}) {
        EXPECT_EQ(TextAt(label), "<b>Ada</b>");
        EXPECT_FALSE(At(label).GetComponent<engine::TextLabel>()->HasMarkup());
    }
}

}  // namespace
