#pragma once

#include <string>
#include <vector>

// What the lessons name and nobody has, a line for each fault: dialogs, timelines, bot scripts, configurations
// of matches, cards, places; numbers that are none; and sets that the server doesn't know, or knows alone.
std::vector<std::string> CheckLessons();
