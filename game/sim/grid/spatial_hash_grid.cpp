/*
 * Finds the entities near a point by gathering whole tiles of the grid. A radius query becomes a
 * block of tiles, and the entity query joins the lists of those tiles into one. Both refill
 * buffers that the grid keeps. InitMap has to run before the largest collider radius is set, since
 * it puts that back to zero.
 */
#include "game/sim/grid/spatial_hash_grid.h"

void SpatialHashGrid::Describe(engine::TypeBuilder<SpatialHashGrid>& type) {
    type.Class<engine::Component>("SpatialHashGrid");
    DescribeGrid(type);
}

void SpatialHashGrid::InitMap() {
    AbstractGrid::InitMap();
    constexpr std::size_t c_usualCrowd = 8;
    for (SpatialHashTile& tile : m_internalGrid) tile.m_entsHere.reserve(c_usualCrowd);
    m_cachedEntsInRadiusList.clear();
    m_getTilesInRadiusResults.reserve(16);
    m_largestColliderRadius = Fixed();
}

const std::vector<SpatialHashTile*>& SpatialHashGrid::GetTilesInRadius(FixedVec2 searchPos, Fixed searchRadius) {
    const Fixed reach = searchRadius + m_largestColliderRadius;
    const FixedVec2 local = searchPos - m_origin;
    // A square of tiles, not a circle: with cells of 2, a local x of 5 and a reach of 3 take
    // columns 1 to 4.
    const int minX = ((local.x - reach) / m_cellSize).IntValue();
    const int minY = ((local.y - reach) / m_cellSize).IntValue();
    const int maxX = ((local.x + reach) / m_cellSize).IntValue();
    const int maxY = ((local.y + reach) / m_cellSize).IntValue();
    m_getTilesInRadiusResults.clear();
    // Clamping keeps each index on the map; a search far outside leaves the list empty.
    for (int x = std::max(minX, 0); x <= std::min(maxX, m_width - 1); ++x) {
        for (int y = std::max(minY, 0); y <= std::min(maxY, m_height - 1); ++y) {
            m_getTilesInRadiusResults.push_back(GetTileAt(x, y));
        }
    }
    return m_getTilesInRadiusResults;
}

const std::vector<LockstepEntity*>& SpatialHashGrid::EstimateEntitiesInRadius(FixedVec2 searchPos, Fixed searchRadius) {
    m_cachedEntsInRadiusList.clear();
    for (const SpatialHashTile* tile : GetTilesInRadius(searchPos, searchRadius)) {
        m_cachedEntsInRadiusList.insert(m_cachedEntsInRadiusList.end(), tile->m_entsHere.begin(),
                                        tile->m_entsHere.end());
    }
    return m_cachedEntsInRadiusList;
}

void SpatialHashGrid::CalcHashForSyncCheck(LockStepEntityHash& hash) const {
    std::uint32_t occupancy = 0;
    for (int x = 0; x < m_width; ++x) {
        for (int y = 0; y < m_height; ++y) {
            occupancy += static_cast<std::uint32_t>(y) * static_cast<std::uint32_t>(GetTileAt(x, y)->m_entsHere.size());
        }
        // With a width of 2, three entities at (0, 1) and one at (1, 2): 3, doubled to 6, plus 2,
        // doubled to 16. Unsigned, so that a large sum wraps instead of overflowing.
        occupancy *= static_cast<std::uint32_t>(m_width);
    }
    hash.Add(static_cast<std::int32_t>(occupancy), EntitySyncHashID::SpatialHashGrid);
    hash.Add(m_largestColliderRadius.RawValue, EntitySyncHashID::SpatialHashLargestColliderRadius);
}
