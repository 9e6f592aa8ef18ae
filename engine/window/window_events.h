#pragma once

union SDL_Event;
struct SDL_Window;

namespace engine {

// Tells the game what happened to its window: input, size, focus, the wish to close it.
void TellEvent(const SDL_Event& event, SDL_Window& window);

// Writes to the device how large the window's picture is.
void TellSize(SDL_Window& window);

}  // namespace engine
