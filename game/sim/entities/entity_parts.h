#pragma once

#include <optional>
#include <string>

#include "engine/fixed/fixed.h"
#include "engine/fixed/fixed_vector.h"
#include "engine/objects/component.h"
#include "game/player/catalogue/unit_stat_type.h"
#include "game/player/catalogue/unit_stats_info.h"

class LockstepEntity;

// What an entity carries, as far as the simulation's core reads it: plain fields for the queries of every frame, a few
// operations for the entity's own life. The units subsystem derives the real parts from these.

// Health and size (LockstepAttackable).
class EntityHealth : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<EntityHealth>& type);

    virtual void Init(LockstepEntity& /*entity*/) {}
    virtual void Deinit() {}
    virtual engine::Vec3 BlobShadowWorldPos(int /*id*/) const { return {}; }

    Fixed CollisionRadius;
    Fixed CollisionHeight;
    Fixed AttackableRadius;
    Fixed m_initialHP;
    Fixed m_currentHP;
    bool IsDead = false;
};

// Takes part in collisions (LockstepCollider).
class EntityCollider : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<EntityCollider>& type);

    virtual void Init(LockstepEntity& /*entity*/) {}
    virtual Fixed GroundHeight() const { return Fixed(); }  // last sampled under the entity

    Fixed CollisionRadius;
};

// The level-dependent numbers of one entity (UnitStats).
class EntityStats {
public:
    virtual ~EntityStats() = default;
    virtual UnitStatsInfoPtr GetStatsInfo() const { return nullptr; }  // none: every stat is absent
    // Nothing when neither the stats nor `fallback` know it: absent and 0 differ.
    virtual std::optional<Fixed> GetStatValue(UnitStatType type, const LockstepEntity& entity,
                                              std::optional<Fixed> fallback) const = 0;
};
