/*
 * Makes a map of distances from a picture of coverage. Pixels on the edge first work out their way
 * to the outline from their own coverage and their neighbours'. Two sweeps over the rows then hand
 * these ways on, each pixel keeping the shortest. At last the lengths become bytes, with the side
 * taken from the coverage. The steps must keep this order, as each reads what the one before it
 * has filled in for the whole map.
 */
#include "engine/text/outline_distances.h"

#include <algorithm>
#include <cmath>
#include <cstddef>

#include "engine/base/math.h"

namespace engine {
namespace {

// A straight edge across a pixel leaves so much of it covered: the way to it from the pixel's middle. `inwards` has the
// length 1.
Vec2 WayToEdge(Vec2 inwards, float covered) {
    const auto [less, more] = std::minmax({std::abs(inwards.x), std::abs(inwards.y)});
    // For (0.6, 0.8) this is 0.375. Up to there the covered part is a triangle, whose area grows
    // with the square of its depth, hence the roots. At 0.375 both formulas give 0.1, so there is
    // no jump.
    const float corner = less / more / 2;  // the edge cuts off no more than a corner
    float way = (0.5f - covered) * more;
    if (covered < corner) way = (less + more) / 2 - std::sqrt(2 * less * more * covered);
    if (covered > 1 - corner) way = std::sqrt(2 * less * more * (1 - covered)) - (less + more) / 2;
    return inwards * way;
}

class DistanceMap {
public:
    struct Pixel {
        float covered = 0;
        Vec2 toOutline{1e3f, 1e3f};  // the shortest way known
    };

    DistanceMap(int width, int height)
        : m_width(width), m_rowLength(width + 2), m_pixels(static_cast<std::size_t>(m_rowLength) * (height + 2)) {}

    // Takes -1 to the width or height, inclusive, because of the border.
    Pixel& At(int x, int y) { return m_pixels[static_cast<std::size_t>(y + 1) * m_rowLength + x + 1]; }

    void FindEdge(int x, int y) {
        Pixel& pixel = At(x, y);
        if (pixel.covered == 0) return;
        constexpr float c_straight = 1.41421356f;  // these neighbours are nearer than those at the corners
        Vec2 inwards;
        bool touchesOutside = false;
        for (int up = -1; up <= 1; ++up) {
            for (int right = -1; right <= 1; ++right) {
                const float covered = At(x + right, y + up).covered;
                const float weight = right == 0 || up == 0 ? c_straight : 1;
                inwards += Vec2{static_cast<float>(right), static_cast<float>(up)} * (covered * weight);
                touchesOutside |= covered == 0;
            }
        }
        // A full pixel beside an empty one does have the outline at its border: with a straight
        // edge its way is half a pixel.
        if (pixel.covered == 1 && !touchesOutside) return;
        const float length = Length(inwards);
        // Neighbours that balance each other, as around a lone dot, give no direction. Any will do
        // then, and nothing is divided by 0.
        pixel.toOutline = WayToEdge(length > 0 ? inwards / length : Vec2{1, 0}, pixel.covered);
    }

    // After the row before it, which is one step back.
    void SpreadAlongRow(int y, int step) {
        for (int x = 0; x < m_width; ++x) {
            for (int by = x - 1; by <= x + 1; ++by) TryWayBy(by, y - step, x, y);
            TryWayBy(x - 1, y, x, y);
        }
        // Ways from the right need a run of their own, since the first run reaches x before x + 1
        // is done.
        for (int x = m_width - 1; x >= 0; --x) TryWayBy(x + 1, y, x, y);
    }

private:
    void TryWayBy(int neighbourX, int neighbourY, int x, int y) {
        const Vec2 step{static_cast<float>(neighbourX - x), static_cast<float>(neighbourY - y)};
        // The step to the neighbour and its way from there: a way of (0.25, 0) at the right
        // neighbour makes (1.25, 0) here.
        const Vec2 way = At(neighbourX, neighbourY).toOutline + step;
        Vec2& shortest = At(x, y).toOutline;
        if (Dot(way, way) < Dot(shortest, shortest)) shortest = way;
    }

    int m_width;
    int m_rowLength;
    std::vector<Pixel> m_pixels;  // with one more on each side, so that all have neighbours
};

}  // namespace

std::vector<std::uint8_t> OutlineDistances(std::span<const std::uint8_t> coverage, int width, int reach) {
    // The width must not be 0.
    const int height = static_cast<int>(coverage.size()) / width;
    const int wide = width + 2 * reach, high = height + 2 * reach;
    DistanceMap map(wide, high);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            map.At(x + reach, y + reach).covered = coverage[static_cast<std::size_t>(y) * width + x] / 255.0f;
        }
    }
    for (int y = 0; y < high; ++y) {
        for (int x = 0; x < wide; ++x) map.FindEdge(x, y);
    }
    for (int y = 0; y < high; ++y) map.SpreadAlongRow(y, 1);
    // The first sweep carried ways only towards higher rows; this one brings them back.
    for (int y = high - 1; y >= 0; --y) map.SpreadAlongRow(y, -1);

    std::vector<std::uint8_t> distances;
    distances.reserve(static_cast<std::size_t>(wide) * high);
    for (int y = 0; y < high; ++y) {
        for (int x = 0; x < wide; ++x) {
            const auto& [covered, toOutline] = map.At(x, y);
            const float inside = std::copysign(Length(toOutline), covered - 0.5f);
            // With a reach of 4, a pixel 2 outside gives -64 and is stored as 64. One 4 inside
            // would be 256 and is cut to 255.
            const int steps = static_cast<int>(inside / static_cast<float>(reach) * 128);
            distances.push_back(static_cast<std::uint8_t>(std::clamp(128 + steps, 0, 255)));
        }
    }
    return distances;
}

}  // namespace engine
