#include "engine/window/seen_triangles.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

struct SeenCorner {
    float x = 0, y = 0;     // in pixels
    bool isBefore = false;  // the eye, not behind it
};

std::vector<SeenCorner> SeenCornersOf(const Mesh& mesh, const Sight& sight) {
    const auto& m = sight.toClip.m;
    const Vec2 half = sight.pixels / 2;
    std::vector<SeenCorner> corners(mesh.vertices.size());
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const Vec3 v = mesh.vertices[i];
        const auto row = [&](int j) { return m[j][0] * v.x + m[j][1] * v.y + m[j][2] * v.z + m[j][3]; };
        const float w = row(3);
        corners[i] = {(row(0) / w + 1) * half.x, (row(1) / w + 1) * half.y, w > 0};
    }
    return corners;
}

// Whether a stretch of pixels, in a picture of that size, can have a sample in it. A single one is in the middle.
bool HoldsSample(float from, float to, float size, int samples) {
    constexpr float c_snap = 1.0f / 64;  // a device puts corners on a grid that is finer than this
    if (to <= 0 || from >= size) return false;
    return samples > 1 || std::floor(from - 0.5f - c_snap) != std::floor(to - 0.5f + c_snap);
}

bool IsSeen(const SeenCorner& a, const SeenCorner& b, const SeenCorner& c, const Sight& sight, bool mirrored) {
    if (!a.isBefore || !b.isBefore || !c.isBefore) return a.isBefore || b.isBefore || c.isBefore;
    const float turn = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
    if (mirrored ? turn <= 0 : turn >= 0) return false;
    const auto [left, right] = std::minmax({a.x, b.x, c.x});
    const auto [bottom, top] = std::minmax({a.y, b.y, c.y});
    return HoldsSample(left, right, sight.pixels.x, sight.samples) &&
           HoldsSample(bottom, top, sight.pixels.y, sight.samples);
}

}  // namespace

std::vector<int> SeenTriangles(const Mesh& mesh, int part, const Sight& sight, bool mirrored) {
    const std::vector<SeenCorner> corners = SeenCornersOf(mesh, sight);
    const std::vector<int>& all = mesh.Triangles(part);
    std::vector<int> seen;
    seen.reserve(all.size());
    for (std::size_t i = 0; i + 2 < all.size(); i += 3) {
        const auto corner = [&](std::size_t at) { return corners[static_cast<std::size_t>(all[i + at])]; };
        if (IsSeen(corner(0), corner(1), corner(2), sight, mirrored))
            seen.insert(seen.end(), {all[i], all[i + 1], all[i + 2]});
    }
    return seen;
}

}  // namespace engine
