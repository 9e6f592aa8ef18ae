/*
 * Checks how timed multipliers on a stat stack, run out and report their end. A test adds
 * modifiers, advances time with LockstepSimulate and compares the product of what still counts.
 * Removal, a zero duration and callbacks that change the stack during a step get a test each.
 */
#include "game/units/stats/unit_stat_modifier.h"

#include <gtest/gtest.h>

namespace {

constexpr Fixed c_step = Fixed::CreateFromHundredths(10);
constexpr Fixed c_double = Fixed(2);

TEST(UnitStatModifier, MultipliersStackUntilTheirTimeIsOver) {
    UnitStatModifier speed;
    speed.AddModifier(Fixed::Half, c_step * 2);
    speed.AddModifier(Fixed::Half, c_step);
    // 0.5 * 0.5 = 0.25; the longer one has 0.2 left.
    EXPECT_EQ(speed.GetModifier(), Fixed::CreateFromHundredths(25));
    EXPECT_EQ(speed.GetLongestTimeRemaining(), c_step * 2);

    speed.LockstepSimulate(c_step);
    EXPECT_EQ(speed.GetModifier(), Fixed::Half) << "one that ends in a step doesn't scale it";
    speed.LockstepSimulate(c_step);
    EXPECT_EQ(speed.GetModifier(), Fixed::One);
    EXPECT_FALSE(speed.IsModifierActive());
    EXPECT_EQ(speed.GetLongestTimeRemaining(), Fixed::Zero);
}

TEST(UnitStatModifier, WhatIsRemovedCountsUntilTheNextStep) {
    UnitStatModifier speed;
    int ended = 0;
    const auto slow = speed.AddModifier(Fixed::Half, Fixed(5), [&] { ++ended; });
    speed.LockstepSimulate(c_step);
    EXPECT_FALSE(speed.HasModifierChanged());

    // Taken out twice, it ends once. The half still counts until the next step, while the change
    // is reported at once.
    speed.RemoveModifier(slow);
    speed.RemoveModifier(slow);
    EXPECT_EQ(ended, 1);
    EXPECT_TRUE(speed.HasModifierChanged());
    EXPECT_EQ(speed.GetModifier(), Fixed::Half);
    speed.LockstepSimulate(c_step);
    EXPECT_EQ(speed.GetModifier(), Fixed::One);

    speed.AddModifier(Fixed::Half, Fixed(5), [&] { ++ended; });
    speed.Clear();
    EXPECT_EQ(ended, 1) << "clearing is no end";
}

TEST(UnitStatModifier, WithoutTimeItEndsBeforeItCounts) {
    UnitStatModifier speed;
    bool ended = false;
    speed.AddModifier(Fixed::Half, Fixed::Zero, [&] { ended = true; });
    EXPECT_TRUE(ended);
    EXPECT_EQ(speed.GetModifier(), Fixed::One);
    EXPECT_FALSE(speed.IsModifierActive());
}

TEST(UnitStatModifier, EndsMayChangeTheStack) {
    UnitStatModifier speed;
    int ended = 0;
    // Declared ahead because the callback captures it by reference and reads it in a later step,
    // after the assignment.
    UnitStatModifier::Handle ending;
    const auto oldest = speed.AddModifier(Fixed::Half, Fixed(1), [&] { ++ended; });
    const auto older = speed.AddModifier(c_double, Fixed(1));
    ending = speed.AddModifier(Fixed::Half, c_step, [&] {
        speed.RemoveModifier(ending);  // itself: ended already
        speed.RemoveModifier(oldest);
        speed.AddModifier(Fixed(3), Fixed(1));
    });
    const auto newest = speed.AddModifier(c_double, Fixed(1));

    speed.LockstepSimulate(c_step);
    EXPECT_EQ(ended, 1);
    // Both halves are gone, one run out and one removed, which leaves the doubles and the triple
    // added in the callback: 2 * 3 * 2 = 12.
    EXPECT_EQ(speed.GetModifier(), Fixed(2 * 3 * 2));
    EXPECT_EQ(older->TimeRemaining, Fixed(1) - c_step) << "each loses the step once";
    EXPECT_EQ(newest->TimeRemaining, Fixed(1) - c_step);
    EXPECT_EQ(speed.GetLongestTimeRemaining(), Fixed(1)) << "the new one begins with the next step";
}

}  // namespace
