#pragma once

#include <array>
#include <cstdint>
#include <memory>

#include "engine/shown/picture.h"
#include "engine/shown/render_texture.h"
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
    void Prepare(const Material& material);

    // What was drawn last.
    void StretchOverWindow(int width, int height);
    Picture Read();

private:
    // A part of the view, on a grid of 64 by 64.
    struct Cells {
        int bottom = 0, top = 63;       // rows, both included
        std::uint64_t columns = ~0ull;  // one bit each
    };
    // Graphics that look alike and are drawn at once.
    struct Batch {
        GlLook look;
        std::array<std::uint64_t, 64> covered{};  // the columns in each row
        std::vector<GlGraphics::Place> places;

        bool Touches(const Cells& cells) const;
        void Add(const GlGraphics::Place& place, const Cells& cells);
    };

    void FitScreen();
    void DrawView(const DrawnView& view);
    bool DrawShadows(const DrawnView& view);
    void TellShaders(const DrawnView& view);
    const Texture& PresentTarget() const;
    void Aim(const Texture& target, bool withDepth);
    void Draw(const DrawnMesh& mesh);
    void Gather(const GlLook& look, const GlGraphics::Place& place);
    void DrawGathered();
    Cells CellsOf(const Bounds& bounds) const;
    void DrawToBuild(const DrawnMesh& mesh);

    std::unique_ptr<RenderTexture> m_screen;
    GlTextures m_textures;
    GlModels m_models;
    GlGraphics m_graphics{[this] { DrawGathered(); }};
    GlShadows m_shadows;
    GlLooks m_looks{m_textures, m_shadows};
    GlVertexArray m_noVertices;

    // Of the view that is being drawn.
    const Camera* m_camera = nullptr;
    Matrix4 m_worldToClip;
    std::vector<Batch> m_batches;  // gathered, in the order of drawing
};

}  // namespace engine
