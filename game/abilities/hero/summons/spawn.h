#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/player/catalogue/unit_stats_info.h"
#include "game/sim/entities/entity_handle.h"
#include "game/units/attacks/hero_ability_component_base.h"

// Brings units into the arena: at the target point, at the hero, or around it where there is room.
class HeroAbilityCompSpawn : public HeroAbilityComponentBase {
public:
    enum class SpawnEvent { AbilityInit, ImpactEvent };
    enum class SpawnAt { Target, Unit, PositionsList };

    static void Describe(engine::TypeBuilder<HeroAbilityCompSpawn>& type);
    HeroAbilityCompSpawn();
    ~HeroAbilityCompSpawn() override;

    void Init(HeroUnit& hero) override;
    void OnImpactEvent() override;
    void OnCompleted() override;
    void OnDisabled() override;

    virtual void DoSpawning();
    virtual void AddSpawnedUnit(UnitBase& unit);  // also those that a group spawner brings later
    const std::vector<EntityHandle>& SpawnedUnits() const { return m_spawnedUnits; }  // in this use

private:
    struct AuthoredStats : UnitStatsInfo {
        static void Describe(engine::TypeBuilder<AuthoredStats>& type);
    };
    class GroupListener;

    std::vector<FixedVec3> FindPlaces();
    FixedVec3 NextBackupOffset();
    void SpawnAtPlace(FixedVec3 place);
    UnitStatsInfoPtr StatsOfSpawned() const;

    SpawnEvent m_spawnEvent = SpawnEvent::AbilityInit;
    SpawnAt m_spawnAt = SpawnAt::Target;
    std::vector<FixedVec3> m_relativeSpawnPositions;        // from the hero
    std::vector<FixedVec3> m_backupRelativeSpawnPositions;  // taken in turn in place of those without room
    bool m_disableExistingUnitSpawnVFX = false;
    bool m_spawnUnitInactive = false;
    std::string m_effectID;
    bool m_killAtEndOfAbility = false;
    bool m_useOverrideStats = false;  // the units' level follows the hero's
    std::optional<AuthoredStats> m_spawnedUnitStatsOverride;
    bool m_allowTargetFactionOverride = false;
    std::string m_abilityAudio;

    int m_lastBackupIndex = 0;
    std::vector<EntityHandle> m_spawnedUnits;
    std::unique_ptr<GroupListener> m_groupListener;  // of this use
};
const engine::EnumTable& EnumTableOf(HeroAbilityCompSpawn::SpawnEvent);
const engine::EnumTable& EnumTableOf(HeroAbilityCompSpawn::SpawnAt);
