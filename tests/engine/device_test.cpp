#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <future>
#include <thread>

#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/base/reset.h"
#include "engine/device/data_folder.h"
#include "engine/device/input.h"
#include "engine/device/on_screen_keyboard.h"
#include "engine/device/other_starts.h"
#include "engine/device/quit_signals.h"
#include "engine/device/stored_settings.h"
#include "engine/time/loop.h"

namespace engine {
namespace {

using testing::ElementsAre;

class DeviceTest : public testing::Test {
protected:
    ~DeviceTest() override { ResetProcess(); }
};

// --- Input

class InputTest : public DeviceTest {
protected:
    static void Finger(int id, TouchPhase phase, Vec2 position = {}) {
        InputSource::Finger({.fingerId = id, .phase = phase, .position = position});
    }
};

TEST_F(InputTest, ATapWithinOneFrameIsSeenGoingDownAndThenUp) {
    Finger(0, TouchPhase::Began);
    Finger(0, TouchPhase::Ended);
    Finger(0, TouchPhase::Began);  // a double tap

    InputSource::ReadFrame();
    EXPECT_TRUE(Input::PointerPressed());
    EXPECT_TRUE(Input::PointerHeld());
    InputSource::ReadFrame();
    EXPECT_TRUE(Input::PointerReleased());
    EXPECT_EQ(Input::Touches().front().phase, TouchPhase::Ended);
    InputSource::ReadFrame();
    EXPECT_TRUE(Input::PointerPressed());
    InputSource::ReadFrame();
    EXPECT_FALSE(Input::PointerPressed());
    EXPECT_TRUE(Input::PointerHeld());
}

TEST_F(InputTest, ASecondFingerNeitherPressesNorReleasesThePointer) {
    Finger(0, TouchPhase::Began);
    InputSource::ReadFrame();
    Finger(1, TouchPhase::Began);
    InputSource::ReadFrame();
    EXPECT_FALSE(Input::PointerPressed());
    Finger(0, TouchPhase::Ended);
    InputSource::ReadFrame();
    EXPECT_FALSE(Input::PointerReleased());
    Finger(1, TouchPhase::Canceled);
    InputSource::ReadFrame();
    EXPECT_TRUE(Input::PointerReleased());
}

TEST_F(InputTest, APressAndItsEndAreSeenWhereTheyWereHoweverMuchASlowFrameHeld) {
    InputSource::MoveMouse({5, 5});
    InputSource::Press(MouseButton::Left);
    InputSource::MoveMouse({8, 5});
    InputSource::MoveMouse({8, 9});
    InputSource::Release(MouseButton::Left);
    InputSource::MoveMouse({0, 0});
    InputSource::Scroll({0, 1});
    Finger(0, TouchPhase::Began, {5, 5});
    Finger(0, TouchPhase::Moved, {8, 5});
    Finger(0, TouchPhase::Ended, {8, 9});

    InputSource::ReadFrame();
    EXPECT_TRUE(Input::WasPressed(MouseButton::Left));
    EXPECT_EQ(Input::MousePosition(), (Vec2{5, 5}));
    EXPECT_EQ(Input::Touches().front().position, (Vec2{5, 5}));
    InputSource::ReadFrame();
    EXPECT_TRUE(Input::WasReleased(MouseButton::Left));
    EXPECT_EQ(Input::MousePosition(), (Vec2{8, 9}));
    EXPECT_EQ(Input::Touches().front().position, (Vec2{8, 9}));
    EXPECT_EQ(Input::Scroll(), Vec2{});
    InputSource::ReadFrame();
    EXPECT_EQ(Input::MousePosition(), Vec2{});
    EXPECT_EQ(Input::Scroll(), (Vec2{0, 1}));
}

TEST_F(InputTest, ADoubleClickWithinOneFrameIsTwoClicks) {
    for (int click = 0; click < 2; ++click) {
        InputSource::Press(MouseButton::Left);
        InputSource::Release(MouseButton::Left);
    }
    for (const bool isPressed : {true, false, true, false}) {
        InputSource::ReadFrame();
        EXPECT_EQ(Input::WasPressed(MouseButton::Left), isPressed);
        EXPECT_EQ(Input::IsHeld(MouseButton::Left), isPressed);
        EXPECT_EQ(Input::WasReleased(MouseButton::Left), !isPressed);
    }
}

TEST_F(InputTest, OfManyTapsThatHadNoFrameOfTheirOwnOnlyTheLatestAreHeard) {
    for (const float x : {1, 2, 3, 4, 5, 6, 7, 8, 9}) {
        InputSource::MoveMouse({x, 0});
        InputSource::Press(MouseButton::Left);
        InputSource::Release(MouseButton::Left);
        Finger(0, TouchPhase::Began, {x, 0});
        Finger(0, TouchPhase::Ended, {x, 0});
    }
    std::vector<float> clicked, touched;
    for (int frame = 0; frame < 20; ++frame) {
        InputSource::ReadFrame();
        if (Input::WasPressed(MouseButton::Left)) clicked.push_back(Input::MousePosition().x);
        for (const Touch& touch : Input::Touches()) {
            if (touch.phase == TouchPhase::Began) touched.push_back(touch.position.x);
        }
    }
    EXPECT_THAT(clicked, ElementsAre(1, 6, 7, 8, 9));
    EXPECT_THAT(touched, ElementsAre(1, 6, 7, 8, 9));
    EXPECT_FALSE(Input::PointerHeld());
}

TEST_F(InputTest, AWholeHandComesDownAtOnce) {
    for (int finger = 0; finger < 5; ++finger) Finger(finger, TouchPhase::Began);
    InputSource::ReadFrame();
    EXPECT_EQ(Input::Touches().size(), 5);
}

TEST_F(InputTest, WhoLooksElsewhereHasPressedNothingMore) {
    InputSource::Press(MouseButton::Left);
    Finger(0, TouchPhase::Began, {5, 5});
    InputSource::LetGoOfPointers();
    InputSource::ReadFrame();
    EXPECT_FALSE(Input::PointerPressed());
    EXPECT_FALSE(Input::PointerHeld());
}

TEST_F(InputTest, DragsAreTheMovementsOfTheHeldPointer) {
    InputSource::MoveMouse({5, 5});
    InputSource::Press(MouseButton::Left);
    InputSource::ReadFrame();
    InputSource::MoveMouse({8, 5});
    InputSource::MoveMouse({8, 9});
    InputSource::Release(MouseButton::Left);
    InputSource::MoveMouse({0, 0});
    InputSource::ReadFrame();
    EXPECT_THAT(Input::PointerDrags(), ElementsAre(Vec2{3, 0}, Vec2{0, 4}));
    InputSource::ReadFrame();
    EXPECT_THAT(Input::PointerDrags(), ElementsAre());
}

TEST_F(InputTest, KeysChangeOnceAndMoveTheAxes) {
    InputSource::Press(Key::Left);
    InputSource::Press(Key::Escape);
    InputSource::ReadFrame();
    EXPECT_TRUE(Input::WasPressed(Key::Left));
    EXPECT_TRUE(Input::WasButtonPressed("Cancel"));
    EXPECT_EQ(Input::Axis("Horizontal"), -1);

    InputSource::Press(Key::Left);  // the keyboard repeats it
    InputSource::ReadFrame();
    EXPECT_FALSE(Input::WasPressed(Key::Left));
    EXPECT_TRUE(Input::IsHeld(Key::Left));
    EXPECT_THROW(Input::Axis("Sideways"), Error);
}

TEST_F(DeviceTest, AKeyboardIsVisibleFromTheCallThatOpensIt) {
    EXPECT_THROW(OnScreenKeyboard::Open("Ann"), Error);
    OnScreenKeyboard::SetSupported(true);
    const auto first = OnScreenKeyboard::Open("Ann");
    EXPECT_TRUE(OnScreenKeyboard::IsAnyVisible());
    const auto second = OnScreenKeyboard::Open("Bob");
    EXPECT_EQ(first->GetStatus(), OnScreenKeyboard::Status::LostFocus);
    second->Close(OnScreenKeyboard::Status::Done);
    EXPECT_FALSE(OnScreenKeyboard::IsAnyVisible());
}

// --- Stored settings

class SettingsTest : public DeviceTest {
protected:
    SettingsTest() { RestartGame(); }
    ~SettingsTest() override { std::filesystem::remove_all(m_folder); }

    void RestartGame() {
        ResetProcess();
        DataFolder::Open(m_folder);
    }
    std::filesystem::path File() const { return m_folder / "settings.txt"; }

    std::filesystem::path m_folder = testing::TempDir() + "settings_test_" + std::to_string(getpid());
};

TEST_F(SettingsTest, SavedValuesAreBackInTheNextRun) {
    const std::string text = "two\nlines,\ta tab and a \\n";
    StoredSettings::SetInt("level", -7);
    StoredSettings::SetFloat("volume", 0.1f);
    StoredSettings::SetText("a name\twith\ttabs", text);
    StoredSettings::SetInt("gone", 1);
    StoredSettings::Delete("gone");
    StoredSettings::Save();
    StoredSettings::SetInt("level", 8);  // never saved

    RestartGame();
    EXPECT_EQ(StoredSettings::GetInt("level"), -7);
    EXPECT_EQ(StoredSettings::GetFloat("volume"), 0.1f);
    EXPECT_EQ(StoredSettings::GetText("a name\twith\ttabs"), text);
    EXPECT_FALSE(StoredSettings::Has("gone"));
    EXPECT_EQ(StoredSettings::GetInt("volume", 3), 3) << "another kind counts as absent";
}

TEST_F(SettingsTest, StayInAFolderWhoseNameTheShellHasCompleted) {
    ::setenv("CORVANE_DATA", (m_folder.string() + "/").c_str(), 1);
    DataFolder::Open();
    ::unsetenv("CORVANE_DATA");
    StoredSettings::SetInt("level", 7);
    EXPECT_EQ(StoredSettings::GetInt("level"), 7);
}

TEST_F(SettingsTest, ACrashBetweenWritingAndRenamingLosesOnlyTheNewValues) {
    StoredSettings::SetInt("level", 1);
    StoredSettings::Save();
    std::ofstream(File().string() + ".new") << "level\tint\t2\nvol";  // what such a crash leaves behind

    RestartGame();
    EXPECT_EQ(StoredSettings::GetInt("level"), 1);
    StoredSettings::SetInt("level", 3);
    StoredSettings::Save();
    RestartGame();
    EXPECT_EQ(StoredSettings::GetInt("level"), 3);
}

TEST_F(SettingsTest, ACutOffFileKeepsItsWholeLines) {
    const LogSink before = SetLogSink([](LogLevel, std::string_view) {});
    std::ofstream(File()) << "level\tint\t12\nbroken\tint\tmany\nvolume\tfloat\t0.5\ncoins\tint\t10";  // of 1000
    RestartGame();
    EXPECT_EQ(StoredSettings::GetInt("level"), 12);
    EXPECT_EQ(StoredSettings::GetFloat("volume"), 0.5f);
    EXPECT_FALSE(StoredSettings::Has("coins"));
    EXPECT_FALSE(StoredSettings::Has("broken"));
    SetLogSink(before);
}

TEST_F(SettingsTest, TheFrameLoopReadsInputAndSavesWhatNobodySaved) {
    for (int run = 1; run <= 2; ++run) {
        RestartGame();
        EXPECT_EQ(StoredSettings::GetInt("run"), run - 1);
        StoredSettings::SetInt("run", run);
        InputSource::Press(Key::Space);
        Loop::RunFrame(1);
        EXPECT_TRUE(Input::WasPressed(Key::Space));
    }
}

TEST_F(SettingsTest, AClaimedFolderIsRefusedToOthersUntilItsProcessHasGone) {
    const auto claimAsAnother = [] {
        try {
            DataFolder::Claim();
        } catch (const Error& refusal) {
            std::fputs(refusal.what(), stderr);
            std::_Exit(1);
        }
        std::raise(SIGKILL);
    };
    EXPECT_EXIT(claimAsAnother(), testing::KilledBySignal(SIGKILL), "");
    DataFolder::Claim();
    EXPECT_EXIT(claimAsAnother(), testing::ExitedWithCode(1), "settings_test.*CORVANE_DATA");
}

TEST_F(DeviceTest, ALaterStartKnowsWhetherTheRunningGameHasItsWish) {
    ::setenv("DISPLAY", ":0", 1);
    EXPECT_FALSE(OtherStarts::HandOver("a link")) << "nobody listens";
    std::string heard;
    OtherStarts::Listen([&](const std::string& wish) { heard = wish; });
    ::setenv("DISPLAY", ":0.0", 1);  // the same one, with its screen
    const auto beginLaterStart = [] {
        auto isHandedOver = std::async(std::launch::async, [] { return OtherStarts::HandOver("a link"); });
        while (!OtherStarts::IsAnyWaiting()) std::this_thread::yield();
        return isHandedOver;
    };
    auto isHandedOver = beginLaterStart();
    Loop::RunFrame(0);
    EXPECT_TRUE(isHandedOver.get());
    EXPECT_EQ(heard, "a link");

    isHandedOver = beginLaterStart();
    ResetProcess();
    EXPECT_FALSE(isHandedOver.get()) << "the game ended before";

    OtherStarts::Listen({});
    ::setenv("DISPLAY", "localhost:10.0", 1);
    OtherStarts::HandOver("a link");
    EXPECT_FALSE(OtherStarts::IsAnyWaiting()) << "it would come to the front of a desktop that nobody there sees";
    ::unsetenv("DISPLAY");
}

TEST_F(DeviceTest, ASignalEndsTheLoopAndNotTheProcess) {
    const auto run = [] {
        QuitOnSignals();
        Loop::Join(FrameStep::Update, [] { std::raise(SIGTERM); });
        Loop::Run();
        std::_Exit(0);
    };
    EXPECT_EXIT(run(), testing::ExitedWithCode(0), "");
}

TEST_F(SettingsTest, AFolderThatCannotBeWrittenIsSaid) {
    StoredSettings::SetInt("level", 1);
    std::filesystem::remove_all(m_folder);
    std::ofstream(m_folder.string()) << "a file where the folder was";
    EXPECT_THROW(StoredSettings::Save(), Error);
}

}  // namespace
}  // namespace engine
