/*
 * Connects the MemoryDatabase to the backend for boards. GetDataQuality judges a held board by
 * season and age; Retrieve asks for a new one, reads the answer as the type that fits the board,
 * and stamps it with the date and season that the next judgement relies on.
 */
#include "game/social/model/boards/leaderboard_data_adapter.h"

#include <utility>

#include "engine/base/letter_case.h"
#include "engine/time/clock.h"
#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/online/requests/request_tracker.h"
#include "game/social/model/boards/leaderboard_requests.h"

namespace {

template <class Response>
std::shared_ptr<LeaderboardData> Read(const services::BackendAnswer& answer) {
    // Null if the answer holds no readable data, which Retrieve passes on to its callback.
    const auto data = ScriptDataOf<typename Response::ScriptData>(answer);
    return data ? data->GetLeaderboardData() : nullptr;
}

std::shared_ptr<LeaderboardData> ReadAs(LeaderboardType type, const services::BackendAnswer& answer) {
    switch (type) {
        case LeaderboardType::Player:
            return Read<Leaderboard_GetResponse_Player>(answer);
        case LeaderboardType::Guild:
            return Read<Leaderboard_GetResponse_Guild>(answer);
        case LeaderboardType::PlayerTournament:
            return Read<Leaderboard_GetResponse_PlayerTournament>(answer);
    }
    // Reached only by a value outside the enum.
    return nullptr;
}

// "playerTournament"
std::string NameOfBoard(LeaderboardType type) {
    std::string name(engine::EnumName(type));
    if (!name.empty()) name.front() = engine::LowerCase(name.front());
    return name;
}

}  // namespace

void LeaderboardDataAdapter::Install() {
    QM::MemoryDatabase::RegisterAdapter<LeaderboardContext, LeaderboardData>(
        std::make_unique<LeaderboardDataAdapter>());
}

int LeaderboardDataAdapter::GetActiveSeasonId() {
    return SeasonsProvider::HasInstance() ? SeasonsProvider::Instance()->ActiveSeasonId() : -1;
}

QM::DataQuality LeaderboardDataAdapter::GetDataQuality(const LeaderboardContext& /*context*/,
                                                       const LeaderboardData* record) const {
    // A board of another season is unusable however new it is. With no season active both sides
    // can be -1, which counts as equal.
    if (!record || record->SeasonId != GetActiveSeasonId()) return QM::DataQuality::MissingOrInvalid;
    const auto* const board = dynamic_cast<const TournamentLeaderboardData*>(record);
    const bool lacksResult = board && board->TournamentRecord && board->TournamentRecord->LacksResult();
    // A tournament that ended after the fetch still has open scores, so its board is recent for 1
    // second instead of 30, and the results show up soon.
    const std::chrono::seconds isRecentFor = lacksResult ? c_leastTimeBetweenFetches : c_recentThresholdInSeconds;
    // At the usual limit a board 29 seconds old is good, and one of exactly 30 is stale.
    const bool isRecent = engine::Clock::UtcNow() - record->DateUpdated < isRecentFor;
    return isRecent ? QM::DataQuality::Good : QM::DataQuality::Stale;
}

void LeaderboardDataAdapter::Retrieve(const LeaderboardContext& context, Callback callback) {
    // The context is captured by copy, as the answer may come after the caller's is gone.
    const auto onAnswered = [context, callback = std::move(callback)](const services::BackendAnswer& answer) {
        const std::shared_ptr<LeaderboardData> data = ReadAs(context.Type(), answer);
        if (data) {
            // Stamped when the answer arrives, so time spent waiting for it doesn't count towards
            // the board's age.
            data->DateUpdated = engine::Clock::UtcNow();
            data->SeasonId = GetActiveSeasonId();
        }
        // Called without data too, so that the caller learns of a failure.
        callback(context, data);
    };
    // The context's filter tells records apart in the database but isn't part of the request.
    GSRequestTracker::Send(Leaderboard_GetRequest(NameOfBoard(context.Type()), context.AroundMe(), c_entryListSize),
                           onAnswered);
}
