#pragma once

#include <vector>

#include "game/sim/entities/entity_component.h"
#include "game/sim/entities/interpolation.h"

class LockstepAnimation;

// Orbs that circle a unit. Their places are simulated, because attacks begin at them.
class RotatingOrbsComponent : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<RotatingOrbsComponent>& type);
    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void LockstepSimulate(Fixed timeStep) override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

    LockstepAnimation* GetClosestOrb(FixedVec3 target) const;  // on the ground; none without orbs

private:
    FixedVec3 OrbPlace(int orb) const;  // from the unit

    std::vector<engine::Ref<LockstepAnimation>> m_orbs;
    Fixed m_orbHeight;
    Fixed m_orbRadius;
    Fixed m_orbSpeed;
    Fixed m_angleDifference;  // degrees from one orb to the next
    LockstepOrientation m_orbRotation;
    Fixed m_orbRotationSpeed;  // turns a second
};
