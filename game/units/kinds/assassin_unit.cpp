/*
 * Has the attack component call back when its attack timeline ends, which marks the unit for
 * death; a unit without that component gets no callback.
 */
#include "game/units/kinds/assassin_unit.h"

#include "game/units/attacks/attack_component_base.h"

void AssassinUnit::Describe(engine::TypeBuilder<AssassinUnit>& type) {
    type.Class<UnitWithoutAttackable>("AssassinUnit");
}

void AssassinUnit::Init(LockstepEntity* parent, FixedVec3 target) {
    UnitWithoutAttackable::Init(parent, target);
    if (HasAttackComponent()) AttackComponent()->SetOnAttackTimelineEndedCallback({this, &AssassinUnit::OnAttack});
}
