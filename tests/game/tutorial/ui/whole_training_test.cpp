/*
 * Plays the whole tutorial through the real user interface, with a simulated player who does what
 * the screen points at, and checks where he ends up: lessons complete, the footman upgraded, the
 * name set. Each test sets flags and hooks of the fixture first, as they take effect while
 * LearnAll or single calls of TakeATurn drive the client. Hooks such as onStep and runFrame let a
 * test look at the screen or do mischief in the midst of a lesson. Two seeded suites go further:
 * one meddles at random before it obeys, the other suffers mishaps all along and finally compares
 * client and server.
 */
#include <iostream>
#include <random>

#include "engine/canvas/pointer_event.h"
#include "engine/device/device.h"
#include "game/battleview/hand/action_button.h"
#include "game/battleview/hud/hud.h"
#include "game/core/text/languages.h"
#include "game/match/flow/match_controller.h"
#include "game/online/session/game_server_backend.h"
#include "game/ui/skin/label_faults.h"
#include "game/ui/text/data_binding.h"
#include "tests/game/client/journeys/belongings.h"
#include "tests/game/client/journeys/first_hour.h"
#include "tests/game/tutorial/ui/obedient.h"

namespace {

// In pixels, whichever canvas it lies on.
engine::Rect OnScreen(const engine::SceneObject& object) {
    // Corners 0 and 2 lie diagonally opposite, which is enough for an upright rectangle. Each
    // object is projected by the camera of its own canvas, so rectangles from different canvases
    // can be compared. Corners that land at (100, 50) and (300, 120) give x 100, y 50, width 200,
    // height 70.
    const auto corners = engine::RectTransform::Of(object)->WorldCorners();
    const engine::Camera& camera = *engine::Canvas::Above(object)->WorldCamera();
    const engine::Vec3 lower = camera.WorldToScreen(corners[0]), upper = camera.WorldToScreen(corners[2]);
    return {lower.x, lower.y, upper.x - lower.x, upper.y - lower.y};
}

TEST_F(Obedient, GetsThroughTheWholeTrainingByDoingOnlyWhatTheScreenSays) {
    // On the way, each thing that is said is looked at on other devices: it fits, and covers nothing that it is about.
    struct PlayersDevice {
        QM::Language language;
        int width, height;
    };
    // The order matters at the end: nothing resets the device after the loop, so the lesson goes
    // on in the language and size of the last entry.
    constexpr PlayersDevice c_devices[] = {{QM::Language::ru_RU, 1280, 720},
                                           {QM::Language::de_DE, 1024, 768},
                                           {QM::Language::ja_JP, 1440, 720},
                                           {QM::Language::en_GB, 1280, 720}};
    // Counts how often the step comes up, not whether it does: the comparison adds 0 or 1, and the
    // test expects exactly 1 at the end, so a lesson that is taught twice fails as well.
    int upgradesTaught = 0;
    onStep = [&](const std::string& step) {
        upgradesTaught += step == "lesson_upgrade";
        for (const auto& [language, width, height] : c_devices) {
            engine::Device::Current().screenWidth = width;
            engine::Device::Current().screenHeight = height;
            QM::Languages::SetCurrentLanguage(language);
            // What bindings have written follows no language by itself: outside tests it changes only between two runs.
            for (DataBindingView* const view : engine::Scenes::FindAll<DataBindingView>())
                DataBinding::MarkChanged(*view);
            // The new size and language reach the labels only as frames run, so nothing is
            // measured before some have passed.
            for (int frame = 0; frame < 3; ++frame) Frame();
            // Only faults that mention a lesson or a dialog count here; whatever else LabelFaults
            // reports does not fail this test.
            EXPECT_THAT(LabelFaults(), testing::Not(testing::Contains(testing::ContainsRegex("Lessons/|DLG_"))))
                << step << ", " << width << " x " << height;
            const engine::SceneObject* const line = Find("Line/Bubble");
            const UITag* const shown = Shown();
            // Without a bubble, or without anything pointed at, there is nothing to compare. The
            // labels have been checked by then, and the next device still gets its turn.
            if (!line || !shown) continue;
            const engine::Rect a = OnScreen(*line), b = OnScreen(shown->sceneObject());
            // Two rectangles overlap only if they do so on both axes. The comparisons are strict,
            // so edges may touch: a bubble from x 100 to 300 beside a target that begins at 300
            // passes, as 300 < 300 is false.
            EXPECT_FALSE(a.x < b.XMax() && b.x < a.XMax() && a.y < b.YMax() && b.y < a.YMax())
                << step << " lies over " << shown->TagName() << ", " << width << " x " << height;
        }
    };
    LearnAll(10);
    EXPECT_EQ(PlayerManager::Player().DisplayName(), "Robin");
    EXPECT_EQ(FootmansLevel(), 2);
    EXPECT_EQ(upgradesTaught, 1);
}

// He upgrades all the same, or he would never reach the second level. Then a hand shows where to begin.
TEST_F(Obedient, WhoKnowsSuchGamesNeedsNoMoreThanThreeBattles) {
    knowsSuchGames = true;
    LearnAll(8);
    // This set must stay open, which shows that the short way was really taken; the level below
    // shows that the upgrade was not dropped along with it.
    EXPECT_FALSE(TutorialProgress::Get().IsSetComplete("frontend_1-2_deck"));
    EXPECT_EQ(FootmansLevel(), 2);

    const auto isPointedAt = [] { return Find("FreeComet/FTUE_HighlightTap") != nullptr; };
    // The condition acts as well as asks: GoOn runs each time it is evaluated, so whatever lies
    // before the hand is passed while waiting.
    Await("a hand at the free comet", [&] {
        GoOn();  // the gift of welcome comes first
        return isPointedAt();
    });
    Wait(1);
    Step("free_comet");
    Await("its end", [&] { return !isPointedAt(); });
}

TEST_F(Obedient, WhoKeepsHisGemsLearnsToUpgradeAllTheSame) {
    winsAtOnce = keepsGems = true;
    LearnAll(8);
    EXPECT_FALSE(TutorialProgress::Get().IsSetComplete("frontend_2-1_comet"));
    EXPECT_EQ(FootmansLevel(), 2);
}

// The lesson about upgrades can wait for a battle on the ladder, which pays like any other.
TEST_F(Obedient, MayFightForRankPointsBeforeHeLearnsToUpgrade) {
    winsAtOnce = knowsSuchGames = true;
    AwaitBattle();
    while (!Set("frontend_3-2_name").IsComplete()) TakeATurn();
    // Read before the battle for rank points begins, so the comparison at the end shows what that
    // battle has brought.
    const int rankPoints = PlayerManager::Player().RankPoints();
    GoHome();
    EnterBattle();
    GameManager::Instance()->GetMatchController()->EndMatch(true, "3");
    Await("what he won", [] { return Find("Results/RankPoints") != nullptr; });
    Wait(3);
    Step("ranked_results");
    GoHome();
    EXPECT_GT(PlayerManager::Player().RankPoints(), rankPoints);
    // The lesson has only been put off: after the battle the deck tab must be pointed at again,
    // and from there ordinary turns lead to the last set.
    Await("the lesson", [] { return Shown() && Shown()->TagName() == "Tab_DeckScreen"; });
    while (!Lessons().IsLastSetComplete()) TakeATurn();
    EXPECT_EQ(FootmansLevel(), 2);
}

// "His card is now his hammer. Drop it on them!", however long that takes.
TEST_F(Obedient, TheCrusherLivesUntilHisHammerFalls) {
    winsAtOnce = true;
    AwaitBattle();
    while (!Set("battle_FTUE_0").IsComplete() || !GameManager::Instance()->IsInGameplayState()) TakeATurn();
    // The button is looked up anew at each call. No button at all and a button that still holds
    // the unit both count as no hammer.
    const auto holdsHammer = [] {
        const HUDActionButton* const card = HUD::Instance()->GetButtonForUnit("hCrusher");
        return card && card->CardSlot()->IsHeroAbility();
    };
    // Plays until one card is down and is not asked again, so from then on nobody drops the hammer
    // and the loop below merely waits.
    CardPlayer player;
    while (player.CardsPlayed() == 0) player.TakeATurn();
    Await("the hammer", holdsHammer);
    // Runs until the battle ends by itself and asks once a second. The assertion leaves the test
    // at the first failure, so the message tells how long he lived.
    for (int seconds = 0; GameManager::Instance()->IsInGameplayState(); ++seconds) {
        ASSERT_TRUE(holdsHammer()) << "the Crusher has died after " << seconds << " s";
        Wait(1);
    }
}

// New cards are there and in the deck before anybody asks for it.
TEST_F(Obedient, WhoIsAheadOfTheLessonsIsLedOnAllTheSame) {
    winsAtOnce = true;
    // The hook has to be in place before LearnAll starts the client, as it changes the data a new
    // player begins with.
    beforeFirstFrame = [this] {
        Levers().ChangeData("new_player", [](services::Json& start) {
            start["learner"]["deck"]["units"] =
                services::Json::Array({"uFootman", "uLancer", "uArcher", "uDrake", "hCrusher", "uGunner", "uSquad"});
        });
    };
    LearnAll(10);
    // Having the cards already must not leave a lesson open behind him, so each of these sets is
    // asked for by name.
    for (const char* const set : {"frontend_1-1_comet", "frontend_1-2_deck", "frontend_2-1_comet"})
        EXPECT_TRUE(TutorialProgress::Get().IsSetComplete(set)) << set;
}

TEST_F(Obedient, IsLedOnFromTheDeckAfterARefusedCometAndWhenTheSessionEndsAtTheName) {
    winsAtOnce = true;
    // Each flag lets its disturbance happen once. std::exchange returns the old value and sets
    // true: at the first match it returns false and the branch runs, at the second it returns true
    // and the branch is skipped. The name is compared first, so other steps leave the flag alone.
    bool wasAtDeck = false, isRefused = false, hasEnded = false;
    onStep = [&](const std::string& step) {
        if (step == "MatchWinGachaPanel1" && !std::exchange(wasAtDeck, true)) {
            Tap("DeckNavButton");
            Wait(1);
            EXPECT_TRUE(Shown() && Shown()->TagName() == "Tab_HomeScreen");
            Tap("HomeNavButton");
            Wait(1);
        }
        if (step == "CometOpenNow" && !std::exchange(isRefused, true))
            Levers().FailNext("Gacha_ClaimBoxContents", "BUSY");
        // Depends on the open dialog rather than on the step, so the session is gone while the
        // name is still being asked for. The name must arrive nevertheless.
        if (DialogName() == "DLG_RenamePlayer" && !std::exchange(hasEnded, true))
            Levers().EndSessions(GameServerBackend::Instance()->UserId());
    };
    LearnAll(10);
    // Without this the test could pass although one of the disturbances never came about.
    EXPECT_TRUE(wasAtDeck && isRefused && hasEnded);
    EXPECT_EQ(PlayerManager::Player().DisplayName(), "Robin");
}

TEST_F(Obedient, IsWelcomedWithAGiftAndSpendsTheRestOfTheFirstHourLikeEverybody) {
    winsAtOnce = true;
    // The gift is awaited only after the lessons, but the server must be told of both before it
    // starts, hence the hook.
    changeServerSettings = [](server::HostSettings& settings) {
        settings.server.teachesNewPlayers = settings.server.givesGifts = true;
    };
    LearnAll(10);
    Await("the gift", [] { return DialogText().find(QM::Text::Get("STR_GIFT_WELCOME")) != std::string::npos; });
    GoHome();
    FirstHour hour(*this);
    // The chapters share one client and run in this order, so each meets what the earlier ones
    // have left behind.
    for (void (FirstHour::*const chapter)() :
         {&FirstHour::OpenTheFreeComet, &FirstHour::TakeTheGiftOfTheDay, &FirstHour::ChangeTheDeck,
          &FirstHour::SwitchTheMusicOff, &FirstHour::WinAMatch, &FirstHour::GoShopping, &FirstHour::ComeBack}) {
        Wait(2);
        GoHome();  // past what home offers
        (hour.*chapter)();
    }
}

// A seed in the environment replaces the usual ones, to repeat a single run: with the variable set
// to 7 the suite runs once with 7, without it once for each usual seed. Text that does not begin
// with a number makes std::stoi throw.
std::vector<int> Seeds(const char* variable, std::vector<int> usual) {
    if (const char* const seed = std::getenv(variable)) return {std::stoi(seed)};
    return usual;
}

// Taps, holds, drags and presses Escape at random, and does as he is told only later.
class Meddler : public Obedient, public testing::WithParamInterface<int> {
protected:
    // The same number goes to the fixture and to m_random, so one seed stands for the whole run.
    Meddler() { Seed(static_cast<std::uint32_t>(GetParam())); }

    void Meddle() {
        // An earlier tap or Escape may have asked the game to quit; the next touch needs a client
        // that runs.
        if (engine::Loop::QuitRequested()) Restart();
        Finger(engine::TouchPhase::Began, Something());
        if (Below(3) == 0) Wait(0.6);  // which lifts a card
        // Chosen only after the wait, since the screen may have changed meanwhile. Two times in
        // three the finger is lifted there without having moved first. Began is followed by Ended
        // either way, so no touch is left lying.
        const engine::Vec2 end = Something();
        if (Below(3) == 0) Finger(engine::TouchPhase::Moved, end);
        Finger(engine::TouchPhase::Ended, end);
        if (Below(25) == 0) Press(engine::Key::Escape);
        // From 0 to 1.4 seconds in steps of a tenth; dividing by 10.0 keeps the fraction.
        Wait(Below(15) / 10.0);
    }

private:
    // The middle of what can be pressed, or any place.
    engine::Vec2 Something() {
        // Gathered afresh at each call, because objects come and go between touches. An object
        // with two click handlers is listed twice and is thus chosen more often.
        std::vector<engine::SceneObject*> things;
        for (engine::Component* const component : engine::Scenes::FindAll<engine::Component>()) {
            if (dynamic_cast<engine::PointerClickHandler*>(component)) things.push_back(&component->sceneObject());
        }
        // Much of what is listed may be out of reach, so the search gives up after ten tries and
        // takes any point of the screen instead.
        for (int tries = 0; tries < 10 && !things.empty(); ++tries) {
            const engine::SceneObject& thing =
                *things[static_cast<std::size_t>(Below(static_cast<int>(things.size())))];
            if (IsInReach(thing)) return MiddleOf(thing);
        }
        return {static_cast<float>(Below(1280)), static_cast<float>(Below(720))};
    }
    // Yields 0 to limit - 1, so limit must be above zero. A draw of 17 with limit 15 gives 2.
    int Below(int limit) { return static_cast<int>(m_random() % static_cast<unsigned>(limit)); }

    std::mt19937 m_random{static_cast<std::uint32_t>(GetParam())};
};

TEST_P(Meddler, IsLockedInNowhere) {
    constexpr int c_deeds = 300, c_mostTurns = 600;
    Start();
    for (int deeds = 0; deeds < c_deeds; ++deeds) Meddle();
    // Meddle looks for a wish to quit only when it begins, so one left by the last deed is dealt
    // with here.
    if (engine::Loop::QuitRequested()) Restart();
    winsAtOnce = true;
    // The limit turns a player who is stuck into a failure that tells where he stands, instead of
    // a test that never ends.
    for (int turns = 0; turns < c_mostTurns && !HasLearntAll(); ++turns) {
        TakeATurn();
        FindBack();
    }
    EXPECT_TRUE(HasLearntAll()) << Whereabouts() << '\n' << Lessons().WhatIsAwaited();
    EXPECT_FALSE(PointerInputModule_QM::IsInputRestricted());
}
INSTANTIATE_TEST_SUITE_P(Seed, Meddler, testing::ValuesIn(Seeds("CORVANE_MEDDLER_SEED", {1, 2})),
                         testing::PrintToStringParamName());

// Meanwhile the client is killed, requests and answers are lost, the session ends, the server rests, battles are lost.
class HardTraining : public Obedient, public testing::WithParamInterface<int> {
protected:
    // Thrown from within a frame, however deep in a turn that frame is run, so that the rest of
    // the turn is abandoned and Live can begin again with a new client.
    struct Killed {};

    HardTraining() {
        Seed(static_cast<std::uint32_t>(GetParam()));
        // Counts each frame and strikes when the planned one is reached. The next is planned 300
        // to 1199 frames ahead: at frame 600 a draw of 250 gives 1150. This is done before Strike,
        // which may leave by an exception.
        runFrame = [this](double seconds) {
            engine::Loop::RunFrame(seconds);
            if (++m_frame < m_nextMishap) return;
            m_nextMishap = m_frame + 300 + Below(900);
            Strike();
        };
        beforeFirstFrame = [this] { SetResting(false); };
    }

    // One turn in the life of the player, begun with a start if the client was killed before.
    // Being killed is an ordinary end of a turn. The frame count belongs to the fixture, so the
    // plan of mishaps goes on across restarts.
    void Live() {
        try {
            if (!IsRunning()) Start();
            if (Below(6) == 0) TouchTheWrongThings();
            TakeATurn();
        } catch (const Killed&) {
        }
    }
    void EndMishaps() {
        // No run reaches that frame, so nothing strikes any more. A maintenance that is still on
        // would otherwise have been ended by the next strike, so it is ended here.
        m_nextMishap = std::numeric_limits<int>::max();
        SetResting(false);
    }

private:
    // And finds back to what the lesson points at.
    void TouchTheWrongThings() {
        Tell("touches the wrong things");
        // Something is tapped on purpose only outside battle; there, or if nothing is shown, only
        // the random taps follow.
        if (const UITag* const shown = State() == GameStates::FrontEnd ? Shown() : nullptr)
            TapAt(MiddleOf(shown->sceneObject()));  // even if it is to be held
        for (int count = 4; count > 0; --count) {
            TapAt({static_cast<float>(Below(1280)), static_cast<float>(Below(720))});
            Wait(0.3);
        }
        FindBack();
    }
    void Strike() {
        const std::string player = GameServerBackend::Instance()->UserId();
        const char* const key = "FTUE_SetProgress";
        // If the server was resting, this strike only wakes it: the case is -1 and nothing else
        // happens, so maintenance lasts from one strike to the next. Otherwise 6 and 7 also fall
        // to the default, and a quarter of the draws does no harm.
        switch (SetResting(false) ? -1 : Below(8)) {
            case 0:
                Tell("killed");
                Kill();
                throw Killed();
            case 1:
                Tell("a request is lost");
                return Levers().LoseNextRequest(key);
            case 2:
                Tell("an answer is lost");
                return Levers().LoseNextAnswer(key);
            case 3:
                Tell("an answer is late");
                return Levers().DelayNext(key, 4000);
            case 4:
                Tell("the session is ended");
                return Levers().EndSessions(player);
            case 5:
                Tell("maintenance");
                // The status file changes before the message is pushed, so a client that looks it
                // up on hearing the news finds the server resting.
                SetResting(true);
                return Levers().Push(player, "ServerUnderMaintenance", services::Json::Object());
            case 6:
                Tell("the general is nearly dead");
                // Outside a battle there is no general to wound. One point of health is left, so
                // the defeat still has to come from the battle itself.
                if (GameManager::Instance()->IsInGameplayState())
                    GameManager::Instance()->GetLocalPlayer()->OverrideGeneralUnitCurrentHealth(Fixed(1));
                return;
            default:
                return;
        }
    }
    // Whether that changes anything.
    bool SetResting(bool resting) {
        constexpr const char* c_statusFile = "corvane/live/config/config.json";
        if (!IsRunning()) return false;
        // The original comes back in either case, so a replacement never builds on an earlier one.
        Own().GetFiles().Restore(c_statusFile);
        if (resting) Own().GetFiles().Replace(c_statusFile, R"({"ServerState": 0, "PullRate": 2})");
        // Going from false to true returns true, asking for true again returns false. Strike
        // relies on this to know whether it has just ended a maintenance.
        return std::exchange(m_isResting, resting) != resting;
    }
    void Tell(const char* mishap) {
        // Speaks only when a single seed is being repeated. std::endl flushes, so the last mishap
        // is readable even if the run then breaks off.
        if (std::getenv("CORVANE_HARD_TRAINING_SEED")) std::cout << mishap << ": " << Whereabouts() << std::endl;
    }
    int Below(int limit) { return static_cast<int>(m_random() % static_cast<unsigned>(limit)); }

    std::mt19937 m_random{static_cast<std::uint32_t>(GetParam())};
    int m_frame = 0;
    int m_nextMishap = 600;
    bool m_isResting = false;
};

TEST_P(HardTraining, LeadsHomeAllTheSameAndGivesEachThingOnce) {
    constexpr int c_mostTurns = 1500;
    for (int turns = 0; turns < c_mostTurns && !HasLearntAll(); ++turns) Live();
    // Must come before the start below: a kill is caught only in Live, and one that struck from
    // here on would end the test.
    EndMishaps();
    if (!IsRunning()) Start();
    // What the last mishaps have lost is sent again, at longer and longer intervals. The server may have known of it:
    // then the game reloads, and the last lesson begins anew.
    for (int times = 0; times < 2; ++times) {
        GoHome();  // also from the dialog of a session that was ended last, and before the server knew the last lesson
        Await(
            "all lessons", [] { return Lessons().IsLastSetComplete(); }, 200);
        Await(
            "the record", [] { return !TutorialProgress::Get().IsSavePending(); }, 200);
    }
    GoHome();
    EXPECT_TRUE(Lessons().IsLastSetComplete()) << Lessons().EarliestIncompleteSet() << ": " << Whereabouts();
    GoHome();
    Wait(10);
    EXPECT_FALSE(PointerInputModule_QM::IsInputRestricted());
    // The player and his belongings are read while the client still runs, the database only after
    // it has stopped. Anything that only one side has counted makes the two texts differ.
    const std::string player = GameServerBackend::Instance()->UserId();
    const std::string belongings = BelongingsInTheClient();
    Stop();
    EXPECT_EQ(belongings, BelongingsOnTheServer(ServerDatabase(), player));
}

INSTANTIATE_TEST_SUITE_P(Seed, HardTraining, testing::ValuesIn(Seeds("CORVANE_HARD_TRAINING_SEED", {1, 9})),
                         testing::PrintToStringParamName());

}  // namespace
