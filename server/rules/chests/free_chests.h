#pragma once

#include "server/play/player.h"

namespace server {

inline constexpr const char* kFreeChest = "PeriodicFree";

// Grants those that have fallen due. Adds "periodicGachaBoxList" and "lastPeriodicGachaAward".
void AddFreeChests(Turn& turn, const Player& player, Json& answer);

}  // namespace server
