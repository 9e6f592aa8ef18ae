/*
 * Places rank points on the ladder of tiers. Lookups go through Find, which turns a tier from 1 up
 * into an index and gives null outside the ladder.
 */
#include "game/online/requests/properties/progression_settings.h"

#include <algorithm>

#include "game/core/utilities/saturated.h"

const TierSettings* ProgressionSettings::Find(int tier) const {
    return tier >= 1 && tier <= NumTiers() ? &tiers[static_cast<std::size_t>(tier - 1)] : nullptr;
}

int ProgressionSettings::GetMinRankPointsForTier(int tier) const {
    if (tier == NumTiers() + 1) return finalRankPointsMax;
    return Find(tier) ? Find(tier)->rankPointsMin : 0;
}

int ProgressionSettings::TierToLeague(int tier, bool zeroIndexResult) const {
    // With a threshold of 10, tier 12 is league 3, or 2 when counted from zero.
    const int league = QM::SaturatedSum(QM::SaturatedDifference(tier, leaguesTierThreshold), zeroIndexResult ? 0 : 1);
    return std::max(league, -1);
}

float ProgressionSettings::GetProgressToNextTier(int tier, int rankPoints) const {
    const std::int64_t begin = GetMinRankPointsForTier(tier);
    const std::int64_t end = IsMaxTier(tier) ? finalRankPointsMax : GetMinRankPointsForTier(tier + 1);
    // Without a span there is nothing left to gain, and the division below would be by zero.
    if (end <= begin) return 1;
    return std::clamp(static_cast<float>(rankPoints - begin) / static_cast<float>(end - begin), 0.0f, 1.0f);
}

int ProgressionSettings::GetTierForRankPoints(int newRankPoints, int currentTier) const {
    for (int tier = NumTiers(); tier > 1; --tier) {
        // With a minimum of 1000 and a buffer of 50, a player in the tier keeps it at 950 and
        // loses it at 949; one from below needs 1000.
        const int buffer = tier == currentTier ? tierDropBuffer : 0;
        if (newRankPoints >= QM::SaturatedDifference(Find(tier)->rankPointsMin, buffer)) return tier;
    }
    // Tier 1 has no test: it takes whoever is left, even with no tiers loaded.
    return 1;
}

int ProgressionSettings::GetMatchPlayedSoftCurrencyReward(int tier) const {
    return Find(tier) ? Find(tier)->softCurrencyMatchPlayed : 0;
}
