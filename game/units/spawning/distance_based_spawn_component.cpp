/*
 * Drops an entity whenever the spawn point of its owner has moved far enough from the last drop.
 * Init reads the distance and the unit id from the unit's data and makes the first drop, which
 * also gives the simulation its place to measure from.
 */
#include "game/units/spawning/distance_based_spawn_component.h"

#include "engine/fixed/lock_step_entity_hash.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_manager.h"
#include "game/units/stats/unit_stats.h"

void DistanceBasedSpawnComponent::Describe(engine::TypeBuilder<DistanceBasedSpawnComponent>& type) {
    type.Class<ComponentBase>("DistanceBasedSpawnComponent");
    ENGINE_FIELDS(m_spawnForwardOffset);
}

void DistanceBasedSpawnComponent::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef,
                                       FixedVec3 target, LockstepEntityManager* entityMgr, MatchPlayer* player,
                                       Fixed speedModifier) {
    ComponentBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    const QM::QMDataObjectPtr data = m_unitDef ? m_unitDef->UnitData() : nullptr;
    m_minDistanceSqrForNextSpawn =
        data ? data->GetFixed("distanceBasedSpawner_distanceSquare", Fixed::One) : Fixed::One;
    m_entityToSpawnUnitID = data ? data->GetString("distanceBasedSpawner_entityToSpawnUnitID") : std::string();
    SpawnEntity();
}

FixedVec3 DistanceBasedSpawnComponent::NextSpawnPosition() const {
    return m_entity->Position.Current() + m_entity->Orientation.Forwards2D() * m_spawnForwardOffset;
}

void DistanceBasedSpawnComponent::SpawnEntity() {
    // Set before the spawn and whatever its result, so a failed spawn is not tried again until the
    // owner has moved on.
    m_lastSpawnPosition = NextSpawnPosition();
    const auto* stats = dynamic_cast<const UnitStats*>(m_entity->Stats());
    LockstepEntity* spawned =
        m_entityMgr->SpawnUnit(m_entityToSpawnUnitID, m_entity, m_lastSpawnPosition, EntitySpawnType::Default, nullptr,
                               stats ? stats->StatsDataContainer() : nullptr);
    // Drawn from the game's shared random numbers, so that all peers in lockstep get the same
    // facing.
    if (spawned) spawned->Orientation.SetCurrent(LockstepManager::Instance()->GameRNG().Range01());
}

void DistanceBasedSpawnComponent::LockstepSimulate(Fixed /*timeStep*/) {
    // Measures the offset point, not the owner, so turning counts too: with an offset of 1, a half
    // turn on the spot moves it by 2, which is 4 squared and beyond a limit of 1. One step drops
    // at most one entity, however far it went.
    const Fixed distanceSquared = (NextSpawnPosition() - m_lastSpawnPosition).MagnitudeSquaredXZ();
    if (distanceSquared > m_minDistanceSqrForNextSpawn) SpawnEntity();
}

void DistanceBasedSpawnComponent::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    // Height is left out, as the distance check ignores it too.
    hash.Add(m_lastSpawnPosition.x.RawValue ^ m_lastSpawnPosition.z.RawValue,
             EntitySyncHashID::ComponentDistanceBasedSpawn);
}
