/*
 * Works out how a mesh, its shadow or a pass over a whole picture is drawn, as a GlLook that can
 * be compared, and brings the device into that state. The factories of GlLook choose shader,
 * variant, textures and clipping. GlLooks::Use does nothing if the look equals the last one;
 * otherwise it picks or builds the program, fills its uniforms and sets blending, depth, culling
 * and stencil. BeginView therefore has to come before a view's first Use and after anything else
 * that touched those states, and values given through ViewValues have to be set before it.
 */
#include "engine/window/gl_looks.h"

#include <algorithm>

#include "engine/base/guard.h"
#include "engine/device/render_settings.h"
#include "engine/shown/pictures/render_texture.h"
#include "engine/window/surface.h"

namespace engine {
namespace {

constexpr NameHash c_mainTextureName = "_MainTex";

bool IsKeywordOn(const std::string& keyword, const Material* material) {
    return (material && material->IsKeywordEnabled(keyword)) || IsGlobalKeywordEnabled(keyword);
}

// A texture that was taken away again is as good as none.
bool HasValue(NameHash name, const Material* material, const ShaderValues* values) {
    const ShaderValue* const value = ValueOf(name, material, values);
    return value && (!value->isTexture || value->texture);
}

// One bit each, keywords first and optional values above them, in the shader's order: of two
// keywords only the second on, and one optional value set, gives binary 110. The order is relied
// on by CuttingSwitchesOf here and by whoever shifts the keywords away, and all bits together have
// to fit into 32.
std::uint32_t SwitchesOf(const ShaderSource& shader, const Material* material, const ShaderValues* values) {
    std::uint32_t switches = 0;
    int bit = 0;
    for (const std::string& keyword : shader.keywords)
        switches |= std::uint32_t{IsKeywordOn(keyword, material)} << bit++;
    for (const std::string& name : shader.optionalValues) {
        switches |= std::uint32_t{HasValue(name, material, values)} << bit++;
    }
    return shader.AllOn(switches);
}

// A mask over the bits of SwitchesOf that keeps only the cutting keywords. Bits of optional values
// lie above the keywords, so they always drop out.
std::uint32_t CuttingSwitchesOf(const ShaderSource& shader) {
    std::uint32_t switches = 0;
    for (std::size_t bit = 0; bit < shader.keywords.size(); ++bit) {
        if (std::ranges::count(shader.cuttingKeywords, shader.keywords[bit]) > 0) switches |= 1u << bit;
    }
    return switches;
}

// Reads the look's texture, alpha texture, clip and mask step, so these have to be filled in
// before.
std::uint32_t FeaturesOf(const GlLook& look) {
    using enum ShaderVariant::Feature;
    const int detail = RenderSettings::Current().shaderDetail;
    const bool lit = look.shader->lighting != ShaderSource::Lighting::None;
    const bool fog = look.shader->fog && IsGlobalKeywordEnabled("QM_VERTEXFOG");
    std::uint32_t features = 0;
    if (look.texture) features |= MainTexture;
    if (look.alphaTexture) features |= AlphaTexture;
    if (look.clip) features |= Clipped;
    if (look.maskStep != DrawnMesh::MaskStep::None) features |= OpensMask;
    if (fog) features |= Fog;
    if (lit && IsGlobalKeywordEnabled("QM_VERTEXLIT")) features |= PointLights;
    // Only lighting or fog gives a pixel something to work out, so an unlit shader without fog
    // never gets this variant.
    if ((lit || fog) && detail >= RenderSettings::c_lightByPixel) features |= ByPixel;
    if (lit && detail >= RenderSettings::c_withHighlights && HasValue("_QM_PBRSpecLUT", look.material, look.values)) {
        features |= Highlight;
    }
    return features;
}

// A model or particles in a scrolled list: their material has the rectangle, in the world.
std::optional<Rect> ClipOfMaterial(const DrawnMesh& mesh) {
    if (!mesh.material || !mesh.material->IsKeywordEnabled(c_clipRectKeyword)) return {};
    const ShaderValue* const value = ValueOf("_ClipRect", mesh.material, mesh.values);
    if (!value) return {};
    const Vec4 edges = value->number;
    // The value holds two corners, a Rect holds a corner and a size: (10, 20, 110, 70) becomes x
    // 10, y 20, width 100, height 50.
    return Rect{edges.x, edges.y, edges.z - edges.x, edges.w - edges.y};
}

// The alpha of the picture itself adds up, so that a texture which was drawn on can be shown over something.
void SetBlend(ShaderSource::Blend blend) {
    using enum ShaderSource::Blend;
    // The alpha factors are the same for all blends: alpha 0.5 over 0.5 gives 0.5 + 0.5 * 0.5 =
    // 0.75. Add keeps the whole colour beneath, and Multiply takes the source times what is there
    // instead of times its alpha.
    glBlendFuncSeparate(blend == Multiply ? GL_DST_COLOR : GL_SRC_ALPHA, blend == Add ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA,
                        GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

// The stencil buffer counts the masks that are open at each pixel.
void SetMask(const GlLook& look) {
    using enum DrawnMesh::MaskStep;
    // Mask steps write only the stencil, ordinary meshes only read it. At depth 0, Begin raises
    // pixels from 0 to 1, meshes at depth 1 then pass only there, and End, which compares with 0 +
    // 1, lowers them to 0 again. A nested mask starts at depth 1, so it opens only inside the
    // outer one.
    const bool draws = look.maskStep == None;
    glColorMask(draws, draws, draws, draws);
    GlEnable(GL_STENCIL_TEST, !draws || look.maskDepth > 0);
    glStencilMask(draws ? 0 : 0xFF);
    glStencilFunc(GL_EQUAL, look.maskStep == End ? look.maskDepth + 1 : look.maskDepth, 0xFF);
    glStencilOp(GL_KEEP, GL_KEEP, look.maskStep == Begin ? GL_INCR : look.maskStep == End ? GL_DECR : GL_KEEP);
}

}  // namespace

GlLook GlLook::Of(const DrawnMesh& mesh) {
    GlLook look;
    look.shader = &ShaderOf(mesh.material, mesh.graphic);
    look.material = mesh.material;
    look.values = mesh.values;
    look.ofModel = mesh.model;
    // Graphics always count as see-through, whatever their shader says, so they never write depth.
    look.seeThrough = mesh.graphic || IsSeeThrough(*look.shader, mesh.material, mesh.values);
    look.blends = look.seeThrough;
    look.mirrored = mesh.mirrored;
    look.color = MainColorOf(mesh.material, mesh.values);
    if (mesh.model) look.color.a *= mesh.alpha;  // that of a graphic is in its vertices
    look.texture = mesh.texture;
    // The material's main texture is only asked for when the mesh brings none of its own.
    if (const ShaderValue* const main =
            mesh.texture ? nullptr : ValueOf(c_mainTextureName, mesh.material, mesh.values)) {
        look.texture = main->texture.Get();
    }
    look.alphaTexture = mesh.alphaTexture;
    look.receivesShadow = mesh.receivesShadow && look.shader->lighting != ShaderSource::Lighting::None;
    look.clip = mesh.clip ? mesh.clip : ClipOfMaterial(mesh);
    // A rectangle from the material is already in the world and keeps the default placement.
    if (mesh.clip) look.clipPlacement = mesh.clipPlacement;
    look.maskDepth = mesh.maskDepth;
    look.maskStep = mesh.maskStep;
    // Last, since FeaturesOf reads the fields set above.
    look.variant = {FeaturesOf(look), SwitchesOf(*look.shader, mesh.material, mesh.values), 0};
    return look;
}

// Keeps only what can change a shadow's outline. Given switches replace the material's own, but
// are cut down to the cutting keywords as well.
GlLook GlLook::OfShadow(const DrawnMesh& mesh, std::optional<std::uint32_t> switches) {
    const ShaderSource& shader = ShaderOf(mesh.material, false);
    GlLook look;
    look.ofModel = true;
    look.mirrored = mesh.mirrored;
    look.variant.features = ShaderVariant::ShadowPass;
    look.variant.switches =
        switches.value_or(SwitchesOf(shader, mesh.material, mesh.values)) & CuttingSwitchesOf(shader);
    // Without cutting, a vertex text of its own or two sides, a shadow depends on the shape alone.
    // All such meshes share one look without a material, so Use has nothing to change between them
    // unless one is mirrored.
    const bool isPlain = look.variant.switches == 0 && shader.vertexText.empty() && !shader.twoSided;
    look.shader = isPlain ? ShaderSource::Find("Unlit") : &shader;
    if (isPlain) return look;
    look.material = mesh.material;
    look.values = mesh.values;
    return look;
}

GlLook GlLook::OfPass(const Texture& source, const Material* material, int pass) {
    GlLook look;
    look.shader = material ? &ShaderOf(material, true) : ShaderSource::Find("Copy");
    // A shader without passes is refused for any pass number, 0 included.
    if (pass < 0 || pass >= look.shader->passes) {
        throw Error("the shader \"" + look.shader->name + "\" has no pass " + std::to_string(pass));
    }
    look.material = material;
    look.blends = look.shader->blend != ShaderSource::Blend::None;
    look.texture = &source;
    look.variant = {0, SwitchesOf(*look.shader, material, nullptr), pass};
    return look;
}

bool GlLook::HidesBacks() const {
    return ofModel && !seeThrough && !shader->twoSided;
}

// True only if nothing else shapes the result: no alpha or detail texture, no moved or scaled
// texture, no mask step. Textures that are drawn onto are left out as well.
bool GlLook::ShowsOnlyItsTexture() const {
    const bool isMoved =
        material && (material->MainTextureScale() != Vec2{1, 1} || material->MainTextureOffset() != Vec2{});
    return shader->name == "Canvas" && texture && !alphaTexture && !isMoved && maskStep == DrawnMesh::MaskStep::None &&
           !HasValue("_DetailTex", material, values) && !dynamic_cast<const RenderTexture*>(texture);
}

// The texture and its feature bit go together, or the program would sample a texture that isn't
// there. With hides, a colour of alpha 1 is drawn without blending.
GlLook GlLook::Untextured(bool hides) const {
    GlLook look = *this;
    look.texture = nullptr;
    look.textureRepeats = false;
    look.variant.features &= ~ShaderVariant::MainTexture;
    look.blends = !hides || color.a < 1;
    return look;
}

GlLook GlLook::Unclipped() const {
    GlLook look = *this;
    look.clip.reset();
    // Reset too, so that looks which differed only in their clipping compare as equal.
    look.clipPlacement = {};
    look.variant.features &= ~ShaderVariant::Clipped;
    return look;
}

void GlLooks::BeginView(bool withDepth, bool withShadows) {
    m_withDepth = withDepth;
    m_withShadows = withShadows;
    // The empty look has no shader, so it equals none that a factory makes and the next Use sets
    // everything.
    m_look = {};
}

void GlLooks::Use(const GlLook& look) {
    if (look == m_look) return;
    ShaderVariant variant = look.variant;
    // Added to a copy, because only the view knows whether it has shadows. The stored look stays
    // as it came, so that the comparison above works.
    if (look.receivesShadow && m_withShadows) variant.features |= ShaderVariant::Shadowed;
    GlProgram& program = ProgramFor(*look.shader, variant);
    program.Use();
    SetValues(program, look);
    SetStates(look);
    m_look = look;
}

// A shader that can't be built says so once, and what it should draw is drawn plainly.
GlProgram& GlLooks::ProgramFor(const ShaderSource& shader, const ShaderVariant& variant) {
    // A program that failed stays in the map as null, so it isn't built again for each mesh. The
    // fallback keeps the features but no switches, and it ends with an error if the plain shader
    // itself is what failed.
    const auto [found, isNew] = m_programs.try_emplace({shader.id, variant});
    std::unique_ptr<GlProgram>& program = found->second;
    if (isNew) Guarded(nullptr, "drawing", [&] { program = std::make_unique<GlProgram>(shader, variant); });
    if (program) return *program;
    const ShaderSource& plain = *ShaderSource::Find(shader.passes > 0 ? "Copy" : "Unlit");
    if (&plain == &shader) throw Error("the graphics device builds no shaders");
    return ProgramFor(plain, {variant.features, 0, 0});
}

void GlLooks::SetValues(GlProgram& program, const GlLook& look) {
    static constexpr NameHash c_color = "_Color", c_scaleOffset = "textureScaleOffset", c_clipRect = "clipRect",
                              c_worldToClipRect = "worldToClipRect", c_alphaTexture = "alphaTexture";
    const Vec2 scale = look.material ? look.material->MainTextureScale() : Vec2{1, 1};
    const Vec2 offset = look.material ? look.material->MainTextureOffset() : Vec2{};
    m_given.SetVector(c_scaleOffset, {scale.x, scale.y, offset.x, offset.y});
    m_given.SetColor(c_color, look.color);
    if (look.clip) {
        m_given.SetVector(c_clipRect, {look.clip->x, look.clip->y, look.clip->XMax(), look.clip->YMax()});
        m_given.SetMatrices(c_worldToClipRect, {look.clipPlacement.Inverse()});
    }

    const int sizesSkipped = look.ofModel ? RenderSettings::Current().textureLimit : 0;
    for (GlProgram::Uniform& uniform : program.Uniforms()) {
        // What the engine gives wins over the material: "_Color" is the look's colour, with a
        // model's alpha already in it.
        const ShaderValue* value = m_given.Find(uniform.name);
        if (!value) value = ValueOf(uniform.name, look.material, look.values);
        const Texture* const texture = value ? value->texture.Get() : nullptr;
        if (uniform.unit < 0) {
            uniform.Set(value);
        } else if (uniform.kind == GL_SAMPLER_2D_SHADOW) {
            m_shadows.Bind(uniform.unit);
        } else if (uniform.kind == GL_SAMPLER_3D) {
            m_textures.BindCube(uniform.unit, texture);
        } else if (look.shader->passes > 0) {
            // Here and below, the main texture comes from the look and not from the material,
            // since a mesh or a pass may bring its own.
            m_textures.BindWhole(uniform.unit, uniform.name == c_mainTextureName ? look.texture : texture);
        } else if (uniform.name == c_mainTextureName) {
            m_textures.Bind(uniform.unit, look.texture, look.textureRepeats, sizesSkipped);
        } else if (uniform.name == c_alphaTexture) {
            m_textures.Bind(uniform.unit, look.alphaTexture, look.textureRepeats);
        } else {
            m_textures.Bind(uniform.unit, texture, true, sizesSkipped);
        }
    }
}

void GlLooks::SetStates(const GlLook& look) const {
    const ShaderSource& shader = *look.shader;
    GlEnable(GL_DEPTH_TEST, m_withDepth && !shader.overAll);
    // See-through things are still tested against depth, but don't hide what is drawn behind them
    // later.
    glDepthMask(!look.seeThrough);
    GlEnable(GL_BLEND, look.blends);
    SetBlend(shader.blend);
    GlEnable(GL_CULL_FACE, look.HidesBacks());
    // Mirroring turns the winding round, so without this a mirrored model would lose its fronts
    // instead of its backs.
    glFrontFace(look.mirrored ? GL_CCW : GL_CW);
    SetMask(look);
    if (look.variant.features & ShaderVariant::ShadowPass) return;  // which has an offset of its own
    GlEnable(GL_POLYGON_OFFSET_FILL, shader.onGround);
    // Negative offsets pull the surface towards the viewer, so that it wins over the ground it
    // lies on. They work only while the offset is enabled.
    glPolygonOffset(-2, -8);
}

}  // namespace engine
