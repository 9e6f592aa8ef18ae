#pragma once

#include <string_view>

#include "server/play/player.h"

namespace server {

// The claim of a tournament's prize, under this name, is also the sign that the player has seen the result. Call it
// before what waits is given: it adds the prize of that one tournament. Who names no end means the result that is
// shown.
inline constexpr std::string_view kTournamentPrize = "TournamentComplete";
void SeeTournamentResult(Turn& turn, Player& player, int64_t end);

}  // namespace server
