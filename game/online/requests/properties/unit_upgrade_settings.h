#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/online/requests/record.h"
#include "game/player/catalogue/stat_sources.h"
#include "game/player/catalogue/unit_stats_info.h"

// The price of one level of a card.
struct CardLevelData {
    void Fields(RecordFields& field) {
        field("cardsNeeded", cardsNeeded);
        field("softCurrency", softCurrency);
        field("xpGain", xpGain);
    }

    int cardsNeeded = 0;
    int softCurrency = 0;
    int xpGain = 0;
};

struct CardLevelTable {
    void Fields(RecordFields& field) {
        field("minimumCardLevel", minimumCardLevel);
        field("cardLevel", cardLevel);
    }

    int minimumCardLevel = 0;
    std::vector<CardLevelData> cardLevel;  // entry i: from level i + 1 to the next
};
using UnitUpgradeGeneral = CardLevelTable;
using UnitUpgradeNonGeneral = CardLevelTable;

// How far cards can grow, and at what price. A missing table means a highest level of 1 and no costs.
struct UnitUpgradeSettings : CardLevelRules {
    using Card = std::optional<CardAtLevel>;

    static const UnitUpgradeSettings& Current();  // without tables until some are known
    void MakeCurrent() const;                     // for the simulation, too
    static void UseLocalUnlessKnown();            // for matches without a backend: the file that the server serves

    int LevelUpgradeIncrementHundredths() const override { return levelUpgradeIncrement; }
    int GetMaxLevel(const UnitDefinition* unit) const override;
    int GetMaxLevel(const std::string& unitId) const;
    int GetDefaultLevel(const UnitDefinition* unit) const;  // of a card that was just found

    // --- Of the card's next level; none, or 0, when there is none
    const CardLevelData* GetCardLevelDataObject(const Card& item) const;
    int GetLevelUpgradeCardCost(const Card& item) const { return NextLevel(item, &CardLevelData::cardsNeeded); }
    int GetLevelUpgradeCurrencyCost(const Card& item) const { return NextLevel(item, &CardLevelData::softCurrency); }
    int GetLevelUpgradeCardXPReward(const Card& item) const { return NextLevel(item, &CardLevelData::xpGain); }

    void Fields(RecordFields& field) {
        field("levelUpgradeIncrement", levelUpgradeIncrement);
        field("rarities", rarities);
        field("general", general);
    }

    int levelUpgradeIncrement = 0;  // percent a level
    std::vector<UnitUpgradeNonGeneral> rarities;
    UnitUpgradeGeneral general;

private:
    const CardLevelTable& TableOf(const UnitDefinition* unit) const;
    int NextLevel(const Card& item, int CardLevelData::*number) const;
};
