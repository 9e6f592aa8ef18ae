#pragma once

#include "engine/shown/pictures/texture.h"

namespace QM {

class GraphicsUtility {
public:
    // A new texture with the same pixels, which code can read.
    static engine::Texture& CopyNonReadableTexture(const engine::Texture& texture) { return texture.CopyReadable(); }
};

}  // namespace QM
