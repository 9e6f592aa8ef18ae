/*
 * Provides a started match with one shared template that carries a test entity, health and a
 * collider, from which Place() spawns bodies for the local player. BodiesTest wraps such a match,
 * or another match type, in a test fixture.
 */
#pragma once

#include "engine/base/reset.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/movement/lockstep_collider.h"
#include "tests/game/sim/test_match.h"

// An arena for entities that only have a body: health 100, radius 1, height 2. Change the template before placing.
class Bodies : public TestMatch {
public:
    Bodies() : body(engine::ObjectLife::NewOwnTemplate("body")) {
        entity = &Add<TestEntity>();
        health = &Add<LockstepAttackable>();
        collider = &Add<LockstepCollider>();
        health->CollisionRadius = Fixed::One;
        health->CollisionHeight = Fixed(2);
        Start();
    }

    // Mind the order of the parameters: height comes last, so Place(0, 5) puts a body on the
    // ground at z 5.
    LockstepEntity& Place(Fixed x, Fixed z = {}, Fixed y = {}) {
        LockstepEntity& placed =
            Entities().SpawnInternal(body, nullptr, FixedVec3(x, y, z), EntitySpawnType::Default,
                                     [this](LockstepEntity& spawned) { spawned.SetPlayer(&local); });
        HealthOf(placed).SetInitialHealth(Fixed(100), true);
        return placed;
    }
    static LockstepAttackable& HealthOf(LockstepEntity& placed) { return *LockstepAttackable::Of(placed); }
    static LockstepCollider& ColliderOf(LockstepEntity& placed) { return *LockstepCollider::Of(placed); }

    engine::SceneObject& body;
    TestEntity* entity;
    // Like its neighbours, this belongs to the template; HealthOf() and ColliderOf() reach the
    // components of a body already placed.
    LockstepAttackable* health;
    LockstepCollider* collider;

private:
    template <class T>
    T& Add() {
        return static_cast<T&>(engine::ObjectLife::AddTemplateComponent(body, engine::TypeInfo::Of<T>()));
    }
};

template <class Match>
class BodiesTest : public testing::Test {
protected:
    ~BodiesTest() override { engine::ResetProcess(); }
    Match match;
};
