#pragma once

#include <deque>

#include "game/sim/entities/entity.h"
#include "game/units/projectiles/bullet.h"

// The bullets of a match, stepped and drawn by one entity of the arena.
class BulletManager : public LockstepEntity {
public:
    static void Describe(engine::TypeBuilder<BulletManager>& type);

    static BulletManager* OfMatch();  // none while the arena has none

    // After a moving target: `targetPosLocal` is where on it to aim.
    void Launch(BulletDef& def, EntityFaction ownerFaction, LockstepEntity& shooterEntity, FixedVec3 launchPosLocal,
                LockstepEntity& trackedEntity, FixedVec3 targetPosLocal, const AttackInfo& bulletAttackInfo);
    // To a fixed point.
    void Launch(BulletDef& def, EntityFaction ownerFaction, LockstepEntity& shooterEntity, FixedVec3 launchPosLocal,
                FixedVec3 targetPosWorld, const AttackInfo& bulletAttackInfo);

    const std::deque<Bullet>& Bullets() const { return m_bullets; }

    void Init(LockstepEntity* parent, FixedVec3 target) override;
    void LockstepSimulate(Fixed timeStep) override;
    void OnStarted() override;
    void OnUpdate() override;

private:
    Bullet& TakeFreeBullet();

    std::deque<Bullet> m_bullets;  // grows during a match, and is reused; a hit may launch further ones
};
