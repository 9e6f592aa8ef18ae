#pragma once

#include <string>
#include <vector>

#include "engine/content/content.h"

// An arena as its designer draws it: one half in characters, one a tile of one unit. The other half mirrors it.
class ArenaPlan : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<ArenaPlan>& type);

    struct Kind {
        static void Describe(engine::TypeBuilder<Kind>& type);
        std::string symbol;
        std::string name;
        engine::Color color;
        bool walkable = false;
        bool blocksFlyers = false;
        std::string region;
    };
    // Who stands in one region looks for enemies there and in its neighbours.
    struct Region {
        static void Describe(engine::TypeBuilder<Region>& type);
        std::string name;
        engine::Color color;
        std::string mirrored;  // what it is called on the other half; empty: the same
        std::vector<std::string> neighbours;
    };
    // Where the owner may place cards: all walkable ground up to so many tiles from the own edge.
    struct Layer {
        static void Describe(engine::TypeBuilder<Layer>& type);
        std::string name;
        engine::Color color;
        int reach = 0;
    };

    // --- The whole arena, both halves. Row 0 is the own edge.
    int Width() const { return static_cast<int>(m_rows.front().size()); }
    int Height() const { return 2 * static_cast<int>(m_rows.size()); }
    const Kind& KindAt(int x, int y) const;
    int KindIndex(const Kind& kind) const { return static_cast<int>(&kind - m_kinds.data()); }
    int RegionAt(int x, int y) const;
    std::vector<int> NeighboursOf(int region) const;

    const std::vector<Kind>& Kinds() const { return m_kinds; }
    const std::vector<Region>& Regions() const { return m_regions; }
    const std::vector<Layer>& Layers() const { return m_layers; }
    engine::Vec2 Corner() const { return m_corner; }
    engine::Vec2 EnemyGeneral() const { return m_enemyGeneral; }
    engine::Rect Playable() const { return m_playable; }

private:
    int RegionIndex(const std::string& name) const;

    std::vector<std::string> m_rows;  // from the middle line down to the own edge
    std::vector<Kind> m_kinds;        // the first is the one that nothing enters
    std::vector<Region> m_regions;
    std::vector<Layer> m_layers;
    engine::Vec2 m_corner;        // x and z of the first tile's corner
    engine::Vec2 m_enemyGeneral;  // where the paths of the own side lead
    engine::Rect m_playable;      // measured from the corner
};
