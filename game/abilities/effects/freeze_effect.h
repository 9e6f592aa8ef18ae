/*
 * Declares a status effect that asks a phased spell when it may act and remembers whom it has
 * frozen.
 */
#pragma once

#include "game/abilities/effects/status_effect.h"

class SpellAOEWithTransitions;

// Freezes every unit that it finds in the zone, each once a cast. The freeze outlives the spell.
class SpellEffect_Freeze_Effect : public SpellEffect_StatusEffect {
public:
    static void Describe(engine::TypeBuilder<SpellEffect_Freeze_Effect>& type);

    void LockstepSimulate(Fixed timeStep) override;

protected:
    void InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) override;
    void DeInitEffect() override { m_frozenTargets.clear(); }

private:
    bool ActsInThisPhase() const;
    void Freeze(LockstepEntity& target, StatusEffectData& data) const;

    std::string m_audioFreeze;
    std::string m_audioThaw;
    // All three default to true; a spell state other than these three blocks the effect.
    bool m_applyEffectDuringTransitionIn = true;
    bool m_applyEffectDuringActive = true;
    bool m_applyEffectDuringTransitionOut = true;

    engine::Ref<SpellAOEWithTransitions> m_spell;
    // Null if there is no data for Freeze, and then LockstepSimulate does nothing.
    StatusEffectData* m_freezeData = nullptr;
    std::vector<EntityHandle> m_frozenTargets;
};
