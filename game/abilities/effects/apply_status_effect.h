#pragma once

#include "game/abilities/effects/status_effect.h"
#include "game/units/attacks/tick_manager.h"

// Applies any status effect to everybody in the zone: once each time it is switched on, or again and again while it is.
class SpellEffect_ApplyStatusEffect : public SpellEffect_StatusEffect {
public:
    static void Describe(engine::TypeBuilder<SpellEffect_ApplyStatusEffect>& type);

    void LockstepSimulate(Fixed timeStep) override;

protected:
    void InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) override;

private:
    void SearchTargetsAndApplyEffect();

    StatusEffectType m_statusEffectType = StatusEffectType::Poison;
    bool m_useTickRate = false;

    StatusEffectData* m_statusEffectData = nullptr;
    StatusEffectStrength m_strength;
    std::optional<TickManager::TickInstance> m_tick;
};
