#pragma once

#include <string>
#include <vector>

#include "engine/fixed/fixed_vector.h"
#include "engine/objects/component.h"

// A plan of the arena in tiles of a few kinds, for those who author it. No match reads it.
class ArenaGrid : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ArenaGrid>& type);

    struct TileDef {
        static void Describe(engine::TypeBuilder<TileDef>& type);
        std::string m_name;
        engine::Color m_col;
        int m_cost = 0;
    };
    enum class EditMode { Editable, Locked, LockedAndHidden };

    int GetTileAt(int x, int y, int oob) const { return Contains(x, y) ? m_map[Index(x, y)] : oob; }
    void SetTile(int x, int y, int t) {
        if (Contains(x, y)) m_map[Index(x, y)] = t;
    }
    const TileDef* GetTile(int tileDefIdx) const;
    int GetTileCost(int tileDefIdx) const;  // 0 for a kind that isn't defined

    bool IsPointWithinGrid(engine::Vec3 pos) const;
    void GetTileCoords(float x, float y, int& tx, int& ty) const;
    engine::Vec3 GetWorldCoords(int tx, int ty) const;  // the tile's lower corner
    bool IsBoxLegalSpawnPos(int x0, int y0, int w, int h) const;

    engine::Vec2 GetExtentsMin() const { return {}; }
    engine::Vec2 GetExtentsMax() const;
    engine::Vec2 GetCenter() const { return GetExtentsMax() * 0.5f; }
    FixedVec2 Origin() const { return m_origin; }

    void OnEdited();  // a map that is missing or has no size becomes a single tile

private:
    bool Contains(int x, int y) const {
        return x >= 0 && y >= 0 && x < m_width && y < m_height && Index(x, y) < m_map.size();
    }
    std::size_t Index(int x, int y) const { return static_cast<std::size_t>(y * m_width + x); }

    Fixed m_tileSize = Fixed::One;
    int m_width = 0;
    int m_height = 0;
    std::vector<int> m_map;  // row by row
    std::vector<TileDef> m_tileDefs;
    EditMode m_editMode = EditMode::Editable;
    FixedVec2 m_origin;
    engine::Vec3 m_originFloat;
};
const engine::EnumTable& EnumTableOf(ArenaGrid::EditMode);
