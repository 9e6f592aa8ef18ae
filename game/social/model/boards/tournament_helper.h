#pragma once

#include "game/social/model/boards/leaderboard_data.h"

// The tournament's board, which several displays read.
class TournamentHelper {
public:
    static LeaderboardContext Context() { return LeaderboardContext(LeaderboardType::PlayerTournament); }
    static void LocallyMarkResultsSeen();  // until the board is fetched anew
};
