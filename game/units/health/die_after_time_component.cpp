/*
 * Counts a unit's lifetime down step by step and marks the unit for death when it runs out.
 */
#include "game/units/health/die_after_time_component.h"

#include "engine/fixed/lock_step_entity_hash.h"
#include "game/units/kinds/unit_base.h"

void DieAfterTimeComponent::Describe(engine::TypeBuilder<DieAfterTimeComponent>& type) {
    type.Class<ComponentBase>("DieAfterTimeComponent");
}

void DieAfterTimeComponent::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
                                 LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) {
    ComponentBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    // Without the stat the time is zero, so the first step after spawning ends the unit.
    m_duration = entity->GetStatValueAsFixed(UnitStatType::Duration, Fixed::Zero);
}

void DieAfterTimeComponent::LockstepSimulate(Fixed timeStep) {
    if (!m_unit || m_unit->IsSpawning()) return;
    m_duration -= timeStep;
    // Steps seldom meet zero exactly: 1 second in steps of 0.3 ends on the fourth, at -0.2.
    if (m_duration <= Fixed::Zero) m_unit->SetMarkedForDeath();
}

void DieAfterTimeComponent::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    hash.Add(m_duration.RawValue, EntitySyncHashID::ComponentDieAfterTime);
}
