#pragma once

#include <vector>

#include "game/sim/grid/abstract_grid.h"
#include "game/sim/grid/env_grid.h"

class Player;

// The layers that a tile lies in: bits 0 to n-1 are the first player's, the next n the second's.
struct TerritoryTile {
    int m_territory = 0;
    TerritoryTile Clone() const { return *this; }
};

// Stored as the plain number.
template <>
struct engine::FieldKind<TerritoryTile> {
    static void Load(const ContentNode& node, TerritoryTile& tile, Loading& loading) {
        FieldKind<int>::Load(node, tile.m_territory, loading);
    }
    static void Copy(const TerritoryTile& from, TerritoryTile& to, const CopyMap&) { to = from; }
};

// Where players may place their cards, as painted on the arena: for each player a sequence of growing layers, and more
// for when its tower has fallen. Read by placement and the computer opponent, outside the simulation, but for what a
// peer's cards are held to.
class TerritoryGrid : public AbstractGrid<TerritoryTile> {
public:
    static void Describe(engine::TypeBuilder<TerritoryGrid>& type);

    // What is looked up of one layer of one player.
    struct TerritoryInfo {
        static void Describe(engine::TypeBuilder<TerritoryInfo>& type);
        int m_bitMask = 0;
        int m_xMin = -1;  // inclusive bounds
        int m_yMin = -1;
        int m_xMax = -1;
        int m_yMax = -1;
        std::vector<int> m_nearestTileIdxMap;  // for every tile of the grid: the nearest one inside the layer
    };
    struct TileIndex {
        int x = -1;
        int y = -1;
    };

    int LayerCount() const { return static_cast<int>(m_tileDefsTerritory.size()); }
    const TerritoryInfo& GetTerritoryInfo(const Player& player) const;  // of the layer that it has now

    bool TileMatchesTerritory(int bitMask, int tx, int ty) const;  // raises an error unless the mask is a single bit
    bool TileMatchesTerritory(const TerritoryInfo& info, int tx, int ty) const {
        return TileMatchesTerritory(info.m_bitMask, tx, ty);
    }
    bool IsPointInTerritory(engine::Vec2 worldXZ, const TerritoryInfo& info) const;
    bool IsCircleInTerritory(engine::Vec2 worldXZ, const TerritoryInfo& info, float radius) const;
    bool IsValidSpawnPos(int tx, int ty, int tw, int th, const TerritoryInfo& info) const;
    // Whether a tile there or next to it lies in that layer of that player.
    bool IsHeldInSimulation(FixedVec3 place, int playerIdx, int layer) const;
    TileIndex GetClosestTileInTerritory(engine::Vec2 fromOrigin, const Player& player) const;
    // The place nearest to the wanted one where a box fits into the player's layer; the place itself when none is near.
    engine::Vec3 ConstrainToTerritory(engine::Vec3 position, const Player& player, float boxWidth,
                                      float boxHeight) const;

    // --- For the tool that prepares an arena
    void Clear(int width, int height, std::vector<TileDef> layers);  // no tile lies in any layer
    const std::vector<TerritoryInfo>& TerritoryInfos() const { return m_territoryInfo; }
    void MirrorTerritory();                                           // the second player's layers from the first's
    void BakeTerritoryInfo();                                         // bounds and nearest tiles of every layer
    int FindClosestTerritoryTile(int sx, int sy, int bitmask) const;  // -1 when none matches

protected:
    TerritoryTile ConstructTileAtCoords(int, int) const override { return {}; }

private:
    bool FindValidSpawnPos(engine::Vec2 bottomLeft, TileIndex& found, int tw, int th, TileIndex centre,
                           const TerritoryInfo& info) const;

    std::vector<TileDef> m_tileDefsTerritory;
    std::vector<TerritoryInfo> m_territoryInfo;  // the first player's layers, then the second's
};
