#pragma once

#include <string>
#include <vector>

// What a player would see wrong in the labels that are active now, a line each: a text that is missing, that its font
// can't write, that doesn't fit its rectangle, or that lies beyond the screen's edge outside any list. Pages
// that wait beside the screen are not seen.
std::vector<std::string> LabelFaults();
