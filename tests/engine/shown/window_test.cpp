#include "engine/window/window.h"

#include <SDL2/SDL_events.h>
#include <SDL2/SDL_hints.h>
#include <SDL2/SDL_video.h>
#include <dlfcn.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <numeric>
#include <random>
#include <tuple>

#include "engine/base/log.h"
#include "engine/base/reset.h"
#include "engine/canvas/canvas_update.h"
#include "engine/canvas/image.h"
#include "engine/canvas/mask.h"
#include "engine/canvas/raycaster.h"
#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/device/render_settings.h"
#include "engine/engine.h"
#include "engine/objects/scene.h"
#include "engine/shown/models/particle_system.h"
#include "engine/shown/models/renderer.h"
#include "engine/shown/pictures/alpha_texture.h"
#include "engine/time/loop.h"
#include "engine/window/frame_views.h"
#include "engine/window/gl_renderer.h"
#include "engine/window/patches.h"
#include "engine/window/seen_triangles.h"
#include "engine/window/window_events.h"

using namespace engine;
using testing::ElementsAre;

namespace {

constexpr Color c_red{1, 0, 0, 1}, c_green{0, 1, 0, 1}, c_blue{0, 0, 1, 1};

Material& Painted(Color color, std::string shader = "Unlit") {
    Material& material = Material::New(std::move(shader));
    material.SetMainColor(color);
    return material;
}

Mesh& Square(float size) {
    Mesh& mesh = Mesh::New();
    const float half = size / 2;
    mesh.vertices = {{-half, -half, 0}, {-half, half, 0}, {half, half, 0}, {half, -half, 0}};
    mesh.SetTriangles({0, 1, 2, 0, 2, 3});
    return mesh;
}

SceneObject& Shown(const std::string& name, Mesh& mesh, Material& material, Vec3 position) {
    SceneObject& object = SceneObject::New(name);
    object.AddComponent<MeshFilter>().SetSharedMesh(mesh);
    object.AddComponent<MeshRenderer>().SetSharedMaterial(material);
    object.transform().SetPosition(position);
    return object;
}

Camera& NewCamera() {
    Camera& camera = SceneObject::New("camera").AddComponent<Camera>();
    camera.orthographic = true;
    camera.orthographicSize = 2;  // a square screen shows 4 by 4
    camera.clearMode = ClearMode::Color;
    return camera;
}

class FrameTest : public testing::Test {
protected:
    FrameTest() { RegisterEngineTypes(); }
    ~FrameTest() override { ResetProcess(); }
};

TEST_F(FrameTest, SolidModelsComeFirstEqualOnesAtOnceThenSeeThroughOnesFromTheBack) {
    Camera& camera = NewCamera();
    camera.layers = 1;
    Mesh& mesh = Square(1);
    Material &solid = Painted(c_red), &glass = Painted({1, 1, 1, 0.5f});
    Shown("near glass", mesh, glass, {0, 0, 2});
    Shown("a", mesh, solid, {0, 0, 1});
    Shown("far glass", mesh, glass, {0, 0, 9});
    Shown("b", mesh, solid, {0, 0, 5});
    Shown("on a layer that it doesn't see", mesh, solid, {}).SetLayer(1);
    Shown("inactive", mesh, solid, {}).SetActive(false);

    const FrameViews frame;
    ASSERT_EQ(frame.Views().size(), 1u);
    std::vector<std::vector<float>> depths;
    for (const DrawnMesh& drawn : frame.Views()[0].meshes) {
        std::vector<float>& of = depths.emplace_back();
        for (const Matrix4& placement : drawn.placements) of.push_back(placement.m[2][3]);
    }
    EXPECT_THAT(depths, ElementsAre(testing::UnorderedElementsAre(1, 5), ElementsAre(9), ElementsAre(2)));
}

TEST_F(FrameTest, TheClipSpaceOfACameraIsWhereItSeesThings) {
    Device::Current().screenWidth = 200;
    Device::Current().screenHeight = 100;
    Camera& camera = SceneObject::New("camera").AddComponent<Camera>();
    camera.transform().SetPosition({3, 2, 1});
    camera.transform().SetRotation(Quat::Euler({20, 50, 5}));
    camera.zoom = 1.5f;
    camera.shift = {0.1f, -0.2f};
    for (const bool orthographic : {false, true}) {
        camera.orthographic = orthographic;
        const Vec3 world = camera.ViewportToWorld({0.25f, 0.75f, 10});
        const Vec4 clip = camera.WorldToClip().Project({world.x, world.y, world.z, 1});
        EXPECT_NEAR(clip.x / clip.w, -0.5f, 1e-4f);
        EXPECT_NEAR(clip.y / clip.w, 0.5f, 1e-4f);
        const Vec3 far = camera.ViewportToWorld({0.5f, 0.5f, camera.farPlane});
        const Vec4 farClip = camera.WorldToClip().Project({far.x, far.y, far.z, 1});
        EXPECT_NEAR(farClip.z / farClip.w, 1, 1e-3f);
    }
}

// Drawn by the machine itself, without a display.
class WindowTest : public FrameTest {
protected:
    WindowTest() { Window::Open({.width = 40, .height = 40, .offscreen = true}); }
    ~WindowTest() override { Window::Close(); }
};

TEST_F(WindowTest, APictureShowsWhatIsNearestAndWhatShinesThrough) {
    NewCamera().background = c_blue;
    Shown("behind", Square(4), Painted(c_red), {0, 0, 5});
    Shown("before", Square(2), Painted(c_green), {0, 0, 3});
    Shown("glass", Square(1), Painted({0, 0, 1, 0.5f}), {0, 0, 2});
    Shown("hidden", Square(1), Painted(c_blue), {1.5f, 1.5f, 6});
    const Picture picture = Window::TakePicture();
    EXPECT_EQ(picture.At(2, 2), ToColor32(c_red));
    EXPECT_EQ(picture.At(35, 35), ToColor32(c_red));
    EXPECT_EQ(picture.At(12, 12), ToColor32(c_green));
    const Color32 through = picture.At(20, 20);
    EXPECT_NEAR(through.g, 128, 2);
    EXPECT_NEAR(through.b, 128, 2);
}

TEST_F(WindowTest, CamerasShareTheScreenAndDrawOnTextures) {
    Texture& monitor = Texture::New(8, 8);
    Camera& filming = NewCamera();
    filming.target = monitor;
    filming.background = c_green;
    filming.layers = 0;
    Camera& left = NewCamera();
    left.viewport = {0, 0, 0.5f, 1};
    Material& screen = Painted({});
    screen.SetMainTexture(monitor);
    Shown("screen", Square(8), screen, {0, 0, 3});
    Camera& right = NewCamera();
    right.viewport = {0.5f, 0, 0.5f, 1};
    right.background = c_red;
    right.layers = 0;
    const Picture picture = Window::TakePicture();
    EXPECT_EQ(picture.At(10, 20), ToColor32(c_green));
    EXPECT_EQ(picture.At(30, 20), ToColor32(c_red));
}

TEST_F(WindowTest, WhatStandsInTheSunShadesWhatIsBehind) {
    NewCamera();
    Light& sun = SceneObject::New("sun").AddComponent<Light>();  // shines where the camera looks
    sun.castsShadows = true;
    RenderSettings::Current().shadowMapSize = 1024;
    Mesh &wall = Square(4), &sign = Square(2);
    wall.normals.assign(4, {0, 0, -1});
    sign.normals = wall.normals;
    SceneObject& behind = Shown("wall", wall, Painted({}, "Lit"), {0, 0, 5});
    Shown("sign", sign, Painted({}, "Lit"), {0, 0, 3});
    const Picture before = Window::TakePicture();
    sun.transform().SetRotation(Quat::Euler({0, 35, 0}));
    const Picture after = Window::TakePicture();
    EXPECT_EQ(before.At(5, 20), before.At(35, 20)) << "the shadow lies behind the sign";
    EXPECT_GT(after.At(5, 20).g, after.At(35, 20).g + 40) << "it has moved to the right";
    behind.GetComponent<MeshRenderer>()->SetReceivesShadows(false);
    const Picture unshaded = Window::TakePicture();
    EXPECT_EQ(unshaded.At(5, 20), unshaded.At(35, 20));
}

TEST_F(WindowTest, SolidModelsHaveNoBackEvenWhenMirrored) {
    NewCamera().background = c_blue;
    Mesh& mesh = Square(1);
    Material& red = Painted(c_red);
    Shown("plain", mesh, red, {-1.5f, 0, 3});
    Shown("mirrored", mesh, red, {0, 0, 3}).transform().SetLocalScale({-1, 1, 1});
    Shown("turned away", mesh, red, {1.5f, 0, 3}).transform().SetRotation(Quat::Euler({0, 180, 0}));
    const Picture picture = Window::TakePicture();
    EXPECT_EQ(picture.At(5, 20), ToColor32(c_red));
    EXPECT_EQ(picture.At(20, 20), ToColor32(c_red));
    EXPECT_EQ(picture.At(35, 20), ToColor32(c_blue));
}

// Where processors draw, only those triangles of a large model are sent that can be seen.
TEST_F(WindowTest, WhatIsLeftOutOfALargeModelLeavesNoTrace) {
    Mesh& mesh = Mesh::New();
    std::mt19937 random(1);
    const auto somewhere = [&](float reach) { return reach * (static_cast<float>(random() % 2001) / 1000 - 1); };
    for (int triangle = 0; triangle < 4000; ++triangle) {
        const Vec3 middle{somewhere(20), somewhere(20), somewhere(20)};
        for (int corner = 0; corner < 3; ++corner) {
            mesh.vertices.push_back(middle + Vec3{somewhere(1), somewhere(1), somewhere(1)});
            mesh.colors.push_back(ToColor32({static_cast<float>(triangle % 7) / 6, somewhere(0.5f) + 0.5f, 0, 1}));
        }
    }
    std::vector<int> triangles(mesh.vertices.size());
    std::iota(triangles.begin(), triangles.end(), 0);
    mesh.SetTriangles(triangles);
    SceneObject& model = Shown("model", mesh, Painted({}), {});
    Camera& camera = NewCamera();

    Device& device = Device::Current();
    for (const auto& [eye, scale, samples] : {std::tuple{Vec3{0, 0, -60}, 1.0f, 1},
                                              {{0, 0, -60}, -1.0f, 1},
                                              {{30, 10, -25}, 1.0f, 1},
                                              {{3, -2, 1}, 1.0f, 1},  // inside
                                              {{0, 0, -60}, 1.0f, 4}}) {
        camera.orthographic = false;
        camera.transform().SetPosition(eye);
        model.transform().SetLocalScale({scale, 1, 1});
        RenderSettings::Current().samples = samples;
        device.drawsInSoftware = true;
        const Picture seen = Window::TakePicture();
        device.drawsInSoftware = false;
        EXPECT_EQ(seen.pixels, Window::TakePicture().pixels) << "from " << eye.z << ", scale " << scale;
    }
    const std::vector<int> seen = SeenTriangles(mesh, 0, {camera.WorldToClip(), {40, 40}}, false);
    EXPECT_LT(seen.size(), triangles.size() / 2);
}

TEST_F(WindowTest, ModelsAndParticlesInAListAreClippedAndFade) {
    NewCamera();
    Material& material = Painted(c_red);
    Shown("model", Square(2), material, {0, 1, 3});
    auto& particles = SceneObject::New("particles").AddComponent<ParticleSystem>();
    particles.Particles().push_back({.position = {0, -1, 3}, .velocity = {}, .startSize = 2, .startColor = c_red});
    particles.OwnMaterial().SetMainTexture(Texture::New(1, 1));
    for (Material* const own : {&material, &particles.OwnMaterial()}) {
        own->SetKeyword(c_clipRectKeyword, true);
        own->SetVector("_ClipRect", {-2, -2, 0, 2});
        own->SetFloat("_Alpha", 0.5f);
    }
    const Picture picture = Window::TakePicture();
    for (const int y : {10, 30}) {
        EXPECT_NEAR(picture.At(15, y).r, 128, 2) << y;
        EXPECT_EQ(picture.At(25, y).r, 0) << y;
    }
}

TEST_F(WindowTest, FramesAreDrawnAtTheRenderSizeWithTheSamplesThatTheDeviceHas) {
    NewCamera();
    Shown("slanted", Square(2), Painted(c_red), {0, 0, 3}).transform().SetRotation(Quat::Euler({0, 0, 20}));
    const auto edgePixels = [] {
        return std::ranges::count_if(Window::TakePicture().pixels, [](Color32 p) { return p.r > 0 && p.r < 255; });
    };
    RenderSettings::Current().SetRenderSize(20, 20);
    EXPECT_EQ(Window::TakePicture().width, 20);
    EXPECT_EQ(Device::Current().PhysicalSize().width, 40);
    EXPECT_EQ(edgePixels(), 0);

    int lines = 0;
    const LogSink before = SetLogSink([&](LogLevel, std::string_view) { ++lines; });
    RenderSettings::Current().samples = 1024;
    EXPECT_GT(edgePixels(), 10);
    EXPECT_GT(edgePixels(), 10);
    SetLogSink(before);
    EXPECT_EQ(lines, 1);
}

// Keeps a small picture of the solid models, as for a shader that bends what is behind it.
class Grab : public Component, public CameraHooks {
public:
    static void Describe(TypeBuilder<Grab>& type) { type.Class<Component>("Grab"); }
    void OnAfterSolids() override { FrameRenderer::Current().Blit(nullptr, picture.get()); }
    std::unique_ptr<RenderTexture> picture = RenderTexture::Make(4, 4);
};

TEST_F(WindowTest, AHookGrabsTheSolidModelsAndTheCameraGoesOn) {
    RenderSettings::Current().samples = 4;
    const Grab& grab = NewCamera().sceneObject().AddComponent<Grab>();
    Shown("wall", Square(4), Painted(c_green), {0, 0, 5});
    Shown("glass", Square(4), Painted(c_red, "Transparent"), {0, 0, 4});
    Material& monitor = Painted({}, "Transparent");
    monitor.SetMainTexture(grab.picture.get());
    Shown("monitor", Square(1), monitor, {0, 0, 3});
    const Picture picture = Window::TakePicture();
    EXPECT_EQ(picture.At(20, 20), ToColor32(c_green));
    EXPECT_EQ(picture.At(38, 38), ToColor32(c_red));
}

TEST_F(WindowTest, TheTextureLimitTakesTheFinestPatternFromModels) {
    NewCamera();
    Texture& stripes = Texture::New(2, 2);
    stripes.SetPixels({{0, 0, 0, 255}, {}, {0, 0, 0, 255}, {}});
    Mesh& mesh = Square(4);
    mesh.uv.assign(4, {0.75f, 0.5f});
    Material& material = Painted({});
    material.SetMainTexture(stripes);
    Shown("striped", mesh, material, {0, 0, 3});
    EXPECT_EQ(Window::TakePicture().At(20, 20).r, 255);
    RenderSettings::Current().textureLimit = 1;
    EXPECT_NEAR(Window::TakePicture().At(20, 20).r, 128, 2);
}

TEST_F(WindowTest, ATextureOfOneByteAPixelTakesTheColourOfWhatItCovers) {
    NewCamera().background = c_blue;
    AlphaTexture& dot = AlphaTexture::New(5, 5);
    dot.SetAlphas(1, 1, 3, std::vector<std::uint8_t>(9, 255));
    Mesh& mesh = Square(4);
    mesh.uv = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    Material& material = Painted(c_red, "Transparent");
    material.SetMainTexture(dot);
    Shown("square", mesh, material, {0, 0, 1});
    const Picture picture = Window::TakePicture();
    EXPECT_EQ(picture.At(20, 20), ToColor32(c_red));
    for (const auto& [x, y] : {std::pair{2, 20}, {37, 20}, {20, 2}, {20, 37}}) {
        EXPECT_EQ(picture.At(x, y), ToColor32(c_blue)) << x << ", " << y;
    }
}

TEST_F(WindowTest, ATextureThatIsForgottenWhileHiddenComesBack) {
    NewCamera();
    Texture& ground = Texture::New(3, 1);
    ground.SetPixels({{}, {0, 0, 0, 255}, {}});
    Mesh& mesh = Square(4);
    mesh.uv = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    Material& material = Painted({});
    material.SetMainTexture(ground);
    SceneObject& square = Shown("square", mesh, material, {0, 0, 1});
    const Picture before = Window::TakePicture();
    EXPECT_LT(before.At(20, 20).r, 50);
    EXPECT_EQ(before.At(2, 20).r, 255);
    square.SetActive(false);
    FrameRenderer::Current().ForgetUndrawn();
    EXPECT_NE(Window::TakePicture().pixels, before.pixels);
    square.SetActive(true);
    EXPECT_EQ(Window::TakePicture().pixels, before.pixels);
}

TEST_F(WindowTest, ThePointerCountsInThePixelsThatAreDrawn) {
    RenderSettings::Current().SetRenderSize(20, 10);
    SDL_Event move{};
    move.type = SDL_MOUSEMOTION;
    move.motion.x = 9;
    move.motion.y = 3;
    SDL_PushEvent(&move);
    Loop::RunFrame(0.1);
    InputSource::ReadFrame();
    EXPECT_LT(Length(Input::MousePosition() - Vec2{4.75f, 9.125f}), 0.001f);
}

bool s_isCardOld = false;

TEST_F(FrameTest, WhereTheCardKnowsTooLittleTheProcessorsDraw) {
    const auto software = [] {
        const char* const value = std::getenv("LIBGL_ALWAYS_SOFTWARE");
        return std::string(value ? value : "");
    };
    const std::string before = software();
    s_isCardOld = true;
    EXPECT_NO_THROW(Window::Open({.width = 40, .height = 40, .offscreen = true}));
    s_isCardOld = false;
    NewCamera().background = c_blue;
    ASSERT_TRUE(Window::IsOpen());
    EXPECT_EQ(Window::TakePicture().At(20, 20), ToColor32(c_blue));
    EXPECT_EQ(software(), before) << "a browser that the game opens would draw so, too";
    Window::Close();
}

TEST_F(FrameTest, ANarrowWindowHasBarsThatTakeNoTaps) {
    struct Row {
        PixelSize window, picture;
        int bar;  // above it
    };
    for (const auto& [window, picture, bar] : {Row{{1280, 720}, {1280, 720}, 0},
                                               {{640, 480}, {640, 480}, 0},
                                               {{960, 1058}, {960, 720}, 169},
                                               {{720, 1280}, {720, 540}, 370},
                                               {{639, 480}, {639, 479}, 0}}) {
        SCOPED_TRACE(std::to_string(window.width) + "x" + std::to_string(window.height));
        EXPECT_EQ(PictureSizeIn(window), picture);
        Window::Open({.width = window.width, .height = window.height, .offscreen = true});
        RenderSettings::Current().WindowResized(picture.width, picture.height);  // as for a window that is seen
        RenderSettings::Current().SetRenderSize(picture.width * 2, picture.height * 2);
        const auto click = [](int down) {
            SDL_Event event{};
            event.button.button = SDL_BUTTON_LEFT;
            event.button.y = down;
            for (const SDL_EventType type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
                event.type = type;
                SDL_PushEvent(&event);
            }
            Loop::RunFrame(0.1);
            InputSource::ReadFrame();
            return Input::PointerPressed();
        };
        EXPECT_TRUE(click(bar));
        EXPECT_LT(Length(Input::MousePosition() - Vec2{1, static_cast<float>(picture.height * 2 - 1)}), 0.01f);
        if (bar == 0) continue;
        EXPECT_FALSE(click(bar - 1));
        EXPECT_EQ(Input::MousePosition().y, static_cast<float>(picture.height * 2)) << "at the edge";
    }
    Window::Close();
}

TEST_F(FrameTest, AGraphicsOwnMaterialChangesNoAssetAndEndsWithIt) {
    SceneObject& object = SceneObject::New("picture");
    object.AddComponent<RectTransform>();
    auto& image = object.AddComponent<Image>();
    const Ref<Material> own = image.OwnMaterial();
    own->SetFloat("_Saturation", 0);
    EXPECT_EQ(image.RenderedMaterial(), own.Get());
    EXPECT_FALSE(Graphic::DefaultMaterial().Has("_Saturation"));
    Destroy(&object);
    Loop::RunFrame(0.1);
    EXPECT_FALSE(own);
}

// With shaders of their own in a content folder.
class ShaderTest : public WindowTest {
protected:
    ~ShaderTest() override { std::filesystem::remove_all(m_folder); }
    void Write(const std::string& file, const char* text) {
        std::filesystem::create_directories(m_folder / "shaders");
        std::ofstream(m_folder / file) << text;
        Content::Open(m_folder);
    }
    static Color32 Middle() { return Window::TakePicture().At(20, 20); }

    const std::filesystem::path m_folder =
        std::filesystem::temp_directory_path() / ("corvane_shaders_" + std::to_string(std::random_device()()));
};

TEST_F(ShaderTest, AValueIsTheRenderersElseTheMaterialsElseTheGlobalOneElseAsWritten) {
    Write("shaders/Dyed.glsl", R"(
        #pragma keywords SWAP
        uniform vec4 _Dye = vec4(1, 1, 0, 1);
        vec4 Paint() {
        #ifdef SWAP
            return _Dye.bgra;
        #endif
            return _Dye;
        })");
    NewCamera();
    Material& material = Material::New("Dyed");
    SceneObject& shown = Shown("dyed", Square(2), material, {0, 0, 3});
    EXPECT_EQ(Middle(), (Color32{255, 255, 0, 255}));
    GlobalShaderValues().SetColor("_Dye", c_blue);
    EXPECT_EQ(Middle(), ToColor32(c_blue));
    material.SetColor("_Dye", c_green);
    EXPECT_EQ(Middle(), ToColor32(c_green));
    shown.GetComponent<MeshRenderer>()->Values().SetColor("_Dye", c_red);
    EXPECT_EQ(Middle(), ToColor32(c_red));
    SetGlobalKeyword("SWAP", true);
    EXPECT_EQ(Middle(), ToColor32(c_blue));
}

TEST_F(ShaderTest, AShaderMovesVerticesByMatricesAndSecondCoordinates) {
    Write("shaders/Moved.glsl", R"(
        #pragma vertex
        uniform mat4 _Places[2];
        void Shape(inout Vertex vertex) { vertex.position = (_Places[int(vertex.uv2.x)] * vec4(vertex.position, 1)).xyz; }
        #pragma pixel
        vec4 Paint() { return Tint(); })");
    NewCamera();
    Mesh& mesh = Square(1);
    mesh.uv2.assign(4, {1, 0});
    Material& material = Painted(c_red, "Moved");
    material.SetMatrices("_Places", {{}, Matrix4::TRS({1.5f, 0, 0}, {}, {1, 1, 1})});
    Shown("moved", mesh, material, {0, 0, 3});
    EXPECT_EQ(Window::TakePicture().At(35, 20), ToColor32(c_red));
    EXPECT_EQ(Middle().r, 0);
}

TEST_F(ShaderTest, ContentThatNamesNoShaderOrABrokenOneIsRefused) {
    Write("shaders/Odd.glsl", "#pragma blend somehow\nvec4 Paint() { return Tint(); }");
    Write("odd.json", R"({"asset": "Material", "shader": "Odd"})");
    Write("typo.json", R"({"asset": "Material", "shader": "Lti"})");
    EXPECT_THAT(Content::Check(), ElementsAre(testing::HasSubstr("somehow"), testing::HasSubstr("no shader \"Lti\"")));
}

DrawnMesh GraphicOf(const VertexStream& stream, std::uint64_t owner) {
    DrawnMesh mesh;
    mesh.graphic = &stream;
    mesh.owner = owner;
    mesh.placements.emplace_back();
    return mesh;
}

TEST_F(WindowTest, MasksAndClipsCutGraphics) {
    VertexStream left, all;
    left.AddQuad({0, 0}, {20, 40}, {}, {}, {1, 1});
    all.AddQuad({0, 0}, {40, 40}, {255, 0, 0, 255}, {}, {1, 1});
    using enum DrawnMesh::MaskStep;
    DrawnMesh begin = GraphicOf(left, 1), cut = GraphicOf(all, 2), end = begin, after = GraphicOf(all, 3);
    begin.maskStep = Begin;
    end.maskStep = End;
    cut.maskDepth = 1;
    after.clip = Rect{0, 0, 40, 5};
    after.clipPlacement = Matrix4::TRS({0, 30, 0}, {}, {1, 1, 1});

    GlRenderer renderer;
    DrawnView screen;
    screen.meshes = {begin, cut, end, after};
    renderer.Draw({&screen, 1});
    const Picture picture = renderer.Read();
    constexpr Color32 red{255, 0, 0, 255}, black{0, 0, 0, 255};
    EXPECT_EQ(picture.At(10, 10), red) << "inside the mask";
    EXPECT_EQ(picture.At(30, 10), black) << "outside the mask";
    EXPECT_EQ(picture.At(30, 32), red) << "inside the clip, where the mask no longer holds";
    EXPECT_EQ(picture.At(30, 38), black) << "above the clip";
}

// A canvas of 20 by 20 units, with a list that is scrolled by half a button.
TEST_F(WindowTest, ATouchHitsWhatIsSeenThere) {
    const auto add = [](const char* name, SceneObject* parent, Rect place) -> SceneObject& {
        SceneObject& object = SceneObject::New(name, parent);
        auto& rect = object.AddComponent<RectTransform>();
        rect.SetAnchoredPosition({place.Center().x, place.Center().y});
        rect.SetSizeDelta({place.width, place.height});
        return object;
    };
    SceneObject& canvas = add("canvas", nullptr, {});
    canvas.AddComponent<CanvasScaler>().SetReferenceResolution({20, 20});
    canvas.AddComponent<Canvas>();
    canvas.AddComponent<CanvasRaycaster>();
    SceneObject& list = add("list", &canvas, {-8, -5, 12, 10});
    list.AddComponent<RectMask>();
    SceneObject& button = add("button", &list, {-4, 2, 30, 6});
    button.AddComponent<Image>().SetColor(c_red);
    CanvasUpdate::UpdateNow();

    const Picture picture = Window::TakePicture();
    int seen = 0;
    for (int y = 0; y < 40; ++y) {
        for (int x = 0; x < 40; ++x) {
            const bool isRed = picture.At(x, y) == ToColor32(c_red);
            EXPECT_EQ(isRed, !RaycastAll({x + 0.5f, y + 0.5f}).empty()) << x << ", " << y;
            seen += isRed;
        }
    }
    EXPECT_EQ(seen, 20 * 6) << "10 by 3 units of it show";
}

// The first and the last look alike and could be drawn at once, if nothing lay between them.
TEST_F(WindowTest, GraphicsThatOverlapKeepTheirOrder) {
    VertexStream below, between, above;
    below.AddQuad({0, 0}, {20, 40}, {255, 0, 0, 255}, {}, {1, 1});
    between.AddQuad({5, 5}, {30, 30}, {0, 255, 0, 255}, {}, {1, 1});
    above.AddQuad({25, 0}, {40, 40}, {0, 0, 255, 255}, {}, {1, 1});
    DrawnView screen;
    screen.meshes = {GraphicOf(below, 1), GraphicOf(between, 2), GraphicOf(above, 3)};
    screen.meshes[1].texture = &Texture::New(1, 1);

    GlRenderer renderer;
    renderer.Draw({&screen, 1});
    const Picture picture = renderer.Read();
    EXPECT_EQ(picture.At(2, 20), (Color32{255, 0, 0, 255}));
    EXPECT_EQ(picture.At(10, 20), (Color32{0, 255, 0, 255}));
    EXPECT_EQ(picture.At(27, 20), (Color32{0, 0, 255, 255}));
}

TEST_F(WindowTest, APictureThatIsCutIntoPatchesLooksAsItIs) {
    constexpr int c_side = 128;
    const auto texel = [](int x, int y) -> Color32 {
        if (x == 21 && y == 37) return {255, 255, 255, 255};  // a star
        if (y < 70) return {static_cast<std::uint8_t>(2 * x), 40, static_cast<std::uint8_t>(3 * y), 255};
        return {0, 200, 0, static_cast<std::uint8_t>(x < 50 ? 128 : 0)};
    };
    std::vector<Color32> pixels;
    for (int i = 0; i < c_side * c_side; ++i) pixels.push_back(texel(i % c_side, i / c_side));
    Texture& sky = Texture::New(c_side, c_side);
    sky.SetPixels(pixels);
    Patches patches;
    ASSERT_GE(std::ranges::count(patches.Of(sky, {0, 0, 1, 1, false, 3, 3}), true, &Patch::isPlain), 2);

    VertexStream ground, quad;
    ground.AddQuad({0, 0}, {c_side, c_side}, {100, 100, 100, 255}, {}, {1, 1});
    quad.AddQuad({0, 0}, {c_side, c_side}, {}, {}, {1, 1});
    DrawnView screen;
    screen.meshes = {GraphicOf(ground, 1), GraphicOf(quad, 2)};
    screen.meshes[1].texture = &sky;
    Device::Current().screenWidth = Device::Current().screenHeight = c_side;
    GlRenderer renderer;
    renderer.Draw({&screen, 1});

    const Picture picture = renderer.Read();
    for (int i = 0; i < c_side * c_side; ++i) {
        const Color32 drawn = picture.pixels[i], own = pixels[i];
        for (const auto part : {&Color32::r, &Color32::g, &Color32::b}) {
            ASSERT_NEAR(drawn.*part, (own.*part * own.a + 100 * (255 - own.a)) / 255, 4) << "pixel " << i;
        }
    }
}

TEST_F(WindowTest, WhatHappensToTheWindowReachesTheGame) {
    SDL_Event press{};
    press.type = SDL_MOUSEBUTTONDOWN;
    press.button.button = SDL_BUTTON_LEFT;
    press.button.x = 10;
    press.button.y = 4;
    SDL_Event key{};
    key.type = SDL_KEYDOWN;
    key.key.keysym.scancode = SDL_SCANCODE_Q;
    SDL_Event text{};
    text.type = SDL_TEXTINPUT;
    std::strcpy(text.text.text, "é");
    SDL_Event quit{};
    quit.type = SDL_QUIT;
    for (SDL_Event* event : {&press, &key, &quit}) SDL_PushEvent(event);
    Loop::RunFrame(0.1);                          // reads them after drawing
    TellEvent(text, *SDL_GL_GetCurrentWindow());  // an SDL 2 that runs on SDL 3 can't be pushed any text
    InputSource::ReadFrame();
    EXPECT_TRUE(Input::WasPressed(MouseButton::Left));
    EXPECT_EQ(Input::MousePosition(), (Vec2{10.5f, 35.5f}));
    EXPECT_TRUE(Input::WasPressed(Key::Q));
    EXPECT_EQ(Input::TypedText(), "é");
    EXPECT_TRUE(Loop::QuitRequested());

    SDL_Event minimized{};
    minimized.type = SDL_WINDOWEVENT;
    minimized.window.event = SDL_WINDOWEVENT_MINIMIZED;
    SDL_PushEvent(&minimized);
    Loop::RunFrame(0.1);
    InputSource::ReadFrame();
    EXPECT_FALSE(Input::IsHeld(MouseButton::Left));  // let go where the window doesn't hear of it
}

class Pausable : public Component {
public:
    static void Describe(TypeBuilder<Pausable>& type) { type.Class<Component>("Pausable"); }
    void OnApplicationPaused(bool paused) override { isPaused = paused; }

    bool isPaused = false;
};

// SDL tells of no restoring where the game itself shows the window again.
TEST_F(WindowTest, AMinimisedGameRestsUntilItIsShownOrRestored) {
    TypeRegistry::Add<Pausable>();
    const Pausable& game = SceneObject::New("game").AddComponent<Pausable>();
    for (const Uint8 back : {SDL_WINDOWEVENT_SHOWN, SDL_WINDOWEVENT_RESTORED}) {
        for (const Uint8 what : {Uint8{SDL_WINDOWEVENT_MINIMIZED}, back}) {
            SDL_Event event{};
            event.type = SDL_WINDOWEVENT;
            event.window.event = what;
            SDL_PushEvent(&event);
            Loop::RunFrame(0.1);
            EXPECT_EQ(game.isPaused, what == SDL_WINDOWEVENT_MINIMIZED) << int{what};
        }
    }
}

TEST_F(WindowTest, TheFirstFingerPressesHoweverTheDisplayCountsThem) {
    const auto tell = [](Uint32 type, SDL_FingerID id) {
        SDL_Event finger{};
        finger.type = type;
        finger.tfinger.fingerId = id;
        finger.tfinger.x = finger.tfinger.y = 0.5f;
        SDL_PushEvent(&finger);
        Loop::RunFrame(0.1);
        InputSource::ReadFrame();
        std::vector<int> ids;
        for (const Touch& touch : Input::Touches()) ids.push_back(touch.fingerId);
        return ids;
    };
    EXPECT_THAT(tell(SDL_FINGERDOWN, 41), ElementsAre(0));
    EXPECT_TRUE(Input::PointerPressed());
    EXPECT_THAT(tell(SDL_FINGERDOWN, 42), ElementsAre(0, 1));
    tell(SDL_FINGERUP, 41);
    EXPECT_THAT(tell(SDL_FINGERDOWN, 43), testing::UnorderedElementsAre(0, 1));
}

TEST_F(WindowTest, AnInputMethodGetsTheKeysOnlyWhileTextIsAskedFor) {
    bool writes = false;
    Loop::Join(FrameStep::Callbacks, [&] {
        if (writes) Input::AskForText({10, 20, 1, 10});
    });
    for (const bool written : {false, true}) {
        writes = written;
        Loop::RunFrame(0.1);
        EXPECT_EQ(SDL_IsTextInputActive() == SDL_TRUE, written);
    }
    const std::string sentence(100, 'x');
    SDL_Event composing{};
    composing.type = SDL_TEXTEDITING_EXT;
    composing.editExt.text = SDL_strdup(sentence.c_str());
    composing.editExt.start = -1;
    TellEvent(composing, *SDL_GL_GetCurrentWindow());
    Loop::RunFrame(0.1);
    EXPECT_EQ(Input::Composed(), (Composition{sentence, 100}));

    writes = false;
    for (int frame = 0; frame < 2; ++frame) Loop::RunFrame(0.1);
    EXPECT_FALSE(SDL_IsTextInputActive());
    EXPECT_EQ(Input::Composed(), Composition{});

    RenderSettings::Current().SetRenderSize(80, 80);
    const SDL_Rect caret = InWindow({20.5f, 20.5f, 1, 29}, *SDL_GL_GetCurrentWindow());
    EXPECT_EQ((std::tuple{caret.x, caret.y, caret.w, caret.h}), (std::tuple{10, 15, 1, 15}));
}

TEST_F(WindowTest, TheScreenSleepsUnlessTheGameKeepsItAwake) {
    for (const bool staysAwake : {false, true, false}) {
        Device::Current().screenNeverSleeps = staysAwake;
        Loop::RunFrame(0.1);
        EXPECT_EQ(SDL_IsScreenSaverEnabled() == SDL_TRUE, !staysAwake);
    }
}

}  // namespace

// Takes the library's place in this program. Offscreen, a card is drawn on until another device is asked for.
SDL_GLContext SDL_GL_CreateContext(SDL_Window* window) {
    if (s_isCardOld && !SDL_GetHint("SDL_HINT_EGL_DEVICE")) return nullptr;
    static const auto create =
        reinterpret_cast<decltype(&SDL_GL_CreateContext)>(::dlsym(RTLD_NEXT, "SDL_GL_CreateContext"));
    return create(window);
}
