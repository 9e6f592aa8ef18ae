/*
 * Pools the bullets of a match. A launch reuses an inactive bullet or appends one, each lockstep
 * step moves them and each update draws them. Bullets leave the pool only together, in Init, so
 * between two calls of it the pool is as large as the most that were in flight at once.
 */
#include "game/units/projectiles/bullet_manager.h"

#include <algorithm>

#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_manager.h"
#include "game/units/spawning/gameplay_space.h"

void BulletManager::Describe(engine::TypeBuilder<BulletManager>& type) {
    type.Class<LockstepEntity>("BulletManager");
}

BulletManager* BulletManager::OfMatch() {
    LockstepEntityManager* entities = LockstepManager::CurrentEntityManager();
    if (!entities) return nullptr;
    const auto& managers = entities->GetEntitiesOfType(engine::TypeInfo::Of<BulletManager>());
    return managers.empty() ? nullptr : static_cast<BulletManager*>(managers.front());
}

void BulletManager::OnStarted() {
    // One that was spawned is known already.
    if (LockstepManager::CurrentEntityManager()) RegisterWithEntityManager(nullptr, FixedVec3());
}

void BulletManager::Init(LockstepEntity* parent, FixedVec3 target) {
    LockstepEntity::Init(parent, target);
    m_bullets.clear();
}

void BulletManager::Launch(BulletDef& def, EntityFaction /*ownerFaction*/, LockstepEntity& shooterEntity,
                           FixedVec3 launchPosLocal, LockstepEntity& trackedEntity, FixedVec3 targetPosLocal,
                           const AttackInfo& bulletAttackInfo) {
    Bullet& bullet = TakeFreeBullet();
    // A reused bullet still holds the attack of its last shot, which has to be replaced before it
    // can hit.
    bullet.PendingAttack = bulletAttackInfo;
    bullet.Launch(def, shooterEntity, launchPosLocal, trackedEntity, targetPosLocal);
}

void BulletManager::Launch(BulletDef& def, EntityFaction /*ownerFaction*/, LockstepEntity& shooterEntity,
                           FixedVec3 launchPosLocal, FixedVec3 targetPosWorld, const AttackInfo& bulletAttackInfo) {
    Bullet& bullet = TakeFreeBullet();
    bullet.PendingAttack = bulletAttackInfo;
    bullet.Launch(def, shooterEntity, launchPosLocal, targetPosWorld);
}

Bullet& BulletManager::TakeFreeBullet() {
    const auto free = std::find_if(m_bullets.begin(), m_bullets.end(), [](const Bullet& b) { return !b.IsActive(); });
    // Appending to a deque leaves references to its elements valid, so a bullet may cause a launch
    // from within its own Simulate.
    return free != m_bullets.end() ? *free : m_bullets.emplace_back();
}

void BulletManager::LockstepSimulate(Fixed timeStep) {
    LockstepEntity::LockstepSimulate(timeStep);
    // By index, since appending invalidates iterators. With three bullets in flight, one launched
    // by a hit of the second is appended as the fourth and moves in this same pass, whereas one
    // that reuses the second's place waits for the next.
    for (std::size_t i = 0; i < m_bullets.size(); ++i) m_bullets[i].Simulate(timeStep);
}

void BulletManager::OnUpdate() {
    const engine::Matrix4 gameplayToWorld = GameplayToWorldMatrix();
    for (const Bullet& bullet : m_bullets) bullet.Render(gameplayToWorld);
}
