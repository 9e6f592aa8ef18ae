#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/shown/pictures/texture.h"

namespace engine {

// White, and in each pixel as transparent as its one byte says: a quarter of other textures in memory.
class AlphaTexture : public Texture {
public:
    static void Describe(TypeBuilder<AlphaTexture>& type) { type.Class<Texture>("AlphaTexture"); }
    static AlphaTexture& New(int width, int height);  // nothing to be seen

    const std::vector<std::uint8_t>& Alphas() const { return m_alphas; }            // rows from the bottom up
    void SetAlphas(int x, int y, int width, std::span<const std::uint8_t> alphas);  // whole rows of that width

private:
    std::vector<std::uint8_t> m_alphas;
};

}  // namespace engine
