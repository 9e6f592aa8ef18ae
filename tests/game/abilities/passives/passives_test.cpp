/*
 * Plays short battles to check what passive abilities do to the units around them. A test sets
 * shared stats, builds templates from the components under test, fills their fields by name,
 * places units for the local or remote player and runs frames before it looks at health, targets
 * or stuns. Positions are mostly a single x value, so ranges can be read off the Place calls.
 * Frame counts carry meaning: a rate or duration of one second takes effect about thirty frames
 * later, and several checks sit on the last frame before and the first frame after.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/abilities/passives/aoe_passive_component_base.h"
#include "game/abilities/passives/death_damage_passive_ability_component.h"
#include "game/abilities/passives/heal_passive_component.h"
#include "game/abilities/passives/resource_generation_passive_component.h"
#include "game/abilities/passives/spawn_passive_component.h"
#include "game/abilities/passives/taunt_aoe_passive_component.h"
#include "game/abilities/spells/driven_interpolating_movement_poolable_object.h"
#include "game/abilities/status/aoe_status_effect_from_timeline.h"
#include "game/abilities/status/apply_aoe.h"
#include "game/abilities/status/apply_on_target.h"
#include "game/abilities/zones/circle.h"
#include "game/abilities/zones/summoning.h"
#include "game/core/pools/pool_manager.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/spawning/unit_group_spawner.h"
#include "tests/game/abilities/effects_match.h"

namespace {

class Passives : public testing::Test {
protected:
    // This body runs before the members are destroyed, so the process is reset while match still
    // exists.
    ~Passives() override { engine::ResetProcess(); }

    // Stuns the enemies within 5.
    template <class Unit, class Passive>
    engine::SceneObject& WithStunAround(const std::string& name) {
        // The area effect and its targeting component sit on the same object as the passive, so
        // the passive under test can set off the stun from its owner's place.
        engine::SceneObject& made = match.Template<Unit, TargetingComponent, StatusEffectApply_AOE, Passive>(name);
        match.Set<StatusEffectApply_AOE>(made, "m_statusEffectType", static_cast<int>(StatusEffectType::Stun));
        match.Set<StatusEffectApply_AOE>(made, "m_aoeRange", Fixed(5));
        match.Link<StatusEffectApply_AOE, TargetingComponent>(made, "m_targetingComponent");
        return made;
    }
    // Needs an entity with a LockstepAttackable, as the result of Of is dereferenced at once. What
    // follows from a death is mostly checked one frame later.
    static void Kill(LockstepEntity& unit) { LockstepAttackable::Of(unit)->ForceKill(false); }
    // Hands the unit a trigger event directly, so no animation has to play. The string must be
    // spelled exactly as the receiver expects it.
    static void Reach(UnitBase& unit, const std::string& trigger) {
        AnimationEventTimeLineData event;
        event.EventType = AnimationEventTimeLine::AnimationEventType::Trigger;
        event.EventParamS = trigger;
        unit.OnTimelineTriggerEvent(event);
    }
    // The cast is unchecked: use it just for heroes whose passive is a SpawnPassiveComponent.
    static std::size_t TroopOf(const HeroUnit& hero) {
        return static_cast<SpawnPassiveComponent*>(hero.GetHeroPassiveComp())->SpawnedUnits().size();
    }

    // Must stay above footman, whose initialiser already calls match.Template.
    EffectsMatch match;
    engine::SceneObject& footman =
        match.Template<UnitBase, MoveComponentGround, AttackComponentBase, UnitTargetingComponent>("footman");
};

TEST_F(Passives, AnAuraHoldsThoseInsideAndNobodyElse) {
    // Sixty seconds outlast the whole test, so a stun that ends here was taken away by the aura
    // and did not simply run out.
    match.stats = {{UnitStatType::Duration, Fixed(60)}, {UnitStatType::PassiveTickRate, Fixed::One}};
    engine::SceneObject& banner = WithStunAround<UnitBase, AOEPassiveComponent_Base>("banner");
    match.Link<AOEPassiveComponent_Base, StatusEffectApply_AOE>(banner, "m_statusEffect");
    UnitBase& owner = match.Place(banner, match.local);
    UnitBase& stays = match.Place(footman, match.remote, 3);
    UnitBase& leaves = match.Place(footman, match.remote, -3);
    UnitBase& ally = match.Place(footman, match.local, 2);
    match.RunFrames(1);
    EXPECT_TRUE(stays.BT_IsFrozen() && leaves.BT_IsFrozen());
    EXPECT_FALSE(ally.BT_IsFrozen());

    // Moves the unit from 3 away to 20 away, well beyond the range of 5. The position is written
    // directly, so the tile it occupies is brought up to date by hand.
    leaves.Position.SetCurrent({Fixed(-20), {}, {}});
    leaves.UpdateCurrentlyOccupiedTile();
    // The aura looked around in frame 1 and does so again in frame 31. These 29 frames end at
    // frame 30, the last one in which the unit that left is still held.
    match.RunFrames(29);
    EXPECT_TRUE(leaves.BT_IsFrozen()) << "until the next tick";
    match.RunFrames(1);
    EXPECT_FALSE(leaves.BT_IsFrozen());
    EXPECT_TRUE(stays.BT_IsFrozen());

    // The death of the owner frees the unit that is still within range, without waiting for the
    // next tick.
    Kill(owner);
    match.RunFrames(1);
    EXPECT_FALSE(stays.BT_IsFrozen());
}

TEST_F(Passives, AStatusEffectGoesToAllAroundOrToTheOneNamed) {
    match.stats = {{UnitStatType::Duration, Fixed(60)}};
    engine::SceneObject& drummer = WithStunAround<UnitBase, StatusEffectApply_OnTarget>("drummer");
    match.Set<StatusEffectApply_OnTarget>(drummer, "m_statusEffectType", static_cast<int>(StatusEffectType::Stun));
    UnitBase& owner = match.Place(drummer, match.local);
    UnitBase& near = match.Place(footman, match.remote, 3);
    UnitBase& far = match.Place(footman, match.remote, 9);
    UnitBase& ally = match.Place(footman, match.local, 2);
    // With a range of 5 the enemy at 3 is hit and the one at 9 is not. The ally at 2 shows that
    // nearness alone is not enough.
    owner.GetComponent<StatusEffectApply_AOE>()->ApplyStatusEffect();
    EXPECT_TRUE(near.BT_IsFrozen());
    for (const UnitBase* spared : {&owner, &far, &ally}) EXPECT_FALSE(spared->BT_IsFrozen());

    // The same enemy at 9 that the area effect spared: the unit passed in is taken whatever its
    // distance.
    owner.GetComponent<StatusEffectApply_OnTarget>()->ApplyStatusEffectOnTarget(far, nullptr);
    EXPECT_TRUE(far.BT_IsFrozen());
    // Changed on the unit already placed, so one owner is tried both ways. With the flag set, the
    // unit passed in is no longer simply accepted.
    match.Set<StatusEffectApply_OnTarget>(owner.sceneObject(), "m_reevaluateTargetBeforeApply", true);
    owner.GetComponent<StatusEffectApply_OnTarget>()->ApplyStatusEffectOnTarget(ally, nullptr);
    EXPECT_FALSE(ally.BT_IsFrozen()) << "the drummer can't look for targets";
}

TEST_F(Passives, AnAnimationCallsByTheExactName) {
    match.stats = {{UnitStatType::Duration, Fixed::One}};
    engine::SceneObject& crier = WithStunAround<UnitBase, AOEStatusEffectFromTimeline>("crier");
    match.Set<BaseEventFromTimeline>(crier, "m_timelineEventId", std::string("Cry"));
    UnitBase& owner = match.Place(crier, match.local);
    UnitBase& enemy = match.Place(footman, match.remote, 3);
    // The wrong spelling has to come first: after a real hit the enemy would still be stunned for
    // a second, and this check could not tell the two apart.
    Reach(owner, "cry");
    EXPECT_FALSE(enemy.BT_IsFrozen());
    Reach(owner, "Cry");
    EXPECT_TRUE(enemy.BT_IsFrozen());
}

TEST_F(Passives, AHeroSummonsUpToItsLimit) {
    // The passive asks for its unit under the id "summon", and the match answers with the imp
    // template.
    match.summoned["summon"] = &match.Template<UnitBase>("imp");
    engine::SceneObject& summoner = match.Template<HeroUnit, SpawnPassiveComponent>("summoner");
    match.Set<SpawnPassiveComponent>(summoner, "m_maxAliveSpawnedUnits", 2);
    match.Set<SpawnPassiveComponent>(summoner, "m_killSpawnedUnitsOnDeath", true);
    HeroUnit& hero = match.Place<HeroUnit>(summoner, match.local);
    match.RunFrames(1);
    EXPECT_EQ(TroopOf(hero), 1u);
    // Three more seconds would leave time for further units, but the limit of 2 holds.
    match.RunFrames(90);
    EXPECT_EQ(TroopOf(hero), 2u);

    // A copy of the handles, so that the test can still reach both units when the component's own
    // list changes.
    const std::vector<EntityHandle> troop =
        static_cast<SpawnPassiveComponent*>(hero.GetHeroPassiveComp())->SpawnedUnits();
    Kill(*troop[0].Get());
    // The dead imp frees a place under the limit, and within a second it is filled again.
    match.RunFrames(30);
    EXPECT_EQ(TroopOf(hero), 2u) << "another came";
    // The second imp was left alone until now, so its death must come from
    // m_killSpawnedUnitsOnDeath.
    Kill(hero);
    match.RunFrames(1);
    EXPECT_TRUE(troop[1]->AsUnit()->IsDead());
}

// A group delivers its units some frames after it was summoned. If its hero is gone by then and
// the pool has handed the same object to a new hero, the late units must not be counted as the new
// one's.
TEST_F(Passives, ASummonedGroupIsNoneOfTheNextHeros) {
    match.summoned["imp"] = &match.Template<UnitBase>("imp");
    engine::SceneObject& group = engine::ObjectLife::NewOwnTemplate("group");
    engine::ObjectLife::AddTemplateComponent(group, engine::TypeInfo::Of<UnitGroupSpawner>());
    match.Set<UnitGroupSpawner>(group, "m_amountToSpawn", 1);
    match.summoned["summon"] = &group;
    engine::SceneObject& summoner = match.Template<HeroUnit, SpawnPassiveComponent>("summoner");
    match.Set<SpawnPassiveComponent>(summoner, "m_spawnType", 2);

    HeroUnit& hero = match.Place<HeroUnit>(summoner, match.local);
    auto& passive = static_cast<SpawnPassiveComponent&>(*hero.GetHeroPassiveComp());
    passive.SpawnUnit(1);
    match.RunFrames(2);
    EXPECT_EQ(TroopOf(hero), 1u);

    // No frame runs between the summoning and the hero's end, so the group is still on its way
    // when its hero vanishes.
    passive.SpawnUnit(1);
    hero.Destroy();
    match.RunFrames(1);
    // The new hero has to be the very same object, or the case would not arise; hence an ASSERT
    // that ends the test.
    ASSERT_EQ(&match.Place<HeroUnit>(summoner, match.local), &hero);
    // As many frames as the first group needed to show up in the troop.
    match.RunFrames(2);
    EXPECT_EQ(TroopOf(hero), 0u);
}

// One hero serves for every case while match.level changes, so the level must be looked up at each
// call. The expected levels of "legend" are half the hero's, rounded down but at least 1: 13 gives
// 6, 20 gives 10, and 1 gives 1 instead of 0. For "someone" the hero's level is kept.
TEST_F(Passives, SummonedUnitsAreAsFarOnTheirWayAsTheHero) {
    const struct {
        int heroLevel;  // of 20
        std::string summoned;
        int level;
    } cases[] = {{13, "someone", 13}, {13, "legend", 6}, {1, "legend", 1}, {20, "legend", 10}};
    const HeroUnit& hero = match.Place<HeroUnit>(match.Template<HeroUnit>("hero"), match.local);
    for (const auto& [heroLevel, summoned, level] : cases) {
        match.level = heroLevel;
        EXPECT_EQ(StatsScaledToHero(hero, summoned)->unitLevel, level) << summoned << " of a hero at " << heroLevel;
    }
}

TEST_F(Passives, WhatFliesToTheNextSpawnComesBackToItsPool) {
    engine::SceneObject& soul = engine::ObjectLife::NewOwnTemplate("soul");
    engine::ObjectLife::AddTemplateComponent(soul, engine::TypeInfo::Of<DrivenInterpolatingMovementPoolableObject>());
    engine::SceneObject& summoner = match.Template<HeroUnit, SpawnPassiveComponent>("summoner");
    match.Set<SpawnPassiveComponent>(
        summoner, "m_movingObjectToTargetSpawnPosition",
        engine::Ref<engine::Object>(*soul.GetComponent<DrivenInterpolatingMovementPoolableObject>()));
    match.Set<SpawnPassiveComponent>(summoner, "m_driventMovingObjectDuration", Fixed::One);
    match.Link<SpawnPassiveComponent, engine::Transform>(summoner, "m_drivenMovingObjectOriginTransform");
    HeroUnit& hero = match.Place<HeroUnit>(summoner, match.local);
    // Looks the pool up anew at each call and counts the objects not in use.
    const auto waiting = [&] { return QM::PoolManager::GetPool(soul)->GetFreeCount(); };
    Reach(hero, "DrivenMovingObjectSpawn");
    EXPECT_EQ(waiting(), 0);
    match.RunFrames(10);
    Reach(hero, "DrivenMovingObjectSpawn");
    // Forty frames after the first launch and thirty after the second. The first flight of one
    // second would be over by now, yet nothing is free, because both launches used one object.
    match.RunFrames(30);
    EXPECT_EQ(waiting(), 0) << "the second one is on its way";
    match.RunFrames(1);
    // One and not two: the object of the first flight was given back before the second launch and
    // taken again, so the pool never had to make another.
    EXPECT_EQ(waiting(), 1) << "and the first came back before it";
}

TEST_F(Passives, AHealerHealsWoundedFriendsOnly) {
    // AttackDamage is the amount healed here, and AttackRange of 5 decides who is near enough.
    match.stats = {{UnitStatType::AttackDamage, Fixed(10)},
                   {UnitStatType::Duration, Fixed::One},
                   {UnitStatType::PassiveTickRate, Fixed::One},
                   {UnitStatType::AttackRange, Fixed(5)}};
    UnitBase& healer = match.Place(match.Template<UnitBase, HealPassiveComponent>("healer"), match.local);
    UnitBase& wounded = match.Place(footman, match.local, 2);
    UnitBase& healthy = match.Place(footman, match.local, 3);
    UnitBase& far = match.Place(footman, match.local, 20);
    UnitBase& enemy = match.Place(footman, match.remote, -2);
    // Everybody but healthy is brought down to 50, so the healer, the distant friend and the enemy
    // are spared for other reasons than full health.
    for (UnitBase* unit : {&healer, &wounded, &far, &enemy}) LockstepAttackable::Of(*unit)->SetCurrentHealth(Fixed(50));
    match.RunFrames(2);
    // One heal of 10 on top of 50.
    EXPECT_EQ(match.HealthOf(wounded), Fixed(60));
    for (UnitBase* unit : {&healer, &far, &enemy}) EXPECT_EQ(match.HealthOf(*unit), Fixed(50));
    // Health alone might not betray a heal on a unit that lacks none, so the check is that no
    // status effect was put on it.
    EXPECT_TRUE(healthy.GetStatusEffectManager()->GetCurrentStatusEffects().empty());
}

TEST_F(Passives, ATauntDrawsThoseWhoAreNotTaunted) {
    match.stats = {{UnitStatType::PassiveTickRate, Fixed::One}};
    engine::SceneObject& shield =
        match.Template<UnitBase, TargetingComponent, TargetZone_Circle, TauntAOEPassiveComponent>("shield");
    // The parts form a chain: the taunt asks the zone who is inside, and the zone asks the
    // targeting component who counts.
    match.Link<TargetZone, TargetingComponent>(shield, "m_targetingComponent");
    match.Set<TargetZone_Circle>(shield, "m_radius", Fixed(5));
    match.Link<TauntAOEPassiveComponent, TargetZone_Circle>(shield, "m_targetZone");
    UnitBase& first = match.Place(shield, match.local);
    // Stands nearer to the enemy than first does, yet must not win it: whoever taunts first keeps
    // the enemy while alive.
    UnitBase& second = match.Place(shield, match.local, 1);
    UnitBase& enemy = match.Place(footman, match.remote, 2);
    match.RunFrames(1);
    EXPECT_EQ(enemy.Targeter()->Target(), &first);
    match.RunFrames(30);
    EXPECT_EQ(enemy.Targeter()->Target(), &first);
    Kill(first);
    enemy.Targeter()->NeedToReevaluateTarget();  // as its behaviour tree asks
    // A little over one tick, so second gets its turn wherever in the second its ticks fall.
    match.RunFrames(31);
    EXPECT_EQ(enemy.Targeter()->Target(), &second);
}

TEST_F(Passives, AHeroHurtsThoseAroundItsDeath) {
    match.stats = {{UnitStatType::DeathDamage, Fixed(30)}, {UnitStatType::DeathDamageRange, Fixed(4)}};
    engine::SceneObject& martyr =
        match.Template<HeroUnit, AttackComponentBase, TargetingComponent, DeathDamagePassiveAbilityComponent>("martyr");
    match.Link<DeathDamagePassiveAbilityComponent, TargetingComponent>(martyr, "m_targetingComponent");
    HeroUnit& hero = match.Place<HeroUnit>(martyr, match.local);
    UnitBase& near = match.Place(footman, match.remote, 3);
    UnitBase& far = match.Place(footman, match.remote, 9);
    Kill(hero);
    // The damage is tied to the animation event and reaches those around even though the hero is
    // already dead. The enemy at 3 is within 4 and drops from 100 to 70; the one at 9 keeps its
    // health.
    Reach(hero, "DeathDamage");
    EXPECT_EQ(match.HealthOf(near), Fixed(70));
    EXPECT_EQ(match.HealthOf(far), Fixed(100));
}

TEST_F(Passives, AHeroEarnsResource) {
    // Gives the hero's owner a deck of the test's own making, so that the income can be read from
    // its resource bar.
    struct Owner : TestPlayer {
        using TestPlayer::TestPlayer;
        LockstepEntity* DeckEntity() const override { return deck; }
        LockstepEntity* deck = nullptr;
    } owner(0, true);
    engine::SceneObject& deck = match.Template<LockstepEntity, LockstepResourceBar>("deck");
    deck.GetComponent<LockstepResourceBar>()->MaxValue = Fixed(10);
    // Without a gain of its own, whatever the bar holds must come from the passive. The maximum of
    // 10 leaves room for more than one payment of 3.
    deck.GetComponent<LockstepResourceBar>()->GainRate = Fixed::Zero;
    owner.deck = &match.Entities().SpawnInternal(deck, nullptr, {}, EntitySpawnType::Default);

    match.stats = {{UnitStatType::AbilityUnitCount, Fixed(3)}, {UnitStatType::AbilityChargeTime, Fixed::One}};
    HeroUnit& hero = match.Place<HeroUnit>(match.Template<HeroUnit, ResourceGenerationPassiveComponent>("mint"), owner);
    // The charge time of one second is just not over after 30 frames; the whole amount of 3
    // arrives with the 31st.
    match.RunFrames(30);
    EXPECT_EQ(owner.deck->ResourceBar()->Available(), Fixed::Zero);
    match.RunFrames(1);
    EXPECT_EQ(owner.deck->ResourceBar()->Available(), Fixed(3));
    Kill(hero);
    // Long enough for another payment, which a dead hero no longer brings in.
    match.RunFrames(40);
    EXPECT_EQ(owner.deck->ResourceBar()->Available(), Fixed(3));
}

}  // namespace
