#pragma once

#include <string>
#include <vector>

// What the server's quests and achievements need of the client, a line for each fault: texts, a tracker for each
// report that counts a message of the battle, and for each comet of the cycle a price in quest points.
std::vector<std::string> CheckQuestContent();
