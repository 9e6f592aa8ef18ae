/*
 * Tests circles against a four-cornered area on the ground plane, without regard to height.
 * Measure derives bounds, edge vectors and lengths from the corners, and Contains relies on the
 * edges, so Measure has to run after a corner changes and before the next query.
 */
#include "game/abilities/zones/zone_area.h"

#include "game/sim/entities/entity_parts.h"

void ZoneArea::Measure() {
    m_extentsMin = m_extentsMax = m_verts[0];
    for (std::size_t i = 0; i < m_verts.size(); ++i) {
        const FixedVec3 corner = m_verts[i];
        m_extentsMin.x = Fixed::Min(m_extentsMin.x, corner.x);
        m_extentsMin.z = Fixed::Min(m_extentsMin.z, corner.z);
        m_extentsMax.x = Fixed::Max(m_extentsMax.x, corner.x);
        m_extentsMax.z = Fixed::Max(m_extentsMax.z, corner.z);
        m_edgeVecs[i] = m_verts[(i + 1) % m_verts.size()].xz() - corner.xz();
        m_edgeLengths[i] = m_edgeVecs[i].Magnitude();
    }
}

bool ZoneArea::Contains(const LockstepEntity& ent, RadiusCheckType checkType) const {
    const Fixed radius = ent.HasCollider() ? ent.Collider()->CollisionRadius : ent.GetRadius();
    // Inside wants the whole circle within, so its centre must lie at least one radius behind each
    // edge.
    const Fixed reach = checkType == RadiusCheckType::Touching ? radius
                        : checkType == RadiusCheckType::Inside ? -radius
                                                               : Fixed::Zero;
    const FixedVec2 place = ent.Position.Current().xz();
    for (std::size_t i = 0; i < m_verts.size(); ++i) {
        if (m_edgeLengths[i] <= 0) return false;
        const FixedVec2 fromCorner = place - m_verts[i].xz();
        const FixedVec2 edge = m_edgeVecs[i];
        // Positive means outside, given the corner order near left, far left, far right, near
        // right. With corners (-1, 0) and (-1, 4) and the place (-2, 1) this is -(-1 * 4 - 1 * 0)
        // / 4 = 1: a radius of 1.5 touches, one of 0.5 doesn't.
        const Fixed outwards = -(fromCorner.x * edge.y - fromCorner.y * edge.x) / m_edgeLengths[i];
        if (outwards > reach) return false;
    }
    return true;
}
