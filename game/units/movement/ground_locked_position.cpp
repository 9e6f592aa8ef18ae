/*
 * Keeps a locked unit on a circle around its parent. It overrides MoveWithSteering, so the
 * inherited code still decides when to steer, and steps spent turning on the spot do not come
 * here. With a target near the parent the unit steers as usual, otherwise it drifts to its resting
 * place, and both ways end in ClampToAllowedArea. An unlocked unit walks like other ground units.
 */
#include "game/units/movement/ground_locked_position.h"

#include "game/units/movement/lockstep_collider.h"

void MoveComponentGroundLockedPosition::Describe(engine::TypeBuilder<MoveComponentGroundLockedPosition>& type) {
    type.Class<MoveComponentGround>("MoveComponentGroundLockedPosition");
    ENGINE_FIELDS(m_lockByDefault, m_positionOffset, m_radius, m_followTargetRadius, m_disableCollisionWhenResting);
}

void MoveComponentGroundLockedPosition::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef,
                                             FixedVec3 target, LockstepEntityManager* entityMgr, MatchPlayer* player,
                                             Fixed speedModifier) {
    MoveComponentGround::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    m_isLocked = m_lockByDefault;
}

void MoveComponentGroundLockedPosition::LockstepSimulate_Spawn(Fixed timeStep) {
    const LockstepEntity* parent = m_entity->Parent();
    if (!m_isLocked || !parent) return;
    // A speed of zero turns the unit with its parent and leaves its place to the clamp.
    MoveWithParent(*parent, Fixed::Zero, timeStep);
    ClampToAllowedArea(*parent);
}

void MoveComponentGroundLockedPosition::MoveWithSteering(FixedVec2 targetDir, Fixed speed, Fixed timeStep) {
    if (!m_isLocked) {
        MoveComponentGround::MoveWithSteering(targetDir, speed, timeStep);
        return;
    }
    const LockstepEntity* parent = m_entity->Parent();
    // A locked unit without a parent neither turns nor moves.
    if (!parent) return;
    if (CanFightNear(*parent)) {
        // Undoes the switch-off that MoveWithParent made while the unit was resting.
        SetCollisions(true);
        MoveComponentGround::MoveWithSteering(targetDir, speed, timeStep);
    } else {
        MoveWithParent(*parent, speed, timeStep);
    }
    // Has to come last, since steering and the parent's own movement both take the unit off the
    // circle.
    ClampToAllowedArea(*parent);
}

bool MoveComponentGroundLockedPosition::CanFightNear(const LockstepEntity& parent) const {
    const LockstepEntity* target = MoveTarget();
    // Measured from the parent, so the unit's place on the circle makes no difference.
    return target && (target->Position.Current() - parent.Position.Current()).Magnitude() <= m_followTargetRadius;
}

void MoveComponentGroundLockedPosition::MoveWithParent(const LockstepEntity& parent, Fixed speed, Fixed timeStep) {
    const Fixed parentHeading = parent.Orientation.Current();
    // The offset turns with the parent: after a quarter turn the resting place lies a quarter of
    // the way round.
    const FixedVec3 restingPlace =
        parent.Position.Current() + FixedVec3::RotateAroundY(m_positionOffset, parentHeading);
    const FixedVec3 direction = (restingPlace - m_entity->Position.Current()).Normalized();
    LockstepOrientation& heading = m_entity->Orientation;
    heading.SetCurrent(Fixed::LerpAngle(heading.Current(), parentHeading, m_turnRate * timeStep));
    ApplyDirectMovement(direction * speed * timeStep);
    SetCollisions(false);
}

void MoveComponentGroundLockedPosition::ClampToAllowedArea(const LockstepEntity& parent) {
    const FixedVec3 centre = parent.Position.Current();
    const FixedVec3 outwards = (m_entity->Position.Current() - centre).Normalized();
    // Sets the distance exactly rather than limiting it: with a radius of 2, a unit 1 away is
    // moved out and one 3 away is drawn in.
    m_entity->Position.SetCurrent(centre + outwards * m_radius);
}

void MoveComponentGroundLockedPosition::SetCollisions(bool on) {
    // Unless the data asks for it, collisions are left as they are.
    if (!m_disableCollisionWhenResting || !m_entity->HasCollider()) return;
    LockstepCollider::Of(*m_entity)->SetEnableUnitCollisions(on);
}
