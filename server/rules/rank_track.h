#pragma once

#include "server/play/player.h"

namespace server {

// The rewards that the player has claimed in this season, as its entry tells them.
Json ClaimedLeagueRewards(Turn& turn, const Player& player, int season);

}  // namespace server
