/*
 * Lets the caster throw an entity towards the spell and makes the intro longer by its flight. The
 * spell's visuals stay hidden until the transition in, when the thrown entity's fade time starts
 * to run. DeInit removes whatever is left of it and gives the intro its old length back.
 */
#include "game/abilities/spells/aoe_with_transitions_with_thrown_entity.h"

#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/projectiles/thrown_entity.h"

using ThrowingSpell = SpellAOEWithTransitionsWithThrownEntity;

void ThrowingSpell::Describe(engine::TypeBuilder<ThrowingSpell>& type) {
    type.Class<SpellAOEWithTransitions>("SpellAOEWithTransitionsWithThrownEntity");
    ENGINE_FIELDS(m_thrownFadeTime);
}

void ThrowingSpell::Init(LockstepEntity* parent, FixedVec3 target) {
    SpellAOEWithTransitions::Init(parent, target);
    ShowVFX(false);
}

void ThrowingSpell::CalculateStateTimings() {
    // Comes first because it lengthens m_introDuration, which the timings are to include.
    Throw();
    SpellAOEWithTransitions::CalculateStateTimings();
}

void ThrowingSpell::Throw() {
    const QM::QMDataObjectPtr ability = HeroAbilityDef();
    const std::string unitId = ability ? ability->GetString("unitId") : std::string();
    LockstepEntity* const thrower = Parent();
    // With no unit to throw or nobody to throw it, the intro keeps its own length.
    if (unitId.empty() || !thrower) return;
    auto* const thrown = dynamic_cast<ThrownEntity*>(EntityManager()->SpawnUnit(unitId, nullptr, FixedVec3()));
    if (!thrown) return;
    m_thrownEntity = thrown;
    thrown->InitPositionAndOrientation(*thrower, *this, thrower->Orientation.Current());
    m_oldIntroDuration = m_introDuration;
    // An intro of 0.5 and a flight of 1.5 make 2 seconds.
    m_introDuration += thrown->GetDuration();
}

void ThrowingSpell::OnSpellStateChange_TransitionIn() {
    ShowVFX(true);
    m_fadeTime = m_thrownFadeTime;
    SpellAOEWithTransitions::OnSpellStateChange_TransitionIn();
}

void ThrowingSpell::LockstepSimulate(Fixed timeStep) {
    SpellAOEWithTransitions::LockstepSimulate(timeStep);
    // The fade time runs only during the transition in; once the entity is removed, the empty
    // handle ends the countdown.
    if (GetSpellState() != SpellState::TransitionIn || !m_thrownEntity) return;
    m_fadeTime -= timeStep;
    if (m_fadeTime <= 0) RemoveThrownEntity();
}

void ThrowingSpell::DeInit() {
    SpellAOEWithTransitions::DeInit();
    RemoveThrownEntity();  // it may fade for longer than the area grows
    // Otherwise the next use of this object would add a second flight on top of the first. Nothing
    // is stored when nothing was thrown.
    if (m_oldIntroDuration) m_introDuration = *m_oldIntroDuration;
    m_oldIntroDuration.reset();
}

void ThrowingSpell::RemoveThrownEntity() {
    if (m_thrownEntity) m_thrownEntity->Destroy();
    m_thrownEntity.Clear();
}

void ThrowingSpell::ShowVFX(bool shown) {
    Present([&] {
        if (VFX()) VFX()->sceneObject().SetActive(shown);
    });
}
