/*
 * Hurts one group of units and heals another around the same target point. Nothing is timed here:
 * the work hangs on OnImpactEvent, which strikes first and then passes the same centre and radius
 * to Heal. An animation with several impacts repeats both halves each time.
 */
#include "game/abilities/hero/damage_and_heal_aoe.h"

#include "game/abilities/hero/steps.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/targeting/targeting_component.h"

void HeroAbilityCompDamageAndHealAOE::Describe(engine::TypeBuilder<HeroAbilityCompDamageAndHealAOE>& type) {
    type.Class<HeroAbilityComponentBase>("HeroAbilityCompDamageAndHealAOE");
    ENGINE_FIELDS(m_damageTargetingComponent, m_healTargetingComponent, m_knockbackStrength, m_healSelf,
                  m_unitDamageVFX, m_unitHealVFX);
}

// The effect counts as started from the beginning of the ability, not from the first impact.
void HeroAbilityCompDamageAndHealAOE::Init(HeroUnit& hero) {
    HeroAbilityComponentBase::Init(hero);
    FlagAbilityEffectStarted();
}

// Reads the stats at each impact, so a change between two impacts counts for the later one.
void HeroAbilityCompDamageAndHealAOE::OnImpactEvent() {
    const FixedVec3 centre = m_hero->GetAbilityParams().m_targetPos;
    const Fixed radius = m_hero->GetStatValueAsFixed(UnitStatType::AbilityEffectRadius, Fixed(5));
    const Fixed damage = m_hero->GetStatValueAsFixed(UnitStatType::AbilityDamage, Fixed(20));
    for (const LockstepEntity* victim : HeroAbilitySteps::StrikeArea(
             *m_hero, centre, radius, damage, *m_damageTargetingComponent, m_knockbackStrength)) {
        HeroAbilitySteps::ShowEffect(m_unitDamageVFX, victim->Position.Current());
    }
    Heal(centre, radius);
}

void HeroAbilityCompDamageAndHealAOE::Heal(FixedVec3 centre, Fixed radius) {
    const Fixed amount = m_hero->GetStatValueAsFixed(UnitStatType::AbilityHealingAmount, Fixed(20));
    std::vector<LockstepEntity*> healed =
        HeroAbilitySteps::FindAround(*m_hero, centre, radius, *m_healTargetingComponent);
    // The hero is added whatever its distance from the centre, so it is healed even when it aims
    // far away.
    if (m_healSelf) healed.push_back(m_hero);
    for (LockstepEntity* friendly : healed) {
        LockstepAttackable* health = LockstepAttackable::Of(*friendly);
        // An entity without a LockstepAttackable gets neither the healing nor the effect.
        if (!health) continue;
        health->ApplyHeal(m_hero, amount);
        HeroAbilitySteps::ShowEffect(m_unitHealVFX, friendly->Position.Current());
    }
}
