/*
 * Keeps the stat rows that a unit displays and finds what each of them shows. A holder has either
 * a row of its own or a reference to another unit's row. Rows in the short form start with little
 * more than their type, and the first MetaData call completes them from StatList; references are
 * looked up in the other unit's container at each GetMetaStats call. Searches return pointers into
 * the container's vector, which hold only until the list is changed.
 */
#include "game/player/catalogue/stats_container.h"

#include <algorithm>
#include <utility>

#include "game/player/catalogue/stat_list.h"

const engine::EnumTable& EnumTableOf(StatSource) {
    // As bits, 3 is Unit and Ability together.
    static constexpr engine::EnumMember members[] = {{"Unit", 1}, {"Ability", 2}, {"PassiveAbility", 3}};
    static constexpr engine::EnumTable table{"StatList.StatSource", members};
    return table;
}

const engine::EnumTable& EnumTableOf(FrontendStatDisplayPanel) {
    static constexpr engine::EnumMember members[] = {{"Hidden", 0}, {"Unit", 1}, {"Ability", 2}};
    static constexpr engine::EnumTable table{"StatList.FrontendStatDisplayPanel", members};
    return table;
}

const engine::EnumTable& EnumTableOf(UnitStat_Reference::StatOverrides) {
    // Each value is a bit of its own, so one reference can replace several fields: 17 is
    // LocalizationKey and DisplayFormat.
    static constexpr engine::EnumMember members[] = {
        {"None", 0},        {"LocalizationKey", 1}, {"IconSprite", 2},         {"VisibilityInFrontend", 4},
        {"UpgradeMode", 8}, {"DisplayFormat", 16},  {"FormatAsPercentage", 32}};
    static constexpr engine::EnumTable table{"StatList.UnitStat_Reference.StatOverrides", members, true};
    return table;
}

const engine::EnumTable& EnumTableOf(UnitStatsHolder::UnitStatClassType) {
    static constexpr engine::EnumMember members[] = {{"Meta", 0}, {"Ref", 1}};
    static constexpr engine::EnumTable table{"StatList.UnitStatsHolder.UnitStatClassType", members};
    return table;
}

void UnitStat_MetaData::Describe(engine::TypeBuilder<UnitStat_MetaData>& type) {
    type.Record("StatList.UnitStat_MetaData");
    ENGINE_FIELDS(StatData, LocalizationKey, DisplayFormat, FormatAsPercentage, IconSprite, StatSource,
                  VisibilityInFrontend);
}

// --- Borrowed rows

void UnitStat_Reference::Describe(engine::TypeBuilder<UnitStat_Reference>& type) {
    type.Record("StatList.UnitStat_Reference");
    ENGINE_FIELDS(FrontEndContainer, RefOverrides, StatType, UnitId, Overrides);
}

const StatsContainer* UnitStat_Reference::StatContainer() const {
    const DisplayedStats* unit = FrontEndContainer.Get();
    return unit ? unit->DisplayedStatData() : nullptr;
}

std::optional<UnitStat_MetaData> UnitStat_Reference::GetMetaStats() const {
    const StatsContainer* rows = StatContainer();
    // Asks only for rows with data of their own, so a reference can't lead to another reference
    // and MetaData is not null below.
    const UnitStatsHolder* holder = rows ? rows->GetStatForDefinitionByStatType(StatType, false) : nullptr;
    if (!holder) return std::nullopt;

    // A copy, so the replacements leave the other unit's row as it is. Fields without a flag, such
    // as StatSource, keep that row's value.
    UnitStat_MetaData row = *holder->MetaData();
    const auto replace = [&](StatOverrides flag, auto& field, const auto& replacement) {
        if (static_cast<int>(Overrides) & static_cast<int>(flag)) field = replacement;
    };
    replace(StatOverrides::LocalizationKey, row.LocalizationKey, RefOverrides.LocalizationKey);
    replace(StatOverrides::IconSprite, row.IconSprite, RefOverrides.IconSprite);
    replace(StatOverrides::VisibilityInFrontend, row.VisibilityInFrontend, RefOverrides.VisibilityInFrontend);
    replace(StatOverrides::UpgradeMode, row.StatData.UpgradeMode, RefOverrides.StatData.UpgradeMode);
    replace(StatOverrides::DisplayFormat, row.DisplayFormat, RefOverrides.DisplayFormat);
    replace(StatOverrides::FormatAsPercentage, row.FormatAsPercentage, RefOverrides.FormatAsPercentage);
    return row;
}

// --- Rows of either kind

void UnitStatsHolder::Describe(engine::TypeBuilder<UnitStatsHolder>& type) {
    type.Record("StatList.UnitStatsHolder");
    ENGINE_FIELDS(m_currentType, m_metaData, m_refData);
}

void UnitStatsHolder::LoadShort(const engine::ContentNode& node, engine::Loading& loading) {
    // A single word counts as a list of one. Places left out keep their defaults, and words after
    // the third are not read.
    const std::vector<engine::ContentNode> words = node.IsList() ? node.Items() : std::vector{node};
    const auto read = [&]<class Name>(std::size_t place, Name& value) {
        if (place >= words.size()) return;
        const auto named = words[place].IsText() ? engine::EnumFromName<Name>(words[place].Text()) : std::nullopt;
        if (!named) return loading.Fault("expected the name of a " + std::string(EnumTableOf(Name{}).name));
        value = *named;
    };
    *this = {};
    // Follows the reset, so nothing from an earlier load remains. A word that is no known name is
    // reported and leaves the default, and the words after it are still read.
    read(0, m_metaData.StatData.StatType);
    read(1, m_metaData.VisibilityInFrontend);
    read(2, m_metaData.StatSource);
    m_awaitsListedRow = true;
}

const UnitStat_MetaData* UnitStatsHolder::MetaData() const {
    // The flag is cleared before the search, so the row is looked up once, whether found or not;
    // the first call must therefore wait until StatList is loaded. That call writes to mutable
    // members in a const method, so two threads must not make it at once.
    const auto* listed =
        std::exchange(m_awaitsListedRow, false) ? StatList::FindStatDataForStatType(StatType()) : nullptr;
    if (listed) {
        // The listed row supplies everything but the panel and the source. These stay as the short
        // form had them, even where it left them at their defaults.
        const UnitStat_MetaData own = std::exchange(m_metaData, *listed);
        m_metaData.VisibilityInFrontend = own.VisibilityInFrontend;
        m_metaData.StatSource = own.StatSource;
    }
    return m_currentType == UnitStatClassType::Meta ? &m_metaData : nullptr;
}

const UnitStat_Reference* UnitStatsHolder::RefData() const {
    return m_currentType == UnitStatClassType::Ref ? &m_refData : nullptr;
}

UnitStatType UnitStatsHolder::StatType() const {
    return m_currentType == UnitStatClassType::Meta ? m_metaData.StatData.StatType : m_refData.StatType;
}

// --- A unit's list

void StatsContainer::Describe(engine::TypeBuilder<StatsContainer>& type) {
    type.Class<engine::Asset>("StatsContainer");
    ENGINE_FIELDS(UnitStatsList);
}

bool StatsContainer::MoveStatInList(const UnitStatsHolder& row, int indexDifference) {
    // Compares addresses, so row must be an element of this list; an equal copy is not found.
    const auto from = std::find_if(UnitStatsList.begin(), UnitStatsList.end(),
                                   [&](const UnitStatsHolder& listed) { return &listed == &row; });
    if (from == UnitStatsList.end()) return false;
    const auto target = (from - UnitStatsList.begin()) + indexDifference;
    if (target < 0 || target >= std::ssize(UnitStatsList)) return false;

    const auto to = UnitStatsList.begin() + target;
    // Rotating shifts the rows in between by one place: from A B C D, moving A by 2 gives B C A D,
    // and moving D by -2 gives A D B C. Afterwards the caller's row refers to whatever now stands
    // in the old place.
    if (to < from) {
        std::rotate(to, from, from + 1);
    } else {
        std::rotate(from, from + 1, to + 1);
    }
    return true;
}

const UnitStatsHolder* StatsContainer::GetStatForDefinitionByStatType(UnitStatType type, bool isRef) const {
    for (const UnitStatsHolder& row : UnitStatsList) {
        // Neither test calls MetaData, so a search leaves short rows uncompleted and also works
        // before StatList is loaded.
        if ((row.RefData() != nullptr) == isRef && row.StatType() == type) return &row;
    }
    return nullptr;
}

// Covers both kinds of row, in display order and with duplicates kept.
std::vector<UnitStatType> StatsContainer::GetUnitStatTypeList() const {
    std::vector<UnitStatType> types;
    for (const UnitStatsHolder& row : UnitStatsList) types.push_back(row.StatType());
    return types;
}

std::vector<const UnitStat_MetaData*> StatsContainer::GetUnitStatsOfTypeMeta() const {
    std::vector<const UnitStat_MetaData*> rows;
    for (const UnitStatsHolder& row : UnitStatsList) {
        // The first call completes a short row where that is still to be done, so the pointer
        // stored leads to the full row.
        if (row.MetaData()) rows.push_back(row.MetaData());
    }
    return rows;
}

std::vector<const UnitStat_Reference*> StatsContainer::GetUnitStatsOfTypeRef() const {
    std::vector<const UnitStat_Reference*> rows;
    for (const UnitStatsHolder& row : UnitStatsList) {
        // Gives the reference itself; the borrowed row with its replacements comes from
        // GetMetaStats.
        if (row.RefData()) rows.push_back(row.RefData());
    }
    return rows;
}
