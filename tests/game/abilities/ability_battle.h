/*
 * Builds the content and the battle in which hero abilities are tried out. HeroContent copies the
 * common test units into a temporary folder, turns each entry of c_heroes into a template file and
 * a card there, and removes the folder at its end. HeroBattle is given such a folder, places a
 * hero by its entry's name and sets its ability off. Templates and cards are made by plain text
 * replacement of the words PARTS, LINE, FULL, ID and UNIT, so these must not turn up in the texts
 * for another reason.
 */
#pragma once

#include <unistd.h>

#include <span>

#include "engine/shown/new_asset.h"
#include "game/abilities/abilities_types.h"
#include "game/units/health/status_effects.h"
#include "game/units/kinds/hero_unit.h"
#include "tests/game/units/test_battle.h"

// The unitId names both the template file and the card. The parts are JSON text: a list of
// components for the heroes below, a whole template for the others that HeroContent takes.
struct Part {
    const char* unitId;
    const char* parts;
};

// Each hero ability, with what else its hero has. The animation takes a second, with the impact in the middle. LINE is
// a curve from 0 to 1, FULL one that is always 1.
inline constexpr Part c_heroes[] = {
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

// Begins with a comma because it is appended to the entries already in cards.json. The search
// minds upper and lower case, so replacing ID leaves the "unitId" keys alone.
inline constexpr const char* c_card = R"(, {"unitId": "ID", "category": "hero", "playerSpawnable": {},
    "attackable": {"health": 300}, "behaviourMove": {"movementSpeed": 3}, "behaviourTargetter": {"aggroRange": 3},
    "behaviourAttack": {"damagePerHit": 1}, "heroAbility": {"unitId": "UNIT", "chargeDistance": 14, "range": 5,
    "damage": 70, "abilityDamage": 50, "splashDamage": 20, "effectRadius": 4, "healing": 60, "reach": 8, "duration": 1,
    "selfHarm": 10,
    "tickRate": 0.25, "tickDamage": 5, "unitCount": 2, "amountOfSpawns": 2, "lifedrain": 5, "heal": 20, "chargeTime": 0.5,
    "passiveDuration": 1, "deathDamage": 30, "deathDamageRange": 4}})";

// The "freeze" trigger has to match the m_freezeTriggerString of the freezer above.
inline constexpr const char* c_animations = R"({"asset": "UnitAnimationMetaData", "AnimSets": [
    {"Name": "HeroAbility", "Duration": 1, "ImpactTiming": 0.5, "AnimationClips": ["clip"], "AnimSpeedMultipliers": [1],
     "Timelines": [{"TimeLineData": [{"Timing": 0.1, "EventType": "Trigger", "EventParamS": "Ability"},
                                     {"Timing": 0.5, "EventType": "Trigger", "EventParamS": "heal"},
                                     {"Timing": 0.7, "EventType": "Trigger", "EventParamS": "freeze"},
                                     {"Timing": 0.8, "EventType": "Trigger", "EventParamS": "DeathDamage"}]}]}]})";

// The search goes on behind each inserted text, so a replacement that contains the searched word
// isn't replaced again. The searched text must not be empty: it would be found at every position
// and the loop would not end.
inline std::string Replaced(std::string text, std::string_view what, std::string_view with) {
    for (std::size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += with.size()) {
        text.replace(at, what.size(), with);
    }
    return text;
}

// A file that can't be opened gives an empty text, not an error.
inline std::string ReadText(const std::filesystem::path& file) {
    std::stringstream text;
    text << std::ifstream(file).rdbuf();
    return text.str();
}

// The units of every battle, and the heroes above.
class HeroContent {
public:
    // And others, each given by its whole template.
    explicit HeroContent(std::span<const Part> others = {}) {
        // Throws if a file is already there. As the folder's name differs by process id alone, a
        // process can hold just one HeroContent at a time.
        std::filesystem::copy(TestBattle::Units(), folder, std::filesystem::copy_options::recursive);
        // Both curves get 32 samples. The line runs 0, 1/31, 2/31 and so on to 31/31, which is 1.
        // Their closing brackets follow in AddUnits.
        for (int i = 1; i < 32; ++i) {
            m_line += ", " + std::to_string(i / 31.0);
            m_full += ", 1";
        }
        m_cards = ReadText(folder / "cards.json");
        // Cuts the list open at its last bracket, so that AddUnits can append cards; the bracket
        // comes back when the file is written. A text without one makes erase throw.
        m_cards.erase(m_cards.rfind(']'));
        // The quotes are part of the pattern, so only the whole string "animations" is exchanged
        // and longer names that contain the word stay.
        const std::string hero = Replaced(ReadText(folder / "hero.json"), R"("animations")", R"("hero animations")");
        // The components go where the common hero has its Shockwave. The pattern must agree with
        // hero.json to the letter, or nothing is replaced and every hero keeps the Shockwave.
        AddUnits(c_heroes, Replaced(hero, R"({ "class": "Shockwave", "m_faceTarget": true })", "PARTS"));
        // With the bare word as the text, the file consists of nothing but the entry's own parts.
        AddUnits(others, "PARTS");
        Write("cards", m_cards + "]");
        Write("hero animations", c_animations);
        // Reads the copy and writes over it, so the common general isn't touched.
        Write("general", Replaced(ReadText(folder / "general.json"), R"({ "class": "Shockwave" },)", ""));
        // The unit named by the rooter's card. It is written directly and so gets no card of its
        // own here.
        Write("roots", R"({"components": [{"class": "InteruptableStatusEffect_SpellWithTransitions"}]})");
    }
    ~HeroContent() { std::filesystem::remove_all(folder); }

    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("hero_abilities_test_" + std::to_string(getpid()));

private:
    void AddUnits(std::span<const Part> units, const std::string& text) {
        for (const auto& [unitId, parts] : units) {
            const std::string curved = Replaced(Replaced(parts, "LINE", m_line + "]"), "FULL", m_full + "]");
            Write(unitId, Replaced(text, "PARTS", curved));
            const std::string_view id = unitId;
            // The bomb, for example, gets a card with the unitId "bomb" and an ability whose unit
            // is the footman. The ids "flask" and "captain" don't occur in c_heroes; they matter
            // only when passed in as others.
            m_cards += Replaced(Replaced(c_card, "ID", id), "UNIT",
                                id == "rooter"    ? "roots"
                                : id == "flask"   ? "bottle"
                                : id == "captain" ? "squad"
                                                  : "footman");
        }
    }
    void Write(const std::string& name, const std::string& text) const {
        // The stream is a temporary that closes at the end of the statement, so the file is
        // complete before anything reads it. An existing file is overwritten.
        std::ofstream(folder / (name + ".json")) << text;
    }

    std::string m_cards;
    std::string m_line = "[0";
    std::string m_full = "[1";
};

// Every status effect, as strong and as long as the ability of whoever applies it lasts.
inline StatusEffectCollection& NewStatusEffects() {
    auto& effects = engine::NewAsset<StatusEffectCollection>();
    // Counts through the enum's numbers up to and including BrugnarrBuff. A type numbered after it
    // would get no entry until this bound is moved.
    for (int type = 0; type <= static_cast<int>(StatusEffectType::BrugnarrBuff); ++type) {
        StatusEffectData& data = effects.m_statusEffectData.emplace_back();
        data.m_statusEffectType = static_cast<StatusEffectType>(type);
        data.m_valueData = {.DamageStatType = UnitStatType::AbilityDuration,
                            .DurationStatType = UnitStatType::AbilityDuration,
                            .TickRateStatType = UnitStatType::AbilityDuration,
                            .RangeStatType = UnitStatType::AbilityRange,
                            .ValueCalcType = StatusEffectCalcType::Total};
    }
    return effects;
}

// A battle in which each effect type has data, since the collection comes from NewStatusEffects.
// The ability types are registered after the base is built and before a test can place a hero.
class HeroBattle : public TestBattle {
public:
    explicit HeroBattle(const std::filesystem::path& content, int halfArena = 20) : TestBattle(halfArena, content) {
        RegisterAbilitiesTypes();
    }
    StatusEffectCollection* GetStatusEffectCollection() const override { return &m_effects; }

    // Stands ready at once, and uses its ability in the next frame.
    HeroUnit& PlaceAndUse(const std::string& unitId, int x, int z, FixedVec3 target) {
        HeroUnit& hero = Place<HeroUnit>(unitId, near, x, z);
        // These two frames pass for the whole battle, so victims placed earlier live through them
        // too.
        RunFrames(2);
        hero.InitHeroAbility(hero.HeroAbilityDef());
        hero.TriggerHeroAbility({target, unitId, ""});
        return hero;
    }
    // One who doesn't move.
    UnitBase& PlaceVictim(int x, int z, const char* unitId = "footman") {
        UnitBase& victim = Place(unitId, far, x, z);
        victim.Freeze(FreezeStyle::Ice);
        return victim;
    }

private:
    StatusEffectCollection& m_effects = NewStatusEffects();
};
