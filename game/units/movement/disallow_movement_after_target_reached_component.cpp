/*
 * Gives a unit leave to move at the start and withdraws it once its targeter's target is near;
 * nothing here gives it back before the next Init.
 */
#include "game/units/movement/disallow_movement_after_target_reached_component.h"

#include "game/units/kinds/unit_base.h"
#include "game/units/movement/base.h"
#include "game/units/targeting/unit_targeting_component.h"

using HaltComponent = DisallowMovementAfterTargetReachedComponent;

void HaltComponent::Describe(engine::TypeBuilder<HaltComponent>& type) {
    type.Class<ComponentBase>("DisallowMovementAfterTargetReachedComponent");
    ENGINE_FIELDS(m_DistanceFromTargetSqr);
}

void HaltComponent::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
                         LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) {
    ComponentBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    // The move component keeps its permission between uses, so an earlier halt must be undone.
    if (m_unit->HasMoveComponent()) m_unit->MoveComponent()->SetAllowedToMove(true);
}

void HaltComponent::LockstepSimulate(Fixed /*timeStep*/) {
    const LockstepEntity* target = m_unit->Targeter() ? m_unit->Targeter()->Target() : nullptr;
    if (!target || !m_unit->HasMoveComponent()) return;
    const FixedVec3 way = target->Position.Current() - m_unit->Position.Current();
    // Squares are compared and height is ignored: with a limit of 10, a target 3 away (9) halts
    // the unit, one 4 away (16) does not.
    if (way.MagnitudeSquaredXZ() < m_DistanceFromTargetSqr) m_unit->MoveComponent()->SetAllowedToMove(false);
}
