#include "game/social/model/guilds/guild_chest_event.h"

void GuildChestEventData::Fields(RecordFields& field) {
    field("chestIdx", chestIdx)("score", score)("startTimeStamp", startTimeStamp)("endTimeStamp", endTimeStamp);
    field("levels", levels)("rewardGachaIdBase", rewardGachaIdBase);
}

void GuildChestEvent::CopyFrom(const GuildChestEventData& data) {
    m_chestIdx = data.chestIdx;
    m_score = data.score;
    m_startTime = QM::DateTimeHelper::FromUnixTime_Milliseconds(static_cast<double>(data.startTimeStamp));
    m_endTime = QM::DateTimeHelper::FromUnixTime_Milliseconds(static_cast<double>(data.endTimeStamp));
    m_pointsPerLevel = data.levels;
    m_rewardGachaIdBase = data.rewardGachaIdBase;
}

std::string GuildChestEvent::GetChestGachaBoxId(int level) const {
    return m_rewardGachaIdBase + std::to_string(level);
}

// --- Not there yet

GuildChestEvent::State GuildChestEvent::GetEventState() const {
    return State::Ended;
}

std::chrono::milliseconds GuildChestEvent::GetEventTimer() const {
    return {};
}

GuildChestEvent::Progress GuildChestEvent::GetChestProgress() const {
    return {};
}

std::optional<GachaPotentialRewards> GuildChestEvent::GetGachaRewards(int /*level*/) {
    return std::nullopt;
}

void GuildChestEvent::RequestGachaRewards(int /*level*/) {}
