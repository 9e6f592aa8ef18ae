/*
 * Builds the shaders and checks what each effect does to a single square. The table c_effects
 * names a shader, a change to its material or to global values, and the share of the square that
 * may change. ShaderEffects runs once for each row: it takes a picture, applies the change, takes
 * another and compares them inside and outside the square. Two further tests build the whole set
 * of shaders and follow the shadow of a figure that dissolves.
 */
#include "engine/canvas/frame_renderer.h"
#include "engine/device/render_settings.h"
#include "engine/shown/materials/shader_source.h"
#include "game/camera/looks/environment_modifier.h"
#include "game/camera/looks/point_light.h"
#include "tests/game/client/looks/studio.h"

namespace {

using engine::GlobalShaderValues;
using engine::Material;
using engine::Picture;
using engine::RenderSettings;
using engine::Window;

// Where a square at {0, 0, 3} appears: the middle half of the picture, in width and in height.
constexpr engine::Rect c_square{32, 32, 64, 64};

class Shaders : public Studio {};

TEST_F(Shaders, AllAreBuiltWithEverySetOfKeywords) {
    // Shadows and highlights are turned on so that the shaders are built with those parts in them
    // too.
    RenderSettings::Current().shadowMapSize = 64;
    RenderSettings::Current().shaderDetail = RenderSettings::c_withHighlights;
    engine::Instantiate(Load<engine::SceneObject>("looks/daylight"));
    engine::Loop::RunFrame(0.01);
    int built = 0;
    for (const std::string& path : engine::Content::Paths("shaders")) {
        // Drops the folder, so "shaders/Lit" becomes "Lit". Names under "parts/" are passed over,
        // as they are not built by themselves.
        const std::string name = path.substr(path.find('/') + 1);
        if (name.starts_with("parts/")) continue;
        const auto material = Material::Make(name);
        // Gives every optional value that the source names, so that the code that depends on them
        // is built as well.
        for (const std::string& value : engine::ShaderSource::Find(name)->optionalValues) material->SetFloat(value, 1);
        engine::FrameRenderer::Current().Prepare({.material = material.get()});
        ++built;
    }
    // Without this the test would pass on an empty folder.
    EXPECT_GE(built, 10);
}

// What is done to a grey square, and the least and the most of it that must change. Nothing around it may.
struct Effect {
    const char* name;
    const char* shader;
    // A plain function pointer, so the lambdas in the table can't capture anything.
    void (*apply)(Material& material);
    float least, most;
    // Rows that leave this out are drawn with light by vertex.
    int detail = RenderSettings::c_lightByVertex;
};

void Switch(Material& material, const char* keyword, const char* value, float amount) {
    // The keyword goes on even for an amount of 0. Rows such as "FlashOver" thus test that the
    // effect itself vanishes, and not that it was switched off.
    material.SetKeyword(keyword, true);
    material.SetFloat(value, amount);
}
void Flash(Material& material, float amount) {
    Switch(material, "ENABLE_HITFLASH", "_HitFlashAmount", amount);
    material.SetColor("_HitFlashColour", {});
}
void Freeze(Material& material, float amount) {
    Switch(material, "ENABLE_FREEZE_FX", "_FreezeLerp", amount);
    material.SetColor("_FreezeColor", {0, 0.5f, 0.25f, 1});
}
void Dissolve(Material& material, float amount) {
    Switch(material, "ENABLE_DISSOLVE", "_DissolveAmount", amount);
    material.SetTexture("_DissolveGradient", engine::Texture::Black());
}
void Fog(Material&) {
    // A start far behind the camera puts the square deep into the fog.
    engine::SceneObject::New("fog").AddComponent<EnvironmentModifier>().m_fogStart = -400;
    EnvironmentModifier::Instance()->m_fogColor = {1, 0, 0, 1};
    // Called by hand because no frame runs before the next picture.
    EnvironmentModifier::Instance()->OnStarted();
}
void Torch(Material&) {
    engine::SceneObject::New("lights").AddComponent<QM::LightManager>();
    engine::SceneObject::New("torch").AddComponent<QM::PointLight>();
    // The frame lets the manager pass the new light on to the shaders.
    engine::Loop::RunFrame(0.01);
}
void RedCharacters(Material&) {
    GlobalShaderValues().SetColor("_CharacterLightColor", {1, 0, 0, 0.5f});
}
void Highlight(Material&) {
    GlobalShaderValues().SetTexture("_QM_PBRSpecLUT", engine::Texture::New(1, 1));
}

constexpr int c_best = RenderSettings::c_withHighlights;
// Equal bounds of 1 or 0 mean that the whole square changes or none of it. Rows with a range cover
// only a part, such as a pattern that is half dissolved, where the exact share depends on a
// texture or on rounding. Several effects come with a second row for the state, shader or level in
// which they must not show.
constexpr Effect c_effects[] = {
    {"Flash", "Figure", [](Material& m) { Flash(m, 1); }, 1, 1},
    {"FlashOver", "Figure", [](Material& m) { Flash(m, 0); }, 0, 0},
    {"Frozen", "Figure", [](Material& m) { Freeze(m, 1); }, 1, 1},
    {"Thawed", "Figure", [](Material& m) { Freeze(m, 0); }, 0, 0},
    {"Whole", "Figure", [](Material& m) { Dissolve(m, 0); }, 0, 0},
    {"HalfDissolved", "Figure", [](Material& m) { Dissolve(m, 0.5f); }, 0.35f, 0.65f},
    {"Dissolved", "Figure", [](Material& m) { Dissolve(m, 1); }, 1, 1},
    {"Glowing", "Figure",
     [](Material& m) {
         m.SetColor("_EmissiveColour", {0.2f, 0, 0, 1});
     },
     1, 1},
    {"CharacterLightOnFigures", "Figure", RedCharacters, 1, 1},
    {"CharacterLightNotOnScenery", "Lit", RedCharacters, 0, 0},
    {"FogOnFigures", "Figure", Fog, 1, 1},
    {"FogOnSceneryByPixel", "Lit", Fog, 1, 1, c_best},
    {"NoFogOnWhatShines", "Unlit", Fog, 0, 0},
    {"TorchOnScenery", "Lit", Torch, 1, 1},
    {"TorchOnFiguresByPixel", "Figure", Torch, 1, 1, c_best},
    {"Highlight", "Lit", Highlight, 1, 1, c_best},
    {"NoHighlightBelowTheBest", "Lit", Highlight, 0, 0, RenderSettings::c_lightByPixel},
    {"DebrisBurns", "Debris", [](Material& m) { Switch(m, "DISSOLVE", "_DissolvePercent", 0.4f); }, 0.3f, 0.7f},
    {"MultiMeshHides", "MultiMesh",
     [](Material& m) { m.SetMatrices("_MultiMeshTransform", {engine::Matrix4::TRS({}, {}, {})}); }, 1, 1},
    {"DecalFades", "Decal", [](Material& m) { m.SetFloat("_DecalTimer", 9.5f); }, 1, 1},
    {"DecalOffTheMask", "Decal", [](Material& m) { m.SetTexture("_ArenaMaskTex", engine::Texture::Black()); }, 1, 1},
    {"ScanlinesRun", "Scanlines",
     [](Material& m) {
         m.SetVector("_ScanlineControl", {1, 0.02f, 0, 0});
     },
     0.5f, 1},
    {"PulseRuns", "Scanlines",
     [](Material& m) {
         m.SetVector("_PulseControl", {1, 0.5f, 0, 0});
     },
     0.3f, 0.7f},
    {"ArrowRuns", "AimingArrow",
     [](Material& m) {
         m.SetVector("_UVControl", {1, 0.5f, 0, 0});
     },
     0.6f, 1},
    {"TerritoryPulses", "Territory", [](Material& m) { m.SetFloat("_Pulse", 1); }, 1, 1},
    {"HazeShowsTheGrab", "Haze", [](Material& m) { m.SetTexture("_ScreenGrabTex", engine::Texture::Black()); }, 1, 1},
    {"SheenNotYet", "CardArt", [](Material& m) { Switch(m, "ENABLE_SHEEN", "_SheenTimer", 1); }, 0, 0},
    {"SheenCrosses", "CardArt", [](Material& m) { Switch(m, "ENABLE_SHEEN", "_SheenTimer", 0.5f); }, 0.3f, 0.5f},
    {"SheenOver", "CardArt", [](Material& m) { Switch(m, "ENABLE_SHEEN", "_SheenTimer", 0); }, 0, 0},
    {"CanvasDetail", "Canvas", [](Material& m) { m.SetTexture("_DetailTex", engine::Texture::Black()); }, 1, 1},
};

class ShaderEffects : public Studio, public testing::WithParamInterface<Effect> {};

TEST_P(ShaderEffects, ChangeThePixelsThatTheyShouldAndNoOthers) {
    const Effect& effect = GetParam();
    RenderSettings::Current().shaderDetail = effect.detail;
    GlobalShaderValues().SetTexture("_DissolveMap", Load<engine::Texture>("looks/dissolve_map"));
    Material& material = Material::New(effect.shader);
    material.SetMainColor({0.5f, 0.5f, 0.5f, 1});
    // An early time for a decal, whose uv2 below holds 10. "DecalFades" moves the timer to 9.5,
    // close to that end.
    material.SetFloat("_DecalTimer", 1);
    Square(material, {0, 0, 3})
        .GetComponent<engine::MeshFilter>()
        ->SharedMesh()
        ->uv2.assign(4, {effect.shader == std::string("Decal") ? 10.0f : 0, 0});
    // Taken after the set-up, so the two pictures differ by the effect alone.
    const Picture before = Window::TakePicture();
    effect.apply(material);
    const Picture after = Window::TakePicture();
    EXPECT_GE(Changed(before, after, c_square), effect.least);
    EXPECT_LE(Changed(before, after, c_square), effect.most);
    // With false the comparison covers what lies outside the rectangle.
    EXPECT_EQ(Changed(before, after, c_square, false), 0);
}

// The names become parts of test names, so they must be unique and made of letters, digits or
// underscores.
INSTANTIATE_TEST_SUITE_P(Shaders, ShaderEffects, testing::ValuesIn(c_effects),
                         [](const auto& row) { return row.param.name; });

TEST_F(Shaders, AFigureThatDissolvesLosesItsShadowWithIt) {
    RenderSettings::Current().shadowMapSize = 256;
    GlobalShaderValues().SetTexture("_DissolveMap", Load<engine::Texture>("looks/dissolve_map"));
    auto& sun = engine::SceneObject::New("sun").AddComponent<engine::Light>();
    sun.castsShadows = true;
    // Turned by 45 degrees, the light goes as far to the right as it goes into the depth. From the
    // figure at x = -2, z = 3 it reaches x = 2, z = 7, where the lit square stands, so the shadow
    // falls on that.
    sun.transform().SetRotation(engine::Quat::Euler({0, 45, 0}));
    Square(Material::New("Lit"), {2, 0, 7});
    // Taken before the figure is there, as the measure for a wall without a shadow.
    const Picture unshaded = Window::TakePicture();
    Material& figure = Material::New("Figure");
    Square(figure, {-2, 0, 3});
    for (const float amount : {0.0f, 0.5f, 1.0f}) {
        Dissolve(figure, amount);
        // The rectangle lies on the wall, to the right of the figure, so the shadow alone is
        // counted. A whole figure shades about all of it, one dissolved by 0.5 about half, and a
        // dissolved one nothing, each within a quarter.
        EXPECT_NEAR(Changed(unshaded, Window::TakePicture(), {68, 36, 56, 56}), 1 - amount, 0.25f) << amount;
    }
}

}  // namespace
