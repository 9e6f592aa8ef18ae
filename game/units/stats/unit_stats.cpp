/*
 * Settles whose numbers an entity reads and at which level, then looks up single stats with that
 * choice. GetStats makes the choice when the object is built from an entity; GetStatValue relies
 * on its level later, and gives the fallback until SetUnitStatsData has supplied the table of
 * stats.
 */
#include "game/units/stats/unit_stats.h"

#include "game/player/catalogue/stat_list.h"
#include "game/sim/host/match_host.h"

namespace {

bool IsPlayable(const UnitDefinition* unit) {
    return unit && unit->PlayerSpawnableDef();
}

std::optional<Fixed> ValueFromSource(const UnitStatData& stat, const LockstepEntity& entity, int level) {
    switch (stat.StatDataSource) {
        case StatDataSource::UnitDefinitions:
            return StatList::GetCurrentValue(stat, entity.GetUnitDefinition(), level);
        case StatDataSource::AnimationMetaData:
            return StatList::GetCurrentValue(stat, entity.AnimationMetaData(), level);
        case StatDataSource::TargetingComponent:
            return StatList::GetCurrentValue(stat, entity.TargetingData(), level);
    }
    // A source without a case leads GetStatValue to its fallback.
    return std::nullopt;
}

}  // namespace

std::optional<Fixed> UnitStats::GetStatValue(UnitStatType type, const LockstepEntity& entity,
                                             std::optional<Fixed> fallback) const {
    if (type == UnitStatType::None || !m_statsInfo || !m_statsDataContainer) return fallback;
    const UnitStatData* stat = m_statsDataContainer->GetStatsData(type);
    if (!stat) return fallback;
    // Looked up before the source, so an override holds even where the source would give no value.
    const auto replaced = m_statOverrides.find(stat->DefinitionMapping.Text());
    if (replaced != m_statOverrides.end()) return replaced->second;
    const std::optional<Fixed> value = ValueFromSource(*stat, entity, m_statsInfo->unitLevel);
    return value ? value : fallback;
}

UnitStatsInfoPtr UnitStats::GetStats(const LockstepEntity& entity, const MatchPlayer* player) {
    const UnitDefinition* own = entity.GetUnitDefinition();
    if (!own) return nullptr;

    const UnitSource& units = UnitSource::Get();
    const LockstepEntity* parent = entity.Parent();
    const UnitStatsInfoPtr parentStats = parent && parent->Stats() ? parent->Stats()->GetStatsInfo() : nullptr;
    const bool readsAnother = parent && !own->StatsUnitId().empty();
    if (parent && !readsAnother) {
        const UnitDefinition* parentUnit = parent->GetUnitDefinition();
        // The parent's pointer is handed on as it is, and is null when the parent has no stats.
        if (parentUnit && (parentUnit->IsGeneral() || IsPlayable(parentUnit))) return parentStats;
    }

    const std::string& unitId = readsAnother ? own->StatsUnitId() : own->UnitId();
    // A borrowed id never counts as a fixed level, so it has to name a playable unit to pass the
    // next check.
    const bool hasFixedLevel = !readsAnother && (own->IsGeneral() || own->IsStructure());
    if (!hasFixedLevel && !IsPlayable(readsAnother ? units.GetUnitDefinition(unitId) : own)) return nullptr;

    // Neutral units belong to no deck.
    const int parentLevel = parentStats ? parentStats->unitLevel : 1;
    if (!player) return std::make_shared<UnitStatsInfo>(UnitStatsInfo{unitId, parentLevel});
    // The parent's level matters only outside the deck: under a parent of level 5 such a unit is
    // asked for at 5, while one in the deck or with a fixed level is asked for with -1.
    if (hasFixedLevel || units.HasUnitInPlayerDeck(player->PeerId(), unitId))
        return units.GetStatsForUnit(player->PeerId(), unitId, -1);
    return units.GetStatsForUnit(player->PeerId(), unitId, parentLevel);
}
