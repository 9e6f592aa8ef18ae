/*
 * Holds the numbers behind boxes, chests, quests and login rewards. They are data only; timing and
 * pricing are left to the code that reads them.
 */
#pragma once

#include <string>
#include <vector>

#include "game/online/requests/record.h"

struct GachaSettings {
    void Fields(RecordFields& field) {
        field("matchWinGachaBoxSlots", matchWinGachaBoxSlots);
        field("periodicGachaBoxSlots", periodicGachaBoxSlots);
        field("periodicGachaBoxTimer", periodicGachaBoxTimer);
        field("rushTimeBucket", rushTimeBucket);
        field("rushCostPerTimeBucket", rushCostPerTimeBucket);
        field("tierPreviewGacha", tierPreviewGacha);
    }

    // Unlike the other records here, this one starts with numbers other than 0: a timer of 28800
    // seconds is 8 hours, or 96 buckets of 300 seconds, which at 1 each come to 96.
    int matchWinGachaBoxSlots = 4;
    int periodicGachaBoxSlots = 3;
    int periodicGachaBoxTimer = 28800;  // seconds
    int rushTimeBucket = 300;           // seconds
    int rushCostPerTimeBucket = 1;
    std::vector<std::string> tierPreviewGacha;
};

struct VictoryChestSettings {
    void Fields(RecordFields& field) {
        field("chestCount", chestCount);
        field("chestCooldown", chestCooldown);
        field("victoryPointRequirement", victoryPointRequirement);
    }

    int chestCount = 0;
    float chestCooldown = 0;
    int victoryPointRequirement = 0;
};

struct DailyQuestRerollCost {
    void Fields(RecordFields& field) { field("hardCurrencyCost", hardCurrencyCost); }

    int hardCurrencyCost = 0;
};

struct DailyLoginRewards {
    struct RestorePrice {
        void Fields(RecordFields& field) {
            field("currencyType", currencyType);
            field("streakCost", streakCost);
        }

        std::string currencyType;
        // May be empty, so check the size before taking a cost.
        std::vector<int> streakCost;
    };
    void Fields(RecordFields& field) {
        field("restorePrice", restorePrice);
        field("streakMultipliers", streakMultipliers);
    }

    RestorePrice restorePrice;
    // Texts, not numbers: parse them before any arithmetic.
    std::vector<std::string> streakMultipliers;
};
