#include "game/match/territory/territory_grid.h"

#include <algorithm>
#include <bit>

#include "game/match/players/player.h"
#include "game/match/surroundings/match_services.h"
#include "game/match/territory/player_territory.h"

void TerritoryGrid::TerritoryInfo::Describe(engine::TypeBuilder<TerritoryInfo>& type) {
    type.Record("TerritoryInfo");
    ENGINE_FIELDS(m_bitMask, m_xMin, m_yMin, m_xMax, m_yMax, m_nearestTileIdxMap);
}

void TerritoryGrid::Describe(engine::TypeBuilder<TerritoryGrid>& type) {
    type.Class<engine::Component>("TerritoryGrid");
    DescribeGrid(type);
    ENGINE_FIELDS(m_tileDefsTerritory, m_territoryInfo);
}

const TerritoryGrid::TerritoryInfo& TerritoryGrid::GetTerritoryInfo(const Player& player) const {
    const bool learning = player.FTUEPlacementTerritory() && !TutorialProgress::Get().IsLastSetComplete();
    const PlayerTerritory* territory = learning ? player.FTUEPlacementTerritory() : player.Territory();
    const int wanted = territory ? territory->CurrentTerritoryGridLayerIndex() : 0;
    const int layer = std::clamp(wanted, 0, std::max(LayerCount() - 1, 0));
    return m_territoryInfo.at(static_cast<std::size_t>(layer + player.PlayerIdx() * LayerCount()));
}

// --- What lies inside

bool TerritoryGrid::TileMatchesTerritory(int bitMask, int tx, int ty) const {
    const TerritoryTile* tile = GetTileAt(tx, ty);
    if (!tile) return false;
    if (bitMask <= 0 || !std::has_single_bit(static_cast<unsigned>(bitMask))) {
        throw engine::Error("INVALID TERRITORY BITMASK: " + std::to_string(bitMask) +
                            " (it should be a power of 2 greater than 0)");
    }
    return (tile->m_territory & bitMask) != 0;
}

bool TerritoryGrid::IsPointInTerritory(engine::Vec2 worldXZ, const TerritoryInfo& info) const {
    int tx, ty;
    GetTileCoords(worldXZ.x, worldXZ.y, tx, ty);
    return TileMatchesTerritory(info, tx, ty);
}

bool TerritoryGrid::IsCircleInTerritory(engine::Vec2 worldXZ, const TerritoryInfo& info, float radius) const {
    const int reach = static_cast<int>(std::ceil(radius / Cell()));
    int tx, ty;
    GetTileCoords(worldXZ.x, worldXZ.y, tx, ty);
    for (int dy = -reach; dy <= reach; ++dy) {
        for (int dx = std::abs(dy) - reach; dx <= reach - std::abs(dy); ++dx) {
            if (!TileMatchesTerritory(info, tx + dx, ty + dy)) return false;
        }
    }
    return true;
}

bool TerritoryGrid::IsHeldInSimulation(FixedVec3 place, int playerIdx, int layer) const {
    const int bitMask = 1 << (std::min(layer, LayerCount() - 1) + playerIdx * LayerCount());
    int tx, ty;
    WorldToTileCoords_Fixed(place.x, place.z, tx, ty);
    for (int y = ty - 1; y <= ty + 1; ++y) {
        for (int x = tx - 1; x <= tx + 1; ++x) {
            if (TileMatchesTerritory(bitMask, x, y)) return true;
        }
    }
    return false;
}

bool TerritoryGrid::IsValidSpawnPos(int tx, int ty, int tw, int th, const TerritoryInfo& info) const {
    if (tx < info.m_xMin || ty < info.m_yMin || tx + tw - 1 > info.m_xMax || ty + th - 1 > info.m_yMax) return false;
    for (int y = ty; y < ty + th; ++y) {
        for (int x = tx; x < tx + tw; ++x) {
            if (!TileMatchesTerritory(info, x, y)) return false;
        }
    }
    return true;
}

// --- Moving a card into the territory

TerritoryGrid::TileIndex TerritoryGrid::GetClosestTileInTerritory(engine::Vec2 fromOrigin, const Player& player) const {
    const int tx = std::clamp(static_cast<int>(fromOrigin.x / Cell()), 0, m_width - 1);
    const int ty = std::clamp(static_cast<int>(fromOrigin.y / Cell()), 0, m_height - 1);
    const int nearest = GetTerritoryInfo(player).m_nearestTileIdxMap.at(Index(tx, ty));
    return {nearest % m_width, nearest / m_width};
}

// A square spiral outwards from the centre; the box whose corner is nearest to the wanted one wins.
bool TerritoryGrid::FindValidSpawnPos(engine::Vec2 bottomLeft, TileIndex& found, int tw, int th, TileIndex centre,
                                      const TerritoryInfo& info) const {
    constexpr TileIndex c_directions[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}};
    const int limit = std::max(tw, th) + 9;
    float best = std::numeric_limits<float>::max();
    TileIndex at = centre;
    for (int run = 0; run < 2 * (limit - 1); ++run) {
        const TileIndex direction = c_directions[run % 4];
        for (int step = 0; step <= run / 2; ++step) {
            const engine::Vec2 offset = engine::Vec2{static_cast<float>(at.x), static_cast<float>(at.y)} - bottomLeft;
            const float distance = engine::Dot(offset, offset);
            if (distance < best && IsValidSpawnPos(at.x, at.y, tw, th, info)) {
                best = distance;
                found = at;
            }
            at.x += direction.x;
            at.y += direction.y;
        }
    }
    return found.x >= 0;
}

engine::Vec3 TerritoryGrid::ConstrainToTerritory(engine::Vec3 position, const Player& player, float boxWidth,
                                                 float boxHeight) const {
    const float cell = Cell();
    const engine::Vec2 fromOrigin{position.x - m_originFloat.x, position.z - m_originFloat.z};
    const engine::Vec2 half{boxWidth / cell * 0.5f, boxHeight / cell * 0.5f};
    const int tw = static_cast<int>(std::nearbyint(boxWidth / cell));
    const int th = static_cast<int>(std::nearbyint(boxHeight / cell));
    const TileIndex centre = GetClosestTileInTerritory(fromOrigin, player);
    TileIndex found;
    if (!FindValidSpawnPos(fromOrigin / cell - half, found, tw, th, centre, GetTerritoryInfo(player))) return position;
    return {cell * (half.x + static_cast<float>(found.x)) + m_originFloat.x, 0,
            cell * (half.y + static_cast<float>(found.y)) + m_originFloat.z};
}

// --- Preparing an arena

void TerritoryGrid::Clear(int width, int height, std::vector<TileDef> layers) {
    m_width = width;
    m_height = height;
    m_tileDefsTerritory = std::move(layers);
    m_internalGrid.assign(TileCount(), {});
}

void TerritoryGrid::MirrorTerritory() {
    const int own = (1 << LayerCount()) - 1;
    const std::vector<TerritoryTile> before = m_internalGrid;
    for (int y = 0; y < m_height; ++y) {
        for (int x = 0; x < m_width; ++x) {
            const int mirrored = before[Index(x, m_height - 1 - y)].m_territory & own;
            m_internalGrid[Index(x, y)].m_territory =
                (before[Index(x, y)].m_territory & own) | (mirrored << LayerCount());
        }
    }
}

int TerritoryGrid::FindClosestTerritoryTile(int sx, int sy, int bitmask) const {
    int closest = -1;
    int best = std::numeric_limits<int>::max();
    for (int y = 0; y < m_height; ++y) {
        for (int x = 0; x < m_width; ++x) {
            // Sideways counts double: cards rather stay in their lane.
            const int distance = 4 * (x - sx) * (x - sx) + (y - sy) * (y - sy);
            if (distance >= best || !TileMatchesTerritory(bitmask, x, y)) continue;
            best = distance;
            closest = static_cast<int>(Index(x, y));
        }
    }
    return closest;
}

void TerritoryGrid::BakeTerritoryInfo() {
    m_territoryInfo.assign(static_cast<std::size_t>(2 * LayerCount()), {});
    for (int layer = 0; layer < 2 * LayerCount(); ++layer) {
        TerritoryInfo& info = m_territoryInfo[static_cast<std::size_t>(layer)];
        info.m_bitMask = 1 << layer;
        for (int y = 0; y < m_height; ++y) {
            for (int x = 0; x < m_width; ++x) {
                info.m_nearestTileIdxMap.push_back(FindClosestTerritoryTile(x, y, info.m_bitMask));
                if (!TileMatchesTerritory(info, x, y)) continue;
                info.m_xMin = info.m_xMin < 0 ? x : std::min(info.m_xMin, x);
                info.m_yMin = info.m_yMin < 0 ? y : std::min(info.m_yMin, y);
                info.m_xMax = std::max(info.m_xMax, x);
                info.m_yMax = std::max(info.m_yMax, y);
            }
        }
    }
}
