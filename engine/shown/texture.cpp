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
}

Texture& Texture::CopyReadable() const {
    Texture& copy = New(m_width, m_height);
    copy.SetName(Name());
    copy.m_pixels = m_pixels;
    return copy;
}

}  // namespace engine
