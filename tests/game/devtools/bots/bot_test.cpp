/*
 * Runs the game with a bot scenario and judges it by the reports it sends. Launch only stores a
 * function in beforeFirstFrame; when that runs, it puts a local server in place for the reports
 * and then starts DevTools. The tests wait until the engine is asked to quit and then read whether
 * the scenario failed.
 */
#include <gmock/gmock.h>

#include "game/devtools/bots/bot_logger.h"
#include "game/devtools/bots/launch_data.h"
#include "tests/game/devtools/developers_client.h"

namespace {

// Launched by a harness, which collects the reports.
class LaunchedByAHarness : public DevelopersClient {
protected:
    void Launch(int scenario) {
        beforeFirstFrame = [this, scenario] {
            // ServeLocally returns the server used until now. It is kept because requests other
            // than reports, such as those for local files, still have to reach it.
            m_files = services::WebRequest::ServeLocally([this](std::string_view target) {
                if (!target.starts_with("/reports?")) return m_files(target);
                reports.emplace_back(target);
                return services::WebResponse{200, "", ""};
            });
            DevTools::Start({.scenario = scenario, .logTo = std::string(services::c_localFileAddress) + "reports"});
        };
    }
    std::vector<std::string> reports;

private:
    services::WebRequest::LocalServer m_files;
};

TEST_F(LaunchedByAHarness, TheGameGoesHomeTellsOfItAndEnds) {
    Launch(1);
    Start();
    Await("the end", [] {
        // Called at every check of the wait, so the game keeps moving; the test below leaves it
        // out and the scenario stands still.
        GoOn();
        return engine::Loop::QuitRequested();
    });
    EXPECT_FALSE(DevTools::HasScenarioFailed());
    const auto& scenarios = *engine::Resources::Load<BotActionSequenceConfiguration>("Basic");
    EXPECT_THAT(scenarios.GetConfigScenarioIDs(), testing::ElementsAre(1, 2));
    using testing::Contains;
    using testing::HasSubstr;
    // Reports arrive in the order they were sent, and the time limit has to be the first of them.
    EXPECT_THAT(reports.front(), HasSubstr("timeoutLength=120&type=SetTimeout&timestamp="));
    EXPECT_THAT(reports, Contains(HasSubstr("sceneName=FrontEnd_3D&type=SceneLoaded")));
    EXPECT_THAT(reports, Contains(HasSubstr("newState=FrontEnd&type=FSMStateChange")));
    EXPECT_THAT(reports, Contains(HasSubstr("type=FinishedFinalBotAction")));
}

TEST_F(LaunchedByAHarness, AScenarioThatStandsStillHasFailed) {
    Launch(2);
    GoHome();  // and nobody presses "Battle"
    Await(
        "the end", [] { return engine::Loop::QuitRequested(); }, 500);
    EXPECT_TRUE(DevTools::HasScenarioFailed());
}

}  // namespace
