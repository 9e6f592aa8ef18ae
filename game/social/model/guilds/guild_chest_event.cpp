/*
 * Keeps one chest event's state, works out its phase and level from the clock and the score, and
 * fetches what the chests can hold. Rewards are cached by level for one player tier:
 * RequestGachaRewards fills the cache when the answer comes, and GetGachaRewards reads it,
 * dropping it first if the tier has changed.
 */
#include "game/social/model/guilds/guild_chest_event.h"

#include <utility>

#include "game/core/utilities/saturated.h"
#include "game/meta/chests/records/gacha_requests.h"
#include "game/online/requests/request_tracker.h"
#include "game/online/requests/server_time.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"
#include "game/social/presence/social_messages.h"

void GuildChestEventData::Fields(RecordFields& field) {
    field("chestIdx", chestIdx)("score", score)("startTimeStamp", startTimeStamp)("endTimeStamp", endTimeStamp);
    field("levels", levels)("rewardGachaIdBase", rewardGachaIdBase);
}

void GuildChestEvent::CopyFrom(const GuildChestEventData& data) {
    m_chestIdx = data.chestIdx;
    m_score = data.score;
    m_startTime = QM::DateTimeHelper::FromUnixTime_Milliseconds(data.startTimeStamp);
    m_endTime = QM::DateTimeHelper::FromUnixTime_Milliseconds(data.endTimeStamp);
    m_pointsPerLevel = data.levels;
    m_rewardGachaIdBase = data.rewardGachaIdBase;
}

// The level is appended as it is, without a range check: base "box_" and level 3 give "box_3".
std::string GuildChestEvent::GetChestGachaBoxId(int level) const {
    return m_rewardGachaIdBase + std::to_string(level);
}

// --- The clock

GuildChestEvent::State GuildChestEvent::GetEventState() const {
    const QM::DateTime now = ServerTime::UTCTimeNowOrOfDevice();
    // Both ends belong to the event: from 1000 to 2000, 999 is Upcoming, 1000 and 2000 are Active,
    // and 2001 is Ended.
    if (now < m_startTime) return State::Upcoming;
    return now <= m_endTime ? State::Active : State::Ended;
}

std::chrono::milliseconds GuildChestEvent::GetEventTimer() const {
    const auto until = [](QM::DateTime moment) {
        return std::chrono::duration_cast<std::chrono::milliseconds>(moment - ServerTime::UTCTimeNowOrOfDevice());
    };
    switch (GetEventState()) {
        case State::Upcoming:
            return until(m_startTime);
        case State::Active:
            return until(m_endTime);
        case State::Ended:
            break;
    }
    return {};
}

// --- Levels

GuildChestEvent::Progress GuildChestEvent::GetChestProgress() const {
    // Pays for the levels one after another. With levels {100, 200} and a score of 150, the first
    // takes 100, and the 50 left are 50 / 200 = 0.25 of the second. A score of 300 reaches both
    // and leaves the defaults, a percent of 1 and no total. A level that needs 0 is passed by any
    // score from 0 up, before the division.
    int points = m_score;
    for (int level = 0; level < MaxLevel(); ++level) {
        const int needed = m_pointsPerLevel[static_cast<std::size_t>(level)];
        if (points < needed) return {level, static_cast<float>(points) / static_cast<float>(needed), points, needed};
        points = QM::SaturatedDifference(points, needed);
    }
    return {.levelsReached = MaxLevel()};
}

std::optional<GachaPotentialRewards> GuildChestEvent::GetGachaRewards(int level) {
    // The exchange stores the current tier and yields the former one, so a change of tier empties
    // the cache once.
    if (std::exchange(m_tierOfRewards, PlayerManager::Player().Tier()) != PlayerManager::Player().Tier()) {
        m_gachaRewards.clear();
    }
    const auto found = m_gachaRewards.find(level);
    return found == m_gachaRewards.end() ? std::nullopt : std::optional(found->second);
}

void GuildChestEvent::RequestGachaRewards(int level) {
    // Reward levels count from 1, unlike the index in GetChestProgress.
    if (level < 1 || level > MaxLevel()) return;
    const int tier = PlayerManager::Player().Tier();
    // The weak pointer lets the event go while an answer is pending. The tier is the one at
    // sending: if the player has changed tier since, the next GetGachaRewards discards what is
    // stored here.
    const auto onAnswer = [event = weak_from_this(), level, tier](const services::BackendAnswer& answer) {
        const std::shared_ptr<GuildChestEvent> self = event.lock();
        const auto contents = ScriptDataOf<GuaranteedGachaContents>(answer);
        if (!self || !contents || !contents->gachaGuaranteedContents) return;
        if (std::exchange(self->m_tierOfRewards, tier) != tier) self->m_gachaRewards.clear();
        // Under the level that was asked for, whatever the answer calls it: who waits for it would ask for ever.
        self->m_gachaRewards.insert_or_assign(level, *contents->gachaGuaranteedContents);
        Messaging::Dispatch(Messages::OnFENotificationCountChange, "SocialScreen");
        Messaging::Dispatch(Messages::OnGuildChestEventUpdated);
    };
    GSRequestTracker::Send(Gacha_GetGuaranteedContentsRequest(GetChestGachaBoxId(level)), onAnswer);
}
