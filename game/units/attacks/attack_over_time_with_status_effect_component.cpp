/*
 * Adds a status effect to each hit, after the base class has handled the damage. Strength is
 * worked out from the attacker at the moment of the hit, not when the attack starts.
 */
#include "game/units/attacks/attack_over_time_with_status_effect_component.h"

#include "game/units/kinds/general_unit.h"
#include "game/units/kinds/unit_tower.h"

void AttackOverTimeWithStatusEffectComponent::Describe(
    engine::TypeBuilder<AttackOverTimeWithStatusEffectComponent>& type) {
    type.Class<AttackOverTimeComponent>("AttackOverTimeWithStatusEffectComponent");
    ENGINE_FIELDS(m_statusEffectType, m_applyStatusEffectToObjectives, m_audioStatusOn, m_audioStatusOff);
}

void AttackOverTimeWithStatusEffectComponent::OnApplyDamage(LockstepEntity& victim) {
    AttackOverTimeComponent::OnApplyDamage(victim);
    UnitBase* const unit = victim.AsUnit();
    if (!unit) return;
    // Generals and towers are the objectives; with the flag off they still go through the base's
    // damage step, but get no effect.
    const bool isObjective = unit->AsGeneral() || dynamic_cast<UnitTower*>(unit);
    if (isObjective && !m_applyStatusEffectToObjectives) return;
    StatusEffectData* const data = StatusEffectCollection::DataForType(m_statusEffectType);
    if (!data) return;
    // The sound ids must be in the data before AddStatusEffect receives it.
    data->SetCustomData("audioOnID", m_audioStatusOn);
    data->SetCustomData("audioOffID", m_audioStatusOff);
    unit->GetStatusEffectManager()->AddStatusEffect(*data, StatusEffectStrength::Of(*m_entity, *data), m_entity);
}
