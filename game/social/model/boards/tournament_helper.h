#pragma once

#include <memory>

#include "game/social/model/boards/leaderboard_data.h"

// The tournament's board, which several displays read.
class TournamentHelper {
public:
    using Callback = QM::MemoryDatabase::Callback<LeaderboardContext, LeaderboardData>;

    static LeaderboardContext Context() { return LeaderboardContext(LeaderboardType::PlayerTournament); }
    // As the MemoryDatabase has it: none until it has come.
    static std::shared_ptr<TournamentLeaderboardData> Retrieve(Callback callback = {});
    // None without a tournament, too, and once the player has seen its result.
    static std::shared_ptr<TournamentLeaderboardData> RetrieveUnseen(Callback callback = {});
    static void LocallyMarkResultsSeen();  // until the board is fetched anew
    static void FetchAgain();              // the next result may wait
};
