#pragma once

#include <chrono>
#include <string>
#include <vector>

#include "game/meta/quests/model/quests/quests_provider.h"
#include "game/online/requests/server_time.h"

// Quests as a test needs them.
inline RewardItem Pays(const std::string& currency, int amount) {
    RewardItem reward;
    reward.SetCurrencyType(currency);
    reward.SetAmountToGive(amount);
    return reward;
}

inline Quest QuestOf(const std::string& id, const std::string& slot, int score, int target,
                     const std::string& type = "daily") {
    Quest quest;
    quest.questId = id;
    quest.slot = slot;
    quest.type = type;
    quest.nameLocId = "STR_QUEST_WIN";
    quest.locId = "STR_QUEST_WIN_DESC";
    quest.currentScore = score;
    quest.targetScore = target;
    quest.rewardOptions = {{Pays("questPoints", 20), Pays("softCurrency", 20)}};
    return quest;
}
