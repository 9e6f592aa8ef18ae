#pragma once

#include <vector>

#include "game/sim/entities/entity.h"
#include "game/sim/grid/env_grid.h"

class SpatialHashGrid;

// The cylinder that an entity fills. Once a frame, after all have moved, overlapping ones push each other apart and
// those that touch a wall are set back.
class LockstepCollider : public EntityCollider {
public:
    static void Describe(engine::TypeBuilder<LockstepCollider>& type);
    LockstepCollider();
    static LockstepCollider* Of(const LockstepEntity& entity) {
        return static_cast<LockstepCollider*>(entity.Collider());
    }

    void Init(LockstepEntity& entity) override;

    // The frame's collision step. Both sums stay 0: the pushes reach the frame's hash through the positions.
    static void ResolveCollisions(const std::vector<LockstepEntity*>& entities, std::int32_t& entityCollisionSyncHash,
                                  std::int32_t& edgeCollisionSyncHash);

    FixedVec3 DoSDFCollisions(FixedVec3 pos);  // `pos`, set back from the wall that it touches
    // These tell of the place that was sampled last.
    FixedVec2 GetNearestArenaEdgeFromSDF(Fixed& signedDistance) const;  // positive inside the arena
    const EnvGrid::Sampler& ArenaSample() const { return m_envGridSampler; }
    Fixed GroundHeight() const override { return m_envGridSampler.m_height; }
    bool ContainsPoint(FixedVec3 point) const;

    bool EnableUnitCollisions() const { return m_enableUnitCollisions; }
    void SetEnableUnitCollisions(bool enable) { m_enableUnitCollisions = enable; }
    bool EnableArenaEdgeCollisions() const { return m_enableArenaEdgeCollisions; }
    void SetEnableArenaEdgeCollisions(bool enable) { m_enableArenaEdgeCollisions = enable; }

    bool InheritSizeFromAttackable = true;
    Fixed CollisionHeight = Fixed::One;
    Fixed CollisionYOfs;  // of its base, above the entity's position
    Fixed Mass = Fixed::One;
    bool Immoveable = false;

private:
    static void PushNeighbours(LockstepEntity& entity, SpatialHashGrid& grid);
    static void PushApart(LockstepEntity& a, LockstepEntity& b);
    bool OverlapsInHeight(const LockstepCollider& other) const;

    EnvGrid::Sampler m_envGridSampler{nullptr};
    LockstepEntity* m_entity = nullptr;
    Fixed m_collisionRadiusSquared;
    bool m_enableArenaEdgeCollisions = true;
    bool m_enableUnitCollisions = true;
};
