#pragma once

#include <string>
#include <vector>

// The units whose components cause a status effect of which no stat tells the strength, a line for each stat: at run
// time it counts 0, and the effect does nothing.
std::vector<std::string> CheckStatusEffects();
