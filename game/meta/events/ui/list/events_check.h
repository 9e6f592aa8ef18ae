#pragma once

#include <string>
#include <vector>

// What the client lacks for the server's events: the pictures of their themes, and the panels of banners.
std::vector<std::string> CheckEventLooks();
