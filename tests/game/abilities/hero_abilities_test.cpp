/*
 * Builds one hero for each ability and checks in battle what the ability does, and when.
 * HeroContent copies the common units to a temporary folder and makes the heroes there by
 * replacing text in hero.json and cards.json. HeroBattle reads that folder, registers the ability
 * types and supplies the status effects. The tests then place victims and heroes, run an exact
 * number of frames and look at health, places and effects; thirty frames make a second. The last
 * test plays all the heroes together twice and compares the recordings.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/shown/new_asset.h"
#include "game/abilities/abilities_types.h"
#include "game/abilities/hero_ability_comp_spawn.h"
#include "game/abilities/interuptable_status_effect_spell_with_transitions.h"
#include "game/abilities/spawn_passive_component.h"
#include "game/units/hero_unit.h"
#include "game/units/lockstep_collider.h"
#include "game/units/move_component_base.h"
#include "game/units/status_effects.h"
#include "tests/game/units/test_battle.h"

namespace {

using testing::ElementsAre;

// One hero to write: its id, which also names its file, and its components as bare JSON objects.
// There may be several, separated by commas but without brackets, because they replace one element
// inside an existing list.
struct Part {
    const char* unitId;
    const char* parts;
};

// Each ability's hero. Its animation takes a second, with the impact in the middle. LINE is a curve from 0 to 1, FULL
// one that is always 1.
constexpr Part c_heroes[] = {
    {"area striker", R"({"class": "HeroAbilityCompAttackAOE", "m_targetingComponent": "./", "m_damageTime": 0.25,
        "m_statusEffectApply": "./"}, {"class": "StatusEffectApply_AOE", "m_statusEffectType": "Slow"})"},
    {"burster", R"({"class": "HeroAbilityCompDamageAndHealAOE", "m_damageTargetingComponent": "./",
        "m_healTargetingComponent": "./", "m_healSelf": true})"},
    {"bomb", R"({"class": "HeroAbilityCompExplode"})"},
    {"diver", R"({"class": "HeroAbilityCompCrimsonbruteSlam", "m_horizontalDistOverTime": LINE,
        "m_verticalDistOverTime": LINE, "m_windUpDuration": 0.1, "m_leapDuration": 0.3, "m_descentDuration": 0.4,
        "m_ofsBetweenUnitAndTarget": 2})"},
    {"slammer", R"({"class": "HeroAbilityCompVorrashSlam", "m_targetingComponent": "./",
        "m_horizontalDistanceOverTime": LINE, "m_windUpTimeInUnscaledAnim": 0.1, "m_airborneTimeInUnscaledAnim": 0.3})"},
    {"charger", R"({"class": "HeroAbilityCompCharge", "m_targetZone": "./", "m_distanceOverTime": LINE,
        "m_windUpTime": 0.1, "m_chargeTime": 0.7, "m_knockbackStrength": "None"},
        {"class": "TargetZone_Circle", "m_targetingComponent": "./", "m_radius": 1, "m_radiusCheckType": "Touching"},
        {"class": "LockstepAttackable", "CollisionRadius": 1})"},
    {"leaper", R"({"class": "HeroAbilityCompLeap", "m_horizontalDistOverTime": LINE, "m_verticalDistOverTime": LINE,
        "m_leapHeightFromDistance": FULL, "m_leapDurationFromDistance": FULL, "m_windUpTimeInUnscaledAnim": 0.25,
        "m_airborneTimeInUnscaledAnim": 0.5})"},
    {"teleporter", R"({"class": "HeroAbilityCompTeleport"})"},
    {"freezer", R"({"class": "HeroAbilityCompTeleportAndApplyStatusEffect", "m_freezeTriggerString": "freeze"},
        {"class": "StatusEffectApply_AOE", "m_statusEffectType": "Freeze", "m_targetingComponent": "./",
         "m_aoeRange": 5})"},
    {"walker", R"({"class": "HeroAbilityCompMoveAndSpawnUnit", "m_moveSpeed": 6, "m_timeAtWhichToSpawnUnit": 0.5})"},
    {"archer hero", R"({"class": "HeroAbilityCompAimedProjectiles", "m_attackAnimLength": 0.5, "m_shootPos": [0, 1, 0],
        "m_projectileUnitID": "arrow", "m_turnToFaceRate": 10,
        "m_shots": [{"m_angleInDegrees": -10, "m_fireTime": 0.1}, {"m_angleInDegrees": 10, "m_fireTime": 0.1},
                    {"m_fireTime": 0.2}]})"},
    {"rooter", R"({"class": "HeroAbilityCompRootSingleUnit", "m_targetingComponent": "./", "m_targetTowers": false})"},
    {"healer", R"({"class": "HeroAbilityCompSelfHeal", "m_healDuration": 0.25})"},
    {"berserker", R"({"class": "HeroAbilityCompSelfStatusEffect", "m_statusEffectType": "DmgBuff"})"},
    {"summoner", R"({"class": "HeroAbilityCompSpawn", "m_spawnAt": "PositionsList", "m_spawnEvent": "ImpactEvent",
        "m_relativeSpawnPositions": [[-2, 0, 0], [5, 0, 0], [6, 0, 0], [7, 0, 0]],
        "m_backupRelativeSpawnPositions": [[-4, 0, 0], [5, 0, 2], [-6, 0, 0]]})"},
    {"healing summoner", R"({"class": "HeroAbilityCompSpawnAndSelfHeal", "m_healDuration": 1})"},
    {"sacrifice", R"({"class": "HeroAbilityCompSpawnTargetSelf", "m_spawnAt": "Unit", "m_killAtEndOfAbility": true})"},
    {"lady", R"({"class": "HeroAbilityCompSpawnLadyMirewen", "m_abilityDurationPadding": 1},
        {"class": "SpawnPassiveComponent", "m_unitIdOverride": ["footman"], "m_spawnType": "Manual"})"},
    {"sweeper", R"({"class": "HeroAbilityCompProgressiveRectangleDamage", "m_targetingComponent": "./",
        "m_progressCurve": LINE, "m_nearWidth": 4, "m_farWidth": 4, "m_length": 10, "m_damageZoneWidth": 1,
        "m_applySlowdownStatusEffect": true, "m_startOnTrigger": true})"},
};

// Starts with a comma because it is appended to a list whose closing bracket was cut off. ID and
// UNIT are replaced wherever they occur, in capitals, so no other key may contain them. The tests
// rely on the numbers: abilityDamage 50 takes a footman from 100 to 50, splashDamage 20 to 80,
// damage 70 to 30, while selfHarm 10 takes a hero from 200 to 190.
constexpr const char* c_card = R"(, {"unitId": "ID", "category": "hero", "playerSpawnable": {},
    "attackable": {"health": 300}, "behaviourMove": {"movementSpeed": 3}, "behaviourTargetter": {"aggroRange": 3},
    "behaviourAttack": {"damagePerHit": 1}, "heroAbility": {"unitId": "UNIT", "chargeDistance": 14, "range": 5,
    "damage": 70, "abilityDamage": 50, "splashDamage": 20, "effectRadius": 4, "healing": 60, "reach": 8, "duration": 1,
    "selfHarm": 10}})";

// At thirty frames a second the triggers come at frames 3, 15 and 21, and the impact at frame 15.
// The frame counts in the tests are chosen around these, so a changed timing means changed counts.
constexpr const char* c_animations = R"({"asset": "UnitAnimationMetaData", "AnimSets": [
    {"Name": "HeroAbility", "Duration": 1, "ImpactTiming": 0.5, "AnimationClips": ["clip"], "AnimSpeedMultipliers": [1],
     "Timelines": [{"TimeLineData": [{"Timing": 0.1, "EventType": "Trigger", "EventParamS": "Ability"},
                                     {"Timing": 0.5, "EventType": "Trigger", "EventParamS": "heal"},
                                     {"Timing": 0.7, "EventType": "Trigger", "EventParamS": "freeze"}]}]}]})";

// Works on its own copy of the text and goes on behind each inserted piece, so a replacement that
// contains the searched word isn't replaced again. The searched word must not be empty: it would
// be found at each position and the loop wouldn't end. A word that doesn't occur leaves the text
// as it was, without an error.
std::string Replaced(std::string text, std::string_view what, std::string_view with) {
    for (std::size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += with.size()) {
        text.replace(at, what.size(), with);
    }
    return text;
}

// A file that can't be opened gives an empty text and no error.
std::string ReadText(const std::filesystem::path& file) {
    std::stringstream text;
    text << std::ifstream(file).rdbuf();
    return text.str();
}

// The units of every battle, and the heroes above.
class HeroContent {
public:
    HeroContent() {
        // Existing files aren't overwritten: the copy throws if a folder of this name still holds
        // them.
        std::filesystem::copy(TestBattle::Units(), folder, std::filesystem::copy_options::recursive);
        std::string line = "[0";
        std::string full = "[1";
        // Both curves get 32 values. Dividing by 31 makes the last one exactly 1, as the first is
        // 0; the closing bracket follows when they are put in.
        for (int i = 1; i < 32; ++i) {
            line += ", " + std::to_string(i / 31.0);
            full += ", 1";
        }
        const std::string hero = Replaced(ReadText(folder / "hero.json"), R"("animations")", R"("hero animations")");
        std::string cards = ReadText(folder / "cards.json");
        // Cuts the list open at its last bracket, so that cards can be appended; the bracket comes
        // back when the file is written. Without any bracket, erase throws.
        cards.erase(cards.rfind(']'));
        for (const auto& [unitId, parts] : c_heroes) {
            const std::string ability = Replaced(Replaced(parts, "LINE", line + "]"), "FULL", full + "]");
            // The searched component has to match hero.json character for character. If it is
            // written differently there, nothing is replaced and each hero silently keeps the
            // ability of the template.
            Write(unitId, Replaced(hero, R"({ "class": "Shockwave", "m_faceTarget": true })", ability));
            // The rooter's ability brings the spell written below as "roots" instead of a footman.
            cards += Replaced(Replaced(c_card, "ID", unitId), "UNIT",
                              std::string_view(unitId) == "rooter" ? "roots" : "footman");
        }
        Write("cards", cards + "]");
        Write("hero animations", c_animations);
        Write("roots", R"({"components": [{"class": "InteruptableStatusEffect_SpellWithTransitions"}]})");
    }
    ~HeroContent() { std::filesystem::remove_all(folder); }

    // Set before the constructor's body runs, although it is declared after it. The process id
    // keeps test processes that run at the same time apart, but two HeroContent objects alive in
    // one process would share the folder.
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("hero_abilities_test_" + std::to_string(getpid()));

private:
    void Write(const std::string& name, const std::string& text) const {
        // The stream is a temporary, so the file is written and closed when this statement ends. A
        // file that is already there is replaced, as happens to the copied cards.
        std::ofstream(folder / (name + ".json")) << text;
    }
};

class HeroBattle : public TestBattle {
public:
    HeroBattle(const std::filesystem::path& content) : TestBattle(20, content) {
        RegisterAbilitiesTypes();
        // Each type gets an entry with the same value data, so an effect takes its strength and
        // duration from the stats of its unit.
        for (const StatusEffectType type : {StatusEffectType::Slow, StatusEffectType::Freeze, StatusEffectType::Rooted,
                                            StatusEffectType::DmgBuff, StatusEffectType::Poison}) {
            StatusEffectData& data = m_effects.m_statusEffectData.emplace_back();
            data.m_statusEffectType = type;
            data.m_valueData = {.DamageStatType = UnitStatType::AbilityDuration,
                                .DurationStatType = UnitStatType::AbilityDuration,
                                .TickRateStatType = UnitStatType::AbilityDuration,
                                .RangeStatType = UnitStatType::AbilityRange,
                                .ValueCalcType = StatusEffectCalcType::Total};
        }
    }
    StatusEffectCollection* GetStatusEffectCollection() const override { return &m_effects; }

    // Stands ready at once, and uses its ability in the next frame.
    HeroUnit& PlaceAndUse(const std::string& unitId, int x, int z, FixedVec3 target) {
        HeroUnit& hero = Place<HeroUnit>(unitId, near, x, z);
        // These frames run for the whole battle, not just for this hero. Whoever was placed before
        // is two frames ahead, and the frames a test counts afterwards begin with the trigger.
        RunFrames(2);
        hero.InitHeroAbility(hero.HeroAbilityDef());
        hero.TriggerHeroAbility({target, unitId, ""});
        return hero;
    }
    // One who doesn't move.
    UnitBase& PlaceVictim(int x, int z, const char* unitId = "footman") {
        UnitBase& victim = Place(unitId, far, x, z);
        // Keeps the victim where the test put it, so that distances and health depend on the hero
        // alone.
        victim.Freeze(FreezeStyle::Ice);
        return victim;
    }

private:
    StatusEffectCollection& m_effects = engine::NewAsset<StatusEffectCollection>();
};

class HeroAbilitiesTest : public testing::Test {
protected:
    ~HeroAbilitiesTest() override { engine::ResetProcess(); }
    static int HealthOf(const LockstepEntity& entity) { return LockstepAttackable::Of(entity)->CurrentHP().IntValue(); }

    HeroContent content;
    HeroBattle battle{content.folder};
};

// What an ability took from its hero.
std::string TakenFrom(HeroUnit& hero) {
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
    // Frames 5 and 17 lie on both sides of the impact at frame 15. The slammer has landed by then,
    // as 0.1 and 0.3 seconds end at frame 12, and just can't walk yet. The diver is in its
    // descent, which lasts until 0.8 seconds. The charger runs until frame 24, and the leaper,
    // stretched to double time, is in the air until frame 45, so both still lack everything.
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
        hero.Destroy();
    }
}

TEST_F(HeroAbilitiesTest, AnAbilityHurtsAndHealsItsShare) {
    struct Row {
        const char* unitId;
        int hero;    // of 200
        int victim;  // of 100
    };
    // The burster gains the card's full healing, 200 + 60. The slammer pays its selfHarm, 200 -
    // 10, and takes abilityDamage from the victim, 100 - 50. The freezer's victim loses one more
    // to the frost. The two slower healers end a little below 260.
    const Row rows[] = {{"area striker", 200, 50}, {"burster", 260, 100},         {"slammer", 190, 50},
                        {"freezer", 200, 49},      {"healer", 255, 100},          {"archer hero", 200, 100},
                        {"rooter", 200, 100},      {"healing summoner", 253, 100}};
    for (const Row& row : rows) {
        UnitBase& victim = battle.PlaceVictim(2, 6);
        HeroUnit& hero = battle.PlaceAndUse(row.unitId, 0, 0, battle.At(0, 6));
        LockstepAttackable::Of(hero)->SetCurrentHealth(Fixed(200));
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
    UnitBase& footman = battle.PlaceVictim(1, -2);
    UnitBase& tower = battle.PlaceVictim(0, 4, "tower");
    // The card's chargeDistance of 14 would carry the hero from -8 to 6. The tower at 4 ends the
    // run earlier, near 2.5.
    HeroUnit& hero = battle.PlaceAndUse("charger", 0, -8, battle.At(0, 10));
    battle.RunFrames(29);
    EXPECT_EQ(HealthOf(footman), 80);
    EXPECT_EQ(HealthOf(tower), 250);
    EXPECT_NEAR(hero.Position.Current().z.FloatValue(), 2.5, 0.7);
}

TEST_F(HeroAbilitiesTest, AChargeEndsAtAWallButSlidesAlongIt) {
    HeroUnit& headOn = battle.PlaceAndUse("charger", 10, 0, battle.At(19, 0));
    // Placing this one runs two frames, so the head-on hero is at frame 29 when this one is at 27.
    // Its way of 14 towards 20, 0 has a part of about 13.4 along z, which leads from -10 to 3.4.
    // Ending beyond 3 thus shows that the wall took the sideways part and left the rest.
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
    // The wind-up of 0.25 seconds doubles to 15 frames, so the hero hasn't moved at the first
    // look. The flight then takes 30 frames, with half of the 6 covered at frame 30 and all of it
    // at frame 45. The doubled animation ends after frame 60.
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
    // From 15, the offsets -2, 5, 6 and 7 lead to 13, 20, 21 and 22, and all but the first lie
    // beyond the wall near 18. The other three units use the backup offsets -4, 5 and -6, which
    // lead to 11, 20 and 9. As 20 has no room either, they get 9, 11 and 9 again.
    EXPECT_THAT(places, ElementsAre(13, 9, 11, 9));
}

TEST_F(HeroAbilitiesTest, ABandStrikesEverybodyInItsWayOnce) {
    UnitBase& close = battle.PlaceVictim(0, 3);
    UnitBase& tower = battle.PlaceVictim(1, 8, "tower");
    // The band is 4 wide and so reaches 2 to each side: x of 0 and 1 are in its way, 4 is not. A
    // second strike would take the footman from 50 to 0.
    UnitBase& aside = battle.PlaceVictim(4, 5);
    battle.PlaceAndUse("sweeper", 0, 0, battle.At(0, 6));
    battle.RunFrames(29);
    EXPECT_EQ(HealthOf(close), 50);
    EXPECT_EQ(HealthOf(tower), 250);
    EXPECT_EQ(HealthOf(aside), 100);
    EXPECT_THAT(close.GetStatusEffectManager()->GetCurrentStatusEffects(), ElementsAre(StatusEffectType::Slow));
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
        const EntityHandle hero(battle.PlaceAndUse(unitId, 0, 0, battle.At(-5, -5)));
        battle.RunFrames(30);
        EXPECT_FALSE(hero->AsUnit()->IsDead()) << unitId;
        battle.RunFrames(1);
        EXPECT_TRUE(!hero || hero->AsUnit()->IsDead()) << unitId;
    }
    EXPECT_EQ(HealthOf(victim), 30);
}

TEST_F(HeroAbilitiesTest, RootsHoldTheNearestWhoMayBeHeld) {
    battle.PlaceVictim(0, 6, "tower");
    // This footman is nearest by either measure: 4 against 9 from the hero, 2 against 3 from the
    // aimed point. The tower stands exactly on the aimed point and must still be passed over,
    // because the rooter has m_targetTowers off.
    const UnitBase& nearest = battle.PlaceVictim(0, 4);
    battle.PlaceVictim(0, 9);
    battle.PlaceAndUse("rooter", 0, 0, battle.At(0, 6));
    battle.RunFrames(17);
    const auto& spells =
        battle.Entities().GetEntitiesOfType(engine::TypeInfo::Of<InteruptableStatusEffect_SpellWithTransitions>());
    ASSERT_EQ(spells.size(), 1u);
    EXPECT_EQ(spells[0]->Position.Current(), nearest.Position.Current());
}

TEST_F(HeroAbilitiesTest, AHeroThatLeftInTheMiddleLeavesNothingToTheNext) {
    UnitBase& victim = battle.PlaceVictim(2, 6);
    HeroUnit& first = battle.PlaceAndUse("freezer", 0, 0, battle.At(0, 6));
    // Ten frames end before the impact at 15 and the freeze trigger at 21, so the first hero
    // leaves with its ability begun but not yet carried out.
    battle.RunFrames(10);
    first.Destroy();
    battle.RunFrames(1);
    HeroUnit& next = battle.PlaceAndUse("freezer", 0, 0, battle.At(0, 6));
    ASSERT_EQ(&next, &first);
    battle.RunFrames(30);
    EXPECT_EQ(HealthOf(victim), 49) << "50 once, and the frost takes 1";
}

TEST_F(HeroAbilitiesTest, LinkedUnitsDieWhenTheirTimeIsOver) {
    HeroUnit& hero = battle.PlaceAndUse("lady", 0, 0, battle.At(0, 6));
    // Frames 58 and 63 enclose the end at about two seconds, which fits one second of animation
    // and one of padding.
    battle.RunFrames(58);
    const EntityHandle linked = static_cast<HeroAbilityCompSpawn*>(hero.GetHeroAbilityComp())->SpawnedUnits().at(0);
    EXPECT_FALSE(linked->AsUnit()->IsDead());
    battle.RunFrames(5);
    EXPECT_TRUE(!linked || linked->AsUnit()->IsDead());
    EXPECT_EQ(hero.GetComponent<SpawnPassiveComponent>()->SpawnedUnits().size(), 1u) << "the passive replaces it";
}

// The battle is local, so it is gone before the caller resets the process, while the content stays
// for the second run.
std::vector<std::int32_t> UseAllAbilities(const HeroContent& content) {
    HeroBattle battle(content.folder);
    // The 19 heroes stand from -18 to 18, two apart, each opposite its own victim. One more would
    // be placed at 20, beyond the wall. As each placing runs two frames, the abilities start
    // staggered and overlap.
    int x = -18;
    for (const auto& [unitId, parts] : c_heroes) {
        battle.PlaceVictim(x, 3);
        battle.PlaceAndUse(unitId, x, -3, battle.At(x, 3));
        x += 2;
    }
    return battle.RecordFrames(150);
}

TEST(HeroAbilities, AllOfThemGoTheSameWayTwice) {
    const HeroContent content;
    const std::vector<std::int32_t> hashes = UseAllAbilities(content);
    // The second run must begin with a fresh process state, or what the first one left behind
    // could make the recordings differ.
    engine::ResetProcess();
    EXPECT_EQ(UseAllAbilities(content), hashes);
    engine::ResetProcess();
}

}  // namespace
