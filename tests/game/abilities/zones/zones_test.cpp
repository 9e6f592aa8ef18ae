/*
 * Lays target zones over enemies at known places and compares the places found inside with the
 * expected ones. Template builds the owner, match.Set writes its configured fields, and Place
 * casts and initialises it; after that a test sizes the zone or moves it through its transition,
 * and Inside asks who stands in it. The last test casts a whole sweep spell instead and judges it
 * by health as the frames pass. Curves are straight lines, so that the expected values can be
 * worked out by hand.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/abilities/spells/named/damage_spell_progressive_rectangle.h"
#include "game/abilities/zones/box_travelling_rectangle.h"
#include "game/abilities/zones/circle.h"
#include "game/abilities/zones/frontal_cone.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/targeting/unit_activatable.h"
#include "tests/game/abilities/spell_match.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;
using Box = TargetZone_Box;
using Strip = TargetZone_Box_TravellingRectangle;

FixedAnimationCurve Straight() {
    return FixedAnimationCurve::Sample([](float progress) { return progress; });
}

// Describing Strip as its base lets the tests set fields and fetch the component as a Strip, while
// the curve comes from this constructor.
class EvenStrip : public Strip {
public:
    static void Describe(engine::TypeBuilder<EvenStrip>& type) { type.Class<Strip>("EvenStrip"); }
    EvenStrip() { m_travellingRectCurve = Straight(); }
};

// Its force wanes evenly on its way.
class EvenSweep : public Damage_SpellProgressiveRectangle {
public:
    static void Describe(engine::TypeBuilder<EvenSweep>& type) {
        type.Class<Damage_SpellProgressiveRectangle>("EvenSweep");
    }
    EvenSweep() {
        m_progressCurve = Straight();
        m_powerFallOff = FixedAnimationCurve::Sample([](float progress) { return 1 - progress; });
    }
};

class ZonesTest : public SpellTest {
protected:
    template <class Zone>
    engine::SceneObject& Template() {
        engine::SceneObject& owner = match.Template<TestEntity, TargetingComponent, Zone>("owner");
        match.AimAtEnemies<TargetZone>(owner);
        return owner;
    }
    template <class Zone>
    Zone& Place(engine::SceneObject& owner, Fixed heading = {}, LockstepEntity* parent = nullptr) {
        // The heading counts in full turns, so 0.25 faces +x. It is set before Init, and a parent
        // is given both to the cast and to the zone.
        LockstepEntity& placed = match.Cast(owner, {}, {}, parent);
        placed.Orientation.Init(heading);
        Zone& zone = *placed.GetComponent<Zone>();
        zone.Init(&match.definition, parent ? parent->Ref() : nullptr);
        return zone;
    }
    // Where those inside stand, along the way that the zone faces.
    static std::vector<int> Inside(TargetZone& zone) {
        // Units mostly stand on one axis, where x + z is the place along it. The fraction is
        // dropped: in the cone test (1.5, 4) gives 5 and (2.5, 4) gives 6.
        std::vector<int> places;
        for (const LockstepEntity* entity : zone.GetTargetEntities()) {
            const FixedVec3 place = entity->Position.Current();
            places.push_back((place.x + place.z).IntValue());
        }
        return places;
    }
};

TEST_F(ZonesTest, BoxEntersAtOneEndAndLeavesAtTheOther) {
    using Way = Box::Transition;
    struct Case {
        Way way;
        bool closing;
        int hundredths;
        std::vector<int> inside;
    };
    // The box is 8 long around its entity, from -4 to 4, so -5 and 5 stay outside. Opening forward
    // to 50 covers -4 to 0 and finds -3 and -1. In closing the percentage falls and the end that
    // filled first empties first: at 50 that leaves 0 to 4, with 1 and 3. AlongXEvenly changes the
    // width, so half way it still has its full length.
    const Case cases[] = {
        {Way::AlongZFwd, false, 0, {}},
        {Way::AlongZFwd, false, 50, {-3, -1}},
        {Way::AlongZFwd, false, 100, {-3, -1, 1, 3}},
        {Way::AlongZFwd, true, 100, {-3, -1, 1, 3}},
        {Way::AlongZFwd, true, 50, {1, 3}},
        {Way::AlongZFwd, true, 0, {}},
        {Way::AlongZReverse, false, 0, {}},
        {Way::AlongZReverse, false, 50, {1, 3}},
        {Way::AlongZReverse, false, 100, {-3, -1, 1, 3}},
        {Way::AlongZReverse, true, 50, {-3, -1}},
        {Way::AlongXEvenly, false, 0, {}},
        {Way::AlongXEvenly, false, 50, {-3, -1, 1, 3}},
    };
    // Placed in rising order, because the results are compared in order. The two rows cross, and a
    // box 1 wide finds the row along its length but not the other.
    for (const int z : {-5, -3, -1, 1, 3, 5}) match.PlaceEnemy({}, Fixed(z));
    for (const int x : {-5, -3, -1, 1, 3, 5}) match.PlaceEnemy(Fixed(x), {});

    for (const bool rotatable : {false, true}) {
        for (const Case& c : cases) {
            engine::SceneObject& owner = Template<Box>();
            match.Set<Box>(owner, "m_transitionType", c.way);
            match.Set<Box>(owner, "m_rotatable", rotatable);
            match.Set<Box>(owner, "m_entityTransitionType", Box::EntitySourceType::Center);
            // The rotatable one faces +x and finds those along that axis.
            Box& box = Place<Box>(owner, rotatable ? Hundredths(25) : Fixed());
            box.SetBoxSize(Fixed(1), Fixed(8));
            box.SetTransitionPercent(Hundredths(c.hundredths), c.closing);
            EXPECT_EQ(Inside(box), c.inside) << engine::EnumName(c.way) << (c.closing ? " closing " : " opening ")
                                             << c.hundredths << (rotatable ? " rotatable" : "");
        }
    }
}

TEST_F(ZonesTest, BoxInFrontOfItsEntityGrowsFromEitherEnd) {
    for (const int z : {-1, 1, 3, 5, 7, 9}) match.PlaceEnemy({}, Fixed(z));
    engine::SceneObject& owner = Template<Box>();
    match.Set<Box>(owner, "m_rotatable", true);
    match.Set<Box>(owner, "m_transitionType", Box::Transition::AlongZFwd);
    Box& box = Place<Box>(owner);
    box.SetBoxSize(Fixed(1), Fixed(8));
    box.SetTransitionPercent(Fixed::Half, false);
    // The box reaches from its entity at 0 to 8. Half open it covers 0 to 4, and once turned
    // around 4 to 8, without a new percentage being set.
    EXPECT_THAT(Inside(box), ElementsAre(1, 3));
    box.ReverseTransitionType();
    EXPECT_THAT(Inside(box), ElementsAre(5, 7));
    // Its next use begins the way content has it.
    box.Init(&match.definition, nullptr);
    box.SetTransitionPercent(Fixed::Half, false);
    EXPECT_THAT(Inside(box), ElementsAre(1, 3));
}

TEST_F(ZonesTest, AutomaticBoxOpensAwayFromItsPlayer) {
    // Each box aims at its own player's enemies, so both places need a unit of either side. A
    // single result at a place shows that the friend there is passed over.
    for (const int z : {-3, 3}) {
        match.PlaceEnemy({}, Fixed(z));
        match.Place(match.enemy, match.local, {}, Fixed(z));
    }
    engine::SceneObject& owner = Template<Box>();
    for (MatchPlayer* player : match.players) {
        Box& box = *match.Place(owner, *player, {}, {}).GetComponent<Box>();
        box.Init(&match.definition, nullptr);
        box.SetBoxSize(Fixed(8));
        box.SetTransitionPercent(Fixed::Half, false);
        EXPECT_THAT(Inside(box), ElementsAre(player == &match.local ? -3 : 3));
    }
}

TEST_F(ZonesTest, StripTravelsThroughItsBoxAndIgnoresClosing) {
    // The strip takes half of 8, so it is 4 long. Along the axes its middle goes from -4 to 4: at
    // 0 it covers -6 to -2 and finds -5 and -3. The rotatable box runs from 0 to 8 and the strip's
    // middle from 2 to 6: at 0 it covers 0 to 4 and finds 1 and 3.
    struct Case {
        bool rotatable;
        int hundredths;
        std::vector<int> inside;
    };
    // Along the axes half of the strip lies outside at either end; the rotatable one stays in the box.
    const Case cases[] = {{false, 0, {-5, -3}}, {false, 50, {-1, 1}}, {false, 100, {3, 5}},
                          {true, 0, {1, 3}},    {true, 50, {3, 5}},   {true, 100, {5, 7}}};
    for (const int z : {-7, -5, -3, -1, 1, 3, 5, 7}) match.PlaceEnemy({}, Fixed(z));
    for (const Case& c : cases) {
        engine::SceneObject& owner = Template<EvenStrip>();
        match.Set<Strip>(owner, "m_transitionType", Box::Transition::AlongZFwd);
        match.Set<Strip>(owner, "m_rotatable", c.rotatable);
        Strip& strip = Place<Strip>(owner);
        strip.SetBoxSize(Fixed(2), Fixed(8));
        strip.SetTravellingRectFraction(Fixed::Half);
        strip.SetTransitionPercent(Hundredths(c.hundredths), false);
        // This closing call must change nothing: the expected places are those of the call before
        // it.
        strip.SetTransitionPercent(Hundredths(30), true);
        EXPECT_EQ(Inside(strip), c.inside) << c.hundredths << (c.rotatable ? " rotatable" : "");
    }
}

TEST_F(ZonesTest, StripIsTurnedAroundAndMovedAway) {
    for (const int z : {-7, -5, -3, -1, 1, 3, 5, 7}) match.PlaceEnemy({}, Fixed(z));
    engine::SceneObject& owner = Template<EvenStrip>();
    match.Set<Strip>(owner, "m_transitionType", Box::Transition::AlongZFwd);
    Strip& strip = Place<Strip>(owner);
    strip.SetBoxSize(Fixed(2), Fixed(8));
    strip.SetTravellingRectFraction(Fixed::Half);
    strip.SetTransitionPercent(Fixed(), false);
    EXPECT_EQ(strip.Direction().z, Fixed::One);
    strip.ReverseTransitionType();
    EXPECT_EQ(strip.Direction().z, -Fixed::One) << "it throws its victims the other way, too";
    // Still at 0 percent, the strip now starts from the other end and covers 2 to 6.
    EXPECT_EQ(Inside(strip), (std::vector{3, 5}));
    strip.SetOrigin({{}, {}, Fixed(-4)});
    // The origin at -4 shifts 2 to 6 down to -2 to 2, again without a new percentage.
    EXPECT_EQ(Inside(strip), (std::vector{-1, 1}));
}

TEST_F(ZonesTest, CircleGrowsFromItsCentreOrFillsFromItsRim) {
    using Way = TargetZone_Circle::Transition;
    struct Case {
        Way way;
        int hundredths;
        std::vector<int> inside;
    };
    // With a radius of 4, InsideOut at 50 reaches 2, the unit at 2 included. 150 is held to the
    // full radius, as a reach of 6 would take in the unit at 5. OutsideIn fills a ring from the
    // rim inwards: at 0 it has just the unit on the rim, at 50 those from 2 to 4. None ignores the
    // percentage.
    const Case cases[] = {
        {Way::InsideOut, 0, {}},  {Way::InsideOut, 50, {1, 2}},    {Way::InsideOut, 150, {1, 2, 3, 4}},
        {Way::OutsideIn, 0, {4}}, {Way::OutsideIn, 50, {2, 3, 4}}, {Way::None, 50, {1, 2, 3, 4}}};
    for (const int z : {1, 2, 3, 4, 5}) match.PlaceEnemy({}, Fixed(z));
    for (const Case& c : cases) {
        engine::SceneObject& owner = Template<TargetZone_Circle>();
        match.Set<TargetZone_Circle>(owner, "m_transitionType", c.way);
        match.Set<TargetZone_Circle>(owner, "m_radius", Fixed(4));
        TargetZone_Circle& circle = Place<TargetZone_Circle>(owner);
        circle.SetTransitionPercent(Hundredths(c.hundredths), false);
        EXPECT_THAT(Inside(circle), testing::UnorderedElementsAreArray(c.inside))
            << engine::EnumName(c.way) << " " << c.hundredths;
    }
}

TEST_F(ZonesTest, CircleTakesItsRadiusFromTheAbilityAndSparesItsParent) {
    // Replaced before Place, which hands the definition to Init. No m_radius is set here, so the 3
    // comes from the ability.
    match.definition =
        UnitDefinition(std::make_shared<QM::QMDataObject>(R"({"targetZone": {}, "heroAbility": {"radius": 3}})"));
    LockstepEntity& parent = match.PlaceEnemy({}, Fixed(1));
    match.PlaceEnemy({}, Fixed(2));
    engine::SceneObject& owner = Template<TargetZone_Circle>();
    match.Set<TargetZone_Circle>(owner, "m_ignoreParent", true);
    TargetZone_Circle& circle = Place<TargetZone_Circle>(owner, {}, &parent);
    EXPECT_EQ(circle.Radius(), Fixed(3));
    // The parent at 1 is an enemy within the radius and would be found as well without
    // m_ignoreParent.
    EXPECT_THAT(Inside(circle), ElementsAre(2));
}

// Two units at the side of the cone, with a radius of 1: one centre just inside, one just outside.
TEST_F(ZonesTest, ConeCountsBodiesAsItsCheckSays) {
    match.enemy.GetComponent<LockstepAttackable>()->CollisionRadius = Fixed::One;
    match.enemy.GetComponent<LockstepAttackable>()->AttackableRadius = Fixed::One;
    match.enemy.GetComponent<LockstepAttackable>()->EllipseAspectRatio = Fixed::One;
    // At a distance of 4 the cone is 1 + (7 - 1) * 4 / 8 = 4 wide, so its sides are 2 from the
    // middle. The body at 1.5 has its centre inside but sticks out; the one at 2.5 merely reaches
    // in. Touching takes both, Centre the first, Inside neither.
    const std::pair<RadiusCheckType, std::vector<int>> cases[] = {
        {RadiusCheckType::Touching, {4, 5, 6}}, {RadiusCheckType::Centre, {4, 5}}, {RadiusCheckType::Inside, {4}}};
    match.PlaceEnemy({}, Fixed(4));
    match.PlaceEnemy(Hundredths(150), Hundredths(400));
    match.PlaceEnemy(Hundredths(250), Hundredths(400));
    for (const auto& [check, inside] : cases) {
        engine::SceneObject& owner = Template<TargetZone_FrontalCone>();
        match.Set<TargetZone_FrontalCone>(owner, "m_radiusCheckType", check);
        match.Set<TargetZone_FrontalCone>(owner, "m_farWidth", Fixed(7));  // 4 wide where they stand
        match.Set<TargetZone_FrontalCone>(owner, "m_nearWidth", Fixed(1));
        match.Set<TargetZone_FrontalCone>(owner, "m_length", Fixed(8));
        TargetZone_FrontalCone& cone = Place<TargetZone_FrontalCone>(owner);
        EXPECT_EQ(Inside(cone), inside) << engine::EnumName(check);
        cone.SetTransitionPercent(Fixed(), false);
        EXPECT_THAT(Inside(cone), IsEmpty());
    }
}

TEST_F(ZonesTest, DormantUnitsAreLeftAloneWhereTargetsMustBeActive) {
    engine::SceneObject& sleeper = match.Template<UnitBase, LockstepAttackable>("sleeper");
    UnitBase& unit = match.Place<UnitBase>(sleeper, match.remote, {}, Fixed(1));
    match.PlaceEnemy({}, Fixed(2));  // no unit: always awake
    engine::SceneObject& owner = Template<Box>();
    match.Set<Box>(owner, "m_targetMustBeActive", true);
    Box& box = Place<Box>(owner);
    box.SetBoxSize(Fixed(8));
    EXPECT_THAT(Inside(box), ElementsAre(1, 2));
    // The zone looks again at each question, so this shows without another Init.
    unit.SetIsActivated(false);
    EXPECT_THAT(Inside(box), ElementsAre(2));
}

// --- A strip that sweeps the ground in front of its caster

TEST_F(ZonesTest, SweepReachesEachInItsWayOnce) {
    using Sweep = EvenSweep;
    engine::SceneObject& spell = match.Template<Sweep, TargetingComponent, AttackComponentBase>("sweep");
    match.AimAtEnemies<Sweep>(spell);
    match.Set<Sweep>(spell, "m_usePowerFallOff", true);
    // The sweep takes 1 second but the spell lives for 2, so it outlasts its strip.
    match.Set<Sweep>(spell, "m_abilityTotalTime", Fixed(1));
    match.Set<Sweep>(spell, "m_lifetime", Fixed(2));
    // 4 wide from end to end is 2 to either side, which leaves out the units at x = 3.
    match.Set<Sweep>(spell, "m_nearWidth", Fixed(4));
    match.Set<Sweep>(spell, "m_farWidth", Fixed(4));
    match.Set<Sweep>(spell, "m_length", Fixed(10));
    match.Set<Sweep>(spell, "m_activeZoneWidth", Fixed(1));
    match.stats[UnitStatType::AbilityDamage] = Fixed(40);

    LockstepEntity& caster = match.Place(match.enemy, match.local, {}, {});
    LockstepEntity& inTheWay = match.PlaceEnemy({}, Fixed(5));
    LockstepEntity& aside = match.PlaceEnemy(Fixed(3), Fixed(5));
    LockstepEntity& late = match.PlaceEnemy(Fixed(3), Fixed(2));
    const EntityHandle sweep = match.Cast(spell, {}, Fixed(8), &caster);

    match.RunFrames(10);
    EXPECT_EQ(HealthOf(inTheWay), 100);
    match.RunFrames(10);
    const int afterHit = HealthOf(inTheWay);
    // At 0.4 of the way the fall-off leaves 0.6, so the hit costs 40 * 0.6 = 24 of 100. A frame
    // sooner or later shifts that by about 40 / 30 = 1.3, within the tolerance of 2.
    EXPECT_NEAR(afterHit, 76, 2);                           // reached after 0.4 s
    late.Position.SetCurrent(FixedVec3({}, {}, Fixed(2)));  // behind the strip
    // Makes 59 frames in all, just short of the spell's 2 seconds. The strip has finished by then,
    // and the unchanged health shows that its one hit was not repeated.
    match.RunFrames(39);
    EXPECT_EQ(HealthOf(inTheWay), afterHit);
    EXPECT_EQ(HealthOf(aside), 100);
    EXPECT_EQ(HealthOf(late), 100);
    EXPECT_EQ(HealthOf(caster), 100);
    EXPECT_TRUE(sweep);
    match.RunFrames(3);
    EXPECT_FALSE(sweep);
}

}  // namespace
