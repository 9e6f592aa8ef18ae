/*
 * Builds the key under which a board is looked up, and answers from a tournament's stored times
 * and scores whether it is over and whether its results are in.
 */
#include "game/social/model/boards/leaderboard_data.h"

#include <algorithm>
#include <utility>

#include "game/online/requests/server_time.h"
#include "game/online/session/game_server_backend.h"

// NameOfBoard derives the name sent to the backend from these strings, so changing one changes the
// request.
const engine::EnumTable& EnumTableOf(LeaderboardType) {
    static constexpr engine::EnumMember members[] = {{"Player", 0}, {"Guild", 1}, {"PlayerTournament", 2}};
    static constexpr engine::EnumTable table{"LeaderboardType", members};
    return table;
}

// The player id is taken once, here. A context built without a backend has an empty one and
// doesn't equal one built after sign-in.
LeaderboardContext::LeaderboardContext(LeaderboardType type, bool aroundMe, std::string filter)
    : m_type(type),
      m_aroundMe(aroundMe),
      m_filter(std::move(filter)),
      m_playerId(GameServerBackend::IsInstanceValid() ? GameServerBackend::Instance()->UserId() : std::string()) {}

std::string LeaderboardContext::ToString() const {
    return std::string(engine::EnumName(m_type)) + (m_aroundMe ? " True" : " False");
}

QM::DateTime LeaderboardTournamentRecord::StartTime() const {
    return QM::DateTimeHelper::FromUnixTime_Milliseconds(startTime);
}
QM::DateTime LeaderboardTournamentRecord::EndTime() const {
    return QM::DateTimeHelper::FromUnixTime_Milliseconds(endTime);
}
bool LeaderboardTournamentRecord::TournamentOver() const {
    return endTime != 0 && ServerTime::UTCTimeNowOrOfDevice() >= EndTime();
}
// True if at least one player's endScore is still -1 after the end; with no players it is false.
bool LeaderboardTournamentRecord::LacksResult() const {
    const auto isOpen = [](const auto& player) { return !player.second.HasEnded(); };
    return TournamentOver() && std::ranges::any_of(players, isOpen);
}
