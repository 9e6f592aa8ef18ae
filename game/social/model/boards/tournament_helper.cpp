/*
 * Looks up the tournament board in the MemoryDatabase and changes its flag or date in place; a
 * board of another kind comes back as null.
 */
#include "game/social/model/boards/tournament_helper.h"

#include <utility>

std::shared_ptr<TournamentLeaderboardData> TournamentHelper::Retrieve(Callback callback) {
    return std::dynamic_pointer_cast<TournamentLeaderboardData>(
        QM::MemoryDatabase::RetrieveRecord<LeaderboardData>(Context(), std::move(callback)));
}

std::shared_ptr<TournamentLeaderboardData> TournamentHelper::RetrieveUnseen(Callback callback) {
    auto board = Retrieve(std::move(callback));
    return board && board->TournamentRecord && !board->TournamentRecord->resultsSeen ? board : nullptr;
}

void TournamentHelper::LocallyMarkResultsSeen() {
    // A board fetched later brings the backend's own flag.
    if (const auto board = RetrieveUnseen()) board->TournamentRecord->resultsSeen = true;
}

void TournamentHelper::FetchAgain() {
    // Without a recent date the board no longer passes as good in GetDataQuality when it is
    // retrieved again.
    if (const auto board = Retrieve()) board->DateUpdated = {};
    Retrieve();
}
