#pragma once

#include <string>
#include <vector>

class ArenaPlan;

// What the simulation and the players need to know of every tile, worked out from an arena's plan: how far the walls
// are, which way leads to the enemy, where cards may be placed. Each is the text of a content file.
std::string BuildGround(const ArenaPlan& plan);
std::string BuildTerritory(const ArenaPlan& plan);

// arenas/NAME/plan.json becomes ground.json and territory.json beside it.
void BuildArenas();
std::vector<std::string> OutdatedArenaFiles();
