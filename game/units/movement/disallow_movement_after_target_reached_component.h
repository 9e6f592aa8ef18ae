/*
 * Declares a component that checks the distance to the target each step and acts on the unit's
 * move component.
 */
#pragma once

#include "game/sim/entities/entity_component.h"

// Keeps a unit standing while it is close to its target.
class DisallowMovementAfterTargetReachedComponent : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<DisallowMovementAfterTargetReachedComponent>& type);
    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void LockstepSimulate(Fixed timeStep) override;

private:
    // A squared distance, so 10 means about 3.16 units.
    Fixed m_DistanceFromTargetSqr = Fixed::CreateFromInt(10);
};
