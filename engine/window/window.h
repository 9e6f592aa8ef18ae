#pragma once

#include <string>

#include "engine/shown/pictures/picture.h"

namespace engine {

struct WindowOptions {
    std::string title = "Corvane";
    int width = 1280;
    int height = 720;
    bool growsWithScreen = true;  // twice as wide and high on one of 2,000 lines
    bool offscreen = false;       // drawn, but nowhere to be seen: works without a display
};

// The window in which the player sees the game, and where input comes from.
class Window {
public:
    static bool HasDisplay();

    // From here on every frame is drawn in it, and what the player does there arrives as input; closing it quits the
    // game. Raises an error that says what the machine lacks.
    static void Open(const WindowOptions& options = {});
    static bool IsOpen();
    static void Close();

    // Comes to the front, or asks through the desktop's taskbar until the player looks.
    static void AskForAttention();

    // Why the game can't go on, for a player who sees no terminal: a box of the desktop's own, until it is closed.
    static void ShowError(const std::string& error);

    static Picture TakePicture();  // of what the cameras see now
};

}  // namespace engine
