/*
 * Throws the spell object itself and turns it into a pool where it lands. Init hides the ground
 * effect, switches the damage over time off and sets up the flight; the transition in then swaps
 * the projectile for the ground effect. The intro is made as long as the flight, which is what
 * ties landing and swap together.
 */
#include "game/abilities/spells/named/oozrik_ability_spell_aoe_with_transitions.h"

#include "game/abilities/effects/damage_over_time.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/movement/thrown_object.h"

using OozrikAbility = OozrikAbility_SpellAOEWithTransitions;

void OozrikAbility::Describe(engine::TypeBuilder<OozrikAbility>& type) {
    type.Class<SpellAOEWithTransitions>("OozrikAbility_SpellAOEWithTransitions");
    ENGINE_FIELDS(m_groundEffectRoot, m_projectileRoot, m_groundMesh);
}

void OozrikAbility::Init(LockstepEntity* parent, FixedVec3 target) {
    SpellAOEWithTransitions::Init(parent, target);
    ShowGroundEffect(false);
    if (auto* const damage = GetComponent<SpellEffect_DamageOverTime>()) damage->EnableEffect(false, std::nullopt);

    auto* const flight = GetComponent<MoveComponentThrownObject>();
    if (!flight) throw engine::Error("the thrown spell \"" + Name() + "\" cannot fly");
    UnitBase* const thrower = parent ? parent->AsUnit() : nullptr;
    HeroUnit* const hero = thrower ? thrower->AsHero() : nullptr;
    // Only a hero with an ability supplies a target position to aim at; otherwise the flight isn't
    // set up here.
    if (hero && hero->GetHeroAbility()) {
        flight->InitPositionAndOrientation(*this, *hero, hero->GetAbilityParams().m_targetPos,
                                           hero->Orientation.Current());
    }
    // The duration has to be read after the flight is set up and before the timings are worked
    // out: a flight of 1.2 gives an intro of 1.2, and the later states follow from there.
    m_introDuration = flight->GetMoveDurationToTarget();
    CalculateStateTimings();
}

void OozrikAbility::OnSpellStateChange_TransitionIn() {
    SpellAOEWithTransitions::OnSpellStateChange_TransitionIn();
    ShowGroundEffect(true);
}

void OozrikAbility::ShowGroundEffect(bool onGround) {
    Present([&] {
        if (m_groundEffectRoot) m_groundEffectRoot->SetActive(onGround);
        if (m_projectileRoot) m_projectileRoot->SetActive(!onGround);
    });
}

void OozrikAbility::OnUpdate() {
    SpellAOEWithTransitions::OnUpdate();
    const bool changesSize =
        GetSpellState() == SpellState::TransitionIn || GetSpellState() == SpellState::TransitionOut;
    // In the other states the mesh keeps the last value written.
    if (!changesSize || !m_groundMesh) return;
    m_groundMesh->Values().SetFloat("_IntroAlphaControl", GetTransitionPercentage(true).FloatValue());
}
