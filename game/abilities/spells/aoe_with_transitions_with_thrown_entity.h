#pragma once

#include "game/abilities/spells/aoe_with_transitions.h"

// Its caster throws something first: the intro lasts until that has landed, too.
class SpellAOEWithTransitionsWithThrownEntity : public SpellAOEWithTransitions {
public:
    static void Describe(engine::TypeBuilder<SpellAOEWithTransitionsWithThrownEntity>& type);

    void Init(LockstepEntity* parent, FixedVec3 target) override;
    void DeInit() override;
    void LockstepSimulate(Fixed timeStep) override;

protected:
    void CalculateStateTimings() override;
    void OnSpellStateChange_TransitionIn() override;

private:
    void Throw();
    void RemoveThrownEntity();
    void ShowVFX(bool shown);

    Fixed m_thrownFadeTime;  // seconds that it lies there, at most until the spell ends
    Fixed m_fadeTime;
    EntityHandle m_thrownEntity;
    std::optional<Fixed> m_oldIntroDuration;  // without the flight
};
