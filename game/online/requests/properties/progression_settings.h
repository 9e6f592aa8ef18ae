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

    std::vector<TierSettings> tiers;
    int tierDropBuffer = 0;
    std::vector<int> searchExclusionThresholds;
    int leaguesTierThreshold = 0;
    int finalRankPointsMax = 0;
    int randomizedArenaThreshold = 0;
};
