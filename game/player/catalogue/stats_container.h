#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "game/player/catalogue/stat_sources.h"
#include "game/player/catalogue/unit_stat_data.h"

// Whose stat a row shows; PassiveAbility counts as both others.
enum class StatSource : std::int32_t { Unit = 1, Ability = 2, PassiveAbility = 3 };
const engine::EnumTable& EnumTableOf(StatSource);

enum class FrontendStatDisplayPanel : std::int32_t { Hidden, Unit, Ability };
const engine::EnumTable& EnumTableOf(FrontendStatDisplayPanel);

// A stat as the player sees it.
struct UnitStat_MetaData {
    static void Describe(engine::TypeBuilder<UnitStat_MetaData>& type);

    UnitStatData StatData;
    std::string LocalizationKey;  // text id of its name
    std::string DisplayFormat;
    bool FormatAsPercentage = false;
    engine::Ref<engine::Asset> IconSprite;
    ::StatSource StatSource = ::StatSource::Unit;
    FrontendStatDisplayPanel VisibilityInFrontend = FrontendStatDisplayPanel::Unit;
};

// A row borrowed from another unit, with some of its fields replaced.
struct UnitStat_Reference {
    enum class StatOverrides : std::int32_t {
        None = 0,
        LocalizationKey = 1,
        IconSprite = 2,
        VisibilityInFrontend = 4,
        UpgradeMode = 8,
        DisplayFormat = 16,
        FormatAsPercentage = 32,
    };

    static void Describe(engine::TypeBuilder<UnitStat_Reference>& type);

    const StatsContainer* StatContainer() const;
    std::optional<UnitStat_MetaData> GetMetaStats() const;  // nothing when the other unit has no such row

    engine::Ref<DisplayedStats> FrontEndContainer;
    UnitStat_MetaData RefOverrides;
    UnitStatType StatType = UnitStatType::Health;
    std::string UnitId;
    StatOverrides Overrides = StatOverrides::None;
};
const engine::EnumTable& EnumTableOf(UnitStat_Reference::StatOverrides);

// A row of one of the two kinds.
class UnitStatsHolder {
public:
    enum class UnitStatClassType : std::int32_t { Meta, Ref };

    static void Describe(engine::TypeBuilder<UnitStatsHolder>& type);

    // A row of "UnitStatList": "Health", or ["Duration", tab], or ["Duration", tab, whose].
    void LoadShort(const engine::ContentNode& node, engine::Loading& loading);

    UnitStatsHolder() = default;
    explicit UnitStatsHolder(UnitStat_MetaData row) : m_metaData(std::move(row)) {}
    explicit UnitStatsHolder(UnitStat_Reference row)
        : m_currentType(UnitStatClassType::Ref), m_refData(std::move(row)) {}

    UnitStatClassType CurrentType() const { return m_currentType; }
    UnitStatType StatType() const;

    // None for a row of the other kind.
    const UnitStat_MetaData* MetaData() const;
    const UnitStat_Reference* RefData() const;

private:
    UnitStatClassType m_currentType = UnitStatClassType::Meta;
    mutable UnitStat_MetaData m_metaData;
    mutable bool m_awaitsListedRow = false;  // the list is not read while content loads
    UnitStat_Reference m_refData;
};
const engine::EnumTable& EnumTableOf(UnitStatsHolder::UnitStatClassType);

// The rows that a unit shows, in the order of display.
class StatsContainer : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<StatsContainer>& type);

    void AddStat(UnitStatsHolder row) { UnitStatsList.push_back(std::move(row)); }
    // By so many places. False when the row is none of this list's, or would leave it.
    bool MoveStatInList(const UnitStatsHolder& row, int indexDifference);
    void DeleteStatAt(int index) { UnitStatsList.erase(UnitStatsList.begin() + index); }

    bool ContainsStat(UnitStatType type) const { return GetStatForDefinitionByStatType(type, false) != nullptr; }
    const UnitStatsHolder* GetStatForDefinitionByStatType(UnitStatType type, bool isRef) const;  // the first, or none
    std::vector<UnitStatType> GetUnitStatTypeList() const;
    std::vector<const UnitStat_MetaData*> GetUnitStatsOfTypeMeta() const;
    std::vector<const UnitStat_Reference*> GetUnitStatsOfTypeRef() const;

    std::vector<UnitStatsHolder> UnitStatsList;
};
