#pragma once

#include "game/units/attacks/hero_ability_component_base.h"

// Puts the hero onto the target point at the impact of its animation, facing whoever it will fight there.
class HeroAbilityCompTeleport : public HeroAbilityComponentBase {
public:
    static void Describe(engine::TypeBuilder<HeroAbilityCompTeleport>& type);

    void Init(HeroUnit& hero) override;
    void OnImpactEvent() override;
    void OnCompleted() override;

private:
    FixedVec2 FacingAt(FixedVec3 place) const;
};
