#pragma once

#include <map>
#include <optional>

#include "game/sim/entities/entity_parts.h"

// The numbers of every entity that is given them. The map belongs to the test, which may still change it.
class SharedStats : public EntityStats {
public:
    explicit SharedStats(const std::map<UnitStatType, Fixed>& stats) : m_stats(stats) {}
    std::optional<Fixed> GetStatValue(UnitStatType type, const LockstepEntity&,
                                      std::optional<Fixed> fallback) const override {
        const auto found = m_stats.find(type);
        return found == m_stats.end() ? fallback : found->second;
    }

private:
    const std::map<UnitStatType, Fixed>& m_stats;
};
