#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>

#include "engine/canvas/frame_renderer.h"
#include "engine/window/gl_shaders.h"
#include "engine/window/gl_shadows.h"
#include "engine/window/gl_textures.h"

namespace engine {

// How a mesh is drawn. Neighbours that share it need no change in between.
struct GlLook {
    static GlLook Of(const DrawnMesh& mesh);
    static GlLook OfShadow(const DrawnMesh& mesh, std::optional<std::uint32_t> switches = {});  // or its own
    static GlLook OfPass(const Texture& source, const Material* material, int pass);

    bool HidesBacks() const;           // of the triangles of a model
    bool ShowsOnlyItsTexture() const;  // tinted, and laid over what is there
    GlLook Untextured(bool hides) const;
    GlLook Unclipped() const;

    const ShaderSource* shader = nullptr;
    ShaderVariant variant;
    const Material* material = nullptr;
    const ShaderValues* values = nullptr;
    bool ofModel = false;
    bool seeThrough = false;
    bool blends = false;  // with what is there
    bool mirrored = false;
    Color color;
    const Texture* texture = nullptr;
    const Texture* alphaTexture = nullptr;
    bool textureRepeats = true;
    bool receivesShadow = false;
    std::optional<Rect> clip;
    Matrix4 clipPlacement;
    int maskDepth = 0;
    DrawnMesh::MaskStep maskStep = DrawnMesh::MaskStep::None;
    bool operator==(const GlLook&) const = default;
};

// Makes the graphics device draw with a look: its program, built when first needed, its values and its states.
class GlLooks {
public:
    GlLooks(GlTextures& textures, GlShadows& shadows) : m_textures(textures), m_shadows(shadows) {}

    // What the engine itself tells the shaders, under names without "_": the camera, the sun, the time.
    ShaderValues& ViewValues() { return m_given; }
    void BeginView(bool withDepth, bool withShadows);  // also after anything else has changed the device's states
    void Use(const GlLook& look);

private:
    GlProgram& ProgramFor(const ShaderSource& shader, const ShaderVariant& variant);
    void SetValues(GlProgram& program, const GlLook& look);
    void SetStates(const GlLook& look) const;

    GlTextures& m_textures;
    GlShadows& m_shadows;
    std::map<std::pair<std::uint64_t, ShaderVariant>, std::unique_ptr<GlProgram>> m_programs;  // none: can't be built
    ShaderValues m_given;
    GlLook m_look;
    bool m_withDepth = false;
    bool m_withShadows = false;
};

}  // namespace engine
