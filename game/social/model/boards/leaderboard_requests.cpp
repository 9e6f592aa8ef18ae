/*
 * Turns the backend's answers into boards. Plain boards keep the order, scores and ranks they came
 * with, while a tournament's rows are scored by gain, sorted and ranked here.
 */
#include "game/social/model/boards/leaderboard_requests.h"

#include <algorithm>
#include <functional>

#include "game/core/utilities/saturated.h"

namespace {

int TournamentScore(const GSLeaderboardEntryData_Player& row, const LeaderboardTournamentRecord& record) {
    const auto player = record.players.find(row.id);
    if (player == record.players.end()) return 0;
    const TournamentRecordPlayer& scores = player->second;
    const bool isOver = record.TournamentOver() && scores.HasEnded();  // it may have ended on the answer's way
    // With a start of 1200 and a current score of 1500 the gain is 300; once it is over with an
    // endScore of 1450, it is 250. The difference saturates instead of overflowing.
    return QM::SaturatedDifference(isOver ? scores.endScore : row.score, scores.startScore);
}

}  // namespace

template <class Entry>
std::shared_ptr<LeaderboardData> ReceivedLeaderboard<Entry>::GetLeaderboardData() const {
    const auto data = std::make_shared<LeaderboardData>();
    for (const auto& entry : entries) {
        if (entry) data->LeaderboardEntries.push_back(entry);
    }
    data->LocalEntryData = localEntry;
    return data;
}
// The template's body is visible only in this file, so each row type needs its instantiation here
// to link.
template struct ReceivedLeaderboard<GSLeaderboardEntryData_Player>;
template struct ReceivedLeaderboard<GSLeaderboardEntryData_Guild>;

std::shared_ptr<LeaderboardData> ReceivedTournament::GetLeaderboardData() const {
    const auto data = std::make_shared<TournamentLeaderboardData>();
    // Gains can't be worked out without the record, so the board stays empty.
    if (!tournamentRecord) return data;
    for (const auto& entry : entries) {
        if (!entry) continue;
        // Overwrites the score in the received row itself, so convert an answer only once: a
        // second pass would subtract the start again.
        entry->score = TournamentScore(*entry, *tournamentRecord);
        data->LeaderboardEntries.push_back(entry);
    }
    // Stable, so equal gains keep the backend's order. They still get different ranks: 300, 300
    // and 100 become 1, 2 and 3.
    std::ranges::stable_sort(data->LeaderboardEntries, std::greater(), &IGSLeaderboardEntryData::score);
    data->LocalEntryData = localEntry;
    int rank = 0;
    for (const LeaderboardEntryPtr& entry : data->LeaderboardEntries) {
        entry->rank = ++rank;
        // Takes the ranked row in place of the separate copy, which has neither the gain nor the
        // new rank.
        if (localEntry && entry->id == localEntry->id) data->LocalEntryData = entry;
    }
    data->TournamentRecord = tournamentRecord;
    data->TournamentRewardsByPosition = rewardsByPosition;
    return data;
}
