#pragma once

#include <memory>
#include <string>

// Whose stats an entity reads, and at which level. Shared: what a parent hands to those it spawns stays the same
// object.
struct UnitStatsInfo {
    std::string unitId;
    int unitLevel = 1;
    bool operator==(const UnitStatsInfo&) const = default;
};
using UnitStatsInfoPtr = std::shared_ptr<const UnitStatsInfo>;
