/*
 * Heals the hero by an amount read from its stats at the start: at once on the impact if no
 * duration is set, otherwise at a rate that the simulation applies step by step.
 */
#include "game/abilities/hero/self_heal.h"

#include <utility>

#include "game/abilities/hero/steps.h"

void HeroAbilityCompSelfHeal::Describe(engine::TypeBuilder<HeroAbilityCompSelfHeal>& type) {
    type.Class<HeroAbilityComponentBase>("HeroAbilityCompSelfHeal");
    ENGINE_FIELDS(m_healDuration);
}

void HeroAbilityCompSelfHeal::Init(HeroUnit& hero) {
    HeroAbilityComponentBase::Init(hero);
    m_amountToHeal = hero.GetStatValueAsFixed(UnitStatType::AbilityHealingAmount, Fixed::Zero);
    m_healRate = Fixed::Zero;
    m_healTimer = Fixed::Zero;
}

void HeroAbilityCompSelfHeal::OnImpactEvent() {
    if (m_healDuration > 0) {
        // An amount of 200 over 4 seconds makes 50 each second.
        m_healRate = m_amountToHeal / m_healDuration;
    } else {
        // Taking the amount leaves 0 behind, so a second impact in the same use heals nothing
        // more.
        HeroAbilitySteps::HealHero(*m_hero, std::exchange(m_amountToHeal, Fixed::Zero));
    }
}

bool HeroAbilityCompSelfHeal::LockstepSimulate(Fixed timeStep) {
    if (m_healRate <= 0) return false;
    m_healTimer = m_healTimer + timeStep;
    if (m_healTimer >= m_healDuration) m_healRate = Fixed::Zero;
    HeroAbilitySteps::HealHero(*m_hero, timeStep * m_healRate);
    return false;  // it ends with its animation
}
