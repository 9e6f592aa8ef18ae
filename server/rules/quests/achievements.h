#pragma once

#include <vector>

#include "server/play/player.h"
#include "server/rules/quests/goal.h"

namespace server {

// Counts also in chapters that are still locked. The player hears at the end of the turn, once, of what has risen.
void CountForAchievements(Turn& turn, Player& player, const std::vector<Deed>& deeds);

}  // namespace server
