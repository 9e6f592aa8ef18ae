#pragma once

#include <optional>
#include <vector>

#include "engine/canvas/frame_renderer.h"
#include "engine/window/gl.h"

namespace engine {

// How far the light of the sun reaches: what stands in it is drawn from there, and only its depth is kept.
class GlShadows {
public:
    GlShadows();

    // The picture that the sun has of all that casts a shadow near enough to the camera.
    struct Sight {
        Matrix4 worldToSun;  // -1 to 1 each way
        float width;         // in the world
        std::vector<const DrawnMesh*> casters;
    };
    static std::optional<Sight> SightOf(const DrawnView& view);  // none: there are no shadows

    void Begin(const Light& sun);  // what is drawn from here on casts shadows,
    void End();                    // up to here
    void Bind(int unit) const;
    int Size() const { return m_size; }

private:
    void Resize(int wanted);

    GlTexture m_depth;
    GlSampler m_comparing;
    GlFramebuffer m_framebuffer;
    int m_wantedSize = 0;
    int m_size = 0;
};

}  // namespace engine
