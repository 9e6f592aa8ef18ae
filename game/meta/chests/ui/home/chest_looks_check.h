#pragma once

#include <string>
#include <vector>

// What the client lacks for the kinds of chests that the server gives: a name and a picture, an opening, a slot.
std::vector<std::string> CheckChestLooks();
