#pragma once

#include <string>
#include <vector>

// What the application's own scenes can get wrong without a word: a scene or a marker that is missing, a loading
// picture or tip that doesn't exist, an overlay that never fades.
std::vector<std::string> CheckApplicationScenes();
