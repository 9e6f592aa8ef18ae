#pragma once

#include "game/sim/entities/entity_component.h"

// Halts a unit for good once it has come close to its target.
class DisallowMovementAfterTargetReachedComponent : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<DisallowMovementAfterTargetReachedComponent>& type);
    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void LockstepSimulate(Fixed timeStep) override;

private:
    Fixed m_DistanceFromTargetSqr = Fixed::CreateFromInt(10);
};
