#pragma once

#include "game/abilities/spells/aoe_with_transitions.h"

// What a hero leaves behind as it walks: it lasts by the hero's passive ability.
class OozrikTrail_SpellAOEWithTransitions : public SpellAOEWithTransitions {
public:
    static void Describe(engine::TypeBuilder<OozrikTrail_SpellAOEWithTransitions>& type) {
        type.Class<SpellAOEWithTransitions>("OozrikTrail_SpellAOEWithTransitions");
    }

protected:
    void InitActiveDuration() override { SetActiveDurationFrom(UnitStatType::PassiveAbilityDuration); }
};
