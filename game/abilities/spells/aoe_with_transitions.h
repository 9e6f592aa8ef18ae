#pragma once

#include <vector>

#include "game/abilities/spells/with_transitions.h"

class SpellEffect;
class TargetZone;

// A spell with an area that opens and closes with its phases, and effects that act on those inside in between.
class SpellAOEWithTransitions : public SpellWithTransitions {
public:
    static void Describe(engine::TypeBuilder<SpellAOEWithTransitions>& type);

    // The phases at whose start the effects begin and end to act.
    enum class SpellEffectEnableTrigger { Intro, TransitionIn };
    enum class SpellEffectDisableTrigger { TransitionOut, Outro };

    void Init(LockstepEntity* parent, FixedVec3 target) override;

    ::TargetZone* TargetZone() const { return m_targetZone; }

protected:
    void State_TransitionIn() override;
    void State_TransitionOut() override;
    void OnSpellStateChange_Intro() override;
    void OnSpellStateChange_TransitionIn() override;
    void OnSpellStateChange_TransitionOut() override;
    void OnSpellStateChange_Outro() override;

    const std::vector<SpellEffect*>& SpellEffects() const { return m_spellEffects; }

private:
    void UpdateZone(bool transitioningOut);
    void EnableEffects();
    void DisableEffects();
    Fixed GetEnabledDuration() const;  // seconds

    SpellEffectEnableTrigger m_enableSpellEffectTrigger = SpellEffectEnableTrigger::TransitionIn;
    SpellEffectDisableTrigger m_disableSpellEffectTrigger = SpellEffectDisableTrigger::TransitionOut;
    Fixed m_minimumTargetZoneTransitionPercentage = Fixed::CreateRaw(1024);

    ::TargetZone* m_targetZone = nullptr;
    std::vector<SpellEffect*> m_spellEffects;
};
const engine::EnumTable& EnumTableOf(SpellAOEWithTransitions::SpellEffectEnableTrigger);
const engine::EnumTable& EnumTableOf(SpellAOEWithTransitions::SpellEffectDisableTrigger);
