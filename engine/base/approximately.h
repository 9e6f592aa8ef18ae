#pragma once

#include <algorithm>
#include <cmath>
#include <limits>

namespace engine {

// Equal but for rounding: within a millionth of the larger one.
inline bool Approximately(float a, float b) {
    constexpr float c_floor = 8 * std::numeric_limits<float>::min();
    return std::abs(a - b) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), c_floor);
}

}  // namespace engine
