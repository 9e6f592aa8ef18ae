#include "game/client/arena_plan.h"

#include <algorithm>

#include "engine/base/error.h"

void ArenaPlan::Kind::Describe(engine::TypeBuilder<Kind>& type) {
    type.Record("ArenaPlan.Kind");
    type.Field("symbol", &Kind::symbol);
    type.Field("name", &Kind::name);
    type.Field("color", &Kind::color);
    type.Field("walkable", &Kind::walkable);
    type.Field("blocksFlyers", &Kind::blocksFlyers);
    type.Field("region", &Kind::region);
}

void ArenaPlan::Region::Describe(engine::TypeBuilder<Region>& type) {
    type.Record("ArenaPlan.Region");
    type.Field("name", &Region::name);
    type.Field("color", &Region::color);
    type.Field("mirrored", &Region::mirrored);
    type.Field("neighbours", &Region::neighbours);
}

void ArenaPlan::Layer::Describe(engine::TypeBuilder<Layer>& type) {
    type.Record("ArenaPlan.Layer");
    type.Field("name", &Layer::name);
    type.Field("color", &Layer::color);
    type.Field("reach", &Layer::reach);
}

void ArenaPlan::Describe(engine::TypeBuilder<ArenaPlan>& type) {
    type.Class<engine::Asset>("ArenaPlan");
    type.Field("m_rows", &ArenaPlan::m_rows);
    type.Field("m_kinds", &ArenaPlan::m_kinds);
    type.Field("m_regions", &ArenaPlan::m_regions);
    type.Field("m_layers", &ArenaPlan::m_layers);
    type.Field("m_corner", &ArenaPlan::m_corner);
    type.Field("m_enemyGeneral", &ArenaPlan::m_enemyGeneral);
    type.Field("m_playable", &ArenaPlan::m_playable);
}

const ArenaPlan::Kind& ArenaPlan::KindAt(int x, int y) const {
    const int half = Height() / 2;
    const int fromMiddle = y < half ? half - 1 - y : y - half;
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
    return y >= Height() / 2 && !mirrored.empty() ? RegionIndex(mirrored) : region;
}

std::vector<int> ArenaPlan::NeighboursOf(int region) const {
    std::vector<int> neighbours;
    for (const std::string& name : m_regions.at(static_cast<std::size_t>(region)).neighbours) {
        neighbours.push_back(RegionIndex(name));
    }
    return neighbours;
}
