/*
 * Deals the general's ability damage once in each use to the attackables of all factions that the
 * general targets. Init rearms the flag, the first simulated step strikes, and later steps only
 * let the base class run the clock until the use ends.
 */
#include "game/abilities/general/attack_arena.h"

#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/attacks/attack_info.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/general_unit.h"

void GeneralAbilityCompAttackArena::Describe(engine::TypeBuilder<GeneralAbilityCompAttackArena>& type) {
    type.Class<GeneralAbilityComp_Base>("GeneralAbilityCompAttackArena");
    ENGINE_FIELDS(m_vfxs);
}

void GeneralAbilityCompAttackArena::Init(HeroUnit& general) {
    GeneralAbilityComp_Base::Init(general);
    m_damagePerformed = false;
}

bool GeneralAbilityCompAttackArena::LockstepSimulate(Fixed timeStep) {
    // The strike comes before the base class decides whether the use is over, so even a use with
    // no duration strikes in its only step.
    if (!m_damagePerformed) Strike();
    return GeneralAbilityComp_Base::LockstepSimulate(timeStep);
}

void GeneralAbilityCompAttackArena::Strike() {
    m_damagePerformed = true;
    Present([&] {
        for (const engine::Ref<engine::ParticleSystem>& effect : m_vfxs) {
            if (effect) effect->Play();
        }
    });
    m_general->TriggerCameraShakeBig();
    // One attack serves for all targets, so distance changes nothing about the damage.
    const AttackInfo strike(m_general, m_general->AbilityDamage(), HitFXStyle::Normal);
    for (LockstepEntity* enemy : m_general->EntityManager()->GetAllAttackables(m_general->TargetFactions())) {
        LockstepAttackable::Of(*enemy)->ApplyAttack(strike);
    }
}
