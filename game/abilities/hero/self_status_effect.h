#pragma once

#include "game/abilities/hero/single_target.h"
#include "game/units/health/status_effects.h"

// Puts a status effect on its own hero at the impact of the animation.
class HeroAbilityCompSelfStatusEffect : public TargetingOwnHero<HeroAbilityComponentBase> {
public:
    static void Describe(engine::TypeBuilder<HeroAbilityCompSelfStatusEffect>& type);
    void OnImpactEvent() override;

private:
    StatusEffectType m_statusEffectType = StatusEffectType::Poison;
};
