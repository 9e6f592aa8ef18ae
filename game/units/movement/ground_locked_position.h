#pragma once

#include "game/units/movement/ground.h"

// Stays on a circle around whoever spawned it, and fights only near there, until it is unlocked.
class MoveComponentGroundLockedPosition : public MoveComponentGround {
public:
    static void Describe(engine::TypeBuilder<MoveComponentGroundLockedPosition>& type);

    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void LockstepSimulate_Spawn(Fixed timeStep) override;

    bool IsLocked() const { return m_isLocked; }
    void SetIsLocked(bool locked) { m_isLocked = locked; }

protected:
    void MoveWithSteering(FixedVec2 targetDir, Fixed speed, Fixed timeStep) override;

private:
    bool CanFightNear(const LockstepEntity& parent) const;
    void MoveWithParent(const LockstepEntity& parent, Fixed speed, Fixed timeStep);
    void ClampToAllowedArea(const LockstepEntity& parent);
    void SetCollisions(bool on);

    bool m_lockByDefault = true;
    FixedVec3 m_positionOffset;  // where it rests, in its parent's frame
    Fixed m_radius = Fixed::CreateFromInt(3);
    Fixed m_followTargetRadius = Fixed::CreateFromInt(4);
    bool m_disableCollisionWhenResting = false;
    bool m_isLocked = false;
};
