#pragma once

#include <string>
#include <vector>

// Faults that a player would meet in the collection: a card without stats, a row without a value, a
// general that can't be equipped.
std::vector<std::string> CheckCardDisplays();
