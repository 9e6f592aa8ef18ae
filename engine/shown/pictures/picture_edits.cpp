#include "engine/shown/pictures/picture_edits.h"

#include <algorithm>

namespace engine {

namespace {

Picture Empty(int width, int height) {
    return {width, height, std::vector<Color32>(static_cast<std::size_t>(width) * static_cast<std::size_t>(height))};
}

Color32& PixelOf(Picture& picture, int x, int y) {
    return picture
        .pixels[static_cast<std::size_t>(y) * static_cast<std::size_t>(picture.width) + static_cast<std::size_t>(x)];
}

std::uint8_t Over(std::uint8_t below, std::uint8_t above, int alpha) {
    constexpr int c_opaque = 255;
    return static_cast<std::uint8_t>((above * alpha + below * (c_opaque - alpha)) / c_opaque);
}

}  // namespace

Picture PictureOf(const Texture& texture) {
    const Texture::Drawn drawn = texture.DrawnPixels();
    return {drawn.width, drawn.height, {drawn.pixels.begin(), drawn.pixels.end()}};
}

Picture PartOf(const Picture& picture, int x, int y, int width, int height) {
    Picture part = Empty(width, height);
    for (int row = 0; row < height; ++row) {
        for (int column = 0; column < width; ++column) PixelOf(part, column, row) = picture.At(x + column, y + row);
    }
    return part;
}

Picture TurnedByQuarter(const Picture& picture, bool clockwise) {
    Picture turned = Empty(picture.height, picture.width);
    for (int y = 0; y < turned.height; ++y) {
        for (int x = 0; x < turned.width; ++x) {
            PixelOf(turned, x, y) =
                clockwise ? picture.At(picture.width - 1 - y, x) : picture.At(y, picture.height - 1 - x);
        }
    }
    return turned;
}

void Stamp(Picture& picture, const Picture& stamp, int x, int y) {
    for (int row = std::max(0, -y); row < std::min(stamp.height, picture.height - y); ++row) {
        for (int column = std::max(0, -x); column < std::min(stamp.width, picture.width - x); ++column) {
            const Color32 above = stamp.At(column, row);
            Color32& below = PixelOf(picture, x + column, y + row);
            below = {Over(below.r, above.r, above.a), Over(below.g, above.g, above.a), Over(below.b, above.b, above.a),
                     below.a};
        }
    }
}

}  // namespace engine
