#include "engine/shown/pictures/made_textures.h"

#include <algorithm>

namespace engine {
namespace {

int CheckedSize(int size) {
    if (size < 2 || size > 1024) throw Error("its size must lie between 2 and 1024");
    return size;
}

float NoiseAtCorner(int x, int y, int cells) {
    std::uint32_t mixed = static_cast<std::uint32_t>(x % cells + 7919 * (y % cells) + 104729 * cells) * 2654435761u;
    mixed = (mixed ^ mixed >> 15) * 2246822519u;
    return static_cast<float>((mixed ^ mixed >> 13) & 0xFFFF) / 0xFFFF;
}

float NoiseAt(Vec2 place, int cells) {
    const Vec2 scaled = place * static_cast<float>(cells);
    const int x = static_cast<int>(scaled.x), y = static_cast<int>(scaled.y);
    const auto eased = [](float t) { return t * t * (3 - 2 * t); };
    const auto row = [&](int at) {
        return Lerp(NoiseAtCorner(x, at, cells), NoiseAtCorner(x + 1, at, cells),
                    eased(scaled.x - static_cast<float>(x)));
    };
    return Lerp(row(y), row(y + 1), eased(scaled.y - static_cast<float>(y)));
}

}  // namespace

void GradientTexture::Describe(TypeBuilder<GradientTexture>& type) {
    type.Class<Texture>("GradientTexture");
    type.Field("keys", &GradientTexture::m_keys);
    type.Field("round", &GradientTexture::m_round);
    type.Field("size", &GradientTexture::m_size);
    type.AfterLoad(&GradientTexture::Paint);
}

void GradientTexture::Paint() {
    const int width = CheckedSize(m_size), height = m_round ? width : 1;
    const Gradient gradient{m_keys};
    std::vector<Color32> pixels;
    for (int i = 0; i < width * height; ++i) {
        const Vec2 place =
            Vec2{static_cast<float>(i % width), static_cast<float>(i / width)} / static_cast<float>(width - 1);
        pixels.push_back(ToColor32(gradient.Evaluate(m_round ? Length(place * 2 - Vec2{1, 1}) : place.x)));
    }
    SetPicture(width, height, std::move(pixels));
}

void NoiseTexture::Describe(TypeBuilder<NoiseTexture>& type) {
    type.Class<Texture>("NoiseTexture");
    type.Field("size", &NoiseTexture::m_size);
    type.Field("clouds", &NoiseTexture::m_clouds);
    type.AfterLoad(&NoiseTexture::Paint);
}

void NoiseTexture::Paint() {
    const int size = CheckedSize(m_size), clouds = std::clamp(m_clouds, 1, size);
    std::vector<std::pair<float, std::size_t>> byBrightness;
    for (int i = 0; i < size * size; ++i) {
        const Vec2 place = Vec2{static_cast<float>(i % size), static_cast<float>(i / size)} / static_cast<float>(size);
        byBrightness.emplace_back(NoiseAt(place, clouds) + NoiseAt(place, 2 * clouds) / 2, byBrightness.size());
    }
    std::ranges::sort(byBrightness);
    std::vector<Color32> pixels(byBrightness.size());
    for (std::size_t rank = 0; rank < pixels.size(); ++rank) {
        const auto grey = static_cast<std::uint8_t>(rank * 256 / pixels.size());
        pixels[byBrightness[rank].second] = {grey, grey, grey, 255};
    }
    SetPicture(size, size, std::move(pixels));
}

void ColorLookUp::Describe(TypeBuilder<ColorLookUp>& type) {
    type.Class<Texture3D>("ColorLookUp");
    type.Field("contrast", &ColorLookUp::m_contrast);
    type.Field("saturation", &ColorLookUp::m_saturation);
    type.Field("shadows", &ColorLookUp::m_shadows);
    type.Field("highlights", &ColorLookUp::m_highlights);
    type.AfterLoad(&ColorLookUp::Paint);
}

Color ColorLookUp::Graded(Vec3 color) const {
    const float grey = Dot(color, {0.299f, 0.587f, 0.114f});
    const auto graded = [&](float part, float black, float white) {
        return Lerp(black, white, std::clamp(Lerp(0.5f, Lerp(grey, part, m_saturation), m_contrast), 0.0f, 1.0f));
    };
    return {graded(color.x, m_shadows.r, m_highlights.r), graded(color.y, m_shadows.g, m_highlights.g),
            graded(color.z, m_shadows.b, m_highlights.b), 1};
}

void ColorLookUp::Paint() {
    constexpr int c_steps = 16;
    const auto part = [](int step) { return static_cast<float>(step % c_steps) / (c_steps - 1); };
    std::vector<Color32> pixels;
    for (int i = 0; i < c_steps * c_steps * c_steps; ++i) {
        pixels.push_back(ToColor32(Graded({part(i), part(i / c_steps), part(i / c_steps / c_steps)})));
    }
    SetPicture(c_steps, c_steps * c_steps, std::move(pixels));
}

}  // namespace engine
