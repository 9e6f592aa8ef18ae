#pragma once

#include <string>
#include <vector>

// Arenas of tiers and of the server's leagues that lack their scene, a picture or a text.
std::vector<std::string> CheckArenas();
