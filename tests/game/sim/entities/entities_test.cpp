#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "engine/base/reset.h"
#include "engine/content/content.h"
#include "engine/device/data_folder.h"
#include "engine/fixed/lock_step_entity_hash.h"
#include "game/sim/entities/interpolation.h"
#include "game/sim/entities/lockstep_animation.h"
#include "game/sim/entities/path_finder.h"
#include "game/sim/sim_types.h"
#include "tests/game/sim/test_match.h"

using testing::ElementsAre;

namespace {

class EntitiesTest : public testing::Test {
protected:
    ~EntitiesTest() override { engine::ResetProcess(); }
    TestMatch match;
};

TEST_F(EntitiesTest, IdsCountUpAcrossAllPlayers) {
    match.Start();
    EXPECT_EQ(match.Spawn(*match.idlerTemplate).EntityId(), 1);

    TestEntity& deck = match.Spawn(*match.idlerTemplate);
    deck.SetPlayer(&match.remote);
    const TestEntity& unit = match.Spawn(*match.idlerTemplate, 1, 1, &deck);
    EXPECT_EQ(unit.EntityId(), 200000 + 3) << "the second player's offset and the common counter";
    EXPECT_EQ(unit.Player(), &match.remote);
}

TEST_F(EntitiesTest, WhatIsSpawnedDuringAFrameIsSteppedOnceInIt) {
    match.Start();
    match.Spawn(*match.idlerTemplate);
    TestEntity* child = nullptr;
    std::size_t listedDuringTheStep = 0;
    TestEntity::onStep = [&](TestEntity& parent) {
        if (child) return;
        child = &match.Spawn(*match.idlerTemplate, 2, 2, &parent);
        listedDuringTheStep = match.Entities().GetEntities().size();
    };
    match.RunFrames(1);
    EXPECT_EQ(listedDuringTheStep, 1u);
    EXPECT_EQ(match.Entities().GetEntities().size(), 2u);
    EXPECT_EQ(child->steps, 1);
}

TEST_F(EntitiesTest, TheMarkedLeaveAtTheEndOfAFrame) {
    match.Start();
    TestEntity& first = match.Spawn(*match.idlerTemplate);
    TestEntity& second = match.Spawn(*match.idlerTemplate);
    TestEntity::onStep = [&](TestEntity& stepped) {
        if (&stepped != &first) return;
        first.Destroy();
        second.Destroy();
    };
    match.RunFrames(1);
    EXPECT_TRUE(match.Entities().GetEntities().empty());
    EXPECT_EQ(second.steps, 0) << "marked before its own step";
}

TEST_F(EntitiesTest, AHandleEndsWithTheLifeThatItRemembers) {
    match.Start();
    TestEntity& entity = match.Spawn(*match.idlerTemplate);
    const EntityHandle handle = entity;
    const LockstepEntityReference* reference = entity.Ref();
    entity.Destroy();
    EXPECT_TRUE(handle) << "until the end of the frame";
    match.RunFrames(1);
    EXPECT_FALSE(handle);
    EXPECT_FALSE(reference->IsValid());

    TestEntity& reused = match.Spawn(*match.idlerTemplate);
    ASSERT_EQ(&reused, &entity) << "the pool gives the same instance back";
    EXPECT_TRUE(reference->IsValid());
    EXPECT_FALSE(handle);
}

TEST_F(EntitiesTest, TwoClientsWhoseUnitsHeadElsewhereDiffer) {
    match.Start();
    TestEntity& walker = match.Spawn(*match.idlerTemplate);
    TestEntity& target = match.Spawn(*match.idlerTemplate, 3, 4);
    PathFinder way;
    way.Init(walker, true);
    std::set<std::int32_t> seen;
    const auto isNew = [&] {
        LockStepEntityHash sum;
        way.CalcHashForSyncCheck(sum);
        return seen.insert(sum.OverallHash()).second;
    };
    EXPECT_TRUE(isNew());
    EXPECT_FALSE(isNew());
    way.SetDestination(target.Position.Current());
    EXPECT_TRUE(isNew()) << "to a place";
    way.SetDestination(&target);
    EXPECT_TRUE(isNew()) << "to whoever stands there";
    target.Position.SetCurrent(FixedVec3(Fixed(5), Fixed(), Fixed(4)));
    EXPECT_TRUE(isNew()) << "who has moved";
    way.SetSampleOffset(FixedVec2(Fixed(2), Fixed()));
    EXPECT_TRUE(isNew()) << "in another place of the formation";
}

TEST_F(EntitiesTest, WhoeverLeavesTheArenaIsRemoved) {
    match.Start();
    TestEntity& entity = match.Spawn(*match.idlerTemplate);
    entity.Position.SetCurrent(FixedVec3(Fixed::CreateFromInt(500), Fixed(), Fixed()));
    entity.UpdateCurrentlyOccupiedTile();
    match.RunFrames(1);
    EXPECT_TRUE(match.Entities().GetEntities().empty());
}

// --- Queries

class Target : public EntityHealth {
public:
    static void Describe(engine::TypeBuilder<Target>& type) { type.Class<EntityHealth>("Target"); }
    Target() { AttackableRadius = Fixed::One; }
};

TEST_F(EntitiesTest, ARadiusIsTouchedCentredOrHoldsAllOfABody) {
    match.Start();
    engine::ObjectLife::AddTemplateComponent(*match.idlerTemplate, engine::TypeInfo::Of<Target>());
    const TestEntity& near = match.Spawn(*match.idlerTemplate, 4, 0);
    const TestEntity& middle = match.Spawn(*match.idlerTemplate, 5, 0);
    const TestEntity& far = match.Spawn(*match.idlerTemplate, 6, 0);
    TestEntity& dead = match.Spawn(*match.idlerTemplate, 1, 0);
    dead.Attackable()->IsDead = true;

    const auto found = [&](RadiusCheckType check) {
        LockstepEntityManager::RadiusQuery query;
        query.searchRangeOuter = Fixed::CreateFromInt(5);
        query.checkType = check;
        std::vector<LockstepEntity*> results;
        match.Entities().GetAllAttackablesInsideRadius(query, results);
        return results;
    };
    EXPECT_THAT(found(RadiusCheckType::Inside), ElementsAre(&near));
    EXPECT_THAT(found(RadiusCheckType::Centre), ElementsAre(&near, &middle));
    EXPECT_THAT(found(RadiusCheckType::Touching), ElementsAre(&near, &middle, &far));
}

class Body : public EntityCollider {
public:
    static void Describe(engine::TypeBuilder<Body>& type) { type.Class<EntityCollider>("Body"); }
    Body() { CollisionRadius = Fixed::One; }
};

TEST_F(EntitiesTest, TwoBodiesReachEachOtherAcrossTiles) {
    match.Start();
    for (const engine::TypeInfo* part : {&engine::TypeInfo::Of<Target>(), &engine::TypeInfo::Of<Body>()}) {
        engine::ObjectLife::AddTemplateComponent(*match.idlerTemplate, *part);
    }
    const TestEntity& source = match.Spawn(*match.idlerTemplate, 1, 0);
    const TestEntity& neighbour = match.Spawn(*match.idlerTemplate, 4, 0);  // on the next tile
    LockstepEntityManager::RadiusQuery query;
    query.pos = source.Position.Current();
    query.searchRangeOuter = Fixed::One;  // between the two bodies
    query.sourceEntity = &source;
    std::vector<LockstepEntity*> results;
    match.Entities().GetAllAttackablesInsideRadius(query, results);
    EXPECT_THAT(results, ElementsAre(&neighbour));
}

TEST_F(EntitiesTest, AFilterMayQueryAgain) {
    match.Start();
    engine::ObjectLife::AddTemplateComponent(*match.idlerTemplate, engine::TypeInfo::Of<Target>());
    for (int x = 0; x < 5; ++x) match.Spawn(*match.idlerTemplate, x, 0);
    LockstepEntityManager::RadiusQuery query;
    query.searchRangeOuter = Fixed::CreateFromInt(10);
    query.filter = [&](LockstepEntity&) {
        match.GetSpatialGrid()->EstimateEntitiesInRadius(FixedVec2(Fixed::CreateFromInt(-20), Fixed()), Fixed::One);
        return true;
    };
    std::vector<LockstepEntity*> results;
    match.Entities().GetAllAttackablesInsideRadius(query, results);
    EXPECT_EQ(results.size(), 5u);
}

TEST_F(EntitiesTest, AFlatTriangleHoldsNobody) {
    match.Start();
    engine::ObjectLife::AddTemplateComponent(*match.idlerTemplate, engine::TypeInfo::Of<Target>());
    const TestEntity& inside = match.Spawn(*match.idlerTemplate, 1, 1);
    const auto at = [](int x, int z) { return FixedVec3(Fixed::CreateFromInt(x), Fixed(), Fixed::CreateFromInt(z)); };
    std::vector<LockstepEntity*> results;
    match.Entities().GetAllAttackablesInsideTriangle(at(0, 0), at(2, 2), at(4, 4), {}, results);
    EXPECT_TRUE(results.empty());
    match.Entities().GetAllAttackablesInsideTriangle(at(0, 0), at(0, 4), at(4, 0), {}, results);
    EXPECT_THAT(results, ElementsAre(&inside));
}

// --- The resource that cards cost

TEST(ResourceBarTest, ACostIsPendingUntilItsCommandRuns) {
    LockstepResourceBar bar;
    bar.MaxValue = Fixed::CreateFromInt(10);
    bar.AddResources(Fixed::CreateFromInt(5));
    bar.LocallyConsumeResources(Fixed::CreateFromInt(3));
    EXPECT_EQ(bar.Available(), 2);
    EXPECT_EQ(bar.AvailableIgnoringPendingSpending(), 5);
    bar.ConsumeResources(Fixed::CreateFromInt(3));
    EXPECT_EQ(bar.Available(), 2);
    bar.ConsumeResources(Fixed::CreateFromInt(9));
    EXPECT_EQ(bar.Available(), 0) << "never below nothing";
    bar.SetNoResourceCost(true);
    bar.ConsumeResources(Fixed::CreateFromInt(9));
    EXPECT_EQ(bar.Available(), 10);
}

// --- Pieces of a model that the simulation moves

TEST_F(EntitiesTest, APieceTurnsGrowsAndRisesInStepWithTheSimulation) {
    std::string line = "[0";
    for (int i = 1; i < 32; ++i) line += ", " + std::to_string(i / 31.0);
    engine::WriteFileSafely(engine::DataFolder::Path() / "mill.json", R"({"components": [{"class": "TestEntity"},
        {"class": "LockstepAnimation", "m_animEffects": [
            {"AnimationType": "Rotation", "MinValue": 0.5, "MaxValue": 0.5},
            {"AnimationType": "Scale", "MaxValue": 2, "SpeedCurve": )" + line +
                                                                          R"(]},
            {"AnimationType": "PositionY", "MinValue": 3, "MaxValue": 3}]}]})");
    RegisterSimTypes();
    engine::TypeRegistry::Add<TestEntity>();
    engine::Content::Open(engine::DataFolder::Path());
    match.Start();
    TestEntity& mill = match.Spawn(dynamic_cast<engine::SceneObject&>(*engine::Content::Load("mill")));
    auto& animation = *mill.GetComponent<LockstepAnimation>();
    const auto hash = [&] {
        LockStepEntityHash sum;
        animation.CalcHashForSyncCheck(sum);
        return sum.OverallHash();
    };
    const std::int32_t atFirst = hash();

    match.RunFrames(15);
    EXPECT_NEAR(mill.transform().LocalScale().x, 1, 0.1);
    match.RunFrames(15);
    EXPECT_EQ(animation.Orientation.Current().RawValue, 30 * 68) << "half a turn a second";
    EXPECT_NEAR(mill.transform().LocalScale().x, 2, 0.1);
    EXPECT_NEAR(mill.transform().LocalPosition().y, 3, 1e-3);
    EXPECT_NE(hash(), atFirst);
    match.RunFrames(2);
    EXPECT_NEAR(mill.transform().LocalScale().x, 0, 0.1) << "it begins again";
}

TEST(InterpolationTest, WhatIsDrawnLiesBetweenTwoFrames) {
    LockstepPosition position;
    position.Init({Fixed(2), Fixed(5), Fixed(4)});
    EXPECT_EQ(position.Interpolated2D(), (engine::Vec2{2, 4}));
    LockstepOrientation heading;
    heading.Init(Fixed::CreateRaw(1024));
    EXPECT_NEAR(Length(heading.ForwardsInterpolated() - engine::Vec3{1, 0, 0}), 0, 1e-5) << "a quarter faces +x";
    LockstepScalar height;
    height.Init(Fixed::CreateFromHundredths(-150));
    EXPECT_EQ(height.CalcHashForSyncCheck(), -2);
}

}  // namespace
