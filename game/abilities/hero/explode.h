#pragma once

#include "game/units/attacks/hero_ability_component_base.h"

// Ends the hero, and hurts its enemies around it.
class HeroAbilityCompExplode : public HeroAbilityComponentBase {
public:
    static void Describe(engine::TypeBuilder<HeroAbilityCompExplode>& type);

    void Init(HeroUnit& hero) override;
    bool LockstepSimulate(Fixed timeStep) override;
    void OnCompleted() override;

private:
    Fixed m_duration;  // seconds left
};
