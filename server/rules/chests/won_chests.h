#pragma once

#include <string_view>

#include "server/play/player.h"

namespace server {

// The kinds follow a cycle of wins: that of the player's next one.
std::string_view KindOfNextWin(const Turn& turn, const Player& player);

// A match's result names the chest that it brought by an id. This is the reward item that tells of it; null for another
// id. The chest lies in its slot already, whether or not anybody asks.
Json RewardOfWonChest(Turn& turn, const Player& player, std::string_view rewardId);

}  // namespace server
