#pragma once

#include <optional>
#include <span>
#include <vector>

#include "game/player/catalogue/stats_container.h"
#include "game/player/catalogue/unit_definition.h"

class UnitContainerFrontEnd;

// What a display format may call, as "#Name(first,second)".
enum class StatFormatValidFunctions : std::int32_t { GetTotalTickValue = 10002, Multiply = 10201 };
const engine::EnumTable& EnumTableOf(StatFormatValidFunctions);

// Knows how a unit's stats are found in its data and how they grow with the card's level; as an asset, the rows that
// the front end describes stats with.
class StatList : public engine::Asset {
public:
    enum class UpgradeType { Level };
    struct StatOwner {
        bool isUnitStat = false;
        bool isAbilityStat = false;
    };

    static void Describe(engine::TypeBuilder<StatList>& type);
    static StatList* Instance();  // none without the asset

    // --- The stat at a card level, exact on every machine. Nothing where the source has no number.
    static std::optional<Fixed> GetCurrentValue(const UnitStatData& stat, const UnitDefinition* unit, int level);
    static std::optional<Fixed> GetCurrentValue(const UnitStatData& stat, const AnimationValues* unit, int level);
    static std::optional<Fixed> GetCurrentValue(const UnitStatData& stat, const TargetingPriorities& unit, int level);

    // --- What the data says, before any level: null when missing
    static QM::DataValue GetBaseValueByPath(const UnitDefinition* unit, const StatPath& path);
    static QM::DataValue GetBaseValueByPath(const AnimationValues* unit, const StatPath& path);
    static QM::DataValue GetBaseValueByPath(const TargetingPriorities& unit, int index);  // whom it aims at, in words

    // What one level adds to the base value; 0 for a base that is no number.
    static Fixed GetLevelIncreasePerUpgrade(const QM::DataValue& baseValue);

    // --- For the player to read; the simulation never does. With formatting a text, else the raw value; null for none.
    static QM::DataValue GetValueFromStatMetaData(const UnitStat_MetaData& meta, const UnitDefinition* unit,
                                                  const UnitContainerFrontEnd* container, int level,
                                                  bool forceShowDecimals, bool applyFormatting);
    // One word of a display format: "STR_...", "@Health", "#Multiply(a,b)", "#GetTotalTickValue(each,duration,rate)",
    // or anything else, which stands for itself.
    static QM::DataValue FindValue(const UnitDefinition* unit, const UnitContainerFrontEnd* container, int level,
                                   const std::string& formatKey, bool applyFormatting);
    static std::string ApplyStatFormatting(std::string resultValue, const UnitStat_MetaData& meta,
                                           const UnitDefinition* unit, const UnitContainerFrontEnd* container,
                                           int level);
    static std::string FormatValueObject(const QM::DataValue& value, bool showDecimal);
    // "12 * 3", from left to right. Empty for an unknown sign or a division by 0.
    static std::string EvaluateExpression(std::string_view calculation, std::string_view decimalFormatting);
    static std::string MovementSpeedFormatting(float movementSpeed);  // a word

    // --- Rows
    static const UnitStat_MetaData* FindStatDataForStatType(UnitStatType type);  // the first, or none
    static StatDataSource GetStatDataSourceByStatPath(std::string_view path);
    static StatOwner GetStatSource(UnitStatType type);
    bool ShowDecimalPlaceForType(UnitStatType type) const;
    int StatCount() const { return static_cast<int>(m_statRows.size()); }
    void AddStat(UnitStat_MetaData row) { m_statRows.push_back(std::move(row)); }

    std::vector<UnitStatType> m_displayDecimalValues;
    std::vector<UnitStat_MetaData> m_statRows;

private:
    static Fixed GetIncreasePerUpgrade_Internal(UpgradeType type, Fixed baseValue);
    static Fixed GetCurrentValue_Internal(Fixed baseValue, int level, StatUpgradeMode mode, const StatRamp* ramp);
    static std::span<const UnitStat_MetaData> Rows();
};
