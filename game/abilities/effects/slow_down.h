#pragma once

#include "game/abilities/effects/status_effect.h"

// Slows whoever enters the zone, but for objectives, until the unit leaves it or the time is up.
class SpellEffect_SlowDown : public SpellEffect_StatusEffect {
public:
    static void Describe(engine::TypeBuilder<SpellEffect_SlowDown>& type) {
        type.Class<SpellEffect_StatusEffect>("SpellEffect_SlowDown");
    }

    void LockstepSimulate(Fixed timeStep) override;

protected:
    void InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) override;
    void DeInitEffect() override;

private:
    void CheckForTargets();

    StatusEffectData* m_slowingStatusEffectData = nullptr;
    Fixed m_slowDuration;   // seconds left
    Fixed m_slowSpeedMult;  // what is left of the speed, from 0 to 1
    std::vector<EntityHandle> m_targetsInRange;
};
