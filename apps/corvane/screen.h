#pragma once

#include <optional>
#include <string>
#include <vector>

// What the command line asks of the screen.
struct ScreenOptions {
    std::optional<std::string> screenshot;  // --screenshot FILE: a PNG, drawn without a window
    float at = 0;                           // --at SECONDS: of game time, when it is taken; the game then quits

    // Takes its own arguments out of the list. Raises an error for one without its value.
    static ScreenOptions Take(std::vector<std::string>& arguments);
};

// Opens the window where there is a display. Without one it says so, and the game runs all the same.
void OpenScreen(const ScreenOptions& options);
