/*
 * Plays units in a prepared arena to check how each kind of move component behaves over time:
 * charging, flying height, turning on the spot, a leash, weaving, waiting for an egg, being
 * thrown, and spawning in formation. The content table holds a small prefab for each kind, and the
 * tests place one by name, give it a target and run frames, 30 to the second. Counts of frames are
 * therefore part of what is checked. SquadTest adds Play, which spawns a squad and returns where
 * its units stand. Destroyed units leave only with a further frame and may then be handed out
 * again.
 */
#include <gtest/gtest.h>

#include "game/units/movement/charge.h"
#include "game/units/projectiles/range_attacking_entity.h"
#include "tests/game/units/unit_arena.h"

namespace {

const std::string c_walker =
    R"({"components": [{"class": "UnitBase", "UnitSubtypes": "Ground"}, {"class": "LockstepAttackable"},
                       {"class": "PretendedAttack"}, {"class": "MoveComponentGround", "m_turnRate": 4}]})";

// The settings are pasted in straight after the radius, so they must be empty or begin with a
// comma.
std::string Squad(const std::string& settings) {
    return R"({"components": [{"class": "UnitGroupSpawner", "m_amountToSpawn": 4, "m_spawnRadius": 2)" + settings +
           "}]}";
}
const std::string c_squadCard = R"("playerSpawnable": {}, "unitData": {"unitIdToSpawn": "footman"})";

// Each entry has a name, the JSON of its object and further card fields, which stay empty for
// plain assets such as the turn animation.
const std::vector<TestContent> c_walkers = {
    {"footman", c_walker, R"("behaviourMove": {})"},
    {"rider",
     R"({"components": [{"class": "UnitBase"}, {"class": "PretendedAttack"},
                        {"class": "MoveComponentCharge", "m_turnRate": 4}]})",
     R"("behaviourMove": {"movementSpeed": 1, "chargeSpeed": 5})"},
    {"dragon",
     R"({"components": [{"class": "UnitBase"}, {"class": "MoveComponentAir", "m_turnRate": 4,
                         "m_normalFlyingHeight": 4, "m_attackGroundFlyingHeight": 2}]})",
     R"("behaviourMove": {})"},
    {"turn", R"({"asset": "AnimationClip"})", ""},
    {"turns", R"({"asset": "UnitAnimationMetaData", "TurnOnSpotAnimationData": {
                  "m_minAngleToAnimate": 45, "m_smallTurnDuration": 0.5, "m_smallTurnAnimLength": 1,
                  "m_smallTurnAngle": 90, "m_smallTurnCW": "turn", "m_smallTurnCCW": "turn"}})",
     ""},
    {"mammoth",
     R"({"components": [{"class": "UnitBase", "m_animationMetaData": "turns"},
                        {"class": "MoveComponentGround", "m_turnRate": 4}]})",
     R"("behaviourMove": {})"},
    {"guard",
     R"({"components": [{"class": "UnitBase"}, {"class": "MoveComponentGroundLockedPosition", "m_turnRate": 4,
                         "m_positionOffset": [0, 0, 3]}]})",
     R"("behaviourMove": {})"},
    {"reveller",
     R"({"components": [{"class": "UnitBase"}, {"class": "MoveComponentRevellerOfVeyliss", "m_turnRate": 6},
                        {"class": "UnitTargetingComponent"}]})",
     R"("behaviourMove": {"waveWidth": 2})"},
    {"hatchling", R"({"components": [{"class": "UnitBase"}, {"class": "LockToParentWhileSpawningComponent"},
                                     {"class": "MoveComponentGround"}]})",
     R"("behaviourMove": {})"},
    {"mine",
     R"({"components": [{"class": "RangeAttackingEntity", "m_moveCompThrownObj": "./", "m_targetingComponent": "./"},
                        {"class": "TargetingComponent"}, {"class": "MoveComponentThrownObject", "m_moveSpeed": 3}]})",
     R"("playerSpawnable": {})"},
    {"squad", Squad(""), c_squadCard},
    {"squadWithoutRoom", Squad(R"(, "m_minDistanceFromArenaEdge": 1000)"), c_squadCard},
};

class MovementTest : public testing::Test {
protected:
    UnitArena arena{c_walkers};
};

TEST_F(MovementTest, ARiderChargesAfterTwoSecondsOfWalkingUntilItStops) {
    UnitBase* rider = &arena.Place("rider", *arena.near, 0, -15);
    rider->MoveComponent()->BT_SetTarget(arena.far);
    // Holds because the rider's prefab has a MoveComponentCharge as its move component; the
    // footman's has not.
    const auto* charge = static_cast<MoveComponentCharge*>(rider->MoveComponent());
    EXPECT_TRUE(rider->MoveComponent()->BT_CanCharge());
    EXPECT_FALSE(arena.Place("footman", *arena.near, 9, -15).MoveComponent()->BT_CanCharge());
    // Not charging and walking speed are checked together, so a state that changes without its
    // speed shows up.
    const auto expectWalks = [&](const char* when) {
        EXPECT_FALSE(charge->BT_IsCharging()) << when;
        EXPECT_EQ(charge->GetMovementSpeed(), Fixed(1)) << when;
    };

    // Stopping before there was any charge must neither start one nor disturb the speed.
    rider->MoveComponent()->SetAllowedToMove(false);
    arena.match.RunFrames(1);
    expectWalks("when it stops before its first charge");
    rider->MoveComponent()->SetAllowedToMove(true);
    // Two seconds are 60 frames. After 61 the rider still walks at 1, and the next frame brings
    // the charge and a speed of 5, so both sides of the change are held.
    arena.match.RunFrames(61);
    expectWalks("for two seconds");
    arena.match.RunFrames(1);
    EXPECT_TRUE(charge->BT_IsCharging());
    EXPECT_EQ(charge->GetMovementSpeed(), Fixed(5));

    // Coming close enough to attack must not end the charge, or the strike would lose it; only the
    // stop further down does.
    arena.AttackOf(*rider).isClose = true;
    arena.match.RunFrames(1);
    EXPECT_TRUE(charge->BT_IsCharging()) << "it strikes with its charge";

    arena.AttackOf(*rider).isClose = false;
    rider->MoveComponent()->SetAllowedToMove(false);
    arena.match.RunFrames(1);
    expectWalks("once it stopped");

    rider->MoveComponent()->SetAllowedToMove(true);
    // The same 62 frames as before: the stop set the waiting time back to its start, and no
    // walking from earlier is credited.
    arena.match.RunFrames(62);
    ASSERT_TRUE(charge->BT_IsCharging());
    rider->Destroy();
    arena.match.RunFrames(1);
    // Being the same object is asserted first, since only a reused rider could bring its charge
    // along from its former life.
    ASSERT_EQ(&arena.Place("rider", *arena.near, 0, -15), rider) << "the pool hands out the same one";
    expectWalks("in its next life");
}

TEST_F(MovementTest, AFlyerComesLowerForWhatStandsOnTheGround) {
    // Of the two heights in the prefab, 2 is for targets on the ground, objectives included, and 4
    // for those in the air.
    const std::pair<UnitSubTypes, float> cases[] = {
        {UnitSubTypes::Ground, 2.0f}, {UnitSubTypes::Objective, 2.0f}, {UnitSubTypes::Air, 4.0f}};
    for (const auto& [targetIs, height] : cases) {
        UnitBase& dragon = arena.Place("dragon", *arena.near, 0, 0);
        UnitBase& target = arena.Place("footman", *arena.far, 0, 12);
        // Written after placing in every round, so a reused footman doesn't keep the kind from the
        // round before.
        target.UnitSubtypes = targetIs;
        target.MoveComponent()->SetAllowedToMove(false);
        dragon.MoveComponent()->BT_SetTarget(&target);
        EXPECT_EQ(dragon.Position.Current().y, Fixed(4)) << "far from it";
        // Five seconds, enough to cover the 12 units and settle at the new height, which is
        // reached gradually and so compared with a tolerance.
        arena.match.RunFrames(150);
        EXPECT_NEAR(dragon.Position.Current().y.FloatValue(), height, 0.05f) << engine::EnumName(targetIs);
        dragon.Destroy();
        target.Destroy();
        arena.match.RunFrames(1);
    }
}

TEST_F(MovementTest, AMountedUnitTurnsOnTheSpotUnlessItIsHasted) {
    for (const bool isHasted : {false, true}) {
        UnitBase& mammoth = arena.Place("mammoth", *arena.near, 0, 0);
        if (isHasted) mammoth.MoveComponent()->ApplyStatBoost(Fixed(2), Fixed(10));
        // The target is straight behind. Half a turn is well over the 45 degrees from which the
        // turn is animated.
        mammoth.MoveComponent()->BT_SetTarget(arena.At(0, -10));
        const auto& ground = static_cast<MoveComponentGround&>(*mammoth.MoveComponent());

        // The turn lasts 0.5 seconds, or 15 frames, so 14 fall inside it and 16 are past it.
        arena.match.RunFrames(14);
        EXPECT_EQ(ground.IsTurningOnTheSpot(), !isHasted);
        // One comparison for both rounds: the unit that turns hasn't left its place, and the
        // hasted one is already under way.
        EXPECT_EQ(mammoth.Position.Current() == arena.At(0, 0), !isHasted);
        arena.match.RunFrames(2);
        EXPECT_FALSE(ground.IsTurningOnTheSpot()) << "half a second is over";
        if (!isHasted) {
            // Angles are counted in whole turns, so Half means facing backwards; wrapping makes
            // equal directions compare equal.
            EXPECT_EQ(Fixed::WrapAngle(mammoth.Orientation.Current()), Fixed::Half);
        }
        arena.match.RunFrames(30);
        EXPECT_LT(mammoth.Position.Current().z, Fixed(-1));
    }
}

TEST_F(MovementTest, ALeashedGuardFightsOnlyNearItsMaster) {
    UnitBase& guard = arena.Place("guard", *arena.near, 0, -17);
    UnitBase& enemy = arena.Place("footman", *arena.far, 3, -22);
    enemy.MoveComponent()->SetAllowedToMove(false);
    guard.MoveComponent()->BT_SetTarget(&enemy);
    const auto expectGuardAt = [&](float x, float z, const char* why) {
        arena.match.RunFrames(150);
        EXPECT_NEAR(guard.Position.Current().x.FloatValue(), x, 0.1f) << why;
        EXPECT_NEAR(guard.Position.Current().z.FloatValue(), z, 0.1f) << why;
    };
    // The numbers fit a leash of 3, the length of the offset, round a master at (0, -20). The
    // enemy is 3 aside and 2 behind, about 3.61 away. Shortened to 3, that direction gives 2.5 and
    // 1.66, hence (2.5, -21.66).
    expectGuardAt(2.5f, -21.66f, "as near to the enemy as its leash allows");
    // Now the enemy is 5 from the master. The guard gives up instead of waiting at the end of its
    // leash, and returns to 3 in front of the master.
    enemy.Position.Init(arena.At(3, -24));
    expectGuardAt(0, -17, "back in its place before its master");
}

TEST_F(MovementTest, ARevellerWeavesOnItsWay) {
    UnitBase& reveller = arena.Place("reveller", *arena.near, 0, -15);
    reveller.MoveComponent()->BT_SetTarget(arena.far);
    // The footman has the same x as the reveller, so the straight way needs no turning and a
    // heading to either side comes from the weaving.
    ASSERT_TRUE(reveller.Targeter()->ForceTarget(&arena.Place("footman", *arena.far, 0, 19), false));
    Fixed farthestLeft, farthestRight;
    for (int frame = 0; frame < 60; ++frame) {
        arena.match.RunFrames(1);
        // Measured against straight ahead, negative on one side and positive on the other. The
        // extremes over two seconds must pass 0.05 of a turn, 18 degrees, both ways.
        const Fixed heading = Fixed::CompareAngles(Fixed::Zero, reveller.Orientation.Current());
        farthestLeft = Fixed::Min(farthestLeft, heading);
        farthestRight = Fixed::Max(farthestRight, heading);
    }
    EXPECT_LT(farthestLeft.FloatValue(), -0.05f);
    EXPECT_GT(farthestRight.FloatValue(), 0.05f);
}

TEST_F(MovementTest, AHatchlingStaysWhereItsEggLayUntilThatIsGone) {
    TestEntity& egg = arena.match.Spawn(*arena.match.idlerTemplate);
    UnitBase* hatchling = nullptr;
    // The hatchling has to appear in the very step in which its egg is destroyed, while the egg
    // can still be given as its parent. The callback gets whichever entity is stepped, so others
    // are passed over.
    TestEntity::onStep = [&](TestEntity& stepped) {
        if (&stepped != &egg) return;
        egg.Destroy();
        hatchling =
            arena.SpawnUnit("hatchling", &egg, arena.At(1, 0), EntitySpawnType::Default, 0, nullptr, nullptr)->AsUnit();
    };
    arena.match.RunFrames(1);
    // It was spawned at (1, 0) but stands where the egg was.
    EXPECT_EQ(hatchling->Position.Current(), arena.At(0, 0));
    // The permission is asked for but not granted while the egg counts as its parent; a frame
    // later the same call works.
    hatchling->MoveComponent()->SetAllowedToMove(true);
    EXPECT_FALSE(hatchling->MoveComponent()->AllowedToMove());

    arena.match.RunFrames(1);
    hatchling->MoveComponent()->SetAllowedToMove(true);
    EXPECT_TRUE(hatchling->MoveComponent()->AllowedToMove());
}

TEST_F(MovementTest, AThrownMineWakesWhereItLands) {
    // 6 units at a speed of 3 take two seconds, 60 frames, and landing takes one more. At distance
    // 0 that one frame remains.
    const std::pair<int, int> distancesAndFrames[] = {{6, 61}, {0, 1}};
    for (const auto& [distance, frames] : distancesAndFrames) {
        const FixedVec3 target = arena.At(0, -20 + distance);
        auto& mine = static_cast<RangeAttackingEntity&>(
            *arena.SpawnUnit("mine", arena.near, target, EntitySpawnType::Default, 0, nullptr, nullptr));
        // It is spawned with the target as its place, yet starts at the thrower.
        EXPECT_EQ(mine.Position.Current(), arena.near->Position.Current());
        // Stops one frame short of landing, so a mine that wakes too early is caught as well as
        // one that wakes late.
        arena.match.RunFrames(frames - 1);
        EXPECT_FALSE(mine.IsActive()) << distance;
        arena.match.RunFrames(1);
        EXPECT_TRUE(mine.IsActive()) << distance;
        EXPECT_EQ(mine.Position.Current(), target);
    }
}

class SquadTest : public MovementTest {
protected:
    // Where the units of the squad stand, seen from their spawner.
    std::vector<std::pair<int, int>> Play(const char* card, LockstepEntity& commander) {
        const FixedVec3 centre = arena.At(5, 0);
        spawner = arena.SpawnUnit(card, &commander, centre, EntitySpawnType::Default, 0, nullptr, nullptr);
        // The units must stand before they are listed, and everything attackable is taken for the
        // squad, so no other units may be about.
        arena.match.RunFrames(2);
        std::vector<std::pair<int, int>> places;
        for (const LockstepEntity* unit : arena.match.Entities().GetAllAttackables()) {
            const FixedVec3 place = unit->Position.Current() - centre;
            // Rounded to whole units, so small errors from the sines of the formation don't
            // matter.
            places.emplace_back(Fixed::RoundToInt(place.x), Fixed::RoundToInt(place.z));
            EXPECT_EQ(unit->Faction(), commander.Faction());
        }
        arena.match.RunFrames(1);
        EXPECT_FALSE(spawner) << "its work is done";
        return places;
    }

    // Turns false once the spawner has left, which a plain pointer could not tell.
    EntityHandle spawner;
};

TEST_F(SquadTest, StandsInFormationAndTheFarSidesIsAMirrorImage) {
    // Four units on a circle of radius 2 stand a quarter turn apart. The order counts in the
    // comparison, as it shows which way round they were placed.
    const std::vector<std::pair<int, int>> nearSide{{2, 0}, {0, -2}, {-2, 0}, {0, 2}};
    EXPECT_EQ(Play("squad", *arena.near), nearSide);
    // Play would list the first squad again if it were still there.
    for (LockstepEntity* unit : arena.match.Entities().GetAllAttackables()) unit->Destroy();
    arena.match.RunFrames(1);
    // Only z changes its sign, so both players see the same formation from their own side.
    const std::vector<std::pair<int, int>> farSide{{2, 0}, {0, 2}, {-2, 0}, {0, -2}};
    EXPECT_EQ(Play("squad", *arena.far), farSide);
}

TEST_F(SquadTest, ItsSpawnerLeavesEvenWhenNobodyFindsRoom) {
    // No place is 1000 away from the edge, so nobody is spawned, and Play still checks that the
    // spawner goes.
    EXPECT_TRUE(Play("squadWithoutRoom", *arena.near).empty());
}

}  // namespace
