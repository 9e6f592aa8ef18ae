#pragma once

#include <span>

#include "engine/canvas/frame_renderer.h"
#include "engine/window/gl.h"

namespace engine {

// How far the light of the sun reaches: what stands in it is drawn from there, and only its depth is kept.
class GlShadows {
public:
    GlShadows();

    // From the world into the picture that the sun has of all that casts a shadow, -1 to 1 each way.
    static Matrix4 WorldToSun(const Light& sun, std::span<const DrawnMesh> meshes);
    void Begin();       // what is drawn from here on casts shadows,
    void End();         // up to here
    void Bind() const;  // to texture unit 2

private:
    GlTexture m_depth;
    GlSampler m_comparing;
    GlFramebuffer m_framebuffer;
};

}  // namespace engine
