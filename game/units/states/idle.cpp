/*
 * Stands for the length of the idle animation set and advances its timeline meanwhile. Death, a
 * freeze or a triggered ability ends it sooner. EffectPlace chooses where an event's effect
 * appears, and OnImpactEvent hands an impact to the hero's passive component.
 */
#include "game/units/states/idle.h"

#include "game/units/attacks/hero_ability_component_base.h"
#include "game/units/kinds/hero_unit.h"

using engine::BehaviourStatus;

void BT_Corvane_Idle::Describe(engine::TypeBuilder<BT_Corvane_Idle>& type) {
    type.Class<BT_AnimatedState>("BT_Corvane_Idle");
}

BT_Corvane_Idle::BT_Corvane_Idle() : BT_AnimatedState({.reveals = true, .dissolves = true}) {}

void BT_Corvane_Idle::Init() {
    BT_AnimatedState::Init();
    m_hero = m_unit->AsHero();
}

void BT_Corvane_Idle::OnStarted() {
    m_timeSinceStartingState = Fixed::Zero;
    PlayTimeline("Idle", 0);
    // Without an idle set the duration keeps its earlier value, at first 1 second.
    if (const AnimationSet* idle = m_unit->FindAnimationSet("Idle")) m_stateDuration = idle->Duration;
}

BehaviourStatus BT_Corvane_Idle::OnUpdated() {
    m_timeSinceStartingState += TimeStep();
    if (HasBeenKilled() || m_unit->BT_IsFrozen()) return BehaviourStatus::Success;
    if (m_hero && m_hero->IsHeroAbilityTriggered()) return BehaviourStatus::Success;
    AdvanceTimeline();
    // The comparison is strict: with a duration of 1 and steps of 0.25, the fourth update still
    // runs and the fifth ends it.
    return m_timeSinceStartingState > m_stateDuration ? BehaviourStatus::Success : BehaviourStatus::Running;
}

FixedVec3 BT_Corvane_Idle::EffectPlace(const AnimationEventTimeLineData& event) const {
    const bool isAtUnit = event.Local || !m_hero || !m_hero->GetHeroAbility();
    return isAtUnit ? m_unit->Position.Current() : m_hero->GetAbilityParams().m_targetPos;
}

void BT_Corvane_Idle::OnImpactEvent() {
    if (m_hero && m_hero->GetHeroPassiveComp()) m_hero->GetHeroPassiveComp()->OnImpactEvent();
}
