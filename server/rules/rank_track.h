#pragma once

#include "server/play/player.h"

namespace server {

// The rewards that the player has claimed in this season, as its entry tells them.
Json ClaimedLeagueRewards(Turn& turn, const Player& player, int season);

// What the player has reached in seasons that are over and never claimed. They count as claimed from now on: grant
// them. Equal ones are added up.
Json TakeUnclaimedLeagueRewards(Turn& turn, const Player& player);

}  // namespace server
