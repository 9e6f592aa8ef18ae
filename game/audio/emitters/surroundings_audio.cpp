/*
 * Two emitters for the surroundings of a scene. One counts frame time and places sounds on a level
 * circle around its object; the other answers trigger events of the main camera and measures its
 * gaps on the audio clock. Both draw a new random gap after each play when they repeat.
 */
#include "game/audio/emitters/surroundings_audio.h"

#include <cmath>
#include <numbers>

#include "engine/objects/layers.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/bodies/collider.h"
#include "engine/sound/audio_clock.h"
#include "engine/time/clock.h"
#include "game/audio/playback/audio_controller.h"
#include "game/audio/playback/sound_random.h"

void AudioOnCircle::Describe(engine::TypeBuilder<AudioOnCircle>& type) {
    type.Class<engine::Component>("AudioOnCircle");
    ENGINE_FIELDS(m_audioID, m_radius, m_repeat, m_repeatInterval, m_baseAngleDeltaInterval,
                  m_multipleAudioAngleDeltaInterval, m_delay, m_audioObjectCount);
}

void AudioOnCircle::DrawRepeatTime() {
    if (m_repeat) m_repeatTimer = DrawForSound(m_repeatInterval);
}

void AudioOnCircle::OnUpdate() {
    const float seconds = engine::Clock::DeltaTime();
    // Two phases: m_delayTimer runs until it is past m_delay, which plays the first round, and is
    // then left alone, so from there on only the repeat timer counts.
    if (m_delayTimer <= m_delay) {
        if ((m_delayTimer += seconds) > m_delay) Play();
    } else if (m_repeat && (m_repeatTimer -= seconds) <= 0) {
        Play();
    }
}

void AudioOnCircle::Play() {
    // A range that doesn't end above 0 means no turn at all, and nothing is drawn for it.
    const auto drawAngle = [](const QM::MinMaxRange& range) { return range.rangeEnd > 0 ? DrawForSound(range) : 0; };
    // The base angle is kept between rounds, so the whole circle turns further each time.
    m_baseAngle += drawAngle(m_baseAngleDeltaInterval);
    for (int i = 0; i < m_audioObjectCount; ++i) {
        // Four sounds with a base angle of 10 stand at 10, 100, 190 and 280 degrees, each then
        // shifted by its own draw.
        const float degrees =
            360.0f / m_audioObjectCount * i + m_baseAngle + drawAngle(m_multipleAudioAngleDeltaInterval);
        const float angle = degrees * std::numbers::pi_v<float> / 180;
        const engine::Vec3 outwards{std::cos(angle), 0, std::sin(angle)};
        AudioController::Play(m_audioID, transform().Position() + outwards * m_radius, &transform());
    }
    // This also replaces the gap drawn at creation, so the first repeat is counted from the first
    // round and not from the start of the delay.
    DrawRepeatTime();
}

void AudioColliderTrigger::Describe(engine::TypeBuilder<AudioColliderTrigger>& type) {
    type.Class<engine::Component>("AudioColliderTrigger");
    ENGINE_FIELDS(m_audioID, m_volume, m_repeat, m_repeatInterval, m_fadeOutLength);
}

void AudioColliderTrigger::OnCreated() {
    if (auto* const collider = GetComponent<engine::Collider>()) collider->isTrigger = true;
    sceneObject().SetLayer(engine::LayerByName(c_ignoreRaycastLayer));
    if (m_repeat) m_repeatTimer = DrawForSound(m_repeatInterval);
    m_sound.FadeOutLength = m_fadeOutLength;
    engine::Triggers::SetStepping(true);
}

bool AudioColliderTrigger::IsDue() const {
    // A play at 10 with a gap of 3.5 is due again from 13.5. Before the first play the last time
    // is 0, so the first gap counts from the clock's zero.
    return engine::AudioClock::Now() >= m_lastPlayTime + m_repeatTimer;
}

void AudioColliderTrigger::OnTriggerEnter(engine::Collider& other) {
    // Without repeat, every entry plays. With repeat, an entry that comes too early is silent, and
    // OnTriggerStay plays once the gap is over.
    if (other.sceneObject().Tag() == c_mainCameraTag && (!m_repeat || IsDue())) Play();
}

void AudioColliderTrigger::OnTriggerStay(engine::Collider& other) {
    if (other.sceneObject().Tag() == c_mainCameraTag && m_repeat && IsDue()) Play();
}

void AudioColliderTrigger::OnTriggerExit(engine::Collider& other) {
    // Only a looping sound is cut off here; any other plays to its end after the camera has left.
    if (other.sceneObject().Tag() == c_mainCameraTag && m_sound.IsLooping()) StopAudio();
}

void AudioColliderTrigger::Play() {
    m_sound.Play(m_audioID, transform(), m_volume);
    // The gap counts from the start of the sound, not from its end.
    m_lastPlayTime = engine::AudioClock::Now();
    if (m_repeat) m_repeatTimer = DrawForSound(m_repeatInterval);
}
