#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/core/data/memory_database.h"
#include "game/core/text/date_time_helper.h"
#include "game/player/model/rewards/reward_item.h"

enum class LeaderboardType { Player, Guild, PlayerTournament };
const engine::EnumTable& EnumTableOf(LeaderboardType);

// Names one board for the MemoryDatabase, as the signed-in player sees it.
class LeaderboardContext : public QM::DataContext<LeaderboardContext> {
public:
    explicit LeaderboardContext(LeaderboardType type, bool aroundMe = false, std::string filter = {});

    LeaderboardType Type() const { return m_type; }
    bool AroundMe() const { return m_aroundMe; }  // the rows around the player, not those of the top
    const std::string& Filter() const { return m_filter; }
    bool IsEquals(const LeaderboardContext& other) const override {
        return m_type == other.m_type && m_aroundMe == other.m_aroundMe && m_filter == other.m_filter &&
               m_playerId == other.m_playerId;
    }
    std::string ToString() const;  // "Player True"

private:
    LeaderboardType m_type;
    bool m_aroundMe;
    std::string m_filter;    // the player's guild, for the guilds' board
    std::string m_playerId;  // so that nobody finds the rows of who was signed in before
};

// One row of a board.
struct IGSLeaderboardEntryData {
    virtual ~IGSLeaderboardEntryData() = default;
    void Fields(RecordFields& field) {
        field("id", id)("displayName", displayName)("score", score)("rank", rank)("isLocal", isLocal);
    }
    virtual bool IsSeparator() const { return false; }

    std::string id;
    std::string displayName;
    int score = 0;
    int rank = 0;
    bool isLocal = false;
};
using LeaderboardEntryPtr = std::shared_ptr<IGSLeaderboardEntryData>;

struct GSLeaderboardEntryData_Player : IGSLeaderboardEntryData {
    void Fields(RecordFields& field) {
        IGSLeaderboardEntryData::Fields(field);
        field("guildEmblemConfig", guildEmblemConfig)("guildName", guildName)("level", level);
    }

    std::string guildEmblemConfig;
    std::string guildName;
    int level = 0;
};

struct GSLeaderboardEntryData_Guild : IGSLeaderboardEntryData {
    void Fields(RecordFields& field) {
        IGSLeaderboardEntryData::Fields(field);
        field("emblemConfig", emblemConfig)("leaderDisplayName", leaderDisplayName)("numMembers", numMembers);
    }

    std::string emblemConfig;
    std::string leaderDisplayName;
    int numMembers = 0;
};

namespace QM {

// The only kind that can be a gap between rows.
struct GSLeaderboardEntryData : IGSLeaderboardEntryData {
    void Fields(RecordFields& field) {
        IGSLeaderboardEntryData::Fields(field);
        field("isSeparator", isSeparator);
    }
    bool IsSeparator() const override { return isSeparator; }

    bool isSeparator = false;
};

}  // namespace QM

// One board, as it was when it was fetched.
struct LeaderboardData {
    virtual ~LeaderboardData() = default;

    QM::DateTime DateUpdated = QM::DateTime::min();
    int SeasonId = -1;
    std::vector<LeaderboardEntryPtr> LeaderboardEntries;
    LeaderboardEntryPtr LocalEntryData;  // the player's row, or the guild's; may be none
};

struct TournamentRecordPlayer {
    void Fields(RecordFields& field) { field("startScore", startScore)("endScore", endScore); }

    bool HasEnded() const { return endScore != -1; }

    int startScore = 0;
    int endScore = -1;  // until the tournament is over
};

struct LeaderboardTournamentRecord {
    void Fields(RecordFields& field) {
        field("resultsSeen", resultsSeen)("startTime", startTime)("endTime", endTime)("players", players);
    }

    QM::DateTime StartTime() const;
    QM::DateTime EndTime() const;
    bool TournamentOver() const;
    bool LacksResult() const;  // it has ended since it was fetched

    bool resultsSeen = false;
    std::int64_t startTime = 0;  // both in Unix milliseconds
    std::int64_t endTime = 0;    // 0: not known, so it isn't over
    std::map<std::string, TournamentRecordPlayer> players;
};

struct TournamentLeaderboardData : LeaderboardData {
    std::vector<std::vector<RewardItem>> TournamentRewardsByPosition;  // the winner's first
    std::shared_ptr<LeaderboardTournamentRecord> TournamentRecord;     // may be none
};
