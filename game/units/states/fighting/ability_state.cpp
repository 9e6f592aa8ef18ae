/*
 * Ties a hero's ability component to the animation state: derived states begin it, simulate it and
 * complete it, while timeline impacts and triggers are passed on to the component.
 */
#include "game/units/states/fighting/ability_state.h"

#include "game/units/attacks/hero_ability_component_base.h"
#include "game/units/kinds/hero_unit.h"

void BT_AbilityState::Describe(engine::TypeBuilder<BT_AbilityState>& type) {
    type.Class<BT_AnimatedState>("BT_AbilityState");
}

void BT_AbilityState::Init() {
    BT_AnimatedState::Init();
    // Needs a unit for which AsHero gives a hero, as the result is used unchecked.
    m_heroUnit = m_unit->AsHero();
    m_heroAbilityComp = m_heroUnit->GetHeroAbilityComp();
}

void BT_AbilityState::BeginAbility() {
    m_heroAbilityComp->Init(*m_heroUnit);
    const Fixed speed = m_heroAbilityComp->GetAnimSpeedScale();
    PlayTimeline("HeroAbility", m_heroUnit->OnHeroAbilityStart(speed), speed);
}

bool BT_AbilityState::SimulateAbility() {
    // The modifier scales the ability's time but not the timeline's: at 2, a step of 0.1 counts as
    // 0.2 here.
    return m_heroAbilityComp->LockstepSimulate(TimeStep() * m_heroAbilityComp->GetSpeedModifier());
}

void BT_AbilityState::CompleteAbility() {
    m_heroUnit->OnAbilityExecutionFinished();
    m_heroAbilityComp->OnCompleted();
}

bool BT_AbilityState::HasEndedWithItsUser() const {
    return m_heroUnit->IsDead() && !m_heroAbilityComp->PersistsAfterDeath();
}

void BT_AbilityState::OnImpactEvent() {
    m_heroAbilityComp->OnImpactEvent();
}

void BT_AbilityState::OnTriggerEvent(const AnimationEventTimeLineData& event) {
    BT_AnimatedState::OnTriggerEvent(event);
    m_heroAbilityComp->OnTriggerEvent(event.EventParamS);
}
