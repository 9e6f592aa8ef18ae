/*
 * Turns the outro of a spell with transitions into a loop: until the count from the stats is
 * reached, each outro leads back to the transition in.
 */
#include "game/abilities/spells/aoe_with_repeatable_transitions.h"

#include "game/abilities/effects/spell_effect.h"
#include "game/abilities/zones/box.h"

void SpellAOEWithRepeatableTransitions::Describe(engine::TypeBuilder<SpellAOEWithRepeatableTransitions>& type) {
    type.Class<SpellAOEWithTransitions>("SpellAOEWithRepeatableTransitions");
    ENGINE_FIELDS(m_reverseTargetZoneOnRepeat);
}

void SpellAOEWithRepeatableTransitions::Init(LockstepEntity* parent, FixedVec3 target) {
    SpellAOEWithTransitions::Init(parent, target);
    m_activateAmount = GetStatValueAsInt(UnitStatType::AbilityUnitCount);
    m_timesActivated = 0;
}

void SpellAOEWithRepeatableTransitions::OnSpellStateChange_Outro() {
    ++m_timesActivated;
    // With an amount of 3, the first two outros repeat and the third goes through. An amount of 0
    // or 1 never repeats.
    if (m_timesActivated < m_activateAmount) return Repeat();
    SpellAOEWithTransitions::OnSpellStateChange_Outro();
}

void SpellAOEWithRepeatableTransitions::Repeat() {
    TargetZone()->SetTransitionPercent(Fixed::Zero, false);
    RewindToTransitionIn();
    // Without this, a blast would still remember its victims from the round before and pass over
    // them.
    for (SpellEffect* effect : SpellEffects()) effect->ResetSpell();
    if (m_reverseTargetZoneOnRepeat) {
        if (auto* const box = dynamic_cast<TargetZone_Box*>(TargetZone())) box->ReverseTransitionType();
    }
    BeginTransitionIn();
}
