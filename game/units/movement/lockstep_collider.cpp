/*
 * Resolves overlaps between entities and with the arena's walls, by moving positions directly.
 * Init takes the size, sets up the wall sampler and registers ResolveCollisions as the collision
 * step. That step pushes pairs of neighbours apart first and sets entities back from walls second,
 * so a push into a wall is corrected in the same frame. The wall pass also refreshes the sample
 * that the edge and ground height queries answer from.
 */
#include "game/units/movement/lockstep_collider.h"

#include "game/sim/entities/entity_manager.h"
#include "game/sim/grid/spatial_hash_grid.h"
#include "game/sim/host/match_host.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/spawning/battle_host.h"

namespace {

// Up to this x lies the strip before the capture gate.
constexpr Fixed c_riftdoorPathEnd = Fixed::CreateFromFloat(4.2f);

void KeepOffRiftdoorPath(LockstepEntity& entity) {
    const Fixed radius = entity.GetRadius();
    FixedVec3 place = entity.Position.Current();
    // Judged by the near rim, not the centre: with a radius of 0.5, an entity at x 4.5 reaches to
    // 4.0 and is moved to 4.7.
    if (place.x - radius > c_riftdoorPathEnd) return;
    place.x = c_riftdoorPathEnd + radius;
    entity.Position.SetCurrent(place);
}

}  // namespace

void LockstepCollider::Describe(engine::TypeBuilder<LockstepCollider>& type) {
    type.Class<EntityCollider>("LockstepCollider");
    ENGINE_FIELDS(InheritSizeFromAttackable, CollisionHeight, CollisionYOfs, Mass, Immoveable);
}

LockstepCollider::LockstepCollider() {
    // The radius is a field of the base class, so it cannot be set by a member initializer here.
    CollisionRadius = Fixed::One;
}

void LockstepCollider::Init(LockstepEntity& entity) {
    SetCollisionStep(&ResolveCollisions);  // here, so that no program forgets it
    m_entity = &entity;
    m_enableArenaEdgeCollisions = true;
    m_enableUnitCollisions = true;
    // The size has to be settled before the square below is taken from it; a radius changed later
    // does not reach the wall check.
    if (entity.IsAttackable() && InheritSizeFromAttackable) {
        const LockstepAttackable& body = *LockstepAttackable::Of(entity);
        CollisionRadius = body.CollisionRadius;
        CollisionHeight = body.CollisionHeight;
        CollisionYOfs = body.CollisionYOfs;
    }
    m_collisionRadiusSquared = CollisionRadius * CollisionRadius;

    m_envGridSampler = EnvGrid::Sampler(MatchHost::Get().GetEnvGrid());
    m_envGridSampler.SetUseAirCollisions(
        LockstepEntityManager::SubtypeContainsMask(entity.UnitSubtypes, UnitSubTypes::Air));
    m_envGridSampler.Update(entity.Position.Current());

    // At least 1, so the divisions by mass in the pushes and in local avoidance never meet a zero.
    Mass = Fixed::Clamp(Mass, Fixed::One, Fixed::CreateFromInt(10));
}

// --- The frame's collision step

void LockstepCollider::ResolveCollisions(const std::vector<LockstepEntity*>& entities,
                                         std::int32_t& entityCollisionSyncHash, std::int32_t& edgeCollisionSyncHash) {
    entityCollisionSyncHash = 0;
    edgeCollisionSyncHash = 0;
    const MatchHost& match = MatchHost::Get();
    if (SpatialHashGrid* grid = match.GetSpatialGrid()) {
        const bool blockRiftdoorPath = BattleHost::Get().BlockRiftdoorPath();
        // Each push moves positions at once and later pairs see the result, so the order of the
        // list matters and has to be the same on all clients.
        for (LockstepEntity* entity : entities) {
            if (!entity->HasCollider() || entity->MarkedForDestroy()) continue;
            PushNeighbours(*entity, *grid);
            if (blockRiftdoorPath) KeepOffRiftdoorPath(*entity);
        }
    }
    if (!match.GetEnvGrid()) return;
    for (LockstepEntity* entity : entities) {
        if (!entity->HasCollider()) continue;
        LockstepCollider& collider = *Of(*entity);
        // Who is skipped here keeps its old wall sample, as this pass does not update it.
        if (collider.Immoveable || !collider.m_enableArenaEdgeCollisions) continue;
        entity->Position.SetCurrent(collider.DoSDFCollisions(entity->Position.Current()));
    }
}

void LockstepCollider::PushNeighbours(LockstepEntity& entity, SpatialHashGrid& grid) {
    const LockstepCollider& collider = *Of(entity);
    if (!collider.m_enableUnitCollisions) return;
    const FixedVec2 place = entity.Position.Current().xz();
    for (LockstepEntity* other : grid.EstimateEntitiesInRadius(place, collider.CollisionRadius)) {
        // Each pair once, by the one with the smaller id.
        if (!other->HasCollider() || entity.EntityId() >= other->EntityId()) continue;
        const LockstepCollider& otherCollider = *Of(*other);
        if (!otherCollider.m_enableUnitCollisions || (collider.Immoveable && otherCollider.Immoveable)) continue;
        PushApart(entity, *other);
    }
}

// The order of the products decides the last digit, and with it whether two clients agree.
void LockstepCollider::PushApart(LockstepEntity& a, LockstepEntity& b) {
    const LockstepCollider& colliderA = *Of(a);
    const LockstepCollider& colliderB = *Of(b);
    const FixedVec2 between = b.Position.Current().xz() - a.Position.Current().xz();
    const Fixed reach = colliderA.CollisionRadius + colliderB.CollisionRadius;
    if (between.MagnitudeSquared() >= reach * reach || !colliderA.OverlapsInHeight(colliderB)) return;
    // Coinciding centres give no direction to push in, so such a pair stays as it is.
    if (between == FixedVec2::Zero) return;

    const FixedVec2 normal = between.Normalized();
    const FixedVec3 direction(normal.x, Fixed::Zero, normal.y);
    const Fixed penetration = reach - between.Magnitude();
    // If one of them cannot move, the other takes the whole push. PushNeighbours has already
    // dropped pairs where neither can.
    Fixed shareA = colliderA.Immoveable ? Fixed::Zero : Fixed::One;
    Fixed shareB = Fixed::One - shareA;
    if (!colliderA.Immoveable && !colliderB.Immoveable) {  // the lighter one gives way more
        // Masses 1 and 3 with an overlap of 0.4 give shares of 0.75 and 0.25, so this frame moves
        // them by 0.075 and 0.025. The rest is left to later frames, which spreads the separation
        // out.
        shareA = colliderB.Mass / (colliderA.Mass + colliderB.Mass);
        shareB = colliderA.Mass / (colliderA.Mass + colliderB.Mass);
    }
    constexpr Fixed c_relaxation = Fixed::CreateFromHundredths(25);  // of the overlap, each frame
    a.Position.SetCurrent(a.Position.Current() - direction * ((penetration * shareA) * c_relaxation));
    b.Position.SetCurrent(b.Position.Current() + direction * ((penetration * shareB) * c_relaxation));
}

bool LockstepCollider::OverlapsInHeight(const LockstepCollider& other) const {
    const Fixed base = m_entity->Position.Current().y + CollisionYOfs;
    const Fixed otherBase = other.m_entity->Position.Current().y + other.CollisionYOfs;
    // Touching counts: a base at 1 meets a neighbour that reaches from 0 to 1.
    return otherBase + other.CollisionHeight >= base && otherBase <= base + CollisionHeight;
}

// --- Walls

FixedVec3 LockstepCollider::DoSDFCollisions(FixedVec3 pos) {
    m_envGridSampler.Update(pos);
    const Fixed distance = m_envGridSampler.m_sdfDistance;
    // Squared: whoever stands a whole radius or more beyond the edge is left there.
    if (distance * distance >= m_collisionRadiusSquared) return pos;
    // The normal points into the arena. With a radius of 0.5, a distance of 0.2 gives a push of
    // 0.3, and 0.2 beyond the edge gives 0.7. Only the ground plane is affected; the height stays.
    const FixedVec2 push = m_envGridSampler.m_sdfNormal * (CollisionRadius - distance);
    return pos + FixedVec3(push.x, Fixed::Zero, push.y);
}

FixedVec2 LockstepCollider::GetNearestArenaEdgeFromSDF(Fixed& signedDistance) const {
    signedDistance = m_envGridSampler.m_sdfDistance;
    // Walks back along the normal from the sampled place: at x 3 with a normal along +x and a
    // distance of 0.5, the edge lies at x 2.5.
    return m_envGridSampler.m_samplePos.xz() - m_envGridSampler.m_sdfNormal * signedDistance;
}

bool LockstepCollider::ContainsPoint(FixedVec3 point) const {
    const FixedVec3 place = m_entity->Position.Current();
    if (point.y < place.y || point.y > place.y + CollisionHeight) return false;
    return (point - place).MagnitudeSquaredXZ() <= CollisionRadius * CollisionRadius;
}
