#pragma once

#include "game/sim/entity_component.h"

// Puts its configured status effect on units when somebody asks it to.
class StatusEffectApply_Base : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<StatusEffectApply_Base>& type) {
        type.Class<ComponentBase>("StatusEffectApply_Base");
    }

    virtual void ApplyStatusEffect() = 0;
};
