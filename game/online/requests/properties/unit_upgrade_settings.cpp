/*
 * Finds the level limits and prices of a card. A unit leads to a table, by generals first and then
 * by rarity, and the card's level to an entry in it; the getters build on these steps. The
 * settings in force live behind CardLevelRules: MakeCurrent hands it a copy, and Current reads
 * from there.
 */
#include "game/online/requests/properties/unit_upgrade_settings.h"

#include "game/online/requests/served_data.h"
#include "game/player/catalogue/unit_catalogue.h"

const UnitUpgradeSettings& UnitUpgradeSettings::Current() {
    static const UnitUpgradeSettings none;
    // The rules in force may be of another type; the cast then gives null and the empty settings
    // step in.
    const auto* const current = dynamic_cast<const UnitUpgradeSettings*>(&CardLevelRules::Get());
    return current ? *current : none;
}

void UnitUpgradeSettings::MakeCurrent() const {
    // Static because CardLevelRules gets its address. The next call overwrites it, so don't keep
    // pointers to its entries across calls.
    static UnitUpgradeSettings current;
    current = *this;
    CardLevelRules::Set(&current);
}

void UnitUpgradeSettings::UseLocalUnlessKnown() {
    // Rules already handed in win over the local file.
    if (CardLevelRules::IsHandedIn()) return;
    const services::Json properties = ServedData("properties");
    if (!properties.IsNull()) ReadRecord<UnitUpgradeSettings>(properties["UnitUpgradeSettings"]).MakeCurrent();
}

const CardLevelTable& UnitUpgradeSettings::TableOf(const UnitDefinition* unit) const {
    static const CardLevelTable none{.minimumCardLevel = 1, .cardLevel = {}};
    if (unit && unit->IsGeneral()) return general;
    return unit && unit->Rarity() < std::ssize(rarities) ? rarities[static_cast<std::size_t>(unit->Rarity())] : none;
}

int UnitUpgradeSettings::GetMaxLevel(const UnitDefinition* unit) const {
    // Each entry is a step up, so 4 entries reach level 5.
    return static_cast<int>(TableOf(unit).cardLevel.size()) + 1;
}

int UnitUpgradeSettings::GetMaxLevel(const std::string& unitId) const {
    return GetMaxLevel(UnitCatalogue::Current().Find(unitId));
}

int UnitUpgradeSettings::GetDefaultLevel(const UnitDefinition* unit) const {
    return std::max(TableOf(unit).minimumCardLevel, 1);
}

const CardLevelData* UnitUpgradeSettings::GetCardLevelDataObject(const Card& item) const {
    if (!item) return nullptr;
    const std::vector<CardLevelData>& levels = TableOf(UnitCatalogue::Current().Find(item->unitId)).cardLevel;
    // With 4 entries, level 4 takes the last one and level 5 has no next step.
    if (item->level < 1 || item->level > std::ssize(levels)) return nullptr;
    return &levels[static_cast<std::size_t>(item->level - 1)];
}

int UnitUpgradeSettings::NextLevel(const Card& item, int CardLevelData::*number) const {
    const CardLevelData* const entry = GetCardLevelDataObject(item);
    return entry ? entry->*number : 0;
}
