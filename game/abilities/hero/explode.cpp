/*
 * Counts down the ability's duration and then blows the hero up. The damage, the death and the
 * removal all sit in OnCompleted, so nobody is hurt while the countdown runs.
 */
#include "game/abilities/hero/explode.h"

#include "game/abilities/hero/steps.h"
#include "game/sim/entities/entity_manager.h"
#include "game/units/attacks/attack_info.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/hero_unit.h"

void HeroAbilityCompExplode::Describe(engine::TypeBuilder<HeroAbilityCompExplode>& type) {
    type.Class<HeroAbilityComponentBase>("HeroAbilityCompExplode");
}

void HeroAbilityCompExplode::Init(HeroUnit& hero) {
    HeroAbilityComponentBase::Init(hero);
    m_duration = hero.GetAbilityDuration();
}

// With a duration of 1 and steps of 0.25 this returns true on the fourth step, when nothing is
// left.
bool HeroAbilityCompExplode::LockstepSimulate(Fixed timeStep) {
    m_duration = m_duration - timeStep;
    return m_duration <= 0;
}

void HeroAbilityCompExplode::OnCompleted() {
    FlagAbilityEffectStarted();
    const Fixed damage = HeroAbilitySteps::DefinedNumber(*m_hero, "damage", Fixed(300));
    std::vector<LockstepEntity*> victims;
    m_hero->EntityManager()->GetAllAttackablesInsideRadius(
        {.pos = m_hero->Position.Current(),
         .searchRangeOuter = HeroAbilitySteps::DefinedNumber(*m_hero, "range", Fixed(10)),
         .factions = m_hero->TargetFactions()},
        victims);
    for (LockstepEntity* victim : victims) {
        // Relies on the query returning only entities that have a LockstepAttackable.
        LockstepAttackable::Of(*victim)->ApplyAttack(AttackInfo(m_hero, damage, HitFXStyle::Normal));
    }
    // Comes after the hits, because each AttackInfo names the hero as its source. Destroy is last,
    // since OnDeath still needs the hero.
    m_hero->OnDeath();
    m_hero->Destroy();
}
