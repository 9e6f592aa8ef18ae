/*
 * Works on pictures pixel by pixel to make portraits from rendered figures. CutOut recovers
 * transparency from two renderings, PaintPortrait uses it to lay the figure with outline and rim
 * light over a painted ground, and Shrunk and Trimmed bring a picture to its final size. The
 * functions keep no state and return new pictures.
 */
#include "apps/corvane/portrait_painting.h"

#include <algorithm>
#include <cmath>

using engine::Color;
using engine::Picture;

namespace {

// Coverage from 0 to 1. Places outside the picture repeat its nearest border pixel, so a figure
// cut off by the border gets no outline or rim along it.
float CoverAt(const Picture& figure, int x, int y) {
    return figure.At(std::clamp(x, 0, figure.width - 1), std::clamp(y, 0, figure.height - 1)).a / 255.0f;
}

// Samples eight points on a ring of about 4 pixels, which makes the outline about that wide.
bool IsNearFigure(const Picture& figure, int x, int y) {
    constexpr int c_ways[][2] = {{4, 0}, {3, 3}, {0, 4}, {-3, 3}, {-4, 0}, {-3, -3}, {0, -4}, {3, -3}};
    return std::ranges::any_of(c_ways, [&](const auto& way) { return CoverAt(figure, x + way[0], y + way[1]) > 0.5f; });
}

// u and v go from 0 to 1 over the picture, from the bottom left.
Color GroundAt(Color ground, Color night, float u, float v, bool withRays) {
    const float across = u - 0.5f, up = (v - 0.55f) * 1.25f;
    // 1 at the centre, a little above the middle of the picture, falling to 0 at a distance of
    // 0.65. The blend below smooths it: 0 and 1 stay, and the slope is flat at both ends.
    const float glow = std::max(0.0f, 1 - std::hypot(across, up) / 0.65f);
    Color color =
        Lerp(Lerp(night, ground, 0.3f + 0.6f * v), Lerp(ground, Color(), 0.55f), glow * glow * (3 - 2 * glow));
    constexpr int c_rays = 14;
    // The sine is positive in half of each of its 14 periods around the centre, which gives 14
    // lighter rays with equal gaps.
    if (withRays && std::sin(std::atan2(up, across) * c_rays) > 0) color = Lerp(color, Color(), 0.22f);
    return color;
}

}  // namespace

Picture CutOut(const Picture& onBlack, const Picture& onWhite) {
    Picture figure = onBlack;
    for (std::size_t i = 0; i < figure.pixels.size(); ++i) {
        // What is solid looks the same on both grounds, and what is clear differs by the full 255.
        // Green 40 on black and 240 on white means 200 shines through, so alpha is 55. Both
        // pictures must have the same size.
        const int shinesThrough = std::max(0, onWhite.pixels[i].g - onBlack.pixels[i].g);
        figure.pixels[i].a = static_cast<std::uint8_t>(255 - shinesThrough);
    }
    return figure;
}

Picture PaintPortrait(const Picture& figure, Color ground, bool withRays) {
    constexpr Color c_night{0.07f, 0.08f, 0.17f, 1};
    constexpr int c_rim = 6;
    Picture portrait = figure;
    for (int y = 0; y < figure.height; ++y) {
        for (int x = 0; x < figure.width; ++x) {
            Color behind = GroundAt(ground, c_night, 1.0f * x / figure.width, 1.0f * y / figure.height, withRays);
            if (IsNearFigure(figure, x, y)) behind = Lerp(behind, c_night, 0.85f);
            // Strong where the figure is missing 6 pixels to the right and 3 up, so the light
            // falls on its upper right edges; well inside the figure it is 0.
            const float rim = 1 - CoverAt(figure, x + c_rim, y + c_rim / 2);
            Color color = Lerp(ToColor(figure.At(x, y)), Lerp(ground, Color(), 0.7f), rim * 0.7f);
            color.a = 1;
            portrait.pixels[y * figure.width + x] = ToColor32(Lerp(behind, color, CoverAt(figure, x, y)));
        }
    }
    return portrait;
}

Picture Shrunk(const Picture& picture, int times, int bottom, int height) {
    Picture small{picture.width / times, height / times, {}};
    for (int y = 0; y < small.height; ++y) {
        for (int x = 0; x < small.width; ++x) {
            Color mean;
            for (int i = 0; i < times * times; ++i) {
                const Color pixel = ToColor(picture.At(x * times + i % times, bottom + y * times + i / times));
                // A running mean: the weights 1, 1/2, 1/3 turn the values 2, 4, 9 into 2, 3 and 5.
                // The first weight replaces the initial colour entirely.
                mean = Lerp(mean, pixel, 1.0f / static_cast<float>(i + 1));
            }
            small.pixels.push_back(ToColor32(mean));
        }
    }
    return small;
}

Picture Trimmed(const Picture& picture) {
    // The bounds start inside out, so the first visible pixel sets all four, and a right still at
    // -1 means that none was found. Such a picture comes back whole instead of with a negative
    // size.
    int left = picture.width, right = -1, bottom = picture.height, top = -1;
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            if (picture.At(x, y).a == 0) continue;
            left = std::min(left, x);
            right = std::max(right, x);
            bottom = std::min(bottom, y);
            top = std::max(top, y);
        }
    }
    if (right < 0) return picture;
    Picture trimmed{right - left + 1, top - bottom + 1, {}};
    for (int y = bottom; y <= top; ++y) {
        for (int x = left; x <= right; ++x) trimmed.pixels.push_back(picture.At(x, y));
    }
    return trimmed;
}
