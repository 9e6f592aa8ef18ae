#pragma once

#include <array>
#include <cstdint>
#include <map>

#include "engine/shown/picture.h"
#include "engine/window/gl_graphics.h"
#include "engine/window/gl_models.h"
#include "engine/window/gl_shaders.h"
#include "engine/window/gl_shadows.h"
#include "engine/window/gl_textures.h"

namespace engine {

// Draws frames with the OpenGL context that is current while it lives.
class GlRenderer {
public:
    GlRenderer();
    void Draw(std::span<const DrawnView> views);
    Picture Read() const;  // what was drawn on the screen last, before the window shows it

private:
    // How a mesh is drawn. Neighbours that share it need no change in between.
    struct Look {
        const Surface* surface = nullptr;
        bool seeThrough = false;
        Color color;
        Vec4 textureScaleOffset{1, 1, 0, 0};
        const Texture* texture = nullptr;
        const Texture* alphaTexture = nullptr;
        bool textureRepeats = true;
        bool receivesShadow = true;
        std::optional<Rect> clip;
        Matrix4 clipPlacement;
        int maskDepth = 0;
        DrawnMesh::MaskStep maskStep = DrawnMesh::MaskStep::None;
        bool operator==(const Look&) const = default;
    };

    // A part of the view, on a grid of 64 by 64.
    struct Cells {
        int bottom = 0, top = 63;       // rows, both included
        std::uint64_t columns = ~0ull;  // one bit each
    };
    // Graphics that look alike and are drawn at once.
    struct Batch {
        Look look;
        std::array<std::uint64_t, 64> covered{};  // the columns in each row
        std::vector<GlGraphics::Place> places;

        bool Touches(const Cells& cells) const;
        void Add(const GlGraphics::Place& place, const Cells& cells);
    };

    void DrawShadows(const DrawnView& view);
    void BeginView(const DrawnView& view);
    void EndView(const DrawnView& view);
    void Draw(const DrawnMesh& mesh);
    void Gather(const Look& look, const GlGraphics::Place& place);
    void DrawGathered();
    Cells CellsOf(const Bounds& bounds) const;
    static Look LookOf(const DrawnMesh& mesh);
    void Change(const Look& look);
    void SetMask(const Look& look) const;
    void TellView(const GlProgram& program) const;
    const GlProgram& ProgramFor(const Surface& surface);

    std::map<const Surface*, GlProgram> m_programs;
    GlTextures m_textures;
    GlModels m_models;
    GlGraphics m_graphics{[this] { DrawGathered(); }};
    GlShadows m_shadows;

    // Of the view that is being drawn.
    Matrix4 m_worldToClip;
    Color m_sunColor;
    Vec4 m_towardsSun;
    Matrix4 m_worldToSun;
    Look m_look;
    std::vector<Batch> m_batches;  // gathered, in the order of drawing
};

}  // namespace engine
