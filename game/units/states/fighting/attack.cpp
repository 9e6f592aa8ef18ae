/*
 * Triggers an attack when the state starts and waits for its end to be reported through a stored
 * callback. That callback either triggers the next attack or marks the target as done with, and
 * OnUpdated turns this, a lost target, a forced stop or the end of the match into Success.
 * m_running separates reports made during the state from later ones, which are ignored.
 */
#include "game/units/states/fighting/attack.h"

#include "engine/fixed/lock_step_entity_hash.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/kinds/general_unit.h"

using engine::BehaviourStatus;

void BT_Corvane_Attack::Describe(engine::TypeBuilder<BT_Corvane_Attack>& type) {
    type.Class<BT_UnitState>("BT_Corvane_Attack");
}

void BT_Corvane_Attack::Init() {
    BT_UnitState::Init();
    m_heroUnit = m_unit->AsHero();
    m_running = false;
    if (!m_onTimelineFinish) m_onTimelineFinish = {this, &BT_Corvane_Attack::OnAttackTimelineFinish};
}

void BT_Corvane_Attack::OnStarted() {
    m_unit->TriggerAttack(m_onTimelineFinish);
    m_running = true;
    m_doneAttackingTarget = false;
}

void BT_Corvane_Attack::OnAttackTimelineFinish() {
    if (!m_running) return;
    if (m_unit->KeepAttackingTargetUntilDeath() && m_unit->AttackComponent()->IsTargetAlive()) {
        m_unit->TriggerAttack(m_onTimelineFinish);
    } else {
        m_doneAttackingTarget = true;
    }
}

BehaviourStatus BT_Corvane_Attack::OnUpdated() {
    if (MustStop()) return BehaviourStatus::Success;
    if (m_heroUnit && m_heroUnit->IsHeroAbilityTriggered()) {
        AllowMovement(false);
        return BehaviourStatus::Success;
    }
    if (m_doneAttackingTarget || HasLostTarget() || m_unit->BT_MatchEnded()) return BehaviourStatus::Success;
    return BehaviourStatus::Running;
}

bool BT_Corvane_Attack::MustStop() const {
    const GeneralUnit* general = m_unit->AsGeneral();
    if (general && general->BT_GeneralAbilityPending()) return true;
    return m_unit->IsDead() || m_unit->IsKnockedBack() || m_unit->BT_IsFrozen();
}

bool BT_Corvane_Attack::HasLostTarget() const {
    const AttackComponentBase* attack = m_unit->AttackComponent();
    if (!attack) return true;
    // A dead target is not lost, so the blow in progress can finish. With an attack radius of 2
    // and a cancel radius of 3, a living target at 2.5 is still held and one at 3.5 is lost.
    return attack->IsTargetAlive() && !attack->IsTargetInsideAttackRadius() && !attack->IsTargetInsideCancelRadius();
}

void BT_Corvane_Attack::OnEnded() {
    // Cleared before StopAttack, so that a finish reported from within it cannot trigger another
    // blow.
    m_running = false;
    if (m_unit->HasAttackComponent()) m_unit->AttackComponent()->StopAttack();
}

void BT_Corvane_Attack::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    const AttackComponentBase* attack = m_unit ? m_unit->AttackComponent() : nullptr;
    if (attack) hash.Add(UnitId() ^ attack->IsAttacking(), EntitySyncHashID::BehaviorTreeAttackState);
}
