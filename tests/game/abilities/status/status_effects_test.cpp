/*
 * Plays poison, slows, stuns and other status effects out on one unit and checks its health,
 * speed, target or list of current effects afterwards. The fixture places a victim and two enemy
 * units that serve as distinct sources. Tests add effects through match.Apply or the unit's own
 * effect manager, then run frames, at 30 to the second. A damaging effect is given as an amount
 * spread over a time in seconds.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "tests/game/abilities/effects_match.h"

namespace {

using testing::ElementsAre;
using testing::Pair;
using Type = StatusEffectType;

class StatusEffects : public testing::Test {
protected:
    // This body runs before the members are destroyed, so match still exists while the process is
    // reset.
    ~StatusEffects() override { engine::ResetProcess(); }

    // Frame by frame, whenever the unit's health changes: the frame and the loss.
    std::vector<std::pair<int, int>> Losses(const UnitBase& unit, int frames) {
        std::vector<std::pair<int, int>> losses;
        for (int frame = 1; frame <= frames; ++frame) {
            const Fixed before = match.HealthOf(unit);
            match.RunFrames(1);
            const Fixed loss = before - match.HealthOf(unit);
            // Frames count from 1 at the call, not from the start of the effect; a gain in health
            // would show as a negative loss.
            if (loss != Fixed::Zero) losses.emplace_back(frame, loss.IntValue());
        }
        return losses;
    }

    EffectsMatch match;
    engine::SceneObject& footman =
        match.Template<UnitBase, MoveComponentGround, AttackComponentBase, UnitTargetingComponent>("footman");
    UnitBase& victim = match.Place(footman, match.local);
    UnitBase& witch = match.Place(footman, match.remote, 20);
    UnitBase& warlock = match.Place(footman, match.remote, 24);
};

TEST_F(StatusEffects, PoisonTicksAtBothEndsOfItsTime) {
    // 6 over 3 seconds makes 2 a tick, 30 frames apart. With a tick at both ends there are four of
    // them, so 8 is lost, not 6.
    match.Apply(Type::Poison, victim, Fixed(6), Fixed(3));
    EXPECT_THAT(Losses(victim, 150), ElementsAre(Pair(1, 2), Pair(31, 2), Pair(61, 2), Pair(91, 2)));
}

TEST_F(StatusEffects, TheWorstPoisonActsFirst) {
    match.Apply(Type::Poison, victim, Fixed(20), Fixed(4), &witch);
    match.Apply(Type::Poison, victim, Fixed(14), Fixed(2), &warlock);
    // A tick costs 14 / 2 = 7 from the warlock and 20 / 4 = 5 from the witch. Her time runs on
    // while his poison acts, which leaves her the ticks at 91 and 121.
    EXPECT_THAT(Losses(victim, 200), ElementsAre(Pair(1, 7), Pair(31, 7), Pair(61, 7), Pair(91, 5), Pair(121, 5)));
}

TEST_F(StatusEffects, ASourceThatComesAgainOnlyRenewsItsTime) {
    match.Apply(Type::Poison, victim, Fixed(4), Fixed(2), &witch);
    match.RunFrames(30);
    match.Apply(Type::Poison, victim, Fixed(90), Fixed(1), &witch);
    // The tick of the very first frame is over before Losses starts counting. The later 90 is not
    // taken over: a tick still costs 4 / 2 = 2.
    EXPECT_THAT(Losses(victim, 100), ElementsAre(Pair(1, 2), Pair(31, 2)));
}

TEST_F(StatusEffects, TotalsWithTooFastTicksStillHurt) {
    StatusEffectData& poison = *match.GetStatusEffectCollection()->GetEffectDataForType(Type::Poison);
    // Goes around match.Apply to pass its own tick interval, the smallest positive Fixed. The loss
    // must still come near the total of 10.
    victim.GetStatusEffectManager()->AddStatusEffect(poison, Fixed(10), Fixed::One, Fixed::CreateRaw(1), false,
                                                     nullptr);
    match.RunFrames(40);
    EXPECT_LT(match.HealthOf(victim), Fixed(91));
    EXPECT_GT(match.HealthOf(victim), Fixed(88));
}

TEST_F(StatusEffects, StunAndFearEndSeparately) {
    match.Apply(Type::Stun, victim, {}, Fixed::One);
    match.Apply(Type::Fear, victim, {}, Fixed(2));
    // 40 frames are past the stun's 30 but within the fear's 60.
    match.RunFrames(40);
    EXPECT_TRUE(victim.BT_IsFrozen()) << "fear holds it";
    match.RunFrames(30);
    EXPECT_FALSE(victim.BT_IsFrozen());
}

TEST_F(StatusEffects, TheStrongestSlowActsAndIsLiftedWithItsSource) {
    const MoveComponentBase& legs = *victim.MoveComponent();
    const Fixed full = legs.GetMovementSpeed();
    const auto speed = [&] {
        match.RunFrames(1);
        return legs.GetMovementSpeed() * 4;
    };
    // Raw 4096 is one, so 2048 leaves half the speed and 1024 a quarter: the smaller factor is the
    // stronger slow.
    match.Apply(Type::Slow, victim, Fixed::CreateRaw(2048), Fixed::One, &witch);
    EXPECT_EQ(speed(), full * 2);
    match.Apply(Type::Slow, victim, Fixed::CreateRaw(1024), Fixed::One, &warlock);
    EXPECT_EQ(speed(), full);
    victim.GetStatusEffectManager()->RemoveStatusEffect(Type::Slow, warlock);
    EXPECT_EQ(speed(), full * 2);
    victim.GetStatusEffectManager()->RemoveStatusEffect(Type::Slow, witch);
    EXPECT_EQ(speed(), full * 4);
}

TEST_F(StatusEffects, ASlowThatComesAsTheLastOneRunsOutActs) {
    const Fixed full = victim.MoveComponent()->GetMovementSpeed();
    match.Apply(Type::Slow, victim, Fixed::Half, Fixed::One, &witch);
    match.RunFrames(31);
    ASSERT_EQ(victim.MoveComponent()->GetMovementSpeed(), full);
    match.Apply(Type::Slow, victim, Fixed::Half, Fixed::One, &warlock);
    match.RunFrames(2);
    EXPECT_EQ(victim.MoveComponent()->GetMovementSpeed() * 2, full);
    match.RunFrames(31);
    EXPECT_EQ(victim.MoveComponent()->GetMovementSpeed(), full);
}

TEST_F(StatusEffects, AConfusedUnitTurnsOnItsFriends) {
    UnitBase& friendNearby = match.Place(footman, match.local, 2);
    match.Apply(Type::Confuse, victim, {}, Fixed::One);
    EXPECT_EQ(victim.Targeter()->Target(), &friendNearby);
    match.RunFrames(40);
    EXPECT_EQ(victim.Targeter()->Target(), nullptr);
    EXPECT_FALSE(victim.IsConfused);
}

TEST_F(StatusEffects, TheTypeAddedNextTakesTheFreedPlaceInTheOrder) {
    match.Apply(Type::Poison, victim, Fixed(10), Fixed(2));
    match.Apply(Type::Burn, victim, Fixed(60), Fixed::One);
    victim.GetStatusEffectManager()->RemoveStatusEffect(Type::Poison);
    match.Apply(Type::Heal, victim, Fixed(60), Fixed::One);
    match.RunFrames(1);
    // Heal took poison's place ahead of burn and met full health, so 100 - 60 = 40 remains. The
    // other order would end at 100.
    EXPECT_EQ(match.HealthOf(victim), Fixed(40)) << "healed in vain before it burnt";
}

TEST_F(StatusEffects, WhoCannotBeAffectedIsSpared) {
    UnitStatusEffects& effects = *victim.GetStatusEffectManager();
    match.Apply(Type::Taunt, victim, Fixed::One, Fixed::One);  // nothing implements it
    effects.Enabled = false;
    match.Apply(Type::Freeze, victim, Fixed::One, Fixed::One);
    effects.Enabled = true;
    // Still empty once Enabled is back: the freeze was refused, not put off.
    EXPECT_THAT(effects.GetCurrentStatusEffects(), ElementsAre());

    match.Apply(Type::Confuse, victim, {}, Fixed::One);
    match.Apply(Type::Slow, victim, Fixed::Half, Fixed::One);
    match.Apply(Type::Poison, victim, Fixed::One, Fixed::One);
    // Confuse leaves no entry on this victim, which has no friend placed here. The list does not
    // follow the order of application, as Slow came before Poison.
    EXPECT_THAT(effects.GetCurrentStatusEffects(), ElementsAre(Type::Poison, Type::Slow));
}

TEST_F(StatusEffects, TheNextLifeOfAUnitIsFreeOfThem) {
    match.Apply(Type::Rooted, victim, {}, Fixed(9));
    match.Apply(Type::Freeze, victim, {}, Fixed(9));
    EXPECT_TRUE(victim.MovementOverridden() && LockstepCollider::Of(victim)->Immoveable);
    victim.Destroy();
    match.RunFrames(1);
    UnitBase& next = match.Place(footman, match.local);
    // The same object has to come back, or the checks below would pass on a fresh one and prove
    // nothing.
    ASSERT_EQ(&next, &victim);
    EXPECT_FALSE(next.MovementOverridden() || LockstepCollider::Of(next)->Immoveable);
    EXPECT_THAT(next.GetStatusEffectManager()->GetCurrentStatusEffects(), ElementsAre());
}

}  // namespace
