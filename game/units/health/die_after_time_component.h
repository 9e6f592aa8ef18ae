#pragma once

#include "game/sim/entities/entity_component.h"

// Ends a unit without health after a time, counted from when it has spawned.
class DieAfterTimeComponent : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<DieAfterTimeComponent>& type);
    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void LockstepSimulate(Fixed timeStep) override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

private:
    Fixed m_duration;  // seconds left
};
