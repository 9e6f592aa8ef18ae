/*
 * Applies one type of status effect to units and takes it away again. Applying needs the match's
 * data for the effect, from which the strength is worked out; removing needs only the type and the
 * source.
 */
#include "game/units/health/status_effect_apply_base.h"

#include "game/units/kinds/unit_base.h"

void StatusEffectApply_Base::Describe(engine::TypeBuilder<StatusEffectApply_Base>& type) {
    type.Class<ComponentBase>("StatusEffectApply_Base");
    ENGINE_FIELDS(m_statusEffectType);
    type.Operation("ApplyStatusEffect", &StatusEffectApply_Base::ApplyStatusEffect);
}

StatusEffectData* StatusEffectApply_Base::EffectData() const {
    return StatusEffectCollection::DataForType(m_statusEffectType);
}

void StatusEffectApply_Base::ApplyStatusEffectToUnit(LockstepEntity& sourceEntity, UnitBase& targetUnit) const {
    StatusEffectData* const data = EffectData();
    // An effect the match doesn't know is skipped, and the unit stays as it was.
    if (!data) return;
    targetUnit.GetStatusEffectManager()->AddStatusEffect(*data, StatusEffectStrength::Of(sourceEntity, *data),
                                                         &sourceEntity);
}

void StatusEffectApply_Base::RemoveStatusEffect(const LockstepEntity& source,
                                                const std::vector<EntityHandle>& unitsToRemove) const {
    for (const EntityHandle& entity : unitsToRemove) {
        // Empty handles and entities that aren't units are passed over.
        UnitBase* const unit = entity ? entity->AsUnit() : nullptr;
        if (unit) RemoveStatusEffect(source, *unit);
    }
}

void StatusEffectApply_Base::RemoveStatusEffect(const LockstepEntity& source, UnitBase& unitToRemove) const {
    unitToRemove.GetStatusEffectManager()->RemoveStatusEffect(m_statusEffectType, source);
}
