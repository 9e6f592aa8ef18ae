#pragma once

#include <cstdint>
#include <memory>
#include <set>
#include <string>

#include "engine/shown/pictures/picture.h"
#include "engine/shown/pictures/render_texture.h"
#include "engine/window/gl_batches.h"
#include "engine/window/gl_graphics.h"
#include "engine/window/gl_looks.h"
#include "engine/window/gl_models.h"

namespace engine {

// Draws frames with the OpenGL context that is current while it lives, at the size of the device's screen.
class GlRenderer {
public:
    GlRenderer();
    void Draw(std::span<const DrawnView> views);
    void Blit(const Texture* from, const Texture* to, const Material* material, int pass);  // see FrameRenderer
    void Prepare(const Rehearsed& what);
    void ForgetUndrawn() { m_textures.ForgetUndrawn(); }

    // What was drawn last. Around its place the window is black.
    void StretchOverWindow(const Rect& place);
    Picture Read();

private:
    void FitScreen();
    void DrawView(const DrawnView& view, bool depthIsKept);
    bool DrawShadows(const DrawnView& view);
    void TellShaders(const DrawnView& view);
    const Texture& PresentTarget() const;
    void Aim(const Texture& target, bool withDepth);
    void Draw(const DrawnMesh& mesh);
    void Gather(const DrawnMesh& graphic);
    void DrawGathered();
    void PrepareVariant(const DrawnMesh& mesh, Rehearsed::Kind kind, std::uint32_t switches);
    void DrawToBuild(const DrawnMesh& mesh, const GlLook& look, bool withDepth);

    std::unique_ptr<RenderTexture> m_screen;
    GlTextures m_textures;
    GlModels m_models;
    GlGraphics m_graphics{[this] { DrawGathered(); }};
    GlShadows m_shadows;
    GlLooks m_looks{m_textures, m_shadows};
    GlVertexArray m_noVertices;
    std::set<std::string> m_rehearsed;

    // Of the view that is being drawn.
    const Camera* m_camera = nullptr;
    GlBatches m_batches;
    Sight m_sight;
};

}  // namespace engine
