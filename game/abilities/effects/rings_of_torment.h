#pragma once

#include "game/abilities/effects/wanderer.h"

// Rings that roll to one enemy after another, strike it and stay by it for a moment.
class SpellEffect_RingsOfTorment : public SpellEffect_Wanderer {
public:
    static void Describe(engine::TypeBuilder<SpellEffect_RingsOfTorment>& type);

protected:
    void InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) override;
    bool Seeks(UnitBase& unit, const LockstepAttackable& health) const override;
    void ActOn(UnitBase& unit, LockstepAttackable& health) override;
    void ShowActOn(UnitBase& unit, UnitEffectsManager& effects, const std::string& effectGroup) override;
    LockstepEntity& WhereActIsHeard(UnitBase& /*unit*/) override { return *m_entity; }
    bool IsCloseEnough(Fixed distanceSqr) const override {
        return distanceSqr <= m_stickinessDistance * m_stickinessDistance;
    }

private:
    Fixed m_stickinessDistance = Fixed::One;
    Fixed m_damageAmountPerHit;
};
