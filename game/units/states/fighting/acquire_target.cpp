/*
 * Searches for a target when the task starts and hands it to movement and attack on update. A unit
 * that can neither move nor attack does not search, and the task fails.
 */
#include "game/units/states/fighting/acquire_target.h"

#include "game/units/attacks/attack_component_base.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/movement/base.h"
#include "game/units/targeting/unit_targeting_component.h"

using engine::BehaviourStatus;

void BT_Corvane_AcquireTarget::Describe(engine::TypeBuilder<BT_Corvane_AcquireTarget>& type) {
    type.Class<engine::BehaviourTask>("BT_Corvane_AcquireTarget");
}

void BT_Corvane_AcquireTarget::OnStarted() {
    if (!m_ownerUnit) {
        m_ownerUnit = GetComponent<UnitBase>();
        m_targeter = m_ownerUnit->Targeter();
        m_attackComp = m_ownerUnit->AttackComponent();
    }
    if (!m_targeter) return;
    // Kept from before the search, so OnUpdated can tell a new target from the old one.
    m_prevTarget = m_targeter->Target();
    if (!m_attackComp && !m_ownerUnit->HasMoveComponent()) return;
    // The argument is true when the unit has no attack or its target is outside the attack radius.
    m_targeter->FindTarget(!m_attackComp || !m_attackComp->IsTargetInsideAttackRadius());
}

BehaviourStatus BT_Corvane_AcquireTarget::OnUpdated() {
    MoveComponentBase* movement = m_ownerUnit->MoveComponent();
    LockstepEntity* target = m_targeter ? m_targeter->Target() : nullptr;
    if (!target || (!m_attackComp && !movement)) return BehaviourStatus::Failure;
    if (movement) movement->BT_SetTarget(target);
    if (m_attackComp) {
        m_attackComp->BT_SetTarget(target);
        if (target != m_prevTarget) m_attackComp->RecalulateRange();
    }
    return BehaviourStatus::Success;
}
