/*
 * Draws the views of a frame into a screen texture, which is then stretched over the window or
 * read back. DrawView runs one view: hooks, shadows, solid meshes, hooks, the rest, hooks.
 * Graphics are only gathered, and they are drawn before the next model and at the end of each
 * group, so that the order of the meshes holds. The camera in m_camera decides where PresentTarget
 * and Aim point, also for a Blit that a hook asks for. Prepare draws tiny meshes ahead of time, so
 * that the driver has its programs ready.
 */
#include "engine/window/gl_renderer.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <string>

#include "engine/base/guard.h"
#include "engine/base/log.h"
#include "engine/device/device.h"
#include "engine/device/render_settings.h"
#include "engine/objects/transform.h"
#include "engine/shown/new_asset.h"
#include "engine/time/clock.h"
#include "engine/window/draw_calls.h"
#include "engine/window/surface.h"

namespace engine {
namespace {

constexpr Color c_sky{0.56f, 0.76f, 0.92f, 1};
constexpr Color c_noonColor{0.62f, 0.59f, 0.52f, 1};
constexpr Vec3 c_towardsNoon{-0.4f, 0.8f, -0.45f};

void ClearTo(Color color, GLbitfield what) {
    if (what == 0) return;
    // Clearing obeys the write masks, and the last look may have left colour, depth or stencil
    // writing off.
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glDepthMask(GL_TRUE);
    glStencilMask(0xFF);
    glClearColor(color.r, color.g, color.b, color.a);
    glClear(what);
}

bool ClearsColor(const Camera* camera) {
    return camera && (camera->clearMode == ClearMode::Skybox || camera->clearMode == ClearMode::Color);
}

bool KeepsDepth(const DrawnView& view) {
    return view.camera && view.camera->clearMode == ClearMode::Nothing;
}

bool PaintsWholeScreen(const DrawnView& view) {
    return ClearsColor(view.camera) && !view.camera->target && view.camera->viewport == Rect{0, 0, 1, 1};
}

// Where processors draw, clearing costs as much as drawing: only what the view reads is cleared.
void ClearFor(const DrawnView& view, bool withDepth) {
    const auto isMask = [](const DrawnMesh& mesh) { return mesh.maskStep != DrawnMesh::MaskStep::None; };
    // Masks count up from 0, so a view that has them needs a clean stencil even if it keeps its
    // depth.
    GLbitfield what = std::ranges::any_of(view.meshes, isMask) ? GL_STENCIL_BUFFER_BIT : 0;
    if (withDepth && !KeepsDepth(view)) what |= GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT;  // quicker together
    if (ClearsColor(view.camera)) what |= GL_COLOR_BUFFER_BIT;
    ClearTo(view.camera && view.camera->clearMode == ClearMode::Color ? view.camera->background : c_sky, what);
}

// From pixels, with the origin at the bottom left.
Matrix4 ScreenToClip(const Texture& screen) {
    const auto width = static_cast<float>(screen.Width()), height = static_cast<float>(screen.Height());
    // On a screen 800 wide, x 400 becomes 2 / 800 * 400 - 1 = 0 and x 800 becomes 1. Depth is
    // flattened to 0.
    return {{{{2 / width, 0, 0, -1}, {0, 2 / height, 0, -1}, {0, 0, 0, 0}, {0, 0, 0, 1}}}};
}

// Where processors draw, a program is built anew for a texture whose sides are powers of two, or aren't.
std::string ShapeOf(const Texture* texture) {
    const auto sign = [](int side) { return std::has_single_bit(static_cast<unsigned>(side)) ? '2' : 'n'; };
    // A texture of 256 by 300 gives "2n".
    return texture ? std::string{sign(texture->Width()), sign(texture->Height())} : "--";
}

// All that makes a driver build other programs for it, but for its keywords.
std::string ProgramsOf(const GlLook& look, Rehearsed::Kind kind) {
    const RenderSettings& settings = RenderSettings::Current();
    std::string programs = std::to_string(look.shader->id) + ' ' + ShapeOf(look.texture);
    for (const std::string& name : look.shader->textures) {
        const ShaderValue* const value = ValueOf(name, look.material, look.values);
        programs += ShapeOf(value ? value->texture.Get() : nullptr);
    }
    // The keywords are shifted out of the switches because Prepare goes through all their
    // combinations itself; what remains are the bits of the optional values.
    for (const unsigned trait : std::initializer_list<unsigned>{
             kind, look.variant.features, look.variant.switches >> look.shader->keywords.size(), look.seeThrough,
             settings.shadowMapSize > 0, settings.samples > 1}) {
        programs += ' ' + std::to_string(trait);
    }
    return programs;
}

// One bit for each keyword, and for each number that it does without until somebody sets it.
std::uint32_t OpenSwitchesOf(const ShaderSource& shader) {
    const std::size_t keywords = shader.keywords.size();
    // With two keywords, then an optional number and an optional texture, this gives binary 0111.
    // The texture's bit stays closed, so Prepare leaves it as the material has it.
    std::uint32_t open = (1u << keywords) - 1;
    for (std::size_t i = 0; i < shader.optionalValues.size(); ++i) {
        if (std::ranges::count(shader.textures, shader.optionalValues[i]) == 0) open |= 1u << (keywords + i);
    }
    return open;
}

void CallHooks(const DrawnView& view, void (CameraHooks::*hook)()) {
    for (CameraHooks* const hooks : view.hooks) Guarded(view.camera, "drawing", [&] { (hooks->*hook)(); });
}

}  // namespace

GlRenderer::GlRenderer() {
    glEnable(GL_MULTISAMPLE);
    // At equal depth the later mesh wins, so the same surface can be drawn over itself.
    glDepthFunc(GL_LEQUAL);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    FitScreen();
}

void GlRenderer::FitScreen() {
    const Device& device = Device::Current();
    RenderSettings& settings = RenderSettings::Current();
    // Called each frame, so this is the usual way out; a new texture is made only when size or
    // samples differ.
    if (m_screen && m_screen->Is(device.screenWidth, device.screenHeight, settings.samples)) return;
    GLint largest = 0;
    glGetIntegerv(GL_MAX_RENDERBUFFER_SIZE, &largest);
    if (const std::int64_t longer = std::max(device.screenWidth, device.screenHeight); longer > largest) {
        Log(LogLevel::Warning, "the graphics device refuses a picture of " + std::to_string(longer) + " pixels across");
        // Keeps the proportions: with a limit of 4096, 8192 by 4608 becomes 4096 by 2304. The
        // product is taken in 64 bits because it can outgrow an int.
        const auto shrunk = [&](std::int64_t size) { return static_cast<int>(size * largest / longer); };
        settings.SetRenderSize(shrunk(device.screenWidth), shrunk(device.screenHeight));
    }
    m_screen = RenderTexture::Make(device.screenWidth, device.screenHeight, settings.samples);
}

void GlRenderer::Draw(std::span<const DrawnView> views) {
    FitScreen();
    m_looks.ViewValues().SetFloat("time", Clock::SinceSceneLoad());
    // Without a camera, Aim covers the whole screen, which the clearing below needs.
    m_camera = nullptr;
    Aim(*m_screen, true);
    // If one view builds on the depth of those before it, depth is cleared once here and all views
    // with a camera draw with it. Otherwise each view clears what it needs.
    const bool depthIsKept = std::ranges::any_of(views, KeepsDepth);
    const GLbitfield color = std::ranges::any_of(views, PaintsWholeScreen) ? 0 : GL_COLOR_BUFFER_BIT;
    ClearTo({0, 0, 0, 1}, color | (depthIsKept ? GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT : 0));
    for (auto view = views.begin(); view != views.end(); ++view) {
        const bool isForScreenOnly = view->hooks.empty() && !(view->camera && view->camera->target);
        // What a later view paints over completely needn't be drawn: if the second of three views
        // does so, the first is left out. Views with hooks or a target of their own are drawn
        // regardless, since their results can be used elsewhere.
        if (!isForScreenOnly || std::none_of(view + 1, views.end(), PaintsWholeScreen)) DrawView(*view, depthIsKept);
    }
    m_camera = nullptr;
    m_textures.FinishTarget(*m_screen);
    m_textures.EndFrame();
    m_models.EndFrame();
    m_graphics.EndFrame();
}

void GlRenderer::DrawView(const DrawnView& view, bool depthIsKept) {
    // Set before the first hooks, so that a Blit from one of them finds this camera's target.
    m_camera = view.camera;
    CallHooks(view, &CameraHooks::OnBeforeRender);
    // Before the shadows, since their casters are drawn through the same list of placements.
    m_models.BeginView(view.meshes);
    const bool withShadows = DrawShadows(view);
    // Asked for only after the hooks, so that an effect target they set is taken.
    const Texture& target = PresentTarget();
    const bool withDepth = view.camera && (view.solids > 0 || depthIsKept);
    const auto drawAll = [&](std::span<const DrawnMesh> meshes) {
        // Once for each group, because the shadows before the first and a hook before the second
        // may have changed the device's states.
        m_looks.BeginView(withDepth, withShadows);
        for (const DrawnMesh& mesh : meshes) Draw(mesh);
        DrawGathered();
    };
    // Has to follow DrawShadows, which leaves the sun's matrix in "worldToClip".
    TellShaders(view);
    Aim(target, true);
    ClearFor(view, withDepth);
    drawAll(std::span(view.meshes).first(view.solids));
    CallHooks(view, &CameraHooks::OnAfterSolids);
    // A hook may have drawn onto another texture or changed the viewport.
    Aim(target, true);
    drawAll(std::span(view.meshes).subspan(view.solids));
    if (&target != m_screen.get()) m_textures.FinishTarget(target);
    CallHooks(view, &CameraHooks::OnAfterRender);
}

bool GlRenderer::DrawShadows(const DrawnView& view) {
    const std::optional<GlShadows::Sight> sight = GlShadows::SightOf(view);
    if (!sight) return false;
    ShaderValues& values = m_looks.ViewValues();
    // The shadow programs read the same name as all others, so the sun takes the camera's place
    // for a while.
    values.SetMatrices("worldToClip", {sight->worldToSun});
    m_shadows.Begin(*view.sun);
    m_looks.BeginView(true, false);
    for (const DrawnMesh* const mesh : sight->casters) {
        m_looks.Use(GlLook::OfShadow(*mesh));
        m_models.Draw(*mesh);
    }
    m_shadows.End();
    values.SetMatrices("worldToSun", {sight->worldToSun});
    const float pixel = sight->width / static_cast<float>(m_shadows.Size());
    // Two and a half pixels of the shadow map, scaled by the sun's bias: a width of 50 over 1000
    // pixels with a bias of 0.4 gives 2.5 * 0.05 * 0.4 = 0.05.
    values.SetFloat("shadowOffset", 2.5f * pixel * view.sun->shadowNormalBias);
    values.SetFloat("shadowStrength", view.sun->shadowStrength);
    return true;
}

void GlRenderer::TellShaders(const DrawnView& view) {
    ShaderValues& values = m_looks.ViewValues();
    const auto set = [&values](NameHash name, Vec3 value) { values.SetVector(name, {value.x, value.y, value.z, 0}); };
    const Matrix4 worldToClip = view.camera ? view.camera->WorldToClip() : ScreenToClip(*m_screen);
    values.SetMatrices("worldToClip", {worldToClip});
    // The batches and the sight for DrawSeen need the same matrix as the shaders, or they would
    // judge by another view than the one that is drawn.
    m_batches.SetCamera(worldToClip);
    m_sight.toClip = worldToClip;
    set("eyePosition", view.camera ? view.camera->transform().Position() : Vec3{});
    // A sun's intensity is scaled by the red of the noon colour: a white sun of intensity 1 gives
    // 0.62 in each channel. Without a sun the noon colour is taken as it is.
    const Color sun = view.sun ? view.sun->color : c_noonColor;
    set("sunColor", Vec3{sun.r, sun.g, sun.b} * (view.sun ? view.sun->intensity * c_noonColor.r : 1));
    set("towardsSun", Normalized(view.sun ? -view.sun->transform().Forward() : c_towardsNoon));
}

// An effect target goes before the camera's own target, and the screen is what remains.
const Texture& GlRenderer::PresentTarget() const {
    if (m_camera && m_camera->effectTarget) return *m_camera->effectTarget;
    return m_camera && m_camera->target ? *m_camera->target : *m_screen;
}

// At the present camera's part of it.
void GlRenderer::Aim(const Texture& target, bool withDepth) {
    m_textures.DrawOnto(target, withDepth);
    const Rect part = m_camera ? m_camera->viewport : Rect{0, 0, 1, 1};
    const auto pixel = [](float share, int size) {
        return static_cast<GLint>(std::lround(share * static_cast<float>(size)));
    };
    // Edges are rounded and the size is taken from them, so neighbouring views meet without gap or
    // overlap: of 101 pixels, the left half gets 0 to 51 and the right half 51 to 101.
    const GLint x = pixel(part.x, target.Width()), y = pixel(part.y, target.Height());
    const GLint width = pixel(part.XMax(), target.Width()) - x, height = pixel(part.YMax(), target.Height()) - y;
    glViewport(x, y, width, height);
    m_batches.SetViewport({x, y, x + width, y + height});
    m_sight.pixels = {static_cast<float>(width), static_cast<float>(height)};
    m_sight.samples = RenderSettings::Current().samples;
}

void GlRenderer::Blit(const Texture* from, const Texture* to, const Material* material, int pass) {
    // Null stands for the present target on either side, so null for both is refused below.
    const Texture &source = from ? *from : PresentTarget(), &target = to ? *to : PresentTarget();
    if (&source == &target) throw Error("a picture can't be drawn into itself");
    // Made before the device is touched, so a wrong pass number throws without having changed the
    // target.
    const GlLook look = GlLook::OfPass(source, material, pass);
    // The present target may just have been drawn onto, so it is finished before it is read.
    if (!from) m_textures.FinishTarget(source);
    Aim(target, false);
    if (to) glDisable(GL_SCISSOR_TEST);
    // The whole target, not only the camera's part that Aim has set. Aim has to be called again
    // before meshes are drawn.
    glViewport(0, 0, target.Width(), target.Height());
    m_looks.BeginView(false, false);
    m_looks.Use(look);
    glBindVertexArray(m_noVertices);
    DrawCalls::Count();
    // Three corners without any vertex data: the shader has to place them by their number alone.
    glDrawArrays(GL_TRIANGLES, 0, 3);
    if (&target != m_screen.get()) m_textures.FinishTarget(target);
}

void GlRenderer::Draw(const DrawnMesh& mesh) {
    if (mesh.placements.empty()) return;
    if (mesh.graphic) return Gather(mesh);
    if (!mesh.inView) return;
    // Graphics that came earlier have to be on the target before this model covers them or is
    // covered.
    DrawGathered();
    const GlLook look = GlLook::Of(mesh);
    m_looks.Use(look);
    // A shader with a vertex text of its own can move vertices, and then triangles picked from the
    // mesh's own positions could be the wrong ones.
    look.HidesBacks() && look.shader->vertexText.empty() ? m_models.DrawSeen(mesh, m_sight) : m_models.Draw(mesh);
}

void GlRenderer::Gather(const DrawnMesh& graphic) {
    GlLook look = GlLook::Of(graphic);
    // Only if the texture alone decides what shows may the mesh be cut to fit it; otherwise it is
    // built without one.
    const Texture* const cutTexture = look.ShowsOnlyItsTexture() ? look.texture : nullptr;
    const GlGraphics::Sent& sent = m_graphics.Send(graphic, {cutTexture, m_batches.PixelsPerUnit()});
    look.textureRepeats = sent.repeats;
    if (!m_batches.Add(look, sent) && look.texture) m_textures.KeepReady(*look.texture);
}

void GlRenderer::DrawGathered() {
    m_batches.Draw(m_looks, m_graphics);
}

void GlRenderer::Prepare(const Rehearsed& what) {
    DrawnMesh mesh;
    mesh.material = what.material;
    mesh.values = what.values;
    mesh.texture = what.texture;
    mesh.placements.emplace_back();
    VertexStream triangle;
    // Three equal corners make a triangle without area, so drawing it leaves no pixel on the
    // screen.
    for (int corner = 0; corner < 3; ++corner) triangle.AddVertex({});
    triangle.AddTriangle(0, 1, 2);
    const std::unique_ptr<Mesh> model = MakeAsset<Mesh>();
    model->vertices.resize(3);
    model->SetTriangles({0, 1, 2});
    mesh.model = what.kind == Rehearsed::Model ? model.get() : nullptr;
    mesh.graphic = mesh.model ? nullptr : &triangle;

    const GlLook look = GlLook::Of(mesh);
    // Before the check below, because another material may need the same programs but bring a new
    // texture.
    if (look.texture) m_textures.Send(*look.texture);
    if (!m_rehearsed.insert(ProgramsOf(look, what.kind)).second) return;
    FitScreen();
    const std::uint32_t open = OpenSwitchesOf(*look.shader);
    for (std::uint32_t on = 0; on <= open; ++on) {
        const std::uint32_t switches = (look.variant.switches & ~open) | on;
        // Skips numbers with closed bits, so for open bits 101 only 0, 1, 4 and 5 remain.
        // Combinations that AllOn would change are skipped too, since SwitchesOf never returns
        // them. Each further open bit doubles the work.
        if (on & ~open || look.shader->AllOn(switches) != switches) continue;
        if (look.shader->passes == 0) PrepareVariant(mesh, what.kind, switches);
        for (int pass = 0; pass < look.shader->passes; ++pass) {
            // The screen merely serves as some source; choosing the look builds the program, and
            // nothing is drawn.
            GlLook ofPass = GlLook::OfPass(*m_screen, what.material, pass);
            ofPass.variant.switches = switches;
            m_looks.Use(ofPass);
        }
    }
    // Forgets the last look, which still points at the material and textures given here.
    m_looks.BeginView(false, false);
}

void GlRenderer::PrepareVariant(const DrawnMesh& mesh, Rehearsed::Kind kind, std::uint32_t switches) {
    GlLook look = GlLook::Of(mesh);
    look.variant.switches = switches;
    look.textureRepeats = kind == Rehearsed::Model;
    const bool withDepth = kind != Rehearsed::Graphic;
    DrawToBuild(mesh, look, withDepth);
    if (kind == Rehearsed::Graphic && look.ShowsOnlyItsTexture()) {
        // Once blending and once, if the colour is opaque, without.
        for (const bool hides : {false, true}) DrawToBuild(mesh, look.Untextured(hides), withDepth);
    }
    // A flash may light a place that has no lights of its own.
    if (look.shader->lighting != ShaderSource::Lighting::None) {
        look.variant.features |= ShaderVariant::PointLights;
        DrawToBuild(mesh, look, withDepth);
    }
    // Only things that aren't see-through are prepared for shadows, with the switches of this
    // round instead of the material's own.
    if (RenderSettings::Current().shadowMapSize > 0 && !look.seeThrough) m_looks.Use(GlLook::OfShadow(mesh, switches));
}

// A driver finishes a program when it first draws with it.
void GlRenderer::DrawToBuild(const DrawnMesh& mesh, const GlLook& look, bool withDepth) {
    Aim(*m_screen, true);
    m_looks.BeginView(withDepth, withDepth && RenderSettings::Current().shadowMapSize > 0);
    m_looks.Use(look);
    if (mesh.graphic) return m_graphics.Draw({&m_graphics.Send(mesh, {}).places[GraphicMesh::Textured], 1});
    // Draw finds the mesh by its address, so a list of just this one has to be set first.
    m_models.BeginView({&mesh, 1});
    m_models.Draw(mesh);
}

void GlRenderer::StretchOverWindow(const Rect& place) {
    m_textures.ReadFrom(*m_screen);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    // A scissor rectangle left over from drawing would cut the copy as well.
    glDisable(GL_SCISSOR_TEST);
    // A place that starts above the window's bottom leaves bars, so the whole window is made black
    // first.
    if (place.y > 0) ClearTo({0, 0, 0, 1}, GL_COLOR_BUFFER_BIT);
    const auto pixel = [](float side) { return static_cast<GLint>(side); };
    // Without scaling, each pixel is copied exactly; smoothing is only for other sizes.
    const bool sameSize = pixel(place.width) == m_screen->Width() && pixel(place.height) == m_screen->Height();
    glBlitFramebuffer(0, 0, m_screen->Width(), m_screen->Height(), pixel(place.x), pixel(place.y), pixel(place.XMax()),
                      pixel(place.YMax()), GL_COLOR_BUFFER_BIT, sameSize ? GL_NEAREST : GL_LINEAR);
}

Picture GlRenderer::Read() {
    Picture picture{m_screen->Width(), m_screen->Height(), {}};
    picture.pixels.resize(static_cast<std::size_t>(picture.width) * static_cast<std::size_t>(picture.height));
    m_textures.ReadFrom(*m_screen);
    // The rows come from the bottom up.
    glReadPixels(0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    for (Color32& pixel : picture.pixels) pixel.a = 255;  // a screen has none
    return picture;
}

}  // namespace engine
