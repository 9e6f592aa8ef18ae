#pragma once

#include <optional>

#include "game/sim/entities/entity_component.h"
#include "game/units/targeting/base_targeting_priority.h"

// Whom an entity may affect, as sides and kinds of unit: a filter for its attacks, spells and abilities.
class TargetingComponent : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<TargetingComponent>& type);

    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;
    void CollectTargetingPriorities(std::vector<const TargetingPriority*>& priorities) const override;

    EntityFactionSet GetTargetFactionSet() const;
    UnitSubTypes GetTargetSubTypes() const;
    const ::BaseTargetingPriority* BaseTargetingPriority() const { return m_targetingPriority.Get(); }

private:
    engine::Ref<::BaseTargetingPriority> m_targetingPriority;
};
