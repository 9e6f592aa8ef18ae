/*
 * Keeps the roster of simulated entities: takes them from the pool, numbers them, steps them each
 * frame, sends them back and answers queries about them. SpawnInternal prepares an instance and
 * RegisterEntity files it. While Simulate walks the active list under m_simulateLock, newcomers
 * wait in m_newEntities and leavers in m_entitiesToDestroy. The attackable and collidable lists
 * are not held back, so a query can find a newcomer before its first step. Queries walk the
 * attackable list in order of registration, or take candidates from the spatial grid and measure
 * them exactly.
 */
#include "game/sim/entities/entity_manager.h"

#include <algorithm>

#include "engine/fixed/lock_step_entity_hash.h"
#include "game/core/messages/messaging.h"
#include "game/core/pools/pool_manager.h"
#include "game/sim/commands/sim_messages.h"
#include "game/sim/grid/spatial_hash_grid.h"
#include "game/sim/host/match_host.h"

namespace {

// Set through SetCollisionStep; while it is null, Simulate leaves out the collision pass.
ResolveCollisions s_collisionStep = nullptr;

bool IsStandardUnit(const LockstepEntity& entity) {
    const UnitDefinition* definition = entity.GetUnitDefinition();
    // Only these kinds enter the counts per faction; an entity without a definition is not
    // counted.
    return definition && (definition->IsHero() || definition->IsMinion());
}

// An asked-for mask of 0 lets everything through.
bool Matches(const LockstepEntity& entity, const std::optional<UnitSubTypes>& mask) {
    return !mask || *mask == UnitSubTypes::None ||
           LockstepEntityManager::SubtypeMatchesMask(entity.UnitSubtypes, *mask);
}

// How much of an entity's own radius counts for being touched, centred or inside.
Fixed ReachOf(Fixed radius, RadiusCheckType check) {
    // The result is subtracted from a distance or widens a border. At distance 6 with radius 2,
    // Touching compares 4, a centred check 6 and Inside 8.
    switch (check) {
        case RadiusCheckType::Touching:
            return radius;
        case RadiusCheckType::Inside:
            return -radius;
        default:
            return Fixed::Zero;
    }
}

bool IsInsideTriangle(FixedVec3 p, FixedVec3 a, FixedVec3 b, FixedVec3 c) {
    // Finds the barycentric weights of p on the x/z plane; height plays no part. For a (0,0), b
    // (4,0), c (0,4) and p (1,1), den is 16 and the weights are 0.5, 0.25 and 0.25. The corners
    // may run either way round, since den and the numerators change sign together.
    const Fixed den = (b.z - c.z) * (a.x - c.x) + (c.x - b.x) * (a.z - c.z);
    if (den == Fixed::Zero) return false;  // a flat triangle holds nobody
    const Fixed alpha = ((b.z - c.z) * (p.x - c.x) + (c.x - b.x) * (p.z - c.z)) / den;
    const Fixed beta = ((c.z - a.z) * (p.x - c.x) + (a.x - c.x) * (p.z - c.z)) / den;
    const Fixed gamma = Fixed::One - alpha - beta;
    // Strict comparison: a point exactly on an edge is outside.
    return alpha > Fixed::Zero && beta > Fixed::Zero && gamma > Fixed::Zero;
}

}  // namespace

const engine::EnumTable& EnumTableOf(RadiusCheckType) {
    static constexpr engine::EnumMember members[] = {{"Touching", 0}, {"Centre", 1}, {"Inside", 2}};
    static constexpr engine::EnumTable table{"RadiusCheckType", members};
    return table;
}

void SetCollisionStep(ResolveCollisions step) {
    s_collisionStep = step;
}

LockstepEntityManager::LockstepEntityManager() = default;

// --- Coming and going

LockstepEntity* LockstepEntityManager::SpawnUnit(const std::string& unitId, LockstepEntity* parent, FixedVec3 target,
                                                 EntitySpawnType spawnType, UnitStatsInfoPtr overrideStats,
                                                 const StatsData_Container* parentStatsDataContainer) {
    constexpr int c_ownerOfParent = -1;
    return UnitSource::Get().SpawnUnit(unitId, parent, target, spawnType, c_ownerOfParent, std::move(overrideStats),
                                       parentStatsDataContainer);
}

LockstepEntity& LockstepEntityManager::SpawnInternal(engine::SceneObject& unitTemplate, LockstepEntity* parent,
                                                     FixedVec3 target, EntitySpawnType spawnType,
                                                     const SpawnPreInitCallback& onSpawnPreInit) {
    engine::SceneObject& instance = QM::PoolManager::AllocFromPool(unitTemplate);
    LockstepEntity* entity = instance.GetComponent<LockstepEntity>();
    if (!entity) throw engine::Error("the template \"" + unitTemplate.Name() + "\" holds no entity");

    entity->Position.Init(target);
    entity->Orientation.Init(parent ? parent->Orientation.Current() : Fixed::Zero);
    // Without a parent, player, faction and activation are not touched here; PreInit or the
    // callback can still supply them.
    if (parent) {
        entity->SetPlayer(parent->Player());
        entity->SetFaction(parent->Faction(), true, entity->TargetsOwnFaction());
        entity->SetActivated(spawnType != EntitySpawnType::InactiveInsideSpawner);
    }
    entity->PreInit();
    entity->SetParentEntity(parent);
    entity->SetSpawnType(spawnType);
    // Last chance to change the entity before registration. A player set here still counts,
    // because the id range is chosen from it later.
    if (onSpawnPreInit) onSpawnPreInit(*entity);

    // Attached before it is placed, because the scale, position and rotation below are relative to
    // the scene parent.
    instance.SetParent(m_spawnedEntityParent.Get(), engine::Keep::LocalValues);
    engine::Transform& place = instance.transform();
    place.SetLocalScale({1, 1, 1});
    place.SetLocalPosition(entity->Position.CurrentClamped().ToVector3());
    place.SetLocalRotation(entity->Orientation.CurrentAsQuaternion());

    entity->RegisterWithEntityManager(parent, target);
    return *entity;
}

void LockstepEntityManager::RegisterEntity(LockstepEntity& entity, LockstepEntity* parent, FixedVec3 target) {
    // A second registration of an active entity would give it a new id, which breaks existing
    // handles, and enter it twice in the other lists.
    if (std::find(m_activeEntities.begin(), m_activeEntities.end(), &entity) != m_activeEntities.end()) return;

    constexpr int c_idsPerPlayer = 100000;  // the relay tells by them whose entity a command is for
    // One counter serves everybody: at 7, player index 1 gets 200007 and an entity without a
    // player gets 7. The ranges stay apart while the counter is below 100000.
    const int offset = entity.Player() ? (entity.Player()->PlayerIdx() + 1) * c_idsPerPlayer : 0;
    entity.SetEntityId(m_nextEntityId++ + offset);
    // Handles compare the id and ask the reference, so both are set up before Init, where other
    // code may start to hold on to the entity.
    entity.Ref()->OnObjectAdd(&entity);
    entity.Init(parent, target);

    // This list and the next grow even during the walk in Simulate, so a query made by one
    // entity's step can meet another that was spawned moments before.
    if (entity.IsAttackable()) m_activeAttackableEntities.push_back(&entity);
    if (entity.HasCollider()) {
        m_activeCollidableEntities.push_back(&entity);
        // Not lowered when an entity leaves. Too large a value only widens the grid search, whose
        // candidates are measured one by one afterwards.
        m_largestColliderRadius = Fixed::Max(m_largestColliderRadius, entity.Collider()->CollisionRadius);
    }
    if (SpatialHashGrid* grid = MatchHost::Get().GetSpatialGrid())
        grid->SetLargestColliderRadius(m_largestColliderRadius);

    // Until Simulate moves it over, a waiting entity is not found by GetEntityById and is missing
    // from the lists by class and the faction counts.
    if (m_simulateLock) {
        m_newEntities.push_back(&entity);
    } else {
        m_activeEntities.push_back(&entity);
        AddToTrackers(entity);
    }
    if (entity.ExcitesBattlefield() && entity.Player() && entity.Player()->IsLocalPlayer()) {
        QM::Messaging::Dispatch(Messages::OnExcitingBattlefieldAction, target.ToVector3());
    }
}

void LockstepEntityManager::UnregisterEntity(LockstepEntity& entity) {
    std::erase(m_activeAttackableEntities, &entity);
    std::erase(m_activeCollidableEntities, &entity);
    // Only entities in the active list were added to the trackers, so only they are taken out
    // again.
    if (std::erase(m_activeEntities, &entity) > 0) RemoveFromTrackers(entity);
    // Cleaning up comes before the reference is released, so handles to this entity can still
    // resolve during DeInit.
    entity.DeInit();
    entity.Ref()->OnObjectRemoved();
}

void LockstepEntityManager::UnregisterCollider(LockstepEntity& entity) {
    // Takes the body out of the collision step only; the entity stays active and attackable.
    std::erase(m_activeCollidableEntities, &entity);
}

void LockstepEntityManager::AddToTrackers(LockstepEntity& entity) {
    std::vector<LockstepEntity*>& sameClass = m_entitiesByType[&entity.Type()];
    if (std::find(sameClass.begin(), sameClass.end(), &entity) == sameClass.end()) sameClass.push_back(&entity);
    if (IsStandardUnit(entity)) ++m_factionStandardEntityCounts[entity.Faction()];
}

void LockstepEntityManager::RemoveFromTrackers(LockstepEntity& entity) {
    std::erase(m_entitiesByType[&entity.Type()], &entity);
    if (!IsStandardUnit(entity)) return;
    int& count = m_factionStandardEntityCounts[entity.Faction()];
    // The lookup above creates a zero for a faction that was not counted yet, and the clamp keeps
    // that from becoming -1.
    count = std::max(count - 1, 0);
}

// --- One frame

void LockstepEntityManager::Simulate(int /*frameIdx*/, Fixed deltaTime) {
    // Clears the flag on every way out of the scope, also when a step throws; a flag left on would
    // keep later spawns waiting.
    struct Lock {
        bool& locked;
        explicit Lock(bool& flag) : locked(flag) { locked = true; }
        ~Lock() { locked = false; }
    };
    // Holds for the whole walk because newcomers go elsewhere. A step must not unregister an
    // active entity, as the list would become shorter than this; Destroy only marks.
    const std::size_t count = m_activeEntities.size();
    {
        const Lock lock(m_simulateLock);
        const bool hasArena = MatchHost::Get().GetSpatialGrid() != nullptr;
        // Before anyone is stepped, living entities that stand on no tile are marked and queued.
        // Dead ones are exempt, and without a grid the pass does not run.
        for (std::size_t i = 0; hasArena && i < count; ++i) {
            LockstepEntity& entity = *m_activeEntities[i];
            const bool isDead = entity.IsAttackable() && entity.Attackable()->IsDead;
            if (entity.MarkedForDestroy() || isDead || entity.IsEntityOnTile()) continue;
            entity.Destroy();
            m_entitiesToDestroy.push_back(&entity);
        }
        for (std::size_t i = 0; i < count; ++i) {
            LockstepEntity& entity = *m_activeEntities[i];
            if (!entity.MarkedForDestroy()) entity.LockstepSimulate(deltaTime);
            // Tested again because the step itself may mark the entity. One that is marked after
            // its turn has passed is queued in the next frame, without being stepped again.
            if (!entity.MarkedForDestroy()) continue;
            // The pass above may have queued it already, and a second entry would return the same
            // object to the pool twice.
            if (std::find(m_entitiesToDestroy.begin(), m_entitiesToDestroy.end(), &entity) ==
                m_entitiesToDestroy.end()) {
                m_entitiesToDestroy.push_back(&entity);
            }
        }
    }
    // Runs after the active entities have moved but before newcomers take their first step,
    // although the colliders of these are already in the list.
    if (s_collisionStep) s_collisionStep(m_activeCollidableEntities, m_unitCollisionsHash, m_edgeCollisionsHash);

    // The lock is off: what these spawn joins the active list at once and is first stepped in the next frame.
    m_joining.clear();
    // The swap empties the waiting list and lets both buffers keep their capacity, while the loop
    // walks a list that registration does not touch.
    m_joining.swap(m_newEntities);
    for (LockstepEntity* entity : m_joining) {
        // Newcomers get their first step in the frame they were spawned in. Whatever they spawn
        // here enters the active list ahead of them.
        entity->LockstepSimulate(deltaTime);
        m_activeEntities.push_back(entity);
        AddToTrackers(*entity);
    }

    m_leaving.clear();
    m_leaving.swap(m_entitiesToDestroy);
    for (LockstepEntity* entity : m_leaving) {
        // Ends the old life first, so that the object has left the lists before the pool can hand
        // it out again.
        entity->UnregisterWithEntityManager();
        QM::PoolManager::ReturnToPool(&entity->sceneObject());
    }
}

// --- Lists

LockstepEntity* LockstepEntityManager::GetEntityById(std::int32_t id) const {
    const auto found = std::find_if(m_activeEntities.begin(), m_activeEntities.end(),
                                    [id](const LockstepEntity* entity) { return entity->EntityId() == id; });
    return found == m_activeEntities.end() ? nullptr : *found;
}

const std::vector<LockstepEntity*>& LockstepEntityManager::GetEntitiesOfType(const engine::TypeInfo& exactClass) {
    // A class not seen before gets an empty list. The reference is to the live list, which changes
    // as entities come and go.
    return m_entitiesByType[&exactClass];
}

int LockstepEntityManager::GetStandardEntitiesInFaction(EntityFaction faction) const {
    const auto found = m_factionStandardEntityCounts.find(faction);
    return found == m_factionStandardEntityCounts.end() ? 0 : found->second;
}

int LockstepEntityManager::GetStandardEntitiesInFactionSet(EntityFactionSet set) const {
    int count = 0;
    for (const EntityFaction faction : set.MemberFactions()) count += GetStandardEntitiesInFaction(faction);
    return count;
}

// --- Queries

std::vector<LockstepEntity*> LockstepEntityManager::GetAllAttackables(EntityFactionSet factions) const {
    std::vector<LockstepEntity*> found;
    for (LockstepEntity* entity : m_activeAttackableEntities) {
        // Dead entities stay listed until they are unregistered, hence the test for life.
        if (factions.Contains(entity->Faction()) && entity->IsAlive()) found.push_back(entity);
    }
    return found;
}

LockstepEntity* LockstepEntityManager::GetClosestAttackable(const ClosestQuery& query) const {
    LockstepEntity* closest = nullptr;
    // Squared lengths spare the root. As the comparison below is strict, an entity exactly at
    // maxRange is not found.
    Fixed closestSquared = query.maxRange * query.maxRange;
    // Walked by index because the filter is outside code: a spawn from it would append to this
    // list and invalidate iterators.
    for (std::size_t i = 0; i < m_activeAttackableEntities.size(); ++i) {
        LockstepEntity& entity = *m_activeAttackableEntities[i];
        if (!entity.AsUnit() || !entity.IsAlive() || !Matches(entity, query.targetSubTypes)) continue;
        if (std::find(query.exclude.begin(), query.exclude.end(), &entity) != query.exclude.end()) continue;
        if (!query.factions.Contains(entity.Faction())) continue;
        const UnitDefinition* definition = entity.GetUnitDefinition();
        // A mask of 0 asks for nothing; any other needs a definition that shares at least one bit
        // with it.
        if (query.typeFilterMask != 0 &&
            (!definition || (query.typeFilterMask & static_cast<std::int32_t>(definition->GetUnitType())) < 1)) {
            continue;
        }
        const FixedVec3 place = entity.Position.CurrentClamped();
        // A second limit around another point, used only when both values are given; here the edge
        // itself still counts.
        if (query.maxRangeFromOrigin && query.origin &&
            (place - *query.origin).MagnitudeSquaredXZ() > *query.maxRangeFromOrigin * *query.maxRangeFromOrigin) {
            continue;
        }
        const Fixed squared = (place - query.pos).MagnitudeSquaredXZ();
        // On equal distance the entity registered first stays. The filter is asked last, only
        // about a candidate that would win.
        if (squared >= closestSquared || (query.filter && !query.filter(entity))) continue;
        closest = &entity;
        closestSquared = squared;
    }
    return closest;
}

void LockstepEntityManager::GetAllAttackablesInsideRadius(const RadiusQuery& query,
                                                          std::vector<LockstepEntity*>& results) const {
    SpatialHashGrid* grid = MatchHost::Get().GetSpatialGrid();
    // Without a grid nothing is found. Hits are appended, so whatever the caller's list held
    // before remains.
    if (!grid) return;
    // The grid adds room for one body, the one that is found. The source's own reaches out as well.
    const auto& estimate = grid->EstimateEntitiesInRadius(FixedVec2(query.pos.x, query.pos.z),
                                                          query.searchRangeOuter + m_largestColliderRadius);
    // A filter may query again and overwrite the grid's list.
    std::vector<LockstepEntity*> copy;
    if (query.filter) copy = estimate;
    // Binds to one of the two lists without copying again; a query without a filter reads the
    // grid's list directly.
    const std::vector<LockstepEntity*>& candidates = query.filter ? copy : estimate;

    const LockstepEntity* source = query.sourceEntity;
    const bool betweenColliders = query.checkDistanceBetweenColliders;
    // Distances run from the source's edge. With source radius 1, target radius 0.5 and centres
    // 6.5 apart, Touching gives 6.5 - 1 - 0.5 = 5, which an outer range of 5 accepts; Inside gives
    // 6 and fails.
    Fixed ownReach;
    if (source && betweenColliders && source->HasCollider()) ownReach = source->Collider()->CollisionRadius;
    if (source && !betweenColliders && source->IsAttackable()) ownReach = source->Attackable()->AttackableRadius;

    for (LockstepEntity* entity : candidates) {
        if (!entity->IsAlive() || entity == source) continue;
        if (query.affectedSubtypes && *query.affectedSubtypes != UnitSubTypes::None &&
            !(query.allowPartialSubtypeMatch ? SubtypeContainsMask(entity->UnitSubtypes, *query.affectedSubtypes)
                                             : SubtypeMatchesMask(entity->UnitSubtypes, *query.affectedSubtypes))) {
            continue;
        }
        if (query.factions && !query.factions->Contains(entity->Faction())) continue;

        Fixed distance = (entity->Position.CurrentClamped() - query.pos).MagnitudeXZ() - ownReach;
        if (!betweenColliders) {
            // An entity without a collider counts as a point when colliders are compared, whatever
            // the check type.
            distance = distance - ReachOf(entity->Attackable()->AttackableRadius, query.checkType);
        } else if (entity->HasCollider()) {
            distance = distance - ReachOf(entity->Collider()->CollisionRadius, query.checkType);
        }
        if (distance > query.searchRangeOuter) continue;
        // The inner limit uses the same shortened distance as the outer one, and both limits
        // themselves are accepted.
        if (query.searchRangeInner && distance < *query.searchRangeInner) continue;
        if (query.filter && !query.filter(*entity)) continue;
        results.push_back(entity);
    }
}

void LockstepEntityManager::GetAllAttackablesInsideRectangle(FixedVec3 bottomLeft, FixedVec3 topRight,
                                                             const AreaQuery& query,
                                                             std::vector<LockstepEntity*>& results) const {
    for (std::size_t i = 0; i < m_activeAttackableEntities.size(); ++i) {
        LockstepEntity& entity = *m_activeAttackableEntities[i];
        if (!Matches(entity, query.affectedSubtypes) || &entity == query.sourceEntity) continue;
        if (!query.factions.Contains(entity.Faction()) || !entity.IsAlive()) continue;
        // With a left border at 0 and radius 1, Touching accepts x above -1, a centred check x
        // above 0 and Inside x above 1.
        const Fixed reach = ReachOf(entity.Attackable()->AttackableRadius, query.checkType);
        const FixedVec3 place = entity.Position.CurrentClamped();
        const bool inside = place.x > bottomLeft.x - reach && place.x < topRight.x + reach &&
                            place.z > bottomLeft.z - reach && place.z < topRight.z + reach;
        if (inside && (!query.filter || query.filter(entity))) results.push_back(&entity);
    }
}

void LockstepEntityManager::GetAllAttackablesInsideTriangle(FixedVec3 a, FixedVec3 b, FixedVec3 c,
                                                            const AreaQuery& query,
                                                            std::vector<LockstepEntity*>& results) const {
    for (LockstepEntity* entity : m_activeAttackableEntities) {
        if (!Matches(*entity, query.affectedSubtypes) || entity == query.sourceEntity) continue;
        if (!query.factions.Contains(entity->Faction()) || !entity->IsAlive()) continue;
        const FixedVec3 centre = entity->Position.CurrentClamped();
        // Tests the point one collision radius from the centre towards a corner. One such point
        // inside is enough, so a body centred outside can still be hit; without a collider the
        // centre decides.
        const auto bodyReachesIn = [&](FixedVec3 corner) {
            const FixedVec3 towards = (corner - centre).Normalized() * entity->Collider()->CollisionRadius;
            return IsInsideTriangle(centre + towards, a, b, c);
        };
        const bool inside = entity->HasCollider() ? bodyReachesIn(a) || bodyReachesIn(b) || bodyReachesIn(c)
                                                  : IsInsideTriangle(centre, a, b, c);
        if (inside) results.push_back(entity);
    }
}

bool LockstepEntityManager::SubtypeMatchesMask(UnitSubTypes tested, UnitSubTypes mask) {
    const auto bits = static_cast<std::int32_t>(tested);
    // Every bit of the tested value must be in the mask: Ground with Troop (6) passes 7 but not 2.
    // A value of None passes any mask.
    return bits == (bits & static_cast<std::int32_t>(mask));
}

bool LockstepEntityManager::SubtypeContainsMask(UnitSubTypes tested, UnitSubTypes mask) {
    // One shared bit is enough, so 6 passes a mask of 2 here.
    return (static_cast<std::int32_t>(tested) & static_cast<std::int32_t>(mask)) > 0;
}

void LockstepEntityManager::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    // Reading also resets, so each check covers the collisions since the last one, and a second
    // call with no frame between adds zeros.
    hash.Add(std::exchange(m_unitCollisionsHash, 0), EntitySyncHashID::UnitCollisions);
    hash.Add(std::exchange(m_edgeCollisionsHash, 0), EntitySyncHashID::EdgeCollisions);
}
