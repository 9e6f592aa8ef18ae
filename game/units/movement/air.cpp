/*
 * Moves a flying unit, with steering in the plane and height handled apart. Idle and approach
 * steps both go through ProcessMovement, idle with speed zero, and end by adjusting the height. A
 * dead unit skips all that and at most falls, with a rate of its own that Init resets.
 */
#include "game/units/movement/air.h"

#include "game/sim/entities/entity_manager.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/movement/local_avoidance.h"

void MoveComponentAir::Describe(engine::TypeBuilder<MoveComponentAir>& type) {
    type.Class<MoveComponentBase>("MoveComponentAir");
    ENGINE_FIELDS(m_normalFlyingHeight, m_attackGroundFlyingHeight, m_ascensionSpeed, m_fallToGroundOnDeath,
                  m_initialFallToGroundRate, m_startDescendingDist);
}

void MoveComponentAir::InitPositionAndOrientation(LockstepEntity& entity, LockstepEntity& /*parentEntity*/,
                                                  FixedVec3 target, Fixed currentOrientation) {
    entity.Position.Init({target.x, m_normalFlyingHeight, target.z});
    entity.Orientation.Init(currentOrientation);
    m_isOnGround = false;
    m_fallToGroundRate = m_initialFallToGroundRate;
    m_currAscentSpeed = m_initialFallToGroundRate;
}

void MoveComponentAir::ProcessMovement(Fixed speed, Fixed timeStep) {
    const LockstepEntity* target = MoveTarget();
    // Without a target, or once in range, it stops steering but still adjusts its height below.
    if (target && !IsInRange()) {
        const FixedVec3 place = m_entity->Position.Current();
        // An approach follows the path finder, corrected for flying neighbours if needed; other
        // movement heads straight for the target.
        if (m_movementType == MovementType::ApproachTarget) {
            m_dirToTarget = m_pathFinder.Sample(place);
            if (ShouldAvoidNeighbours())
                m_dirToTarget = m_localAvoid->ApplyLocalAvoidance(m_dirToTarget, UnitSubTypes::Air);
        } else {
            m_dirToTarget = (target->Position.Current() - place).xz();
        }
        MoveWithSteering(m_dirToTarget, speed, timeStep);
    }
    MoveToFlyingHeight(timeStep);
}

void MoveComponentAir::MoveToFlyingHeight(Fixed timeStep) {
    m_targetFlyingHeight = IsEngagingGroundTarget() ? m_attackGroundFlyingHeight : m_normalFlyingHeight;
    FixedVec3 place = m_entity->Position.Current();
    // The clamp gives full speed while the height is off by 1 or more and slows the unit near its
    // goal: at an ascension speed of 2, 5 too low asks for 2, and 0.25 too low for 0.5.
    const Fixed wanted = Fixed::Clamp(m_targetFlyingHeight - place.y, -Fixed::One, Fixed::One) * m_ascensionSpeed;
    // Approaches the wanted speed gradually: with a step of 0.1 and an ascension speed of 2, a
    // fifth of the difference is made up.
    m_currAscentSpeed = Fixed::Lerp(m_currAscentSpeed, wanted, timeStep * m_ascensionSpeed);
    place.y = place.y + m_currAscentSpeed * timeStep;
    m_entity->Position.SetCurrent(place);
}

bool MoveComponentAir::IsEngagingGroundTarget() const {
    const LockstepEntity* target = MoveTarget();
    if (m_attackGroundFlyingHeight <= Fixed::Zero || !target) return false;
    constexpr auto c_onGround =
        static_cast<UnitSubTypes>(static_cast<int>(UnitSubTypes::Ground) | static_cast<int>(UnitSubTypes::Objective));
    if (!LockstepEntityManager::SubtypeContainsMask(target->UnitSubtypes, c_onGround)) return false;
    // While attacking it stays low whatever the distance.
    if (m_unit && m_unit->HasAttackComponent() && m_unit->AttackComponent()->IsAttacking()) return true;

    // Measured in the plane, so its own height does not delay the descent.
    const Fixed distanceSquared = (target->Position.Current() - m_entity->Position.Current()).MagnitudeSquaredXZ();
    const Fixed radius = target->IsAttackable() ? target->Attackable()->AttackableRadius : Fixed::Zero;
    return distanceSquared < m_startDescendingDist * m_startDescendingDist + radius * radius;
}

void MoveComponentAir::LockstepSimulate_Dead(Fixed timeStep) {
    if (!m_fallToGroundOnDeath) return;
    constexpr Fixed c_fallToGroundAccel = Fixed::CreateFromInt(20);
    // The rate points upwards, so gravity is subtracted: from 0, steps of 0.1 give -2, then -4. A
    // positive initial rate makes the unit rise first.
    m_fallToGroundRate = m_fallToGroundRate - timeStep * c_fallToGroundAccel;
    FixedVec3 place = m_entity->Position.Current();
    place.y = place.y + m_fallToGroundRate * timeStep;
    // Stops at height 0 and drops the rate, which would otherwise keep growing on the ground.
    if (place.y <= Fixed::Zero) {
        place.y = Fixed::Zero;
        m_fallToGroundRate = Fixed::Zero;
    }
    m_entity->Position.SetCurrent(place);
}
