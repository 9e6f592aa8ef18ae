#pragma once

#include "game/units/movement/ground.h"

// Weaves from side to side as it advances, and never turns on the spot.
class MoveComponentRevellerOfVeyliss : public MoveComponentGround {
public:
    static void Describe(engine::TypeBuilder<MoveComponentRevellerOfVeyliss>& type);

    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;

protected:
    void MoveWithSteeringAndTurns(FixedVec2 targetDir, Fixed speed, Fixed timeStep) override;

private:
    bool LeadsAlongLineToTarget(FixedVec2 targetDir) const;

    Fixed m_widthMultiplier = Fixed::One;
    Fixed m_speedMultiplier = Fixed::One;  // weaves a second
    Fixed m_timeStep;                      // how long it has been weaving
};
