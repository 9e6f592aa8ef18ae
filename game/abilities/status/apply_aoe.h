#pragma once

#include "game/sim/entities/entity_manager.h"
#include "game/units/health/status_effect_apply_base.h"

class TargetingComponent;

// Applies its status effect to all units around a point.
class StatusEffectApply_AOE : public StatusEffectApply_Base {
public:
    static void Describe(engine::TypeBuilder<StatusEffectApply_AOE>& type);

    void ApplyStatusEffect() override;  // around its own entity, which it spares
    // The affected units; the next application changes the list.
    const std::vector<EntityHandle>& ApplyStatusEffect(LockstepEntity& sourceEntity, FixedVec3 originPos,
                                                       const EntityFilterFunction& filterFunction, bool affectSelf);
    // Adds the units among them to those of the last application.
    const std::vector<EntityHandle>& ApplyStatusEffectToList(const std::vector<LockstepEntity*>& targetEntities,
                                                             LockstepEntity& sourceEntity);

private:
    engine::Ref<TargetingComponent> m_targetingComponent;
    bool m_getRangeFromDef = false;  // the source's stat replaces the range at each application
    Fixed m_aoeRange;
    RadiusCheckType m_radiusCheckType = RadiusCheckType::Touching;
    std::vector<EntityHandle> m_cachedNewUnits;
};
