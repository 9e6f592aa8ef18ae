#pragma once

#include <random>
#include <string>
#include <string_view>

#include "server/data/game_data.h"

// What chests hold: the numbers of content/server/chests.json, which clients preview, are those that are drawn from.
namespace server {

// One that lies somewhere. It keeps the tier at which the player got it.
struct Chest {
    std::string kind;
    int tier = 1;
};

const Json& KindOfChest(const GameData& data, std::string_view kind);  // null for an unknown one
Json KindsForClients(const GameData& data);                            // with contents for each tier and league
Json ContentsOf(const GameData& data, const Chest& chest);             // what it can hold
Json FeaturedSet(const Json& contents);  // the card that clients show large, as a drop set; empty without one
Json DrawFrom(const GameData& data, const Chest& chest, std::mt19937_64& random);  // {units, currencies}

void CheckChestKinds(const DataCheck& kinds, const GameData& data);

}  // namespace server
