/*
 * Answers what lies on a tile of the whole arena from the one half that is drawn. A tile is folded
 * onto the drawn rows to find its character, the character leads to a kind, and the kind names a
 * region. Regions refer to each other by name, and callers get indices into the list of regions
 * instead. A character or name that the plan doesn't list throws an engine::Error.
 */
#include "game/client/arena_plan.h"

#include <algorithm>

#include "engine/base/error.h"

void ArenaPlan::Kind::Describe(engine::TypeBuilder<Kind>& type) {
    type.Record("ArenaPlan.Kind");
    ENGINE_FIELDS(symbol, name, color, walkable, blocksFlyers, region);
}

void ArenaPlan::Region::Describe(engine::TypeBuilder<Region>& type) {
    type.Record("ArenaPlan.Region");
    ENGINE_FIELDS(name, color, mirrored, neighbours);
}

void ArenaPlan::Layer::Describe(engine::TypeBuilder<Layer>& type) {
    type.Record("ArenaPlan.Layer");
    ENGINE_FIELDS(name, color, reach);
}

void ArenaPlan::Describe(engine::TypeBuilder<ArenaPlan>& type) {
    type.Class<engine::Asset>("ArenaPlan");
    ENGINE_FIELDS(m_rows, m_kinds, m_regions, m_layers, m_corner, m_enemyGeneral, m_playable);
}

const ArenaPlan::Kind& ArenaPlan::KindAt(int x, int y) const {
    const int half = Height() / 2;
    // Folds both halves onto the rows, which start at the middle line. With 3 rows the height is
    // 6: y 2 and y 3 both give row 0, while y 0 and y 5 give row 2, the edge.
    const int fromMiddle = y < half ? half - 1 - y : y - half;
    // A negative coordinate turns into a huge index in the cast, so at() throws for it as it does
    // for one past the end.
    const char symbol = m_rows.at(static_cast<std::size_t>(fromMiddle)).at(static_cast<std::size_t>(x));
    const auto kind = std::ranges::find(m_kinds, std::string(1, symbol), &Kind::symbol);
    if (kind == m_kinds.end()) throw engine::Error(std::string("the arena's plan has no kind '") + symbol + "'");
    return *kind;
}

int ArenaPlan::RegionIndex(const std::string& name) const {
    const auto region = std::ranges::find(m_regions, name, &Region::name);
    if (region == m_regions.end()) throw engine::Error("the arena's plan has no region \"" + name + "\"");
    return static_cast<int>(region - m_regions.begin());
}

int ArenaPlan::RegionAt(int x, int y) const {
    const int region = RegionIndex(KindAt(x, y).region);
    const std::string& mirrored = m_regions[static_cast<std::size_t>(region)].mirrored;
    // Only the far half is renamed. With 3 rows that is y 3 to 5; a region without a mirrored name
    // keeps its index there.
    return y >= Height() / 2 && !mirrored.empty() ? RegionIndex(mirrored) : region;
}

std::vector<int> ArenaPlan::NeighboursOf(int region) const {
    std::vector<int> neighbours;
    for (const std::string& name : m_regions.at(static_cast<std::size_t>(region)).neighbours) {
        neighbours.push_back(RegionIndex(name));
    }
    return neighbours;
}
