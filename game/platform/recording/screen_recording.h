#pragma once

#include <functional>

#include "engine/types/event.h"
#include "game/core/services/singleton.h"

// What films the screen of a device. This one can't.
class IScreenRecording {
public:
    virtual ~IScreenRecording() = default;

    virtual bool IsApiAvailable() const { return false; }
    virtual bool IsRecording() const { return false; }
    virtual bool IsRecordingAvailable() const { return false; }  // a finished one
    virtual bool IsMicrophoneEnabled() const { return false; }
    virtual void StartRecording() {}
    virtual void StopRecording() {}
    virtual void PreviewRecording() {}
    virtual void DiscardRecording() {}
    virtual void EnableMicrophone(bool /*value*/) {}
};

// The one of players' devices.
class ScreenRecordingAndroid : public IScreenRecording {};

// Films a battle or a replay, but no lesson. It lives in the HUD's scene: whoever asks without one hears that nothing
// can be filmed.
class ScreenRecording : public QM::SceneSingleton<ScreenRecording> {
public:
    static void Describe(engine::TypeBuilder<ScreenRecording>& type);

    enum class RecordingButtonStates { Unavailable, Idle, Recording, ClipAvailable };

    static RecordingButtonStates RecordingState();
    static bool IsApiAvailable() { return Instance() && GetInterface().IsApiAvailable(); }
    static bool IsRecording() { return Instance() && GetInterface().IsRecording(); }
    static bool IsMicrophoneEnabled() { return Instance() && GetInterface().IsMicrophoneEnabled(); }
    static bool IsRoutineRunning();  // StopAndPreview is at work

    static void StartRecording();
    static void StopRecording();
    static void ToggleRecording() { IsRecording() ? StopRecording() : StartRecording(); }
    static void EnableMicrophone(bool value);
    static void ToggleMicrophone() { EnableMicrophone(!IsMicrophoneEnabled()); }
    // Goes on when the scene ends. The callback may be empty.
    static void StopAndPreview(std::function<void()> onBeforePreview);

    // --- The last recording
    static bool IsRecordingAvailable() { return Instance() && GetInterface().IsRecordingAvailable(); }
    static void PreviewRecording();
    static void DiscardRecording();

    // The device's own, which must outlive its use; none: the one that can't.
    static void SetInterface(IScreenRecording* device);
    static IScreenRecording& GetInterface();

    engine::Event<RecordingButtonStates> OnRecordingStateChanged;
    engine::Event<bool> OnScreenRecordingMicEnabled;

    void OnCreated() override { OnAwake(this); }
    void OnStarted() override;
    void OnLateUpdate() override;

private:
    RecordingButtonStates m_recordingState = RecordingButtonStates::Idle;
};
