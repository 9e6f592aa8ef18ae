#pragma once

#include "engine/device/device.h"

union SDL_Event;
struct SDL_Rect;
struct SDL_Window;

namespace engine {

struct Rect;

// A part of the screen in the window's own points, from its top left. Input methods ask for it.
SDL_Rect InWindow(const Rect& part, SDL_Window& window);

// Tells the game what happened to its window: input, size, focus, the wish to close it.
void TellEvent(const SDL_Event& event, SDL_Window& window);

// Cameras and interface are made for 4:3 and wider, so a narrower window has bars above and below its picture.
PixelSize PictureSizeIn(PixelSize window);

// Writes to the device how large the window's picture is.
void TellSize(SDL_Window& window);

// Where the picture stands since then: in the middle, in the window's pixels, from the bottom left.
Rect PictureIn(SDL_Window& window);

}  // namespace engine
