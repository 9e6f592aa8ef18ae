#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/online/requests/base_request.h"
#include "game/social/model/boards/leaderboard_data.h"

// What the client asks the backend about boards, and what that answers. A row that is null is none.

struct Leaderboard_GetRequest : BaseRequest {
    Leaderboard_GetRequest(const std::string& leaderboardType, bool aroundMe, int entryListSize)
        : BaseRequest("Leaderboard_Get") {
        SetEventAttribute("leaderboardType", leaderboardType);
        SetEventAttribute("aroundMe", aroundMe);
        SetEventAttribute("entryListSize", entryListSize);
    }
};

template <class Entry>
struct ReceivedLeaderboard {
    void Fields(RecordFields& field) { field("entries", entries)("localEntry", localEntry); }
    std::shared_ptr<LeaderboardData> GetLeaderboardData() const;  // ranks and scores as they came

    std::vector<std::shared_ptr<Entry>> entries;
    std::shared_ptr<Entry> localEntry;
};
using Leaderboard_GetResponse_Player = ResponseOf<ReceivedLeaderboard<GSLeaderboardEntryData_Player>>;
using Leaderboard_GetResponse_Guild = ResponseOf<ReceivedLeaderboard<GSLeaderboardEntryData_Guild>>;

struct ReceivedTournament : ReceivedLeaderboard<GSLeaderboardEntryData_Player> {
    void Fields(RecordFields& field) {
        ReceivedLeaderboard::Fields(field);
        field("tournamentRecord", tournamentRecord)("rewardsByPosition", rewardsByPosition);
    }
    // The rows by what each has gained since the start. The player's own, if it isn't among them, as it came.
    std::shared_ptr<LeaderboardData> GetLeaderboardData() const;

    std::shared_ptr<LeaderboardTournamentRecord> tournamentRecord;
    std::vector<std::vector<RewardItem>> rewardsByPosition;
};
using Leaderboard_GetResponse_PlayerTournament = ResponseOf<ReceivedTournament>;
