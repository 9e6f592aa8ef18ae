/*
 * Passes status effects on to a unit's own manager, and does nothing for entities that aren't
 * units. It keeps no record of whom it affected; derived classes that want to take an effect back
 * must remember their targets themselves.
 */
#include "game/abilities/effects/status_effect.h"

#include "game/units/kinds/unit_base.h"

void SpellEffect_StatusEffect::Describe(engine::TypeBuilder<SpellEffect_StatusEffect>& type) {
    type.Class<SpellEffect>("SpellEffect_StatusEffect");
    ENGINE_FIELDS(m_showVFX);
}

void SpellEffect_StatusEffect::Apply(LockstepEntity& target, StatusEffectData& data,
                                     const StatusEffectStrength& strength, LockstepEntity* source) const {
    UnitBase* const unit = target.AsUnit();
    if (!unit) return;
    unit->GetStatusEffectManager()->AddStatusEffect(data, strength.damage, strength.duration, strength.tickRate,
                                                    m_showVFX, source);
}

void SpellEffect_StatusEffect::Remove(const EntityHandle& target, StatusEffectType type) const {
    // The handle may have outlived its entity, so it is tested before use.
    UnitBase* const unit = target ? target->AsUnit() : nullptr;
    // The spell's entity is named as the source here, so an effect meant to be removed later
    // should be applied with that same entity.
    if (unit) unit->GetStatusEffectManager()->RemoveStatusEffect(type, *m_entity);
}
