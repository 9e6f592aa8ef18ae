/*
 * Fires one shot from the orb nearest to the target instead of from a fixed muzzle. The strike
 * needs a live target within the cancel radius and at least one orb; otherwise nothing is spawned.
 * The spawned unit then gets its target by its kind.
 */
#include "game/units/attacks/attack_over_time_component_thaloq_skyweaver.h"

#include "game/sim/entities/lockstep_animation.h"
#include "game/sim/host/match_host.h"
#include "game/units/attacks/rotating_orbs_component.h"
#include "game/units/projectiles/beam_projectile_unit.h"
#include "game/units/projectiles/projectile_unit.h"

void AttackOverTimeComponent_ThaloqSkyweaver::Describe(
    engine::TypeBuilder<AttackOverTimeComponent_ThaloqSkyweaver>& type) {
    type.Class<AttackOverTimeComponent>("AttackOverTimeComponent_ThaloqSkyweaver");
    ENGINE_FIELDS(m_rotatingOrbs);
}

void AttackOverTimeComponent_ThaloqSkyweaver::AttackTargetAttackable() {
    LockstepEntity* const target = GetUnitUnderAttack();
    if (!target || !IsTargetInsideCancelRadius()) return;
    LockstepAnimation* const orb = m_rotatingOrbs->GetClosestOrb(target->Position.Current());
    if (!orb) return;
    // With the unit at (10, 0, 5) and the orb at (0, 2, 3), the shot leaves from (10, 2, 8).
    const FixedVec3 muzzle = m_entity->Position.Current() + orb->Position.Current();  // orbs are placed from the unit
    LockstepEntity* const shot = UnitSource::Get().SpawnUnit(m_projectileUnitID, m_entity, muzzle,
                                                             EntitySpawnType::Default, -1, nullptr, nullptr);
    if (auto* const projectile = dynamic_cast<ProjectileUnit*>(shot)) {
        projectile->SetTarget(*target);
    } else if (auto* const beam = dynamic_cast<BeamProjectileUnit*>(shot)) {
        // A beam also gets the orb's transform, as the orb goes on circling after the strike.
        beam->SetTarget(&orb->TargetTransform(), *target);
    }
}
