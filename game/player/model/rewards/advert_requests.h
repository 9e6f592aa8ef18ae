#pragma once

#include "game/player/model/player_requests.h"
#include "game/player/model/rewards/reward_item.h"

// Another reward after a match, for an advert. The server grants it once a match, in development.
struct Advert_GiveBonusMatchRewardRequest : BaseRequest {
    Advert_GiveBonusMatchRewardRequest() : BaseRequest("Advert_GiveBonusMatchReward") {}
};
struct BonusMatchReward : ReceivedInventory {
    void Fields(RecordFields& field) {
        ReceivedInventory::Fields(field);
        field("rewardItem", rewardItem);
    }

    std::optional<RewardItem> rewardItem;
};
using Advert_GiveBonusMatchRewardResponse = ResponseOf<BonusMatchReward>;
