/*
 * Damages the victims of a blast by a share of their initial health, and after each simulation
 * step offers the units already hit to a view that can draw beams to them. The share comes from
 * the caster's ability damage stat, read once in InitEffect.
 */
#include "game/abilities/spells/named/harvest_of_spirits_lifedrain.h"

#include "game/abilities/spells/named/harvest_of_spirits_view.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/health/lockstep_attackable.h"

void HarvestOfSpirits_Lifedrain::Describe(engine::TypeBuilder<HarvestOfSpirits_Lifedrain>& type) {
    type.Class<SpellEffect_Blast>("HarvestOfSpirits_Lifedrain");
}

void HarvestOfSpirits_Lifedrain::InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) {
    SpellEffect_Blast::InitEffect(entity, unitDef);
    m_damagePercentage = entity.GetStatValueAsFixed(UnitStatType::AbilityDamage);
    m_effectView = GetComponent<HarvestOfSpirits_View>();
}

void HarvestOfSpirits_Lifedrain::LockstepSimulate(Fixed timeStep) {
    SpellEffect_Blast::LockstepSimulate(timeStep);
    if (!m_effectView) return;
    Present([&] { m_effectView->ProcessVictims(m_entity->Parent(), m_alreadyHitEnts); });
}

void HarvestOfSpirits_Lifedrain::ApplyBlast(const std::vector<LockstepEntity*>& victims) {
    HitOptions hit;
    hit.knockback = m_knockbackStrength;
    hit.damageOriginPos = m_entity->Position.Current();
    for (LockstepEntity* victim : victims) {
        // Counted from the initial health and not from what is left: a share of 0.25 takes 200
        // from a unit that began with 800, however hurt it is by now.
        hit.customDamageAmount = Fixed(LockstepAttackable::Of(*victim)->InitialHP()) * m_damagePercentage;
        m_attackComponent->ApplyDamageTo(victim, hit);
    }
}
