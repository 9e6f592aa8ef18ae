#pragma once

#include <cstdint>
#include <optional>
#include <unordered_map>

#include "engine/shown/texture.h"
#include "engine/window/gl.h"

namespace engine {

// The textures on the graphics device. Each is sent when it is first drawn and when its pixels have changed.
class GlTextures {
public:
    GlTextures();

    // Beyond its edges a texture begins anew, or goes on as it ends. No texture: plain white.
    void Bind(int unit, const Texture* texture, bool repeats);
    void DrawOnto(const Texture& target);  // from here on, until another framebuffer is bound
    void FinishTarget(const Texture& target);
    void EndFrame();  // forgets what hasn't been drawn for long

private:
    struct Entry {
        GlTexture texture;
        std::uint64_t version = 0;
        int lastFrame = 0;
        struct Target {
            GlFramebuffer framebuffer;
            GlRenderbuffer depth;
        };
        std::optional<Target> target;
    };
    Entry& Sent(const Texture& texture);

    std::unordered_map<std::uint64_t, Entry> m_entries;  // by the texture's id
    GlTexture m_white;
    GlSampler m_repeating;
    GlSampler m_clamping;
    GlSampler m_unfiltered;  // white is white: where the processor draws, every look at it counts
    int m_frame = 0;
};

}  // namespace engine
