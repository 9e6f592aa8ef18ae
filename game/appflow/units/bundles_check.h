#pragma once

#include <string>
#include <vector>

// The bundles, phases and units that the game asks for by name, and that the rules don't make.
std::vector<std::string> CheckRequiredBundles();
