/*
 * Replaces the repeated attack with a single charge blow, whose end resets the charge and marks
 * the state done. It keeps the base's OnUpdated, so the base's other reasons to stop still apply.
 */
#include "game/units/states/fighting/charge_attack.h"

#include "engine/fixed/lock_step_entity_hash.h"
#include "game/units/kinds/unit_charge.h"
#include "game/units/movement/charge.h"

void BT_Corvane_ChargeAttack::Describe(engine::TypeBuilder<BT_Corvane_ChargeAttack>& type) {
    type.Class<BT_Corvane_Attack>("BT_Corvane_ChargeAttack");
}

void BT_Corvane_ChargeAttack::Init() {
    BT_Corvane_Attack::Init();
    m_charger = dynamic_cast<UnitCharge*>(m_unit);
    m_moveChargeComp = dynamic_cast<MoveComponentCharge*>(m_unit->MoveComponent());
}

void BT_Corvane_ChargeAttack::OnStarted() {
    // Set before the trigger, so a finish reported at once is not ignored.
    m_running = true;
    m_doneAttackingTarget = false;
    if (m_charger) m_charger->TriggerChargeAttack([this] { OnAttackTimelineFinish(); });
    if (engine::Animator* animator = m_unit->GetAnimator()) animator->SetBool("ChargeAttack", true);
}

void BT_Corvane_ChargeAttack::OnAttackTimelineFinish() {
    if (!m_running) return;
    m_doneAttackingTarget = true;
    if (m_moveChargeComp) m_moveChargeComp->ResetCharge();
}

void BT_Corvane_ChargeAttack::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    BT_Corvane_Attack::CalcHashForSyncCheck(hash);
    const bool isCharging = m_moveChargeComp && m_moveChargeComp->BT_IsCharging();
    // Adds 1 when just one of the two holds: running without charging gives 1 ^ 0 = 1.
    hash.Add(m_running ^ isCharging, EntitySyncHashID::BehaviorTreeAttackChargeState);
}
