#pragma once

#include "game/abilities/spells/progressive_rectangle_base.h"
#include "game/units/attacks/attack_info.h"

class AttackComponentBase;

// Hurts whom it reaches by its caster's ability damage, less with the way where it falls off.
class Damage_SpellProgressiveRectangle : public SpellProgressiveRectangleBase {
public:
    static void Describe(engine::TypeBuilder<Damage_SpellProgressiveRectangle>& type);

    void Init(LockstepEntity* parent, FixedVec3 target) override;

protected:
    void ApplyToUnitsInsideZone(const std::vector<LockstepEntity*>& entitiesInZone) override;

private:
    KnockbackStrength m_knockbackStrength = KnockbackStrength::None;
    Fixed m_dmgPerImpact;
    AttackComponentBase* m_attackComponent = nullptr;
};
