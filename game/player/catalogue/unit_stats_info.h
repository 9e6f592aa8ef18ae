#pragma once

#include <functional>
#include <memory>
#include <string>

// Whose stats an entity reads, and at which level. Shared: what a parent hands to those it spawns stays the same
// object.
struct UnitStatsInfo {
    static constexpr const char* c_invalidId = "__invalid_unit__";
    static constexpr int c_invalidLevel = -1;
    static UnitStatsInfo CreateInvalid() { return {c_invalidId, c_invalidLevel}; }

    std::string unitId;
    int unitLevel = 1;
    bool operator==(const UnitStatsInfo&) const = default;
};
using UnitStatsInfoPtr = std::shared_ptr<const UnitStatsInfo>;

// A card as its owner has it.
struct CardAtLevel {
    std::string unitId;
    int level = 1;
};

template <>
struct std::hash<UnitStatsInfo> {
    std::size_t operator()(const UnitStatsInfo& unit) const {
        return std::hash<std::string>()(unit.unitId) ^ static_cast<std::size_t>(unit.unitLevel);
    }
};
