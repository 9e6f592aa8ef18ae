#pragma once

#include <filesystem>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/base/math.h"

namespace engine {

// Pixels in memory: what a screen shows at one moment, or what a file holds. Only this class knows the library that
// reads and writes them.
struct Picture {
    static constexpr int LargestSide = 8192;

    struct Size {
        int width = 0, height = 0;
    };
    // What the header of a PNG or JPEG says; nothing for other bytes, and for a side of 0 or beyond the largest.
    static std::optional<Size> SizeOf(std::string_view bytes);
    static std::optional<Picture> Decode(std::string_view bytes);  // nothing without a size, and for damaged ones
    static std::optional<Picture> DrawSvg(std::string_view text, Size size);

    int width = 0;
    int height = 0;
    std::vector<Color32> pixels;  // rows from the bottom up

    Color32 At(int x, int y) const { return pixels.at(static_cast<std::size_t>(y * width + x)); }
    void SavePng(const std::filesystem::path& file) const;  // raises an error that names the file

    // Transparent pixels take the colour of the nearest one that is seen: else shrinking mixes black into every edge.
    void SpreadColors();
};

}  // namespace engine
