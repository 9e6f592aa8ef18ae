#pragma once

#include <functional>

#include "game/core/services/installed.h"

// Films the screen. Until a device offers that, it is unavailable.
class ScreenRecording : public QM::Installed<ScreenRecording> {
public:
    virtual ~ScreenRecording() = default;

    virtual bool IsApiAvailable() const { return false; }
    virtual bool IsRecording() const { return false; }
    virtual bool IsRoutineRunning() const { return false; }  // a recording is being started or stopped
    virtual void StartRecording() {}
    virtual void StopAndPreview(std::function<void()> /*onBeforePreview*/) {}
    virtual bool IsMicrophoneEnabled() const { return false; }
    virtual void ToggleMicrophone() {}

    // --- The last recording
    virtual bool IsRecordingAvailable() const { return false; }
    virtual void PreviewRecording() {}
    virtual void DiscardRecording() {}
};

// Takes a picture of the screen for the player.
class ScreenImageCapture : public QM::Installed<ScreenImageCapture> {
public:
    virtual ~ScreenImageCapture() = default;

    virtual void OnCaptureScreenPressed() {}
};
