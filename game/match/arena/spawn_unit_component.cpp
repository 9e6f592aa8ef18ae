/*
 * Spawns units at authored offsets from its own entity when the SpawnUnit operation is invoked.
 * OnSpawnEvent chooses between a unit named by the event and the authored one, and both forms of
 * SpawnUnit get their places from SpawnAtEachPosition.
 */
#include "game/match/arena/spawn_unit_component.h"

#include "game/sim/entities/entity_manager.h"
#include "game/units/stats/unit_stats.h"

void SpawnUnitComponent::Describe(engine::TypeBuilder<SpawnUnitComponent>& type) {
    type.Class<ComponentBase>("SpawnUnitComponent");
    ENGINE_FIELDS(m_unitIdToSpawn, m_amountToSpawn, m_useParentsStats, m_relativeSpawnPos);
    type.Operation("SpawnUnit", &SpawnUnitComponent::OnSpawnEvent);
}

template <class Spawn>
void SpawnUnitComponent::SpawnAtEachPosition(Spawn&& spawn) {
    // The smaller number wins: an amount of 5 with 3 positions spawns 3. A negative amount is
    // raised to 0 first, as the cast would make it huge.
    const std::size_t count =
        std::min(m_relativeSpawnPos.size(), static_cast<std::size_t>(std::max(m_amountToSpawn, 0)));
    for (std::size_t i = 0; i < count; ++i) spawn(m_entity->Position.Current() + m_relativeSpawnPos[i]);
}

void SpawnUnitComponent::OnSpawnEvent(const engine::Value& unitId) {
    const std::optional<std::string> named = engine::ValueAs<std::string>(unitId);
    // A value that isn't a string, or is an empty one, means the authored unit.
    named && !named->empty() ? SpawnUnit(*named) : SpawnUnit();
}

void SpawnUnitComponent::SpawnUnit(const std::string& unitId) {
    SpawnAtEachPosition([&](FixedVec3 place) { m_entityMgr->SpawnUnit(unitId, m_entity, place); });
}

void SpawnUnitComponent::SpawnUnit() {
    const auto* stats = dynamic_cast<const UnitStats*>(m_entity->Stats());
    // Stats of a type other than UnitStats also lead to the plain spawn, even if the parent's are
    // asked for.
    if (!m_useParentsStats || !stats) return SpawnUnit(m_unitIdToSpawn);
    SpawnAtEachPosition([&](FixedVec3 place) {
        m_entityMgr->SpawnUnit(m_unitIdToSpawn, m_entity, place, EntitySpawnType::Default, stats->GetStatsInfo(),
                               stats->StatsDataContainer());
    });
}
