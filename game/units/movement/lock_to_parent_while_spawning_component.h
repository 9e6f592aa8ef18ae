#pragma once

#include "game/sim/entities/entity_component.h"

// Holds a fresh unit at its parent's place while that leaves and the unit still appears.
class LockToParentWhileSpawningComponent : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<LockToParentWhileSpawningComponent>& type);

    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void LockstepSimulate(Fixed timeStep) override;

    void SeperateFromParent();  // also by an event of the spawn animation

private:
    bool m_wasSpawning = true;
};
