/*
 * Sends a general's troops in waves. Each wave begins some of the spawn groups in turn, and each
 * group then releases its troops one by one through SpawnOne, which mirrors the formation by the
 * general's facing. Waves run only between the end of the intro and the end of the match, and only
 * once a unit id is set.
 */
#include "game/units/spawning/general_troop_spawner.h"

#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/match_host.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/movement/base.h"

// --- One group

void SpawnGroup::Describe(engine::TypeBuilder<SpawnGroup>& type) {
    type.Record("SpawnGroup");
    ENGINE_FIELDS(m_groupOffsetX, m_groupOffsetZ, m_spawnPoints);
}

void SpawnGroup::SpawnGroupSpawnPoint::Describe(engine::TypeBuilder<SpawnGroupSpawnPoint>& type) {
    type.Record("SpawnGroupSpawnPoint");
    ENGINE_FIELDS(m_angleInDegrees, m_radius);
}

void SpawnGroup::BeginSpawning(Fixed delayBetweenSpawns) {
    // Starting a group that is still sending begins it again from its first point, under a new
    // group index, and drops the points it had left.
    m_delayBetweenSpawns = delayBetweenSpawns;
    m_groupIdx = MatchHost::Get().AllocateUnitGroupIdx();
    m_nextToSpawn = 0;
    m_timeUntilNextSpawn = Fixed::Zero;
}

void SpawnGroup::LockstepSimulate(Fixed timeStep, GeneralTroopSpawner& parent) {
    if (m_nextToSpawn < 0) return;
    const FixedVec2 groupOffset(m_groupOffsetX, m_groupOffsetZ);
    m_timeUntilNextSpawn -= timeStep;
    // The delay is added to what is left of the timer, so overshoot is not lost. With a delay of
    // 0.4 and a step of 1 the timer goes -1, -0.6, -0.2, 0.2 and three troops come in one step. A
    // delay of zero releases the whole group at once.
    while (m_timeUntilNextSpawn <= Fixed::Zero && m_nextToSpawn < static_cast<int>(m_spawnPoints.size())) {
        const SpawnGroupSpawnPoint& point = m_spawnPoints[m_nextToSpawn++];
        const FixedVec2 place =
            FixedVec2::FromXZAngle(point.m_angleInDegrees / 180 * Fixed::Pi_BRads) * point.m_radius + groupOffset;
        parent.SpawnOne(groupOffset, place, m_groupIdx);
        m_timeUntilNextSpawn += m_delayBetweenSpawns;
    }
    if (m_nextToSpawn >= static_cast<int>(m_spawnPoints.size())) m_nextToSpawn = -1;
}

// --- The general's waves

void GeneralTroopSpawner::Describe(engine::TypeBuilder<GeneralTroopSpawner>& type) {
    type.Class<engine::Component>("GeneralTroopSpawner");
    ENGINE_FIELDS(m_riftdoorSpawnsPerActivation, m_riftdoorSpawnInterval, m_riftdoorUnitIdOverride, m_groupsPerWave,
                  m_delayBetweenSpawns, m_spawnGroups);
}

// Clears the unit id, so SetTroopParameters has to come after this.
void GeneralTroopSpawner::Init(LockstepEntity& parent) {
    m_parent = &parent;
    m_timeUntilNextWave = Fixed::Zero;
    m_nextGroupIdxToSpawn = 0;
    m_state = State::PreGameInactive;
    m_unitIdToSpawn.clear();
}

// The running countdown is left alone: a new interval counts from the next wave on, but a new unit
// id already applies to the next troop, even within a wave.
void GeneralTroopSpawner::SetTroopParameters(std::string troopUnitId, Fixed spawnInterval) {
    m_unitIdToSpawn = std::move(troopUnitId);
    m_waveSpawnInterval = spawnInterval;
}

void GeneralTroopSpawner::LockstepSimulate(Fixed timeStep) {
    switch (m_state) {
        case State::PreGameInactive:
            if (MatchHost::Get().HasIntroFinished()) m_state = State::Active;
            break;
        case State::Active:
            if (LockstepManager::MatchHasEnded()) {
                m_state = State::PostGameInactive;
            } else {
                SendWaves(timeStep);
            }
            break;
        case State::PostGameInactive:
            break;
    }
}

void GeneralTroopSpawner::SendWaves(Fixed timeStep) {
    // Returns before the timers, so both the countdown and half-sent groups stand still without a
    // unit id.
    if (m_unitIdToSpawn.empty()) return;
    m_timeUntilNextWave -= timeStep;
    if (m_timeUntilNextWave <= Fixed::Zero) {
        for (int i = 0; i < m_groupsPerWave; ++i) BeginSpawningGroup();
        m_timeUntilNextWave = m_waveSpawnInterval;
    }
    // Comes after the wave check, so the first troops of a wave appear in the step that starts it.
    for (SpawnGroup& group : m_spawnGroups) group.LockstepSimulate(timeStep, *this);
}

void GeneralTroopSpawner::BeginSpawningGroup() {
    if (m_spawnGroups.empty()) return;
    m_spawnGroups[m_nextGroupIdxToSpawn].BeginSpawning(m_delayBetweenSpawns);
    // The turn carries over between waves: with 3 groups and 2 per wave, they begin 0 and 1, then
    // 2 and 0, then 1 and 2.
    m_nextGroupIdxToSpawn = (m_nextGroupIdxToSpawn + 1) % static_cast<int>(m_spawnGroups.size());
}

void GeneralTroopSpawner::SpawnOne(FixedVec2 groupOfs, FixedVec2 spawnOfs, int groupIdx) {
    // The side that faces the other way has the same formation, mirrored.
    FixedVec2 pathOffset = spawnOfs - groupOfs;
    // The y of these offsets is the world's z. For a group at (0, 2) and a troop at (1, 3), the
    // path offset starts as (1, 1). A general facing negative z gets place (1, -3) and path (1,
    // 1); otherwise it is place (1, 3) and path (-1, 1).
    if (m_parent->Orientation.Forwards2D().z < Fixed::Zero) {
        spawnOfs.y = -spawnOfs.y;
    } else {
        pathOffset.x = -pathOffset.x;
    }
    const FixedVec3 place = m_parent->Position.Current() + FixedVec3(spawnOfs.x, Fixed::Zero, spawnOfs.y);
    LockstepEntity* troop =
        m_parent->EntityManager()->SpawnUnit(m_unitIdToSpawn, m_parent, place, EntitySpawnType::GeneralTroopSpawner);
    if (!troop) return;
    troop->SetGroupIdx(groupIdx);
    const UnitBase* unit = troop->AsUnit();
    if (unit && unit->HasMoveComponent()) unit->MoveComponent()->SetPathFinderOffset(pathOffset);
}
