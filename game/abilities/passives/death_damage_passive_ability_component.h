#pragma once

#include "game/units/attacks/hero_ability_component_base.h"

class TargetingComponent;

// Hurts those around the hero when its death animation says so.
class DeathDamagePassiveAbilityComponent : public HeroPassiveAbilityComponentBase {
public:
    static void Describe(engine::TypeBuilder<DeathDamagePassiveAbilityComponent>& type);
    void OnTimelineTriggerEvent(const AnimationEventTimeLineData& event) override;

private:
    engine::Ref<TargetingComponent> m_targetingComponent;
};
