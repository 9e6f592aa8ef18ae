#pragma once

#include "engine/types/event.h"
#include "game/core/services/singleton.h"

// What shows the screen of a device to others while the player plays. This one can't.
class IScreenBroadcasting {
public:
    virtual ~IScreenBroadcasting() = default;

    virtual bool IsApiAvailable() const { return false; }
    virtual bool IsBroadcasting() const { return false; }
    virtual bool IsMicrophoneEnabled() const { return false; }
    virtual void StartBroadcasting() {}
    virtual void StopBroadcasting() {}
    virtual void EnableMicrophone(bool /*value*/) {}
};

// The one of players' devices.
class ScreenBroadcastingAndroid : public IScreenBroadcasting {};

// Broadcasts a battle or a replay, but no lesson, until it is decided. It lives in the HUD's scene.
class ScreenBroadcasting : public QM::SceneSingleton<ScreenBroadcasting> {
public:
    static void Describe(engine::TypeBuilder<ScreenBroadcasting>& type);

    enum class BroadcastingButtonStates { Unavailable, Idle, Broadcasting };

    BroadcastingButtonStates BroadcastingState() const { return m_broadcastingState; }
    void StartBroadcasting() { GetInterface().StartBroadcasting(); }
    void StopBroadcasting() { GetInterface().StopBroadcasting(); }
    bool IsMicrophoneEnabled() const { return GetInterface().IsMicrophoneEnabled(); }
    void EnableMicrophone(bool value);

    // The device's own, which must outlive its use; none: the one that can't.
    static void SetInterface(IScreenBroadcasting* device);
    static IScreenBroadcasting& GetInterface();

    engine::Event<BroadcastingButtonStates> OnBroadcastingStateChanged;
    engine::Event<bool> OnScreenBroadcastingMicEnabled;

    void OnCreated() override { OnAwake(this); }
    void OnStarted() override;
    void OnUpdate() override;

private:
    BroadcastingButtonStates m_broadcastingState = BroadcastingButtonStates::Idle;
};
