#pragma once

#include <filesystem>
#include <vector>

#include "engine/base/math.h"

namespace engine {

// What a screen shows at one moment.
struct Picture {
    int width = 0;
    int height = 0;
    std::vector<Color32> pixels;  // rows from the bottom up

    Color32 At(int x, int y) const { return pixels.at(static_cast<std::size_t>(y * width + x)); }
    void SavePng(const std::filesystem::path& file) const;  // raises an error that names the file
};

}  // namespace engine
