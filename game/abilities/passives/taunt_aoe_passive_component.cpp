/*
 * On each tick, makes the units found in a target zone aim at the component's own entity. Init
 * prepares the zone and builds the tick from a stat, LockstepSimulate feeds it time, and the tick
 * calls Taunt, which asks the zone afresh who is inside.
 */
#include "game/abilities/passives/taunt_aoe_passive_component.h"

#include "engine/fixed/lock_step_entity_hash.h"
#include "game/abilities/zones/target_zone.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/movement/base.h"
#include "game/units/targeting/unit_targeting_component.h"

void TauntAOEPassiveComponent::Describe(engine::TypeBuilder<TauntAOEPassiveComponent>& type) {
    type.Class<ComponentBase>("TauntAOEPassiveComponent");
    ENGINE_FIELDS(m_targetZone);
}

void TauntAOEPassiveComponent::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
                                    LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) {
    ComponentBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    m_targetZone->Init(entity->GetUnitDefinition(), entity->Ref());
    m_tickRate = entity->GetStatValueAsFixed(UnitStatType::PassiveTickRate, Fixed());
    m_tick.emplace(m_tickRate, [this] { Taunt(); });
}

void TauntAOEPassiveComponent::LockstepSimulate(Fixed timeStep) {
    // No time reaches the tick while the entity is dead or untargetable, so no taunt falls due
    // then. Init must have run, as m_tick is empty before it.
    if (m_entity->IsAlive() && m_entity->IsTargetable()) m_tick->LockstepSimulate(timeStep);
}

void TauntAOEPassiveComponent::Taunt() {
    const std::vector<LockstepEntity*> inZone = m_targetZone->GetTargetEntities();
    for (LockstepEntity* const entity : inZone) {
        UnitBase* const unit = entity->AsUnit();
        // A unit that is already taunted is passed over, so overlapping taunts do not take it from
        // each other.
        if (!unit || !unit->Targeter() || unit->IsTaunted()) continue;
        if (!unit->Targeter()->ForceTarget(m_entity, false)) continue;
        // Read back from the targeter, so that movement and attack follow the same target as it
        // does.
        LockstepEntity* const taunter = unit->Targeter()->Target();
        if (unit->HasMoveComponent()) unit->MoveComponent()->BT_SetTarget(taunter);
        if (unit->HasAttackComponent()) unit->AttackComponent()->BT_SetTarget(taunter);
    }
}

void TauntAOEPassiveComponent::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    hash.Add(m_tickRate.RawValue, EntitySyncHashID::ComponentPassiveTaunt);
}
