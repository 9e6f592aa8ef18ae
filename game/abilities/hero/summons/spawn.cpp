/*
 * Spawns the ability's units at one or more places, either as the ability starts or at the
 * animation's impact. Init clears the state of the last use and makes the hero invincible;
 * DoSpawning ends that, settles the places and spawns at each. Single units are recorded at once,
 * while those of a group spawner report through a listener made for this use. If so set, the hero
 * dies when the ability completes.
 */
#include "game/abilities/hero/summons/spawn.h"

#include "game/abilities/hero/steps.h"
#include "game/abilities/zones/summoning.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/movement/lockstep_collider.h"
#include "game/units/spawning/unit_group_spawner.h"

using namespace HeroAbilitySteps;

// Hears of the units of group spawners for one use of the ability. A spawner may outlive the hero, whose object then
// serves the next one.
class HeroAbilityCompSpawn::GroupListener : public engine::Object {
public:
    // The ability owns its listener, so the reference holds for as long as the listener exists.
    explicit GroupListener(HeroAbilityCompSpawn& ability) : m_ability(ability) {}
    void OnSpawned(UnitBase& unit) { m_ability.AddSpawnedUnit(unit); }

private:
    HeroAbilityCompSpawn& m_ability;
};

const engine::EnumTable& EnumTableOf(HeroAbilityCompSpawn::SpawnEvent) {
    // The numbers must match the order of the enumerators in the header, here and in the next
    // table.
    static constexpr engine::EnumMember members[] = {{"AbilityInit", 0}, {"ImpactEvent", 1}};
    static constexpr engine::EnumTable table{"SpawnEvent", members};
    return table;
}

const engine::EnumTable& EnumTableOf(HeroAbilityCompSpawn::SpawnAt) {
    static constexpr engine::EnumMember members[] = {{"Target", 0}, {"Unit", 1}, {"PositionsList", 2}};
    static constexpr engine::EnumTable table{"SpawnAt", members};
    return table;
}

void HeroAbilityCompSpawn::AuthoredStats::Describe(engine::TypeBuilder<AuthoredStats>& type) {
    type.Record("UnitStatsInfo");
    ENGINE_FIELDS(unitId, unitLevel);
}

void HeroAbilityCompSpawn::Describe(engine::TypeBuilder<HeroAbilityCompSpawn>& type) {
    type.Class<HeroAbilityComponentBase>("HeroAbilityCompSpawn");
    ENGINE_FIELDS(m_spawnEvent, m_spawnAt, m_relativeSpawnPositions, m_backupRelativeSpawnPositions,
                  m_disableExistingUnitSpawnVFX, m_spawnUnitInactive, m_effectID, m_killAtEndOfAbility,
                  m_useOverrideStats, m_spawnedUnitStatsOverride, m_allowTargetFactionOverride, m_abilityAudio);
}

// Defined here because the header only declares GroupListener, and the unique_ptr needs the whole
// type to destroy it.
HeroAbilityCompSpawn::HeroAbilityCompSpawn() = default;
HeroAbilityCompSpawn::~HeroAbilityCompSpawn() = default;

void HeroAbilityCompSpawn::Init(HeroUnit& hero) {
    m_lastBackupIndex = 0;
    m_spawnedUnits.clear();
    // Has to exist before DoSpawning below, which hands its address to group spawners.
    m_groupListener = std::make_unique<GroupListener>(*this);
    HeroAbilityComponentBase::Init(hero);
    SetInvincible(hero, true);  // until its units are there
    if (m_spawnEvent == SpawnEvent::AbilityInit) DoSpawning();
    if (m_killAtEndOfAbility && hero.HasCollider()) LockstepCollider::Of(hero)->SetEnableUnitCollisions(true);
}

void HeroAbilityCompSpawn::OnImpactEvent() {
    if (m_spawnEvent == SpawnEvent::ImpactEvent) DoSpawning();
}

void HeroAbilityCompSpawn::DoSpawning() {
    FlagAbilityEffectStarted();
    SetInvincible(*m_hero, false);
    // All places are settled before the first unit spawns, so the check for room can't take
    // account of units from this same loop.
    for (const FixedVec3 place : FindPlaces()) SpawnAtPlace(place);
    PlaySound(m_abilityAudio, m_hero->GetAbilityParams().m_targetPos);
}

std::vector<FixedVec3> HeroAbilityCompSpawn::FindPlaces() {
    const FixedVec3 heroPlace = m_hero->Position.Current();
    if (m_spawnAt == SpawnAt::Target) return {m_hero->GetAbilityParams().m_targetPos};
    if (m_spawnAt == SpawnAt::Unit) return {heroPlace};
    std::vector<FixedVec3> places;
    for (const FixedVec3 offset : m_relativeSpawnPositions) {
        // A place without room is replaced, not dropped, so there are as many places as offsets in
        // the list.
        places.push_back(heroPlace + (HasRoomAt(heroPlace + offset) ? offset : NextBackupOffset()));
    }
    return places;
}

FixedVec3 HeroAbilityCompSpawn::NextBackupOffset() {
    const int count = static_cast<int>(m_backupRelativeSpawnPositions.size());
    for (int tries = 0; tries < count; ++tries) {
        // With three backups the first search tries 1, 2 and then 0, and the next one goes on
        // after the index last tried. If just one backup is free, several blocked places can get
        // the same one. An empty list skips the loop, so there is no remainder by 0.
        m_lastBackupIndex = (m_lastBackupIndex + 1) % count;
        const FixedVec3 offset = m_backupRelativeSpawnPositions[m_lastBackupIndex];
        if (HasRoomAt(m_hero->Position.Current() + offset)) return offset;
    }
    // Without a free backup the offset is zero, which puts the unit where the hero stands.
    return {};
}

void HeroAbilityCompSpawn::SpawnAtPlace(FixedVec3 place) {
    // Inactive wins over skipping the effects when both are set.
    const EntitySpawnType type = m_spawnUnitInactive             ? EntitySpawnType::InactiveInsideSpawner
                                 : m_disableExistingUnitSpawnVFX ? EntitySpawnType::DefaultSkipVFX
                                                                 : EntitySpawnType::Default;
    LockstepEntity* spawned = SpawnWithHeroStats(*m_hero, UnitIdToSpawn(*m_hero), place, type, StatsOfSpawned());
    if (!spawned) return;
    if (auto* group = dynamic_cast<UnitGroupSpawner*>(spawned)) {
        // The spawner itself isn't recorded, just the units that it reports.
        group->OnSpawnerSpawn_AddListener({m_groupListener.get(), &GroupListener::OnSpawned});
    } else if (UnitBase* unit = spawned->AsUnit()) {
        AddSpawnedUnit(*unit);
    }
    if (m_allowTargetFactionOverride) spawned->SetTargetAnyFaction(m_hero->TargetAnyFaction());
    PlayEffectGroup(*m_hero, m_effectID, place);
}

UnitStatsInfoPtr HeroAbilityCompSpawn::StatsOfSpawned() const {
    // Scaling to the hero wins over the authored stats, which are copied for each spawn.
    if (m_useOverrideStats) return StatsScaledToHero(*m_hero, UnitIdToSpawn(*m_hero));
    return m_spawnedUnitStatsOverride ? std::make_shared<UnitStatsInfo>(*m_spawnedUnitStatsOverride) : nullptr;
}

void HeroAbilityCompSpawn::AddSpawnedUnit(UnitBase& unit) {
    m_spawnedUnits.emplace_back(unit);
}

void HeroAbilityCompSpawn::OnCompleted() {
    if (!m_killAtEndOfAbility) return;
    // Collisions that Init switched on go off before the hero dies.
    if (m_hero->HasCollider()) LockstepCollider::Of(*m_hero)->SetEnableUnitCollisions(false);
    if (LockstepAttackable* health = LockstepAttackable::Of(*m_hero)) health->Kill();
}

void HeroAbilityCompSpawn::OnDisabled() {
    m_groupListener.reset();  // the hero has left
}
