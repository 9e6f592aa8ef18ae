#pragma once

#include <map>

#include "engine/window/gl_graphics.h"
#include "engine/window/gl_models.h"
#include "engine/window/gl_shaders.h"
#include "engine/window/gl_shadows.h"
#include "engine/window/gl_textures.h"
#include "engine/window/picture.h"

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
        std::optional<Rect> clip;
        Matrix4 clipPlacement;
        int maskDepth = 0;
        DrawnMesh::MaskStep maskStep = DrawnMesh::MaskStep::None;
        bool operator==(const Look&) const = default;
    };

    void DrawShadows(const DrawnView& view);
    void BeginView(const DrawnView& view);
    void EndView(const DrawnView& view);
    void Draw(const DrawnMesh& mesh);
    static Look LookOf(const DrawnMesh& mesh);
    void Change(const Look& look);
    void SetMask(const Look& look) const;
    void TellView(const GlProgram& program) const;
    const GlProgram& ProgramFor(const Surface& surface);

    std::map<const Surface*, GlProgram> m_programs;
    GlTextures m_textures;
    GlModels m_models;
    GlGraphics m_graphics;
    GlShadows m_shadows;

    // Of the view that is being drawn.
    Matrix4 m_worldToClip;
    Color m_sunColor;
    Vec4 m_towardsSun;
    Matrix4 m_worldToSun;
    Look m_look;
};

}  // namespace engine
