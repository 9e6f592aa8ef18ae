/*
 * Keeps a hero's troop of units up to a maximum. A timer, an impact event or a direct call leads
 * to SpawnUnit, which picks a place and a unit id, spawns with the hero as parent and records the
 * result through Track. LockstepSimulate prunes the dead before the timer runs, so a freed place
 * can be refilled in the same step. An object flying to the next spawn place is for show and stays
 * out of the sync hash.
 */
#include "game/abilities/passives/spawn_passive_component.h"

#include <algorithm>

#include "engine/fixed/lock_step_entity_hash.h"
#include "engine/objects/transform.h"
#include "game/abilities/spells/driven_interpolating_movement_poolable_object.h"
#include "game/abilities/zones/summoning.h"
#include "game/core/pools/pool_manager.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/battle_presentation.h"
#include "game/sim/host/match_host.h"
#include "game/units/animation/unit_effects_manager.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/spawning/gameplay_space.h"
#include "game/units/spawning/unit_group_spawner.h"

const engine::EnumTable& EnumTableOf(SpawnPassiveComponent::SpawnTriggerType) {
    static constexpr engine::EnumMember members[] = {{"Timer", 0}, {"ImpactEvent", 1}, {"Manual", 2}};
    static constexpr engine::EnumTable table{"SpawnTriggerType", members};
    return table;
}

const engine::EnumTable& EnumTableOf(SpawnPassiveComponent::SpawnPosType) {
    static constexpr engine::EnumMember members[] = {{"ParentPosition", 0}, {"CycleThroughPositionList", 1}};
    static constexpr engine::EnumTable table{"SpawnPosType", members};
    return table;
}

void SpawnPassiveComponent::Describe(engine::TypeBuilder<SpawnPassiveComponent>& type) {
    type.Class<HeroPassiveAbilityComponentBase>("SpawnPassiveComponent");
    ENGINE_FIELDS(m_spawnType, m_spawnPosType, m_spawnPosPositions, m_unitIdOverride, m_maxAliveSpawnedUnits,
                  m_spawnMaxOnInit, m_killSpawnedUnitsOnDeath, m_disableExistingUnitSpawnVFX, m_vfxID, m_levelModifier,
                  m_qualityModifier, m_unitIDToSpawn, m_movingObjectToTargetSpawnPosition,
                  m_driventMovingObjectDuration, m_drivenMovingObjectOriginTransform);
    // The cast picks the overload that takes a count.
    type.Operation("SpawnUnit", static_cast<void (SpawnPassiveComponent::*)(int)>(&SpawnPassiveComponent::SpawnUnit));
}

// --- Steps of its life

void SpawnPassiveComponent::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
                                 LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) {
    HeroPassiveAbilityComponentBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    const QM::QMDataObjectPtr data = m_unitDef ? m_unitDef->UnitData() : nullptr;
    // With a list of overrides, the id from the unit's data isn't read, as NextUnitId then chooses
    // from the list.
    if (m_unitIdOverride.empty()) m_unitIDToSpawn = data ? data->GetString("spawnUnitId") : "";
    const bool isScaled = m_levelModifier != 0 || m_qualityModifier != 0;
    m_spawnUnitStats = isScaled ? StatsScaledToHero(*m_hero, m_unitIDToSpawn) : nullptr;
    m_spawnedUnits.clear();
    // A fresh group index for each Init lets Track tell this hero's units from those of an earlier
    // life. It must be set before the first spawn below.
    m_groupIdx = MatchHost::Get().AllocateUnitGroupIdx();
    m_hero->SetGroupIdx(m_groupIdx);
    // Both indices are advanced before use, so -1 makes the first pick entry 0.
    m_unitIdOverrideListIndex = -1;
    m_spawnPositionListIndex = -1;
    ReturnMovingObject();
    m_drivenMovingObjectProgress.Reset();

    // Needs the cleared list, the group index and the stats from above, since it spawns right
    // away.
    if (m_spawnMaxOnInit) SpawnUnit(m_maxAliveSpawnedUnits);
    m_tick.reset();
    if (m_spawnType == SpawnTriggerType::Timer) {
        m_tick.emplace(
            m_hero->GetStatValueAsFixed(UnitStatType::PassiveTickRate, Fixed::One), [this] { SpawnUnit(); },
            m_hero->GetStatValueAsFixed(UnitStatType::InitialDelay, Fixed()));
    }
}

void SpawnPassiveComponent::DeInit() {
    HeroPassiveAbilityComponentBase::DeInit();
    ReturnMovingObject();
}

void SpawnPassiveComponent::LockstepSimulate(Fixed timeStep) {
    // Must come before MoveObject changes the progress in this step.
    m_drivenMovingObjectProgress.BeforeSimulate();
    // Runs again in each step while the hero is dead, so units that a spawner delivers late are
    // killed too. The return also stops pruning, timer and flying object.
    if (m_killSpawnedUnitsOnDeath && m_hero->IsDead()) {
        ForceKillSpawnedUnits(true);
        return;
    }
    std::erase_if(m_spawnedUnits, [](const EntityHandle& unit) { return !unit || unit->AsUnit()->IsDead(); });
    if (m_tick && !m_hero->IsDead() && !LockstepManager::MatchHasEnded()) m_tick->LockstepSimulate(timeStep);
    MoveObject(timeStep);
}

void SpawnPassiveComponent::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    if (m_tick) m_tick->CalcHashForSyncCheck(hash);
    hash.Add(static_cast<std::int32_t>(m_spawnedUnits.size()), EntitySyncHashID::ComponentSpawnPassive);
}

void SpawnPassiveComponent::OnImpactEvent() {
    if (m_spawnType == SpawnTriggerType::ImpactEvent && !m_hero->IsDead()) SpawnUnit();
}

// --- The troop

void SpawnPassiveComponent::SpawnUnit(int count) {
    // SpawnUnit checks the maximum each time, so surplus calls do nothing: with a maximum of 3 and
    // one unit alive, a count of 3 adds two plain units.
    for (int i = 0; i < count; ++i) SpawnUnit();
}

void SpawnPassiveComponent::SpawnUnitFromUnitId(const std::string& unitId) {
    // The id only decides whether to spawn. Which unit comes is up to NextUnitId, and with an
    // empty override list nothing comes at all.
    if (std::find(m_unitIdOverride.begin(), m_unitIdOverride.end(), unitId) != m_unitIdOverride.end()) SpawnUnit();
}

void SpawnPassiveComponent::SpawnUnit() {
    // Counts recorded units, including dead ones until the next pruning, but not spawners. Leaving
    // here also keeps a full troop from advancing the cycles of places and ids.
    if (static_cast<int>(m_spawnedUnits.size()) >= m_maxAliveSpawnedUnits) return;
    const FixedVec3 place = FindSpawnPosition();
    LockstepEntity* const spawned = m_entityMgr->SpawnUnit(
        NextUnitId(), m_hero, place,
        m_disableExistingUnitSpawnVFX ? EntitySpawnType::DefaultSkipVFX : EntitySpawnType::Default, m_spawnUnitStats);
    if (!spawned) return;
    // Must precede Track, which drops units of another group.
    spawned->SetGroupIdx(m_groupIdx);
    if (auto* const spawner = dynamic_cast<UnitGroupSpawner*>(spawned)) {
        // A spawner isn't part of the troop itself; its units are recorded one by one as it
        // reports them.
        spawner->OnSpawnerSpawn_AddListener({this, &SpawnPassiveComponent::Track});
    } else if (UnitBase* const unit = spawned->AsUnit()) {
        Track(*unit);
    }
    if (!m_vfxID.empty() && m_hero->UnitFX()) m_hero->UnitFX()->PlayEffectGroup(m_vfxID, place.ToVector3());
}

void SpawnPassiveComponent::Track(UnitBase& unit) {
    // A spawner may outlive the hero that called it: its units are none of the next hero's.
    if (unit.GroupIdx() == m_groupIdx) m_spawnedUnits.emplace_back(unit);
}

const std::string& SpawnPassiveComponent::NextUnitId() {
    if (m_unitIdOverride.empty()) return m_unitIDToSpawn;
    // Wraps around the list: with three ids the index runs 0, 1, 2, 0.
    m_unitIdOverrideListIndex = (m_unitIdOverrideListIndex + 1) % static_cast<int>(m_unitIdOverride.size());
    return m_unitIdOverride[static_cast<std::size_t>(m_unitIdOverrideListIndex)];
}

void SpawnPassiveComponent::KillSpawnedUnits() {
    ForceKillSpawnedUnits(false);
}

void SpawnPassiveComponent::ForceKillSpawnedUnits(bool showHealthBar) {
    // Leaves the list as it is, since LockstepSimulate removes the dead while the hero's own death
    // doesn't stop it.
    for (const EntityHandle& unit : m_spawnedUnits) {
        if (unit && unit->IsAttackable()) LockstepAttackable::Of(*unit.Get())->ForceKill(showHealthBar);
    }
}

// --- Where they appear

FixedVec3 SpawnPassiveComponent::FindSpawnPosition() {
    const FixedVec3 hero = m_hero->Position.Current();
    if (m_spawnPosType == SpawnPosType::ParentPosition) return hero;
    const int count = static_cast<int>(m_spawnPosPositions.size());
    // Tries each offset at most once, beginning after the last one tried: with three offsets and
    // index 1, the order is 2, 0, 1. If none has room, or the list is empty, the hero's own place
    // is used.
    for (int attempt = 0; attempt < count; ++attempt) {
        m_spawnPositionListIndex = (m_spawnPositionListIndex + 1) % count;
        const FixedVec3& offset = m_spawnPosPositions[static_cast<std::size_t>(m_spawnPositionListIndex)];
        const FixedVec3 place = hero + FixedVec3::RotateAroundY(offset, m_hero->Orientation.Current());
        if (HasRoomAt(place)) return place;
    }
    return hero;
}

// Looks at the next entry without advancing the cycle, so showing the flight doesn't alter where
// units spawn. With three entries, index 2 wraps to entry 0.
FixedVec3 SpawnPassiveComponent::NextSpawnPosition() const {
    const FixedVec3 hero = m_hero->Position.Current();
    if (m_spawnPosType == SpawnPosType::ParentPosition || m_spawnPosPositions.empty()) return hero;
    return hero +
           m_spawnPosPositions[static_cast<std::size_t>(m_spawnPositionListIndex + 1) % m_spawnPosPositions.size()];
}

// --- What flies there first

void SpawnPassiveComponent::OnTimelineTriggerEvent(const AnimationEventTimeLineData& event) {
    if (event.EventParamS != "DrivenMovingObjectSpawn" || !m_movingObjectToTargetSpawnPosition) return;
    // A second event during a flight gives the first object back to the pool before the pointer is
    // overwritten.
    ReturnMovingObject();
    m_drivenMovingObjectProgress.Reset();
    Present([&] {
        m_movingObjectToTargetSpawnPosInst =
            QM::PoolManager::AllocFromPool(*m_movingObjectToTargetSpawnPosition, QM::PoolManager::Group::FX);
        m_movingObjectToTargetSpawnPosInst->Init(m_drivenMovingObjectOriginTransform->Position(),
                                                 GameplaySpaceToWorldSpace(NextSpawnPosition().ToVector3()));
    });
}

void SpawnPassiveComponent::MoveObject(Fixed timeStep) {
    if (!m_movingObjectToTargetSpawnPosInst) return;
    const bool takesTime = m_driventMovingObjectDuration > Fixed::Zero;
    Fixed& progress = m_drivenMovingObjectProgress.Current;
    // Progress is a share of the flight: a duration of 0.5 and steps of 0.125 add 0.25 each. A
    // duration of zero or less adds a full 1 and avoids the division.
    progress = progress + (takesTime ? timeStep / m_driventMovingObjectDuration : Fixed::One);
    // Exactly 1 still counts as under way, so the object is seen at its goal before the next step
    // returns it.
    if (progress > Fixed::One) ReturnMovingObject();
}

void SpawnPassiveComponent::ReturnMovingObject() {
    if (!m_movingObjectToTargetSpawnPosInst) return;
    QM::PoolManager::ReturnToPool(&m_movingObjectToTargetSpawnPosInst->sceneObject());
    // Clearing the pointer keeps the object from being returned twice and stops MoveObject and
    // OnUpdate from using it.
    m_movingObjectToTargetSpawnPosInst = nullptr;
}

void SpawnPassiveComponent::OnUpdate() {
    // Uses the interpolated progress, so the flight looks smooth between simulation steps.
    if (m_movingObjectToTargetSpawnPosInst)
        m_movingObjectToTargetSpawnPosInst->Process(m_drivenMovingObjectProgress.Interpolated());
}
