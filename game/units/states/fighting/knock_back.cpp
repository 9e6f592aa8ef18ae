/*
 * Steps the knock-back held by the unit's health component until it rests, then waits out the
 * recovery animation. OnStarted consumes the pending knock-back and forbids movement, which this
 * state doesn't allow again. OnEnded clears both animation triggers, whichever of them was set.
 */
#include "game/units/states/fighting/knock_back.h"

#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/unit_base.h"

using engine::BehaviourStatus;

void BT_Corvane_KnockBack::Describe(engine::TypeBuilder<BT_Corvane_KnockBack>& type) {
    type.Class<BT_UnitState>("BT_Corvane_KnockBack");
}

LockstepAttackable& BT_Corvane_KnockBack::Health() const {
    return *LockstepAttackable::Of(*m_unit);
}

void BT_Corvane_KnockBack::OnStarted() {
    AllowMovement(false);
    Health().KnockBack().ConsumeKnockBack();
    m_unit->TriggerKnockBackAnim(true);
    const AnimationSet* recovery = m_unit->FindAnimationSet("KnockbackRecovery");
    m_hasRecoveryAnim = Health().KnockBack().UseRecoveryAnim() && recovery && recovery->HasClips();
    m_hasPlayedRecoveryAnim = false;
    m_recoveryTimer = m_hasRecoveryAnim ? recovery->Duration : Fixed::Zero;
}

BehaviourStatus BT_Corvane_KnockBack::OnUpdated() {
    Health().KnockBack().LockstepSimulate(TimeStep());
    return HasRecovered() || m_unit->IsDead() ? BehaviourStatus::Success : BehaviourStatus::Running;
}

bool BT_Corvane_KnockBack::HasRecovered() {
    // Motion that begins again during recovery pauses the countdown but doesn't reset it.
    if (Health().KnockBack().IsInMotion() || Health().ForceKnockback()) return false;
    // The flag lets the change from flight to recovery animation happen once per start, though
    // this runs at each update.
    if (m_hasRecoveryAnim && !m_hasPlayedRecoveryAnim) {
        m_hasPlayedRecoveryAnim = true;
        m_unit->TriggerKnockBackRecoveryAnim(true);
        m_unit->TriggerKnockBackAnim(false);
    }
    // Without a recovery clip the timer starts at 0, so the first update at rest already finishes.
    m_recoveryTimer -= TimeStep();
    return m_recoveryTimer <= Fixed::Zero;
}

void BT_Corvane_KnockBack::OnEnded() {
    m_unit->TriggerKnockBackAnim(false);
    m_unit->TriggerKnockBackRecoveryAnim(false);
}

void BT_Corvane_KnockBack::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    if (!IsActive()) return;
    hash.Add(UnitId(), EntitySyncHashID::BehaviorTreeKnockbackState);
    Health().KnockBack().CalcHashForSyncCheck(hash);
}
