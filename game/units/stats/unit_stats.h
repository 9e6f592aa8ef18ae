#pragma once

#include <map>
#include <string>

#include "game/player/catalogue/unit_stat_data.h"
#include "game/player/catalogue/unit_stats_info.h"
#include "game/sim/entities/entity_parts.h"

class MatchPlayer;

// The numbers of one entity: whose stats it reads, at which level, and which of them the match replaces.
class UnitStats : public EntityStats {
public:
    UnitStats(const LockstepEntity& entity, const MatchPlayer* player) : UnitStats(GetStats(entity, player)) {}
    explicit UnitStats(UnitStatsInfoPtr statsInfo) : m_statsInfo(std::move(statsInfo)) {}

    int Level() const { return m_statsInfo ? m_statsInfo->unitLevel : 1; }
    UnitStatsInfoPtr GetStatsInfo() const override { return m_statsInfo; }
    const StatsData_Container* StatsDataContainer() const { return m_statsDataContainer; }
    void SetUnitStatsData(const StatsData_Container* stats) { m_statsDataContainer = stats; }

    // From now on every stat whose data lies at `statPath` has this value.
    void SetStatOverride(const std::string& statPath, Fixed value) { m_statOverrides[statPath] = value; }

    std::optional<Fixed> GetStatValue(UnitStatType type, const LockstepEntity& entity,
                                      std::optional<Fixed> fallback) const override;

    // Summoned units read their parent's stats where the parent is a card, and else their own at the parent's level.
    // None for an entity that is no card and has no level of its own.
    static UnitStatsInfoPtr GetStats(const LockstepEntity& entity, const MatchPlayer* player);

private:
    UnitStatsInfoPtr m_statsInfo;  // the parent's own object where it reads the parent's
    std::map<std::string, Fixed, std::less<>> m_statOverrides;
    const StatsData_Container* m_statsDataContainer = nullptr;
};
