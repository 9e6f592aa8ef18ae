/*
 * Keeps a handle on a sound whose object may be used again for another one. PooledAudioObject
 * stores the object with its usage count, and AudioReference reaches the sound through that check,
 * so an object that has moved on reads as none. Each play method replaces what is held with the
 * object AudioController returns. IAttachableAudio passes its calls to a reference, or does
 * nothing without one.
 */
#include "game/audio/playback/audio_reference.h"

#include "game/audio/playback/audio_controller.h"
#include "game/audio/playback/audio_object.h"

// The count is read once, here. If it was 4 and the object later reports 5, Get returns null.
PooledAudioObject::PooledAudioObject(AudioObject* object)
    : m_object(object), m_usageCount(object ? object->UsageCount() : 0) {}

AudioObject* PooledAudioObject::Get() const {
    AudioObject* const object = m_object.Get();
    return object && object->UsageCount() == m_usageCount ? object : nullptr;
}

void AudioReference::Play(std::string_view audioID, float volume) {
    SetAudioObject(AudioController::Play(audioID, volume));
}

void AudioReference::Play(std::string_view audioID, engine::Transform& parentObj, float volume, float delay,
                          float startTime) {
    SetAudioObject(AudioController::Play(audioID, parentObj, volume, delay, startTime));
}

void AudioReference::Play(std::string_view audioID, engine::Vec3 worldPosition, engine::Transform* parentObj,
                          float volume, float delay, float startTime) {
    SetAudioObject(AudioController::Play(audioID, worldPosition, parentObj, volume, delay, startTime));
}

void AudioReference::PlayAfter(std::string_view audioID) {
    // The held sound is read before it is replaced, and may be null. Afterwards the reference
    // follows the new sound only.
    SetAudioObject(AudioController::PlayAfter(audioID, AudioObject()));
}

void AudioReference::StopAudio() {
    if (::AudioObject* const object = AudioObject()) {
        object->Detach();
        object->Stop(FadeOutLength);
    }
    // Dropped while the fade may still run, so later fades and queries don't reach the dying
    // sound.
    SetAudioObject(nullptr);
}

void AudioReference::StopAudioOnDisable() {
    // Stop gets no length, so FadeOutLength plays no part.
    if (::AudioObject* const object = AudioObject()) object->Stop();
    SetAudioObject(nullptr);
}

void AudioReference::FadeIn(float fadeInTime) {
    // IsPlaying is false without a sound, so the pointer is not null here.
    if (IsPlaying()) AudioObject()->FadeIn(fadeInTime);
}

void AudioReference::FadeOut(float fadeOutLength, bool stopAfterFadeOut) {
    if (IsPlaying()) AudioObject()->FadeOut(fadeOutLength, stopAfterFadeOut);
}

bool AudioReference::IsPlaying() const {
    return AudioObject() && AudioObject()->IsPlaying();
}

bool AudioReference::IsPlayingAudioID(std::string_view audioID) const {
    return IsPlaying() && AudioObject()->AudioID() == audioID;
}

bool AudioReference::IsLooping() const {
    return AudioObject() && AudioObject()->IsLooping();
}

void IAttachableAudio::StopAudio() {
    if (AudioReference* const reference = GetAudioReference()) reference->StopAudio();
}

void IAttachableAudio::StopAudioOnDisable() {
    if (AudioReference* const reference = GetAudioReference()) reference->StopAudioOnDisable();
}

void IAttachableAudio::FadeIn(float fadeInTime) {
    if (AudioReference* const reference = GetAudioReference()) reference->FadeIn(fadeInTime);
}

void IAttachableAudio::FadeOut(float fadeOutLength, bool stopAfterFadeOut) {
    if (AudioReference* const reference = GetAudioReference()) reference->FadeOut(fadeOutLength, stopAfterFadeOut);
}
