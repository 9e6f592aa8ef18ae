/*
 * Connects two panels, one for recording the screen and one for broadcasting it, to services that
 * may appear later than the panels do. Presses go out to the service, and states come back through
 * its events to Show, which turns everything off and then raises the event for the new state.
 * FollowService waits for the service, shows its present state and subscribes; OnEnabled shows the
 * state again. Neither panel keeps a copy of the state, so the service remains the one source for
 * it.
 */
#include "game/platform/recording/recording_controls.h"

// --- Recording

void ScreenRecordingUIControls::Describe(engine::TypeBuilder<ScreenRecordingUIControls>& type) {
    using Self = ScreenRecordingUIControls;
    type.Class<Component>("ScreenRecordingUIControls");
    ENGINE_FIELDS(OnTurnOffAllAssets, OnStateChangeIdle, OnStateChangeRecording, OnStateChangeClipAvailable,
                  OnStateChangeUnavailable, OnMicrophoneEnabled, OnMicrophoneDisabled);
    // Operations are registered under these texts, so a renamed one is lost to whatever refers to
    // it by the old name.
    type.Operation("OnStartRecordingPressed", &Self::OnStartRecordingPressed);
    type.Operation("OnStopRecordingPressed", &Self::OnStopRecordingPressed);
    type.Operation("OnToggleRecordingPressed", &Self::OnToggleRecordingPressed);
    type.Operation("OnPreviewRecordingPressed", &Self::OnPreviewRecordingPressed);
    type.Operation("OnDiscardRecordingPressed", &Self::OnDiscardRecordingPressed);
    type.Operation("OnEnableMicPressed", &Self::OnEnableMicPressed);
    type.Operation("OnToggleMicPressed", &Self::OnToggleMicPressed);
}

void ScreenRecordingUIControls::OnStartRecordingPressed() {
    // A press before the service exists is dropped, not kept for later. The other buttons follow
    // the same rule.
    if (ScreenRecording::Instance()) ScreenRecording::StartRecording();
}
void ScreenRecordingUIControls::OnStopRecordingPressed() {
    // Tests for a running recording, not just for the service, so a second press on stop does
    // nothing.
    if (ScreenRecording::IsRecording()) ScreenRecording::StopAndPreview({});
}
void ScreenRecordingUIControls::OnToggleRecordingPressed() {
    if (ScreenRecording::Instance()) ScreenRecording::ToggleRecording();
}
void ScreenRecordingUIControls::OnPreviewRecordingPressed() {
    if (ScreenRecording::Instance()) ScreenRecording::PreviewRecording();
}
void ScreenRecordingUIControls::OnDiscardRecordingPressed() {
    if (ScreenRecording::Instance()) ScreenRecording::DiscardRecording();
}
void ScreenRecordingUIControls::OnEnableMicPressed(bool value) {
    if (ScreenRecording::Instance()) ScreenRecording::EnableMicrophone(value);
}
void ScreenRecordingUIControls::OnToggleMicPressed() {
    if (ScreenRecording::Instance()) ScreenRecording::ToggleMicrophone();
}

void ScreenRecordingUIControls::OnEnabled() {
    // If the service is not there yet nothing is shown; FollowService makes up for that once it
    // appears.
    if (ScreenRecording::Instance()) Show(ScreenRecording::RecordingState());
}

engine::Routine ScreenRecordingUIControls::FollowService() {
    while (!ScreenRecording::Instance()) co_await engine::NextFrame{};
    // Shown once by hand, since the event tells only of later changes and the service may already
    // be past its first state.
    Show(ScreenRecording::RecordingState());
    // The service may outlive this panel, so the handler holds a Ref and does nothing once the
    // panel is gone.
    ScreenRecording::Instance()->OnRecordingStateChanged.Add([self = engine::Ref(this)](auto state) {
        if (self) self->Show(state);
    });
    // The microphone can be switched while the recording state stays the same, so it needs a
    // handler of its own.
    ScreenRecording::Instance()->OnScreenRecordingMicEnabled.Add([self = engine::Ref(this)](bool enabled) {
        if (self) self->ShowMicrophone(enabled);
    });
}

void ScreenRecordingUIControls::Show(ScreenRecording::RecordingButtonStates state) {
    using enum ScreenRecording::RecordingButtonStates;
    // Comes first: each state event only adds its own part, and what the last state had turned on
    // would otherwise remain.
    OnTurnOffAllAssets.Raise();
    switch (state) {
        case Idle:
            OnStateChangeIdle.Raise();
            // Idle is the one state that also sets the microphone display, after the turn-off
            // above may have cleared it.
            return ShowMicrophone(ScreenRecording::IsMicrophoneEnabled());
        case Recording:
            return OnStateChangeRecording.Raise();
        case ClipAvailable:
            return OnStateChangeClipAvailable.Raise();
        // Takes every state not named above, including any that is added later.
        default:
            OnStateChangeUnavailable.Raise();
    }
}

void ScreenRecordingUIControls::ShowMicrophone(bool enabled) {
    (enabled ? OnMicrophoneEnabled : OnMicrophoneDisabled).Raise();
}

// --- Broadcasting

void ScreenBroadcastingUIControls::Describe(engine::TypeBuilder<ScreenBroadcastingUIControls>& type) {
    using Self = ScreenBroadcastingUIControls;
    type.Class<Component>("ScreenBroadcastingUIControls");
    ENGINE_FIELDS(OnTurnOffAllAssets, OnStateChangeIdle, OnStateChangeBroadcasting, OnStateChangeUnavailable,
                  OnMicrophoneEnabled, OnMicrophoneDisabled);
    type.Operation("OnStartBroadcastingPressed", &Self::OnStartBroadcastingPressed);
    type.Operation("OnStopBroadcastingPressed", &Self::OnStopBroadcastingPressed);
    type.Operation("OnEnableMicPressed", &Self::OnEnableMicPressed);
}

void ScreenBroadcastingUIControls::OnStartBroadcastingPressed() {
    // The service is fetched once, so the one tested is the one called.
    if (const auto service = ScreenBroadcasting::Instance()) service->StartBroadcasting();
}
void ScreenBroadcastingUIControls::OnStopBroadcastingPressed() {
    if (const auto service = ScreenBroadcasting::Instance()) service->StopBroadcasting();
}
void ScreenBroadcastingUIControls::OnEnableMicPressed(bool value) {
    if (const auto service = ScreenBroadcasting::Instance()) service->EnableMicrophone(value);
}

void ScreenBroadcastingUIControls::OnEnabled() {
    if (const auto service = ScreenBroadcasting::Instance()) Show(service->BroadcastingState());
}

engine::Routine ScreenBroadcastingUIControls::FollowService() {
    while (!ScreenBroadcasting::Instance()) co_await engine::NextFrame{};
    // As in the recording panel, the present state is shown before subscribing. There is no
    // microphone handler here: that display is set in Show, on entering Broadcasting.
    Show(ScreenBroadcasting::Instance()->BroadcastingState());
    ScreenBroadcasting::Instance()->OnBroadcastingStateChanged.Add([self = engine::Ref(this)](auto state) {
        if (self) self->Show(state);
    });
}

// For the Broadcasting state a service must exist, because its microphone is read without a test.
// OnEnabled and FollowService look for it before they call.
void ScreenBroadcastingUIControls::Show(ScreenBroadcasting::BroadcastingButtonStates state) {
    using enum ScreenBroadcasting::BroadcastingButtonStates;
    OnTurnOffAllAssets.Raise();
    if (state == Idle) return OnStateChangeIdle.Raise();
    // Whatever is neither Idle nor Broadcasting is shown as unavailable, so only Broadcasting goes
    // on to the microphone.
    if (state != Broadcasting) return OnStateChangeUnavailable.Raise();
    OnStateChangeBroadcasting.Raise();
    (ScreenBroadcasting::Instance()->IsMicrophoneEnabled() ? OnMicrophoneEnabled : OnMicrophoneDisabled).Raise();
}
