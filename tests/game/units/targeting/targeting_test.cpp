/*
 * Checks whom a wolf picks as its target. The arena holds one wolf at the origin, and the tests
 * place sheep and generals around it, change their kind, place or state, and ask the wolf's
 * targeting component again. FindTarget(true) chooses afresh, while FindTarget(false) may keep the
 * target already held, so it matters which of the two is called and what was asked before.
 */
#include <gtest/gtest.h>

#include "tests/game/units/unit_arena.h"

namespace {

// The wolf's range is 10, and its priority asset lists Ground, Troop and Hero with heroes counted
// double; Air is left out, which a test relies on.
const std::vector<TestContent> c_content = {
    {"priority", R"({"asset": "UnitTargetingPriority", "TargetUnitSubTypes": ["Ground", "Troop", "Hero"],
                     "Multiplier_Hero": 2})",
     ""},
    {"wolf",
     R"({"components": [{"class": "UnitBase", "UnitSubtypes": "Ground"},
                        {"class": "UnitTargetingComponent", "m_targetingPriority": "priority"}]})",
     R"("behaviourTargetter": {"aggroRange": 10})"},
    {"sheep",
     R"({"components": [{"class": "UnitBase", "UnitSubtypes": "Ground"}, {"class": "LockstepAttackable"},
                        {"class": "PretendedAttack"}]})",
     R"("attackable": {})"},
    {"general", R"({"components": [{"class": "GeneralUnit"}, {"class": "LockstepAttackable"}]})",
     R"("category": "general")"},
};

class TargetingTest : public testing::Test {
protected:
    UnitBase& Sheep(int x, int z) { return arena.Place("sheep", *arena.far, x, z); }
    UnitTargetingComponent& Eyes() { return *wolf->Targeter(); }

    // The arena comes before the wolf, which is placed in it while the fixture is built.
    UnitArena arena{c_content};
    UnitBase* wolf = &arena.Place("wolf", *arena.near, 0, 0);
};

TEST_F(TargetingTest, TheBestScoreWinsAndTheEarlierOfEqualOnes) {
    UnitBase& left = Sheep(-5, 0);
    UnitBase& right = Sheep(5, 0);
    const auto expectChoice = [&](UnitBase& wanted, const char* why) {
        EXPECT_EQ(Eyes().FindTarget(true), &wanted) << why;
    };
    EXPECT_EQ(wolf->DistanceToMoveTarget(), 0) << "it has no target yet";
    expectChoice(left, "equal scores keep the earlier");
    // The distance is squared: 5 units away gives 25.
    EXPECT_EQ(wolf->DistanceToMoveTarget(), Fixed(25).RawValue);
    EXPECT_EQ(Eyes().UnitTargetingPriority()->ToString(), "Hero, Ground, Troop");

    right.UnitSubtypes = UnitSubTypes::Hero;
    expectChoice(right, "heroes count twice");
    arena.AttackOf(left).victim = wolf;
    expectChoice(right, "an attacker only one and a half times");
    left.Position.Init(arena.At(-1, 0));
    expectChoice(left, "but a near one more still");
    left.UnitSubtypes = UnitSubTypes::Air;
    expectChoice(right, "flyers are none of its targets");
    left.UnitSubtypes = UnitSubTypes::Ground;
    left.SetIsTargetable(false);
    expectChoice(right, "what can't be targeted is none either");
}

TEST_F(TargetingTest, StaysWithWhomItHasStruck) {
    UnitBase& first = Sheep(-5, 0);
    UnitBase& second = Sheep(5, 0);
    ASSERT_EQ(Eyes().FindTarget(false), &first);
    // Now 4 away against 5, the second would win a fresh choice; the blow struck at the first
    // holds the wolf to it.
    second.Position.Init(arena.At(4, 0));
    Eyes().IncrementCurrentTargetAttackedCounter();
    EXPECT_EQ(Eyes().FindTarget(false), &first);
    EXPECT_EQ(Eyes().FindTarget(true), &second) << "afresh, the nearer one is better";
}

TEST_F(TargetingTest, MarchesOnTheGeneralWhenNobodyIsNear) {
    EXPECT_EQ(Eyes().FindTarget(false), nullptr);
    UnitBase& general = arena.Place("general", *arena.far, 0, 20);
    arena.Place("general", *arena.near, 0, -20);
    arena.match.RunFrames(1);
    EXPECT_EQ(Eyes().FindTarget(false), &general);
    // At 11 the sheep is outside the range of 10 and the march goes on; at exactly 10 it is
    // inside.
    Sheep(0, 11);
    EXPECT_EQ(Eyes().FindTarget(false), &general);
    UnitBase& near = Sheep(0, 10);
    EXPECT_EQ(Eyes().FindTarget(false), &near);
}

TEST_F(TargetingTest, ATauntHoldsUntilTheTaunterIsDead) {
    UnitBase& near = Sheep(1, 0);
    // Both taunters stand 20 away, twice the wolf's range, so a taunt works beyond it.
    UnitBase& taunter = Sheep(20, 0);
    UnitBase& other = Sheep(-20, 0);
    EXPECT_TRUE(Eyes().ForceTarget(&taunter, false));
    EXPECT_FALSE(Eyes().ForceTarget(&other, false)) << "one taunt at a time";
    EXPECT_EQ(Eyes().FindTarget(true), &taunter);
    EXPECT_TRUE(Eyes().ForceTarget(&other, true)) << "unless it is forced";
    EXPECT_EQ(Eyes().FindTarget(true), &other);
    other.Attackable()->IsDead = true;
    EXPECT_TRUE(Eyes().NeedToReevaluateTarget());
    EXPECT_EQ(Eyes().FindTarget(true), &near);
    EXPECT_FALSE(Eyes().ForceTarget(&other, true)) << "the dead taunt nobody";
}

TEST_F(TargetingTest, LooksAgainInTheSeventhStep) {
    Sheep(5, 0);
    Eyes().FindTarget(false);
    // A choice stands for six frames; the seventh asks for a new one.
    arena.match.RunFrames(6);
    EXPECT_FALSE(Eyes().NeedToReevaluateTarget());
    arena.match.RunFrames(1);
    EXPECT_TRUE(Eyes().NeedToReevaluateTarget());
}

}  // namespace
