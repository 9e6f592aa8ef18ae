/*
 * Finds targets in a circle or ring whose radii follow the spell's opening. Each query refreshes
 * the radii, searches within the outer one and leaves it to the filter to drop whoever stands
 * inside the inner one.
 */
#include "game/abilities/zones/circle.h"

const engine::EnumTable& EnumTableOf(TargetZone_Circle::Transition) {
    static constexpr engine::EnumMember members[] = {{"InsideOut", 0}, {"OutsideIn", 1}, {"None", 2}};
    static constexpr engine::EnumTable table{"Transition", members};
    return table;
}

void TargetZone_Circle::Describe(engine::TypeBuilder<TargetZone_Circle>& type) {
    type.Class<TargetZone>("TargetZone_Circle");
    ENGINE_FIELDS(m_transitionType, m_radiusCheckType, m_radius, m_ignoreParent);
}

void TargetZone_Circle::Init(const UnitDefinition* unitDef, LockstepEntityReference* parent) {
    TargetZone::Init(unitDef, parent);
    if (unitDef) ReadRadius(*unitDef);
    // UpdateExtents changes nothing for this type, so its radii are set here once and cover the
    // full circle.
    if (m_transitionType == Transition::None) {
        m_outerRadius = m_radius;
        m_innerRadius = Fixed::Zero;
    }
    UpdateExtents();
}

// Sources are tried in order: the zone's own data, the unit's ability, then the parent's ability.
// The next is read only while the radius is still zero.
void TargetZone_Circle::ReadRadius(const UnitDefinition& unitDef) {
    if (unitDef.TargetZoneDef()) m_radius = unitDef.TargetZoneDef()->GetFixed("areaRadius");
    if (m_radius != 0 || !unitDef.HeroAbilityDef()) return;
    m_radius = unitDef.HeroAbilityDef()->GetFixed("radius");
    if (m_radius != 0 || !m_parent) return;
    if (const QM::QMDataObjectPtr ofParent = m_parent->HeroAbilityDef()) m_radius = ofParent->GetFixed("radius");
}

void TargetZone_Circle::UpdateExtents() {
    FollowEntity();
    if (m_transitionType == Transition::OutsideIn) {
        // The ring grows inwards from the rim: radius 8 at 25 percent open covers distances 6 to
        // 8.
        m_innerRadius = m_radius * (Fixed::One - m_transitionPercent);
        m_outerRadius = m_radius;
    } else if (m_transitionType == Transition::InsideOut) {
        m_innerRadius = Fixed::Zero;
        m_outerRadius = m_radius * m_transitionPercent;
    }
}

std::vector<LockstepEntity*>& TargetZone_Circle::GetTargetEntities() {
    UpdateExtents();
    m_entitiesInZone.clear();
    m_entity->EntityManager()->GetAllAttackablesInsideRadius(
        {.pos = m_zoneOrigin,
         .searchRangeOuter = m_outerRadius,
         .factions = GetTargetFactionSet(),
         .affectedSubtypes = GetTargetSubTypes(),
         .sourceEntity = m_entity,
         .checkType = m_radiusCheckType,
         .filter = [this](LockstepEntity& ent) { return EntityFilterFunction(ent); }},
        m_entitiesInZone);
    return m_entitiesInZone;
}

bool TargetZone_Circle::EntityFilterFunction(LockstepEntity& ent) const {
    if (!TargetZone::EntityFilterFunction(ent)) return false;
    if (m_ignoreParent && m_parent == &ent) return false;
    // Comparing squares avoids a root. The distance is to the entity's position whatever the check
    // type, and an inner radius of zero lets everyone through.
    return (m_zoneOrigin - ent.Position.Current()).MagnitudeSquaredXZ() >= m_innerRadius * m_innerRadius;
}
