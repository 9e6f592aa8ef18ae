#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <unordered_map>

#include "engine/shown/pictures/texture.h"
#include "engine/window/gl.h"

namespace engine {

// The textures on the graphics device. Each is sent when it is first drawn and when its pixels have changed.
class GlTextures {
public:
    GlTextures();

    // Beyond its edges a texture begins anew, or goes on as it ends. No texture: plain white.
    void Bind(int unit, const Texture* texture, bool repeats, int sizesSkipped = 0);
    void BindWhole(int unit, const Texture* texture);  // for who stretches it over a picture: its full size, no repeats
    void BindCube(int unit, const Texture* cube);

    void Send(const Texture& texture) { Sent(texture); }
    void KeepReady(const Texture& texture);  // for what may come into view: one of these is sent in each frame

    void DrawOnto(const Texture& target, bool withDepth);  // from here on, until another framebuffer is bound
    void FinishTarget(const Texture& target);              // before it is read; binds other framebuffers
    void ReadFrom(const Texture& target);                  // for glReadPixels and glBlitFramebuffer
    void ForgetUndrawn() { m_keepsUndrawn = false; }       // at the end of the frame
    void EndFrame();                                       // forgets what is gone, or hasn't been drawn for long

private:
    struct Target {
        GlFramebuffer plain;  // the texture itself
        struct Sampled {
            GlFramebuffer framebuffer;
            GlRenderbuffer color;
        };
        std::optional<Sampled> sampled;  // drawn on in its place, when it has several samples
        int samples = 0;
        std::optional<GlRenderbuffer> depth;
    };
    struct Entry {
        Ref<const Texture> of;
        GlTexture texture;
        std::uint64_t version = 0;
        int drawnScale = 1;
        int lastFrame = 0;
        std::optional<Target> target;
    };
    struct Reading {
        GLint beyondEdges;
        GLint whenSmaller;
        int sizesSkipped;
        auto operator<=>(const Reading&) const = default;
    };
    Entry& Sent(const Texture& texture);
    Target& TargetOf(const Texture& texture);
    static void AddSamples(Target& target, const Texture& texture, int wanted);
    void Read(int unit, const Reading& reading);

    std::unordered_map<std::uint64_t, Entry> m_entries;  // by the texture's id
    std::map<Reading, GlSampler> m_samplers;
    GlTexture m_white;
    int m_frame = 0;
    bool m_hasSent = false;  // in this frame
    bool m_keepsUndrawn = true;
};

}  // namespace engine
