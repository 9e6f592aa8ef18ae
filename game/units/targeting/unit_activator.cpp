/*
 * Wakes a dormant unit once a matching entity is within range. Init has to run first, as it stores
 * the unit and takes the range from its targeter data. Each step then runs a radius query with the
 * sides and kinds of the targeting component, and on a hit has the unit look for a target and
 * activates it.
 */
#include "game/units/targeting/unit_activator.h"

#include "game/units/targeting/unit_activatable.h"
#include "game/units/targeting/unit_targeting_component.h"

void UnitActivatorBase::Describe(engine::TypeBuilder<UnitActivatorBase>& type) {
    type.Class<engine::Component>("UnitActivatorBase");
}

void UnitActivatorEnemyInRange::Describe(engine::TypeBuilder<UnitActivatorEnemyInRange>& type) {
    type.Class<UnitActivatorBase>("UnitActivatorEnemyInRange");
    ENGINE_FIELDS(m_inactiveUnitsCanActivate, m_targetingComponent);
}

void UnitActivatorEnemyInRange::Init(UnitBase& unit) {
    UnitActivatorBase::Init(unit);
    const UnitDefinition* definition = unit.GetUnitDefinition();
    const QM::QMDataObjectPtr data = definition ? definition->TargeterDef() : nullptr;
    m_activationRange = data ? data->GetFixed("aggroRange", Fixed::One) : Fixed::One;
}

void UnitActivatorEnemyInRange::LockstepSimulate(Fixed /*timeStep*/) {
    if (m_unit->BT_IsFrozen() || !CheckForActivation(*m_unit)) return;
    if (m_unit->Targeter()) m_unit->Targeter()->FindTarget(false);
    m_unit->SetIsActivated(true);
}

bool UnitActivatorEnemyInRange::CheckForActivation(UnitBase& unit) {
    LockstepEntityManager::RadiusQuery around;
    around.pos = unit.Position.Current();
    around.searchRangeOuter = m_activationRange;
    around.factions = m_targetingComponent->GetTargetFactionSet();
    around.affectedSubtypes = m_targetingComponent->GetTargetSubTypes();
    around.filter = [this](LockstepEntity& entity) { return FilterFunction(entity); };
    // The list is a member and keeps its memory between steps; once cleared, it holds no hits of
    // an earlier query.
    m_found.clear();
    unit.EntityManager()->GetAllAttackablesInsideRadius(around, m_found);
    return !m_found.empty();
}

bool UnitActivatorEnemyInRange::FilterFunction(LockstepEntity& entity) const {
    // With this set, whatever the query's range, sides and kinds admit will do, even an entity
    // that is no unit.
    if (m_inactiveUnitsCanActivate) return true;
    UnitBase* unit = entity.AsUnit();
    if (!unit || !unit->IsActivated() || !unit->IsTargetable()) return false;
    // For a unit that can be dormant, being activated is not enough: it counts only once it is
    // marked as finished with waking.
    const UnitActivatable* dormant = unit->AsActivatable();
    return !dormant || dormant->FinishedActivating();
}
