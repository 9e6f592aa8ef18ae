#pragma once

#include <vector>

#include "game/online/requests/record.h"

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

struct UnitUpgradeSettings {
    void Fields(RecordFields& field) {
        field("levelUpgradeIncrement", levelUpgradeIncrement);
        field("rarities", rarities);
        field("general", general);
    }

    int levelUpgradeIncrement = 0;  // percent a level
    std::vector<UnitUpgradeNonGeneral> rarities;
    UnitUpgradeGeneral general;
};
