#pragma once

#include <optional>

#include "server/play/player.h"

namespace server {

int RunningSeason(const Turn& turn);  // from 1

// The most that the player has had in this season; nothing for who hasn't entered it.
std::optional<int> HighestRankPointsOfSeason(Turn& turn, const Player& player, int season);

}  // namespace server
