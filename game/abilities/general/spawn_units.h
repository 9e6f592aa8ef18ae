#pragma once

#include "engine/fixed/fixed_vector.h"
#include "game/abilities/general/base.h"

// Spawns units around the general, wave after wave. Waves that are still due when the use ends never come.
class GeneralAbilityComp_SpawnUnits : public GeneralAbilityComp_Base {
public:
    static void Describe(engine::TypeBuilder<GeneralAbilityComp_SpawnUnits>& type);

    struct SpawnData {
        static void Describe(engine::TypeBuilder<SpawnData>& type);
        std::vector<FixedVec3> RelativeSpawnPositions;  // x across the field, y up, z to where the general faces
        Fixed Delay;                                    // seconds before this wave
    };

    void Init(HeroUnit& general) override;
    bool LockstepSimulate(Fixed timeStep) override;

private:
    const SpawnData& CurrentWave() const { return m_spawns[m_currentSpawnIdx % m_spawns.size()]; }
    bool IsWaveDue(Fixed timeStep);
    void SpawnUnits(const std::vector<FixedVec3>& relativePositions);

    std::vector<SpawnData> m_spawns;  // used in turn
    Fixed m_initialDelay = Fixed::One;
    engine::Ref<engine::Asset> m_fakeBarConfig;

    int m_amountOfSpawns = 1;   // waves in one use
    int m_currentSpawnIdx = 0;  // waves so far
    Fixed m_spawnTimer;         // until the next wave
    std::string m_unitToSpawn;
};
