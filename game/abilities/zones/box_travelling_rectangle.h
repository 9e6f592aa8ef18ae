#pragma once

#include "engine/fixed/fixed_animation_curve.h"
#include "game/abilities/zones/box.h"

// A box of which only a strip is active. The strip travels from one end to the other while the spell opens, and stays
// where it is while the spell closes.
class TargetZone_Box_TravellingRectangle : public TargetZone_Box {
public:
    static void Describe(engine::TypeBuilder<TargetZone_Box_TravellingRectangle>& type);

    void Init(const UnitDefinition* unitDef, LockstepEntityReference* parent) override;
    void SetTransitionPercent(Fixed percent, bool transitioningOut) override;
    void ReverseTransitionType() override;

    void SetTravellingRectFraction(Fixed travellingRectSize) {
        m_travellingRectangleHeightFraction = travellingRectSize;
    }
    FixedVec3 Direction() const { return m_direction; }  // of travel
    const FixedAnimationCurve& TravellingRectCurve() const { return m_travellingRectCurve; }

protected:
    void UpdateExtents() override;
    void UpdateRotatableExtents() override;

    FixedAnimationCurve m_travellingRectCurve;  // from the opening to the strip's way

private:
    void UpdateDirectionVector();

    Fixed m_travellingRectangleHeightFraction;  // the strip's length, as a part of the box's
    FixedVec3 m_direction;
};
