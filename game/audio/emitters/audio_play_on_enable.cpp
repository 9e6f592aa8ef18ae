/*
 * Plays a sound once the delay after an enabling has passed. Enabling rearms it through Reset as
 * long as playCount allows, and OnUpdate then runs the timer, plays, and rests until the next
 * Reset.
 */
#include "game/audio/emitters/audio_play_on_enable.h"

#include "engine/objects/transform.h"
#include "engine/time/clock.h"

const engine::EnumTable& EnumTableOf(AudioPlayOnEnable::PlayType) {
    static constexpr engine::EnumMember members[] = {{"OnTransform", 0}, {"AtPosition", 1}, {"OnCoreController", 2}};
    static constexpr engine::EnumTable table{"AudioPlayOnEnable.PlayType", members};
    return table;
}

void AudioPlayOnEnable::Describe(engine::TypeBuilder<AudioPlayOnEnable>& type) {
    type.Class<engine::Component>("AudioPlayOnEnable");
    ENGINE_FIELDS(audioID, volume, delay, playCount, fadeOutLength, playType);
    type.Operation("Reset", &AudioPlayOnEnable::Reset);
}

void AudioPlayOnEnable::Reset() {
    audioPlayed = false;
    timer = 0;
}

void AudioPlayOnEnable::OnEnabled() {
    // The counter rises when a sound is played, not when the object is enabled, so an enabling cut
    // short during the delay uses up none of playCount.
    if (playCount <= 0 || counter < playCount) Reset();
}

void AudioPlayOnEnable::OnUpdate() {
    // With a delay of 0.5 and frames of 0.2 seconds the timer reads 0.2, 0.4, 0.6, and the third
    // frame plays.
    if (audioPlayed || (timer += engine::Clock::DeltaTime()) <= delay) return;
    if (playType == PlayType::OnCoreController) {
        m_sound.Play(audioID, volume);
    } else {
        m_sound.Play(audioID, transform().Position(), playType == PlayType::OnTransform ? &transform() : nullptr,
                     volume);
    }
    audioPlayed = true;
    ++counter;
}

void AudioPlayOnEnable::OnDestroyed() {
    // The other two ways of playing do not attach the sound to this object, so it is not stopped
    // with it.
    if (playType == PlayType::OnTransform) StopAudioOnDisable();
}
