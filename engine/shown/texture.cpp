/*
 * Keeps the size and pixels of a texture in memory and counts the writes to them. New and loading
 * both end in FillMissingPixels, so there are width times height pixels, and SetPixels and SetPart
 * build on that number.
 */
#include "engine/shown/texture.h"

#include <algorithm>

#include "engine/shown/new_asset.h"

namespace engine {

void Texture::Describe(TypeBuilder<Texture>& type) {
    type.Class<Asset>("Texture");
    type.Field("width", &Texture::m_width);
    type.Field("height", &Texture::m_height);
    type.Field("readable", &Texture::m_readable);
    type.Field("pixels", &Texture::m_pixels);
    type.AfterLoad(&Texture::FillMissingPixels);
}

Texture& Texture::New(int width, int height) {
    Texture& texture = NewAsset<Texture>();
    texture.m_width = width;
    texture.m_height = height;
    texture.m_readable = true;
    texture.FillMissingPixels();
    return texture;
}

void Texture::FillMissingPixels() {
    // A size of 0 by 5 becomes 1 by 5. Clamping comes before the casts, which would turn a
    // negative side into a huge number.
    m_width = std::max(m_width, 1);
    m_height = std::max(m_height, 1);
    m_pixels.resize(static_cast<std::size_t>(m_width) * static_cast<std::size_t>(m_height));
}

void Texture::RequireReadable() const {
    if (!m_readable) throw Error("the texture \"" + Name() + "\" is not readable");
}

const std::vector<Color32>& Texture::Pixels() const {
    RequireReadable();
    return m_pixels;
}

void Texture::SetPixels(std::vector<Color32> pixels) {
    RequireReadable();
    if (pixels.size() != m_pixels.size()) throw Error("the texture \"" + Name() + "\" has another number of pixels");
    m_pixels = std::move(pixels);
    ++m_version;
}

void Texture::SetPart(int x, int y, int width, std::span<const Color32> pixels) {
    RequireReadable();
    // Twelve pixels at width 4 are three rows. A width of 0 gives no rows instead of a division by
    // zero.
    const int height = width > 0 ? static_cast<int>(pixels.size()) / width : 0;
    // Checked before the first row is copied, so a part that doesn't fit changes nothing.
    if (x < 0 || y < 0 || x + width > m_width || y + height > m_height) {
        throw Error("the texture \"" + Name() + "\" is smaller than the part that is written");
    }
    for (int row = 0; row < height; ++row) {
        const auto part = pixels.subspan(static_cast<std::size_t>(row) * width, width);
        // In a texture 8 wide, a part at x 2, y 1 starts at pixel 10.
        std::ranges::copy(part, m_pixels.begin() + static_cast<std::ptrdiff_t>(y + row) * m_width + x);
    }
    ++m_version;
}

Texture& Texture::CopyReadable() const {
    Texture& copy = New(m_width, m_height);
    copy.SetName(Name());
    // Reads the member itself, as Pixels() would raise an error for an unreadable texture.
    copy.m_pixels = m_pixels;
    return copy;
}

}  // namespace engine
