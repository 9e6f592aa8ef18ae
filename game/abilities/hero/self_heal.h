#pragma once

#include "game/abilities/hero/single_target.h"

// Heals its hero little by little, from the impact of the animation on.
class HeroAbilityCompSelfHeal : public TargetingOwnHero<HeroAbilityComponentBase> {
public:
    static void Describe(engine::TypeBuilder<HeroAbilityCompSelfHeal>& type);

    void Init(HeroUnit& hero) override;
    void OnImpactEvent() override;
    bool LockstepSimulate(Fixed timeStep) override;

private:
    Fixed m_healDuration;  // seconds

    Fixed m_amountToHeal;
    Fixed m_healRate;  // each second; 0 while it doesn't heal
    Fixed m_healTimer;
};
