/*
 * Spawns waves of units around the general on a countdown. Init loads the unit id and wave count
 * and starts the timer; LockstepSimulate then releases at most one wave a frame and restarts the
 * timer with the next wave's delay. The base class decides when the use ends.
 */
#include "game/abilities/general/spawn_units.h"

#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/kinds/general_unit.h"
#include "game/units/stats/unit_stats.h"

void GeneralAbilityComp_SpawnUnits::SpawnData::Describe(engine::TypeBuilder<SpawnData>& type) {
    type.Record("GeneralAbilityComp_SpawnUnits.SpawnData");
    ENGINE_FIELDS(RelativeSpawnPositions, Delay);
}

void GeneralAbilityComp_SpawnUnits::Describe(engine::TypeBuilder<GeneralAbilityComp_SpawnUnits>& type) {
    type.Class<GeneralAbilityComp_Base>("GeneralAbilityComp_SpawnUnits");
    ENGINE_FIELDS(m_spawns, m_initialDelay, m_fakeBarConfig);
}

void GeneralAbilityComp_SpawnUnits::Init(HeroUnit& general) {
    GeneralAbilityComp_Base::Init(general);
    m_currentSpawnIdx = 0;
    m_unitToSpawn = m_abilityDef ? m_abilityDef->GetString("unitId", "") : "";
    m_amountOfSpawns = m_abilityDef ? m_abilityDef->GetInt("amountOfSpawns", 1) : 1;
    // CurrentWave takes the index modulo the number of entries, so an empty list must mean no
    // waves at all. With 2 entries and 5 waves the entries run 0, 1, 0, 1, 0.
    if (m_spawns.empty()) m_amountOfSpawns = 0;
    if (m_amountOfSpawns > 0) m_spawnTimer = CurrentWave().Delay + m_initialDelay;
    if (m_fakeBarConfig) {
        Present([&](BattlePresentation& view) { view.ShowAbilityBar(*m_general, *m_fakeBarConfig); });
    }
}

bool GeneralAbilityComp_SpawnUnits::LockstepSimulate(Fixed timeStep) {
    if (IsWaveDue(timeStep)) {
        SpawnUnits(CurrentWave().RelativeSpawnPositions);
        ++m_currentSpawnIdx;
        m_spawnTimer = CurrentWave().Delay;  // what the frame ran over is dropped
    }
    return GeneralAbilityComp_Base::LockstepSimulate(timeStep);
}

bool GeneralAbilityComp_SpawnUnits::IsWaveDue(Fixed timeStep) {
    if (m_isTriggeredByAnimEvent && !m_eventHasBeenTriggered) return false;
    if (m_currentSpawnIdx >= m_amountOfSpawns) return false;
    // The countdown only runs once the animation event, if one is required, has come. Reaching
    // exactly 0 is not yet due: a delay of 1 with steps of 0.5 spawns on the third step.
    m_spawnTimer -= timeStep;
    return m_spawnTimer < 0;
}

void GeneralAbilityComp_SpawnUnits::SpawnUnits(const std::vector<FixedVec3>& relativePositions) {
    const auto* stats = dynamic_cast<const UnitStats*>(m_general->Stats());
    for (const FixedVec3& relative : relativePositions) {
        // Only z follows the general's facing; x and y are added along the world axes.
        const FixedVec3 ahead = m_general->Orientation.Forwards2D() * relative.z;
        const FixedVec3 place = m_general->Position.Current() + FixedVec3(relative.x, relative.y, Fixed()) + ahead;
        m_general->EntityManager()->SpawnUnit(m_unitToSpawn, m_general, place, EntitySpawnType::GeneralTroopSpawner,
                                              nullptr, stats ? stats->StatsDataContainer() : nullptr);
    }
}
