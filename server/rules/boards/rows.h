#pragma once

#include <string>

#include "server/play/player.h"

namespace server {

struct BoardRow {
    std::string id;
    std::string name;
    int64_t score = 0;
    int level = 0;
    int rank = 0;
};

// Higher scores first; equal ones in the order of their ids.
bool StandsBefore(const BoardRow& one, const BoardRow& other);

BoardRow RowOfResident(const GameData& data, const Json& resident, int64_t score);
// Without a name for the local player if he hasn't chosen one: his client has a word for him.
Json DescribePlayerRow(Turn& turn, const BoardRow& row, std::string_view localId);

// --- Tournaments, in tournaments.cpp
Json DescribeTournament(Turn& turn, const Player& player, size_t rowCount);

}  // namespace server
