#pragma once

#include "game/abilities/effects/spell_effect.h"
#include "game/units/health/status_effects.h"

// Puts status effects on the units in the zone. What is no unit is left alone.
class SpellEffect_StatusEffect : public SpellEffect {
public:
    static void Describe(engine::TypeBuilder<SpellEffect_StatusEffect>& type);

protected:
    void Apply(LockstepEntity& target, StatusEffectData& data, const StatusEffectStrength& strength,
               LockstepEntity* source) const;
    void Remove(const EntityHandle& target, StatusEffectType type) const;  // what this spell applied

private:
    bool m_showVFX = true;
};
