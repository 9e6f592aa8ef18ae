/*
 * Describes the ladder of player levels, with thresholds and rewards, and answers questions about
 * it from a player's total XP.
 */
#pragma once

#include <string>
#include <vector>

#include "game/online/requests/record.h"

struct PlayerLevelCurrencyReward {
    void Fields(RecordFields& field) {
        field("currency", currency);
        field("quantity", quantity);
    }

    std::string currency;
    int quantity = 0;
};

struct PlayerLevelInfo {
    void Fields(RecordFields& field) {
        field("cumulativeXpRequired", cumulativeXpRequired);
        field("currencyReward", currencyReward);
    }

    // Counted from the very start, not from the level before. The search from the top relies on
    // thresholds that don't fall from one level to the next.
    int cumulativeXpRequired = 0;
    std::vector<PlayerLevelCurrencyReward> currencyReward;
};

struct PlayerLevels {
    void Fields(RecordFields& field) { field("levels", levels); }

    int GetCumulativeXPRequiredForLevel(int level) const;  // 0 for a level that there isn't
    int GetCumulativeXPRequiredForCurrentLevelByCurrentXP(int xp) const;
    // At least 1, even below the first threshold or with an empty table.
    int GetLevelForCumulativeXP(int xp) const;
    // The last level's threshold; 0 with an empty table.
    int GetMaximumXP() const { return GetCumulativeXPRequiredForLevel(static_cast<int>(levels.size())); }
    bool IsMaxLevel(int level) const { return level >= std::ssize(levels); }
    // Both are 0 at the highest level.
    int GetRelativeXPWithinLevel(int xp) const;
    int GetRelativeXPForNextLevel(int currentLevel, int xp) const;

    std::vector<PlayerLevelInfo> levels;  // the first is level 1

private:
    int HighestLevelReached(int xp) const;  // 0: none
};
