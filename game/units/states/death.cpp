/*
 * Plays the death animation while the body finishes its knock-back, then counts down and destroys
 * it. OnStarted takes the variant from the unit, cleans up its status effects and stops movement;
 * each update first moves the knock-back one step and runs the timer once that has ended. For a
 * general the state keeps returning Running.
 */
#include "game/units/states/death.h"

#include "game/units/health/lockstep_attackable.h"
#include "game/units/health/status_effects.h"
#include "game/units/kinds/unit_base.h"

using engine::BehaviourStatus;

void BT_Corvane_Death::Describe(engine::TypeBuilder<BT_Corvane_Death>& type) {
    type.Class<BT_AnimatedState>("BT_Corvane_Death");
}

BT_Corvane_Death::BT_Corvane_Death() : BT_AnimatedState({.dissolves = true, .turnsEffects = true}) {}

void BT_Corvane_Death::Init() {
    BT_AnimatedState::Init();
    m_stateTimer = m_unit->GetDeathDuration();
    m_haveStoppedPhysics = false;
}

void BT_Corvane_Death::OnStarted() {
    const int variant = m_unit->OnDeath();
    if (LockstepAttackable* health = LockstepAttackable::Of(*m_unit)) health->KnockBack().ConsumeKnockBack();
    m_unit->GetStatusEffectManager()->Cleanup();
    PlayTimeline("Death", variant, m_unit->GetAnimationServerSpeedMultiplier(UnitBase::Slot::Death));
    AllowMovement(false);
}

BehaviourStatus BT_Corvane_Death::OnUpdated() {
    if (IsAtRest()) {
        // The exchange makes this happen on the first update at rest and not again.
        if (!std::exchange(m_haveStoppedPhysics, true) && m_unit->HasCollider()) m_unit->UnregisterCollider();
        m_stateTimer -= TimeStep();
        // The timer must fall below zero: 1 second in steps of 0.25 ends on the fifth update at
        // rest, not the fourth.
        if (m_stateTimer < Fixed::Zero && !m_unit->AsGeneral()) {
            m_unit->Destroy();
            return BehaviourStatus::Success;
        }
    }
    AdvanceTimeline();
    return BehaviourStatus::Running;
}

bool BT_Corvane_Death::IsAtRest() {
    LockstepAttackable* health = LockstepAttackable::Of(*m_unit);
    if (!health) return true;
    // Asking also moves the knock-back, so call this once per update or it advances twice.
    health->KnockBack().LockstepSimulate(TimeStep());
    return !health->KnockBack().IsInMotion();
}

void BT_Corvane_Death::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    hash.Add(UnitId() ^ m_stateTimer.RawValue ^ m_haveStoppedPhysics, EntitySyncHashID::BehaviorTreeDeathState);
    hash.Add(TimelineHash(), EntitySyncHashID::BehaviorTreeDeathTimeline);
    LockstepAttackable* health = m_unit ? LockstepAttackable::Of(*m_unit) : nullptr;
    if (health) health->KnockBack().CalcHashForSyncCheck(hash);
}
