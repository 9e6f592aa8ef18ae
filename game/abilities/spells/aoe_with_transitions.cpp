/*
 * Ties a target zone and the spell effects on the same object to the phases of a spell. The
 * transition states resize the zone, while the phase changes switch the effects on and off at the
 * two configured triggers. Each phase handler runs the base's handler first.
 */
#include "game/abilities/spells/aoe_with_transitions.h"

#include "game/abilities/effects/spell_effect.h"
#include "game/abilities/zones/target_zone.h"

// The numbers must match the order of the enumerators, as must those of the table below.
const engine::EnumTable& EnumTableOf(SpellAOEWithTransitions::SpellEffectEnableTrigger) {
    static constexpr engine::EnumMember members[] = {{"Intro", 0}, {"TransitionIn", 1}};
    static constexpr engine::EnumTable table{"SpellEffectEnableTrigger", members};
    return table;
}

const engine::EnumTable& EnumTableOf(SpellAOEWithTransitions::SpellEffectDisableTrigger) {
    static constexpr engine::EnumMember members[] = {{"TransitionOut", 0}, {"Outro", 1}};
    static constexpr engine::EnumTable table{"SpellEffectDisableTrigger", members};
    return table;
}

void SpellAOEWithTransitions::Describe(engine::TypeBuilder<SpellAOEWithTransitions>& type) {
    type.Class<SpellWithTransitions>("SpellAOEWithTransitions");
    ENGINE_FIELDS(m_enableSpellEffectTrigger, m_disableSpellEffectTrigger, m_minimumTargetZoneTransitionPercentage);
}

void SpellAOEWithTransitions::Init(LockstepEntity* parent, FixedVec3 target) {
    // Found first: the intro that begins within the base's Init needs them.
    m_targetZone = GetComponent<::TargetZone>();
    if (!m_targetZone) throw engine::Error("the spell \"" + Name() + "\" has no target zone");
    m_spellEffects = sceneObject().GetComponents<SpellEffect>();

    SpellWithTransitions::Init(parent, target);
    m_targetZone->Init(GetUnitDefinition(), parent ? parent->Ref() : nullptr);
    // The zone starts closed; the minimum percentage applies only from the first UpdateZone on.
    m_targetZone->SetTransitionPercent(Fixed::Zero, false);
}

void SpellAOEWithTransitions::UpdateZone(bool transitioningOut) {
    // Keeps the zone from shrinking below the minimum: with a minimum of 0.25, a transition at 0.1
    // still gives 0.25.
    const Fixed percentage = Fixed::Max(m_minimumTargetZoneTransitionPercentage, GetTransitionPercentage(true));
    m_targetZone->SetTransitionPercent(percentage, transitioningOut);
}

void SpellAOEWithTransitions::State_TransitionIn() {
    UpdateZone(false);
}

void SpellAOEWithTransitions::State_TransitionOut() {
    UpdateZone(true);
}

void SpellAOEWithTransitions::OnSpellStateChange_Intro() {
    SpellWithTransitions::OnSpellStateChange_Intro();
    if (m_enableSpellEffectTrigger == SpellEffectEnableTrigger::Intro) EnableEffects();
}

void SpellAOEWithTransitions::OnSpellStateChange_TransitionIn() {
    SpellWithTransitions::OnSpellStateChange_TransitionIn();
    if (m_enableSpellEffectTrigger == SpellEffectEnableTrigger::TransitionIn) EnableEffects();
}

void SpellAOEWithTransitions::OnSpellStateChange_TransitionOut() {
    SpellWithTransitions::OnSpellStateChange_TransitionOut();
    if (m_disableSpellEffectTrigger == SpellEffectDisableTrigger::TransitionOut) DisableEffects();
}

void SpellAOEWithTransitions::OnSpellStateChange_Outro() {
    SpellWithTransitions::OnSpellStateChange_Outro();
    if (m_disableSpellEffectTrigger == SpellEffectDisableTrigger::Outro) DisableEffects();
}

void SpellAOEWithTransitions::EnableEffects() {
    // The zone is brought up to date before the effects hear of the change, so one that looks for
    // targets at once finds it at its present size.
    UpdateZone(false);
    for (SpellEffect* effect : m_spellEffects) effect->EnableEffect(true, GetEnabledDuration());
}

void SpellAOEWithTransitions::DisableEffects() {
    UpdateZone(true);
    for (SpellEffect* effect : m_spellEffects) effect->EnableEffect(false, std::nullopt);
}

// Adds up the phases between the two triggers. With an intro of 2, transitions of 1 each and an
// active phase of 3, Intro to Outro gives 7 and TransitionIn to TransitionOut gives 4. A skipped
// active phase adds nothing.
Fixed SpellAOEWithTransitions::GetEnabledDuration() const {
    Fixed duration = TransitionInDuration();
    if (m_enableSpellEffectTrigger == SpellEffectEnableTrigger::Intro) duration += IntroDuration();
    if (!SkipsActivePhase()) duration += ActiveDuration();
    if (m_disableSpellEffectTrigger == SpellEffectDisableTrigger::Outro) duration += TransitionOutDuration();
    return duration;
}
