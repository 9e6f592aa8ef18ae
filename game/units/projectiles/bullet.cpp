/*
 * Carries one shot from launch to its end. A launch fills the flight state, then each Simulate
 * steers, moves, looks for a body at the new place and at last checks whether the bullet still
 * nears its aim. A hit or a growing distance makes it inactive, which also frees it for reuse. A
 * tracked entity moves the aim and so the direction; for other shots both stay as launched.
 */
#include "game/units/projectiles/bullet.h"

#include <algorithm>

#include "engine/shown/models/frame_draws.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/movement/lockstep_collider.h"

void Bullet::Launch(BulletDef& def, LockstepEntity& shooter, FixedVec3 launchPosLocal, FixedVec3 targetPosGlobal) {
    m_Def = def;
    m_shooterEntity = shooter;
    m_targetFactions = shooter.TargetFactions();
    m_trackedEntity.Clear();
    m_vPos.Init(shooter.Position.Current() + launchPosLocal);
    m_targetPosRoot = targetPosGlobal;
    // Needs the start and the aim set above, as WayToTarget is the difference of the two.
    m_vDir = WayToTarget().Normalized();
    m_fDistTravelled = Fixed::Zero;
    m_distanceSqrFromTargetPos = WayToTarget().MagnitudeSquared();
    m_state = State::Active;

    if (def.Sound.empty()) return;
    Present([&](BattleSound& sound) { sound.PlaySound(def.Sound, m_vPos.Current().ToVector3()); });
}

void Bullet::Launch(BulletDef& def, LockstepEntity& shooter, FixedVec3 launchPosLocal, LockstepEntity& trackedEntity,
                    FixedVec3 targetPosLocal) {
    // This clears the tracked entity, so the handle can only be set after it.
    Launch(def, shooter, launchPosLocal, trackedEntity.Position.Current() + targetPosLocal);
    m_trackedEntity = trackedEntity;
    m_targetPosRootOffset = targetPosLocal;
}

void Bullet::Simulate(Fixed timeStep) {
    if (!IsActive()) return;
    m_vPos.BeforeSimulate();
    Steer();
    m_vPos.SetCurrent(m_vPos.Current() + m_vDir * m_Def->Speed * timeStep);
    m_fDistTravelled = m_fDistTravelled + m_Def->Speed * timeStep;

    // Looked for before the distance check, so a body reached in the very step that passes the aim
    // is still hit.
    if (LockstepEntity* victim = FindWhomItHits()) return Strike(*victim);

    const Fixed distanceSquared = WayToTarget().MagnitudeSquared();
    // Flying 0.3 a step at an aim 1 away leaves 0.7, 0.4, 0.1, then 0.2: the square grows from
    // 0.01 to 0.04 and the flight ends.
    if (distanceSquared > m_distanceSqrFromTargetPos) m_state = State::Inactive;  // past it
    m_distanceSqrFromTargetPos = distanceSquared;
}

void Bullet::Steer() {
    const LockstepEntity* target = m_trackedEntity.Get();
    // Once the target is gone, aim and direction stay as they last were.
    if (!target) return;
    m_targetPosRoot = target->Position.Current() + m_targetPosRootOffset;
    const FixedVec3 way = WayToTarget();
    // Exactly on the aim there is no direction to take, so the last one is kept.
    if (way != FixedVec3()) m_vDir = way.Normalized();
}

LockstepEntity* Bullet::FindWhomItHits() const {
    // With its target gone, a tracking bullet hits nobody and just flies out to the last aim.
    if (IsTracking()) {
        LockstepEntity* target = m_trackedEntity.Get();
        return target && Touches(*target) ? target : nullptr;
    }
    for (LockstepEntity* entity : LockstepManager::Instance()->EntityManager()->GetEntities()) {
        if (m_shooterEntity != entity && Touches(*entity)) return entity;
    }
    return nullptr;
}

bool Bullet::Touches(const LockstepEntity& entity) const {
    return m_targetFactions.Contains(entity.Faction()) && entity.HasCollider() &&
           LockstepCollider::Of(entity)->ContainsPoint(m_vPos.Current());
}

void Bullet::Strike(LockstepEntity& victim) {
    // Freed before the attack is applied, so a shot fired in answer can use it. A victim that
    // cannot be attacked stops the bullet all the same.
    m_state = State::Inactive;
    if (!victim.IsAttackable()) return;
    // Whoever answers the hit with a shot may take this very bullet.
    const AttackInfo attack = PendingAttack;
    LockstepAttackable::Of(victim)->ApplyAttack(attack);
}

float Bullet::DrawnLength() const {
    // Grows out of the muzzle at half the way flown: with a length of 2 it is 0.5 long after 1,
    // and full after 4.
    return std::min(m_Def->Length, m_fDistTravelled.FloatValue() * 0.5f);
}

void Bullet::Render(const engine::Matrix4& gameplayToWorld) const {
    if (!IsActive() || m_Def->RenderType != BulletDefRenderType::Mesh) return;
    const engine::Quat rotation = engine::Quat::LookRotation(m_vDir.ToVector3());
    const engine::Vec3 scale{m_Def->Width, m_Def->Width, -DrawnLength()};  // it lies behind its head
    const engine::Matrix4 placement = engine::Matrix4::TRS(m_vPos.Interpolated(), rotation, scale);
    engine::DrawThisFrame(m_Def->RenderMesh, m_Def->RenderMtl, gameplayToWorld * placement);
}
