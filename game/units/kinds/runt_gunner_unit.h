#pragma once

#include <optional>

#include "game/units/kinds/unit_base.h"

// Its arrow is seen only while its animation says so.
class RuntGunnerUnit : public UnitBase {
public:
    static void Describe(engine::TypeBuilder<RuntGunnerUnit>& type);

    void Init(LockstepEntity* parent, FixedVec3 target) override;
    void OnTimelineTriggerEvent(const AnimationEventTimeLineData& event) override;

private:
    engine::Ref<engine::Transform> m_arrow;
    std::optional<engine::Vec3> m_arrowRegularScale;
};
