/*
 * Adds to the normal spawn that its end triggers the hero's ability at the place where it started.
 */
#include "game/units/states/spawn_spell_hero.h"

#include "game/units/kinds/hero_unit.h"

void BT_Corvane_SpawnSpellHero::Describe(engine::TypeBuilder<BT_Corvane_SpawnSpellHero>& type) {
    type.Class<BT_Corvane_Spawn>("BT_Corvane_SpawnSpellHero");
}

void BT_Corvane_SpawnSpellHero::OnStarted() {
    BT_Corvane_Spawn::OnStarted();
    // Taken at the start, so that a later shift, such as a snap to the ground, doesn't move the
    // aim.
    m_abilityPos = m_unit->Position.Current();
}

// The timeline stays: it counts in the hash.
void BT_Corvane_SpawnSpellHero::OnEnded() {
    LockstepActionParams here;
    here.m_targetPos = m_abilityPos;
    if (HeroUnit* hero = m_unit->AsHero()) hero->TriggerHeroAbility(here);
}
