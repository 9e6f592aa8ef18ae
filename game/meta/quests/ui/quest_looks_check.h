#pragma once

#include <string>
#include <vector>

// Achievements and chapters of the server without a picture; and where the dialog that explains a streak tells other
// factors than the server.
std::vector<std::string> CheckQuestLooks();
