/*
 * Finds targets in a trapezoid that grows out of the entity's position. Init and each query
 * rebuild the corners from the current position, facing and opening; the search then uses their
 * upright bounds, and the filter tests the exact shape.
 */
#include "game/abilities/zones/frontal_cone.h"

void TargetZone_FrontalCone::Describe(engine::TypeBuilder<TargetZone_FrontalCone>& type) {
    type.Class<TargetZone>("TargetZone_FrontalCone");
    ENGINE_FIELDS(m_radiusCheckType, m_nearWidth, m_farWidth, m_length);
}

void TargetZone_FrontalCone::Init(const UnitDefinition* unitDef, LockstepEntityReference* parent) {
    TargetZone::Init(unitDef, parent);
    if (unitDef && unitDef->TargetZoneDef()) {
        const QM::QMDataObject& sizes = *unitDef->TargetZoneDef();
        m_nearWidth = sizes.GetFixed("nearWidth", m_nearWidth);
        m_farWidth = sizes.GetFixed("farWidth", m_farWidth);
        m_length = sizes.GetFixed("length", m_length);
    }
    UpdateCorners();
}

void TargetZone_FrontalCone::UpdateCorners() {
    const FixedVec3 place = m_entity->Position.Current();
    const FixedVec3 forwards = m_entity->Orientation.Forwards2D();
    const FixedVec3 halfRight = FixedVec3(forwards.z, Fixed::Zero, -forwards.x) * Fixed::Half;
    // The far side widens as it moves out, so the slanted sides stay on the lines of the fully
    // open shape. With widths 2 and 6 and length 10, half open means a far side 4 wide at distance
    // 5.
    const Fixed farWidth = Fixed::Lerp(m_nearWidth, m_farWidth, m_transitionPercent);
    const FixedVec3 reach = (forwards * m_transitionPercent) * m_length;

    m_area.m_verts = {place - halfRight * m_nearWidth, (place - halfRight * farWidth) + reach,
                      (place + halfRight * farWidth) + reach, place + halfRight * m_nearWidth};
    m_area.Measure();
}

std::vector<LockstepEntity*>& TargetZone_FrontalCone::GetTargetEntities() {
    UpdateCorners();
    return FindInRectangle(m_area.m_extentsMin, m_area.m_extentsMax, m_radiusCheckType);
}

bool TargetZone_FrontalCone::EntityFilterFunction(LockstepEntity& ent) const {
    return TargetZone::EntityFilterFunction(ent) && m_area.Contains(ent, m_radiusCheckType);
}
