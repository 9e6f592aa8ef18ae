/*
 * Follows the soak test of the developers' client through one whole round against the computer.
 * The test object plays by itself: the tests here start it, shift the time towards the next
 * matchmaking window, and wait for what it does. What it has counted is read from the labels of
 * its panel, and what it reports is caught as requests on their way to the backend. Both tests
 * need the client at home before BeginTest.
 */
#include "game/devtools/console/console_commands.h"
#include "game/devtools/menu/debug_events.h"
#include "game/devtools/overlays/on_screen_debug.h"
#include "game/devtools/soak/dsync_test_manager.h"
#include "game/match/flow/game_manager.h"
#include "game/meta/progression/ui/ladder/tier_progression_screen.h"
#include "services/backend/traffic.h"
#include "tests/game/devtools/developers_client.h"

namespace {

class Soak : public DevelopersClient {
protected:
    static DsyncTestManager& Test() { return *DsyncTestManager::Instance(); }
    static std::string Label(const std::string& name) { return TextAt("Panel/" + name); }
    // Shifts both clocks by the same amount, so that they still agree. With 250 seconds left and
    // 100 wanted they go 150000 ms ahead; with less left than wanted they go back.
    void GoToWindow(float seconds) {  // before the next one
        const float left = DsyncTestManager::GetSecondsUntilNextMatchmakingWindow();
        Levers().MoveClock(static_cast<std::int64_t>((left - seconds) * 1000));
        ServerTime::SetServerTime(ServerTime::UnixMillisecondsNow() +
                                  static_cast<std::int64_t>((left - seconds) * 1000));
    }
};

TEST_F(Soak, LeavesTheLadderThatOpensByItself) {
    GoHome();
    Test().BeginTest();
    TierProgressionScreen::ShowTierChange(1, 2, true, StackInteraction::PushOnto);
    // Nobody taps here: the running test has to find its own way home from a screen it didn't
    // open.
    Await("the ladder", [] { return ScreenName() == "TierProgressionScreen"; });
    Await("home", [] { return IsAtHome(); });
    Test().EndTest();
}

TEST_F(Soak, PlaysAMatchAndTellsOfIt) {
    GoHome();
    EXPECT_EQ(Test().AIDef(), "standard");
    Test().BeginTest();
    EXPECT_TRUE(SoakTest::Get().IsTestActive());
    Await("the session", [] { return Label("Session") == "Test Session\n1"; });
    // 100 seconds before the window there is time to change the deck, and no match has been played
    // at that change.
    GoToWindow(100);
    Await("another deck", [] { return Test().NumMatchesPlayedAtLastDeckChange() == 0; });
    Await("home", [] { return IsAtHome() && Label("Info").starts_with("Next match"); });
    // Now close to the window, so that the search and the battle follow soon.
    GoToWindow(2);
    Await(
        "the battle", [] { return GameManager::Instance()->IsInGameplayState(); }, 120);
    Frame();
    EXPECT_EQ(Label("Info"), "In Game\nvs. AI");
    Step("soak");
    // An empty answer means that the command was found and ran.
    EXPECT_EQ(ConsoleCommands::Run("win 1"), "");
    Await(
        "the next", [] { return Test().NumMatchesPlayed() == 1 && IsAtHome(); }, 60);
    EXPECT_EQ(Label("Outcomes"), "W: 1\nL: 0\nD: 0");
    EXPECT_EQ(ConsoleCommands::Run("win 1"), "There is no command \"win\".") << "the battle took its commands along";

    std::vector<std::string> told;
    // Listens from here on, so the events of the match before aren't in the list.
    services::Traffic::Instance().requestSent.Add(
        [&](std::int64_t, const services::BackendRequest& request, const std::source_location&) {
            if (request.key == "DsyncTest_AddEvent")
                told.push_back(request.attributes["event"].AsString() + " " + request.attributes["info"].AsString());
        });
    const auto errors = QM::OnScreenDebug::Instance();
    errors->DisplayAssert("no cards", "deck.cpp", "Assert");
    errors->DisplayException("broken", "deck.cpp");
    Test().IncrementDesyncCount();
    Frame();
    // One assert, one exception and one desync, each counted under its own name.
    EXPECT_EQ(Label("Stats"), "ASRT: 1  EXC: 1\nFASTDESYNC: 1");
    Test().EndTest();
    // After the end of the test this must not be reported: "later" is missing from the list below.
    errors->DisplayAssert("later", "deck.cpp", "Assert");
    errors->DismissAll();
    EXPECT_THAT(told, testing::ElementsAre("assert no cards", "exception broken"));
    EXPECT_FALSE(SoakTest::Get().IsTestActive());
    EXPECT_FALSE(Find("Panel/Session"));

    // The replay is asked for after the equipped deck was shuffled, and has to begin all the same.
    Me().DsyncTest_ShuffleEquippedDeck();
    engine::SceneObject::New("Last match").AddComponent<ViewReplayButtonController>().OnViewReplay();
    Await(
        "the last match again",
        [] { return LockstepManager::Instance()->IsReplay() && GameManager::Instance()->IsInGameplayState(); }, 120);
}

}  // namespace
