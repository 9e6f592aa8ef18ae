/*
 * Marks itself for death in a private callback that Init hands to the attack component.
 */
#pragma once

#include "game/units/kinds/unit_without_attackable.h"

// Strikes once and is gone.
class AssassinUnit : public UnitWithoutAttackable {
public:
    static void Describe(engine::TypeBuilder<AssassinUnit>& type);
    void Init(LockstepEntity* parent, FixedVec3 target) override;

private:
    void OnAttack() { SetMarkedForDeath(); }
};
