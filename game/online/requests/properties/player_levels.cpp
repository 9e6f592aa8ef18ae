/*
 * Turns a total of XP into a level and the progress within it by searching a table of cumulative
 * thresholds. With thresholds 0, 100 and 300, an XP of 150 is level 2, with 50 gained of the 200
 * to the next level.
 */
#include "game/online/requests/properties/player_levels.h"

#include "game/core/utilities/saturated.h"

int PlayerLevels::GetCumulativeXPRequiredForLevel(int level) const {
    if (level < 1 || level > std::ssize(levels)) return 0;
    return levels[static_cast<std::size_t>(level - 1)].cumulativeXpRequired;
}

int PlayerLevels::HighestLevelReached(int xp) const {
    // Searches from the top, so of several levels with the same threshold the highest wins; an
    // empty table gives 0.
    int level = static_cast<int>(levels.size());
    while (level > 0 && xp < GetCumulativeXPRequiredForLevel(level)) --level;
    return level;
}

int PlayerLevels::GetCumulativeXPRequiredForCurrentLevelByCurrentXP(int xp) const {
    return GetCumulativeXPRequiredForLevel(HighestLevelReached(xp));
}

int PlayerLevels::GetLevelForCumulativeXP(int xp) const {
    return std::max(HighestLevelReached(xp), 1);
}

int PlayerLevels::GetRelativeXPWithinLevel(int xp) const {
    if (xp >= GetMaximumXP()) return 0;
    return QM::SaturatedDifference(xp, GetCumulativeXPRequiredForCurrentLevelByCurrentXP(xp));
}

int PlayerLevels::GetRelativeXPForNextLevel(int currentLevel, int xp) const {
    if (IsMaxLevel(currentLevel)) return 0;
    // The upper bound comes from currentLevel and the lower from xp, so both must describe the
    // same moment.
    return QM::SaturatedDifference(GetCumulativeXPRequiredForLevel(currentLevel + 1),
                                   GetCumulativeXPRequiredForCurrentLevelByCurrentXP(xp));
}
