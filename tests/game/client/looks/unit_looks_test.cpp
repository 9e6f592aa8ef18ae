#include <gmock/gmock.h>

#include "engine/shown/models/renderer.h"
#include "engine/time/loop.h"
#include "game/camera/looks/arena_looks.h"
#include "game/camera/looks/decal_manager.h"
#include "game/camera/looks/looks_check.h"
#include "game/camera/looks/material_fx_manager.h"
#include "game/units/health/lockstep_attackable.h"
#include "tests/game/client/match/card_field.h"

namespace {

template <class T>
T& FromContent(std::string_view path) {
    return *engine::Ref<T>(dynamic_cast<T*>(engine::Content::Load(path)));
}

engine::MeshRenderer& BodyOf(const UnitBase& unit) {
    return *unit.sceneObject().FindChild("Model/Body")->GetComponent<engine::MeshRenderer>();
}

const engine::Material& SideOf(const UnitBase& unit) {
    return *BodyOf(unit).DrawnMaterials().at(1);
}

struct ResetsAtItsEnd {
    ~ResetsAtItsEnd() { engine::ResetProcess(); }
};

class UnitLooks : public testing::Test {
protected:
    UnitLooks() { engine::Instantiate(FromContent<engine::SceneObject>("looks/battle")); }

    static MaterialFXManager& EffectsOf(const UnitBase& unit) { return *unit.GetComponent<MaterialFXManager>(); }
    static engine::Mesh& Blobs() {
        return *BlobShadowManager::Instance()->GetComponent<engine::MeshFilter>()->SharedMesh();
    }
    void Wait(float seconds) { field.RunFrames(static_cast<int>(std::lround(seconds * 30))); }

    ResetsAtItsEnd process;
    CardField field{"A"};
    const TeamColors& colors = FromContent<TeamColors>("match/colours_ally");
};

TEST_F(UnitLooks, AUnitAppearsAndDissolvesAsItDies) {
    UnitBase& unit = field.Friend("uFootman", 0, 0);
    const engine::Ref<const engine::Material> side = SideOf(unit);
    EXPECT_TRUE(side->IsKeywordEnabled("ENABLE_DISSOLVE"));
    EXPECT_EQ(side->GetFloat("_DissolveAmount"), 1);
    Wait(0.3f);
    EXPECT_NEAR(side->GetFloat("_DissolveAmount"), 0.45f, 0.2f);
    Wait(0.5f);
    EXPECT_FALSE(side->IsKeywordEnabled("ENABLE_DISSOLVE"));

    const EntityHandle life = unit;
    LockstepAttackable::Of(unit)->ApplyAttack(AttackInfo(nullptr, Fixed(9999), HitFXStyle::None));
    ASSERT_TRUE(field.Until([&] { return !life; }));
    EXPECT_TRUE(side->IsKeywordEnabled("ENABLE_DISSOLVE"));
    EXPECT_GE(side->GetFloat("_DissolveAmount"), 1) << "nothing is left when it leaves";
    EXPECT_EQ(side->GetTexture("_DissolveGradient")->Name(), "dissolve_edge");
}

TEST_F(UnitLooks, AUnitThatTheOtherSideUsesAgainShowsNothingOld) {
    UnitBase &unit = field.Friend("uFootman", 0, 0), &comrade = field.Friend("uFootman", 5, 0);
    Wait(1);
    EffectsOf(unit).TriggerFlash(HitFXStyle::Heavy, colors);
    EffectsOf(unit).SetFrozen(FreezeStyle::Ice);
    EffectsOf(unit).SetEmissive({1, 0, 0, 1});
    EXPECT_FALSE(SideOf(comrade).IsKeywordEnabled("ENABLE_HITFLASH"));
    EXPECT_EQ(SideOf(unit).Name(), "side_ally");
    unit.Destroy();
    Wait(0.04f);

    int spawned = 0;
    while (&field.Foe(spawned, 9) != &unit) ASSERT_LT(++spawned, 20);
    Wait(0.1f);
    const engine::Material& side = SideOf(unit);
    EXPECT_EQ(side.Name(), "side_enemy");
    EXPECT_FALSE(side.IsKeywordEnabled("ENABLE_HITFLASH") || side.IsKeywordEnabled("ENABLE_FREEZE_FX"));
    EXPECT_FALSE(side.Has("_EmissiveColour") || side.Has("_FreezeLerp"));
    Wait(1);
    EXPECT_FALSE(side.IsKeywordEnabled("ENABLE_DISSOLVE")) << "it is revealed a second time";
}

TEST_F(UnitLooks, AWeakerFlashLeavesAStrongerOneAlone) {
    UnitBase& unit = field.Friend("uFootman", 0, 0);
    const engine::Color heavy = colors.GetHitFlashStyle(HitFXStyle::Heavy)->m_hitFlashColor;
    EffectsOf(unit).TriggerFlash(HitFXStyle::None, colors);
    EXPECT_FALSE(SideOf(unit).IsKeywordEnabled("ENABLE_HITFLASH"));
    for (const HitFXStyle style : {HitFXStyle::Rapid, HitFXStyle::Heavy, HitFXStyle::Normal}) {
        EffectsOf(unit).TriggerFlash(style, colors);
    }
    Wait(0.04f);
    EXPECT_EQ(SideOf(unit).GetColor("_HitFlashColour"), heavy);
    EXPECT_GT(SideOf(unit).GetFloat("_HitFlashAmount"), 0.5f);
    Wait(0.5f);
    EXPECT_FALSE(SideOf(unit).IsKeywordEnabled("ENABLE_HITFLASH"));
    EXPECT_EQ(SideOf(unit).GetFloat("_HitFlashAmount"), 0) << "the next frost would show it again";
}

TEST_F(UnitLooks, FrostComesFastGoesSlowlyAndReturnsFromWhereItWas) {
    UnitBase& unit = field.Friend("uFootman", 0, 0);
    const engine::Material& side = SideOf(unit);
    const struct {
        FreezeStyle style;
        float seconds, strength, scrollRate;
    } steps[] = {{FreezeStyle::Ice, 0.1f, 0.5f, 4},
                 {FreezeStyle::Stun, 0.2f, 1, 2},
                 {FreezeStyle::None, 0.3f, 0.4f, 2},
                 {FreezeStyle::Fear, 0.1f, 0.9f, -12}};
    for (const auto& step : steps) {
        EffectsOf(unit).SetFrozen(step.style);
        Wait(step.seconds);
        EXPECT_NEAR(side.GetFloat("_FreezeLerp"), step.strength, 0.01f);
        EXPECT_EQ(side.GetFloat("_FreezeScrollRate"), step.scrollRate);
    }
    EffectsOf(unit).SetFrozen(FreezeStyle::None);
    Wait(0.5f);
    EXPECT_FALSE(side.IsKeywordEnabled("ENABLE_FREEZE_FX"));
    EXPECT_EQ(side.GetFloat("_FreezeLerp"), 0) << "the next flash would show it again";
}

TEST_F(UnitLooks, WhatTakesNoTimeIsOverAtOnce) {
    UnitBase& unit = field.Friend("uFootman", 0, 0);
    Wait(1);
    EffectsOf(unit).StartDissolve(0);
    engine::Loop::RunFrame(0);
    EXPECT_EQ(SideOf(unit).GetFloat("_DissolveAmount"), 1);
    EffectsOf(unit).StartDissolve(5);
    Wait(0.1f);
    EXPECT_EQ(SideOf(unit).GetFloat("_DissolveAmount"), 1) << "a second dissolve doesn't start";
}

TEST_F(UnitLooks, ABlobSurvivesAStallFollowsItsUnitAndFadesWhereItFell) {
    UnitBase& unit = field.Friend("uFootman", 3, 0);
    engine::Loop::RunFrame(0);
    Wait(1.1f);
    const auto middle = [] { return (Blobs().vertices[0] + Blobs().vertices[2]) / 2; };
    EXPECT_EQ(Blobs().colors[0].a, 255);
    EXPECT_LT(Length(middle() - unit.transform().Position()), 0.01f);

    const engine::Vec3 fell = middle();
    LockstepAttackable::Of(unit)->ApplyAttack(AttackInfo(nullptr, Fixed(9999), HitFXStyle::None));
    Wait(0.2f);
    EXPECT_NEAR(Blobs().colors[0].a, 153, 2);
    EXPECT_EQ(middle(), fell);
    Wait(0.4f);
    EXPECT_FALSE(BlobShadowManager::Instance()->GetComponent<engine::MeshRenderer>()->Enabled());
}

TEST_F(UnitLooks, TheMeshOfTheBlobsGrowsAndShrinksInSteps) {
    UnitBase& unit = field.General();
    for (const auto& [blobs, capacity] :
         {std::pair{1, 16u}, {17, 32u}, {10, 32u}, {100, 100u}, {36, 100u}, {35, 51u}}) {
        BlobShadowManager::Instance()->Clear();
        for (int i = 0; i < blobs; ++i) BlobShadowManager::Instance()->AllocBlobShadow(unit, 0, 1, 1);
        Wait(0.04f);
        EXPECT_EQ(Blobs().vertices.size(), 4 * capacity) << blobs;
    }
}

TEST(UnwatchedUnits, CopyNoMaterial) {
    const ResetsAtItsEnd process;
    CardField field("A");
    const UnitBase& unit = field.Foe(0, 0);
    field.RunFrames(30);
    EXPECT_EQ(BodyOf(unit).DrawnMaterials(), BodyOf(unit).SharedMaterials());
}

TEST_F(UnitLooks, TheCheckNamesDecalsThatAreMissingAndUnitsThatStayInvisible) {
    EXPECT_TRUE(CheckUnitLooks().empty());
    engine::Resources::Load<QM::DecalManager>("Prefabs/DecalManager")->DecalTypes.clear();
    const_cast<AnimationSet*>(field.Foe(0, 0).FindAnimationSet("Spawn"))->Timelines[0].TimeLineData.clear();
    using testing::ContainsRegex;
    EXPECT_THAT(CheckUnitLooks(),
                testing::IsSupersetOf({ContainsRegex("uFootman.*no decal"), ContainsRegex("uFootman.*no Reveal")}));
}

}  // namespace
