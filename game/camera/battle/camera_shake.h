#pragma once

#include <array>

#include "engine/base/math.h"
#include "game/core/components/cached_component.h"

namespace QM {

// The shake of a battle camera: an offset that dies away. A new one replaces the one that runs, even a stronger one.
class CameraShake {
public:
    static constexpr float c_fSmallShakeForce = 0.25f;
    static constexpr float c_fMediumShakeForce = 0.375f;
    static constexpr float c_fBigShakeForce = 0.5f;

    void TriggerSmallShake() { TriggerCustomShake(c_fSmallShakeForce, 1); }
    void TriggerMediumShake() { TriggerCustomShake(c_fMediumShakeForce, 1.5f); }
    void TriggerBigShake() { TriggerCustomShake(c_fBigShakeForce, 2); }
    void TriggerCustomShake(float force, float duration);  // the duration runs down at twice the clock's speed
    void TriggerWobble() { m_fWobbleTimer = 1; }

    void Process(float fTimeStep);
    engine::Vec3 GetPositionOffset() const { return m_vPosOfs; }

private:
    engine::Vec3 m_vPosOfs;
    float m_fShakeTimer = 0;
    float m_fCurrentShakeForce = c_fSmallShakeForce;
    float m_fWobbleTimer = 0;
    float m_fWobbleCycle = 0;
};

}  // namespace QM

// What a camera runs once a frame, after it has placed itself.
class ICameraPostEffect {
public:
    virtual ~ICameraPostEffect() = default;
    virtual void PostProcess() = 0;
};

// Moves its object by the strongest of several overlapping shakes and a constant rumble. The first one that is created
// serves the static calls; without one they do nothing.
class CameraShake_New : public QM::CachedComponent, public ICameraPostEffect {
public:
    static void Describe(engine::TypeBuilder<CameraShake_New>& type);

    static void Shake(float damage);
    static void ShakeNormalized(float amount);  // from 0 to 1; dropped while ten shakes run
    static float ConstantShake();
    static void SetConstantShake(float amount);  // the strongest counts, for one post step

    bool ShakeDisabledThisFrame = false;

    void PostProcess() override;
    void OnCreated() override;

private:
    struct ShakeInstance {
        float shake = 0;  // at its start
        float duration = 0;
        float current_t = 0;        // seconds left; the slot is free without any
        float Step(float seconds);  // answers the amplitude
    };
    static inline engine::Ref<CameraShake_New> s_instance;

    float m_minDamage = 5;
    float m_maxDamage = 200;
    float m_minShake = 0.15f;
    float m_maxShake = 0.15f;
    float m_minDuration = 0.2f;
    float m_maxDuration = 0.2f;

    std::array<ShakeInstance, 10> m_shakes;
    float m_currentConstantShake = 0;
    float m_desiredConstantShake = 0;
};
