#pragma once

#include "engine/base/math.h"
#include "game/sim/entities/entity_faction.h"
#include "game/sim/entities/entity_handle.h"
#include "game/sim/entities/interpolation.h"
#include "game/units/attacks/attack_info.h"
#include "game/units/projectiles/bullet_def.h"

// A shot too small to be an entity. It flies in straight steps and hits the first body of a targeted faction that
// contains it.
class Bullet {
public:
    enum class State { Active, Inactive };

    // `launchPosLocal` is where it leaves, from the shooter's position.
    void Launch(BulletDef& def, LockstepEntity& shooter, FixedVec3 launchPosLocal, LockstepEntity& trackedEntity,
                FixedVec3 targetPosLocal);
    void Launch(BulletDef& def, LockstepEntity& shooter, FixedVec3 launchPosLocal, FixedVec3 targetPosGlobal);
    void Simulate(Fixed timeStep);
    void Render(const engine::Matrix4& gameplayToWorld) const;

    bool IsActive() const { return m_state == State::Active; }  // otherwise free for the next shot
    FixedVec3 Position() const { return m_vPos.Current(); }
    float DrawnLength() const;

    AttackInfo PendingAttack{nullptr, Fixed(), HitFXStyle::None};  // what a hit does, settled when it was fired

private:
    FixedVec3 WayToTarget() const { return m_targetPosRoot - m_vPos.Current(); }
    bool IsTracking() const { return m_trackedEntity.EntityId() != -1; }  // even after it is gone
    void Steer();
    LockstepEntity* FindWhomItHits() const;
    bool Touches(const LockstepEntity& entity) const;
    void Strike(LockstepEntity& victim);

    State m_state = State::Inactive;
    engine::Ref<BulletDef> m_Def;
    Fixed m_fDistTravelled;
    LockstepPosition m_vPos;
    FixedVec3 m_vDir;
    FixedVec3 m_targetPosRoot;        // where it flies to
    FixedVec3 m_targetPosRootOffset;  // of that point from the tracked entity
    Fixed m_distanceSqrFromTargetPos;
    EntityHandle m_shooterEntity;
    EntityFactionSet m_targetFactions;  // the shooter's when it fired: the bullet may outlive it
    EntityHandle m_trackedEntity;
};
