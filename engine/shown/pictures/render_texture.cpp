/*
 * Makes textures that have a size but no pixels in memory, and lends them from a list in the
 * process state. One that is lent stays taken until GiveBack.
 */
#include "engine/shown/pictures/render_texture.h"

#include <algorithm>
#include <vector>

#include "engine/base/process_state.h"
#include "engine/shown/new_asset.h"

namespace engine {

void RenderTexture::Describe(TypeBuilder<RenderTexture>& type) {
    type.Class<Texture>("RenderTexture");
    type.Field("samples", &RenderTexture::m_samples);
}

std::unique_ptr<RenderTexture> RenderTexture::Make(int width, int height, int samples) {
    std::unique_ptr<RenderTexture> texture = MakeAsset<RenderTexture>();
    texture->SetSizeWithoutPixels(width, height);
    texture->m_samples = std::max(samples, 1);
    return texture;
}

// Clamps the wish just as Make does. Without that, a request for 0 by 0 would never match the 1 by
// 1 texture made for it.
bool RenderTexture::Is(int width, int height, int samples) const {
    return Width() == std::max(width, 1) && Height() == std::max(height, 1) && m_samples == std::max(samples, 1);
}

RenderTexture& RenderTexture::Borrow(int width, int height, int samples) {
    auto& lent = ProcessState<std::vector<std::unique_ptr<RenderTexture>>>();
    auto found =
        std::ranges::find_if(lent, [&](auto& one) { return !one->m_borrowed && one->Is(width, height, samples); });
    if (found == lent.end()) {
        // Those of an earlier screen size would lie here for ever.
        std::erase_if(lent, [](const auto& one) { return !one->m_borrowed; });
        // Erasing has made the old iterator void. Borrowers' references survive a growing list, as
        // it holds only pointers.
        found = lent.insert(lent.end(), Make(width, height, samples));
    }
    (*found)->m_borrowed = true;
    return **found;
}

}  // namespace engine
