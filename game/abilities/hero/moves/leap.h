#pragma once

#include "game/abilities/hero/moves/leap_base.h"

// Leaps onto the target. The animation plays faster or slower, so that it lands with the hero.
class HeroAbilityCompLeap : public HeroAbilityLeapBase {
public:
    static void Describe(engine::TypeBuilder<HeroAbilityCompLeap>& type);

    void Init(HeroUnit& hero) override;
    void OnCompleted() override;
    Fixed GetAnimSpeedScale() const override { return m_animSpeedScale; }

private:
    FixedAnimationCurve m_leapDurationFromDistance;  // seconds in the air
    Fixed m_animSpeedScale = Fixed::One;
};
