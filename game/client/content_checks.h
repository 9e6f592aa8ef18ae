#pragma once

#include <string>
#include <vector>

// All that is wrong with the open content, a line each: what doesn't load, then what each folder finds in its own.
std::vector<std::string> CheckGameContent();
