#pragma once

#include <vector>

#include "engine/shown/models/particle_system.h"
#include "game/audio/playback/audio_id.h"
#include "game/audio/playback/audio_reference.h"
#include "game/core/pools/pool.h"

// A piece that its explosion throws. It dissolves, and then waits hidden in its place for the next time.
class ExplosionVfxDebris : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<ExplosionVfxDebris>& type);
    static constexpr float k_fDissolveDuration = 1.25f;  // seconds

    void Init();  // throws it
    bool IsActive() const { return IsActiveAndEnabled(); }
    void SetDissolveValue(float percent);

    void OnCreated() override { FirstTimeInit(); }
    void OnUpdate() override;

private:
    void FirstTimeInit();
    void Throw(engine::RigidBody& body) const;
    void UpdateTrail();
    void ReturnToPlace();

    float m_forceScale = 1;
    float m_spinScale = 1;
    float m_extraLift = 0;
    float m_lifeTime = 3;  // seconds, give or take a quarter

    engine::Ref<engine::ParticleSystem> m_particles;  // its trail
    engine::Vec3 m_initialPos;
    engine::Quat m_initialRot;
    engine::Vec3 m_initialScale;
    bool m_firstTimeInitDone = false;
    float m_timeToLive = 0;
    int m_frameCount = 0;
};

namespace QM {

// Particles, debris, a shake and a sound, all as it leaves its pool. It goes back when they are over.
class ExplosionVfx : public Poolable, public IAttachableAudio {
public:
    static void Describe(engine::TypeBuilder<ExplosionVfx>& type);
    static constexpr int c_startupFrames = 4;

    void FindDebris(engine::Transform& root);
    AudioReference* GetAudioReference() override { return &m_audioReference; }

    void OnAllocFromPool() override;
    void OnUpdate() override;
    void OnReturnToPool() override;

private:
    void ShakeCamera() const;

    std::vector<engine::Ref<engine::ParticleSystem>> m_particles;  // none: all but the debris' trails
    std::vector<engine::Ref<ExplosionVfxDebris>> m_debris;         // none: all below
    float m_cameraShake = 0;                                       // without a curve
    engine::Curve m_shakeDistanceCurve;
    float m_maxShakeDistance = 50;  // from the camera, at the curve's end
    AudioID m_audio;
    float m_fadeOutLength = 0.5f;

    int m_frameCount = 0;
    AudioReference m_audioReference;
};

}  // namespace QM
