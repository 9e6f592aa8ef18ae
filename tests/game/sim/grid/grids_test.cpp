#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/fixed/lock_step_entity_hash.h"
#include "engine/objects/scene_object.h"
#include "game/sim/grid/env_grid.h"
#include "game/sim/grid/flowfield_modifier.h"
#include "game/sim/grid/spatial_hash_grid.h"

namespace {

Fixed At(double number) {
    return Fixed::CreateFromDouble(number);
}
FixedVec3 Place(double x, double z) {
    return {At(x), Fixed(), At(z)};
}

// 4 columns by 6 rows of tiles of 2 x 2, from (-4, -6) to (4, 6). Walkable but for one tile; everybody walks along +z
// and a little to the right; each column is 1 higher than the last.
class TestGround : public EnvGrid {
public:
    static void Describe(engine::TypeBuilder<TestGround>& type) { type.Class<EnvGrid>("TestGround"); }
    TestGround() {
        m_width = 4;
        m_height = 6;
        m_cellSize = At(2);
        m_origin = FixedVec2(At(-4), At(-6));
    }
    static constexpr int c_wallX = 2;
    static constexpr int c_wallY = 3;

protected:
    EnvGridTile ConstructTileAtCoords(int tx, int ty) const override {
        EnvGridTile tile;
        const bool isWall = tx == c_wallX && ty == c_wallY;
        tile.m_tileDefIdx = isWall ? 0 : 1;
        tile.m_sdfDistance = isWall ? At(-1) : At(1);
        tile.m_flowVec = FixedVec2(At(0.6), At(0.8));
        tile.m_height = Fixed::CreateFromInt(tx);
        tile.m_aggroRegion = ty / 2;
        tile.m_aggroNeighbours = {ty / 2 + 1};
        return tile;
    }
};

class GridsTest : public testing::Test {
protected:
    ~GridsTest() override { engine::ResetProcess(); }
    template <class Grid>
    Grid& Make() {
        return engine::SceneObject::New("ground").AddComponent<Grid>();
    }
};

TEST_F(GridsTest, PlacesAndTilesMeetAtTheEdges) {
    const TestGround& ground = Make<TestGround>();
    struct Case {
        double x;
        int fixedTile;
        int floatTile;
    };
    // Half a cell below the corner: the simulation cuts toward zero, floats round down. The float corner is (0, 0).
    for (const Case& c : {Case{-4, 0, -2}, Case{-5, 0, -3}, Case{-6, -1, -3}, Case{1, 2, 0}, Case{3.99, 3, 1}}) {
        int tx, ty;
        ground.WorldToTileCoords_Fixed(At(c.x), At(0), tx, ty);
        EXPECT_EQ(tx, c.fixedTile) << c.x;
        ground.WorldToTileCoords(static_cast<float>(c.x), 0, tx, ty);
        EXPECT_EQ(tx, c.floatTile) << c.x;
    }
    EXPECT_EQ(ground.GetTileAt(4, 0), nullptr);
    EXPECT_EQ(ground.GetTileAtClamped(9, -3).m_height, 3);
}

TEST_F(GridsTest, LayersBlendBetweenTheCentresOfTiles) {
    const TestGround& ground = Make<TestGround>();
    EnvGrid::Sampler sampler(&ground);
    struct Case {
        double x;
        double height;
    };
    for (const Case& c : {Case{-3, 0}, Case{-2, 0.5}, Case{-1, 1}, Case{-4.9, 0}, Case{7, 3}}) {
        sampler.Update(Place(c.x, 0));
        EXPECT_EQ(sampler.m_height, At(c.height)) << c.x;
    }
    sampler.Update(Place(7, 0));
    EXPECT_FALSE(sampler.IsValid()) << "the same point is not sampled again";
}

TEST_F(GridsTest, TheSecondPlayerReadsTheFieldMirrored) {
    const TestGround& ground = Make<TestGround>();
    const FixedVec2 first = ground.SampleFlowField(Place(0, 1), 1);
    const FixedVec2 second = ground.SampleFlowField(Place(0, -1), -1);
    EXPECT_EQ(second, FixedVec2(first.x, -first.y));
    EXPECT_NEAR(ground.WalkAlongFlowField(Place(0, 0), At(1), {}, -1, 3).z.FloatValue(), -2.4, 0.01);
    const engine::Vec3 reached = ground.WalkAlongFlowField(engine::Vec3{0, 5, 0}, 1.0f, {}, -1, 3);
    EXPECT_NEAR(reached.z, -2.4, 0.01);
    EXPECT_EQ(reached.y, 5);
}

TEST_F(GridsTest, SightEndsAtWallsAndAtTheGridsEdge) {
    const TestGround& ground = Make<TestGround>();
    struct Case {
        double x0, z0, x1, z1;
        bool sees;
    };
    const Case cases[] = {
        {-3, -5, -3, 5, true},  {1, -5, 1, 5, false}, {3, -5, -3, 5, true}, {-3, 1, 3, 1, false},
        {-3, -5, -3, 9, false}, {-3, 0, -3, 0, true}, {1, 1, 1, 1, false},  {1, 5, 1, -5, false},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(ground.Raycast({At(c.x0), At(c.z0)}, {At(c.x1), At(c.z1)}), c.sees)
            << c.x0 << "," << c.z0 << " to " << c.x1 << "," << c.z1;
    }
}

TEST_F(GridsTest, UnitsNoticeTargetsInTheirOwnOrAnAdjacentRegion) {
    const TestGround& ground = Make<TestGround>();
    EXPECT_TRUE(ground.TargetIsInCurentOrAdjacentAggroRegion(Place(0, -5), Place(0, -3)));
    EXPECT_TRUE(ground.TargetIsInCurentOrAdjacentAggroRegion(Place(0, -5), Place(0, 0)));
    EXPECT_FALSE(ground.TargetIsInCurentOrAdjacentAggroRegion(Place(0, -5), Place(0, 5)));
    EXPECT_TRUE(ground.TargetIsInCurentOrAdjacentAggroRegion(Place(0, -5), Place(0, 50))) << "outside the grid";
}

TEST_F(GridsTest, LiveTilesNeverChangeTheAuthoredOnes) {
    TestGround& ground = Make<TestGround>();
    ground.GetTileAt(0, 0)->m_tileDefIdx = 7;
    ground.InitMap();
    EXPECT_EQ(ground.GetTileAt(0, 0)->m_tileDefIdx, 1);
}

TEST_F(GridsTest, WhoPaintsOneHalfPaintsBoth) {
    TestGround& ground = Make<TestGround>();
    ground.GetTileAt(0, 5)->m_tileDefIdx = 7;
    ground.GetTileAt(3, 1)->m_tileDefIdx = -1;
    EXPECT_TRUE(ground.IsBoxLegalSpawnPos(0, 0, 3, 6));
    EXPECT_FALSE(ground.IsBoxLegalSpawnPos(1, 0, 3, 2));
    ground.MirrorLayout(5 * 4);
    EXPECT_EQ(ground.GetTileAt(0, 5)->m_tileDefIdx, 7);
    EXPECT_EQ(ground.GetMirroredTile(0, 5, true), ground.GetTileAt(0, 0));
    EXPECT_EQ(ground.GetTileAt(0, 0)->m_tileDefIdx, 7);
    EXPECT_EQ(ground.GetMirroredTile(3, 1, false), ground.GetTileAt(0, 1));
}

TEST_F(GridsTest, ADesignerBendsTheFieldAroundAPlace) {
    struct Case {
        const char *shape, *direction;
        engine::Vec3 place, bent;
    };
    const Case cases[] = {
        {"Rect", "Constant", {0, 0, 0}, {0, 0, -1}},  {"Rect", "Constant", {1, 0, -1.5f}, {0, 0, -0.25f}},
        {"Rect", "Constant", {2, 0, 0}, {}},          {"Circle", "Attract", {1, 0, 0}, {-0.5f, 0, 0}},
        {"Circle", "Repel", {0, 0, 1}, {0, 0, 0.5f}}, {"Circle", "Repel", {1.5f, 0, 1.5f}, {}},
    };
    for (const Case& c : cases) {
        auto& modifier = engine::SceneObject::New("eddy").AddComponent<FlowfieldModifier>();
        const auto set = [&](const char* field, const engine::Value& value) {
            ASSERT_TRUE(modifier.Type().FindMember(field)->write(modifier, value)) << field;
        };
        set("m_Shape", std::string(c.shape));
        set("m_Direction", std::string(c.direction));
        set("m_Size", 2.0f);
        set("m_WorldDir", 90.0f);
        set("m_Falloff", 1.0f);
        const engine::Vec3 flow{0.6f, 0, 0.8f};
        EXPECT_LT(Length(modifier.Evaluate(c.place, flow) - flow - c.bent), 1e-5f)
            << c.shape << " " << c.direction << " at " << c.place.x << ", " << c.place.z;
    }
}

class TestTiles : public SpatialHashGrid {
public:
    static void Describe(engine::TypeBuilder<TestTiles>& type) { type.Class<SpatialHashGrid>("TestTiles"); }
    TestTiles() {
        m_width = m_height = 4;
        m_cellSize = At(4);
        m_origin = FixedVec2(At(-8), At(-8));
    }
};

class TilesWithoutSize : public TestTiles {
public:
    static void Describe(engine::TypeBuilder<TilesWithoutSize>& type) { type.Class<TestTiles>("TilesWithoutSize"); }
    TilesWithoutSize() { m_cellSize = Fixed::Zero; }
};

TEST_F(GridsTest, TilesWithoutASizeAreRefused) {
    EXPECT_THROW(engine::Instantiate(Make<TilesWithoutSize>().sceneObject()), engine::Error);
}

TEST_F(GridsTest, ASearchReachesEveryTileThatABodyInItMayStandOn) {
    TestTiles& tiles = Make<TestTiles>();
    const auto found = [&](double x, double z, double radius) {
        return tiles.GetTilesInRadius({At(x), At(z)}, At(radius)).size();
    };
    EXPECT_EQ(found(2, 2, 1), 1u);
    EXPECT_EQ(found(2, 2, 2.5), 9u);
    EXPECT_EQ(found(-8, -8, 1), 1u) << "only tiles of the grid";
    EXPECT_EQ(found(30, 0, 1), 0u);
    tiles.SetLargestColliderRadius(At(1.5));
    EXPECT_EQ(found(2, 2, 1), 9u);
}

TEST_F(GridsTest, TwoGridsDifferByWhoStandsWhere) {
    TestTiles& tiles = Make<TestTiles>();
    const auto hash = [&] {
        LockStepEntityHash sum;
        tiles.CalcHashForSyncCheck(sum);
        return sum.OverallHash();
    };
    struct Case {
        int x, y, entities, hash;
    };
    // A row counts for each on it, and four times as much for each column that follows.
    for (const Case& c : {Case{3, 2, 1, 8}, Case{3, 2, 2, 16}, Case{3, 3, 1, 12}, Case{1, 2, 1, 128}}) {
        tiles.GetTileAt(c.x, c.y)->m_entsHere.resize(static_cast<std::size_t>(c.entities));
        EXPECT_EQ(hash(), c.hash) << c.entities << " on " << c.x << ", " << c.y;
        tiles.GetTileAt(c.x, c.y)->m_entsHere.clear();
    }
    tiles.SetLargestColliderRadius(At(1.5));
    EXPECT_EQ(hash(), At(1.5).RawValue);
}

}  // namespace
