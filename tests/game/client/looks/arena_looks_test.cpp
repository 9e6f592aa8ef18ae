/*
 * Checks the arena's lighting and its decals through what they leave behind: global shader values,
 * shader keywords and the decal mesh. The tests add components to objects of their own, run the
 * loop by hand with chosen time steps, and read the results after a frame. The fixture loads the
 * battle looks that the effects work with, and resets the process afterwards, so that global
 * values don't leak into the next test. Decals builds on the same fixture and adds a plane with a
 * collider for the decals to lie on.
 */
#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/shown/bodies/mesh_collider.h"
#include "engine/shown/models/renderer.h"
#include "engine/time/loop.h"
#include "game/camera/looks/decal_plane.h"
#include "game/camera/looks/environment_modifier.h"
#include "game/camera/looks/point_light.h"
#include "game/client/game_types.h"

namespace {

using engine::GlobalShaderValues;
using engine::IsGlobalKeywordEnabled;
using engine::Loop;
using engine::SceneObject;
using engine::Vec4;

class ArenaLight : public testing::Test {
protected:
    ArenaLight() {
        RegisterGameTypes();
        engine::Content::Open();
        looks = engine::Instantiate(*dynamic_cast<SceneObject*>(engine::Content::Load("looks/battle")));
    }
    ~ArenaLight() override { engine::ResetProcess(); }

    template <class T>
    static T& Add() {
        // Every component gets an object of its own, so a test can move or destroy one without
        // touching the others.
        return SceneObject::New().AddComponent<T>();
    }
    static Vec4 Global(engine::NameHash name) { return GlobalShaderValues().GetVector(name); }

    engine::Ref<SceneObject> looks;
};

TEST_F(ArenaLight, EffectsPullTheSunByTheirBlendsAndItReturnsInHalfASecond) {
    auto& sun = Add<engine::Light>();
    sun.intensity = 0.5f;
    Add<EnvironmentModifier>().m_mainDirectionalLight = sun;
    Loop::RunFrame(0.1);
    // The intensity of 0.5 has moved into the colour, and the intensity itself now reads 1.
    EXPECT_EQ(sun.color.r, 0.5f);
    EXPECT_EQ(sun.intensity, 1);
    EXPECT_EQ(Global("_VideoFeedTint"), (Vec4{1, 1, 1, 2}));

    auto &red = Add<EnvironmentLightingEffect>(), &blue = Add<EnvironmentLightingEffect>();
    red.m_targetColor = {1, 0, 0, 1};
    red.m_blend = 0.5f;
    blue.m_targetColor = {0, 0, 1, 1};
    Loop::RunFrame(0);
    // Blue keeps its default blend. The numbers are those of blends 0.5 and 1: red gets 0.5 / 1.5
    // and blue 1 / 1.5. The frame lasts 0 seconds, so the pull needs no time.
    EXPECT_NEAR(sun.color.r, 1 / 3.0f, 1e-5f);
    EXPECT_NEAR(sun.color.b, 2 / 3.0f, 1e-5f);
    EXPECT_NEAR(Global("_CharacterLightColor").y, 0.5f, 1e-5f) << "figures get half of it";

    red.SetEnabled(false);
    blue.SetEnabled(false);
    // Three quarters of a second is more than the return takes. The comparison is exact, so the
    // colour has to arrive and not just come near.
    for (int frame = 0; frame < 3; ++frame) Loop::RunFrame(0.25);
    EXPECT_EQ(sun.color.g, 0.5f);
}

TEST_F(ArenaLight, FogWithoutDepthIsAWallAndEndsWithItsArena) {
    auto& environment = Add<EnvironmentModifier>();
    // The fog now has a depth of 0, and dividing by that would give an infinite parameter.
    environment.m_fogEnd = environment.m_fogStart;
    environment.m_characterLightIntensity = 3;
    Loop::RunFrame(0.1);
    EXPECT_TRUE(IsGlobalKeywordEnabled("QM_VERTEXFOG"));
    EXPECT_TRUE(std::isfinite(Global("_FogParams").y));
    // Destroyed at once and checked without another frame, so the clean-up has to happen in the
    // destruction itself.
    engine::DestroyNow(&environment.sceneObject());
    EXPECT_FALSE(IsGlobalKeywordEnabled("QM_VERTEXFOG"));
    EXPECT_FALSE(GlobalShaderValues().Has("_CharacterLightColor"));
}

TEST_F(ArenaLight, TheLastFourLightsShineAndOthersMoveUp) {
    std::vector<QM::PointLight*> lights;
    for (int i = 1; i <= 5; ++i) {
        lights.push_back(&Add<QM::PointLight>());
        lights.back()->transform().SetPosition({static_cast<float>(i), 0, 0});
        lights.back()->m_attenuation = i == 5 ? 30 : 0;
        // A frame after each light fixes their order, and x tells them apart: the newest comes
        // first, and the light at 1 finds no place among the four.
        Loop::RunFrame(0.1);
    }
    EXPECT_EQ(Global("_VtxLightPosX"), (Vec4{5, 4, 3, 2}));
    // The second place holds the light at 4, whose attenuation is 0. Its value must be finite all
    // the same.
    EXPECT_TRUE(std::isfinite(Global("_VtxLightAttenSq").y));
    EXPECT_EQ(QM::LightManager::GetVeryRoughAmbientBoost(), (engine::Color{1, 1, 1, 1}));
    // This is the light at x = 4. Those behind it move up, and the light at 1 gets the last place.
    lights[3]->SetEnabled(false);
    Loop::RunFrame(0.1);
    EXPECT_EQ(Global("_VtxLightPosX"), (Vec4{5, 3, 2, 1}));

    for (QM::PointLight* light : lights) light->SetEnabled(false);
    Loop::RunFrame(0.1);
    // Places without a light are parked at a height of 1000. The keyword outlives the last light
    // by one frame, hence the second frame below.
    EXPECT_EQ(Global("_VtxLightPosY"), (Vec4{1000, 1000, 1000, 1000}));
    EXPECT_TRUE(IsGlobalKeywordEnabled("QM_VERTEXLIT"));
    Loop::RunFrame(0.1);
    EXPECT_FALSE(IsGlobalKeywordEnabled("QM_VERTEXLIT"));
}

TEST_F(ArenaLight, AFlashFollowsItsCurveOnceForEachUseAndNoLightOutlastsTheManager) {
    auto& flash = Add<QM::PointLightFlash>();
    flash.m_intensityOverLifetime = engine::Curve::Linear(0, 4, 1, 0);
    flash.c_maxIntensity = 2.5f;
    for (int use = 0; use < 2; ++use) {
        flash.OnAllocFromPool();
        // The numbers fit a curve read at its quarters: 3, 2, 1 and 0, capped at 2.5 and then
        // doubled, give 5, 4, 2 and 0. The second use must give the same, so the allocation has to
        // start the curve afresh and enable the flash again.
        for (const float light : {5, 4, 2, 0}) {
            Loop::RunFrame(0.125);
            EXPECT_EQ(Global("_VtxLightCol0").x, light);
        }
        EXPECT_FALSE(flash.Enabled());
    }
    // A third use, so that a flash is still burning when the looks are destroyed with the manager.
    flash.OnAllocFromPool();
    Loop::RunFrame(0.1);
    engine::DestroyNow(looks.Get());
    EXPECT_FALSE(IsGlobalKeywordEnabled("QM_VERTEXLIT"));
}

class Decals : public ArenaLight {
protected:
    Decals() {
        plane.sceneObject().AddComponent<engine::MeshCollider>().mesh =
            dynamic_cast<engine::Mesh*>(engine::Content::Load("arenas/crossing/decal_surface"));
        QM::DecalManager::Instance()->Init(&plane);
        Loop::RunFrame(0);
    }
    static void Spawn(const char* type, engine::Vec3 place) {
        QM::DecalManager::Instance()->SpawnDecal(type, place, {0, 1, 0}, 1.0f);
    }
    const std::vector<QM::DecalInstance>& Shown() {
        // This is the live list, so its size changes as frames are run.
        return plane.GetInstanceList(QM::DecalManager::Instance()->DecalTypes[0].Mtl).m_Instances;
    }
    const engine::Mesh& Mesh() const { return *plane.GetComponent<engine::MeshFilter>()->SharedMesh(); }

    // Initialised after the base class has registered the game types and before the constructor's
    // body uses it.
    QM::DecalPlane& plane = Add<QM::DecalPlane>();
};

// Of the four, the first has an unknown type, the second hangs 4 above the plane, the third sticks
// out over the edge, and the last one fits.
TEST_F(Decals, OnlyKnownOnesThatLieWhollyOnThePlaneAppear) {
    Spawn("Glitter", {});
    Spawn("Ashes", {0, 4, 0});
    Spawn("Ashes", {23.8f, 0, 0});
    Spawn("Ashes", {5, 0, 5});
    for (int frame = 0; frame < 4; ++frame) Loop::RunFrame(0.25);
    ASSERT_EQ(Shown().size(), 1u);
    // Vertices 0 and 2 are opposite corners, so their mean is the middle of the decal.
    EXPECT_LT(Length((Mesh().vertices[0] + Mesh().vertices[2]) / 2 - engine::Vec3{5, 0, 5}), 0.001f);
    // The decal appears in the first of four frames and ages in the other three: 3 * 0.25. A
    // refused one that took up a frame of its own would make this less.
    EXPECT_EQ(Mesh().uv2[0].y, 0.75f) << "the one that hung in the air never waited in line";
    EXPECT_FALSE(engine::FirstHit({{0, 1, 0}, {0, -1, 0}})) << "the plane is in no other ray's way";
}

TEST_F(Decals, TheyComeOneAFrameAndGoInTheirOwnTime) {
    for (int i = 0; i < 65; ++i) Spawn("Ashes", {});
    // Frames of 0 seconds let the queue empty while no decal ages.
    for (std::size_t frame = 1; frame <= 65; ++frame) {
        Loop::RunFrame(0);
        ASSERT_EQ(Shown().size(), frame);
    }
    for (const QM::DecalInstance& decal : Shown()) {
        // Sizes vary by a fifth around 2.4 and lifetimes by a quarter around 7. The extra
        // thousandth leaves room for rounding.
        EXPECT_NEAR(Length(decal.avCorners[1] - decal.avCorners[0]), 2.4f, 2.4f * 0.201f);
        EXPECT_NEAR(decal.despawnTime, 7, 7 * 0.251f);
    }
    while (!Shown().empty()) {
        // The mesh has room for 64 decals of four vertices, or for 128 once there are 64 or more.
        // It shrinks again when the count falls to 63.
        EXPECT_EQ(Mesh().vertices.size(), Shown().size() < 64 ? 4u * 64 : 4u * 128);
        Loop::RunFrame(0.05);
    }
}

}  // namespace
