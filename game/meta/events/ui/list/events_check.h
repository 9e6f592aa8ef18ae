#pragma once

#include <string>
#include <vector>

// What the client lacks for the server's events: what their themes name, and the panels of banners.
std::vector<std::string> CheckEventLooks();
