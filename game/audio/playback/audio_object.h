#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/sound/audio_source.h"
#include "game/audio/playback/audio_controller.h"

// Plays one sound, then goes back to its pool. As a template it is a kind of sound object, with a pool of its own.
// It follows its parent without being its child, so nothing that happens to the parent can take it from the pool.
class AudioObject : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AudioObject>& type);

    std::uint64_t UsageCount() const { return m_usageCount; }  // changes when it is recycled
    const std::string& AudioID() const { return m_sound.id; }
    const std::string& CategoryName() const { return m_sound.category; }
    AudioController* Controller() const { return m_sound.controller.Get(); }
    double StartedPlayingAt() const { return m_sound.startedAt; }  // by the audio clock
    float ClipLength() const;
    bool IsPlaying() const { return IsPrimaryPlaying() || IsSecondaryPlaying(); }  // also delayed, paused or faded out
    bool IsPaused() const { return m_sound.paused; }
    bool IsLooping() const { return m_sound.loops; }
    bool IsFadingOut() const { return m_sound.fade.to == 0; }

    void Stop(float fadeOutLength = -1);  // below 0: the item's own
    void FadeIn(float seconds);           // from where a fade-out has got to, else from silence
    void FadeOut(float seconds, bool stopAfterFadeOut);
    void Pause(float fadeOutLength);
    void Unpause(float fadeInLength);

    float Volume() const { return m_primary.factor; }
    void SetVolume(float volume) { m_primary.factor = volume; }
    float Pitch() const { return m_primary.source->pitch; }
    void SetPitch(float pitch) { m_primary.source->pitch = pitch; }

    bool IsSpatial() const { return m_primary.source->spatialBlend > 0; }
    engine::Transform* Parent() const { return m_sound.parent.Get(); }
    void SetPosition(engine::Vec3 worldPosition);
    void Detach();  // it stays where it is

    // --- Two sounds on one object, to fade one into the other
    void SwitchAudioSources();                             // what plays goes on as the secondary one
    void PlayNow(std::string_view audioID, float volume);  // as the primary one
    bool IsPrimaryPlaying() const { return m_primary.source && m_primary.source->IsPlaying(); }
    bool IsSecondaryPlaying() const { return m_secondary.source && m_secondary.source->IsPlaying(); }
    void SetSecondaryVolume(float volume) { m_secondary.factor = volume; }

    int MaxPoolSize() const { return m_maxPoolSize; }

    void OnCreated() override;

private:
    friend class AudioController;
    friend class AudioObjectPool;

    struct Channel {
        engine::Ref<engine::AudioSource> source;
        float itemVolume = 1;
        float factor = 1;
    };
    struct Fade {
        float from = 1, to = 1;
        double begin = 0, end = 0;

        float Level() const;
        bool IsOver() const;
        void Go(float target, float seconds);
    };
    // All that is forgotten when the object is recycled.
    struct Sound {
        std::string id;
        std::string category;
        engine::Ref<AudioController> controller;
        engine::Ref<engine::Transform> parent;
        engine::Vec3 offset;  // in the parent's space
        double startedAt = 0;
        float ownFadeOut = 0;
        Fade fade;
        Fade pauseFade;
        bool loops = false;
        bool paused = false;
        bool stopAfterFadeOut = false;
    };

    void Place(std::optional<engine::Vec3> position, engine::Transform* parent);
    void Begin(const AudioController::Definition& sound, float volume, float delay, float startTime);
    float EndWithThisRound();  // of a loop; answers the seconds until then
    void Step();               // once a frame
    void TellSources();
    void Recycle();

    int m_maxPoolSize = 32;
    float m_fullVolumeDistance = 60;  // metres; the battle camera is 68 m from the middle of the field

    Channel m_primary;
    Channel m_secondary;
    Sound m_sound;
    std::uint64_t m_usageCount = 0;
};
