#include "game/battleview/effects/weapon_trail.h"

#include <algorithm>
#include <numbers>

#include "engine/time/clock.h"
#include "game/sim/entities/entity.h"

namespace {
constexpr float c_radiansPerDegree = std::numbers::pi_v<float> / 180;
}

void WeaponTrail::Describe(engine::TypeBuilder<WeaponTrail>& type) {
    type.Class<UnitAttachedVFX>("WeaponTrail");
    ENGINE_FIELDS(m_weaponCentre, m_radius, m_angleRange, m_impactAngle, m_width, m_lifeTime, m_leadingEdgeMaskAngle,
                  m_impactParticles);
}

void WeaponTrail::Init() {
    if (std::exchange(m_initialised, true)) return;
    UnitAttachedVFX::Init();
    m_initialLocalPosition = transform().LocalPosition();
    m_initialLocalRotation = transform().LocalRotation();
    sceneObject().SetActive(false);
}

void WeaponTrail::Internal_Play() {
    Init();
    sceneObject().SetActive(true);
    UnitAttachedVFX::Internal_Play();
    m_hasEnteredRange = m_cancelled = m_impacted = false;
    m_timeToLive = m_lifeTime;
    m_percentRevealed = 0;
    transform().SetLocalPosition(m_initialLocalPosition);
    transform().SetLocalRotation(m_initialLocalRotation);
    Refresh();
}

// A unit that is pooled in mid-swing doesn't finish it in its next life.
void WeaponTrail::OnDisabled() {
    UnitAttachedVFX::OnDisabled();
    m_timeToLive = 0;
    if (auto* const renderer = GetComponent<engine::MeshRenderer>()) renderer->SetEnabled(false);
}

void WeaponTrail::OnUpdate() {
    const LockstepEntity* const entity = GetParentEntity();
    if (!entity) return;
    if (!entity->Attackable() || entity->Attackable()->IsDead) m_cancelled = true;
    if (m_timeToLive <= 0) return sceneObject().SetActive(false);
    Refresh();
}

void WeaponTrail::OnLateUpdate() {
    if (m_percentRevealed < 1) return;
    transform().SetPosition(m_finalPosition);
    transform().SetRotation(m_finalRotation);
}

void WeaponTrail::Refresh() {
    if (m_weaponCentre && !m_cancelled && m_percentRevealed < 1) FollowWeapon();
    auto* const renderer = GetComponent<engine::MeshRenderer>();
    if (renderer) renderer->SetEnabled(m_hasEnteredRange);
    if (!m_hasEnteredRange) return;

    if (!m_impacted && m_percentRevealed >= m_impactAngle / m_angleRange) {
        m_impacted = true;
        for (const auto& particles : m_impactParticles) {
            if (particles) particles->Play();
        }
    }
    if (m_percentRevealed >= 0.5f || m_cancelled) m_timeToLive -= engine::Clock::DeltaTime() * (m_cancelled ? 4 : 1);
    if (renderer) Draw(*renderer, m_lifeTime > 0 ? std::clamp(m_timeToLive / m_lifeTime, 0.0f, 1.0f) : 0);
}

void WeaponTrail::FollowWeapon() {
    if (m_angleRange == 0) return;
    const engine::Vec3 weapon = transform().InverseTransformPoint(m_weaponCentre->Position());
    const float angle = std::atan2(weapon.x, weapon.z) / c_radiansPerDegree;
    const float swept = m_angleRange > 0 ? (angle > 0 ? angle : angle + 360) : (angle > 0 ? angle - 360 : angle);
    if (swept / m_angleRange <= 1) {
        m_percentRevealed = swept / m_angleRange;
        m_hasEnteredRange = true;
    } else {
        m_percentRevealed = m_hasEnteredRange ? 1 : 0;
    }
    m_finalPosition = transform().Position();
    m_finalRotation = transform().Rotation();
}

void WeaponTrail::Draw(engine::MeshRenderer& renderer, float alpha) const {
    engine::Material* const material = renderer.OwnMaterial();
    if (!material) return;
    const float sweep = m_percentRevealed * m_angleRange * c_radiansPerDegree;
    material->SetVector("_Dimensions", {m_radius, m_width / 2, 0, sweep});
    material->SetVector("_UVControl", {m_percentRevealed, m_leadingEdgeMaskAngle / std::abs(m_angleRange), 0, 0});
    engine::Color color = renderer.SharedMaterial()->MainColor();
    color.a = alpha;
    material->SetMainColor(color);
}
