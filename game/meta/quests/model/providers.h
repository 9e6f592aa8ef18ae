#pragma once

#include "engine/base/process_state.h"
#include "game/meta/quests/model/achievement_records.h"

// What the front end asks about quests, achievements and daily rewards. Nothing fetches them yet.

struct QuestsProvider {
    static QuestsProvider& Instance() { return engine::ProcessState<QuestsProvider>(); }

    bool HaveClaimableQuests = false;
};

struct AchievementsProvider {
    static AchievementsProvider& Instance() { return engine::ProcessState<AchievementsProvider>(); }

    ::PlayerAchievementData PlayerAchievementData;
};

struct DailyLoginRewardsProvider {
    static DailyLoginRewardsProvider& Instance() { return engine::ProcessState<DailyLoginRewardsProvider>(); }

    bool IsRewardAvailable = false;
};
