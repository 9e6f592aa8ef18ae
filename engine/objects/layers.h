#pragma once

#include <string_view>

namespace engine {

// Layers sort objects for cameras and ray casts. Content stores their numbers, code asks for them by name.
int LayerByName(std::string_view name);  // -1 when there is none

constexpr int LayerMask(int layer) {
    return layer < 0 ? 0 : 1 << layer;
}

}  // namespace engine
