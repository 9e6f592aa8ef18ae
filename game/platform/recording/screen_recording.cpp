#include "game/platform/recording/screen_recording.h"

#include "engine/base/process_state.h"

namespace {

struct Device {
    IScreenRecording unable;
    IScreenRecording* handedIn = nullptr;
};

}  // namespace

void ScreenRecording::Describe(engine::TypeBuilder<ScreenRecording>& type) {
    type.Class<SceneSingleton>("ScreenRecording");
}

void ScreenRecording::SetInterface(IScreenRecording* device) {
    engine::ProcessState<Device>().handedIn = device;
}
IScreenRecording& ScreenRecording::GetInterface() {
    Device& device = engine::ProcessState<Device>();
    return device.handedIn ? *device.handedIn : device.unable;
}

ScreenRecording::RecordingButtonStates ScreenRecording::RecordingState() {
    using enum RecordingButtonStates;
    if (!IsApiAvailable()) return Unavailable;
    if (IsRecording()) return Recording;
    return IsRecordingAvailable() ? ClipAvailable : Idle;
}
bool ScreenRecording::IsRoutineRunning() {
    return false;
}

void ScreenRecording::StartRecording() {
    if (Instance()) GetInterface().StartRecording();
}
void ScreenRecording::StopRecording() {
    GetInterface().StopRecording();
}
void ScreenRecording::EnableMicrophone(bool value) {
    GetInterface().EnableMicrophone(value);
}
void ScreenRecording::StopAndPreview(std::function<void()> onBeforePreview) {
    StopRecording();
    if (onBeforePreview) onBeforePreview();
    PreviewRecording();
}

void ScreenRecording::PreviewRecording() {
    GetInterface().PreviewRecording();
}
void ScreenRecording::DiscardRecording() {
    GetInterface().DiscardRecording();
}
