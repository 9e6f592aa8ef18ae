#pragma once

#include <cstdint>
#include <string_view>

#include "engine/base/math.h"
#include "engine/objects/object.h"

namespace engine {
class Transform;
}
class AudioObject;

// A sound object for as long as it plays the sound that it had when it was stored.
class PooledAudioObject {
public:
    PooledAudioObject(AudioObject* object = nullptr);
    AudioObject* Get() const;  // for this call only

private:
    engine::Ref<AudioObject> m_object;
    std::uint64_t m_usageCount = 0;
};

// Keeps hold of one sound, and is empty by itself once that has ended. It doesn't own the sound: one that is replaced
// or dropped plays on.
class AudioReference {
public:
    static constexpr float c_defaultFadeOutLength = 0;

    AudioReference() = default;
    explicit AudioReference(float fadeOutLength) : FadeOutLength(fadeOutLength) {}

    ::AudioObject* AudioObject() const { return m_audioObjectRef.Get(); }
    void SetAudioObject(::AudioObject* object) { m_audioObjectRef = object; }

    void Play(std::string_view audioID, float volume = 1);  // without a position
    void Play(std::string_view audioID, engine::Transform& parentObj, float volume = 1, float delay = 0,
              float startTime = 0);
    void Play(std::string_view audioID, engine::Vec3 worldPosition, engine::Transform* parentObj = nullptr,
              float volume = 1, float delay = 0, float startTime = 0);
    void PlayAfter(std::string_view audioID);  // begins as the held sound ends

    void StopAudio();           // fades over FadeOutLength where the sound is, whatever becomes of its parent
    void StopAudioOnDisable();  // with the fade of the sound's own item
    void FadeIn(float fadeInTime);
    void FadeOut(float fadeOutLength, bool stopAfterFadeOut);

    bool IsPlaying() const;
    bool IsPlayingAudioID(std::string_view audioID) const;
    bool IsLooping() const;

    float FadeOutLength = c_defaultFadeOutLength;

private:
    PooledAudioObject m_audioObjectRef;
};

// Whatever owns an AudioReference, so that a unit can stop or fade all the sounds below it.
class IAttachableAudio {
public:
    virtual ::AudioReference* GetAudioReference() = 0;  // may be none

    void StopAudio();
    void StopAudioOnDisable();
    void FadeIn(float fadeInTime);
    void FadeOut(float fadeOutLength, bool stopAfterFadeOut);

protected:
    ~IAttachableAudio() = default;
};
