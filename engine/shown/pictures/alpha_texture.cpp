#include "engine/shown/pictures/alpha_texture.h"

#include <algorithm>

#include "engine/shown/new_asset.h"

namespace engine {

AlphaTexture& AlphaTexture::New(int width, int height) {
    AlphaTexture& texture = NewAsset<AlphaTexture>();
    texture.SetSizeWithoutPixels(width, height);
    texture.m_alphas.resize(static_cast<std::size_t>(texture.Width()) * texture.Height());
    return texture;
}

void AlphaTexture::SetAlphas(int x, int y, int width, std::span<const std::uint8_t> alphas) {
    for (; !alphas.empty(); alphas = alphas.subspan(width)) {
        std::ranges::copy(alphas.first(width), m_alphas.begin() + static_cast<std::ptrdiff_t>(y++) * Width() + x);
    }
    MarkWritten();
}

}  // namespace engine
