#include "server/rules/reward_items.h"

#include <algorithm>

#include "server/rules/chests.h"
#include "server/rules/store.h"

namespace server {

const Json& RewardAtTier(const Json& item, int tier) {
    const Json& byTier = item["rewardItemByTier"];
    return byTier.Size() == 0 ? item : AtOrLast(byTier, std::max(tier, 1) - 1);
}

Json GrantReward(Turn& turn, Player& player, const Json& item) {
    Json granted = RewardAtTier(item, player.Load().tier);
    if (granted.Has("currencyType")) {
        player.Grant(granted["currencyType"].AsString(), granted["amountToGive"].AsInt());
    } else if (granted.Has("unitId")) {
        // A quest may have stood there since before the game lost the card.
        const CardDefinition* const card = turn.data.FindCard(granted["unitId"].AsString());
        if (!card) return {};
        player.GrantCards(*card, static_cast<int>(granted["amountToGive"].AsInt()));
    } else if (granted.Has("instantGachaBoxId")) {
        granted["gachaAwarded"] = OpenChest(turn, player, granted["instantGachaBoxId"].AsString());
    } else {
        GiveSeasonPass(turn, player);
    }
    return granted;
}

Json GrantRewards(Turn& turn, Player& player, const Json& items) {
    Json granted = Json::Array();
    for (const Json& item : items.Items()) {
        if (Json reward = GrantReward(turn, player, item); !reward.IsNull()) granted.Add(std::move(reward));
    }
    return granted;
}

void CheckReward(const DataCheck& item, const GameData& data, int leastTier) {
    if (item.Value().Has("rewardItemByTier")) {
        int tier = 1;
        for (const DataCheck& one : item["rewardItemByTier"].Items(1, data.TierCount())) {
            one.Require(!one.Value().Has("rewardItemByTier"), "is by tier already");
            CheckReward(one, data, std::max(leastTier, tier++));
        }
    } else if (item.Value().Has("currencyType")) {
        CheckCurrency(item["currencyType"]);
        item["amountToGive"].Int(1);
    } else if (item.Value().Has("unitId")) {
        const CardDefinition* const card = data.FindCard(item["unitId"].Text());
        item["unitId"].Require(card && card->unlockedAtTier <= leastTier,
                               "tier " + std::to_string(leastTier) + " has unlocked no such card");
        item["amountToGive"].Int(1);
    } else if (item.Value().Has("instantGachaBoxId")) {
        CheckChestKind(item["instantGachaBoxId"], data);
    } else {
        item["flag"].Require(item["flag"].Value() == "Vip", "expected a currency, a card, a chest or \"Vip\"");
    }
}

}  // namespace server
