/*
 * Adds healing to the spawning ability: an animation event sets a rate from what the hero lacks at
 * that moment, and the simulation applies it step by step.
 */
#include "game/abilities/hero/summons/spawn_and_self_heal.h"

#include "game/abilities/hero/steps.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/hero_unit.h"

void HeroAbilityCompSpawnAndSelfHeal::Describe(engine::TypeBuilder<HeroAbilityCompSpawnAndSelfHeal>& type) {
    type.Class<HeroAbilityCompSpawn>("HeroAbilityCompSpawnAndSelfHeal");
    ENGINE_FIELDS(m_healDuration);
}

void HeroAbilityCompSpawnAndSelfHeal::Init(HeroUnit& hero) {
    HeroAbilityCompSpawn::Init(hero);
    // A rate left from an earlier use would heal from the first step on.
    m_healRate = Fixed::Zero;
}

void HeroAbilityCompSpawnAndSelfHeal::OnTriggerEvent(std::string_view id) {
    HeroAbilityCompSpawn::OnTriggerEvent(id);
    const LockstepAttackable* health = LockstepAttackable::Of(*m_hero);
    if (id != "heal" || !health) return;
    const Fixed lacking = Fixed(health->InitialHP()) - health->CurrentHP();
    if (m_healDuration > 0) {
        // A hero that lacks 300 with a duration of 5 gets 60 each second. The rate isn't worked
        // out again on later steps, so damage taken meanwhile doesn't change it.
        m_healRate = lacking / m_healDuration;
    } else {
        HeroAbilitySteps::HealHero(*m_hero, lacking);
    }
}

bool HeroAbilityCompSpawnAndSelfHeal::LockstepSimulate(Fixed timeStep) {
    const Fixed heal = timeStep * m_healRate;
    if (heal > 0) HeroAbilitySteps::HealHero(*m_hero, heal);
    return false;  // it ends with its animation
}
