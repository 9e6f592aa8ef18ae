#pragma once

#include <vector>

#include "server/data/game_data.h"

// The computer players of content/server/residents.json: {id, name, rankPoints}.
namespace server {

std::vector<const Json*> ResidentsOfTier(const GameData& data, int tier);

}  // namespace server
