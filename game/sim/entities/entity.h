#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/behaviour/behaviour_tree.h"
#include "game/core/data/data_object.h"
#include "game/core/pools/pool_manager.h"
#include "game/player/catalogue/unit_definition.h"
#include "game/player/catalogue/unit_stat_type.h"
#include "game/player/catalogue/unit_stats_info.h"
#include "game/sim/entities/entity_component.h"
#include "game/sim/entities/entity_faction.h"
#include "game/sim/entities/entity_parts.h"
#include "game/sim/entities/entity_reference.h"
#include "game/sim/entities/interpolation.h"

class AnimationValues;
class LockstepActions;
struct LockstepActionParams;
class LockstepResourceBar;
class NetMessageLockstepCommand;
struct SpatialHashTile;

enum class EntitySpawnType {
    Default,
    DefaultSkipVFX,
    GeneralTroopSpawner,
    RiftdoorSpawner,
    UnitLoader,
    SpawnOnDeath,
    InactiveInsideSpawner,
};
const engine::EnumTable& EnumTableOf(EntitySpawnType);

// Flags: what kind of thing an entity is, for targeting and queries.
enum class UnitSubTypes : std::int32_t {
    None = 0,
    Hero = 1,
    Ground = 2,
    Troop = 4,
    Air = 8,
    Building = 16,
    Vehicle = 32,
    Objective = 64,
    Resource = 128,
    Short = 256,
    Tall = 512,
};
const engine::EnumTable& EnumTableOf(UnitSubTypes);

// How a path finder heads for its destination.
enum class PathFinderMode { None, StraightLine, FlowField };

// Whatever takes part in the simulation: units, projectiles, spells, decks, the match clock, capture points. A pooled
// scene object with a simulated place, an owner, and components that are stepped in a fixed order.
//
// Life: made once, inactive in its pool -> taken by a spawn: PreInit, definition applied, registered, Init -> stepped
// once a frame -> Destroy marks it -> DeInit at the end of the frame, back to the pool -> reused under a new id.
class LockstepEntity : public QM::Poolable {
public:
    static void Describe(engine::TypeBuilder<LockstepEntity>& type);
    LockstepEntity();
    ~LockstepEntity() override;

    // --- Steps of its life, called by the entity manager
    virtual void PreInit();
    virtual void InitComponents(LockstepEntity* parent, FixedVec3 target);
    virtual void Init(LockstepEntity* parent, FixedVec3 target);
    virtual void DeInit();
    virtual void LockstepSimulate(Fixed timeStep);
    virtual void LockstepSimulateComponents(Fixed timeStep);
    virtual void ExecuteCommand(const NetMessageLockstepCommand& /*command*/) {}
    virtual void ApplyUnitDefinition(const UnitDefinition* definition);
    virtual void CalcHashForSyncCheck(LockStepEntityHash& hash);
    virtual void OnHashCheckCapture() {}
    virtual void OnFinishAttack() {}
    virtual void OnClickSelect() {}
    virtual Fixed GetRadius() const;

    // --- What kind of entity it is, for the code that serves all kinds
    virtual UnitBase* AsUnit() { return nullptr; }
    const UnitBase* AsUnit() const { return const_cast<LockstepEntity*>(this)->AsUnit(); }
    virtual bool IsPlayerDeck() const { return false; }
    virtual bool TargetsOwnFaction() const { return false; }   // by its targeting priority
    virtual bool ExcitesBattlefield() const { return false; }  // units and spells: worth a look when they are placed
    virtual void SetActivated(bool /*activated*/) {}           // a unit that waits inside a spawner is not
    virtual engine::Asset* AdditionalBarConfig() const { return nullptr; }
    virtual const AnimationValues* AnimationMetaData() const { return nullptr; }  // of units

    // --- What actions do to units
    virtual void ApplyAttackBoost(Fixed /*multiplier*/, Fixed /*seconds*/) {}
    virtual void ApplyMoveBoost(Fixed /*multiplier*/, Fixed /*seconds*/) {}
    virtual void InitHeroAbility(QM::QMDataObjectPtr /*heroAbilityDef*/) {}
    virtual void TriggerHeroAbility(const LockstepActionParams& /*params*/) {}
    virtual void SetGeneralAbilityPending() {}

    void RegisterWithEntityManager(LockstepEntity* parent, FixedVec3 target);
    void UnregisterWithEntityManager();
    void SetEntityId(std::int32_t id);
    void Destroy() { m_markedForDestroy = true; }  // it leaves at the end of a frame
    void UnregisterCollider();

    // --- Place
    LockstepPosition Position;
    LockstepOrientation Orientation;
    void UpdateCurrentlyOccupiedTile();
    void ClearCurrentlyOccupiedTile();
    bool IsEntityOnTile() const { return m_curSpatialTile != nullptr; }

    // --- Who it is
    std::int32_t EntityId() const { return m_entityId; }
    LockstepEntityReference* Ref() const { return m_ref.get(); }  // lives as long as the pooled object
    EntityFaction Faction() const { return m_faction; }
    MatchPlayer* Player() const { return m_player; }  // none for neutral entities
    void SetPlayer(MatchPlayer* player) { m_player = player; }
    LockstepEntity* Parent() const;  // who spawned it; none when that entity is gone
    void SetParentEntity(LockstepEntity* parent);
    void SetFaction(EntityFaction faction, bool targetFactionsIncludesNeutral, bool targetOwnFaction);
    EntityFactionSet TargetFactions() const;
    bool TargetAnyFaction() const { return m_targetAnyFaction; }
    void SetTargetAnyFaction(bool any) { m_targetAnyFaction = any; }
    bool IsTargetable() const { return m_isTargetable; }
    void SetIsTargetable(bool targetable) { m_isTargetable = targetable; }
    bool ShouldBeLocalAvoided() const { return m_shouldBeLocalAvoided; }
    void SetShouldBeLocalAvoided(bool avoided) { m_shouldBeLocalAvoided = avoided; }
    int GroupIdx() const { return m_groupIdx; }
    void SetGroupIdx(int index) { m_groupIdx = index; }
    EntitySpawnType SpawnType() const { return m_spawnType; }
    void SetSpawnType(EntitySpawnType type) { m_spawnType = type; }
    PathFinderMode PathfindingDestMode() const { return m_pathfindingDestMode; }
    LockstepEntityManager* EntityManager() const { return m_entityMgr; }
    bool MarkedForDestroy() const { return m_markedForDestroy; }
    UnitSubTypes UnitSubtypes = UnitSubTypes::None;

    // --- What it carries
    EntityHealth* Attackable() const { return m_attackable; }
    bool IsAttackable() const { return m_isAttackable; }
    bool IsAlive() const { return m_isAttackable && !m_attackable->IsDead; }
    EntityCollider* Collider() const { return m_collider; }
    bool HasCollider() const { return m_hasCollider; }
    LockstepActions* Actions() const { return m_actions; }
    bool HasActions() const { return m_hasActions; }
    LockstepResourceBar* ResourceBar() const { return m_resourceBar; }
    bool HasResourceBar() const { return m_hasResourceBar; }
    const std::vector<ComponentBase*>& EntityComponents() const { return m_entityComponents; }
    const std::vector<std::string>& DependentUnitIds() const { return m_dependentUnitIds; }

    // --- Definition and stats
    const UnitDefinition* GetUnitDefinition() const { return m_unitDefinition; }
    std::string UnitId() const;
    QM::QMDataObjectPtr HeroAbilityDef() const;
    EntityStats* Stats() const { return m_stats.get(); }
    void SetOverrideStats(UnitStatsInfoPtr statsInfo);
    bool StatsOverridden() const { return m_statsOverridden; }
    const std::vector<const TargetingPriority*>& TargetingData() const { return m_targetingData; }
    std::optional<Fixed> TryGetStatValueAsFixed(UnitStatType type) const;
    Fixed GetStatValueAsFixed(UnitStatType type, std::optional<Fixed> fallback = std::nullopt) const;
    std::optional<float> TryGetStatValueAsFloat(UnitStatType type) const;
    float GetStatValueAsFloat(UnitStatType type, std::optional<float> fallback = std::nullopt) const;
    std::optional<int> TryGetStatValueAsInt(UnitStatType type) const;
    int GetStatValueAsInt(UnitStatType type, std::optional<int> fallback = std::nullopt) const;  // to the nearest
    const std::string& ImpactAudioID() const { return m_impactAudioID; }

    // A random point to aim at, relative to the entity. Draws three numbers when it has health, else none.
    FixedVec3 GetShootPosLocal() const;
    engine::Vec3 GetBlobShadowWorldPos(int id) const;

    // --- Info bars of the HUD
    static engine::Asset* FindUnitInfoBarFromEnt(const LockstepEntity* entity);
    static bool ShouldShowHealthBar(const LockstepEntity* entity) { return FindUnitInfoBarFromEnt(entity) != nullptr; }
    bool UseParentsConfigIfNull() const { return m_useParentsConfigIfEmpty; }

protected:
    std::vector<std::string> m_dependentUnitIds;  // content of further units that must be loaded with this one
    PathFinderMode m_pathfindingDestMode = PathFinderMode::StraightLine;
    const UnitDefinition* m_unitDefinition = nullptr;
    std::unique_ptr<EntityStats> m_stats;
    bool m_statsOverridden = false;
    bool m_initialised = false;
    EntityFactionSet m_targetFactions;
    engine::Ref<engine::BehaviourTree> m_behaviourTree;

private:
    friend class LockstepEntityManager;

    std::unique_ptr<LockstepEntityReference> m_ref;
    std::vector<ComponentBase*> m_entityComponents;
    std::vector<const TargetingPriority*> m_targetingData;
    EntityHandle m_parent;
    MatchPlayer* m_player = nullptr;
    EntityHealth* m_attackable = nullptr;
    EntityCollider* m_collider = nullptr;
    LockstepActions* m_actions = nullptr;
    LockstepResourceBar* m_resourceBar = nullptr;
    LockstepEntityManager* m_entityMgr = nullptr;
    SpatialHashTile* m_curSpatialTile = nullptr;
    std::string m_impactAudioID;
    std::int32_t m_entityId = -1;
    int m_groupIdx = -1;
    EntityFaction m_faction = EntityFaction::Neutral;
    EntitySpawnType m_spawnType = EntitySpawnType::Default;
    bool m_isTargetable = false;
    bool m_isAttackable = false;
    bool m_shouldBeLocalAvoided = true;
    bool m_hasCollider = false;
    bool m_hasActions = false;
    bool m_hasResourceBar = false;
    bool m_targetAnyFaction = false;
    bool m_markedForDestroy = false;
    bool m_useParentsConfigIfEmpty = true;
    engine::Ref<engine::Asset> m_unitInfoBarConfig;
};
