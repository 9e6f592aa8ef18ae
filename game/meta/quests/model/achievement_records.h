#pragma once

#include <map>
#include <string>

#include "game/online/requests/record.h"

struct TierPlayerData {
    void Fields(RecordFields& field) {
        field("tierId", tierId)("locked", locked)("complete", complete)("claimed", claimed);
    }

    std::string tierId;
    bool locked = false;
    bool complete = false;
    bool claimed = false;
};

struct AchievementPlayerData {
    void Fields(RecordFields& field) {
        field("questId", questId)("currentScore", currentScore)("claimed", claimed)("isNew", isNew);
    }

    std::string questId;
    int currentScore = 0;
    bool claimed = false;
    bool isNew = false;
};

// How far a player is with each achievement, by its id.
struct PlayerAchievementData {
    void Fields(RecordFields& field) {
        field("achievementTierProgress", achievementTierProgress)("achievementProgress", achievementProgress);
    }

    std::map<std::string, TierPlayerData> achievementTierProgress;
    std::map<std::string, AchievementPlayerData> achievementProgress;
};
