/*
 * Gives unit states their unit, the simulation's time step and shared checks. Init must come
 * first, because HasBeenKilled and AllowMovement use the unit without testing it.
 */
#include "game/units/states/unit_state.h"

#include "game/sim/commands/lockstep_manager.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/movement/base.h"

void BT_UnitState::Describe(engine::TypeBuilder<BT_UnitState>& type) {
    type.Class<BT_QMBaseState>("BT_UnitState");
}

void BT_UnitState::Init() {
    m_unit = GetComponent<UnitBase>();
}

Fixed BT_UnitState::TimeStep() {
    return LockstepManager::Instance()->TimeStep();
}

std::int32_t BT_UnitState::UnitId() const {
    return m_unit ? m_unit->EntityId() : 0;
}

bool BT_UnitState::HasBeenKilled() const {
    return m_unit->IsAttackable() && m_unit->IsDead();
}

void BT_UnitState::AllowMovement(bool allowed) {
    // A unit that can't move ignores the call, so states needn't ask first.
    if (m_unit->HasMoveComponent()) m_unit->MoveComponent()->SetAllowedToMove(allowed);
}
