/*
 * Builds small scenes from JSON, runs them for a set time and compares what the components did
 * with values that can be worked out by hand. Make builds a scene and gives back the component
 * that the test asks for, and Part finds others below it by name. Where a component talks to a
 * global service, the test installs a local object in its place and removes it at the end. The
 * last test differs in that it draws a real picture and reads a pixel from it.
 */
#include "engine/canvas/paged_view.h"
#include "engine/canvas/rect_transform.h"
#include "engine/shown/bodies/collider.h"
#include "game/camera/components/animators/materials.h"
#include "game/camera/components/animators/rotators.h"
#include "game/camera/components/menus/particles.h"
#include "game/camera/components/menus/scrolling.h"
#include "game/camera/components/meshes/card_uvs.h"
#include "game/camera/components/meshes/lighting.h"
#include "game/camera/components/meshes/mesh_paint.h"
#include "game/camera/components/meshes/multi_mesh.h"
#include "game/camera/components/meshes/spiral.h"
#include "game/camera/components/view/look_at.h"
#include "game/camera/components/view/projection.h"
#include "game/match/surroundings/match_services.h"
#include "game/platform/offers.h"
#include "game/ui/screens/base_screen.h"
#include "tests/game/client/effects/made_effects.h"
#include "tests/game/client/looks/studio.h"

namespace {

using SmallComponents = MadeEffects;
using engine::Vec3;

TEST_F(SmallComponents, ValuesOfAMaterialMoveWithTime) {
    auto& renderer = Make<engine::MeshRenderer>(
        R"({ "components": [{ "class": "MeshRenderer", "materials": [{ "asset": "Material", "shader": "Lit" }] },
        { "class": "UVScroll", "m_scrollAxis": [1, -1], "m_scrollSpeed": 600 },
        { "class": "MaterialTimingController", "m_mappings": [{ "m_speedMultiplier": -0.7 }] },
        { "class": "SetMaterialPropertyBlock", "m_renderer": "./", "m_colorProperties": [{ "propertyName": "_Color", "propertyColor": "#ff0000" }] },
        { "class": "ShaderAttributeTween", "m_renderer": "./", "m_attributeName": "_Ramp", "m_delay": 1, "StartValue": 2, "EndValue": 4 },
        { "class": "ShaderAttributeTween", "m_renderer": "./", "m_attributeName": "_Jump", "m_duration": 0, "EndValue": 4 }] })");
    Run(2);
    const engine::Material& own = *renderer.OwnMaterial();
    // Two seconds at 600 make 1200. Along x the offset has started again after 1000 and stands at
    // 200, while the negative one along y runs on to -1200.
    EXPECT_NEAR(own.MainTextureOffset().x, 200, 0.1f);
    EXPECT_NEAR(own.MainTextureOffset().y, -1200, 0.1f);
    // -0.7 times 2 seconds is -1.4, of which the fraction is kept with its sign.
    EXPECT_NEAR(own.GetFloat("_TimeX"), -0.4f, 0.01f);
    // One of the two seconds went into the delay, and the other has brought the value halfway from
    // 2 to 4.
    EXPECT_NEAR(own.GetFloat("_Ramp"), 3, 0.01f);
    // A duration of 0 must lead straight to the end value, with no division by it.
    EXPECT_EQ(own.GetFloat("_Jump"), 4);
    // The colour goes into the renderer's own values and not into a material.
    EXPECT_EQ(renderer.Values().GetColor("_Color"), (engine::Color{1, 0, 0, 1}));
    // The shared material may serve other renderers, so the animated values must stay out of it.
    EXPECT_FALSE(renderer.SharedMaterial()->Has("_Ramp"));
}

TEST_F(SmallComponents, AnImageGetsItsSheenAndScanlines) {
    auto& image = Make<engine::Image>(R"({ "components": [{ "class": "RectTransform" }, { "class": "Image" },
        { "class": "ApplySheen", "m_image": "./", "m_sheenTimer": 0.3 },
        { "class": "ScanlineController", "m_scanlineImage": "./", "m_scanlineScrollRate": 1.5, "m_scanlineVScale": 2 }] })");
    Run(1);
    EXPECT_EQ(image.RenderedMaterial()->GetFloat("_SheenTimer"), 0.3f);
    // A rate of 1.5 over one second gives 1.5, of which only the fraction is kept.
    EXPECT_NEAR(image.RenderedMaterial()->GetVector("_ScanlineControl").y, 0.5f, 0.01f);
    // The default material is common to all graphics without one of their own, so the sheen has to
    // go into a copy.
    EXPECT_FALSE(engine::Graphic::DefaultMaterial().Has("_SheenTimer"));
}

TEST_F(SmallComponents, ARandomRotatorTurnsRestsAndItsObjectGoesInTime) {
    // Each range has equal ends, which takes the chance out of it: a turn of 80 degrees at a speed
    // of 0.5, then 5 seconds of rest.
    const engine::Ref vane =
        Make<RandomTransformAxisRotator>(R"({ "components": [{ "class": "TimedDespawn", "duration": 3 },
        { "class": "RandomTransformAxisRotator", "m_rotationAxis": "YAxis", "m_transformToRotate": "./",
          "m_rotationMinMaxRange": { "rangeStart": 80, "rangeEnd": 80 }, "m_rotationSpeed": { "rangeStart": 0.5, "rangeEnd": 0.5 },
          "m_restTimeMinMaxRange": { "rangeStart": 5, "rangeEnd": 5 } }] })");
    Run(1);
    // The speed is a share of the whole turn per second and not degrees, so one second at 0.5
    // brings half of 80.
    EXPECT_NEAR(vane->transform().Rotation().EulerAngles().y, 40, 0.5f);
    Run(1.8f);
    // The turn was complete after 2 seconds. At 2.8 the vane is resting and must not have gone
    // further.
    EXPECT_NEAR(vane->transform().Rotation().EulerAngles().y, 80, 0.5f);
    Run(0.4f);
    // 3.2 seconds have passed, and the object was to last 3. The Ref turns empty when it goes.
    EXPECT_FALSE(vane);
}

TEST_F(SmallComponents, AWatcherLooksHighAndIsNotDistractedAtOnce) {
    auto& watcher = Make<LookAtWorldPosFromMessage>(R"({ "children": [{ "name": "Aim" }], "components": [
        { "class": "LookAtWorldPosFromMessage", "m_messageStringId": "Look", "m_lookAtPrimaryTransform": "./Aim" }] })");
    Run(0.1f);
    Messaging::Dispatch("Look", Vec3{5, 2, 7});
    Run(0.5f);
    // Comes half a second after the first target, too soon to be followed; otherwise Aim would
    // leave for x = -9.
    Messaging::Dispatch("Look", Vec3{-9, 20, 0});
    Run(1);
    // x and z are those of the first message, but the height is 10 and not the 2 that was sent.
    EXPECT_LT(Length(Part<engine::Transform>(watcher, "Aim").Position() - Vec3{5, 10, 7}), 0.01f);
}

TEST_F(SmallComponents, AProjectionZoomsInAndOutAndAnElementStaysLevel) {
    auto& zoom = Make<OffCenterProjection>(
        R"({ "rotation": [0, 20, 30], "components": [{ "class": "Camera" }, { "class": "OffCenterProjection" },
        { "class": "AlignRotationWithScreen" }] })");
    // First in, then out again, because returning to 1 shows that the effect can be undone.
    for (const float wanted : {1.5f, 1.0f}) {
        wanted > 1 ? zoom.EnableEffect() : zoom.DisableEffect();
        Run(5);
        // Called by hand, so that the check does not depend on a picture being drawn.
        zoom.OnBeforeRender();
        EXPECT_NEAR(zoom.GetComponent<engine::Camera>()->zoom, wanted, 0.01f);
    }
    // The scene starts with a roll of 30 degrees. A right axis without height means that the roll
    // is gone.
    EXPECT_NEAR(zoom.transform().Right().y, 0, 0.001f);
}

TEST_F(SmallComponents, AMultiMeshHidesInactiveAndMissingChildren) {
    auto& multi = Make<QM::MultiMesh>(R"({ "position": [9, 0, 0], "components": [{ "class": "MeshRenderer" },
        { "class": "QM.MultiMesh", "m_isBaked": true, "m_numMeshes": 3, "m_meshRenderer": "./",
          "m_childMeshes": [{ "m_transform": "./A", "m_renderer": "./A" }, { "m_transform": "./B" }] }],
        "children": [{ "name": "A", "position": [0, 2, 0], "components": [{ "class": "MeshRenderer" }] }, { "name": "B", "active": false }] })");
    multi.EnableMultiMesh(true);
    Run(0.1f);
    const auto& matrices = multi.GetMaterialPropertyBlock()->Find("_MultiMeshTransform")->matrices;
    // A lies 2 above its parent, which itself stands at x = 9. The point comes out at x = 1 and
    // not 10, so the matrices are relative to the parent.
    EXPECT_EQ(matrices.at(0).Point({1, 0, 0}), (Vec3{1, 2, 0}));
    // B is inactive, and the third of the three meshes has no entry at all. Both get a matrix that
    // sends every point to the origin, so that nothing of them can be seen.
    EXPECT_EQ(matrices.at(1).Point({1, 0, 0}), Vec3());
    EXPECT_EQ(matrices.at(2).Point({1, 0, 0}), Vec3());
    // The joint mesh now draws A, so A's own renderer must be off or it would be drawn twice.
    EXPECT_FALSE(Part<engine::MeshRenderer>(multi, "A").Enabled());
}

TEST_F(SmallComponents, ASpiralsPlanesCrossAndOneWithoutSegmentsIsEmpty) {
    auto& strip = Make<SpiralStrip>(
        R"({ "components": [{ "class": "SpiralMeshGen" }, { "class": "SpiralStrip", "m_numCrossedPlanes": 2, "m_width": 2 }] })");
    auto& generator = *strip.GetComponent<SpiralMeshGen>();
    engine::Mesh& mesh = generator.CreateMesh(strip);
    // Two planes of 202 vertices each, which is 101 pairs and so 100 segments. Each segment takes
    // 6 indices, hence 2 x 100 x 6 = 1200.
    ASSERT_EQ(mesh.vertices.size(), 404u);
    EXPECT_EQ(mesh.Triangles().size(), 1200u);
    // Vertices 200 and 402 open the last pair of each plane. Both lie at half the width of 2 from
    // the axis, a quarter turn apart, at the far end of the length of 10.
    EXPECT_LT(Length(mesh.vertices[200] - Vec3{1, 0, 10}), 0.001f);
    EXPECT_LT(Length(mesh.vertices[402] - Vec3{0, -1, 10}), 0.001f);

    QM::MeshPaintBatch batch;
    // Added with 3 before 1, so the order is wrong until the batch is sorted.
    for (const float z : {3.0f, 1.0f}) batch.AddInstance({{}, {0, 0, z}, {}}, mesh);
    batch.SortInstances(strip.transform(), {0, 0, 1});
    EXPECT_EQ(batch.m_numIndices, 2400);
    EXPECT_EQ(batch.m_instances.front().m_pos.z, 1);

    // Too short for even one segment. The mesh must then be empty, and SetMesh has to accept it
    // like any other.
    strip.m_length = 0.05f;
    engine::Mesh& empty = generator.CreateMesh(strip);
    EXPECT_TRUE(empty.vertices.empty());
    for (engine::Mesh* const shown : {&mesh, &empty}) {
        generator.SetMesh(*shown);
        EXPECT_EQ(strip.GetComponent<engine::MeshFilter>()->SharedMesh(), shown);
    }

    auto& turned = engine::SceneObject::New().AddComponent<SpiralMeshGen>();
    turned.transform().SetPosition({7, 0, 0});
    turned.transform().SetRotation(engine::Quat::AngleAxis(90, {0, 1, 0}));
    // The difference of two mapped points is the measure for a direction: the object's position of
    // 7 cancels out, and only its rotation is left.
    const Vec3 way = turned.PointToMeshSpace({0, 0, 2}, strip) - turned.PointToMeshSpace({}, strip);
    EXPECT_LT(Length(turned.DirectionToMeshSpace({0, 0, 2}, strip) - way), 1e-4f);
}

TEST_F(SmallComponents, CardMeshesLearnWhereTheirVerticesLie) {
    auto& art = Make<GenerateCardArtUVs>(
        R"({ "components": [{ "class": "RectTransform" }, { "class": "GenerateCardArtUVs" }, { "class": "GenerateCardRingUVs" }] })");
    engine::VertexStream stream;
    stream.AddQuad({-10, 0}, {10, 40}, {}, {0, 0.2f}, {1, 0.8f});
    art.ModifyMesh(stream);
    EXPECT_EQ(stream.Vertex(1).color, (engine::Color32{0, 255, 255, 255}));
    // uv1 carries the lowest and the highest v of the whole quad, so each vertex knows the range.
    EXPECT_EQ(stream.Vertex(1).uv1, (engine::Vec2{0.2f, 0.8f}));
    art.GetComponent<GenerateCardRingUVs>()->ModifyMesh(stream);
    // The quad is 20 wide and 40 high. Both axes are divided by half the longer side, so x is -10
    // / 20 = -0.5 and the ring keeps its proportions on a narrow card.
    EXPECT_EQ(stream.Vertex(1).uv1, (engine::Vec2{-0.5f, -1}));

    stream.Clear();
    stream.AddQuad({-10, 5}, {10, 5}, {}, {}, {});  // without height
    art.sceneObject().AddComponent<GenerateUV1FromXYExtents>().ModifyMesh(stream);
    // With no height to divide by, y must come out as 0 and not as the result of 0 / 0.
    EXPECT_EQ(stream.Vertex(2).uv1, (engine::Vec2{1, 0}));
}

TEST_F(SmallComponents, TheNearestProbeLightsASurfaceByItsNormal) {
    auto& renderer = Make<engine::MeshRenderer>(
        R"({ "components": [{ "class": "MeshRenderer" }, { "class": "LightProbes", "probes": [
        { "position": [9, 0, 0] }, { "coefficients": [[0.1, 0, 0], [0.114, 0, 2]] }] }] })");
    // Upwards the constant and the y term add up. Red is 0.1 + 0.114 = 0.214 in linear light,
    // which is about 0.5 in sRGB, and blue is cut from 2 to 1. The probe at x = 9 has no
    // coefficients, so a wrong choice of probe would show.
    EXPECT_LT(Length(LightProbeUtil::SampleLightProbesUp({}, &renderer) - Vec3{0.5f, 0, 1}), 0.01f);
    // Downwards the y term is subtracted. Red would be -0.014 and blue -2, and both are held at 0.
    EXPECT_EQ(LightProbeUtil::SampleLightProbes({}, &renderer, {0, -1, 0}), Vec3());
    // Without a renderer there is no probe to ask, and the answer is plain white.
    EXPECT_EQ(LightProbeUtil::SampleLightProbesUp({}, nullptr), (Vec3{1, 1, 1}));
}

TEST_F(SmallComponents, AnEmitterIsScaledFromItsAuthoredWidthEachTime) {
    auto& emitter =
        Make<engine::ParticleSystem>(R"({ "place": { "size": [300, 10] }, "components": [{ "class": "ParticleSystem" },
        { "class": "ParticleEmitterObjectScaler", "m_objectScaler": "./", "m_objectDefaultWidth": 200 }] })");
    // A width of 300 over the authored 200 gives 1.5. The second round shows that the scale is
    // worked out from the authored value, since scaling the last result again would give 2.25.
    for (int time = 0; time < 2; ++time) {
        emitter.sceneObject().SetActive(true);
        Run(0.2f);
        EXPECT_FLOAT_EQ(emitter.shape.scale.x, 1.5f);
        emitter.sceneObject().SetActive(false);
    }
}

TEST_F(SmallComponents, PrimeTimeParticlesComeWithTheirOffer) {
    struct PrimeTime : CurrentOffers {
        bool HasPrimeTimeOffer() const override { return true; }
    } offers;
    auto& particles = Make<engine::ParticleSystem>(
        R"({ "children": [{ "name": "Sparks", "components": [{ "class": "ParticleSystem" }] }],
        "components": [{ "class": "ParticleGroupVisibilityToggler", "m_turnOnDuringPrimeTimeOnly": true }] })");
    EXPECT_FALSE(particles.IsActiveAndEnabled());
    CurrentOffers::Set(&offers);
    // The offers are in place before the message goes out, because it makes the toggler look at
    // them again.
    Messaging::Dispatch(Messages::OnOffersRefreshed);
    EXPECT_TRUE(particles.IsPlaying());
    CurrentOffers::Set(nullptr);
}

// A screen with nothing of its own but a type name, by which the manifest and the togglers can
// refer to it.
class Market : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<Market>& type) { type.Class<BaseScreen>("Market"); }
};

TEST_F(SmallComponents, AScreensParticlesComeAndGoWithIt) {
    // Has to come before the scene is made, since the manifest names the type only by a string.
    engine::TypeRegistry::Add<Market>();
    Write("manifest", R"({ "asset": "ScreenManifest", "m_mappings": [
        { "m_sceneAsset": { "m_scenePath": "Market", "m_screenType": "Market" } }] })");
    auto& sparks = Make<engine::ParticleSystem>(
        R"({ "components": [{ "class": "ScreenManager", "m_screenManifest": "manifest" }], "children": [
        { "name": "Always", "components": [{ "class": "ParticleGroupVisibilityToggler", "m_screenName": "Market", "m_particleCamera": "*/Eye" }],
          "children": [{ "name": "Sparks", "components": [{ "class": "ParticleSystem" }] }] },
        { "name": "With an offer", "components": [{ "class": "ParticleGroupVisibilityToggler", "m_screenName": "Market", "m_turnOnDuringPrimeTimeOnly": true }],
          "children": [{ "name": "Flames", "components": [{ "class": "ParticleSystem" }] }] },
        { "name": "Eye", "components": [{ "class": "Camera" }] }] })");
    // Make answered the sparks, which lie two levels deep, so the toggler's object and the page
    // are reached from below.
    engine::SceneObject& always = *sparks.sceneObject().Parent();
    const engine::SceneObject& page = *always.Parent();
    BaseScreen& market = engine::SceneObject::New("Market").AddComponent<Market>();
    BaseScreen& other = engine::SceneObject::New("Other").AddComponent<BaseScreen>();
    // Messages about the other screen must change nothing: its showing does not start the sparks,
    // and its hiding does not stop them.
    const struct {
        const QM::Message<BaseScreen*>& message;
        BaseScreen& screen;
        bool isSeen;
    } steps[] = {{Messages::OnScrnShowStart, other, false},
                 {Messages::OnScrnShowStart, market, true},
                 {Messages::OnScrnHideCompl, other, true},
                 {Messages::OnScrnHideCompl, market, false}};
    for (const auto& [message, screen, isSeen] : steps) {
        Messaging::Dispatch(message, &screen);
        EXPECT_EQ(sparks.IsPlaying(), isSeen) << screen.Name();
        // The toggler's particle camera has to be on exactly as long as there are particles for it
        // to draw.
        EXPECT_EQ(page.FindChild("Eye")->IsActive(), isSeen) << screen.Name();
        EXPECT_FALSE(page.FindChild("With an offer/Flames")->IsActive()) << "there is none";
    }
    // With the toggler's own object switched off, even the message of the right screen must not
    // bring the sparks back.
    always.SetActive(false);
    Messaging::Dispatch(Messages::OnScrnShowStart, &market);
    EXPECT_FALSE(sparks.sceneObject().IsActive());
}

TEST_F(SmallComponents, TheMenusSceneBlursAndItsCoverFadesInAwayFromTheHomePage) {
    auto& pages = Make<engine::PagedView>(
        R"({ "place": { "size": [100, 100] }, "components": [{ "class": "Canvas" }, { "class": "PostFXManager" }], "children": [
        { "name": "Pages", "place": { "size": [100, 100] }, "components": [{ "class": "PagedView", "content": "*/Row" }, { "class": "ScrollTransitionController" },
            { "class": "CanvasGroup" }, { "class": "AnimateAlphaOnScroll" }, { "class": "FrontEndScreenBlur", "m_postFXManager": "./" }],
          "children": [{ "name": "Row", "place": "fill", "children": [
            { "name": "A", "place": "fill" }, { "name": "B", "place": "fill" }, { "name": "C", "place": "fill" }] }] }] })");
    const auto& effects = *pages.sceneObject().GetComponentAbove<PostFXManager>();
    // Page 2 has neither cover nor blur, page 1 has both, and on page 0 the cover stays while the
    // blur is dropped.
    for (const auto& [page, alpha, blur] :
         {std::tuple(2, 0, 0), {1, 1, 1}, {0, 1, 0}}) {  // from page 0 no scene is seen
        pages.GoToPage(page, true);
        Run(0.2f);
        EXPECT_EQ(pages.GetComponent<engine::CanvasGroup>()->Alpha(), alpha) << page;
        EXPECT_EQ(effects.BlurOverride(), blur) << page;
    }
}

TEST_F(SmallComponents, TheViewLearnsWhereAFreeCameraMayBe) {
    struct Told : MatchView {
        void SetFreeCameraFadeSettings(const std::vector<engine::Collider*>& area, float) override { allowed = area; }
        std::vector<engine::Collider*> allowed;
    } view;
    MatchView::Set(&view);
    Make<FreeCameraFadeToBlack>(
        R"({ "components": [{ "class": "BoxCollider" }, { "class": "SphereCollider" }, { "class": "FreeCameraFadeToBlack" }] })")
        .UpdateAllowedArea();
    // Both shapes count, the sphere as well as the box.
    EXPECT_EQ(view.allowed.size(), 2u);
    // The view is a local object, so it must not stay registered after the test.
    MatchView::Set(nullptr);
}

TEST_F(SmallComponents, OnlyListedModelsCastShadowsAndAQueueIsSetOnTheAsset) {
    // Written as an asset so that A's renderer and ForceSetRenderQueue name the same material. The
    // queue read through A then proves that the asset itself was changed and not a copy.
    Write("late", R"({ "asset": "Material", "shader": "Lit" })");
    auto& setup = Make<ShadowSetup>(R"({ "components": [{ "class": "ShadowSetup", "m_permittedShadowCasters": ["./A"] },
        { "class": "ForceSetRenderQueue", "m_materials": ["late"], "m_renderQueue": 3100 }], "children": [
        { "name": "A", "components": [{ "class": "MeshRenderer", "materials": ["late"] }] }, { "name": "B", "components": [{ "class": "MeshRenderer" }] }] })");
    EXPECT_TRUE(Part<engine::Renderer>(setup, "A").CastsShadows());
    // Being on the list lets A cast shadows, but not receive them.
    EXPECT_FALSE(Part<engine::Renderer>(setup, "A").ReceivesShadows());
    EXPECT_FALSE(Part<engine::Renderer>(setup, "B").CastsShadows());
    EXPECT_EQ(Part<engine::Renderer>(setup, "A").SharedMaterial()->RenderQueue(), 3100);
}

using ScreenGrab = Studio;

TEST_F(ScreenGrab, HazeShowsTheSolidThingsBehindIt) {
    engine::Material& red = engine::Material::New("Unlit");
    red.SetMainColor({1, 0, 0, 1});
    Square(red, {0, 0, 5});
    // The haze lies at 4, in front of the red square at 5. The middle pixel can be pure red only
    // if the haze shows what was drawn behind it.
    Square(engine::Material::New("Haze"), {0, 0, 4});
    camera->sceneObject().AddComponent<GrabScreenCameraEffect>();
    engine::Loop::RunFrame(0.1);
    EXPECT_EQ(engine::Window::TakePicture().At(c_pixels / 2, c_pixels / 2), (engine::Color32{255, 0, 0, 255}));
}

}  // namespace
