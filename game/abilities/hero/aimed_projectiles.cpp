/*
 * Fires a fan of projectiles at set times during an attack animation. Init fixes the direction
 * from the hero to the target position; LockstepSimulate turns the hero towards it, fires each
 * shot whose time has passed, and ends the use when the animation length is reached.
 */
#include "game/abilities/hero/aimed_projectiles.h"

#include "game/sim/entities/entity_manager.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/projectiles/projectile_unit.h"

void HeroAbilityCompAimedProjectiles::ShotDef::Describe(engine::TypeBuilder<ShotDef>& type) {
    type.Record("ShotDef");
    ENGINE_FIELDS(m_angleInDegrees, m_fireTime);
}

void HeroAbilityCompAimedProjectiles::Describe(engine::TypeBuilder<HeroAbilityCompAimedProjectiles>& type) {
    type.Class<HeroAbilityComponentBase>("HeroAbilityCompAimedProjectiles");
    ENGINE_FIELDS(m_attackAnimLength, m_shots, m_shootPos, m_projectileUnitID, m_turnToFaceRate);
}

void HeroAbilityCompAimedProjectiles::Init(HeroUnit& hero) {
    HeroAbilityComponentBase::Init(hero);
    m_animTimer = Fixed::Zero;
    // The shots outlive a use, so their flags must be reset or nothing would fire the second time.
    for (ShotDef& shot : m_shots) shot.m_hasShot = false;
    m_targetDir = hero.GetAbilityParams().m_targetPos - hero.Position.Current();
    FlagAbilityEffectStarted();
}

bool HeroAbilityCompAimedProjectiles::LockstepSimulate(Fixed timeStep) {
    m_animTimer = m_animTimer + timeStep;
    // Each step closes a fraction of the remaining angle: a rate of 5 with a step of 0.1 covers
    // half of it.
    m_hero->Orientation.SetCurrent(
        Fixed::LerpAngle(m_hero->Orientation.Current(), m_targetDir.ToXZAngle(), m_turnToFaceRate * timeStep));
    for (ShotDef& shot : m_shots) {
        if (shot.m_hasShot || shot.m_fireTime >= m_animTimer) continue;
        shot.m_hasShot = true;
        Fire(shot);
    }
    return m_animTimer >= m_attackAnimLength;
}

void HeroAbilityCompAimedProjectiles::Fire(const ShotDef& shot) {
    // Only the muzzle turns with the hero.
    const FixedVec3 forwards = m_hero->Orientation.Forwards2D();
    const FixedVec3 muzzle =
        m_hero->Position.Current() + FixedVec3(m_shootPos.x * forwards.x, m_shootPos.y, m_shootPos.z * forwards.z);
    LockstepEntity* spawned = m_hero->EntityManager()->SpawnUnit(m_projectileUnitID, m_hero, muzzle);
    auto* projectile = dynamic_cast<ProjectileUnit*>(spawned);
    if (!projectile) return;
    // Aims from the direction fixed in Init, so a hero who is still turning does not bend the fan.
    projectile->SetTarget(
        FixedVec3::FromXZAngle(m_targetDir.ToXZAngle() + Fixed::CreateFromDegrees(shot.m_angleInDegrees)));
}
