#pragma once

#include <chrono>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/core/text/date_time_helper.h"
#include "game/meta/chests/records/chest_contents.h"
#include "game/online/requests/record.h"

class Guild;

// One event of a guild's chest, as the backend sends it.
struct GuildChestEventData {
    void Fields(RecordFields& field);

    int chestIdx = -1;
    int score = 0;
    std::int64_t startTimeStamp = 0;  // in Unix milliseconds
    std::int64_t endTimeStamp = 0;
    std::vector<int> levels;  // points needed for each
    std::string rewardGachaIdBase;
};

// For some days a guild's members fight for points, which fill its chest level by level. Then each who helped claims
// it.
class GuildChestEvent : public std::enable_shared_from_this<GuildChestEvent> {
public:
    enum class State { Upcoming, Active, Ended };

    struct Progress {
        int levelsReached = 0;
        float percent = 1;    // of the next level, from 0 to 1; 1 when there is none
        int levelPoints = 0;  // within that level
        int levelTotal = 0;   // 0 when there is none
    };

    explicit GuildChestEvent(std::weak_ptr<::Guild> guild) : m_guild(std::move(guild)) {}  // Guild makes them
    void CopyFrom(const GuildChestEventData& data);

    int ChestIdx() const { return m_chestIdx; }
    std::shared_ptr<::Guild> Guild() const { return m_guild.lock(); }  // none once that is forgotten
    int Score() const { return m_score; }
    QM::DateTime StartTime() const { return m_startTime; }
    QM::DateTime EndTime() const { return m_endTime; }
    State GetEventState() const;
    std::chrono::milliseconds GetEventTimer() const;  // until it starts, then until it ends

    Progress GetChestProgress() const;
    int GetChestLevel() const { return GetChestProgress().levelsReached; }
    int MaxLevel() const { return static_cast<int>(m_pointsPerLevel.size()); }

    // What the chest of a level can hold at the player's tier: known once it was asked for and
    // "OnGuildChestEventUpdated" has come.
    std::string GetChestGachaBoxId(int level) const;
    std::optional<GachaPotentialRewards> GetGachaRewards(int level);
    void RequestGachaRewards(int level);

private:
    std::weak_ptr<::Guild> m_guild;
    int m_chestIdx = -1;
    int m_score = 0;
    QM::DateTime m_startTime;
    QM::DateTime m_endTime;
    std::vector<int> m_pointsPerLevel;
    std::string m_rewardGachaIdBase;
    std::map<int, GachaPotentialRewards> m_gachaRewards;  // by level
    int m_tierOfRewards = -1;
};
using GuildChestEventPtr = std::shared_ptr<GuildChestEvent>;
