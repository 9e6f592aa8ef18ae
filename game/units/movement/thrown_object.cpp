/*
 * Moves an entity from its thrower to a fixed point by a countdown. InitPositionAndOrientation
 * sets both ends and the flight time and puts an attacking entity to sleep; each step then places
 * it by the share of time gone, and the last one wakes it.
 */
#include "game/units/movement/thrown_object.h"

#include "engine/types/fixed_curve_kind.h"
#include "game/units/projectiles/range_attacking_entity.h"

void MoveComponentThrownObject::Describe(engine::TypeBuilder<MoveComponentThrownObject>& type) {
    type.Class<MoveComponentBase>("MoveComponentThrownObject");
    ENGINE_FIELDS(m_moveSpeed, m_moveYCurve, m_normaliseYBetweenPositions, m_startOffset, m_rotateStartOffset);
}

void MoveComponentThrownObject::InitPositionAndOrientation(LockstepEntity& entity, LockstepEntity& parentEntity,
                                                           FixedVec3 target, Fixed /*currentOrientation*/) {
    m_entity = &entity;
    m_targetPos = target;
    const FixedVec3 offset = m_rotateStartOffset
                                 ? FixedVec3::RotateAroundY(m_startOffset, parentEntity.Orientation.Current())
                                 : m_startOffset;
    m_originPos = parentEntity.Position.Current() + offset;
    entity.Position.Init(m_originPos);

    // Without a distance or a speed it lands in its first step.
    m_moveTotalTime = m_moveSpeed > Fixed::Zero ? (target - m_originPos).Magnitude() / m_moveSpeed : Fixed::Zero;
    m_moveTime = m_moveTotalTime;
    m_isInFlight = true;
    m_rangeAttackingEnt = dynamic_cast<RangeAttackingEntity*>(&entity);
    if (m_rangeAttackingEnt) m_rangeAttackingEnt->SetActive(false);
}

void MoveComponentThrownObject::LockstepSimulate(Fixed timeStep) {
    if (!m_isInFlight) return;
    m_moveTime = m_moveTime - timeStep;
    // Settled before the division below, which therefore runs only while time is left, and so not
    // with a total of zero. With 2 of 3 seconds left the progress is 1/3.
    m_isInFlight = m_moveTime > Fixed::Zero;

    const FixedVec3 next = PointAt(m_isInFlight ? Fixed::One - m_moveTime / m_moveTotalTime : Fixed::One);
    // Taken before the position is overwritten, as it is the difference between the two.
    m_currentDirection = (next - m_entity->Position.Current()).ToVector3();
    m_entity->Position.SetCurrent(next);
    // Only after the position is set, so that it wakes at the landing point.
    if (!m_isInFlight && m_rangeAttackingEnt) m_rangeAttackingEnt->SetActive(true);
}

FixedVec3 MoveComponentThrownObject::PointAt(Fixed progress) const {
    FixedVec3 point = FixedVec3::Lerp(m_originPos, m_targetPos, progress);
    const Fixed height = m_moveYCurve.EvaluateFixed(progress);
    // Blended, a thrower at height 2, a target at 0 and a curve value of 0.5 give 1. Otherwise the
    // curve value is the height itself, and the heights of both ends are ignored.
    point.y = m_normaliseYBetweenPositions ? Fixed::Lerp(m_targetPos.y, m_originPos.y, height) : height;
    return point;
}
