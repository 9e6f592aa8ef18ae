#pragma once

#include <vector>

#include "game/online/requests/record.h"

struct TierSettings {
    void Fields(RecordFields& field) {
        field("rankPointsMin", rankPointsMin);
        field("softCurrencyMatchPlayed", softCurrencyMatchPlayed);
    }

    int rankPointsMin = 0;
    int softCurrencyMatchPlayed = 0;
};

// The ladder of tiers, which begin at 1. From a certain one on they are leagues.
struct ProgressionSettings {
    static constexpr int c_defaultRandomizedArenaThreshold = 7000;
    static constexpr int c_battlePointsForTierAfterFTUE = 200;

    void Fields(RecordFields& field) {
        field("tiers", tiers);
        field("tierDropBuffer", tierDropBuffer);
        field("searchExclusionThresholds", searchExclusionThresholds);
        field("leaguesTierThreshold", leaguesTierThreshold);
        field("finalRankPointsMax", finalRankPointsMax);
        field("randomizedArenaThreshold", randomizedArenaThreshold);
    }

    int NumTiers() const { return static_cast<int>(tiers.size()); }
    int TierDropBuffer() const { return tierDropBuffer; }
    int FinalRankPointsMax() const { return finalRankPointsMax; }
    int LeaguesTierThreshold() const { return leaguesTierThreshold; }
    int WayfarerThreshold() const {
        return randomizedArenaThreshold < 1 ? c_defaultRandomizedArenaThreshold : randomizedArenaThreshold;
    }
    bool IsMaxTier(int tier) const { return tier >= NumTiers(); }
    bool IsLeagueTier(int tier) const { return tier >= leaguesTierThreshold; }
    int TierToLeague(int tier, bool zeroIndexResult) const;  // -1 below the leagues
    int GetMinRankPointsForTier(int tier) const;             // after the last: the ceiling; 0 for any other
    float GetProgressToNextTier(int tier, int rankPoints) const;
    // The present tier is held until the points fall more than the buffer below it.
    int GetTierForRankPoints(int newRankPoints, int currentTier) const;
    int GetMatchPlayedSoftCurrencyReward(int tier) const;

    std::vector<TierSettings> tiers;
    int tierDropBuffer = 0;
    std::vector<int> searchExclusionThresholds;
    int leaguesTierThreshold = 0;
    int finalRankPointsMax = 0;
    int randomizedArenaThreshold = 0;

private:
    const TierSettings* Find(int tier) const;
};
