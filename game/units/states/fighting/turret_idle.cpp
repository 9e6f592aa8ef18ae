/*
 * Runs while the unit is alive, unfrozen and has a target inside its attack radius that needs no
 * new look. It succeeds at the first update where one of these no longer holds.
 */
#include "game/units/states/fighting/turret_idle.h"

#include "game/units/attacks/attack_component_base.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/targeting/unit_targeting_component.h"

using engine::BehaviourStatus;

void BT_Corvane_TurretIdle::Describe(engine::TypeBuilder<BT_Corvane_TurretIdle>& type) {
    type.Class<BT_UnitState>("BT_Corvane_TurretIdle");
}

BehaviourStatus BT_Corvane_TurretIdle::OnUpdated() {
    if (m_unit->IsDead() || m_unit->BT_IsFrozen()) return BehaviourStatus::Success;
    if (!m_unit->Targeter() || m_unit->Targeter()->NeedToReevaluateTarget()) return BehaviourStatus::Success;
    const AttackComponentBase* attack = m_unit->AttackComponent();
    // Without an attack component there is no radius to check, so the state ends.
    return attack && attack->IsTargetInsideAttackRadius() ? BehaviourStatus::Running : BehaviourStatus::Success;
}
