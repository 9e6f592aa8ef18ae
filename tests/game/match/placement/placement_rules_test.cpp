/*
 * Checks where a dragged card lands and whether it may be played there. A small hand-made world
 * supplies the ground, the territory and the player; each table row describes a card, a pointer
 * and the units around it. The row becomes a card's targeting and an aim, the rules turn these
 * into a placement, and position and validity are compared separately, since a refused card still
 * has a place to be shown at.
 */
#include "game/match/placement/rules.h"

#include <gtest/gtest.h>

#include "game/match/territory/territory_grid.h"
#include "game/sim/commands/action.h"
#include "game/sim/grid/env_grid.h"
#include "tests/game/match/small_match.h"

using engine::Vec3;
using Area = LockstepActionArea;

namespace {

constexpr int c_half = 10;

// 20 by 20 tiles around the middle. Units play from -8 to 8; right of x = 4 lies a rock, beyond z = 6 open water.
class Meadow : public EnvGrid {
public:
    static void Describe(engine::TypeBuilder<Meadow>& type) { type.Class<EnvGrid>("Meadow"); }
    static Meadow& New() {
        engine::TypeRegistry::Add<Meadow>();
        engine::SceneObject& object = engine::SceneObject::New("meadow");
        // Kept inactive until size, origin and extents are set, so that the grid isn't activated
        // with its defaults.
        object.SetActive(false);
        Meadow& meadow = object.AddComponent<Meadow>();
        meadow.m_width = meadow.m_height = 2 * c_half;
        meadow.m_origin = FixedVec2(Fixed::CreateFromInt(-c_half), Fixed::CreateFromInt(-c_half));
        // Counted in tiles from the corner: 2 and 18 less the half of 10 give -8 and 8 in the
        // world.
        meadow.Type().FindMember("m_playableExtentsMin")->write(meadow, engine::Vec2{2, 2});
        meadow.Type().FindMember("m_playableExtentsMax")->write(meadow, engine::Vec2{18, 18});
        object.SetActive(true);
        return meadow;
    }

protected:
    EnvGridTile ConstructTileAtCoords(int tx, int ty) const override {
        EnvGridTile tile;
        const bool isRock = tx >= c_half + 4;
        // Only the rock has a negative distance. Water keeps a positive one and differs from the
        // meadow by its definition index 0, so it stops just those cards that need passable
        // ground.
        tile.m_sdfDistance = isRock ? -Fixed::One : Fixed::One;
        tile.m_tileDefIdx = isRock || ty >= c_half + 6 ? 0 : 1;
        return tile;
    }
};

// The first player owns the near half.
class Halves : public TerritoryGrid {
public:
    Halves() {
        m_origin = FixedVec2(Fixed::CreateFromInt(-c_half), Fixed::CreateFromInt(-c_half));
        m_originFloat = {-c_half, 0, -c_half};
        Clear(2 * c_half, 2 * c_half, {TileDef{"own", {}}});
        for (int y = 0; y < c_half; ++y) {
            // Rows 0 to 9 are z from -10 to 0. The value is a set of bits, one for each layer, and
            // the only layer here has bit 1.
            for (int x = 0; x < 2 * c_half; ++x) GetTileAt(x, y)->m_territory = 1;
        }
        BakeTerritoryInfo();
    }
};

struct FirstPlayer : Player {
    FirstPlayer() { m_playerIdx = 0; }
};

class PlacementRulesTest : public testing::Test {
protected:
    // The order of the members matters: the match registers the types that the meadow builds on,
    // and the rules take the addresses of the territories and the player.
    SmallMatch match;  // names the classes
    const Halves territories;
    const FirstPlayer player;
    const PlacementRules rules{&Meadow::New(), &territories, &player};
};

struct Case {
    const char* name;
    Area area;
    Vec3 pointer;
    Placement expected;
    // Left out, the hero stands at the origin. An empty {} in a row means that there is no hero,
    // which is why some rows spell out Vec3{}.
    std::optional<Vec3> hero = Vec3{};
    std::optional<Vec3> nearest = {};
    std::optional<Vec3> constraint = {};
    float groundPercent = 1;  // 0: the ground doesn't matter
    bool mustBePassable = false;
};

// The radius is 5 for every card; a share of 0 switches the ground check off altogether.
ActionTargeting CardOf(const Case& placed) {
    ActionTargeting card;
    card.m_targetArea = placed.area;
    card.m_targetAreaRadius = Fixed::CreateFromInt(5);
    card.m_targetConstrainToGround = placed.groundPercent > 0;
    card.m_targetConstrainToGroundPercent = Fixed::CreateFromFloat(placed.groundPercent);
    card.m_targetConstrainToGroundPassable = placed.mustBePassable;
    return card;
}

// Compares x and z only; the height is left unchecked.
void ExpectPlaced(const Placement& placed, const Placement& expected) {
    EXPECT_NEAR(placed.position.x, expected.position.x, 0.01f);
    EXPECT_NEAR(placed.position.z, expected.position.z, 0.03f);
    EXPECT_EQ(placed.isValid, expected.isValid);
}

}  // namespace

TEST_F(PlacementRulesTest, ABoxLandsWhereItsCardAllows) {
    const PlacementBox box{4, 4, 1};
    const Vec3 previous{-7, 0, -7};
    // The box reaches 2 to each side and its corners have radius 1, so their centers lie at
    // (3.866, 1), about 4 from the hero; the radius adds the fifth.
    const Vec3 pulledToHero{2.866f, 0, 0};  // its round corners lie 5 from the hero
    // A box of 4 by 4 keeps 2 from a border: the own half ends at z = 0, so it lands at -2, and
    // the field's edge at -8 gives -6. The territory itself begins at -10, hence -8 there. With a
    // share of 0 only the middle is held within the field, at 8. Around the friend at -5.866 the
    // reach of 2.866 ends at -3.
    const Case cases[] = {
        {"into the own half", Area::Territory, {0, 0, 6}, {{0, 0, -2}, true}},
        {"from outside the arena", Area::Territory, {-30, 0, -30}, {{-8, 0, -8}, true}},
        {"anywhere on open ground", Area::Anywhere, {0, 0, 3}, {{0, 0, 3}, true}},
        {"anywhere, wholly within the field", Area::Anywhere, {-30, 0, -30}, {{-6, 0, -6}, true}},
        {"an edge on the rock", Area::Anywhere, {3, 0, 0}, {{3, 0, 0}, false}},
        {"only its middle counts", Area::Anywhere, {3, 0, 0}, {{3, 0, 0}, true}, {}, {}, {}, 0.25f},
        {"over water", Area::Anywhere, {0, 0, 7}, {{0, 0, 7}, true}, {}, {}, {}, 0.25f},
        {"not into water", Area::Anywhere, {0, 0, 7}, {{0, 0, 7}, false}, {}, {}, {}, 0.25f, true},
        {"anything goes, even the rock", Area::Anywhere, {30, 0, -30}, {{8, 0, -8}, true}, {}, {}, {}, 0},
        {"within the hero's reach", Area::AroundHero, {-7, 0, 0}, {{-2.866f, 0, 0}, true}},
        {"the hero beside the rock", Area::AroundHero, {7, 0, 0}, {pulledToHero, false}},
        {"flying over the rock", Area::AroundHero, {7, 0, 0}, {pulledToHero, true}, Vec3{}, {}, {}, 0},
        {"the hero has fallen", Area::AroundHero, {7, 0, 0}, {{7, 0, 0}, true}, std::nullopt},
        {"around a friend", Area::NearFriendlyUnit, {0, 0, 0}, {{-3, 0, 0}, true}, {}, Vec3{-5.866f, 0, 0}},
        {"on a friend", Area::OnUnit, {0, 0, 0}, {{-3, 0, 1}, true}, Vec3{}, Vec3{-3, 0, 1}},
        {"nobody to play it on", Area::OnUnit, {7, 0, 0}, {pulledToHero, false}},
        {"the friend stands on the rock", Area::OnUnit, {1, 0, 0}, {{1, 0, 0}, false}, Vec3{}, Vec3{6, 0, 0}},
        {"its hero fell during the drag", Area::OnUnit, {1, 0, 0}, {previous, false}, std::nullopt, Vec3{-3, 0, 1}},
        {"near the tutorial's place", Area::Territory, {3, 0, 5}, {{0, 0, 5}, true}, {}, {}, Vec3{0, 0, 5}},
        {"far from the tutorial's place", Area::Territory, {3.1f, 0, 5}, {{3.1f, 0, 5}, false}, {}, {}, Vec3{0, 0, 5}},
    };
    for (const Case& placed : cases) {
        SCOPED_TRACE(placed.name);
        // The last value is how far the pointer may be from the tutorial's place: at 3 the box
        // snaps to it, at 3.1 it stays under the pointer and is refused. Both lie beyond the own
        // half, so the place takes precedence over the territory.
        const PlacementAim aim{placed.pointer, previous, placed.hero, placed.nearest, placed.constraint, 3};
        ExpectPlaced(rules.PlaceBox(CardOf(placed), box, aim), placed.expected);
    }
}

TEST_F(PlacementRulesTest, AConePointsFromItsHero) {
    const Vec3 ahead{0, 0, 3};
    // The pointer gives a direction, not the end of the cone: at x = 2 it is still on the meadow,
    // but a cone of length 5 reaches the rock at 4. With a tutorial's place the result is that
    // place even when refused; only the angle, with a limit between 44 and 46 degrees, decides the
    // validity.
    const Case cases[] = {
        {"over open ground", Area::AroundHero, {0, 0, 2}, {{0, 0, 2}, true}},
        {"into the rock", Area::AroundHero, {2, 0, 0}, {{2, 0, 0}, false}},
        {"through the rock", Area::AroundHero, {2, 0, 0}, {{2, 0, 0}, true}, Vec3{}, {}, {}, 0},
        {"the hero has fallen", Area::AroundHero, {2, 0, 0}, {{2, 0, 0}, true}, std::nullopt},
        {"44 degrees beside the tutorial's place", Area::AroundHero, {0.965f, 0, 1}, {ahead, true}, Vec3{}, {}, ahead},
        {"46 degrees beside it", Area::AroundHero, {1.036f, 0, 1}, {ahead, false}, Vec3{}, {}, ahead},
    };
    for (const Case& placed : cases) {
        SCOPED_TRACE(placed.name);
        const PlacementAim aim{placed.pointer, {}, placed.hero, placed.nearest, placed.constraint};
        ExpectPlaced(rules.PlaceCone(CardOf(placed), 0.5f, aim), placed.expected);
    }
}
