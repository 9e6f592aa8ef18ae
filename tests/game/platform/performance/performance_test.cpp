/*
 * Checks how a graphics level is chosen from the device, a stored choice or the caller, and what
 * it then changes: drawing size, frame rate, effects and scenery. PerformanceManager holds the
 * current level, and much of its effect is read back from the engine's process-wide device and
 * render settings. Stored choices and consent go through the stored settings, and frames are run
 * by hand where something happens over time.
 */
#include <gtest/gtest.h>

#include <climits>

#include "engine/base/reset.h"
#include "engine/content/asset_bundle.h"
#include "engine/device/render_settings.h"
#include "engine/device/stored_settings.h"
#include "engine/time/clock.h"
#include "engine/time/loop.h"
#include "game/platform/performance/detail_level_control.h"
#include "game/platform/performance/performance_manager.h"
#include "game/platform/platform_types.h"
#include "game/platform/privacy/compliance.h"

namespace {

using enum PerformanceConfigType;
using engine::PixelSize;
using engine::StoredSettings;

class GraphicsLevels : public testing::Test {
protected:
    GraphicsLevels() {
        RegisterPlatformTypes();
        engine::Content::Open();
        // These figures are detected as High, the level the tests below expect from an automatic
        // choice. The 3000 by 1500 window is larger than the caps of Low and High, so a cap shows
        // in the drawn size.
        device.systemMemory = 3000;
        device.processorCount = 6;
        settings.WindowResized(3000, 1500);
    }
    ~GraphicsLevels() override { engine::ResetProcess(); }

    // The device's screen size is the size drawn at, after any cap. PhysicalScreen gives the size
    // of the window itself.
    PixelSize Drawn() const { return {device.screenWidth, device.screenHeight}; }
    static PerformanceConfigType Level() { return PerformanceManager::CurrentConfig()->ConfigType(); }

    engine::Device& device = engine::Device::Current();
    engine::RenderSettings& settings = engine::RenderSettings::Current();
};

TEST_F(GraphicsLevels, AreDetectedFromTheDevice) {
    // The weaker figure decides: 8000 MB with 3 cores is still Low. At the top the pixel density
    // counts too, with 700 dpi giving Higher and 800 Ultra, and drawing in software gives Low
    // whatever the rest says.
    const struct {
        int memory, cores;
        float dpi;
        bool software;
        PerformanceConfigType level;
    } cases[] = {{1999, 8, 96, false, Low},     {8000, 3, 96, false, Low},    {2048, 8, 96, false, Medium},
                 {8000, 5, 96, false, Medium},  {3000, 6, 96, false, High},   {3000, 8, 800, false, Higher},
                 {8000, 8, 700, false, Higher}, {8000, 8, 800, false, Ultra}, {8000, 8, 800, true, Low}};
    for (const auto& row : cases) {
        device.systemMemory = row.memory;
        device.processorCount = row.cores;
        device.dpi = row.dpi;
        device.drawsInSoftware = row.software;
        EXPECT_EQ(PerformanceManager::DetectedLevel(device), row.level) << row.memory << " MB, " << row.cores;
    }
}

TEST_F(GraphicsLevels, TheCapKeepsTheShapeOfTheWindowWheneverThatChanges) {
    PerformanceManager::StartForDrawing(Low);
    // Low draws at no more than 1280 by 720, or 720 by 1280 upright, with one scale for both
    // sides. For 2400 by 1080 that is 1280/2400, and 1080 becomes 576; upright, 720/2400 turns
    // 1080 into 324. For 2000 by 1002 the height of 641.28 becomes 642. A smaller window is left
    // as it is, and an empty one is drawn at 1 by 1.
    const std::pair<PixelSize, PixelSize> cases[] = {{{2400, 1080}, {1280, 576}}, {{1080, 2400}, {324, 720}},
                                                     {{2048, 1536}, {960, 720}},  {{2000, 1002}, {1280, 642}},
                                                     {{801, 601}, {801, 601}},    {{0, 0}, {1, 1}}};
    for (const auto& [window, drawn] : cases) {
        settings.WindowResized(window.width, window.height);
        EXPECT_EQ(Drawn(), drawn) << window.width;
    }
    settings.WindowResized(3001, 1501);
    PerformanceManager::StartForDrawing(Ultra);
    EXPECT_EQ(Drawn(), (PixelSize{3001, 1501}));
    EXPECT_EQ(PerformanceManager::PhysicalScreen()->width, 3001);
}

TEST_F(GraphicsLevels, NothingIsAppliedBeforeConsent) {
    engine::Instantiate(*engine::Resources::Load<PerformanceManager>("Prefabs/PerformanceManager"));
    // A stored 2 does not count as consent, so the frame below must leave the manager without a
    // level.
    StoredSettings::SetInt("GDPRAccepted", 2);
    engine::Loop::RunFrame(0.1);
    EXPECT_EQ(PerformanceManager::CurrentConfig(), nullptr);
    // Without a level the question returns the default passed in. Once High applies, the level
    // decides, and the same call further down gives false.
    EXPECT_TRUE(PerformanceManager::AllowPostFXLUT(true));

    Compliance::SetGDPRAccepted(true);
    engine::Loop::RunFrame(0.1);
    // The 3000 by 1500 window is scaled by 1920/3000 = 0.64, which gives 1920 by 960.
    EXPECT_EQ(PerformanceManager::Instance()->GetQualityLevelString(),
              "Qual: Default 'High'\n(1920 x 960, 2x MSAA)\nShaderLOD 2500");
    EXPECT_EQ(settings.shadowMapSize, 2048);
    EXPECT_TRUE(PerformanceManager::AllowPostFXBloom(true));
    EXPECT_FALSE(PerformanceManager::AllowPostFXLUT(true));
}

TEST_F(GraphicsLevels, ThePlayersChoiceGoesRoundAndIsStored) {
    PerformanceManager& manager = PerformanceManager::StartForDrawing();
    EXPECT_EQ(manager.GraphicsQualityOverrideName(), "Automatic");
    // The choices form a ring with Automatic between Ultra and Low. One step back from Automatic
    // is therefore Ultra, stored as 4, and two steps forward lead through Automatic to Low.
    manager.IncGraphicsQualityOverride(-1);
    EXPECT_EQ(manager.GraphicsQualityOverrideName(), "Ultra");
    EXPECT_EQ(StoredSettings::GetInt("Graphics.Quality"), 4);
    manager.IncGraphicsQualityOverride(1);
    EXPECT_EQ(Level(), High) << "as detected";
    manager.IncGraphicsQualityOverride(1);
    EXPECT_EQ(Level(), Low);
    EXPECT_TRUE(PerformanceManager::AllowPostFXVignette(false));
    EXPECT_FALSE(PerformanceManager::AllowPostFXBlur(false));
    // Starting the manager for drawing and choosing a level must not write a consent the player
    // never gave.
    EXPECT_FALSE(StoredSettings::Has("GDPRAccepted"));
}

TEST_F(GraphicsLevels, AStoredChoiceWinsAndMayBeAnyNumber) {
    // Stored numbers that name no level show as Low. A step up from INT_MAX goes on to the
    // automatic choice, High on this device, and a step down from INT_MIN goes round to Ultra.
    // Plain addition would overflow at both ends.
    const struct {
        int stored;
        PerformanceConfigType level;
        int step;
        PerformanceConfigType then;
    } cases[] = {{3, Higher, 1, Ultra}, {INT_MAX, Low, 1, High}, {INT_MIN, Low, -1, Ultra}};
    for (const auto& row : cases) {
        StoredSettings::SetInt("Graphics.Quality", row.stored);
        PerformanceManager& manager = PerformanceManager::StartForDrawing();
        EXPECT_EQ(Level(), row.level);
        manager.IncGraphicsQualityOverride(row.step);
        EXPECT_EQ(Level(), row.then);
        // Removed at once, so the next round starts without a manager from this one.
        engine::DestroyNow(&manager.sceneObject());
    }
}

TEST_F(GraphicsLevels, TheBatterySaverHalvesTheFrameRateWhereALevelSupportsIt) {
    PerformanceManager& manager = PerformanceManager::StartForDrawing();
    manager.EnableBatterySaver(true);
    EXPECT_EQ(engine::Clock::TargetFrameRate(), 60);
    // The switch alone leaves the rate at 60; only applying the changes halves it.
    manager.ApplyConfigChanges();
    EXPECT_EQ(engine::Clock::TargetFrameRate(), 30);

    PerformanceConfig* const before = PerformanceManager::CurrentConfig();
    PerformanceManager::SetCurrentConfig(PerformanceManager::CustomConfig());
    EXPECT_EQ(Level(), Custom);
    PerformanceManager::SetCurrentConfig(before);
    // The battery saver is still on, yet the custom level runs at its full 45, since this level
    // does not support halving.
    PerformanceManager::CustomConfig()->SetTargetFrameRate(45);
    manager.SetPerformanceConfig(Custom);
    manager.ApplyConfigChanges();
    EXPECT_EQ(engine::Clock::TargetFrameRate(), 45);
}

TEST_F(GraphicsLevels, ALineOverTheGameFadesInAndGoes) {
    engine::AssetBundle::Open("line", {{"resources/line.json", R"({"components": [
        {"class": "PerformanceOverlay", "m_timer": 1}]})"}});
    engine::SceneObject& line = engine::Instantiate(*engine::Resources::Load<engine::SceneObject>("line"));
    // After 1.5 seconds the line is still there although its m_timer is 1, and within one more
    // second it has switched itself off.
    for (int tenths = 0; tenths < 15; ++tenths) engine::Loop::RunFrame(0.1);
    EXPECT_TRUE(line.IsActive());
    for (int tenths = 0; tenths < 10; ++tenths) engine::Loop::RunFrame(0.1);
    EXPECT_FALSE(line.IsActive());
}

TEST_F(GraphicsLevels, AnEmptyListLeavesTheSettingsAlone) {
    // This manager has no list of levels. Starting and stepping through the choices must cope with
    // that and leave the window's size uncapped.
    engine::SceneObject::New("no levels").AddComponent<PerformanceManager>();
    PerformanceManager::StartForDrawing().IncGraphicsQualityOverride(1);
    EXPECT_EQ(Drawn(), (PixelSize{3000, 1500}));
}

TEST_F(GraphicsLevels, ProfilingTimersTellWholeMilliseconds) {
    const PerformanceManager& manager = PerformanceManager::StartForDrawing();
    constexpr auto c_load = PerformanceManager::ProfileItem::Load;
    engine::Loop::RunFrame(0.1);
    PerformanceManager::StartProfileTimer(c_load);
    EXPECT_EQ(manager.GetFormattedDuration(c_load), "Invalid");
    // The time passes only through this frame. 45.6 milliseconds are rounded to 46, not cut to 45.
    engine::Loop::RunFrame(0.0456);
    PerformanceManager::StopProfileTimer(c_load);
    EXPECT_EQ(manager.GetFormattedDuration(c_load), "46ms");
    PerformanceManager::ResetProfiling();
    EXPECT_EQ(manager.GetFormattedDuration(c_load), "0ms");
}

TEST_F(GraphicsLevels, SceneryHasTheDetailOfTheLevelAtWhichItIsEnabled) {
    engine::SceneObject &forest = engine::SceneObject::New("forest"), &tree = engine::SceneObject::New("one tree");
    auto& control = engine::SceneObject::New("scenery").AddComponent<DetailLevelControl>();
    // Medium is the lowest level at which the forest is shown; below it the single tree takes its
    // place.
    control.m_swapItems = {{PerformanceConfig::QualityLevel::Medium, forest, tree}};
    for (const PerformanceConfigType level : {Low, Medium}) {
        PerformanceManager::StartForDrawing(level);
        // The control picks its objects when it is enabled, so it is switched off and on to take
        // up the level just set.
        control.SetEnabled(false);
        control.SetEnabled(true);
        EXPECT_EQ(forest.IsActive(), level == Medium);
        EXPECT_EQ(tree.IsActive(), level == Low);
    }
}

}  // namespace
