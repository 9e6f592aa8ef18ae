/*
 * Fits the base leap to a wanted time in the air, which a curve gives from the distance, by
 * changing the animation's speed.
 */
#include "game/abilities/hero/moves/leap.h"

#include "engine/types/fixed_curve_kind.h"
#include "game/abilities/hero/steps.h"

void HeroAbilityCompLeap::Describe(engine::TypeBuilder<HeroAbilityCompLeap>& type) {
    type.Class<HeroAbilityLeapBase>("HeroAbilityCompLeap");
    ENGINE_FIELDS(m_horizontalDistOverTime, m_leapDurationFromDistance);
}

// The base goes first: it works out m_relativeDistance and fills in the unscaled durations that
// are replaced here. With 1 second airborne in the animation and 0.5 wanted, the speed is 2, and a
// wind-up of 0.4 takes 0.2.
void HeroAbilityCompLeap::Init(HeroUnit& hero) {
    HeroAbilityLeapBase::Init(hero);
    const Fixed duration = m_leapDurationFromDistance.EvaluateFixed(m_relativeDistance);
    m_animSpeedScale = duration > 0 ? m_airborneTimeInUnscaledAnim / duration : Fixed::One;
    // An airborne time of 0 would give a speed of 0, which the next lines divide by.
    if (m_animSpeedScale <= 0) m_animSpeedScale = Fixed::One;
    m_scaledWindUpDuration = m_windUpTimeInUnscaledAnim / m_animSpeedScale;
    m_scaledLeapDuration = m_airborneTimeInUnscaledAnim / m_animSpeedScale;
}

void HeroAbilityCompLeap::OnCompleted() {
    HeroAbilitySteps::SetInPlay(*m_hero, true);
    HeroAbilitySteps::SetCollisions(*m_hero, true);
}
