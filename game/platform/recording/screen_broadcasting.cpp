#include "game/platform/recording/screen_broadcasting.h"

#include <utility>

#include "engine/base/process_state.h"
#include "game/match/flow/game_manager.h"
#include "game/platform/recording/tutorial_match.h"

namespace {

struct BroadcastingDevice {
    ScreenBroadcastingAndroid unable;
    IScreenBroadcasting* handedIn = nullptr;
};

}  // namespace

void ScreenBroadcasting::Describe(engine::TypeBuilder<ScreenBroadcasting>& type) {
    type.Class<SceneSingleton>("ScreenBroadcasting");
}

void ScreenBroadcasting::SetInterface(IScreenBroadcasting* device) {
    engine::ProcessState<BroadcastingDevice>().handedIn = device;
}
IScreenBroadcasting& ScreenBroadcasting::GetInterface() {
    BroadcastingDevice& device = engine::ProcessState<BroadcastingDevice>();
    return device.handedIn ? *device.handedIn : device.unable;
}

void ScreenBroadcasting::EnableMicrophone(bool value) {
    GetInterface().EnableMicrophone(value);
    OnScreenBroadcastingMicEnabled.Raise(IsMicrophoneEnabled());
}

void ScreenBroadcasting::OnStarted() {
    if (!GetInterface().IsApiAvailable() || IsTutorialMatch())
        m_broadcastingState = BroadcastingButtonStates::Unavailable;
    OnBroadcastingStateChanged.Raise(m_broadcastingState);
}

void ScreenBroadcasting::OnUpdate() {
    const IScreenBroadcasting& device = GetInterface();
    if (!device.IsApiAvailable() || IsTutorialMatch()) return;
    const bool isOver = GameManager::IsInstanceCreated() && GameManager::Instance()->IsInGameFinishedState();
    if (isOver && device.IsBroadcasting()) StopBroadcasting();
    using enum BroadcastingButtonStates;
    const BroadcastingButtonStates state = device.IsBroadcasting() ? Broadcasting : Idle;
    if (std::exchange(m_broadcastingState, state) != state) OnBroadcastingStateChanged.Raise(state);
}
