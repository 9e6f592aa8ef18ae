#pragma once

#include "game/units/health/status_effect_apply_base.h"

// Applies its status effect to one unit: the one that its own unit fights, or a given one.
class StatusEffectApply_OnTarget : public StatusEffectApply_Base {
public:
    static void Describe(engine::TypeBuilder<StatusEffectApply_OnTarget>& type);

    void ApplyStatusEffect() override;
    void ApplyStatusEffectOnTarget(UnitBase& target, LockstepEntity* sourceEntity);  // no source: its own entity

private:
    bool m_reevaluateTargetBeforeApply = false;
};
