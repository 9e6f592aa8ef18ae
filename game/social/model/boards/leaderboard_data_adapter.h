#pragma once

#include "game/social/model/boards/leaderboard_data.h"

// Fetches boards for the MemoryDatabase, and judges those that it has.
class LeaderboardDataAdapter : public QM::IDataAdapter<LeaderboardContext, LeaderboardData> {
public:
    static constexpr std::chrono::seconds c_recentThresholdInSeconds{30};
    static constexpr std::chrono::seconds c_leastTimeBetweenFetches{1};
    static constexpr int c_entryListSize = 25;

    static void Install();  // at the start of the process

    QM::DataQuality GetDataQuality(const LeaderboardContext& context, const LeaderboardData* record) const override;
    void Retrieve(const LeaderboardContext& context, Callback callback) override;
    static int GetActiveSeasonId();  // -1 for none
};
