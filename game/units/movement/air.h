#pragma once

#include "game/units/movement/base.h"

// Flies at a height of its own and comes lower to attack what stands on the ground.
class MoveComponentAir : public MoveComponentBase {
public:
    static void Describe(engine::TypeBuilder<MoveComponentAir>& type);

    void InitPositionAndOrientation(LockstepEntity& entity, LockstepEntity& parentEntity, FixedVec3 target,
                                    Fixed currentOrientation) override;
    void LockstepSimulate_Dead(Fixed timeStep) override;

    Fixed FlyingHeight() const { return m_normalFlyingHeight; }
    void SetFlyingHeight(Fixed height) { m_normalFlyingHeight = height; }
    Fixed TargetHeight() const { return m_targetFlyingHeight; }  // aimed at in this step
    void SetTargetHeight(Fixed height) { m_targetFlyingHeight = height; }

protected:
    void LockstepSimulate_Idle(Fixed timeStep) override { ProcessMovement(Fixed::Zero, timeStep); }
    void LockstepSimulate_ApproachTarget(Fixed timeStep) override { ProcessMovement(GetMovementSpeed(), timeStep); }

private:
    void ProcessMovement(Fixed speed, Fixed timeStep);
    void MoveToFlyingHeight(Fixed timeStep);
    bool IsEngagingGroundTarget() const;

    Fixed m_normalFlyingHeight;
    Fixed m_attackGroundFlyingHeight;  // 0 or less: it never comes lower
    Fixed m_ascensionSpeed = Fixed::CreateFromInt(2);
    bool m_fallToGroundOnDeath = false;
    Fixed m_initialFallToGroundRate;
    Fixed m_startDescendingDist = Fixed::CreateFromInt(8);

    Fixed m_targetFlyingHeight;
    Fixed m_currAscentSpeed;
    Fixed m_fallToGroundRate;  // upwards
};
