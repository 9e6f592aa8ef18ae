#pragma once

#include "engine/objects/component.h"
#include "engine/time/routine.h"
#include "engine/types/event.h"
#include "game/platform/recording/screen_broadcasting.h"
#include "game/platform/recording/screen_recording.h"

// Has content show in which state the filming is, and takes its orders.
class ScreenRecordingUIControls : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ScreenRecordingUIControls>& type);

    void OnStartRecordingPressed();
    void OnStopRecordingPressed();
    void OnToggleRecordingPressed();
    void OnPreviewRecordingPressed();
    void OnDiscardRecordingPressed();
    void OnEnableMicPressed(bool value);
    void OnToggleMicPressed();

    void OnCreated() override { StartRoutine(FollowService()); }
    void OnEnabled() override;

private:
    engine::Routine FollowService();
    void Show(ScreenRecording::RecordingButtonStates state);
    void ShowMicrophone(bool enabled);

    engine::Event<> OnTurnOffAllAssets, OnStateChangeIdle, OnStateChangeRecording, OnStateChangeClipAvailable,
        OnStateChangeUnavailable, OnMicrophoneEnabled, OnMicrophoneDisabled;
};

// The same for broadcasts.
class ScreenBroadcastingUIControls : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ScreenBroadcastingUIControls>& type);

    void OnStartBroadcastingPressed();
    void OnStopBroadcastingPressed();
    void OnEnableMicPressed(bool value);

    void OnCreated() override { StartRoutine(FollowService()); }
    void OnEnabled() override;

private:
    engine::Routine FollowService();
    void Show(ScreenBroadcasting::BroadcastingButtonStates state);

    engine::Event<> OnTurnOffAllAssets, OnStateChangeIdle, OnStateChangeBroadcasting, OnStateChangeUnavailable,
        OnMicrophoneEnabled, OnMicrophoneDisabled;
};
