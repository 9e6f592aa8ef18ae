#pragma once

#include "engine/device/device.h"

union SDL_Event;
struct SDL_Window;

namespace engine {

// Tells the game what happened to its window: input, size, focus, the wish to close it.
void TellEvent(const SDL_Event& event, SDL_Window& window);

// Cameras and interface are made for 4:3 and wider, so a narrower window has bars above and below its picture.
PixelSize PictureSizeIn(PixelSize window);

// Writes to the device how large the window's picture is.
void TellSize(SDL_Window& window);

// Where the picture stands since then: in the middle, in the window's pixels, from the bottom left.
Rect PictureIn(SDL_Window& window);

}  // namespace engine
