#pragma once

#include "server/play/player.h"

namespace server {

inline constexpr std::string_view kGiftEntry = "CSCustomReward";  // as clients ask for them

// Gives the player every gift that waits for him, each once. Answers them as results of "ConsumePendingRewards":
// {customMessage, rewardItems}.
Json TakeGifts(Turn& turn, Player& player);

}  // namespace server
