/*
 * Runs an area attack on a clock that LockstepSimulate advances. Once it passes m_summonVfxTime an
 * effect plays at the hero, and once it passes m_damageTime Strike hits the units around the
 * target point. Two flags keep each of these to one firing per use, and the ability ends when the
 * clock reaches the hero's ability duration.
 */
#include "game/abilities/hero/attack_aoe.h"

#include "game/abilities/hero/steps.h"
#include "game/abilities/status/apply_aoe.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/targeting/targeting_component.h"

void HeroAbilityCompAttackAOE::Describe(engine::TypeBuilder<HeroAbilityCompAttackAOE>& type) {
    type.Class<HeroAbilityComponentBase>("HeroAbilityCompAttackAOE");
    ENGINE_FIELDS(m_targetingComponent, m_knockbackStrength, m_statusEffectApply, m_damageTime, m_summonVfxTime,
                  m_effectID, m_groundSmashVfx);
}

// Clears the clock and both flags; without that a second use would neither play the effect nor
// strike.
void HeroAbilityCompAttackAOE::Init(HeroUnit& hero) {
    HeroAbilityComponentBase::Init(hero);
    m_progressTimer = Fixed::Zero;
    m_abilityTotalTime = hero.GetAbilityDuration();
    m_summonVFXPerformed = false;
    m_damagePerformed = false;
}

bool HeroAbilityCompAttackAOE::LockstepSimulate(Fixed timeStep) {
    m_progressTimer = m_progressTimer + timeStep;
    if (!m_summonVFXPerformed && m_progressTimer > m_summonVfxTime) {
        m_summonVFXPerformed = true;
        HeroAbilitySteps::PlayEffectGroup(*m_hero, m_effectID, m_hero->Position.Current());
    }
    // The test is strict: with m_damageTime 0.5 and steps of 0.25 the clock reads 0.25, 0.5, 0.75,
    // and the strike falls on the third step.
    if (!m_damagePerformed && m_progressTimer > m_damageTime) {
        m_damagePerformed = true;
        Strike();
    }
    return m_progressTimer >= m_abilityTotalTime;
}

void HeroAbilityCompAttackAOE::Strike() {
    const FixedVec3 centre = m_hero->GetAbilityParams().m_targetPos;
    HeroAbilitySteps::ShowEffect(m_groundSmashVfx, centre);
    const Fixed damage = m_hero->GetStatValueAsFixed(UnitStatType::AbilityDamage, Fixed(20));
    const Fixed radius = m_hero->GetStatValueAsFixed(UnitStatType::AbilityEffectRadius, Fixed(5));
    const std::vector<LockstepEntity*> victims =
        HeroAbilitySteps::StrikeArea(*m_hero, centre, radius, damage, *m_targetingComponent, m_knockbackStrength);
    // Takes the list that StrikeArea returned, so the effect goes to the units of this strike
    // without a second search.
    if (m_statusEffectApply) m_statusEffectApply->ApplyStatusEffectToList(victims, *m_hero);
    m_hero->TriggerCameraShakeBig();
    FlagAbilityEffectStarted();
}
