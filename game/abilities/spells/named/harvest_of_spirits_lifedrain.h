#pragma once

#include "game/abilities/effects/blast.h"

class HarvestOfSpirits_View;

// Takes from each unit in the zone, once a cast, the same part of its full health.
class HarvestOfSpirits_Lifedrain : public SpellEffect_Blast {
public:
    static void Describe(engine::TypeBuilder<HarvestOfSpirits_Lifedrain>& type);

    void LockstepSimulate(Fixed timeStep) override;

protected:
    void InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) override;
    void ApplyBlast(const std::vector<LockstepEntity*>& victims) override;

private:
    Fixed m_damagePercentage;                       // 1: all of it
    HarvestOfSpirits_View* m_effectView = nullptr;  // maybe none
};
