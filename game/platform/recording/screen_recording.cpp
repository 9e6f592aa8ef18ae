#include "game/platform/recording/screen_recording.h"

#include <utility>

#include "engine/base/process_state.h"
#include "game/core/services/global_routine_host.h"
#include "game/platform/recording/tutorial_match.h"
#include "game/ui/standard_dialogs/server.h"

namespace {

struct RecordingDevice {
    ScreenRecordingAndroid unable;
    IScreenRecording* handedIn = nullptr;
    bool isRoutineRunning = false;
};

RecordingDevice& TheDevice() {
    return engine::ProcessState<RecordingDevice>();
}

// The film needs a moment to be finished.
engine::Routine WaitAndPreview(std::function<void()> onBeforePreview) {
    constexpr float c_noDelay = 0, c_darkness = 0.75f, c_fadeIn = 0.5f, c_wait = 3;
    const auto dialog =
        DialogDefinition_Server(false, "STR_AR_VIDEO_PREVIEW_WAIT_MESSAGE", c_noDelay, c_darkness, c_fadeIn)
            .EnqueueNow();
    co_await engine::RealSeconds{c_wait};
    dialog->CloseNow();
    if (onBeforePreview) onBeforePreview();
    TheDevice().isRoutineRunning = false;
    ScreenRecording::PreviewRecording();
}

}  // namespace

void ScreenRecording::Describe(engine::TypeBuilder<ScreenRecording>& type) {
    type.Class<SceneSingleton>("ScreenRecording");
}

void ScreenRecording::SetInterface(IScreenRecording* device) {
    TheDevice().handedIn = device;
}
IScreenRecording& ScreenRecording::GetInterface() {
    RecordingDevice& device = TheDevice();
    return device.handedIn ? *device.handedIn : device.unable;
}

// --- Its state

ScreenRecording::RecordingButtonStates ScreenRecording::RecordingState() {
    return Instance() ? Instance()->m_recordingState : RecordingButtonStates::Unavailable;
}

void ScreenRecording::OnStarted() {
    if (!IsApiAvailable() || IsTutorialMatch()) m_recordingState = RecordingButtonStates::Unavailable;
    OnRecordingStateChanged.Raise(m_recordingState);
}

void ScreenRecording::OnLateUpdate() {
    if (!IsApiAvailable() || IsTutorialMatch()) return;
    using enum RecordingButtonStates;
    const RecordingButtonStates state = IsRecording() ? Recording : IsRecordingAvailable() ? ClipAvailable : Idle;
    if (std::exchange(m_recordingState, state) != state) OnRecordingStateChanged.Raise(state);
}

bool ScreenRecording::IsRoutineRunning() {
    return TheDevice().isRoutineRunning;
}

// --- Orders

void ScreenRecording::StartRecording() {
    if (Instance()) GetInterface().StartRecording();
}
void ScreenRecording::StopRecording() {
    GetInterface().StopRecording();
}
void ScreenRecording::EnableMicrophone(bool value) {
    GetInterface().EnableMicrophone(value);
    if (Instance()) Instance()->OnScreenRecordingMicEnabled.Raise(IsMicrophoneEnabled());
}
void ScreenRecording::StopAndPreview(std::function<void()> onBeforePreview) {
    TheDevice().isRoutineRunning = true;
    StopRecording();
    QM::GlobalRoutineHost::Instance()->StartRoutine(WaitAndPreview(std::move(onBeforePreview)));
}

void ScreenRecording::PreviewRecording() {
    GetInterface().PreviewRecording();
}
void ScreenRecording::DiscardRecording() {
    GetInterface().DiscardRecording();
}
