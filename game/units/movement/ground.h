#pragma once

#include "game/units/movement/base.h"

// Walks. Units that have the animation for it turn on the spot before they set off another way.
class MoveComponentGround : public MoveComponentBase {
public:
    static void Describe(engine::TypeBuilder<MoveComponentGround>& type);

    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;
    void InitPositionAndOrientation(LockstepEntity& entity, LockstepEntity& parentEntity, FixedVec3 target,
                                    Fixed currentOrientation) override;

    bool IsTurningOnTheSpot() const { return m_isTurningOnTheSpot; }

protected:
    void LockstepSimulate_Idle(Fixed timeStep) override;
    void LockstepSimulate_ApproachTarget(Fixed timeStep) override;
    Fixed LocalAvoidanceMaxTurnAngle() const override;
    virtual void MoveWithSteeringAndTurns(FixedVec2 targetDir, Fixed speed, Fixed timeStep);

private:
    void StartTurnOnTheSpotIfNecessary(FixedVec2 targetDir);
    void ProcessTurnOnTheSpot(FixedVec2 targetDir, Fixed timeStep);

    bool m_isTurningOnTheSpot = false;
    Fixed m_turnTimer;      // of the animation, in its own seconds
    Fixed m_turnTimerRate;  // of them in a simulated second
};
