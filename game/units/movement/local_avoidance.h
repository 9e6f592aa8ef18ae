#pragma once

#include <vector>

#include "game/sim/entities/entity.h"

// Steers a moving unit around its neighbours and, on the ground, away from walls. What pushes it away is looked up
// every 0.2 simulated seconds only.
class LocalAvoidance {
public:
    void Init(LockstepEntity& owner, Fixed maximumTurnDeviation);
    void LockstepSimulate(Fixed timeStep);

    // The direction to walk in instead of `desired`, of length 1; zero when that is zero. Neighbours of the given
    // subtypes count.
    FixedVec2 ApplyLocalAvoidance(FixedVec2 desired, UnitSubTypes consideredSubtypes);

private:
    void FindNearbyObstacles(UnitSubTypes consideredSubtypes);
    FixedVec2 CalculateRepulsionVector() const;  // of all of them and the nearest wall
    FixedVec2 CalculateRepulsionVector(FixedVec2 obstaclePos, Fixed repulsionMagnitudeAtMinDistance,
                                       Fixed obstacleColliderRadius) const;

    LockstepEntity* m_owner = nullptr;
    std::vector<LockstepEntity*> m_nearbyAgents;  // used within one call; kept for its memory
    FixedVec2 m_latestRepulsion;
    Fixed m_localAvoidanceDetectionRange;
    bool m_avoidArenaWalls = false;
    Fixed m_maximumTurnDeviation;  // in turns
    Fixed m_updateCounter;         // seconds until it looks around again
};
