#pragma once

#include <cstdint>
#include <vector>

#include "game/player/catalogue/stat_path.h"
#include "game/player/catalogue/stat_ramp.h"
#include "game/player/catalogue/unit_stat_type.h"

enum class StatUpgradeMode : std::int32_t { None, StandardPercentage, StatRamp, ShowOnly };
const engine::EnumTable& EnumTableOf(StatUpgradeMode);

enum class StatDataSource : std::int32_t { UnitDefinitions, AnimationMetaData, TargetingComponent };
const engine::EnumTable& EnumTableOf(StatDataSource);

// One stat of a unit: where its base value lies, and how it grows with the card's level.
struct UnitStatData {
    static void Describe(engine::TypeBuilder<UnitStatData>& type);

    UnitStatType StatType = UnitStatType::None;
    StatPath DefinitionMapping;
    int Index = 0;  // of the entry, for the targeting component
    StatUpgradeMode UpgradeMode = StatUpgradeMode::None;
    engine::Ref<::StatRamp> StatRamp;
    ::StatDataSource StatDataSource = ::StatDataSource::UnitDefinitions;
};

// The stats that the simulation may ask of a unit.
class StatsData_Container {
public:
    static void Describe(engine::TypeBuilder<StatsData_Container>& type);

    void SetStatsData(std::vector<UnitStatData> stats) { StatsDataList = std::move(stats); }
    const UnitStatData* GetStatsData(UnitStatType type) const;  // the first of that type, or none

    std::vector<UnitStatData> StatsDataList;
};
