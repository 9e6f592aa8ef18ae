#pragma once

#include "server/play/player.h"

// What goods, ladders and quests pay, written as clients read it. One of:
//     {"currencyType": "softCurrency", "amountToGive": 500}
//     {"unitId": "uArcher", "amountToGive": 10}     copies of a card
//     {"instantGachaBoxId": "ShopComet1"}           a chest that is opened at once
//     {"flag": "Vip"}                               the pass of the running season
// or {"rewardItemByTier": [...]} with one of these for each tier; the last holds for all higher ones.
namespace server {

const Json& RewardAtTier(const Json& item, int tier);

// Answers each as it was granted: that of the player's tier, and with what was in a chest; null for a card that the
// game doesn't have any more.
Json GrantReward(Turn& turn, Player& player, const Json& item);
Json GrantRewards(Turn& turn, Player& player, const Json& items);

// Notes a fault unless whoever is at least in this tier can be given the item.
void CheckReward(const DataCheck& item, const GameData& data, int leastTier = 1);

}  // namespace server
