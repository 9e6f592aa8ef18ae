#pragma once

#include "game/abilities/effects/status_effect.h"

// Confuses whoever is in the zone. It lingers on those who leave, until the spell itself is gone.
class SpellEffect_Confuse : public SpellEffect_StatusEffect {
public:
    static void Describe(engine::TypeBuilder<SpellEffect_Confuse>& type);

    void LockstepSimulate(Fixed timeStep) override;

protected:
    void InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) override;
    void DeInitEffect() override;

private:
    void CheckForTargets();

    Fixed m_confuseLingerDuration;  // seconds

    StatusEffectData* m_confuseStatusEffectData = nullptr;
    std::vector<EntityHandle> m_targetsInRange;
    Fixed m_activeDuration;  // seconds left
};
