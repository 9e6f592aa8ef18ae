#pragma once

#include <string>

namespace engine {

// Hands an address to the program that the player uses for it. False where no window is on a display, or that fails.
bool ShowInBrowser(const std::string& address);

}  // namespace engine
