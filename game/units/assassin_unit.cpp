/*
 * Hooks the unit's OnAttack into the end of its attack timeline; the base operation ignores the
 * callback, so this takes effect only with attack components that override it.
 */
#include "game/units/assassin_unit.h"

#include "game/units/attack_component_base.h"

void AssassinUnit::Describe(engine::TypeBuilder<AssassinUnit>& type) {
    type.Class<UnitWithoutAttackable>("AssassinUnit");
}

void AssassinUnit::Init(LockstepEntity* parent, FixedVec3 target) {
    UnitWithoutAttackable::Init(parent, target);
    if (HasAttackComponent()) AttackComponent()->SetOnAttackTimelineEndedCallback({this, &AssassinUnit::OnAttack});
}
