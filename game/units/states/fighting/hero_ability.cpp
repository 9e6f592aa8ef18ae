/*
 * Carries a hero through its ability in a main and an optional impact phase. A freeze that comes
 * before the ability's effect has started suspends both timeline and simulation and makes the hero
 * targetable and no longer invincible; GoOn restores what Wait had stored. Otherwise each update
 * advances the timeline, may switch to the impact animation, and simulates the ability until
 * either of them is finished.
 */
#include "game/units/states/fighting/hero_ability.h"

#include "engine/fixed/lock_step_entity_hash.h"
#include "game/units/animation/animation_event_timeline_progression.h"
#include "game/units/attacks/hero_ability_component_base.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/hero_unit.h"

using engine::BehaviourStatus;

void BT_Corvane_HeroAbility::Describe(engine::TypeBuilder<BT_Corvane_HeroAbility>& type) {
    type.Class<BT_AbilityState>("BT_Corvane_HeroAbility");
}

BT_Corvane_HeroAbility::BT_Corvane_HeroAbility() : BT_AbilityState({.reveals = true, .dissolves = true}) {}

void BT_Corvane_HeroAbility::Init() {
    BT_AbilityState::Init();
    m_phase = AbilityPhase::Inactive;
    m_unitIsfrozen = false;
}

void BT_Corvane_HeroAbility::OnStarted() {
    if (m_heroAbilityComp) BeginAbility();
    m_phase = AbilityPhase::Main;
}

BehaviourStatus BT_Corvane_HeroAbility::OnUpdated() {
    if (!m_heroAbilityComp) {
        m_heroUnit->OnAbilityExecutionFinished();  // else the hero would go on trying
        return BehaviourStatus::Success;
    }
    if (HasEndedWithItsUser()) {
        if (std::exchange(m_unitIsfrozen, false)) {
            m_heroUnit->SetFrozenAnimState(false);
            m_heroUnit->Freeze(FreezeStyle::None);
        }
        return BehaviourStatus::Success;
    }
    // Once the effect has started, a freeze no longer holds the ability up.
    if (m_heroUnit->BT_IsFrozen() && !m_heroAbilityComp->HasAbilityEffectStarted()) {
        Wait();
        return BehaviourStatus::Running;
    }
    if (m_unitIsfrozen) GoOn();

    AdvanceTimeline();
    const auto isPlaying = [this] { return Timeline() && !Timeline()->IsFinished(); };
    // The phase check lets the impact animation start once per use.
    if (isPlaying() && m_phase == AbilityPhase::Main && m_heroAbilityComp->TriggerAbilityImpactAnim()) {
        BeginImpactPhase();
    }
    // The ability is simulated first in any case. If it is unfinished, a finished timeline still
    // completes the state, but a missing one keeps it running.
    if (!SimulateAbility() && (!Timeline() || isPlaying())) return BehaviourStatus::Running;
    CompleteAbility();
    return BehaviourStatus::Success;
}

void BT_Corvane_HeroAbility::Wait() {
    m_heroUnit->SetFrozenAnimState(true);
    LockstepAttackable* health = LockstepAttackable::Of(*m_heroUnit);
    // Wait runs on each frozen update but stores the flags on the first: a second store would read
    // back the values set below.
    if (!std::exchange(m_unitIsfrozen, true)) {
        m_cachedInvincible = health && health->IsInvincible();
        m_cachedTargetable = m_heroUnit->IsTargetable();
    }
    if (health) health->SetInvincible(false);
    m_heroUnit->SetIsTargetable(true);
}

void BT_Corvane_HeroAbility::GoOn() {
    m_unitIsfrozen = false;
    m_heroUnit->SetFrozenAnimState(false);
    if (LockstepAttackable* health = LockstepAttackable::Of(*m_heroUnit)) health->SetInvincible(m_cachedInvincible);
    m_heroUnit->SetIsTargetable(m_cachedTargetable);
}

void BT_Corvane_HeroAbility::BeginImpactPhase() {
    m_heroUnit->OnHeroAbilityImpact();
    PlayRandomTimeline("HeroAbilityImpact");
    m_phase = AbilityPhase::Impact;
}

FixedVec3 BT_Corvane_HeroAbility::EffectPlace(const AnimationEventTimeLineData& event) const {
    // Effects not marked local appear at the ability's target position.
    return event.Local ? m_heroUnit->Position.Current() : m_heroUnit->GetAbilityParams().m_targetPos;
}

void BT_Corvane_HeroAbility::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    const bool isInProgress = m_heroUnit && m_heroUnit->IsHeroAbilityInProgress();
    // With id 6, the ability in progress, no timeline and no freeze: 6 ^ 1 ^ 0 ^ 0 ^ 1 = 6.
    hash.Add(UnitId() ^ isInProgress ^ TimelineHash() ^ m_unitIsfrozen ^ 1,
             EntitySyncHashID::BehaviorTreeHeroAbilityState);
}
