#pragma once

#include <vector>

#include "engine/shown/models/particle_system.h"
#include "game/audio/playback/audio_id.h"
#include "game/audio/playback/audio_reference.h"

// What the two kinds of sound for the particle system of their object share.
class ParticleAudioBase : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ParticleAudioBase>& type);
    void OnStarted() override;

protected:
    float VolumeNow() const;

    AudioID m_audioID;
    engine::Curve m_volumeCurve = engine::Curve::Constant(1);  // over the system's duration
    float m_audioFadeOut = 1;
    engine::Vec3 m_positionOffset;
    engine::Ref<engine::ParticleSystem> m_system;
};

// A sound that follows each live particle, up to a limit.
class ParticleSystemAudio : public ParticleAudioBase {
public:
    static void Describe(engine::TypeBuilder<ParticleSystemAudio>& type);

    void OnLateUpdate() override;
    void OnDisabled() override { KeepAtMost(0); }

private:
    void KeepAtMost(std::size_t count);

    int m_maxInstanceCount = 5;
    std::vector<AudioReference> m_audioObjectRefs;  // one for each of the first particles
};

// One sound while the system plays.
class ParticleSystemLoopingAudio : public ParticleAudioBase, public IAttachableAudio {
public:
    static void Describe(engine::TypeBuilder<ParticleSystemLoopingAudio>& type);
    AudioReference* GetAudioReference() override { return &m_sound; }

    void OnStarted() override;
    void OnLateUpdate() override;

private:
    AudioReference m_sound;
};
