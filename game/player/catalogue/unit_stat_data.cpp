/*
 * Gives the type system the names under which unit stats and their enums appear in data, and finds
 * a stat by its type. The numbers in the enum tables have to match the order of the enumerators,
 * so a change to one needs the same change to the other.
 */
#include "game/player/catalogue/unit_stat_data.h"

#include <algorithm>

const engine::EnumTable& EnumTableOf(StatUpgradeMode) {
    static constexpr engine::EnumMember members[] = {
        {"None", 0}, {"StandardPercentage", 1}, {"StatRamp", 2}, {"ShowOnly", 3}};
    static constexpr engine::EnumTable table{"StatUpgradeMode", members};
    return table;
}

const engine::EnumTable& EnumTableOf(StatDataSource) {
    static constexpr engine::EnumMember members[] = {
        {"UnitDefinitions", 0}, {"AnimationMetaData", 1}, {"TargetingComponent", 2}};
    static constexpr engine::EnumTable table{"StatList.StatDataSource", members};
    return table;
}

void UnitStatData::Describe(engine::TypeBuilder<UnitStatData>& type) {
    type.Record("StatList.UnitStatData");
    ENGINE_FIELDS(StatType, DefinitionMapping, Index, UpgradeMode, StatRamp, StatDataSource);
}

void StatsData_Container::Describe(engine::TypeBuilder<StatsData_Container>& type) {
    type.Record("StatsData_Container");
    ENGINE_FIELDS(StatsDataList);
}

const UnitStatData* StatsData_Container::GetStatsData(UnitStatType type) const {
    // A linear search, so of two entries with the same type the earlier one wins. The result
    // points into StatsDataList and holds only until that list changes.
    const auto found = std::find_if(StatsDataList.begin(), StatsDataList.end(),
                                    [&](const UnitStatData& stat) { return stat.StatType == type; });
    return found == StatsDataList.end() ? nullptr : &*found;
}
