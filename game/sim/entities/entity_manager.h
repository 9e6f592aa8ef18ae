#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/objects/scene_object.h"
#include "game/sim/entities/entity.h"

class UnitBase;
class StatsData_Container;

// Which part of an entity must lie within a searched radius.
enum class RadiusCheckType { Touching, Centre, Inside };
const engine::EnumTable& EnumTableOf(RadiusCheckType);

using EntityFilterFunction = std::function<bool(LockstepEntity&)>;
using SpawnPreInitCallback = std::function<void(LockstepEntity&)>;

// The entities of one match: spawns them from their pools, steps them once a frame in the order in which they joined,
// removes them at the end of a frame, and answers who is where.
class LockstepEntityManager {
public:
    LockstepEntityManager();

    // Where spawned entities' objects are placed.
    void SetSpawnedEntityParent(engine::Ref<engine::SceneObject> parent) { m_spawnedEntityParent = parent; }

    // None when the unit was not prepared. The owner comes from the parent.
    LockstepEntity* SpawnUnit(const std::string& unitId, LockstepEntity* parent, FixedVec3 target,
                              EntitySpawnType spawnType = EntitySpawnType::Default,
                              UnitStatsInfoPtr overrideStats = nullptr,
                              const StatsData_Container* parentStatsDataContainer = nullptr);
    LockstepEntity& SpawnInternal(engine::SceneObject& unitTemplate, LockstepEntity* parent, FixedVec3 target,
                                  EntitySpawnType spawnType, const SpawnPreInitCallback& onSpawnPreInit = {});

    void RegisterEntity(LockstepEntity& entity, LockstepEntity* parent, FixedVec3 target);
    void UnregisterEntity(LockstepEntity& entity);
    void UnregisterCollider(LockstepEntity& entity);

    void Simulate(int frameIdx, Fixed deltaTime);

    // --- Lists. The live ones may grow while they are walked: walk by index.
    const std::vector<LockstepEntity*>& GetEntities() const { return m_activeEntities; }
    const std::vector<LockstepEntity*>& GetAttackables() const { return m_activeAttackableEntities; }
    LockstepEntity* GetEntityById(std::int32_t id) const;
    const std::vector<LockstepEntity*>& GetEntitiesOfType(const engine::TypeInfo& exactClass);
    int GetStandardEntitiesInFaction(EntityFaction faction) const;  // heroes and minions
    int GetStandardEntitiesInFactionSet(EntityFactionSet set) const;
    Fixed LargestKnownColliderRadius() const { return m_largestColliderRadius; }

    // --- Queries on current positions within the arena, on the ground plane, without the dead
    std::vector<LockstepEntity*> GetAllAttackables(EntityFactionSet factions = EntityFactionSet::Everything()) const;

    struct ClosestQuery {
        FixedVec3 pos;
        Fixed maxRange;
        EntityFactionSet factions = EntityFactionSet::Everything();
        std::vector<const LockstepEntity*> exclude = {};
        std::int32_t typeFilterMask = 0;  // of UnitDefinition::UnitType; 0: any
        EntityFilterFunction filter = {};
        std::optional<Fixed> maxRangeFromOrigin = {};  // with `origin`
        std::optional<FixedVec3> origin = {};
        std::optional<UnitSubTypes> targetSubTypes = {};
    };
    LockstepEntity* GetClosestAttackable(const ClosestQuery& query) const;  // units only

    struct RadiusQuery {
        FixedVec3 pos;
        Fixed searchRangeOuter;
        std::optional<Fixed> searchRangeInner = {};
        std::optional<EntityFactionSet> factions = {};
        std::optional<UnitSubTypes> affectedSubtypes = {};
        const LockstepEntity* sourceEntity = nullptr;  // never found; its own radius widens the reach
        RadiusCheckType checkType = RadiusCheckType::Touching;
        EntityFilterFunction filter = {};
        bool checkDistanceBetweenColliders = false;
        bool allowPartialSubtypeMatch = false;
    };
    // Appended to `results`, in the order of the arena's grid.
    void GetAllAttackablesInsideRadius(const RadiusQuery& query, std::vector<LockstepEntity*>& results) const;

    struct AreaQuery {
        EntityFactionSet factions = EntityFactionSet::Everything();
        std::optional<UnitSubTypes> affectedSubtypes = {};
        const LockstepEntity* sourceEntity = nullptr;
        RadiusCheckType checkType = RadiusCheckType::Touching;
        EntityFilterFunction filter = {};
    };
    void GetAllAttackablesInsideRectangle(FixedVec3 bottomLeft, FixedVec3 topRight, const AreaQuery& query,
                                          std::vector<LockstepEntity*>& results) const;
    void GetAllAttackablesInsideTriangle(FixedVec3 a, FixedVec3 b, FixedVec3 c, const AreaQuery& query,
                                         std::vector<LockstepEntity*>& results) const;

    static bool SubtypeMatchesMask(UnitSubTypes tested, UnitSubTypes mask);   // every bit of `tested` lies in the mask
    static bool SubtypeContainsMask(UnitSubTypes tested, UnitSubTypes mask);  // any does

    void CalcHashForSyncCheck(LockStepEntityHash& hash);

private:
    void AddToTrackers(LockstepEntity& entity);
    void RemoveFromTrackers(LockstepEntity& entity);

    std::int32_t m_nextEntityId = 1;
    std::vector<LockstepEntity*> m_activeEntities;
    std::vector<LockstepEntity*> m_activeAttackableEntities;
    std::vector<LockstepEntity*> m_activeCollidableEntities;
    std::vector<LockstepEntity*> m_newEntities;
    std::vector<LockstepEntity*> m_entitiesToDestroy;
    std::vector<LockstepEntity*> m_joining;  // these two are used within a frame; kept for their memory
    std::vector<LockstepEntity*> m_leaving;
    bool m_simulateLock = false;
    engine::Ref<engine::SceneObject> m_spawnedEntityParent;
    Fixed m_largestColliderRadius;
    std::map<const engine::TypeInfo*, std::vector<LockstepEntity*>> m_entitiesByType;  // looked up, never walked
    std::map<EntityFaction, int> m_factionStandardEntityCounts;
    std::int32_t m_unitCollisionsHash = 0;
    std::int32_t m_edgeCollisionsHash = 0;
};

// The collision step over all collidable entities, once a frame after they moved. The units subsystem installs it.
using ResolveCollisions = void (*)(const std::vector<LockstepEntity*>& entities, std::int32_t& entityCollisionSyncHash,
                                   std::int32_t& edgeCollisionSyncHash);
void SetCollisionStep(ResolveCollisions step);
