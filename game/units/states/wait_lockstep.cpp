/*
 * Counts a duration down by the simulation's time step, so the wait depends on simulated steps and
 * not on the frame rate.
 */
#include "game/units/states/wait_lockstep.h"

#include "engine/fixed/lock_step_entity_hash.h"
#include "game/sim/commands/lockstep_manager.h"

using engine::BehaviourStatus;

void BT_Corvane_WaitLockstep::Describe(engine::TypeBuilder<BT_Corvane_WaitLockstep>& type) {
    type.Class<BT_QMBaseState>("BT_Corvane_WaitLockstep");
    ENGINE_FIELDS(m_waitDuration);
}

void BT_Corvane_WaitLockstep::OnStarted() {
    // Copied at the start, so a later change of the variable doesn't alter a running wait.
    m_timer = m_waitDuration.In(Tree());
}

BehaviourStatus BT_Corvane_WaitLockstep::OnUpdated() {
    m_timer -= LockstepManager::Instance()->TimeStep();
    // Reaching 0 is enough: 0.5 at steps of 0.25 takes two updates.
    return m_timer > Fixed::Zero ? BehaviourStatus::Running : BehaviourStatus::Success;
}

void BT_Corvane_WaitLockstep::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    hash.Add(m_timer.RawValue, EntitySyncHashID::BehaviorTreeTurretIdleState);
}
