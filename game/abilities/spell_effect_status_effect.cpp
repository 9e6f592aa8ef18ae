/*
 * Gives derived spell effects the steps for looking up a status effect, putting it on a unit and
 * taking it off again. Targets that are not units are skipped without a word.
 */
#include "game/abilities/spell_effect_status_effect.h"

#include "game/core/module_log.h"
#include "game/units/unit_base.h"

void SpellEffect_StatusEffect::Describe(engine::TypeBuilder<SpellEffect_StatusEffect>& type) {
    type.Class<SpellEffect>("SpellEffect_StatusEffect");
    type.Field("m_showVFX", &SpellEffect_StatusEffect::m_showVFX);
}

// Returns null, after a warning, when there is no data for the type. Apply takes a reference, so
// callers have to check first.
StatusEffectData* SpellEffect_StatusEffect::FindData(StatusEffectType type) const {
    StatusEffectData* const data = StatusEffectCollection::DataForType(type);
    if (!data) {
        QM::ModuleLog::Get("Abilities").Warning("the match has no status effect for \"" + sceneObject().Name() + "\"");
    }
    return data;
}

void SpellEffect_StatusEffect::Apply(LockstepEntity& target, StatusEffectData& data,
                                     const StatusEffectStrength& strength, LockstepEntity* source) const {
    UnitBase* const unit = target.AsUnit();
    if (!unit) return;
    unit->GetStatusEffectManager()->AddStatusEffect(data, strength.damage, strength.duration, strength.tickRate,
                                                    m_showVFX, source);
}

void SpellEffect_StatusEffect::Remove(const EntityHandle& target, StatusEffectType type) const {
    // The handle may be empty by now, so it is tested before use.
    UnitBase* const unit = target ? target->AsUnit() : nullptr;
    if (unit) unit->GetStatusEffectManager()->RemoveStatusEffect(type, *m_entity);
}
