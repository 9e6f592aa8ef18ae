#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/meta/quests/model/quests/quest.h"

// A chapter of achievements, with a comet for all of them.
struct AchievementTier {
    void Fields(RecordFields& field) {
        field("tierId", tierId)("chapterNameLocId", chapterNameLocId)("tierNameLocId", tierNameLocId);
        field("complete", complete)("claimed", claimed)("locked", locked)("achievements", achievements);
    }

    std::string tierId;
    std::string chapterNameLocId;
    std::string tierNameLocId;
    bool complete = false;
    bool claimed = false;
    bool locked = false;
    std::vector<Quest> achievements;  // as they are shown
};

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
    bool isNew = false;  // not shown to the player yet
};

// How far a player is with each achievement, by its id.
struct PlayerAchievementData {
    void Fields(RecordFields& field) {
        field("achievementTierProgress", achievementTierProgress)("achievementProgress", achievementProgress);
    }

    std::map<std::string, TierPlayerData> achievementTierProgress;
    std::map<std::string, AchievementPlayerData> achievementProgress;
};
