/*
 * Shakes cameras in two independent ways. QM::CameraShake computes an offset in Process, which its
 * owner adds to a pose. CameraShake_New takes requests through static calls into its one
 * registered instance, and its PostProcess moves its own transform by the strongest of them. Both
 * draw their directions from the same generator.
 */
#include "game/camera/battle/camera_shake.h"

#include <algorithm>
#include <cmath>

#include "engine/base/process_state.h"
#include "engine/fixed/random.h"
#include "engine/objects/transform.h"
#include "engine/time/clock.h"
#include "game/camera/battle/camera_math.h"
#include "game/core/services/time_manager.h"

namespace {

// Not the presentation's generator: the computer opponent draws from that one, and would play otherwise when watched.
struct ShakeRandom {
    QM::Random numbers{1};
};

float DrawForShake(float from, float to) {
    return engine::ProcessState<ShakeRandom>().numbers.Range(from, to);
}

engine::Vec3 DrawInsideUnitSphere() {
    // Points come from the cube around the sphere and are drawn again if they fall outside, which
    // keeps them evenly spread. About half pass, so two draws are typical.
    for (;;) {
        const engine::Vec3 point{DrawForShake(-1, 1), DrawForShake(-1, 1), DrawForShake(-1, 1)};
        if (Dot(point, point) <= 1) return point;
    }
}

}  // namespace

// Replaces a shake that is still running, even a stronger one.
void QM::CameraShake::TriggerCustomShake(float force, float duration) {
    m_fCurrentShakeForce = force;
    m_fShakeTimer = duration;
}

void QM::CameraShake::Process(float fTimeStep) {
    m_vPosOfs = {};
    if (m_fShakeTimer > 0) {
        m_vPosOfs = DrawInsideUnitSphere() * (m_fCurrentShakeForce * m_fShakeTimer);
        // The timer runs at double speed: a duration of 1 lasts half a second, and the reach falls
        // with it from force times 1 to nothing.
        m_fShakeTimer -= 2 * fTimeStep;
    }
    if (m_fWobbleTimer <= 0) {
        // A random phase is kept ready while there is no wobble, so that the next one doesn't
        // start the same way.
        m_fWobbleCycle = DrawForShake(0, 1000);
        return;
    }
    m_fWobbleCycle += fTimeStep;
    m_fWobbleTimer -= 2 * fTimeStep;
    const auto wave = [c = m_fWobbleCycle](float slow, float fast) { return std::sin(slow * c) + std::cos(fast * c); };
    m_vPosOfs += engine::Vec3{0.015f * wave(15, 39), 0.03f * wave(23, 37), 0.015f * wave(17, 22)} * m_fWobbleTimer;
}

void CameraShake_New::Describe(engine::TypeBuilder<CameraShake_New>& type) {
    type.Class<QM::CachedComponent>("CameraShake_New");
    ENGINE_FIELDS(m_minDamage, m_maxDamage, m_minShake, m_maxShake, m_minDuration, m_maxDuration);
}

void CameraShake_New::OnCreated() {
    // The first instance created stays the target of the static calls.
    if (!s_instance) s_instance = this;
}

void CameraShake_New::Shake(float damage) {
    if (!s_instance || damage < s_instance->m_minDamage) return;
    const float from = s_instance->m_minDamage, to = s_instance->m_maxDamage;
    // Damage 30 between bounds of 10 and 50 gives 0.5. The test against the upper bound comes
    // first because InverseLerp returns 0 when both bounds are equal.
    ShakeNormalized(damage >= to ? 1 : CameraMath::InverseLerp(from, to, damage));
}

void CameraShake_New::ShakeNormalized(float amount) {
    if (!s_instance) return;
    CameraShake_New& self = *s_instance;
    const auto slot =
        std::ranges::find_if(self.m_shakes, [](const ShakeInstance& each) { return each.current_t <= 0; });
    // With every slot busy the new shake is dropped.
    if (slot == self.m_shakes.end()) return;
    slot->shake = CameraMath::Mix(self.m_minShake, self.m_maxShake, amount);
    slot->current_t = slot->duration = CameraMath::Mix(self.m_minDuration, self.m_maxDuration, amount);
}

float CameraShake_New::ConstantShake() {
    return s_instance ? s_instance->m_desiredConstantShake : 0;
}

void CameraShake_New::SetConstantShake(float amount) {
    // The largest request since the last PostProcess wins. PostProcess resets it, so a lasting
    // shake has to be requested again each frame.
    if (s_instance) s_instance->m_desiredConstantShake = std::max(ConstantShake(), amount);
}

float CameraShake_New::ShakeInstance::Step(float seconds) {
    current_t = std::max(current_t - seconds, 0.0f);
    // A duration of zero never reaches the division, because current_t is then zero as well.
    return current_t > 0 ? shake * CameraMath::SmoothStep(current_t / duration) : 0;
}

void CameraShake_New::PostProcess() {
    const float seconds = engine::Clock::DeltaTime();
    const float toDesired = std::exchange(m_desiredConstantShake, 0.0f) - m_currentConstantShake;
    // The constant shake changes by at most 2 a second, so going from 0 to 1 takes half a second.
    m_currentConstantShake += std::clamp(toDesired, -2 * seconds, 2 * seconds);

    float amplitude = m_currentConstantShake;
    for (ShakeInstance& each : m_shakes) amplitude = std::max(amplitude, each.Step(seconds));
    // Comes after the steps, so shakes run out even in a frame where they aren't shown. The flag
    // holds for one call.
    if (std::exchange(ShakeDisabledThisFrame, false) || amplitude <= 0) return;
    if (QM::TimeManager::IsInstanceValid() && QM::TimeManager::Instance()->IsPaused()) return;
    transform().SetPosition(transform().Position() + DrawInsideUnitSphere() * amplitude);
}
