/*
 * Follows the client through its loading phases: from the battle button to a running match or a
 * reload, through the hints and pictures shown meanwhile, and through boot, pause and resume.
 * Tests bring the client to a game state with EnterFrontEnd or Await, disturb one thing, and then
 * compare the state, the screen or the loading logs the backend received. Overrides for the arena
 * and the tutorial point at local objects, so they are taken back before those go out of scope.
 * The preloader's text table is tested alone, without a client.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/content/asset_bundle.h"
#include "engine/time/clock.h"
#include "game/appflow/root/preloader.h"
#include "game/appflow/screens/general_purpose.h"
#include "game/appflow/screens/loading_screen.h"
#include "game/battleview/hand/card.h"
#include "game/core/messages/application_messages.h"
#include "game/core/services/persist_across_scenes_manager.h"
#include "game/core/services/tutorial_progress.h"
#include "game/match/arena/arena_definition_data.h"
#include "game/match/flow/game_manager.h"
#include "game/online/providers/online_surroundings.h"
#include "game/online/requests/server_time.h"
#include "game/player/model/player_manager.h"
#include "game/ui/skin/label_faults.h"
#include "game/ui/text/ui_text.h"
#include "tests/game/client/application/real_client.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Loading : public testing::Test, public RealClient, public QM::MessageTarget {
public:
    // The focus flag is dropped, so a pause and a resume each leave one entry in the list.
    void OnFocus(bool /*focus*/, float secondsAway) { m_secondsAway.push_back(secondsAway); }

protected:
    // Collects the logs anew from all requests seen so far, so the result grows by one with each
    // match and back() is the latest.
    std::vector<services::Json> LoadingLogs() {
        std::vector<services::Json> logs;
        for (const auto& request : Levers().RequestsSeen()) {
            if (request.key == "LogLoadingGameplay") logs.push_back(request.attributes["log"]);
        }
        return logs;
    }

    // Reports every lesson but the last battle as done, which makes the player a beginner in the
    // last lesson.
    struct LastLesson : TutorialProgress {
        bool IsSetComplete(const std::string& set) const override { return set != "battle_last"; }
    };

    std::vector<float> m_secondsAway;
};

TEST_F(Loading, MilestonesComeInOrderAndTheBackendIsToldOnce) {
    EnterFrontEnd();
    Tap("Battle");
    Await(GameStates::ArenaLoader);
    std::vector<int> milestones;
    // The condition doubles as a recorder: it runs at each poll and notes a value only when it
    // differs from the one before, so 0, 0, 2, 2, 3 is kept as 0, 2, 3. It records before it looks
    // at the state, so the value reached with InGame is kept too.
    Await("the match", [&] {
        const int reached = GameManager::Instance()->GetLocalPlayer()->LoadingProgress();
        if (milestones.empty() || milestones.back() != reached) milestones.push_back(reached);
        return State() == GameStates::InGame;
    });
    EXPECT_THAT(milestones, ElementsAre(0, 2, 3, 4, 5, 6, 7, 8, 9));

    const std::vector<services::Json> logs = LoadingLogs();
    ASSERT_EQ(logs.size(), 1u);
    EXPECT_EQ(logs[0]["success"], services::Json(true));
    EXPECT_EQ(logs[0]["scene"], services::Json("arena_crossing_meadow"));
    EXPECT_TRUE(logs[0]["totalRetries"].IsNull());
}

TEST_F(Loading, AnArenaThatNeverComesIsTriedThreeTimesInEachMatchAndThenTheGameReloads) {
    EnterFrontEnd();
    // The manager receives the address of this object. The override is therefore set back to null
    // before the last battle, which then loads the usual arena and shows that two reloads did no
    // lasting damage.
    ArenaDefinition nowhere;
    nowhere.m_arenaEnvironment = "nowhere";
    nowhere.m_arenaEnvironmentGroup = "meadow";
    GameManager::Instance()->SetDev_OverrideArena(&nowhere);
    for (std::size_t match = 0; match < 2; ++match) {
        Tap("Battle");
        Await(GameStates::CleanUp);
        EnterFrontEnd();
        ASSERT_EQ(LoadingLogs().size(), match + 1);
        const services::Json log = LoadingLogs().back();
        EXPECT_EQ(log["success"], services::Json(false));
        // There is one entry for each of the three tries, so index 2 is the last of them.
        ASSERT_EQ(log["stateInfo"].Size(), 3u);
        EXPECT_EQ(log["stateInfo"].At(2)["failedScene"], services::Json("arena_crossing_nowhere"));
    }
    GameManager::Instance()->SetDev_OverrideArena(nullptr);
    EnterBattle();
}

TEST_F(Loading, ASlowStepIsReportedAndNotCutShort) {
    EnterFrontEnd();
    Tap("Battle");
    Await(GameStates::ArenaLoader);
    // Starting the fade again before each frame keeps it from ever finishing, so the loading step
    // that waits for it hangs until the loop ends.
    for (int frame = 0; frame < 14 * 30; ++frame) {  // a fade that doesn't end
        ScreenFade::Instance()->StartScreenFade(0.5f, 0.0f, ScreenFade::Style::FadeToBlack, 1);
        engine::Loop::RunFrame(c_frame);
    }
    const auto waitsForArena = static_cast<int>(GameManager::LoadingProgress::WaitForAudioDone);
    Await("the arena", [=] { return GameManager::Instance()->GetLocalPlayer()->LoadingProgress() == waitsForArena; });
    // A single frame of 31 seconds makes the arena step look slow without running hundreds of
    // frames, and carries its time over the 30 checked below.
    engine::Loop::RunFrame(31);
    Await(GameStates::InGame);
    Wait(0.5);
    const services::Json steps = LoadingLogs().at(0)["stateInfo"];
    // A slow step is reported twice, once while it still runs and once when it has finished, the
    // second time with its duration.
    EXPECT_EQ(steps.At(0)["longTimeInState"], services::Json("FadeLoadingScreenIn"));
    EXPECT_EQ(steps.At(1)["finishedLongState"], services::Json("FadeLoadingScreenIn"));
    EXPECT_GT(steps.At(1)["stateTime"].AsDouble(), 10);
    const auto& all = steps.Items();
    // The arena's entry is searched for by its key, as its index isn't fixed. Mind the names:
    // longStateFinished is the key for the arena, finishedLongState the one for the fade above.
    const auto arena =
        std::ranges::find_if(all, [](const services::Json& step) { return !step["longStateFinished"].IsNull(); });
    ASSERT_NE(arena, all.end());
    EXPECT_EQ((*arena)["longStateFinished"], services::Json("AsyncLoadArena"));
    EXPECT_EQ((*arena)["loadingScene"], services::Json("arena_crossing_meadow"));
    EXPECT_GT((*arena)["stateTime"].AsDouble(), 30);
}

TEST_F(Loading, AMissingHUDSceneReloadsTheGame) {
    EnterFrontEnd();
    // Once reserved, the scene counts as part of a bundle that isn't there, so loading it fails.
    // Opening a bundle that holds it, after the reload has begun, lets the last battle load.
    engine::ContentInventory::ReserveForBundles({"scenes/GameResults"});
    Tap("Battle");
    Await(GameStates::CleanUp);
    engine::AssetBundle::OpenInPlace("found", {"scenes/GameResults"});
    EnterFrontEnd();
    EXPECT_EQ(LoadingLogs().at(0)["stateInfo"].At(2)["failedScene"], services::Json("GameResults"));
    EnterBattle();
}

TEST_F(Loading, AUnitThatIsNoCardNeedsNoDefinition) {
    Start();
    Levers().ChangeData("definitions", [](services::Json& all) {
        services::Json rest = services::Json::Array();
        for (const services::Json& unit : all.Items()) {
            if (unit["unitId"].AsString() != "logicBulletManager") rest.Add(unit);
        }
        // Makes sure exactly one definition was dropped; had the name matched nothing, the test
        // would pass without testing anything. On failure the lambda returns early and leaves the
        // data as it was.
        ASSERT_EQ(rest.Size(), all.Size() - 1);
        all = rest;
    });
    EnterFrontEnd();
    EnterBattle();
    Wait(20);
    EXPECT_TRUE(GameManager::Instance()->GetBulletManager());
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(Loading, ABeginnerGetsAHintAndTapsToGoOn) {
    EnterFrontEnd();
    LastLesson lesson;
    Tap("Battle");
    Await(GameStates::ArenaLoader);
    // The lesson is set only now, so the way through the front end still runs with the player's
    // real progress.
    TutorialProgress::Set(&lesson);
    Await("the prompt", [] { return Find("LoadingScreen/TapToContinue") && State() == GameStates::ArenaLoader; });
    // Three more seconds show that the screen doesn't go on by itself; it takes the tap on the
    // cover.
    Wait(3);
    EXPECT_EQ(State(), GameStates::ArenaLoader);
    EXPECT_TRUE(Find("Special/FTUELoadingScreen_03/Card"));
    EXPECT_FALSE(Find("TipPanel"));
    EXPECT_THAT(LabelFaults(), IsEmpty());

    Tap("LoadingScreen/Cover");
    Await(GameStates::InGame, 1);
    TutorialProgress::Set(nullptr);
}

TEST_F(Loading, ACardOnAScreenWaitsForThePicturesAndTurnsToItsAbility) {
    Start();
    Await(GameStates::Boot);
    engine::AssetBundle::Open("hint", {{"turned.json", R"({"components": [{"class": "RectTransform"},
        {"class": "LoadingScreenHUDCard", "m_card": "*/Card", "m_unitId": "hCrusher", "m_showAbilityFromAnim": true}],
        "children": [{"name": "Card", "extends": "hud/card/card"}]})"}});
    const engine::Ref<engine::SceneObject> hint =
        engine::Instantiate(dynamic_cast<engine::SceneObject&>(*engine::Content::Load("turned")));
    // The hint must outlive the scene changes on the way to the front end.
    QM::PersistAcrossScenesManager::PersistAcrossScenes(*hint, true);
    // The card is still hidden at this point, so a search among active objects alone would miss
    // it.
    const engine::Ref<HUDCard> card = hint->GetComponentBelow<HUDCard>(engine::Inactive::Include);
    EnterFrontEnd();
    EXPECT_FALSE(card->sceneObject().IsActive());

    // Switching the hint off and on enables its components a second time, now in the front end,
    // and this time the card appears with its ability side.
    hint->SetActive(false);
    hint->SetActive(true);
    Wait(0.1);
    EXPECT_TRUE(card->sceneObject().IsActive());
    EXPECT_TRUE(card->IsInAbilityMode());
}

TEST_F(Loading, FromTheSecondTierOnTheArenaIsShownWithATip) {
    EnterFrontEnd();
    PlayerManager::Instance()->DEV_AwardRankPoints(400);
    Await("the promotion", [] { return PlayerManager::Player().Tier() > 1; });
    // The comma runs GoOn() at each poll to get past whatever covers the front end after the
    // promotion; only the search for the button decides when to stop.
    Await("the battle button", [] { return GoOn(), FindInReach("Battle") != nullptr; });
    Tap("Battle");
    Await("the picture", [] { return Find("ArenaPicture") != nullptr; });
    const engine::Texture* const picture = Find("ArenaPicture")->GetComponent<engine::RawImage>()->GetTexture();
    ASSERT_TRUE(picture);
    EXPECT_THAT(picture->Name(), testing::EndsWith("loading_" + GameManager::Instance()->GetArenaEnvironmentId()));
    Wait(0.1);
    EXPECT_NE(Find("TipPanel/Tip")->GetComponent<UIText>()->Text(), "");
    EXPECT_GT(Find("Busy")->GetComponent<engine::CanvasGroup>()->Alpha(), 0);
    EXPECT_FALSE(Find("OpponentBar"));  // nobody else is loading
    EXPECT_THAT(LabelFaults(), IsEmpty());

    for (const int width : {1440, 2520}) {
        engine::Device::Current().screenWidth = width;
        Wait(0.05);
        const auto& image = *Find("ArenaPicture")->GetComponent<engine::RawImage>();
        // The part of the 16:9 picture that is shown must have the shape of the screen. At 1440 by
        // 1080 that is 0.75 of its width and full height: 0.75 * 16 / 9 = 1.33 = 1440 / 1080. At
        // 2520 the full width is used and about 0.76 of the height.
        EXPECT_NEAR(image.UvRect().width * 16 / (image.UvRect().height * 9), width / 1080.0, 0.01) << "it is stretched";
        // One side is always used in full, so no more is cut off than the shape demands.
        EXPECT_EQ(std::max(image.UvRect().width, image.UvRect().height), 1);
    }
}

TEST_F(Loading, AScreenGivesWayToDialogsAndLeavesTheQueueHoweverItEnds) {
    Start();
    Await("the consent dialog", [] { return FindInReach("Accept") != nullptr; });
    Wait(0.1);
    const engine::Ref<engine::SceneObject> boot = Find("BootScreen");
    EXPECT_EQ(boot->GetComponent<engine::Canvas>()->SortingOrder(), LoadingScreen::c_orderInLayerIfDialogActive);
    EXPECT_FALSE(Find("BootScreen/Logo"));

    // A second screen beside the boot screen blocks the way on until one of the two is gone.
    engine::Scenes::Load("Loading", engine::LoadSceneMode::Additive);
    Wait(0.1);
    EXPECT_FALSE(LoadingScreen::CanContinueAfterLoading());  // there are two
    engine::DestroyNow(Find("LoadingScreen"));
    EXPECT_TRUE(LoadingScreen::CanContinueAfterLoading());

    // A dismissed screen leaves the count at once but lives on while it fades, so the reference
    // turns false only later.
    LoadingScreen::Dismiss();
    EXPECT_EQ(LoadingScreen::NumActiveScreens(), 0);
    Wait(0.1);
    EXPECT_TRUE(boot);  // it fades
    Wait(0.4);
    EXPECT_FALSE(boot);
}

TEST_F(Loading, ResumingTellsHowLongThePlayerWasAwayByTheServersClock) {
    const auto stayAway = [](std::chrono::seconds deviceAhead) {
        engine::Loop::ApplicationPaused(true);
        // The clock is moved between pause and resume, so the shift looks like time spent away.
        // Without a valid server time there is nothing to move it against, and it stays.
        if (ServerTime::IsServerTimeValid()) engine::Clock::SetUtcNow(ServerTime::UTCTimeNow() + deviceAhead);
        engine::Loop::ApplicationPaused(false);
    };
    Start();
    QM::Messaging::AddListener(Messages::OnApplicationFocusChangedWithTime, this, &Loading::OnFocus);
    Await(GameStates::WaitForAuth);
    stayAway(std::chrono::seconds(60));  // no clock is known yet
    EnterFrontEnd();
    stayAway(std::chrono::seconds(60));
    Await("the clock", ServerTime::IsServerTimeValid);
    Wait(0.1);
    stayAway(std::chrono::seconds(-60));
    // The entries come in pairs, pause then resume. The first stay gives 0 as no server time is
    // known, the second gives 60, and the third, with a clock set back by a minute, gives 0 and
    // not -60.
    EXPECT_THAT(m_secondsAway, ElementsAre(0, 0, 0, testing::FloatNear(60, 1), 0, 0));

    // The server's clock now lies 30 seconds behind the device's. That gap must not count as
    // absence, so the resume below still reports about 0.
    ServerTime::SetServerTime(ServerTime::UnixMillisecondsNow() - 30'000);  // no two clocks agree
    engine::Loop::RunFrame(0.03);
    m_secondsAway.clear();
    engine::Loop::ApplicationPaused(true);
    engine::Loop::ApplicationPaused(false);
    EXPECT_THAT(m_secondsAway, ElementsAre(0, testing::FloatNear(0, 0.1f)));

    Wait(2);
    EXPECT_NEAR(ApplicationStatus::Get().SecondsSinceFocus(), 2, 0.1);
    EXPECT_EQ(ApplicationStatus::Get().GameStateName(), "FrontEnd");
}

TEST_F(Loading, ASceneThatStartsByItselfBringsUpTheApplicationOnce) {
    StartClientProcess();
    engine::SceneObject::New("First").AddComponent<SceneHelper>();
    Await(GameStates::WaitForAuth);
    engine::SceneObject::New("Second").AddComponent<SceneHelper>();
    Wait(0.2);
    // The second helper finds the application running, and its object is removed without a second
    // state machine coming up.
    EXPECT_FALSE(Find("Second"));
    EXPECT_EQ(FindAll("CorvaneFSM").size(), 1u);
}

TEST(PreloaderTable, SaysWhatItLacks) {
    using QM::Language;
    // All rows ask for "B" on an English device. In the first, "B" is the second id, so the second
    // English text is the answer, although German is listed first. With ids but no languages the
    // id itself comes back; the other gaps are named in the text.
    const struct {
        std::vector<std::string> ids;
        std::vector<QM::PreloaderLanguage> languages;
        const char* text;
    } cases[] = {
        {{"A", "B"}, {{Language::de_DE, {"Ah", "Beh"}}, {Language::en_GB, {"Ay", "Bee"}}}, "Bee"},
        {{}, {}, "NO DATA"},
        {{"A"}, {}, "B"},
        {{"A", "B"}, {{Language::en_GB, {"Ay"}}}, "STRING LIST LENGTH MISMATCH!"},
        {{"A", "B"}, {{Language::de_DE, {"Ah", "Beh"}}}, "LANGUAGE NOT FOUND"},
    };
    engine::Device::Current().language = engine::DeviceLanguage::English;
    for (const auto& [ids, languages, text] : cases) {
        QM::PreloaderLocs table;
        table.m_stringIds = ids;
        table.m_languages = languages;
        EXPECT_EQ(table.GetString("B"), text);
    }
    engine::ResetProcess();
}

}  // namespace
