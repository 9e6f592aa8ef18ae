#pragma once

#include <memory>

#include "game/sim/entities/entity_component.h"
#include "game/sim/entities/path_finder.h"
#include "game/units/stats/unit_stat_modifier.h"

class LocalAvoidance;

// Moves a unit: each step it stands or approaches its target, turns towards where it wants to go at its turn rate, and
// walks along its heading, so its paths are curves.
class MoveComponentBase : public ComponentBase {
public:
    enum class MovementType { Idle, ApproachTarget };

    static void Describe(engine::TypeBuilder<MoveComponentBase>& type);
    MoveComponentBase();
    ~MoveComponentBase() override;

    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;
    void DeInit() override { m_pathFinder.DeInit(); }
    void LockstepSimulate(Fixed timeStep) override;

    virtual void LockstepSimulate_Spawn(Fixed /*timeStep*/) {}
    virtual void LockstepSimulate_Dead(Fixed /*timeStep*/) {}

    // Where the entity begins; `currentOrientation` is its parent's heading.
    virtual void InitPositionAndOrientation(LockstepEntity& entity, LockstepEntity& parentEntity, FixedVec3 target,
                                            Fixed currentOrientation) = 0;

    // --- Where to
    void BT_SetTarget(LockstepEntity* target);
    void BT_SetTarget(FixedVec3 position);
    void SetPathFinderOffset(FixedVec2 offset) { m_pathFinder.SetSampleOffset(offset); }  // its place in a formation

    // --- Whether
    bool AllowedToMove() const { return m_allowedToMove; }
    void SetAllowedToMove(bool allowed);  // no effect while the unit's movement is overridden
    virtual bool IsInRange() const;       // close enough to attack
    bool IsMoving() const;
    virtual bool BT_CanCharge() const { return false; }

    // --- How fast: with the unit's own factor and all boosts
    Fixed GetMovementSpeed() const;
    Fixed GetTurnRate() const;
    Fixed GetTurningRadius() const;  // without them
    UnitStatModifier::Handle ApplyStatBoost(Fixed boostMultiplier, Fixed time);
    void RemoveStatBoost(const UnitStatModifier::Handle& boost);
    bool IsModifierActive() const { return m_statModifier.IsModifierActive(); }
    void RefreshAnimator() { m_needsLocomotionAnimatorRefresh = true; }  // its playback follows the speed

    void ApplyDirectMovement(FixedVec3 offset);  // unchecked

protected:
    virtual void LockstepSimulate_Idle(Fixed /*timeStep*/) {}
    virtual void LockstepSimulate_ApproachTarget(Fixed /*timeStep*/) {}
    virtual void MoveWithSteering(FixedVec2 targetDir, Fixed speed, Fixed timeStep);
    virtual Fixed LocalAvoidanceMaxTurnAngle() const { return Fixed::HalfPi_BRads; }

    LockstepEntity* MoveTarget() const { return m_target.Get(); }
    bool ShouldAvoidNeighbours() const;  // not when nearly there: then straight on

    Fixed m_turnRate;  // share of the remaining turn made in a second
    Fixed m_movementSpeed;
    bool m_isOnGround = true;
    MovementType m_movementType = MovementType::Idle;
    FixedVec2 m_dirToTarget;
    UnitStatModifier m_statModifier;
    PathFinder m_pathFinder;
    std::unique_ptr<LocalAvoidance> m_localAvoid;  // none when unused

private:
    void RefreshLocomotionAnimator();

    EntityHandle m_target;
    bool m_useLocalAvoidance = true;
    bool m_allowedToMove = false;  // kept when the unit is reused
    bool m_needsLocomotionAnimatorRefresh = false;
};
