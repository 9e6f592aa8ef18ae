/*
 * Plays a screen recorder with three flags that begin as false; no picture or sound is captured,
 * yet callers can go through start, stop and discard.
 */
#pragma once

#include "game/platform/recording/screen_broadcasting.h"
#include "game/platform/recording/screen_recording.h"

// Pretends to film.
class ScreenRecordingEditor : public IScreenRecording {
public:
    bool IsApiAvailable() const override { return true; }
    bool IsRecording() const override { return m_mockIsRecording; }
    bool IsRecordingAvailable() const override { return m_mockRecordingAvailable; }
    bool IsMicrophoneEnabled() const override { return m_mockIsMicrophoneOn; }
    void StartRecording() override { m_mockIsRecording = true; }
    // Marks a recording as available even if none was started; it stays so through a new start,
    // until DiscardRecording.
    void StopRecording() override {
        m_mockIsRecording = false;
        m_mockRecordingAvailable = true;
    }
    void DiscardRecording() override { m_mockRecordingAvailable = false; }
    void EnableMicrophone(bool value) override { m_mockIsMicrophoneOn = value; }

private:
    bool m_mockIsRecording = false, m_mockRecordingAvailable = false, m_mockIsMicrophoneOn = false;
};

// Broadcasts no more than players' devices do.
class ScreenBroadcastingEditor : public IScreenBroadcasting {};
