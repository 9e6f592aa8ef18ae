#pragma once

#include <string>
#include <vector>

#include "engine/shown/motion/clip_player.h"
#include "game/battleview/effects/particles_vfx.h"
#include "game/core/pools/pool_manager.h"

// An effect from a pool, with one sound. It finds its way back by itself.
class PooledVFX : public QM::Poolable, public IAttachableAudio {
public:
    static void Describe(engine::TypeBuilder<PooledVFX>& type);

    virtual void Stop() = 0;
    virtual void Detach() {}
    virtual bool IsPlaying() const = 0;
    int TimesReturned() const { return m_timesReturned; }  // tells one use from the next

    AudioReference* GetAudioReference() override { return &m_audioReference; }
    void OnReturnToPool() override;

protected:
    explicit PooledVFX(float fadeOutLength) : m_fadeOutLength(fadeOutLength) {}
    void AttachIfWanted(engine::Transform* parent, engine::Vec3 offset);
    void PlayAudio();

private:
    bool m_attachToParent = false;
    AudioID m_audio;
    float m_fadeOutLength;  // seconds

    AudioReference m_audioReference;
    int m_timesReturned = 0;
};

// Particles and a clip that play once. Nobody has to play it: a frame after it was taken, it does so itself.
class SpawnedPoolableVFX : public PooledVFX {
public:
    static void Describe(engine::TypeBuilder<SpawnedPoolableVFX>& type);
    SpawnedPoolableVFX() : PooledVFX(0.5f) {}

    void Init();
    void Play(engine::Transform* parentEntity);
    void Stop() override;  // it goes with its last particle
    void ForceStop();      // at once
    void Detach() override;
    bool IsPlaying() const override { return m_playing; }

    void OnNewPoolableInstance() override { Init(); }
    void OnAllocFromPool() override;
    void OnReturnToPool() override;

private:
    engine::Routine Live();
    float LongestEmission() const;
    bool HasLiveParticles() const;

    engine::Ref<engine::ClipPlayer> m_animation;
    float m_timeToLive = 0;  // seconds, at least
    bool m_looping = false;  // its particles go on until it is stopped
    ParticleSystems m_particleSystemsToResetOnAllocation;
    std::vector<std::string> m_particleEmitterMeshNames;  // for each system: the parent's part that it emits from

    bool m_playing = false;
    engine::Vec3 m_authoredScale{1, 1, 1};
};

// Plays the MultiPartVFX beside it, and goes when that has ended.
class SpawnedPoolableMultiPartVFX : public PooledVFX {
public:
    static void Describe(engine::TypeBuilder<SpawnedPoolableMultiPartVFX>& type);
    SpawnedPoolableMultiPartVFX() : PooledVFX(0.2f) {}

    void Play(engine::Transform* parentEntity, engine::Vec3 offset, float duration);
    void Stop() override { QM::PoolManager::ReturnToPool(&sceneObject()); }
    bool IsPlaying() const override;

    void OnUpdate() override;
};
