#pragma once

#include "engine/fixed/fixed_animation_curve.h"
#include "game/units/movement/base.h"

class RangeAttackingEntity;

// Flies once from its thrower to a point, in a time given by the distance, along a height curve. What attacks by itself
// wakes when it lands.
class MoveComponentThrownObject : public MoveComponentBase {
public:
    static void Describe(engine::TypeBuilder<MoveComponentThrownObject>& type);

    // Throws the entity.
    void InitPositionAndOrientation(LockstepEntity& entity, LockstepEntity& parentEntity, FixedVec3 target,
                                    Fixed currentOrientation) override;
    void LockstepSimulate(Fixed timeStep) override;

    Fixed GetMoveDurationToTarget() const { return m_moveTotalTime; }
    engine::Vec3 GetCurrentDirection() const { return m_currentDirection; }  // the last step, for display

private:
    FixedVec3 PointAt(Fixed progress) const;

    Fixed m_moveSpeed = Fixed::One;
    FixedAnimationCurve m_moveYCurve;
    bool m_normaliseYBetweenPositions = false;  // the curve blends the heights of both ends: 1 is the thrower's
    FixedVec3 m_startOffset;
    bool m_rotateStartOffset = false;  // with the thrower

    RangeAttackingEntity* m_rangeAttackingEnt = nullptr;
    FixedVec3 m_originPos;
    bool m_isInFlight = false;
    Fixed m_moveTime;  // left
    Fixed m_moveTotalTime;
    engine::Vec3 m_currentDirection;
};
