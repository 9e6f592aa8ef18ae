/*
 * Checks who may place and send units where: the territory layers, the gates in the arena, the
 * ground that units can stand on and the capture of gates by crossing them. The grids are tested
 * on small maps with known tiles, the gates inside a running match. There the tests call the
 * simulation step themselves with chosen durations, so that spawning and release can be counted in
 * seconds.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/match/arena/arena.h"
#include "game/match/arena/arena_grid.h"
#include "game/match/arena/capture_point.h"
#include "game/match/arena/spawn_zone.h"
#include "game/match/territory/player_territory.h"
#include "game/match/territory/territory_grid.h"
#include "game/player/catalogue/unit_stat_data.h"
#include "game/units/kinds/unit_base.h"
#include "tests/game/match/small_match.h"

namespace {

// Eight by twelve tiles of one unit. The first player owns the lower third, then the lower half; a hole at (5, 1).
struct PaintedGrid : TerritoryGrid {
    // A tile's value holds one bit for each layer: 3 is in both "near" and "half", 2 only in
    // "half". The hole is in neither. Mirroring comes before baking, so that the baked infos cover
    // the far side too.
    PaintedGrid() {
        Clear(8, 12, {{"near", {}}, {"half", {}}});
        for (int y = 0; y < 6; ++y) {
            for (int x = 0; x < 8; ++x) {
                if (x != 5 || y != 1) GetTileAt(x, y)->m_territory = y < 4 ? 3 : 2;
            }
        }
        MirrorTerritory();
        BakeTerritoryInfo();
    }
    const TerritoryInfo& Near() const { return TerritoryInfos()[0]; }
};

}  // namespace

TEST(TerritoryGridTest, LayersMirrorAndKnowTheirNearestTiles) {
    const PaintedGrid grid;
    // A tile includes its lower edge but not its upper one: 3.9 is in row 3, 4 already in row 4,
    // which the near layer lacks.
    EXPECT_TRUE(grid.IsPointInTerritory({0.5f, 3.9f}, grid.Near()));
    EXPECT_FALSE(grid.IsPointInTerritory({0.5f, 4}, grid.Near()));
    EXPECT_FALSE(grid.IsPointInTerritory({-0.1f, 1}, grid.Near()));
    // The first player's two layers come first, so index 2 is the mirrored near layer: rows 0 to 3
    // of 12 become 8 to 11.
    const TerritoryGrid::TerritoryInfo& far = grid.TerritoryInfos()[2];
    EXPECT_TRUE(grid.IsPointInTerritory({0.5f, 8}, far));
    EXPECT_EQ(far.m_yMin, 8);
    // Tiles are numbered x + y * 8, so (3, 9) is 75 and its nearest tile (3, 3) is 27.
    EXPECT_EQ(grid.Near().m_nearestTileIdxMap[3 + 9 * 8], 3 + 3 * 8);
    EXPECT_EQ(grid.Near().m_nearestTileIdxMap[5 + 1 * 8], 5 + 0 * 8);  // rather straight ahead than sideways
    EXPECT_THROW(grid.TileMatchesTerritory(3, 0, 0), engine::Error);

    EXPECT_TRUE(grid.IsCircleInTerritory({2.5f, 1.5f}, grid.Near(), 1));
    // The circle reaches to x = 5.5 and so into the hole, though its center is on a good tile.
    EXPECT_FALSE(grid.IsCircleInTerritory({4.5f, 1.5f}, grid.Near(), 1));
    // The first two numbers are the box's lowest tile. From (3, 2) it fills rows 2 and 3; from (3,
    // 3) it would need row 4, and from (4, 0) it would cover the hole.
    EXPECT_TRUE(grid.IsValidSpawnPos(3, 2, 2, 2, grid.Near()));
    EXPECT_FALSE(grid.IsValidSpawnPos(3, 3, 2, 2, grid.Near()));
    EXPECT_FALSE(grid.IsValidSpawnPos(4, 0, 2, 2, grid.Near()));
}

TEST(TerritoryTest, CardsAreMovedIntoTheTerritoryThatTheirPlayerHas) {
    SmallMatch match;
    match.StartAndReach(GameManager::State::Gameplay);
    const PaintedGrid grid;
    const Player& near = match.PlayerAt(0);
    const engine::Vec3 wish{2.2f, 0, 9};
    const engine::Vec3 placed = grid.ConstrainToTerritory(wish, near, 2, 2);
    // The near layer ends at z = 4, and a box of depth 2 has its middle 1 before that. With an
    // even width the middle falls on a line between tiles, so 2.2 becomes 2.
    EXPECT_FLOAT_EQ(placed.z, 3);
    EXPECT_FLOAT_EQ(placed.x, 2);

    PlayerTerritory& territory = *near.Territory();
    // The second region ends at z = 6, which moves the same wish to 5. There is no third, so the
    // next call returns false and changes nothing.
    EXPECT_TRUE(territory.AdvanceToNextTerritoryRegion());
    EXPECT_FALSE(territory.AdvanceToNextTerritoryRegion());
    EXPECT_FLOAT_EQ(grid.ConstrainToTerritory(wish, near, 2, 2).z, 5);
}

TEST(SpawnZoneTest, OnlyMovesAcrossTheLineItselfCross) {
    SmallMatch match;
    match.StartAndReach(GameManager::State::Gameplay);
    const SpawnZone& gate = *match.Match().GetArena()->GetSpawnZones().at(0);  // from x = -2 to 2 at z = 0
    struct Case {
        const char* name;
        double x0, z0, x1, z1;
        bool crosses;
    };
    // Touching the line counts, but its ends don't: the last move meets z = 0 at exactly x = 2 and
    // is a miss.
    const Case cases[] = {
        {"straight across", 0, -1, 0, 1, true},
        {"back again", 0, 1, 0, -1, true},
        {"up to the line", 0, -1, 0, 0, true},
        {"along the line", -1, 0, 1, 0, true},
        {"on one side", 0, 1, 1, 2, false},
        {"past its end", 3, -1, 3, 1, false},
        {"from inside to beyond", 1, -1, 3, 1, false},
    };
    for (const Case& c : cases) {
        const auto place = [](double x, double z) {
            return FixedVec3(Fixed::CreateFromDouble(x), Fixed::Zero, Fixed::CreateFromDouble(z));
        };
        EXPECT_EQ(gate.LineIntersects(place(c.x0, c.z0), place(c.x1, c.z1)), c.crosses) << c.name;
    }
}

TEST(SpawnZoneTest, AnArmedGateSendsItsOwnersUnitsInTurnFromHisSide) {
    SmallMatch match;
    match.StartAndReach(GameManager::State::Gameplay);
    match.RunUntil([&] { return match.Match().HasIntroFinished(); });
    // Takes the place of the match's own unit source, and only after the start, which needs the
    // real one. It knows a single unit and notes the x of each place instead of spawning anything.
    struct Troops : UnitSource {
        Troops() { UnitSource::Set(this); }
        StatsData_Container* GetUnitContainer(const std::string& unitId) const override {
            return unitId == "imp" ? &numbers : nullptr;
        }
        LockstepEntity* SpawnUnit(const std::string&, LockstepEntity*, FixedVec3 place, EntitySpawnType, int,
                                  UnitStatsInfoPtr, const StatsData_Container*) override {
            places += std::to_string(place.x.IntValue());
            return born;
        }
        // What the gate gets back as the new unit. It stays null for the first two, so the gate
        // must count a unit even when none was made.
        UnitBase* born = nullptr;
        mutable StatsData_Container numbers;
        std::string places;
    } troops;
    SpawnZone& gate = *match.Match().GetArena()->GetSpawnZones().at(0);
    // Forgets the earlier places first, so each check sees only the units of its own seconds.
    const auto sentIn = [&](int seconds) {
        troops.places.clear();
        while (seconds-- > 0) gate.LockstepSimulate(Fixed::One);
        return troops.places;
    };
    gate.SetOwningPlayer(0);
    gate.SetSpawnParams("nobody", 9, Fixed::One);
    EXPECT_EQ(sentIn(3), "") << "there is no such unit";
    gate.SetSpawnParams("imp", 3, Fixed(2));
    // Two units, one at x = 1 and one at x = 3; the third is still due.
    EXPECT_EQ(sentIn(3), "13");
    EXPECT_EQ(match.PlayerAt(0).GetNumCapturePointsControlled(), 1);
    gate.ClearOwningPlayer();
    // Without an owner the gate pauses but keeps its count: the unit left over comes once the gate
    // has an owner again.
    EXPECT_EQ(sentIn(5), "");
    EXPECT_EQ(match.PlayerAt(0).GetNumCapturePointsControlled(), 0);
    UnitBase last;
    const ArenaCapturePoint* notCaptured = nullptr;
    // Set before the unit is handed out, since the gate reports its own capture point while
    // sending it.
    last.OnCapturePointVisited = [&](const ArenaCapturePoint& point) { notCaptured = &point; };
    troops.born = &last;
    gate.SetOwningPlayer(1);
    // Nine seconds would be enough for more, so a single place shows that the change of owner
    // didn't refill the count.
    EXPECT_EQ(sentIn(9), "2") << "the last of the three";
    EXPECT_EQ(last.Orientation.Current(), Fixed::Half);
    EXPECT_EQ(notCaptured, gate.GetCapturePoint()) << "it comes from there";
}

TEST(ArenaGridTest, UnitsMayStandWhereTheGroundIsNotTooCostly) {
    // There is no match here, so the test registers the types, opens the content and, at its end,
    // resets the process itself.
    RegisterMatchTypes();
    engine::Content::Open(engine::Content::DefaultFolder().parent_path() / "tests/game/match/small_match");
    ArenaGrid& grid = *engine::Instantiate(dynamic_cast<engine::SceneObject&>(*engine::Content::Load("units/plan")))
                           .GetComponent<ArenaGrid>();
    const struct {
        int x, y, width, height;
        bool isLegal;
    } boxes[] = {
        {0, 0, 2, 2, true}, {1, 0, 2, 1, false}, {2, 1, 1, 1, true}, {2, 1, 2, 1, false}, {-1, 0, 1, 1, false}};
    for (const auto& box : boxes)
        EXPECT_EQ(grid.IsBoxLegalSpawnPos(box.x, box.y, box.width, box.height), box.isLegal) << box.x << ", " << box.y;
    EXPECT_TRUE(grid.IsPointWithinGrid({-2, 9, 4}));
    EXPECT_FALSE(grid.IsPointWithinGrid({4, 0, 4})) << "the far edge";
    int x = 0, y = 0;
    // Tiles are 2 wide and start at x = -2 and z = 4: x gives 5.9 / 2, so 2, and z gives -0.05,
    // which is rounded down to -1 and not cut to 0. Back again, tile (2, 1) begins at x = 2 and z
    // = 6.
    grid.GetTileCoords(3.9f, 3.9f, x, y);
    EXPECT_EQ(std::pair(x, y), std::pair(2, -1));
    EXPECT_EQ(grid.GetWorldCoords(2, 1), (engine::Vec3{2, 0, 6}));

    ArenaGrid& empty = engine::SceneObject::New().AddComponent<ArenaGrid>();
    empty.OnEdited();
    // The last argument is the answer for places outside the grid.
    EXPECT_EQ(empty.GetTileAt(0, 0, -1), 0) << "a single tile";
    EXPECT_EQ(empty.GetTileAt(1, 0, -1), -1);
    engine::ResetProcess();
}

TEST(CapturePointTest, TheThirdCrossingClaimsTheGateForAWhile) {
    SmallMatch match;
    match.StartAndReach(GameManager::State::Gameplay);
    CapturePoint& point = *match.Match().GetArena()->GetRiftdoorCapturePoint();
    const SpawnZone& gate = *point.GetComponent<SpawnZone>();
    UnitBase runner;
    // One crossing by the other player, which must neither count towards the first player's three
    // nor be lost when the gate is released.
    point.AdvanceCaptureProgress(1, runner, 1);
    for (int crossing = 0; crossing < 3; ++crossing) {
        EXPECT_FALSE(gate.IsOwned());
        point.AdvanceCaptureProgress(0, runner, 1);
    }
    EXPECT_EQ(gate.CurrentOwnerIdx(), 0);
    // The claim holds for ten seconds: still there after nine, gone with the tenth. Only the
    // owner's progress goes back to zero.
    point.LockstepSimulate(Fixed::CreateFromInt(9));
    EXPECT_TRUE(gate.IsOwned());
    point.LockstepSimulate(Fixed::One);
    EXPECT_FALSE(gate.IsOwned());
    EXPECT_EQ(point.GetCurrentCaptureProgress(0), 0);
    EXPECT_EQ(point.GetCurrentCaptureProgress(1), 1);
}

TEST(CapturePointTest, AGateThatNobodyKeepsIsClaimedOnce) {
    class Claims : public QM::MessageTarget {
    public:
        Claims() { QM::Messaging::AddListener(Messages::OnPointOwnershipChange, this, &Claims::Hear); }
        std::vector<int> owners;  // -1: released

    private:
        void Hear(Player* owner) { owners.push_back(owner ? owner->PlayerIdx() : -1); }
    };
    SmallMatch match;
    match.StartAndReach(GameManager::State::Gameplay);
    auto& original = dynamic_cast<engine::SceneObject&>(*engine::Content::Load("units/open_gate"));
    engine::SceneObject& gate = engine::Instantiate(original);
    CapturePoint& point = *gate.GetComponent<CapturePoint>();
    // Instantiating alone doesn't make the gate part of the simulation, so it is registered by
    // hand.
    LockstepManager::Instance()->EntityManager()->RegisterEntity(point, nullptr, FixedVec3::Zero);
    // Listens only from here on, so the list holds what the three steps below cause.
    Claims claims;
    for (int frame = 0; frame < 3; ++frame) point.LockstepSimulate(Fixed::One / 30);
    // No crossing is reported, yet each player gets the gate once and loses it again. Further
    // entries would mean that the gate keeps being claimed frame after frame.
    EXPECT_THAT(claims.owners, testing::ElementsAre(0, -1, 1, -1));
}
