/*
 * Drives the battle toolbar and the recording controls, and checks which orders reach the device
 * that films, photographs or broadcasts. The two device structs take the platform's place with
 * plain flags and counters, which the tests read back after each press. A test registers its own
 * local device, works the buttons and takes the device out again at its end. Time has to run
 * between the steps, because a film starts and its preview appears only after a delay.
 */
#include <gmock/gmock.h>

#include <utility>

#include "engine/objects/scene.h"
#include "game/battleview/emotes/panels.h"
#include "game/battleview/toolbar/buttons.h"
#include "game/battleview/toolbar/toolbar.h"
#include "game/match/flow/match_controller.h"
#include "game/platform/recording/recording_controls.h"
#include "game/platform/recording/screen_broadcasting.h"
#include "game/platform/recording/screen_recording.h"
#include "game/platform/screen_image_capture.h"
#include "tests/game/battleview/hud/battle_hud.h"

namespace {

TEST_F(BattleHUD, TheExitButtonLeavesAPracticeMatch) {
    BeginQuiet();
    EXPECT_EQ(engine::Scenes::FindFirst<HUDEmotesPickerPanel>(), nullptr);
    for (int click = 0; click < 2; ++click) Tap(Named("Clock"));  // a double one opens the drawer, too
    RunFor(0.5f);
    LeavePicture("toolbar");
    Tap(Named("Exit"));
    RunFor(2);
    EXPECT_TRUE(IsOver());
}

// A device that can film and photograph its screen.
struct FilmingDevice : IScreenRecording, ScreenImageCapture {
    bool IsApiAvailable() const override { return true; }
    bool IsRecording() const override { return records; }
    bool IsRecordingAvailable() const override { return hasFilm; }
    void StartRecording() override { records = true; }
    // A film exists afterwards only if one was running: the old value of records moves into
    // hasFilm while records is cleared. A stop without a start therefore leaves hasFilm false.
    void StopRecording() override { hasFilm = std::exchange(records, false); }
    void PreviewRecording() override { ++shows; }
    void DiscardRecording() override { hasFilm = false; }
    bool IsMicrophoneEnabled() const override { return listens; }
    void EnableMicrophone(bool value) override { listens = value; }
    void OnCaptureScreenPressed() override { ++photos; }

    bool records = false;
    bool hasFilm = false;
    bool listens = false;
    int photos = 0;
    int shows = 0;
};

TEST_F(BattleHUD, TheHiddenButtonsFilmAReplayOnceTheDrawerIsOutOfThePicture) {
    BeginReplay();
    RunPastIntro();
    FilmingDevice device;
    ScreenRecording::SetInterface(&device);
    ScreenImageCapture::Set(&device);
    // The test needs every button of the drawer to be tappable, whichever of them the toolbar has
    // hidden.
    for (const engine::Ref<engine::SceneObject>& button : Named("Drawer").Children()) button->SetActive(true);
    // Puts the drawer into the same state before every tap, so that a press doesn't depend on what
    // the last one did to it, and gives it 0.2 seconds to settle.
    const auto press = [&](const char* name) {
        The<HUDToolbar>().SetFoldedState(true, true);
        RunFor(0.2f);
        Tap(Named(name));
    };
    for (const char* button : {"Display", "Photo", "Microphone"}) press(button);
    LeavePicture("toolbar_whole");
    EXPECT_FALSE(engine::Scenes::FindFirst<HUDArButton>()) << "this device has none";
    EXPECT_FALSE(engine::Scenes::FindFirst<HUDEnvButton>());
    EXPECT_EQ(device.photos, 1);
    EXPECT_TRUE(device.listens);

    press("Record");
    RunFor(The<HUDToolbar>().FoldDuration());
    // Filming waits until the drawer has folded, or the drawer would be seen in the film; 0.3
    // seconds later it runs.
    EXPECT_FALSE(device.records);
    RunFor(0.3f);
    EXPECT_TRUE(device.records);
    press("Photo");
    EXPECT_EQ(device.photos, 1) << "not while it films";
    press("Record");
    EXPECT_FALSE(device.records);
    RunFor(3.1f);  // the film is being finished
    // The replay stands still while the finished film is offered, and the preview has opened once
    // by itself.
    EXPECT_EQ(Match().ReplaySpeed(), 0);
    EXPECT_EQ(device.shows, 1);

    press("Display");  // it was hidden for the film
    RunFor(0.5f);
    Tap(Named("Preview"));
    EXPECT_EQ(device.shows, 2);
    Tap(Named("Discard"));
    RunFor(0.2f);
    EXPECT_FALSE(device.hasFilm);
    EXPECT_FALSE(engine::Scenes::FindObject("Film"));
    // Both interfaces point at a local object, so they must be cleared before it goes out of
    // scope.
    ScreenRecording::SetInterface(nullptr);
    ScreenImageCapture::Set(nullptr);
}

struct BroadcastingDevice : IScreenBroadcasting {
    bool IsApiAvailable() const override { return true; }
    bool IsBroadcasting() const override { return broadcasts; }
    bool IsMicrophoneEnabled() const override { return listens; }
    void StartBroadcasting() override { broadcasts = true; }
    void StopBroadcasting() override { broadcasts = false; }
    void EnableMicrophone(bool value) override { listens = value; }

    bool broadcasts = false;
    bool listens = false;
};

TEST_F(BattleHUD, WhatContentShowsOfAFilmAndABroadcastTakesItsOrders) {
    FilmingDevice camera;
    BroadcastingDevice sender;
    ScreenRecording::SetInterface(&camera);
    ScreenBroadcasting::SetInterface(&sender);
    BeginQuiet();
    auto& film = The<ScreenRecordingUIControls>();
    // Each press is paired with the recording state expected after it. The order matters, because
    // the toggle reverses what the press before it left: on, off, on, off.
    const std::pair<void (ScreenRecordingUIControls::*)(), bool> presses[] = {
        {&ScreenRecordingUIControls::OnStartRecordingPressed, true},
        {&ScreenRecordingUIControls::OnToggleRecordingPressed, false},
        {&ScreenRecordingUIControls::OnToggleRecordingPressed, true},
        {&ScreenRecordingUIControls::OnStopRecordingPressed, false}};
    for (const auto& [press, records] : presses) {
        (film.*press)();
        EXPECT_EQ(camera.records, records);
    }
    film.OnEnableMicPressed(true);
    EXPECT_TRUE(camera.listens);
    film.OnToggleMicPressed();
    EXPECT_FALSE(camera.listens);
    RunFor(3.1f);  // the film is being finished
    // Two films were stopped, but the second was begun before any time had run, so only one
    // preview opens.
    EXPECT_EQ(camera.shows, 1);

    auto& broadcast = The<ScreenBroadcastingUIControls>();
    bool wasHeard = false;
    // The microphone order must reach both the device and whoever listens to the event.
    ScreenBroadcasting::Instance()->OnScreenBroadcastingMicEnabled.Add([&](bool enabled) { wasHeard = enabled; });
    broadcast.OnEnableMicPressed(true);
    EXPECT_TRUE(sender.listens && wasHeard);
    broadcast.OnStartBroadcastingPressed();
    RunFor(0.2f);
    // The sign that shows a running broadcast is a button as well: a tap on it ends the broadcast,
    // and the sign goes away.
    Tap(Named("Broadcasts"));
    EXPECT_FALSE(sender.broadcasts);
    RunFor(0.2f);
    EXPECT_FALSE(engine::Scenes::FindObject("Broadcasts"));

    broadcast.OnStartBroadcastingPressed();
    RunFor(0.2f);
    EXPECT_TRUE(sender.broadcasts);
    // This time nobody stops the broadcast by hand; the end of the match has to do it.
    Match().GetMatchController()->EndMatch(true, "3");
    RunUntil([] { return Match().IsInGameFinishedState(); });
    RunFor(0.2f);
    EXPECT_FALSE(sender.broadcasts) << "the results are the player's own";
    ScreenRecording::SetInterface(nullptr);
    ScreenBroadcasting::SetInterface(nullptr);
}

}  // namespace
