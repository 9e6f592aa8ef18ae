#pragma once

#include <string>
#include <string_view>

#include "server/play/player.h"

// Who stands where, players and residents together.
namespace server {

enum class Board { Players, Guilds };

struct Standing {
    int rank = 0;  // from 1; 0 for who is on no board
    int64_t score = 0;
};
Standing StandingOf(Turn& turn, Board board, std::string_view id);

// A guild's row, as the clients read it: name, emblem, leader, size, score and rank. Null for one that doesn't exist.
Json GuildEntry(Turn& turn, std::string_view guildId);

// The claim of a tournament's prize, under this name, is also the sign that the player has seen the result. Call it
// before what waits is given.
inline constexpr std::string_view kTournamentPrize = "TournamentComplete";
void ShowTournamentResults(Turn& turn, const Player& player);

}  // namespace server
