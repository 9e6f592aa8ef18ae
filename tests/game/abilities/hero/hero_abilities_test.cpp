/*
 * Plays hero abilities in a small battle and checks what they do to the hero, its victims and its
 * summoned units. The fixture builds a content folder and then a battle that reads it; a test
 * places units, lets a hero use its ability, runs a counted number of frames and reads health,
 * positions, status effects or spawned units. Many frame counts sit right beside the moment under
 * test, so an extra RunFrames can change the outcome. The last two tests bring heroes of their own
 * and reset the process themselves.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/abilities/hero/summons/spawn.h"
#include "game/abilities/passives/spawn_passive_component.h"
#include "game/abilities/spells/named/interuptable_status_effect_spell_with_transitions.h"
#include "game/units/movement/base.h"
#include "game/units/movement/lockstep_collider.h"
#include "tests/game/abilities/ability_battle.h"

namespace {

using testing::ElementsAre;

class HeroAbilitiesTest : public testing::Test {
protected:
    ~HeroAbilitiesTest() override { engine::ResetProcess(); }
    static int HealthOf(const LockstepEntity& entity) { return LockstepAttackable::Of(entity)->CurrentHP().IntValue(); }

    // Declared before battle, which reads content.folder while it is built. Members are destroyed
    // in reverse, so the battle goes before its content.
    HeroContent content;
    HeroBattle battle{content.folder};
};

// What an ability took from its hero.
std::string TakenFrom(HeroUnit& hero) {
    // The words come in this fixed order, each with a trailing blank, so an expected text must
    // keep to it: "foes steps " can match, "steps foes " can't. An empty text means that nothing
    // is taken.
    std::string taken;
    if (LockstepAttackable::Of(hero)->IsInvincible()) taken += "wounds ";
    if (!hero.IsTargetable()) taken += "foes ";
    if (!LockstepCollider::Of(hero)->EnableUnitCollisions()) taken += "collisions ";
    if (!hero.MoveComponent()->AllowedToMove()) taken += "steps ";
    return taken;
}

TEST_F(HeroAbilitiesTest, WhatAnAbilityTakesFromItsHeroComesBackInItsOrder) {
    struct Row {
        const char* unitId;
        const char* beforeImpact;
        const char* afterImpact;
    };
    const char* const everything = "wounds foes collisions steps ";
    const Row rows[] = {{"diver", everything, "foes steps "},
                        {"slammer", everything, "steps "},
                        {"charger", everything, everything},
                        {"leaper", everything, everything},
                        {"teleporter", "wounds foes steps ", "wounds foes steps "}};
    for (const Row& row : rows) {
        HeroUnit& hero = battle.PlaceAndUse(row.unitId, 0, 0, battle.At(0, 6));
        battle.RunFrames(5);
        EXPECT_EQ(TakenFrom(hero), row.beforeImpact) << row.unitId;
        battle.RunFrames(12);
        EXPECT_EQ(TakenFrom(hero), row.afterImpact) << row.unitId;
        while (hero.IsHeroAbilityInProgress()) battle.RunFrames(1);
        EXPECT_EQ(TakenFrom(hero), "") << row.unitId;
        // The next row's hero is placed at the same 0, 0, so this one has to leave first.
        hero.Destroy();
    }
}

TEST_F(HeroAbilitiesTest, AnAbilityHurtsAndHealsItsShare) {
    struct Row {
        const char* unitId;
        int hero;    // of 200
        int victim;  // of 100
    };
    const Row rows[] = {{"area striker", 200, 50}, {"burster", 260, 100},         {"slammer", 190, 50},
                        {"freezer", 200, 49},      {"healer", 255, 100},          {"archer hero", 200, 100},
                        {"rooter", 200, 100},      {"healing summoner", 253, 100}};
    for (const Row& row : rows) {
        UnitBase& victim = battle.PlaceVictim(2, 6);
        HeroUnit& hero = battle.PlaceAndUse(row.unitId, 0, 0, battle.At(0, 6));
        // Starting at 200 lets both directions show: 190 is a loss of 10, 260 a gain of 60.
        LockstepAttackable::Of(hero)->SetCurrentHealth(Fixed(200));
        // Runs a frame before the first look, since a loop that asks first could end before the
        // ability has begun.
        do battle.RunFrames(1);
        while (hero.IsHeroAbilityInProgress());
        EXPECT_EQ(HealthOf(hero), row.hero) << row.unitId;
        EXPECT_EQ(HealthOf(victim), row.victim) << row.unitId;
        victim.Destroy();
        hero.Destroy();
        battle.RunFrames(1);
    }
}

TEST_F(HeroAbilitiesTest, AChargeHurtsWhomItPassesAndStopsAtAnObjective) {
    // The footman stands one to the side of the hero's line from -8 to 10 and is hurt in passing.
    // The tower stands on the line, so the hero must halt short of its z of 4.
    UnitBase& footman = battle.PlaceVictim(1, -2);
    UnitBase& tower = battle.PlaceVictim(0, 4, "tower");
    HeroUnit& hero = battle.PlaceAndUse("charger", 0, -8, battle.At(0, 10));
    battle.RunFrames(29);
    EXPECT_EQ(HealthOf(footman), 80);
    EXPECT_EQ(HealthOf(tower), 250);
    EXPECT_NEAR(hero.Position.Current().z.FloatValue(), 2.5, 0.7);
}

TEST_F(HeroAbilitiesTest, AChargeEndsAtAWallButSlidesAlongIt) {
    HeroUnit& headOn = battle.PlaceAndUse("charger", 10, 0, battle.At(19, 0));
    HeroUnit& glancing = battle.PlaceAndUse("charger", 17, -10, battle.At(20, 0));
    battle.RunFrames(27);
    EXPECT_NEAR(headOn.Position.Current().x.FloatValue(), 18, 0.1);
    EXPECT_TRUE(headOn.IsHeroAbilityInProgress());
    EXPECT_NEAR(glancing.Position.Current().x.FloatValue(), 18, 0.1);
    EXPECT_FALSE(glancing.IsHeroAbilityInProgress());
    EXPECT_GT(glancing.Position.Current().z, Fixed(3));
}

TEST_F(HeroAbilitiesTest, ALeapStretchesItsAnimationToItsTimeInTheAir) {
    // Half a second in the air becomes a whole one: everything takes twice as long.
    HeroUnit& hero = battle.PlaceAndUse("leaper", 0, 0, battle.At(0, 6));
    std::vector<int> places;
    for (int i = 0; i < 4; ++i) {
        battle.RunFrames(15);
        places.push_back(Fixed::RoundToInt(hero.Position.Current().z));
    }
    EXPECT_THAT(places, ElementsAre(0, 3, 6, 6));
    EXPECT_TRUE(hero.IsHeroAbilityInProgress());
    battle.RunFrames(1);
    EXPECT_FALSE(hero.IsHeroAbilityInProgress());
}

TEST_F(HeroAbilitiesTest, UnitsWithoutRoomTakeTheBackupPlacesInTurn) {
    HeroUnit& hero = battle.PlaceAndUse("summoner", 15, 0, {});
    battle.RunFrames(15);
    EXPECT_TRUE(LockstepAttackable::Of(hero)->IsInvincible());
    battle.RunFrames(1);
    EXPECT_FALSE(LockstepAttackable::Of(hero)->IsInvincible());
    std::vector<int> places;
    for (const EntityHandle& unit : static_cast<HeroAbilityCompSpawn*>(hero.GetHeroAbilityComp())->SpawnedUnits()) {
        places.push_back(Fixed::RoundToInt(unit->Position.Current().x));
    }
    // ElementsAre compares the order too, so this pins which unit got which place and not just the
    // set of places.
    EXPECT_THAT(places, ElementsAre(13, 9, 11, 9));
}

TEST_F(HeroAbilitiesTest, ABandStrikesEverybodyInItsWayOnce) {
    UnitBase& close = battle.PlaceVictim(0, 3);
    UnitBase& tower = battle.PlaceVictim(1, 8, "tower");
    UnitBase& aside = battle.PlaceVictim(4, 5);
    battle.PlaceAndUse("sweeper", 0, 0, battle.At(0, 6));
    battle.RunFrames(29);
    EXPECT_EQ(HealthOf(close), 50);
    EXPECT_EQ(HealthOf(tower), 250);
    EXPECT_EQ(HealthOf(aside), 100);
    EXPECT_THAT(close.GetStatusEffectManager()->GetCurrentStatusEffects(), ElementsAre(StatusEffectType::Slow));
    // The tower was struck as well, as its health shows, but a building must come away without the
    // slowdown.
    EXPECT_THAT(tower.GetStatusEffectManager()->GetCurrentStatusEffects(), ElementsAre());
}

TEST_F(HeroAbilitiesTest, AHeroStrengthensItself) {
    const HeroUnit& hero = battle.PlaceAndUse("berserker", 0, 0, {});
    battle.RunFrames(17);
    EXPECT_THAT(hero.GetStatusEffectManager()->GetCurrentStatusEffects(), ElementsAre(StatusEffectType::DmgBuff));
}

TEST_F(HeroAbilitiesTest, SomeHeroesGiveTheirLife) {
    UnitBase& victim = battle.PlaceVictim(2, 3);
    for (const char* unitId : {"bomb", "walker", "sacrifice"}) {
        // Held by handle because the hero may be gone once it has died; below, an empty handle
        // counts as dead.
        const EntityHandle hero(battle.PlaceAndUse(unitId, 0, 0, battle.At(-5, -5)));
        battle.RunFrames(30);
        EXPECT_FALSE(hero->AsUnit()->IsDead()) << unitId;
        battle.RunFrames(1);
        EXPECT_TRUE(!hero || hero->AsUnit()->IsDead()) << unitId;
    }
    // The victim stands there through all three turns, so 30 is what their abilities leave
    // together.
    EXPECT_EQ(HealthOf(victim), 30);
}

TEST_F(HeroAbilitiesTest, RootsHoldTheNearestWhoMayBeHeld) {
    battle.PlaceVictim(0, 6, "tower");
    const UnitBase& nearest = battle.PlaceVictim(0, 4);
    battle.PlaceVictim(0, 9);
    battle.PlaceAndUse("rooter", 0, 0, battle.At(0, 6));
    battle.RunFrames(17);
    const auto& spells =
        battle.Entities().GetEntitiesOfType(engine::TypeInfo::Of<InteruptableStatusEffect_SpellWithTransitions>());
    // Stops the test here if there is no spell, before spells[0] reads from an empty list.
    ASSERT_EQ(spells.size(), 1u);
    EXPECT_EQ(spells[0]->Position.Current(), nearest.Position.Current());
}

TEST_F(HeroAbilitiesTest, AHeroThatLeftInTheMiddleLeavesNothingToTheNext) {
    UnitBase& victim = battle.PlaceVictim(2, 6);
    HeroUnit& first = battle.PlaceAndUse("freezer", 0, 0, battle.At(0, 6));
    battle.RunFrames(10);
    first.Destroy();
    battle.RunFrames(1);
    HeroUnit& next = battle.PlaceAndUse("freezer", 0, 0, battle.At(0, 6));
    // The same address shows that the object is used again. With a different one, the test would
    // say nothing about leftovers.
    ASSERT_EQ(&next, &first);
    battle.RunFrames(30);
    EXPECT_EQ(HealthOf(victim), 49) << "50 once, and the frost takes 1";
}

TEST_F(HeroAbilitiesTest, LinkedUnitsDieWhenTheirTimeIsOver) {
    HeroUnit& hero = battle.PlaceAndUse("lady", 0, 0, battle.At(0, 6));
    battle.RunFrames(58);
    // A copy of the handle stays with this unit, while the hero's passive goes on to bring a
    // replacement.
    const EntityHandle linked = static_cast<HeroAbilityCompSpawn*>(hero.GetHeroAbilityComp())->SpawnedUnits().at(0);
    EXPECT_FALSE(linked->AsUnit()->IsDead());
    battle.RunFrames(5);
    EXPECT_TRUE(!linked || linked->AsUnit()->IsDead());
    EXPECT_EQ(hero.GetComponent<SpawnPassiveComponent>()->SpawnedUnits().size(), 1u) << "the passive replaces it";
}

// Builds on the summoner and sets just two fields anew, so that the units come at the unit itself
// and from the start of the ability.
constexpr Part c_captain[] = {{"captain", R"({"extends": "summoner", "components": [
    {"class": "HeroAbilityCompSpawn", "m_spawnAt": "Unit", "m_spawnEvent": "AbilityInit"}]})"}};

// The units come one after another: after 6 frames there are some, but not yet four. A hero that
// stays must reach four, while destroying it must hold the count where it was. The inner block
// ends the battle and removes its content before the process is reset.
TEST(SummonedSquadTest, ItsUnitsAreAddedAsTheyComeForAsLongAsTheHeroIsThere) {
    {
        const HeroContent content(c_captain);
        HeroBattle battle(content.folder);
        for (const bool leaves : {false, true}) {
            HeroUnit& hero = battle.PlaceAndUse("captain", 0, 0, {});
            // A reference and not a copy, so that its size follows the list through the later
            // frames.
            const auto& summoned = static_cast<HeroAbilityCompSpawn*>(hero.GetHeroAbilityComp())->SpawnedUnits();
            battle.RunFrames(6);
            const std::size_t first = summoned.size();
            EXPECT_GT(first, 0u);
            EXPECT_LT(first, 4u);
            if (leaves) hero.Destroy();
            battle.RunFrames(20);
            EXPECT_EQ(summoned.size(), leaves ? first : 4u);
        }
    }
    engine::ResetProcess();
}

// The "spring" idles in an animation of half a second with an impact at 0.25, and inherits from
// "caller" a passive that summons on "ImpactEvent". The limit of 99 stays out of the way: 120
// frames with 16 between summons bring about seven units.
constexpr Part c_standing[] = {{"spring", R"({"extends": "caller", "components": [
    {"class": "BehaviourTree", "m_tree": "trees/hero_standing"},
    {"class": "HeroUnit", "m_animationMetaData": {"asset": "UnitAnimationMetaData", "AnimSets": [{"Name": "Idle",
        "Duration": 0.5, "ImpactTiming": 0.25, "AnimationClips": ["clip"], "AnimSpeedMultipliers": [1],
        "Timelines": [{}]}]}}]})"},
                               {"caller", R"({"extends": "berserker", "components": [{"class": "SpawnPassiveComponent",
    "m_spawnType": "ImpactEvent", "m_unitIdOverride": ["footman"], "m_maxAliveSpawnedUnits": 99}]})"}};

TEST(StandingHeroTest, SummonsOnceInEachPassOfItsIdling) {
    {
        const HeroContent content(c_standing);
        HeroBattle battle(content.folder);
        // Placed without using an ability, so what it summons comes from its idling alone.
        HeroUnit& spring = battle.Place<HeroUnit>("spring", battle.near, 0, 0);
        const auto& passive = static_cast<const SpawnPassiveComponent&>(*spring.GetHeroPassiveComp());
        std::vector<int> frames;
        for (int frame = 0; frame < 120; ++frame) {
            // Comparing the count around each single frame finds the very frame in which a unit
            // came.
            const std::size_t before = passive.SpawnedUnits().size();
            battle.RunFrames(1);
            if (passive.SpawnedUnits().size() > before) frames.push_back(frame);
        }
        // Four summons give at least three gaps to compare. Without this, the loop below would
        // pass on an empty list.
        ASSERT_GE(frames.size(), 4u);
        // Half a second is 15 frames at thirty a second; gaps of 15 to 17 are accepted.
        for (std::size_t i = 1; i < frames.size(); ++i) EXPECT_NEAR(frames[i] - frames[i - 1], 16, 1);

        spring.Freeze(FreezeStyle::Ice);
        battle.RunFrames(1);
        // Counted after one frozen frame, so a unit that still comes in that frame does no harm.
        // The 40 frames that follow are longer than two gaps of 16, so idling that went on would
        // show.
        const std::size_t before = passive.SpawnedUnits().size();
        battle.RunFrames(40);
        EXPECT_EQ(passive.SpawnedUnits().size(), before);
    }
    engine::ResetProcess();
}

}  // namespace
