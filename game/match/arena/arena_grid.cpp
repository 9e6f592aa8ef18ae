/*
 * Converts between world positions and tile coordinates, and judges whether a box of tiles may be
 * spawned on. The cells of the map hold indices into the tile kinds, and costs are found through
 * those. World x runs along the columns and world z along the rows, both measured from
 * m_originFloat in steps of the tile size.
 */
#include "game/match/arena/arena_grid.h"

#include <cmath>

const engine::EnumTable& EnumTableOf(ArenaGrid::EditMode) {
    static constexpr engine::EnumMember members[] = {{"Editable", 0}, {"Locked", 1}, {"LockedAndHidden", 2}};
    static constexpr engine::EnumTable table{"ArenaGrid.EditMode", members};
    return table;
}

void ArenaGrid::TileDef::Describe(engine::TypeBuilder<TileDef>& type) {
    type.Record("ArenaGrid.TileDef");
    ENGINE_FIELDS(m_name, m_col, m_cost);
}

void ArenaGrid::Describe(engine::TypeBuilder<ArenaGrid>& type) {
    type.Class<engine::Component>("ArenaGrid");
    ENGINE_FIELDS(m_tileSize, m_width, m_height, m_map, m_tileDefs, m_editMode, m_origin, m_originFloat);
}

const ArenaGrid::TileDef* ArenaGrid::GetTile(int tileDefIdx) const {
    const auto index = static_cast<std::size_t>(tileDefIdx);  // a negative one is past any end
    return index < m_tileDefs.size() ? &m_tileDefs[index] : nullptr;
}

int ArenaGrid::GetTileCost(int tileDefIdx) const {
    const TileDef* tile = GetTile(tileDefIdx);
    return tile ? tile->m_cost : 0;
}

bool ArenaGrid::IsPointWithinGrid(engine::Vec3 pos) const {
    const engine::Vec3 offset = pos - m_originFloat;
    const engine::Vec2 extents = GetExtentsMax();
    // The lower edges are inside and the upper ones outside: with 10 tiles of size 2, an offset of
    // 20 is already out. Height plays no part.
    return offset.x >= 0 && offset.x < extents.x && offset.z >= 0 && offset.z < extents.y;
}

void ArenaGrid::GetTileCoords(float x, float y, int& tx, int& ty) const {
    // Floor rather than a bare cast, which rounds towards zero: with tiles of size 1, an offset of
    // -0.5 must give tile -1, not 0. The result isn't limited to the grid.
    tx = static_cast<int>(std::floor((x - m_originFloat.x) / m_tileSize.FloatValue()));
    ty = static_cast<int>(std::floor((y - m_originFloat.z) / m_tileSize.FloatValue()));
}

engine::Vec3 ArenaGrid::GetWorldCoords(int tx, int ty) const {
    const float size = m_tileSize.FloatValue();
    return {size * static_cast<float>(tx) + m_originFloat.x, 0, size * static_cast<float>(ty) + m_originFloat.z};
}

bool ArenaGrid::IsBoxLegalSpawnPos(int x0, int y0, int w, int h) const {
    constexpr int c_highestLegalCost = 999;
    for (int y = y0; y < y0 + h; ++y) {
        for (int x = x0; x < x0 + w; ++x) {
            // A tile outside the map spoils the whole box. A cost of 999 still passes and 1000
            // doesn't; an undefined kind costs 0 and passes too.
            if (!Contains(x, y) || GetTileCost(m_map[Index(x, y)]) > c_highestLegalCost) return false;
        }
    }
    return true;
}

engine::Vec2 ArenaGrid::GetExtentsMax() const {
    return engine::Vec2{static_cast<float>(m_width), static_cast<float>(m_height)} * m_tileSize.FloatValue();
}

void ArenaGrid::OnEdited() {
    if (!m_map.empty() && m_width > 0 && m_height > 0) return;
    m_width = m_height = 1;
    // The single cell holds 0 while no kinds are left, so its lookup gives no tile and a cost of
    // 0.
    m_map = {0};
    m_tileDefs.clear();
}
