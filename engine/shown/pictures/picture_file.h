#pragma once

#include <functional>

#include "engine/content/content_format.h"
#include "engine/shown/pictures/picture.h"

namespace engine {

// What an .svg or .png file of the content says about itself, and the way to its pixels.
struct PictureSource {
    int width = 0, height = 0;
    int drawnScale = 1;  // pixels for each unit that keep it sharp on the largest screens
    Vec4 border;         // left, bottom, right, top
    bool repeats = false;
    bool readable = false;
    std::function<Picture(int scale)> draw;  // always of its size times the scale
};

// Reports what would not be drawn as it is written. Raises an error when not even the size can be read.
PictureSource OpenPictureFile(const PictureFile& file, Loading& loading);

}  // namespace engine
