/*
 * Works out a unit's stats at a given level and looks up the rows that describe them. A stat's
 * path leads to a base number in the unit's definition or its animation values, and the stat's
 * upgrade mode says how the level raises it. The rows come from one shared asset; without it, the
 * lookups act as if the list were empty. Where no base number is found, GetCurrentValue returns no
 * value instead of zero.
 */
#include "game/player/catalogue/stat_list.h"

#include <algorithm>

#include "game/core/settings/settings_asset.h"
#include "game/core/text/text.h"

namespace {

// Only what the data stores as a number counts: never a text that looks like one.
std::optional<Fixed> NumberIn(const QM::DataValue& value) {
    if (const auto* fixed = std::get_if<Fixed>(&value)) return *fixed;
    // The way through double is exact up to 2^53; larger whole numbers can lose their last digits.
    if (const auto* whole = std::get_if<std::int64_t>(&value))
        return Fixed::CreateFromDouble(static_cast<double>(*whole));
    if (const auto* decimal = std::get_if<double>(&value)) return Fixed::CreateFromDouble(*decimal);
    return std::nullopt;
}

}  // namespace

void StatList::Describe(engine::TypeBuilder<StatList>& type) {
    type.Class<engine::Asset>("StatList");
    ENGINE_FIELDS(m_displayDecimalValues, m_statRows);
}

StatList* StatList::Instance() {
    // Made on the first call and shared by all later ones.
    static QM::SharedAsset<StatList> shared("UnitStatList");
    return shared.Get();
}

// --- Values at a level

std::optional<Fixed> StatList::GetCurrentValue(const UnitStatData& stat, const UnitDefinition* unit, int level) {
    if (!unit || !unit->BaseData()) return std::nullopt;
    const std::optional<Fixed> base = stat.DefinitionMapping.Calculate(*unit->BaseData());
    if (!base) return std::nullopt;
    return GetCurrentValue_Internal(*base, level, stat.UpgradeMode, stat.StatRamp.Get());
}

std::optional<Fixed> StatList::GetCurrentValue(const UnitStatData& stat, const AnimationValues* unit, int level) {
    const std::optional<Fixed> base = NumberIn(GetBaseValueByPath(unit, stat.DefinitionMapping));
    if (!base) return std::nullopt;
    // No ramp is passed for animation values, so a stat in StatRamp mode keeps its base value at
    // each level.
    return GetCurrentValue_Internal(*base, level, stat.UpgradeMode, nullptr);
}

std::optional<Fixed> StatList::GetCurrentValue(const UnitStatData&, const TargetingPriorities&, int) {
    return std::nullopt;  // words, never a number
}

// The level counts from 1, where the default mode gives the base value itself. With an increment
// of 10 hundredths, a base of 200 gains 20 per level and is 240 at level 3. Each step is taken
// from the base, so the growth is linear and doesn't compound.
Fixed StatList::GetCurrentValue_Internal(Fixed baseValue, int level, StatUpgradeMode mode, const StatRamp* ramp) {
    switch (mode) {
        case StatUpgradeMode::None:
        case StatUpgradeMode::ShowOnly:
            return baseValue;
        case StatUpgradeMode::StatRamp:
            // The ramp is given the number of upgrades, not the level: level 1 passes 0. Without a
            // ramp the base value stands.
            return ramp ? ramp->GetValueUpgradeAmount(baseValue, level - 1) : baseValue;
        default:
            return baseValue + GetIncreasePerUpgrade_Internal(UpgradeType::Level, baseValue) * (level - 1);
    }
}

Fixed StatList::GetIncreasePerUpgrade_Internal(UpgradeType /*type*/, Fixed baseValue) {
    // The product is formed before the division, so it has to fit into a Fixed as well as the
    // result.
    return baseValue * CardLevelRules::Get().LevelUpgradeIncrementHundredths() / 100;
}

Fixed StatList::GetLevelIncreasePerUpgrade(const QM::DataValue& baseValue) {
    // Here a value that isn't a number counts as zero, so its increase is zero too.
    return GetIncreasePerUpgrade_Internal(UpgradeType::Level, NumberIn(baseValue).value_or(Fixed::Zero));
}

// --- Base values

QM::DataValue StatList::GetBaseValueByPath(const UnitDefinition* unit, const StatPath& path) {
    if (!unit || !unit->BaseData()) return {};
    const std::optional<Fixed> value = path.Calculate(*unit->BaseData());
    return value ? QM::DataValue(*value) : QM::DataValue();
}

QM::DataValue StatList::GetBaseValueByPath(const AnimationValues* unit, const StatPath& path) {
    const std::vector<std::string>& keys = path.Keys();
    // Animation values are addressed by exactly two keys; a path of another length gives an empty
    // value.
    return unit && keys.size() == 2 ? unit->GetValue(keys[0], keys[1]) : QM::DataValue();
}

// An entry that targets both gives the air text, a comma and the ground text. One that targets
// neither gives an empty text, while an index out of range or a null entry gives an empty value.
QM::DataValue StatList::GetBaseValueByPath(const TargetingPriorities& unit, int index) {
    if (index < 0 || index >= std::ssize(unit) || !unit[index]) return {};
    std::string words;
    if (unit[index]->TargetsAir()) words = QM::Text::Get("STR_STAT_AIR");
    if (unit[index]->TargetsGround()) {
        if (!words.empty()) words += ", ";
        words += QM::Text::Get("STR_STAT_GROUND");
    }
    return words;
}

// --- Rows

std::span<const UnitStat_MetaData> StatList::Rows() {
    // The span points into the shared asset's own rows, so it must not be kept longer than they
    // last.
    const StatList* list = Instance();
    if (!list) return {};
    return list->m_statRows;
}

// The first row of the type wins. The pointer leads into the asset and is no copy; it is null when
// no row matches.
const UnitStat_MetaData* StatList::FindStatDataForStatType(UnitStatType type) {
    const auto rows = Rows();
    const auto found = std::find_if(rows.begin(), rows.end(),
                                    [&](const UnitStat_MetaData& row) { return row.StatData.StatType == type; });
    return found == rows.end() ? nullptr : &*found;
}

StatDataSource StatList::GetStatDataSourceByStatPath(std::string_view path) {
    for (const UnitStat_MetaData& row : Rows()) {
        if (row.StatData.DefinitionMapping.Text() == path) return row.StatData.StatDataSource;
    }
    // A path that no row has is taken to belong to the unit definitions.
    return StatDataSource::UnitDefinitions;
}

// A type can have several rows, so the sources of all of them are joined before the test: one Unit
// row and one Ability row set both results. This needs the two values to have separate bits.
StatList::StatOwner StatList::GetStatSource(UnitStatType type) {
    int sources = 0;
    for (const UnitStat_MetaData& row : Rows()) {
        if (row.StatData.StatType == type) sources |= static_cast<int>(row.StatSource);
    }
    return {.isUnitStat = (sources & static_cast<int>(StatSource::Unit)) != 0,
            .isAbilityStat = (sources & static_cast<int>(StatSource::Ability)) != 0};
}

bool StatList::ShowDecimalPlaceForType(UnitStatType type) const {
    return std::find(m_displayDecimalValues.begin(), m_displayDecimalValues.end(), type) !=
           m_displayDecimalValues.end();
}
