#include "engine/window/gl_renderer.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/device/device.h"
#include "engine/objects/transform.h"

namespace engine {
namespace {

constexpr Color c_sky{0.56f, 0.76f, 0.92f, 1};
constexpr Color c_noonColor{0.62f, 0.59f, 0.52f, 1};
constexpr Matrix4 c_beforeEverything{{{{0, 0, 0, 0}, {0, 0, 0, 0}, {0, 0, 0, -1}, {0, 0, 0, 1}}}};  // in no shadow
constexpr Vec3 c_towardsNoon{-0.4f, 0.8f, -0.45f};

void Enable(GLenum what, bool enable) {
    enable ? glEnable(what) : glDisable(what);
}

void Clear(const Camera& camera) {
    const Color color = camera.clearMode == ClearMode::Skybox ? c_sky : camera.background;
    GLbitfield what = GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT;
    if (camera.clearMode == ClearMode::Skybox || camera.clearMode == ClearMode::Color) what |= GL_COLOR_BUFFER_BIT;
    if (camera.clearMode == ClearMode::Nothing) what = GL_STENCIL_BUFFER_BIT;
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glDepthMask(GL_TRUE);
    glStencilMask(0xFF);
    glClearColor(color.r, color.g, color.b, color.a);
    glClear(what);
}

// From pixels, with the origin at the bottom left.
Matrix4 ScreenToClip(float width, float height) {
    return {{{{2 / width, 0, 0, -1}, {0, 2 / height, 0, -1}, {0, 0, 0, 0}, {0, 0, 0, 1}}}};
}

}  // namespace

GlRenderer::GlRenderer() {
    glEnable(GL_MULTISAMPLE);
    glEnable(GL_BLEND);
    glEnable(GL_STENCIL_TEST);
    glDepthFunc(GL_LEQUAL);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
}

void GlRenderer::Draw(std::span<const DrawnView> views) {
    const Device& device = Device::Current();
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glDisable(GL_SCISSOR_TEST);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glViewport(0, 0, device.screenWidth, device.screenHeight);
    for (const DrawnView& view : views) {
        BeginView(view);
        for (const DrawnMesh& mesh : view.meshes) Draw(mesh);
        EndView(view);
    }
    m_textures.EndFrame();
    m_models.EndFrame();
    m_graphics.EndFrame();
}

void GlRenderer::DrawShadows(const DrawnView& view) {
    m_worldToSun = c_beforeEverything;
    const auto casts = [](const DrawnMesh& mesh) { return mesh.castsShadow; };
    if (!view.sun || !view.sun->castsShadows || std::ranges::none_of(view.meshes, casts)) return;
    m_worldToClip = GlShadows::WorldToSun(*view.sun, view.meshes);
    m_shadows.Begin();
    Look look;
    look.surface = &Surface::Of(nullptr, true);  // the simplest
    TellView(ProgramFor(*look.surface));
    Change(look);
    for (const DrawnMesh& mesh : view.meshes) {
        if (mesh.castsShadow) m_models.Draw(mesh);
    }
    m_shadows.End();
    m_worldToSun = m_worldToClip;
}

void GlRenderer::BeginView(const DrawnView& view) {
    DrawShadows(view);
    const Device& device = Device::Current();
    const auto width = static_cast<float>(device.screenWidth), height = static_cast<float>(device.screenHeight);
    const Rect pixels = view.camera ? view.camera->PixelRect() : Rect{0, 0, width, height};
    if (view.camera && view.camera->target) {
        m_textures.DrawOnto(*view.camera->target);
    } else {
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
    }
    const auto x = static_cast<GLint>(std::lround(pixels.x)), y = static_cast<GLint>(std::lround(pixels.y));
    const auto right = static_cast<GLint>(std::lround(pixels.XMax())),
               top = static_cast<GLint>(std::lround(pixels.YMax()));
    glViewport(x, y, right - x, top - y);
    glScissor(x, y, right - x, top - y);
    glEnable(GL_SCISSOR_TEST);
    Enable(GL_DEPTH_TEST, view.camera);

    m_worldToClip = view.camera ? view.camera->WorldToClip() : ScreenToClip(width, height);
    const Color sun = view.sun ? view.sun->color : c_noonColor;
    const float strength = view.sun ? view.sun->intensity * c_noonColor.r : 1;
    m_sunColor = {sun.r * strength, sun.g * strength, sun.b * strength, 1};
    const Vec3 towardsSun = Normalized(view.sun ? -view.sun->transform().Forward() : c_towardsNoon);
    m_towardsSun = {towardsSun.x, towardsSun.y, towardsSun.z, 0};
    for (const auto& [surface, program] : m_programs) TellView(program);
    m_shadows.Bind();
    m_look = {};
    if (view.camera) {
        Clear(*view.camera);
    } else {
        glStencilMask(0xFF);
        glClear(GL_STENCIL_BUFFER_BIT);
    }
}

void GlRenderer::EndView(const DrawnView& view) {
    DrawGathered();
    if (!view.camera || !view.camera->target) return;
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    m_textures.FinishTarget(*view.camera->target);
}

void GlRenderer::Draw(const DrawnMesh& mesh) {
    if (mesh.placements.empty()) return;
    Look look = LookOf(mesh);
    if (!mesh.graphic) {
        DrawGathered();
        if (look != m_look) Change(look);
        return m_models.Draw(mesh);
    }
    const GlGraphics::Place place = m_graphics.Send(mesh);
    look.textureRepeats = place.repeats;
    const bool isMask = look.maskStep != DrawnMesh::MaskStep::None;
    if (isMask) DrawGathered();  // it holds for what comes after it alone
    Gather(look, place);
    if (isMask) DrawGathered();
}

// Panels and their texts take turns in the order of drawing. What touches nothing that was gathered since may join
// those before that look like it, so a screen of many panels is drawn in a few calls.
void GlRenderer::Gather(const Look& look, const GlGraphics::Place& place) {
    constexpr int c_mostSearched = 16;
    const Cells cells = CellsOf(place.bounds);
    int searched = 0;
    for (auto batch = m_batches.rbegin(); batch != m_batches.rend() && searched < c_mostSearched; ++batch, ++searched) {
        if (batch->look == look) return batch->Add(place, cells);
        if (batch->Touches(cells)) break;
    }
    m_batches.emplace_back().look = look;
    m_batches.back().Add(place, cells);
}

bool GlRenderer::Batch::Touches(const Cells& cells) const {
    for (int row = cells.bottom; row <= cells.top; ++row) {
        if (covered[row] & cells.columns) return true;
    }
    return false;
}

void GlRenderer::Batch::Add(const GlGraphics::Place& place, const Cells& cells) {
    places.push_back(place);
    for (int row = cells.bottom; row <= cells.top; ++row) covered[row] |= cells.columns;
}

void GlRenderer::DrawGathered() {
    for (const Batch& batch : m_batches) {
        if (batch.look != m_look) Change(batch.look);
        m_graphics.Draw(batch.places);
    }
    m_batches.clear();
}

GlRenderer::Cells GlRenderer::CellsOf(const Bounds& bounds) const {
    const auto& m = m_worldToClip.m;
    if (m[3] != std::array<float, 4>{0, 0, 0, 1}) return {};  // in perspective: it could be anywhere
    const Vec3 center = m_worldToClip.Point(bounds.center), half = bounds.extents;
    const auto cellsAlong = [&](int axis, float middle) {
        const float reach =
            std::abs(m[axis][0]) * half.x + std::abs(m[axis][1]) * half.y + std::abs(m[axis][2]) * half.z;
        const auto cellAt = [](float place) {
            return static_cast<int>(std::floor(std::clamp((place + 1) * 32, -1.0f, 64.0f)));
        };
        return std::pair(cellAt(middle - reach), cellAt(middle + reach));
    };
    const auto [left, right] = cellsAlong(0, center.x);
    const auto [bottom, top] = cellsAlong(1, center.y);
    if (right < 0 || left > 63) return {0, -1, 0};  // out of view
    return {std::max(bottom, 0), std::min(top, 63), ~0ull << std::max(left, 0) & ~0ull >> (63 - std::min(right, 63))};
}

GlRenderer::Look GlRenderer::LookOf(const DrawnMesh& mesh) {
    Look look;
    look.surface = &Surface::Of(mesh.material, mesh.graphic);
    look.seeThrough = mesh.graphic || IsSeeThrough(*look.surface, mesh.material, mesh.values);
    look.color = MainColorOf(mesh.material, mesh.values);
    if (mesh.model) look.color.a *= mesh.alpha;  // that of a graphic is in its vertices
    look.texture = mesh.texture;
    if (mesh.material) {
        const Vec2 scale = mesh.material->MainTextureScale(), offset = mesh.material->MainTextureOffset();
        look.textureScaleOffset = {scale.x, scale.y, offset.x, offset.y};
        if (!look.texture && mesh.values) look.texture = mesh.values->GetTexture("_MainTex");
        if (!look.texture) look.texture = mesh.material->MainTexture();
    }
    look.receivesShadow = mesh.receivesShadow;
    look.alphaTexture = mesh.alphaTexture;
    look.clip = mesh.clip;
    if (mesh.clip) look.clipPlacement = mesh.clipPlacement;
    look.maskDepth = mesh.maskDepth;
    look.maskStep = mesh.maskStep;
    return look;
}

void GlRenderer::Change(const Look& look) {
    const GlProgram& program = ProgramFor(*look.surface);
    program.Use();
    program.Set(GlValue::MainColor, look.color);
    program.Set(GlValue::TextureScaleOffset, look.textureScaleOffset);
    constexpr float c_far = std::numeric_limits<float>::max();
    const Rect clip = look.clip.value_or(Rect{});
    program.Set(GlValue::ClipRect,
                look.clip ? Vec4{clip.x, clip.y, clip.XMax(), clip.YMax()} : Vec4{-c_far, -c_far, c_far, c_far});
    program.Set(GlValue::WorldToClipRect, look.clipPlacement.Inverse());
    program.Set(GlValue::WorldToSun, look.receivesShadow ? m_worldToSun : c_beforeEverything);
    m_textures.Bind(0, look.texture, look.textureRepeats);
    m_textures.Bind(1, look.alphaTexture, look.textureRepeats);
    glDepthMask(!look.seeThrough);
    // The alpha of the picture itself adds up, so that a texture which was drawn on can be shown over something.
    glBlendFuncSeparate(GL_SRC_ALPHA, look.surface->adds ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA, GL_ONE,
                        GL_ONE_MINUS_SRC_ALPHA);
    SetMask(look);
    m_look = look;
}

// The stencil buffer counts the masks that are open at each pixel.
void GlRenderer::SetMask(const Look& look) const {
    using enum DrawnMesh::MaskStep;
    const bool draws = look.maskStep == None;
    glColorMask(draws, draws, draws, draws);
    glStencilMask(draws ? 0 : 0xFF);
    glStencilFunc(GL_EQUAL, look.maskStep == End ? look.maskDepth + 1 : look.maskDepth, 0xFF);
    glStencilOp(GL_KEEP, GL_KEEP, look.maskStep == Begin ? GL_INCR : look.maskStep == End ? GL_DECR : GL_KEEP);
}

const GlProgram& GlRenderer::ProgramFor(const Surface& surface) {
    const auto [found, isNew] = m_programs.try_emplace(&surface, surface);
    if (isNew) TellView(found->second);
    return found->second;
}

void GlRenderer::TellView(const GlProgram& program) const {
    program.Use();
    program.Set(GlValue::WorldToClip, m_worldToClip);
    program.Set(GlValue::SunColor, m_sunColor);
    program.Set(GlValue::TowardsSun, m_towardsSun);
    program.Set(GlValue::WorldToSun, m_worldToSun);
}

Picture GlRenderer::Read() const {
    const Device& device = Device::Current();
    Picture picture{device.screenWidth, device.screenHeight, {}};
    picture.pixels.resize(static_cast<std::size_t>(picture.width) * static_cast<std::size_t>(picture.height));
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glReadPixels(0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    for (Color32& pixel : picture.pixels) pixel.a = 255;  // a screen has none
    return picture;
}

}  // namespace engine
