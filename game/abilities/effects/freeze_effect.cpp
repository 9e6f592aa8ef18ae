/*
 * Freezes units in the zone during the spell phases chosen in its settings. Each frame
 * LockstepSimulate passes over targets already in m_frozenTargets and hands new ones to Freeze,
 * which works out strength and sounds for them. InitEffect has to run first, as it finds the spell
 * and the freeze data and empties the list.
 */
#include "game/abilities/effects/freeze_effect.h"

#include <algorithm>

#include "game/abilities/spells/aoe_with_transitions.h"
#include "game/units/attacks/attack_component_base.h"

void SpellEffect_Freeze_Effect::Describe(engine::TypeBuilder<SpellEffect_Freeze_Effect>& type) {
    type.Class<SpellEffect_StatusEffect>("SpellEffect_Freeze_Effect");
    ENGINE_FIELDS(m_audioFreeze, m_audioThaw, m_applyEffectDuringTransitionIn, m_applyEffectDuringActive,
                  m_applyEffectDuringTransitionOut);
}

void SpellEffect_Freeze_Effect::InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) {
    SpellEffect_StatusEffect::InitEffect(entity, unitDef);
    m_frozenTargets.clear();
    m_spell = GetComponent<SpellAOEWithTransitions>();
    m_freezeData = StatusEffectCollection::DataForType(StatusEffectType::Freeze);
}

void SpellEffect_Freeze_Effect::LockstepSimulate(Fixed /*timeStep*/) {
    if (!m_effectEnabled || !m_freezeData || !ActsInThisPhase()) return;
    for (LockstepEntity* const target : TargetsInZone()) {
        if (!target->AsUnit() || !target->IsAttackable()) continue;
        if (std::find(m_frozenTargets.begin(), m_frozenTargets.end(), target) != m_frozenTargets.end()) continue;
        // Noted before freezing and kept when the target leaves the zone, so coming back does not
        // freeze it again.
        m_frozenTargets.emplace_back(target);
        Freeze(*target, *m_freezeData);
    }
}

bool SpellEffect_Freeze_Effect::ActsInThisPhase() const {
    using State = SpellWithTransitions::SpellState;
    switch (m_spell->GetSpellState()) {
        case State::TransitionIn:
            return m_applyEffectDuringTransitionIn;
        case State::Active:
            return m_applyEffectDuringActive;
        case State::TransitionOut:
            return m_applyEffectDuringTransitionOut;
        default:
            return false;
    }
}

void SpellEffect_Freeze_Effect::Freeze(LockstepEntity& target, StatusEffectData& data) const {
    StatusEffectStrength strength = StatusEffectStrength::Of(*m_entity, data);
    // The attack component, if there is one, sets the damage for this very target, starting from
    // the strength's own.
    if (m_attackComponent) strength.damage = m_attackComponent->GetDamageAmount(target, strength.damage);
    // Set before Apply, which is handed this data.
    data.SetCustomData("audioOnID", m_audioFreeze);
    data.SetCustomData("audioOffID", m_audioThaw);
    Apply(target, data, strength, nullptr);
}
