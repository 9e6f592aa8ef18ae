/*
 * Looks up the data of the chosen effect at the impact and adds it to the hero, who is also its
 * source and the measure of its strength.
 */
#include "game/abilities/hero/self_status_effect.h"

void HeroAbilityCompSelfStatusEffect::Describe(engine::TypeBuilder<HeroAbilityCompSelfStatusEffect>& type) {
    type.Class<HeroAbilityComponentBase>("HeroAbilityCompSelfStatusEffect");
    ENGINE_FIELDS(m_statusEffectType);
}

void HeroAbilityCompSelfStatusEffect::OnImpactEvent() {
    StatusEffectData* data = StatusEffectCollection::DataForType(m_statusEffectType);
    UnitStatusEffects* effects = m_hero->GetStatusEffectManager();
    // Without data for the type, or without an effect manager on the hero, nothing happens.
    if (data && effects) effects->AddStatusEffect(*data, StatusEffectStrength::Of(*m_hero, *data), m_hero);
}
