/*
 * Declares a component that spawns by distance travelled, not by time; the last drop's position is
 * the state that decides the next one.
 */
#pragma once

#include <string>

#include "game/sim/entities/entity_component.h"

// Leaves a trail of entities behind a moving unit.
class DistanceBasedSpawnComponent : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<DistanceBasedSpawnComponent>& type);
    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void LockstepSimulate(Fixed timeStep) override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

private:
    FixedVec3 NextSpawnPosition() const;
    void SpawnEntity();

    Fixed m_spawnForwardOffset;
    FixedVec3 m_lastSpawnPosition;
    // Already squared in the data: 9 means more than 3 apart.
    Fixed m_minDistanceSqrForNextSpawn;
    std::string m_entityToSpawnUnitID;
};
