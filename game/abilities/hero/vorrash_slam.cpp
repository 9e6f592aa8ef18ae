/*
 * Adds sounds, a ground strike and self-inflicted harm to the phases that HeroAbilityLeapBase
 * steps through. LockstepSimulate compares the phase before and after the base step to time the
 * sounds. OnImpactEvent restores the hero's normal state and deals the damage, and OnCompleted
 * gives back movement.
 */
#include "game/abilities/hero/vorrash_slam.h"

#include <utility>

#include "engine/types/fixed_curve_kind.h"
#include "game/abilities/hero/steps.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/targeting/targeting_component.h"

using namespace HeroAbilitySteps;

void HeroAbilityCompVorrashSlam::Describe(engine::TypeBuilder<HeroAbilityCompVorrashSlam>& type) {
    type.Class<HeroAbilityLeapBase>("HeroAbilityCompVorrashSlam");
    ENGINE_FIELDS(m_targetingComponent);
    // Registered by hand because its name in the data differs from the member's name.
    type.Field("m_horizontalDistanceOverTime", &HeroAbilityCompVorrashSlam::m_horizontalDistOverTime);
    ENGINE_FIELDS(m_ofsBetweenUnitAndTarget, m_knockbackStrength, m_windUpAudio, m_leapAudio, m_landAudio);
}

void HeroAbilityCompVorrashSlam::Init(HeroUnit& hero) {
    HeroAbilityLeapBase::Init(hero);
    m_waitingToPlayAudioInPhase = true;
}

bool HeroAbilityCompVorrashSlam::LockstepSimulate(Fixed timeStep) {
    const LeapPhase phase = m_leapPhase;
    HeroAbilityLeapBase::LockstepSimulate(timeStep);
    if (phase == LeapPhase::Landing) return false;
    // The flag says that the phase changed in the previous step, so a phase is heard in the first
    // step that begins in it. Init sets it, so the first step plays the wind-up; when a step
    // leaves WindUp, the next one plays the leap.
    if (std::exchange(m_waitingToPlayAudioInPhase, m_leapPhase != phase)) {
        const std::string& sound = phase == LeapPhase::WindUp ? m_windUpAudio : m_leapAudio;
        if (!sound.empty()) Present([&](BattleSound& audio) { audio.PlaySoundOn(sound, *m_hero); });
    }
    // Landing sounds in the very step that reaches it; the early return above keeps later steps
    // from repeating it.
    if (m_leapPhase == LeapPhase::Landing) PlaySound(m_landAudio, m_hero->Position.Current());
    return false;
}

void HeroAbilityCompVorrashSlam::OnImpactEvent() {
    // Invincibility ends before HurtItself attacks the hero.
    SetCollisions(*m_hero, true);
    SetInvincible(*m_hero, false);
    m_hero->SetIsTargetable(true);
    // With the hero at x = 5, a leap direction of (1, 0, 0) and an offset of 2, the strike is
    // centred on x = 7.
    StrikeArea(*m_hero, m_hero->Position.Current() + m_leapDir * m_ofsBetweenUnitAndTarget,
               m_hero->GetStatValueAsFixed(UnitStatType::AbilityEffectRadius, Fixed::Zero),
               m_hero->GetStatValueAsFixed(UnitStatType::AbilityDamage, Fixed::Zero), *m_targetingComponent,
               m_knockbackStrength);
    m_hero->TriggerCameraShakeBig();
    HurtItself();
}

void HeroAbilityCompVorrashSlam::HurtItself() {
    LockstepAttackable* health = LockstepAttackable::Of(*m_hero);
    if (!health) return;
    const Fixed harm = m_hero->GetStatValueAsFixed(UnitStatType::SelfHarm, Fixed::Zero);
    health->ApplyAttack(AttackInfo(m_hero, harm, HitFXStyle::Heavy));
}

void HeroAbilityCompVorrashSlam::OnCompleted() {
    SetAllowedToMove(*m_hero, true);
}
