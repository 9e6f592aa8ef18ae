/*
 * Runs small lockstep matches to check what keeps units apart and out of walls: colliders that
 * push each other, a distance grid that sets bodies back, steering round neighbours, and one-sided
 * polygons. The match tests first change a template or a component, then place bodies, run a frame
 * and compare positions. Positions are fixed-point numbers in which 4096 raw steps make one unit.
 * Avoidance is not left to the match but asked directly through Steer. The polygon test places no
 * bodies; it writes its wall to a temporary folder, loads it as content and asks it for corrected
 * positions.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/engine.h"
#include "game/units/movement/collision_poly.h"
#include "game/units/movement/local_avoidance.h"
#include "game/units/spawning/battle_host.h"
#include "tests/game/units/bodies.h"

namespace {

constexpr Fixed c_half = Fixed::CreateRaw(2048);

using CollisionsTest = BodiesTest<Bodies>;

TEST_F(CollisionsTest, OverlappingBodiesPushEachOtherApart) {
    struct Case {
        const char* name;
        // Runs after the reset in the loop, so a case names only what differs from two movable
        // bodies of mass 1.
        std::function<void(LockstepCollider& left, LockstepCollider& right)> change;
        // With the centres 1 apart and contact ending at 2, the overlap is 1, or 4096 raw. One
        // frame undoes a quarter of it, 1024, shared inversely to mass: equal masses take 512
        // each, while of masses 1 and 3 the lighter takes 768 and the heavier 256. An immoveable
        // partner leaves the whole 1024 to the other.
        int leftMoves;  // raw, to the left
        int rightMoves;
        Fixed distance = Fixed::One;
        // Feet exactly 2 up still collide and one raw step more no longer does; the last two cases
        // hold both sides of that limit.
        Fixed height = {};  // of the right one's feet
    };
    const auto asTheyAre = [](LockstepCollider&, LockstepCollider&) {};
    const Case cases[] = {
        {"equal masses", asTheyAre, 512, 512},
        {"masses 1 and 3", [](auto&, auto& right) { right.Mass = Fixed(3); }, 768, 256},
        {"one can't be moved", [](auto& left, auto&) { left.Immoveable = true; }, 0, 1024},
        {"neither can be moved", [](auto& left, auto& right) { left.Immoveable = right.Immoveable = true; }, 0, 0},
        {"one is held", [](auto&, auto& right) { right.SetEnableUnitCollisions(false); }, 0, 0},
        {"touching", asTheyAre, 0, 0, Fixed(2)},
        {"on the same spot", asTheyAre, 0, 0, Fixed(0)},
        {"on the other's head", asTheyAre, 512, 512, Fixed::One, Fixed(2)},
        {"above the other's head", asTheyAre, 0, 0, Fixed::One, Fixed(2) + Fixed::CreateRaw(1)},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        LockstepEntity& left = match.Place(Fixed::Zero);
        LockstepEntity& right = match.Place(test.distance, Fixed::Zero, test.height);
        for (LockstepEntity* reused : {&left, &right}) {  // what the case before set
            match.ColliderOf(*reused).Mass = Fixed::One;
            match.ColliderOf(*reused).Immoveable = false;
        }
        test.change(match.ColliderOf(left), match.ColliderOf(right));
        match.RunFrames(1);
        EXPECT_EQ(left.Position.Current().x.RawValue, -test.leftMoves);
        EXPECT_EQ(right.Position.Current().x.RawValue, test.distance.RawValue + test.rightMoves);
        // The pair must be gone before the next case, or it would push the new bodies too; the
        // extra frame lets the removal take effect.
        left.Destroy();
        right.Destroy();
        match.RunFrames(1);
    }
}

// Walled off where x is negative; open to flyers.
class WalledGrid : public EnvGrid {
public:
    static void Describe(engine::TypeBuilder<WalledGrid>& type) { type.Class<EnvGrid>("WalledGrid"); }
    WalledGrid() {
        // 16 tiles of 4, starting at -32, cover -32 to 32 on both axes, so x = 0 is the border
        // between tiles 7 and 8.
        m_cellSize = Fixed(4);
        m_width = m_height = 16;
        m_origin = FixedVec2(Fixed(-32), Fixed(-32));
    }

protected:
    EnvGridTile ConstructTileAtCoords(int tx, int) const override {
        EnvGridTile tile;
        tile.m_tileDefIdx = 1;
        // This is the x of the tile's centre: tile 7 spans -4 to 0 and gets -2, tile 8 spans 0 to
        // 4 and gets 2. Interpolated between centres, the distance at a spot is simply its x.
        tile.m_sdfDistance = Fixed(tx * 4 - 30);
        tile.m_sdfNormal = FixedVec2(Fixed::One, Fixed::Zero);
        // Far more than the radii used here, so an air unit keeps its place at any x.
        tile.m_sdfAirDistance = Fixed(50);
        return tile;
    }
};

class WalledMatch : public Bodies, public BattleHost {
public:
    // The grid exists before the match announces itself as host, so GetEnvGrid can answer from the
    // start. The destructor withdraws the pointer again, so it doesn't outlive the match.
    WalledMatch() : m_ground(engine::SceneObject::New().AddComponent<WalledGrid>()) { BattleHost::Set(this); }
    ~WalledMatch() override { BattleHost::Set(nullptr); }
    EnvGrid* GetEnvGrid() const override { return &m_ground; }
    bool BlockRiftdoorPath() const override { return blockRiftdoorPath; }

    bool blockRiftdoorPath = false;

private:
    WalledGrid& m_ground;
};

using WallsTest = BodiesTest<WalledMatch>;

TEST_F(WallsTest, WhoeverTouchesAWallIsSetBack) {
    struct Case {
        // A ground body of radius 1 is set to x = 1, where it just touches the wall, from 0.5 as
        // well as from -0.5.
        Fixed x, after;
        UnitSubTypes kind = UnitSubTypes::Ground;
    };
    const Case cases[] = {
        {c_half, Fixed(1)},
        {-c_half, Fixed(1)},
        {-c_half * 3, -c_half * 3},  // more than its radius beyond: left there
        {c_half, c_half, UnitSubTypes::Air},
    };
    int z = -20;
    for (const Case& test : cases) {
        // Set before Place, because the body placed next takes its kind from here.
        match.entity->UnitSubtypes = test.kind;
        // Earlier bodies stay in the match. At z = -12, -4, 4 and 12 they are too far apart to
        // push each other, so only the wall can change x.
        const LockstepEntity& body = match.Place(test.x, Fixed(z += 8));
        match.RunFrames(1);
        EXPECT_EQ(body.Position.Current().x, test.after);
    }
}

TEST_F(WallsTest, TheWayToTheCaptureGateCanBeBlocked) {
    match.blockRiftdoorPath = true;
    match.health->CollisionRadius = c_half;
    const LockstepEntity& body = match.Place(Fixed(3));
    match.RunFrames(1);
    // At x = 3 a radius of 0.5 doesn't reach the wall, so the whole shift comes from the blocked
    // path. 17203 raw is about 4.2 and 2048 is the radius: the body's edge is held at 4.2, its
    // centre near 4.7.
    EXPECT_EQ(body.Position.Current().x.RawValue, 17203 + 2048);
}

// --- Avoidance: the walker stands at the middle and wants to go ahead, along +z

class AvoidanceTest : public BodiesTest<Bodies> {
protected:
    AvoidanceTest() : walker(match.Place(Fixed::Zero)) { avoidance.Init(walker, Fixed::HalfPi_BRads); }

    FixedVec2 Steer() { return avoidance.ApplyLocalAvoidance(c_ahead, UnitSubTypes::None); }

    // One unit along +z. Getting exactly this back from Steer means that nothing was avoided.
    static constexpr FixedVec2 c_ahead{Fixed::CreateRaw(0), Fixed::CreateRaw(4096)};
    LocalAvoidance avoidance;
    LockstepEntity& walker;
};

TEST_F(AvoidanceTest, LooksAroundOnEverySeventhFrame) {
    LockstepEntity& neighbour = match.Place(Fixed(2));
    const FixedVec2 around = Steer();
    EXPECT_LT(around.x, Fixed::Zero);
    // The neighbour no longer counts from here on, but the answer found before is kept for six
    // more steps. The seventh looks again, finds nobody and returns the wish unchanged.
    neighbour.SetShouldBeLocalAvoided(false);
    for (int frame = 1; frame <= 7; ++frame) {
        avoidance.LockstepSimulate(match.Manager().TimeStep());
        EXPECT_EQ(Steer(), frame < 7 ? around : c_ahead) << frame;
    }
}

TEST_F(AvoidanceTest, SomeNeighboursAreIgnored) {
    struct Case {
        const char* name;
        std::function<void(LockstepEntity& neighbour)> change;
        bool ignored;
    };
    const auto weigh = [this](int own, int others) {
        // Copies the numbers, since this function is called long after weigh has returned.
        return [=, this](LockstepEntity& neighbour) {
            match.ColliderOf(walker).Mass = Fixed(own);
            match.ColliderOf(neighbour).Mass = Fixed(others);
        };
    };
    const auto group = [this](int own, int others) {
        return [=, this](LockstepEntity& neighbour) {
            walker.SetGroupIdx(own);
            neighbour.SetGroupIdx(others);
        };
    };
    // Mass 1 still matters to a walker of mass 3 but not to one of mass 4. An index of -1 means no
    // group, so two of them don't count as companions.
    const Case cases[] = {
        {"a third of its mass", weigh(3, 1), false}, {"lighter still", weigh(4, 1), true},
        {"of its group", group(5, 5), true},         {"of another group", group(5, 6), false},
        {"both of none", group(-1, -1), false},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        LockstepEntity& neighbour = match.Place(Fixed(2));
        test.change(neighbour);
        // Starts afresh, so that Steer can't repeat the answer kept from the previous case.
        avoidance.Init(walker, Fixed::HalfPi_BRads);
        EXPECT_EQ(Steer() == c_ahead, test.ignored);
        neighbour.Destroy();
        // Left at 4, the walker's mass would make it ignore the neighbours of the group cases as
        // well.
        match.ColliderOf(walker).Mass = Fixed::One;
        match.RunFrames(1);
    }
}

TEST_F(AvoidanceTest, NeverTurnsRoundForWhatStandsAhead) {
    match.Place(Fixed::Zero, Fixed(2));
    // A push of 2 over two slots is as long as the wish: half of the quarter turn that it may deviate.
    const FixedVec2 steered = Steer();
    const FixedVec2 eighth = FixedVec2::FromXZAngle(Fixed::CreateRaw(512));
    // Either side is right, so the sign of x is dropped. The forward part keeps its sign, which
    // would reveal a turn back.
    EXPECT_EQ(FixedVec2(Fixed::Abs(steered.x), steered.y), eighth);
}

// --- Polygons

TEST(CollisionPolyTest, HoldsCirclesBackFromItsOpenSide) {
    // The process id keeps test processes that run at the same time out of each other's folder.
    const auto folder = std::filesystem::temp_directory_path() / ("polygon_" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    engine::RegisterEngineTypes();
    engine::TypeRegistry::Add<CollisionPoly>();
    // The unnamed stream closes at the end of the statement, so the file is complete before the
    // content is opened.
    std::ofstream(folder / "wall.json")
        << R"({"components": [{"class": "CollisionPoly", "m_localVerts": [[0, 0, 0], [4, 0, 0], [4, 0, 4]]}]})";
    engine::Content::Open(folder);
    auto& original = dynamic_cast<engine::SceneObject&>(*engine::Content::Load("wall"));
    CollisionPoly& wall = *engine::Instantiate(original).GetComponent<CollisionPoly>();
    wall.UpdateWorldVerts();
    // Three corners give two segments because the last corner isn't joined to the first.
    ASSERT_EQ(wall.Segments().size(), 2u) << "open";

    const auto at = [](Fixed x, Fixed z) { return FixedVec2(x, z); };
    const Fixed one = Fixed::One, two(2);
    EXPECT_EQ(wall.CollideCircle(at(two, c_half), one), at(two, one));
    EXPECT_EQ(wall.CollideCircle(at(two, Fixed::Zero), one), at(two, Fixed::Zero)) << "on the line";
    EXPECT_EQ(wall.CollideCircle(at(two, -c_half), one), at(two, -c_half)) << "behind it";
    // This centre lies beyond the end at (0, 0), about 0.71 from it. It is pushed straight away
    // from that end to distance 1, so x falls too; a push along the normal would leave x at -0.5.
    const FixedVec2 roundTheCorner = wall.CollideCircle(at(-c_half, c_half), one);
    EXPECT_NEAR(roundTheCorner.Magnitude().FloatValue(), 1, 0.01f);
    EXPECT_LT(roundTheCorner.x, -c_half) << "away from the end, not along the normal";

    EXPECT_EQ(wall.GetClosestPoint(at(Fixed(9), two)), at(Fixed(4), two));
    FixedVec2 normal;
    EXPECT_EQ(wall.GetClosestSignedDistanceAndNormal(at(one, two), normal), two);
    // The sign tells the side, while the normal stays (0, 1) on both.
    EXPECT_EQ(wall.GetClosestSignedDistanceAndNormal(at(one, -two), normal), -two);
    EXPECT_EQ(normal, at(Fixed::Zero, one));

    // An arena's polygons push one after another.
    engine::SceneObject& arena = engine::SceneObject::New("arena");
    // Asked while no polygon belongs to the arena. The second manager below is added only after
    // the wall has become a child.
    EXPECT_EQ(arena.AddComponent<CollisionPolyManager>().GetClosestPoint(at(one, one)), FixedVec2::Zero) << "none";
    wall.sceneObject().SetParent(&arena);
    const auto& walls = arena.AddComponent<CollisionPolyManager>();
    // Only x and z take part; the height of 5 comes back untouched.
    EXPECT_EQ(walls.CollideCircle({two, Fixed(5), c_half}, one), FixedVec3(two, Fixed(5), one));
    EXPECT_EQ(walls.GetClosestPoint(at(Fixed(9), two)), at(Fixed(4), two));

    engine::ResetProcess();
    std::filesystem::remove_all(folder);
}

}  // namespace
