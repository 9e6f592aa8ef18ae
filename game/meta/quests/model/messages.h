#pragma once

#include <cstdint>
#include <vector>

#include "game/core/messages/messaging.h"
#include "game/meta/quests/model/achievements/achievement_records.h"
#include "game/meta/quests/model/quests/quest.h"

// What quests, achievements and the gift of the day tell the front end, and each other.
namespace Messages {
inline constexpr QM::Message<std::vector<Quest>> OnDailyQuestsReceived{"OnDailyQuestsReceived"};  // the whole set
inline constexpr QM::Message<std::int64_t> OnDailyQuestsRerollTimeReceived{
    "OnDailyQuestsRerollTimeReceived"};  // Unix milliseconds
inline constexpr QM::Message<int> OnDailyQuestsRerollCountReceived{"OnDailyQuestsRerollCountReceived"};
inline constexpr QM::Message<CycledCometDetail> OnDailyQuestsCometCycleReceived{"OnDailyQuestsCometCycleReceived"};
inline constexpr QM::Message<> OnEnterQuestsScreen{"OnEnterQuestsScreen"};  // not while it is locked
inline constexpr QM::Message<> OnLeaveQuestsScreen{"OnLeaveQuestsScreen"};

// While a rise in some score is shown, the starter packs wait.
inline constexpr QM::Message<> OnQuestAnimStarted{"OnQuestAnimStarted"};
inline constexpr QM::Message<> OnQuestAnimStopped{"OnQuestAnimStopped"};
inline constexpr QM::Message<> OnQuestProgressWidgetRefresh{"OnQuestProgressWidgetRefresh"};  // after a reroll

inline constexpr QM::Message<std::vector<AchievementTier>> OnAchievementsReceived{"OnAchievementsReceived"};
inline constexpr QM::Message<Quest, int> OnShowAchievementProgress{
    "OnShowAchievementProgress"};  // as it was, and its new score

inline constexpr QM::Message<> OnDailyLoginRewardsUpdate{"OnDailyLoginRewardsUpdate"};
}  // namespace Messages
