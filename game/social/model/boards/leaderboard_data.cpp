#include "game/social/model/boards/leaderboard_data.h"

const engine::EnumTable& EnumTableOf(LeaderboardType) {
    static constexpr engine::EnumMember members[] = {{"Player", 0}, {"Guild", 1}, {"PlayerTournament", 2}};
    static constexpr engine::EnumTable table{"LeaderboardType", members};
    return table;
}

std::string LeaderboardContext::ToString() const {
    return std::string(engine::EnumName(m_type)) + (m_aroundMe ? " True" : " False");
}

QM::DateTime LeaderboardTournamentRecord::StartTime() const {
    return QM::DateTimeHelper::FromUnixTime_Milliseconds(static_cast<double>(startTime));
}
QM::DateTime LeaderboardTournamentRecord::EndTime() const {
    return QM::DateTimeHelper::FromUnixTime_Milliseconds(static_cast<double>(endTime));
}
bool LeaderboardTournamentRecord::TournamentOver() const {
    return false;
}
