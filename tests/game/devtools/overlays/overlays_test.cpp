/*
 * Tests what developers see over the game: error panels, counters, alerts and the memory report.
 * The fixture listens in on the error display, so a test can tell what was reported from what is
 * on show at the moment. Errors are raised directly or by way of the log, an assertion or a
 * guarded call, while counters and reports are mostly switched by console commands. The last test
 * feeds memory figures to the flow without a client.
 */
#include "engine/base/guard.h"
#include "game/core/services/module_log.h"
#include "game/core/settings/debug_values.h"
#include "game/core/settings/settings.h"
#include "game/devtools/console/console_commands.h"
#include "game/devtools/overlays/alerts.h"
#include "game/devtools/overlays/memory_report.h"
#include "game/devtools/overlays/on_screen_debug.h"
#include "game/platform/memory_monitor.h"
#include "game/platform/performance/performance_manager.h"
#include "tests/game/devtools/developers_client.h"

namespace {

using QM::OnScreenDebug;

class DebugOverlays : public DevelopersClient {
protected:
    static OnScreenDebug& Debug() { return *OnScreenDebug::Instance(); }
    static std::string Title() { return Find("AssertPanel") ? TextAt("AssertPanel/Title") : ""; }
    // A reference to the live setting, so a test can change it by assignment.
    static bool& UniqueOnly() { return QM::Settings::Instance().BuildConfig->OnScreenDebugUniqueErrorsOnly; }

    // The callback keeps a pointer to this fixture and notes the type and text of what is
    // reported, whether or not the panel shows it yet.
    void Listen() {
        OnScreenDebug::SetOnScreenDebugCallback([this](const std::string& info, const std::string&,
                                                       const std::string& type,
                                                       bool) { told.push_back(type + " " + info); });
    }
    std::vector<std::string> told;
};

TEST_F(DebugOverlays, TenErrorsWaitAndOneIsShown) {
    GoHome();
    Listen();
    // The first error is on show and the other ten wait, which is the number in the title.
    for (int error = 1; error <= 11; ++error) Debug().DisplayAssert("error " + std::to_string(error), "", "Assert");
    Debug().DisplayAssert("error 1", "", "Assert");
    EXPECT_EQ(told.size(), 11) << "each distinct one";
    EXPECT_EQ(Title(), "Assert! (10)");
    EXPECT_EQ(TextAt("AssertPanel/Info"), "error 1");
    // Dismissing brings up the next in order of arrival and leaves nine waiting.
    Tap("AssertPanel/AssertDismiss");
    EXPECT_EQ(TextAt("AssertPanel/Info"), "error 2");
    EXPECT_EQ(Title(), "Assert! (9)");
    Debug().DismissAll();
    EXPECT_EQ(Title(), "");

    // With the setting off, a text that was already shown is accepted again.
    UniqueOnly() = false;
    Debug().DisplayAssert("error 1", "", "Assert");
    // No number stands in the title when nothing waits behind the error on show.
    EXPECT_EQ(Title(), "Assert!");
    Debug().DisplayException("a broken thing", "somewhere");
    // The listener hears of the exception at once, though the panel still shows the assertion
    // until that is dismissed.
    EXPECT_EQ(told.back(), "EXCEPTION a broken thing");
    Tap("AssertPanel/AssertDismiss");
    EXPECT_EQ(Title(), "ENGINE EXCEPTION!");
}

TEST_F(DebugOverlays, WhatGoesWrongInTheGameIsToldOnce) {
    GoHome();
    Listen();
    Tolerate("no cards");
    Tolerate("broken");
    // Three ways for an error to arrive: the log, a failed assertion and an exception caught by
    // the guard, which puts its own label before the message.
    QM::ModuleLog::Get("Deck").Error("no cards in it");
    QM::Debug::Assert(false, "no cards at all");
    engine::Guarded(nullptr, "a test", [] { throw engine::Error("broken"); });
    EXPECT_THAT(told,
                testing::ElementsAre("Error no cards in it", "Assert no cards at all", "EXCEPTION a test: broken"));
    Frame();
    Step("error");

    // One that the listener itself raises.
    Tolerate("lost");
    OnScreenDebug::SetOnScreenDebugCallback([&](const std::string& info, const std::string&, const std::string&, bool) {
        told.push_back(info);
        // This assertion is raised while the first is still being reported. It must not reach the
        // listener again, or the two would call each other without end.
        QM::Debug::Assert(false, "lost " + std::to_string(told.size()));
    });
    told.clear();
    Debug().DisplayAssert("first", "", "Assert");
    EXPECT_EQ(told, std::vector<std::string>{"first"});
}

TEST_F(DebugOverlays, CountersAreShownAndHiddenByCommands) {
    // Set before the client starts, so that there is something to draw and the draw calls can be
    // counted.
    window = engine::WindowOptions{.width = 1280, .height = 720, .offscreen = true};
    GoHome();
    EXPECT_FALSE(Find("Counters/FrameRate"));
    ConsoleCommands::Run("fpstoggle");
    ConsoleCommands::Run("perfstats 1");
    ConsoleCommands::Run("buildinfo");
    // Gives the counters time to gather a full reading before they are read.
    Wait(1.5);
    Step("counters");
    EXPECT_EQ(TextAt("FrameRate/Rate"), "30");
    EXPECT_GT(std::stoi(TextAt("Counters/DrawCalls")), 10);
    EXPECT_EQ(TextAt("Counters/Network"), "WiFi");
    EXPECT_THAT(TextAt("Stats/Costs"), testing::HasSubstr("Worst "));
    EXPECT_THAT(TextAt("Alert/Message"), testing::HasSubstr("Branch: "));
    EXPECT_EQ(MemoryMonitor::Instance()->WarningLimit(), PerformanceManager::CurrentConfig()->MemoryLimit());

    // Turns off the frame rate that fpstoggle turned on, and leaves the other counters in place.
    ConsoleCommands::Run("fps");
    EXPECT_FALSE(Find("Counters/FrameRate"));
    EXPECT_TRUE(Find("Counters/DrawCalls"));
    QM::OnScreenDebugAlerts::Instance()->DisplayAlert("second");
    // The alert with the build's details is still up or waiting, so the second one may appear only
    // after it.
    Await("the second alert", [] { return Find("Alert/Message") && TextAt("Alert/Message") == "second"; });
    Wait(5.5);
    EXPECT_FALSE(Find("OnScreenDebugAlerts/Alert"));
    ConsoleCommands::Run("perfstats 0");
}

TEST_F(DebugOverlays, MemoryIsComparedPointByPoint) {
    GoHome();
    const auto* const original = engine::Resources::Load<engine::SceneObject>("Prefabs/MemoryReport");
    engine::SceneObject& report = engine::Instantiate(*original);
    QM::MemoryLimitMarkers before, now;
    // The figures rise by 1, rise by 1.5 and fall by 2, to get a different colour for each: yellow
    // for a small rise, red for a larger one and green for a fall. The point "nowhere" has no
    // figure in the second run and gets no row, which leaves three.
    before.memoryMarkers = {{"boot", 100}, {"home", 100}, {"battle", 100}, {"nowhere", 1}};
    now.memoryMarkers = {{"boot", 101}, {"home", 101.5f}, {"battle", 98}};
    MemoryReportUIController::Instance()->ShowReport(before, now);
    Frame();
    const std::vector<engine::SceneObject*> markers = FindAll("Markers/Marker");
    ASSERT_EQ(markers.size(), 3);
    const auto colorOf = [&](std::size_t row) { return markers[row]->GetComponent<engine::TextLabel>()->GetColor(); };
    EXPECT_EQ(colorOf(0), (engine::Color{0.9098039f, 0.8352941f, 0.28235295f, 1}));
    EXPECT_EQ(colorOf(1), (engine::Color{0.9098039f, 0.3254902f, 0.28235295f, 1}));
    EXPECT_EQ(colorOf(2), (engine::Color{0.5529412f, 0.9098039f, 0.28235295f, 1}));
    EXPECT_EQ(TextAt("Markers/Comparison"), "Defualt: 100.0mb | This Run: 101.0mb");
    Step("memory");
    MemoryReportUIController::Instance()->Hide();
    // Hiding switches the object off without destroying it, so the reference is still good here.
    EXPECT_FALSE(report.IsActive());
    // The command shows the report, and the same command hides it again below.
    ConsoleCommands::Run("memory");
    Frame();
    EXPECT_TRUE(Find("Markers/Marker")) << "of this run";
    ConsoleCommands::Run("memory");
    EXPECT_FALSE(Find("Markers/Marker"));
}

// A point's figure is overwritten while the run stays there. The first stay at home ends at 120,
// which is its first state; the later one ends at 150, which is its present state. Each visit to
// the battle has a single figure, 200 and then 210.
TEST(MemoryOfARun, TellsThePointsFirstAndLastState) {
    MemoryFlow flow;
    for (const auto& [point, megabytes] : std::vector<std::pair<std::string, float>>{
             {"home", 100}, {"home", 120}, {"battle", 200}, {"home", 130}, {"home", 150}, {"battle", 210}}) {
        flow.Follow(point, megabytes);
    }
    EXPECT_EQ(flow.First().TryGetValue("home"), 120);
    EXPECT_EQ(flow.Now().TryGetValue("home"), 150);
    EXPECT_EQ(flow.First().TryGetValue("battle"), 200);
    EXPECT_EQ(flow.Now().TryGetValue("battle"), 210);
}

}  // namespace
