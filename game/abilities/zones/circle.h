/*
 * Holds a round zone as one full radius and a working pair derived from it, the outer bounding the
 * search and the inner cutting the hole.
 */
#pragma once

#include "game/abilities/zones/target_zone.h"

// A circle around its origin, or a ring while it fills from the rim.
class TargetZone_Circle : public TargetZone {
public:
    static void Describe(engine::TypeBuilder<TargetZone_Circle>& type);

    enum class Transition { InsideOut, OutsideIn, None };

    void Init(const UnitDefinition* unitDef, LockstepEntityReference* parent) override;
    std::vector<LockstepEntity*>& GetTargetEntities() override;
    bool EntityFilterFunction(LockstepEntity& ent) const override;

    Fixed Radius() const { return m_radius; }  // fully open
    RadiusCheckType CheckType() const { return m_radiusCheckType; }

private:
    void ReadRadius(const UnitDefinition& unitDef);
    void UpdateExtents();

    Transition m_transitionType = Transition::InsideOut;
    RadiusCheckType m_radiusCheckType = RadiusCheckType::Centre;
    Fixed m_radius;
    // Leaves the parent itself out of the targets.
    bool m_ignoreParent = false;

    // Both are current only as of the last Init or query, as the opening moves on in between.
    Fixed m_outerRadius;
    Fixed m_innerRadius;
};
const engine::EnumTable& EnumTableOf(TargetZone_Circle::Transition);
