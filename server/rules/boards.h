#pragma once

#include <string_view>

#include "server/play/player.h"

namespace server {

// The claim of a tournament's prize, under this name, is also the sign that the player has seen the result. Call it
// before what waits is given.
inline constexpr std::string_view kTournamentPrize = "TournamentComplete";
void ShowTournamentResults(Turn& turn, const Player& player);

}  // namespace server
