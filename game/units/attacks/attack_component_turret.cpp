/*
 * Handles a turret twice over: the simulation derives the muzzle position in fixed point from two
 * curves, while the visible barrel is turned with float transforms after the frame's update. The
 * muzzle calculation reads no transform, so the barrel's look has no influence on it. OnCreated
 * keeps the rest rotation, OnLateUpdate either aims the barrel or eases it back there.
 */
#include "game/units/attacks/attack_component_turret.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "game/core/utilities/math.h"
#include "game/sim/host/match_host.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/spawning/battle_host.h"

namespace {

using engine::Quat;
using engine::Vec3;

}  // namespace

void AttackComponentTurret::Describe(engine::TypeBuilder<AttackComponentTurret>& type) {
    type.Class<AttackOverTimeComponent>("AttackComponentTurret");
    ENGINE_FIELDS(m_localEntityTransform, m_turretAxisTransform, m_maxPitchAngle, m_maxYawAngle, m_turretRootPosition,
                  m_shootingPointOffset, m_pitchPositions, m_yawPositions);
}

FixedVec3 AttackComponentTurret::CalculateMuzzlePosition(LockstepEntity& entityUnderAttack) {
    const Fixed heading = m_entity->Orientation.Current();
    const FixedVec3 direction = (entityUnderAttack.Position.Current() - m_entity->Position.Current()).Normalized();
    const auto amountOf = [&](FixedVec3 forward, FixedVec3 axis) {
        // Shifts a signed value from -1..1 to the 0..1 that the curves expect: 0 becomes 0.5, the
        // middle of the curve.
        return (FixedVec3::SignedDotProduct(forward, direction, axis) + Fixed::One) / 2;
    };
    const Fixed yaw = amountOf(FixedVec3::Forward.RotateAroundY(heading), FixedVec3::Up);
    const Fixed pitch = amountOf(FixedVec3::Forward, FixedVec3::Right);
    // The curve points and offsets are in the unit's own space, so each part is turned by its
    // heading. The sum is an offset from the unit, not a place in the arena.
    return FindAttackPosOnCurve(m_yawPositions, yaw).RotateAroundY(heading) +
           FindAttackPosOnCurve(m_pitchPositions, pitch).RotateAroundY(heading) +
           (m_shootingPointOffset + m_turretRootPosition).RotateAroundY(heading);
}

// --- The barrel, as it is shown

void AttackComponentTurret::OnCreated() {
    if (m_turretAxisTransform) m_startRotation = m_turretAxisTransform->LocalRotation();
}

void AttackComponentTurret::OnLateUpdate() {
    const LockstepEntity* const target = GetUnitUnderAttack();
    // Without a target the barrel keeps the rotation it has.
    if (!target || !m_turretAxisTransform || !m_localEntityTransform) return;
    if (BattleHost::Get().IsInGameFinishedState()) return;
    if (IsAttacking()) {
        AimBarrelAt(*target);
    } else {
        const Quat current = m_turretAxisTransform->LocalRotation();
        m_turretAxisTransform->SetLocalRotation(
            engine::Slerp(current, m_startRotation, std::min(1.0f, engine::Clock::DeltaTime())));
    }
}

void AttackComponentTurret::AimBarrelAt(const LockstepEntity& target) {
    engine::Transform& barrel = *m_turretAxisTransform;
    const engine::Transform& body = *m_localEntityTransform;
    const Vec3 place = barrel.Position();
    constexpr float farAhead = 20;
    // Points the barrel along the body first, to read which local rotation means straight ahead.
    // The limited pitch and yaw are then added to that, so the limits count from the body's front.
    barrel.LookAt(place + body.Forward() * farAhead);
    const Quat ahead = barrel.LocalRotation();

    const Vec3 feet = target.transform().Position();
    const LockstepAttackable* const health = LockstepAttackable::Of(target);
    const Vec3 up{0, 1, 0};
    const Vec3 aim = feet + up * (health ? health->RangedTargetHeight.FloatValue() : 0) - place;
    // The target's place at the barrel's own height. The angle between this and the aim is
    // therefore pure pitch, and its direction alone gives the yaw.
    const Vec3 flat = Vec3{feet.x, place.y, feet.z} - place;
    // Seen from the body: in a mirrored arena, angles in the world turn the other way.
    const float yaw = QM::Math::SignedAngle({0, 0, 1}, body.LocalToWorld().Inverse().Direction(flat), up);
    const float pitch = QM::Math::SignedAngle(aim, flat, engine::Cross(aim, up));
    // Each angle is limited on its own: with a yaw limit of 90, a target at 120 degrees leaves the
    // barrel at 90 while it still follows the pitch.
    barrel.SetLocalRotation(ahead * Quat::Euler({std::clamp(pitch, -m_maxPitchAngle, m_maxPitchAngle),
                                                 std::clamp(yaw, -m_maxYawAngle, m_maxYawAngle), 0}));
}
