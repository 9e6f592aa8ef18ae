/*
 * Fits an axis-aligned box around a moved or turned one, and picks the lower or higher coordinates
 * of two points.
 */
#pragma once

#include <algorithm>
#include <cmath>

#include "engine/base/math.h"

namespace engine {

// The box along the axes that holds the placed one.
inline Bounds Transformed(const Bounds& bounds, const Matrix4& placement) {
    // Absolute values keep opposite signs from cancelling: row (0.6, -0.8, 0) with extents (10, 5,
    // 0) reaches 6 + 4 = 10.
    const auto reach = [&](int axis) {
        const auto& row = placement.m[axis];
        const Vec3 half = bounds.extents;
        return std::abs(row[0]) * half.x + std::abs(row[1]) * half.y + std::abs(row[2]) * half.z;
    };
    return {placement.Point(bounds.center), {reach(0), reach(1), reach(2)}};
}

inline Vec3 Lowest(Vec3 a, Vec3 b) {
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)};
}

inline Vec3 Highest(Vec3 a, Vec3 b) {
    return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)};
}

}  // namespace engine
