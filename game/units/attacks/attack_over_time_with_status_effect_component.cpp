#include "game/units/attacks/attack_over_time_with_status_effect_component.h"

#include "game/units/kinds/general_unit.h"
#include "game/units/kinds/unit_tower.h"

void AttackOverTimeWithStatusEffectComponent::Describe(
    engine::TypeBuilder<AttackOverTimeWithStatusEffectComponent>& type) {
    using Self = AttackOverTimeWithStatusEffectComponent;
    type.Class<AttackOverTimeComponent>("AttackOverTimeWithStatusEffectComponent");
    type.Field("m_statusEffectType", &Self::m_statusEffectType);
    type.Field("m_applyStatusEffectToObjectives", &Self::m_applyStatusEffectToObjectives);
    type.Field("m_audioStatusOn", &Self::m_audioStatusOn);
    type.Field("m_audioStatusOff", &Self::m_audioStatusOff);
}

void AttackOverTimeWithStatusEffectComponent::OnApplyDamage(LockstepEntity& victim) {
    AttackOverTimeComponent::OnApplyDamage(victim);
    UnitBase* const unit = victim.AsUnit();
    if (!unit) return;
    const bool isObjective = unit->AsGeneral() || dynamic_cast<UnitTower*>(unit);
    if (isObjective && !m_applyStatusEffectToObjectives) return;
    StatusEffectData* const data = StatusEffectCollection::DataForType(m_statusEffectType);
    if (!data) return;
    data->SetCustomData("audioOnID", m_audioStatusOn);
    data->SetCustomData("audioOffID", m_audioStatusOff);
    unit->GetStatusEffectManager()->AddStatusEffect(*data, StatusEffectStrength::Of(*m_entity, *data), m_entity);
}
