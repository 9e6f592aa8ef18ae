/*
 * Runs a spell for a limited time and drives its attack component by hand: Init, step, definition
 * and DeInit are all passed on to it. The attack is optional.
 */
#include "game/abilities/spells/aoe.h"

#include "game/units/attacks/attack_over_time_component.h"

void SpellAOE::Describe(engine::TypeBuilder<SpellAOE>& type) {
    type.Class<SpellBase>("SpellAOE");
    ENGINE_FIELDS(m_attackComp);
}

void SpellAOE::Init(LockstepEntity* parent, FixedVec3 target) {
    // Zero means not set. It is cleared before the base's Init, as clearing it later would wipe a
    // time set during that call.
    m_timeToLive = Fixed::Zero;
    SpellBase::Init(parent, target);
    if (m_attackComp) {
        m_attackComp->Init(this, parent ? parent->Ref() : nullptr, target, EntityManager(), Player(), Fixed::One);
    }
    if (m_timeToLive == 0) m_timeToLive = GetStatValueAsFixed(UnitStatType::AbilityDuration, Fixed::One);
}

void SpellAOE::LockstepSimulate(Fixed timeStep) {
    SpellBase::LockstepSimulate(timeStep);
    if (m_attackComp) {
        m_attackComp->LockstepSimulate(timeStep);
        if (m_attackComp->BT_CanAttack()) m_attackComp->SetNeedToTriggerAttack(true);
    }
    m_timeToLive -= timeStep;
    // Ends only below zero: with 1 second left and steps of 0.25, the fifth step destroys it.
    if (m_timeToLive < 0) Destroy();
}

void SpellAOE::DeInit() {
    SpellBase::DeInit();
    if (m_attackComp) m_attackComp->DeInit();
}

void SpellAOE::ApplyUnitDefinition(const UnitDefinition* definition) {
    SpellBase::ApplyUnitDefinition(definition);
    if (m_attackComp) m_attackComp->ApplyUnitDefinition(definition);
}
