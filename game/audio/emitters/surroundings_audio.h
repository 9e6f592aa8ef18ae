#pragma once

#include <string_view>

#include "engine/objects/component.h"
#include "engine/shown/bodies/triggers.h"
#include "game/audio/playback/audio_id.h"
#include "game/audio/playback/audio_reference.h"
#include "game/core/utilities/ranges.h"

// Sounds on a circle around its object: once after a delay, then now and again.
class AudioOnCircle : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AudioOnCircle>& type);

    void OnCreated() override { DrawRepeatTime(); }
    void OnUpdate() override;

private:
    void Play();
    void DrawRepeatTime();

    AudioID m_audioID;
    float m_radius = 50;
    bool m_repeat = false;
    QM::MinMaxRange m_repeatInterval;
    QM::MinMaxRange m_baseAngleDeltaInterval;           // degrees by which all move on each time
    QM::MinMaxRange m_multipleAudioAngleDeltaInterval;  // and each by itself
    float m_delay = 0;
    int m_audioObjectCount = 1;

    float m_repeatTimer = 0;
    float m_baseAngle = 0;  // degrees
    float m_delayTimer = 0;
};

// A sound while the main camera, which needs a collider too, is inside the collider of its object.
class AudioColliderTrigger : public engine::Component, public engine::TriggerListener, public IAttachableAudio {
public:
    static constexpr std::string_view c_mainCameraTag = "MainCamera";
    static constexpr std::string_view c_ignoreRaycastLayer = "Ignore Raycast";

    static void Describe(engine::TypeBuilder<AudioColliderTrigger>& type);
    AudioReference* GetAudioReference() override { return &m_sound; }

    void OnCreated() override;
    void OnTriggerEnter(engine::Collider& other) override;
    void OnTriggerStay(engine::Collider& other) override;
    void OnTriggerExit(engine::Collider& other) override;

private:
    bool IsDue() const;
    void Play();

    AudioID m_audioID;
    float m_volume = 1;
    bool m_repeat = true;
    QM::MinMaxRange m_repeatInterval;
    float m_fadeOutLength = 0.2f;

    double m_lastPlayTime = 0;
    float m_repeatTimer = 0;
    AudioReference m_sound;
};

// Where native code would tell of another application's audio. None does yet.
struct ExternalAudioHandler {
    static constexpr std::string_view GAME_OBJECT = "[QMMusic]";
    static constexpr std::string_view METHOD = "ExternalAudioNotification";

    static bool Active() { return false; }
    static void RegisterEngineExternalAudioCallbackListener() {}
};
