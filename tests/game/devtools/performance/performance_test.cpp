/*
 * Tests the performance settings popup and the judgement of the device. The popup's rows are
 * changed with their arrows, and the text in the row is compared with the current configuration.
 * Editing a value moves the player to a custom level that starts as a copy of the one before, so
 * the tests note the old level first and restore it at the end.
 */
#include "game/devtools/performance/device_performance_tests.h"
#include "game/platform/performance/performance_manager.h"
#include "tests/game/devtools/developers_client.h"

namespace {

class PerformancePopup : public DevelopersClient {
protected:
    void Open() {
        GoHome();
        PerformanceManager::Instance()->ToggleDebugPopup();
        Frame();
    }
    static std::string Row(const std::string& setting) {
        return TextAt("PerformanceSettingsPopup/" + setting + "/Value");
    }
    // Hides the inherited Press for keys within this fixture. The frame lets the row's text catch
    // up before it is read.
    static void Press(const std::string& setting, const char* arrow) {
        Tap("PerformanceSettingsPopup/" + setting + "/" + arrow);
        Frame();
    }
};

TEST_F(PerformancePopup, AnEditGoesToACopyOfTheLevel) {
    Open();
    // A rate that the popup's table lacks. It is treated as the first entry, 0, so one step up
    // gives 15 and one step down leads back to 0.
    PerformanceManager::CurrentConfig()->SetTargetFrameRate(45);
    const PerformanceConfigType before = PerformanceManager::CurrentConfig()->ConfigType();
    const int samples = PerformanceManager::CurrentConfig()->MultiSampleCount();
    Press("TargetFrameRate", "More");
    EXPECT_EQ(Row("TargetFrameRate"), "TargetFrameRate:<#FFFF40> 15") << "45 counts as the table's first";
    EXPECT_EQ(Row("Config"), "Config:<#FFFF40> Custom");
    // A value that was not edited must have come over to the copy unchanged.
    EXPECT_EQ(PerformanceManager::CurrentConfig()->MultiSampleCount(), samples);
    Press("TargetFrameRate", "Less");
    EXPECT_EQ(Row("TargetFrameRate"), "TargetFrameRate:<#FFFF40> 0 (Unlimited)");
    for (int i = 0; i < 4; ++i) Press("TextureLimit", "More");
    EXPECT_EQ(Row("TextureLimit"), "TextureLimit:<#FFFF40> 3");
    PerformanceManager::CurrentConfig()->SetVfxDetailLevel(PerformanceConfig::QualityLevel::Low);
    // Low is the first of the levels, so a step down goes round to the last.
    Press("VFXDetailLevel", "Less");
    EXPECT_EQ(Row("VFXDetailLevel"), "VFXDetailLevel:<#FFFF40> High");
    Press("ResolutionCap", "More");
    EXPECT_EQ(Row("ResolutionCap"), "ResolutionCap:<#FFFF40> 320 x 240");
    Step("popup");

    Press("Config", "More");
    EXPECT_EQ(Row("Config"), "Config:<#FFFF40> Low") << "after the last comes the first";
    // From Low the first step back returns to Custom, and the second reaches the level before it.
    Press("Config", "Less");
    Press("Config", "Less");
    EXPECT_EQ(Row("Config"), "Config:<#FFFF40> ARGameplay");
    // Restored before the popup is closed, and closing it must not change the level again.
    PerformanceManager::Instance()->SetPerformanceConfig(before);
    Tap("PerformanceSettingsPopup/OK");
    EXPECT_EQ(PerformanceManager::CurrentConfig()->ConfigType(), before);
    EXPECT_FALSE(Find("PerformanceSettingsPopup"));
}

TEST_F(PerformancePopup, TellsTheDevice) {
    Open();
    Tap("PerformanceSettingsPopup/Info");
    EXPECT_THAT(TextAt("PerformanceSettingsPopup/Keys"), testing::StartsWith("Platform\nDevice Name\nDevice Model\n"));
    Step("device");
    // The same button leads back from the device's details to the settings.
    Tap("PerformanceSettingsPopup/Info");
    EXPECT_TRUE(Find("PerformanceSettingsPopup/Settings"));
}

TEST_F(PerformancePopup, ADeviceIsJudgedOnceItsCameraHasDrawn) {
    // The judgement waits for a camera to draw, so this test needs a window, though a small one
    // out of sight will do.
    window = engine::WindowOptions{.width = 320, .height = 180, .offscreen = true};
    GoHome();
    const auto tests = DevicePerformanceTests::Instance();
    // Until the judgement is made, the device does not count as high spec.
    EXPECT_FALSE(tests->IsCurrentDeviceHighSpec());
    // The limit itself still passes: 200 is high spec and 200.1 is not.
    EXPECT_TRUE(DevicePerformanceTests::IsHighSpec(200));
    EXPECT_FALSE(DevicePerformanceTests::IsHighSpec(200.1));
    Await("its judgement", [&] { return !tests->IsRunPending(); });
}

}  // namespace
