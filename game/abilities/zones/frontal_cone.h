/*
 * Declares a trapezoid zone whose sizes are fixed by Init, while its corners are worked out afresh
 * for each query.
 */
#pragma once

#include "game/abilities/zones/target_zone.h"
#include "game/abilities/zones/zone_area.h"

// A trapezoid that starts at its entity and opens the way it faces.
class TargetZone_FrontalCone : public TargetZone {
public:
    static void Describe(engine::TypeBuilder<TargetZone_FrontalCone>& type);

    void Init(const UnitDefinition* unitDef, LockstepEntityReference* parent) override;
    std::vector<LockstepEntity*>& GetTargetEntities() override;
    bool EntityFilterFunction(LockstepEntity& ent) const override;

private:
    void UpdateCorners();

    RadiusCheckType m_radiusCheckType = RadiusCheckType::Centre;
    Fixed m_nearWidth = Fixed::One;
    Fixed m_farWidth = Fixed::One;
    Fixed m_length = Fixed::One;
    // Holds the corners of the last UpdateCorners; the filter reads them without refreshing.
    ZoneArea m_area;
};
