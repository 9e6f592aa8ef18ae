/*
 * Renews the unit's permission to move at each update and advances its locomotion timeline
 * alongside. It succeeds, and so stops walking as a task, when something more urgent is due, a
 * hero ability is triggered, the target needs a new look or the movement is overridden.
 */
#include "game/units/states/fighting/move_to_target.h"

#include "engine/fixed/lock_step_entity_hash.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/movement/base.h"
#include "game/units/targeting/unit_targeting_component.h"

using engine::BehaviourStatus;

void BT_Corvane_MoveToTarget::Describe(engine::TypeBuilder<BT_Corvane_MoveToTarget>& type) {
    type.Class<BT_AnimatedState>("BT_Corvane_MoveToTarget");
}

BT_Corvane_MoveToTarget::BT_Corvane_MoveToTarget() : BT_AnimatedState({.speaks = false, .triggers = false}) {}

void BT_Corvane_MoveToTarget::Init() {
    BT_AnimatedState::Init();
    m_heroUnit = m_unit->AsHero();
    // Started here and not at each start of the state, so a later start only carries it on.
    PlayRandomTimeline("Locomotion", true);
}

BehaviourStatus BT_Corvane_MoveToTarget::OnUpdated() {
    if (IsSomethingElseDue()) return BehaviourStatus::Success;
    if (m_heroUnit && m_heroUnit->IsHeroAbilityTriggered()) {
        // This is the one exit that forbids movement; the others leave the permission as it was.
        AllowMovement(false);
        return BehaviourStatus::Success;
    }
    if (m_unit->Targeter()->NeedToReevaluateTarget() || m_unit->MovementOverridden()) return BehaviourStatus::Success;
    AllowMovement(true);
    AdvanceTimeline();
    return BehaviourStatus::Running;
}

bool BT_Corvane_MoveToTarget::IsSomethingElseDue() const {
    if (HasBeenKilled() || m_unit->IsKnockedBack() || m_unit->BT_IsFrozen() || m_unit->BT_MatchEnded()) return true;
    return m_unit->HasAttackComponent() && m_unit->AttackComponent()->BT_CloseEnoughToBeginAttack();
}

void BT_Corvane_MoveToTarget::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    const MoveComponentBase* movement = m_unit ? m_unit->MoveComponent() : nullptr;
    if (!movement) return;
    // The permission is read from the movement component, so it counts whether or not this state
    // is running.
    hash.Add(UnitId() ^ movement->AllowedToMove(), EntitySyncHashID::BehaviorTreeMoveToTargetState);
}
