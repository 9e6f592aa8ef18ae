#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace engine {

// How far the middle of each pixel lies from the outline of a drawn shape: 255 is `reach` pixels inside, 128 on it, 0
// as far outside. `coverage` tells row by row how much of each pixel the shape covers, up to 255. The answer has
// `reach` more pixels on each of the four sides.
std::vector<std::uint8_t> OutlineDistances(std::span<const std::uint8_t> coverage, int width, int reach);

}  // namespace engine
