#pragma once

#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "game/sim/entities/entity.h"

class GeneralTroopSpawner;

// Troops that are sent out together, one after another, each at its own place.
struct SpawnGroup {
    static void Describe(engine::TypeBuilder<SpawnGroup>& type);

    struct SpawnGroupSpawnPoint {
        static void Describe(engine::TypeBuilder<SpawnGroupSpawnPoint>& type);
        Fixed m_angleInDegrees;
        Fixed m_radius = Fixed::One;
    };

    void BeginSpawning(Fixed delayBetweenSpawns);  // from the first, which comes at once
    void LockstepSimulate(Fixed timeStep, GeneralTroopSpawner& parent);

    Fixed m_groupOffsetX;
    Fixed m_groupOffsetZ;
    std::vector<SpawnGroupSpawnPoint> m_spawnPoints;

private:
    int m_nextToSpawn = -1;  // -1: idle
    int m_groupIdx = -1;
    Fixed m_timeUntilNextSpawn;
    Fixed m_delayBetweenSpawns;
};

// Sends waves of troops from a general, from the end of the match's intro to the end of the match. Also holds what a
// gate sends out that this general's side has captured.
class GeneralTroopSpawner : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GeneralTroopSpawner>& type);
    enum class State { PreGameInactive, Active, PostGameInactive };

    void Init(LockstepEntity& parent);
    void SetTroopParameters(std::string troopUnitId, Fixed spawnInterval);  // without them it sends nobody
    void LockstepSimulate(Fixed timeStep);

    void BeginSpawningGroup();  // the next one in turn
    void SpawnOne(FixedVec2 groupOfs, FixedVec2 spawnOfs, int groupIdx);

    const std::string& RiftdoorSpawnUnit() const {
        return m_riftdoorUnitIdOverride.empty() ? m_unitIdToSpawn : m_riftdoorUnitIdOverride;
    }
    int RiftdoorSpawnCount() const { return m_riftdoorSpawnsPerActivation; }
    Fixed RiftdoorSpawnInterval() const { return m_riftdoorSpawnInterval; }

private:
    void SendWaves(Fixed timeStep);

    int m_riftdoorSpawnsPerActivation = 0;
    Fixed m_riftdoorSpawnInterval;  // seconds
    std::string m_riftdoorUnitIdOverride;
    int m_groupsPerWave = 0;
    Fixed m_delayBetweenSpawns;  // seconds
    std::vector<SpawnGroup> m_spawnGroups;

    State m_state = State::PreGameInactive;
    LockstepEntity* m_parent = nullptr;
    Fixed m_waveSpawnInterval;  // seconds
    Fixed m_timeUntilNextWave;
    int m_nextGroupIdxToSpawn = 0;
    std::string m_unitIdToSpawn;
};
