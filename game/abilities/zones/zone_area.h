#pragma once

#include <array>

#include "game/sim/entities/entity_manager.h"

// Four corners on the ground and what the queries need of them. The corners go around: near and far on the left side,
// far and near on the right one.
struct ZoneArea {
    using Corners = std::array<FixedVec3, 4>;

    void Measure();  // bounds and edges, once the corners have moved

    // With its collision radius. An area with an edge of no length contains nobody.
    bool Contains(const LockstepEntity& ent, RadiusCheckType checkType) const;

    Corners m_verts;
    FixedVec3 m_extentsMin;  // of the bounds along the axes
    FixedVec3 m_extentsMax;

private:
    std::array<FixedVec2, 4> m_edgeVecs;  // from each corner to the next
    std::array<Fixed, 4> m_edgeLengths;
};
