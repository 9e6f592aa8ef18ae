/*
 * Clears the unit's own death mark on each Init, so that a reused unit starts unmarked.
 */
#include "game/units/kinds/unit_without_attackable.h"

void UnitWithoutAttackable::Describe(engine::TypeBuilder<UnitWithoutAttackable>& type) {
    type.Class<UnitBase>("UnitWithoutAttackable");
}

void UnitWithoutAttackable::Init(LockstepEntity* parent, FixedVec3 target) {
    UnitBase::Init(parent, target);
    m_isMarkedForDeath = false;
}
