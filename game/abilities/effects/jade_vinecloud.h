#pragma once

#include "game/abilities/effects/wanderer.h"

// A cloud that heals one wounded friend after another. Generals below half their health are healed up to the half.
class SpellEffect_JadeVinecloud : public SpellEffect_Wanderer {
public:
    static void Describe(engine::TypeBuilder<SpellEffect_JadeVinecloud>& type);

protected:
    void InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) override;
    bool Seeks(UnitBase& unit, const LockstepAttackable& health) const override;
    void ActOn(UnitBase& unit, LockstepAttackable& health) override;
    void ShowActOn(UnitBase& unit, UnitEffectsManager& effects, const std::string& effectGroup) override;
    LockstepEntity& WhereActIsHeard(UnitBase& unit) override;

private:
    Fixed m_healAmountPerHeal;
};
