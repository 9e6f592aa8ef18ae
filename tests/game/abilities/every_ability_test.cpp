/*
 * Plays a large set of spells, passives, heroes and generals together in one match, and checks
 * that they do something and do it deterministically. The tables describe the units as JSON, which
 * is turned into content once and played twice. In each run a grid of heroes is laid out, each
 * with a motionless subject in front, and after every frame the acts whose subject shows a change
 * are struck off a list. What is left at the end did nothing. The hashes of all frames from both
 * runs must be equal, with the process reset in between.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/units/targeting/unit_targeting_component.h"
#include "tests/game/abilities/ability_battle.h"

namespace {

constexpr Part c_bases[] = {
    {"spell", R"({"components": [{"class": "TargetingComponent", "m_targetingPriority": "enemies"},
        {"class": "AttackComponentBase"}]})"},
    {"area", R"({"extends": "spell", "components": [{"class": "SpellAOEWithTransitions", "m_introDuration": 0.1},
        {"class": "TargetZone_Circle", "m_targetingComponent": "./", "m_transitionType": "None", "m_radius": 2}]})"},
    {"lasting", R"({"extends": "spell", "components": [{"class": "SpellAOE"},
        {"class": "TargetZone_Circle", "m_targetingComponent": "./", "m_transitionType": "None", "m_radius": 2}]})"},
    {"abilityPoolOfAOE", R"({"extends": "lasting", "components": [{"class": "SpellEffect_MultiBlast",
        "m_targetArea": "./", "m_timeBeforeEachBlast": 0.2, "m_blastTimeOffsetMax": 0.2}]})"},
    {"bottle", R"({"components": [{"class": "ThrownEntity", "m_moveComponentThrown": "./"},
        {"class": "MoveComponentThrownObject", "m_moveSpeed": 10}]})"},
};

// Each is cast from 4 away, a step short of its victim.
constexpr Part c_spells[] = {
    {"blast", R"({"extends": "area", "components": [{"class": "SpellEffect_Blast"}]})"},
    {"drain", R"({"extends": "area", "components": [{"class": "SpellEffect_Lifedrain"}]})"},
    {"fire", R"({"extends": "area", "components": [{"class": "SpellEffect_DamageOverTime"}]})"},
    {"leeches", R"({"extends": "area", "components": [{"class": "SpellEffect_LifedrainOverTime"}]})"},
    {"thunder", R"({"extends": "area", "components": [{"class": "SpellEffect_ApplyStatusEffect",
        "m_statusEffectType": "Stun"}]})"},
    {"madness",
     R"({"extends": "area", "components": [{"class": "SpellEffect_Confuse", "m_confuseLingerDuration": 1}]})"},
    {"mud", R"({"extends": "area", "components": [{"class": "SpellEffect_SlowDown"}]})"},
    {"frost", R"({"extends": "area", "components": [{"class": "SpellEffect_Freeze_Effect"}]})"},
    {"harvest", R"({"extends": "area", "components": [{"class": "HarvestOfSpirits_Lifedrain"}]})"},
    {"barrage", R"({"extends": "abilityPoolOfAOE"})"},
    {"divers", R"({"extends": "lasting", "components": [{"class": "SpellEffect_Pitlaunchers", "m_flySpeed": 60,
        "m_flyInRandomOffset": 0.5}]})"},
    {"rings", R"({"extends": "lasting", "components": [{"class": "SpellEffect_RingsOfTorment",
        "m_spawnDuration": 0.1}]})"},
    {"breath", R"({"extends": "spell", "components": [{"class": "SpellAOEWithTransitions"},
        {"class": "TargetZone_FrontalCone", "m_targetingComponent": "./", "m_length": 3},
        {"class": "SpellEffect_Blast"}]})"},
    {"field", R"({"extends": "spell", "components": [{"class": "SpellAOEWithTransitions"},
        {"class": "TargetZone_Box", "m_targetingComponent": "./", "m_width": 2, "m_height": 4},
        {"class": "SpellEffect_Blast"}]})"},
    {"wave", R"({"extends": "spell", "components": [{"class": "SpellAOEWithTransitions", "m_transitionInDuration": 0.5},
        {"class": "TargetZone_Box_TravellingRectangle", "m_targetingComponent": "./", "m_width": 2, "m_height": 4,
         "m_travellingRectCurve": LINE, "m_travellingRectangleHeightFraction": 0.5}, {"class": "SpellEffect_Blast"}]})"},
    {"echo", R"({"extends": "spell", "components": [{"class": "SpellAOEWithRepeatableTransitions"},
        {"class": "TargetZone_Box", "m_targetingComponent": "./", "m_width": 2, "m_height": 4},
        {"class": "SpellEffect_Blast"}]})"},
    {"flask", R"({"extends": "spell", "components": [{"class": "SpellAOEWithTransitionsWithThrownEntity"},
        {"class": "TargetZone_Box", "m_targetingComponent": "./", "m_width": 2, "m_height": 4},
        {"class": "SpellEffect_Blast"}]})"},
    {"pool", R"({"extends": "spell", "components": [{"class": "OozrikAbility_SpellAOEWithTransitions"},
        {"class": "TargetZone_Box", "m_targetingComponent": "./", "m_width": 2, "m_height": 4},
        {"class": "SpellEffect_DamageOverTime"}, {"class": "MoveComponentThrownObject", "m_moveSpeed": 10}]})"},
    {"trail", R"({"extends": "spell", "components": [{"class": "OozrikTrail_SpellAOEWithTransitions"},
        {"class": "TargetZone_Box", "m_targetingComponent": "./", "m_width": 2, "m_height": 4},
        {"class": "SpellEffect_DamageOverTime"}]})"},
    {"bats", R"({"extends": "spell", "components": [{"class": "BatSwarm_SpellAOEWithTransitions",
         "m_knockbackStrength": "Low", "m_introDuration": 0.6, "m_transitionInDuration": 0.5},
        {"class": "TargetZone_Box", "m_targetingComponent": "./", "m_width": 2, "m_height": 4}]})"},
    {"sweep", R"({"extends": "spell", "components": [{"class": "Damage_SpellProgressiveRectangle",
        "m_targetingComponent": "./", "m_abilityTotalTime": 1, "m_progressCurve": LINE, "m_nearWidth": 2, "m_farWidth": 2,
        "m_length": 8, "m_activeZoneWidth": 1, "m_lifetime": 2}]})"},
    {"vines", R"({"extends": "spell", "components": [{"class": "InteruptableStatusEffect_SpellWithTransitions",
         "m_assignTargetAutomatically": true, "m_targetZoneForAutoAssign": "./"},
        {"class": "TargetZone_Box", "m_targetingComponent": "./", "m_width": 2, "m_height": 4}]})"},
    {"wall", R"({"components": [{"class": "WallOfFireSpell", "m_amountOfFireSpots": 3, "m_timeBetweenFireSpots": 0.2,
        "m_distanceBetweenFireSpots": 2}]})"},
    {"stomp", R"({"extends": "spell", "components": [{"class": "TrundlebeastStomp"},
        {"class": "TargetZone_Circle", "m_targetingComponent": "./", "m_transitionType": "None", "m_radius": 5},
        {"class": "SpellEffect_MultiBlast", "m_targetArea": "./", "m_timeBeforeEachBlast": 0.2}]})"},
    {"black hole", R"({"extends": "spell", "components": [{"class": "ThaloqSkyweaverBlackHole",
        "m_targetingComponent": "./", "m_startOrbsIntroSpeedStart": 10, "m_startOrbsIntroSpeedEnd": 10,
        "m_blackHoleGravRadius": 0.5, "m_preImplosionTime": 0.3}]})"},
};

// Heroes that strengthen themselves, and carry what acts by itself or on the events of that animation.
constexpr Part c_passives[] = {
    {"aura", R"({"extends": "berserker", "components": [{"class": "AOEPassiveComponent_Base", "m_statusEffect": "./"},
        {"class": "StatusEffectApply_AOE", "m_statusEffectType": "Slow", "m_targetingComponent": "./",
         "m_aoeRange": 4}]})"},
    {"taunter", R"({"extends": "berserker", "components": [{"class": "TauntAOEPassiveComponent", "m_targetZone": "./"},
        {"class": "TargetZone_Circle", "m_targetingComponent": "./", "m_transitionType": "None", "m_radius": 4}]})"},
    {"crier", R"({"extends": "berserker", "components": [
        {"class": "AOEStatusEffectFromTimeline", "m_timelineEventId": "Ability"},
        {"class": "StatusEffectApply_AOE", "m_statusEffectType": "Stun", "m_targetingComponent": "./",
         "m_aoeRange": 4}]})"},
    {"marksman", R"({"extends": "berserker", "components": [
        {"class": "BaseEventFromTimeline", "m_timelineEventId": "freeze",
         "m_eventCallBacks": [{"target": "./:StatusEffectApply_OnTarget", "operation": "ApplyStatusEffect"}]},
        {"class": "StatusEffectApply_OnTarget", "m_statusEffectType": "Burn", "m_reevaluateTargetBeforeApply": true}]})"},
    {"martyr", R"({"extends": "berserker", "components": [
        {"class": "DeathDamagePassiveAbilityComponent", "m_targetingComponent": "./"}]})"},
    {"medic", R"({"extends": "berserker", "components": [{"class": "HealPassiveComponent"}]})"},
    {"earner", R"({"extends": "berserker", "components": [{"class": "ResourceGenerationPassiveComponent"}]})"},
    {"caller", R"({"extends": "berserker", "components": [{"class": "SpawnPassiveComponent",
        "m_unitIdOverride": ["footman"], "m_maxAliveSpawnedUnits": 2}]})"},
};

// These are placed only halfway through a run and have no subject of their own, so they are
// covered by the hashes and not by the check for acts in vain.
constexpr Part c_generals[] = {
    {"striker", R"({"extends": "general", "components": [{"class": "GeneralAbilityCompAttackArena"}]})"},
    {"ring lord", R"({"extends": "general", "components": [{"class": "GeneralAbilityComp_Brugnar", "m_aoeRangeMax": 10,
        "m_damageAOEExpandDuration": 1, "m_buffAOEExpandDuration": 1, "m_damageCurve": FULL}]})"},
    {"drainer", R"({"extends": "general", "components": [{"class": "GeneralAbilityComp_VesperineLifeDrain",
        "m_attackDuration": 2, "m_ticksPerSecond": 5}]})"},
    {"conjurer", R"({"extends": "general", "components": [{"class": "GeneralAbilityComp_SpawnUnits",
        "m_initialDelay": 0.1, "m_spawns": [{"RelativeSpawnPositions": [[1, 0, 2], [-1, 0, 2]]}]}]})"},
    {"hammer lord", R"({"extends": "general", "components": [{"class": "GeneralAbilityComp_LordArgentorLightningHammer",
        "m_initialDelay": 0.1, "m_spawns": [{"RelativeSpawnPositions": [[0, 0, 2]]}]}]})"},
};

// Joins the four tables, bases first. The heroes of c_heroes are not among them, though the match
// plays those too.
std::vector<Part> Everything() {
    std::vector<Part> all;
    // The arrays differ in length and therefore in type, so each is wrapped in a span to let one
    // loop go over them.
    for (const std::span<const Part> some : {std::span<const Part>(c_bases), std::span<const Part>(c_spells),
                                             std::span<const Part>(c_passives), std::span<const Part>(c_generals)}) {
        all.insert(all.end(), some.begin(), some.end());
    }
    return all;
}

// A hero before somebody who stands still until something is done to him.
struct Act {
    // Compares the subject with what Prepare recorded. Being frozen is not looked at, because
    // every subject is frozen from the start.
    bool HasTouchedSubject() const {
        // A subject that is gone counts as touched. This test has to come first, since the lines
        // below dereference the handle.
        if (!subject || subject->Position.Current() != place) return true;
        const UnitBase& unit = *subject->AsUnit();
        // Any difference in health counts, upwards as well, which is how the medic's healing is
        // noticed.
        return LockstepAttackable::Of(unit)->CurrentHP() != health || unit.IsConfused || unit.IsTaunted() ||
               unit.IsKnockedBack() || unit.MovementOverridden() ||
               !unit.GetStatusEffectManager()->GetCurrentStatusEffects().empty();
    }

    std::string name;
    HeroUnit* hero;
    // A handle and not a pointer, because the subject may die during the match while the act is
    // still listed.
    EntityHandle subject;
    // Where the subject stood at the start. It is also the aim of the ability, even if the subject
    // has since moved or died.
    FixedVec3 place;
    Fixed health;
};

// Everything in one match, in rows that leave each act its room.
class Pageant : public HeroBattle {
public:
    explicit Pageant(const HeroContent& content) : HeroBattle(content.folder, 40) {
        for (const Part& spell : c_spells) {
            // Spells are prepared first and in table order, so that m_acts[i] belongs to
            // c_spells[i] when Play spawns them. The berserker is only there to be the owner.
            m_acts.push_back(Prepare(spell.unitId, "berserker", 5));
            // A caster who could walk up and fight would change the subject by himself, and a
            // spell that does nothing would pass unnoticed.
            m_acts.back().hero->Freeze(FreezeStyle::Ice);
        }
        for (const Part& passive : c_passives) {
            m_acts.push_back(Prepare(passive.unitId, passive.unitId, 2));
            // These heroes are not frozen like the casters, since what they carry depends on their
            // own ability. Only their movement is taken over.
            m_acts.back().hero->SetMovementOverridden(true);
        }
        // Kept in a list of their own, so heroes without a visible effect on their subject don't
        // show up in ActsInVain. They still take part in the hashes.
        for (const Part& hero : c_heroes) m_heroActs.push_back(Prepare(hero.unitId, hero.unitId, 6));
        RunFrames(2);
    }

    // The state after each frame.
    std::vector<std::int32_t> Play() {
        // Goes over the casters too, not just the passives, as both kinds share this list.
        for (const Act& act : m_acts) UseAbility(act);
        for (const Act& act : m_heroActs) UseAbility(act);
        // Relies on the order of m_acts and must therefore run before the frame loop, which erases
        // from it.
        for (std::size_t i = 0; i < std::size(c_spells); ++i) {
            const Act& act = m_acts[i];
            // The spell appears one unit nearer to the hero than the subject. For the first act
            // the hero is at z = -34, the subject at -29 and the spell at -30.
            SpawnUnit(act.name, act.hero, act.place - At(0, 1), EntitySpawnType::Default, -1, nullptr, nullptr);
        }
        constexpr int c_firstPart = 150;  // the generals' abilities touch everybody
        std::vector<std::int32_t> hashes;
        // Runs 300 frames: 0 to 149 with spells, passives and heroes, and 150 to 299 with the
        // generals as well.
        for (int frame = 0; frame < 2 * c_firstPart; ++frame) {
            // Comes before the frame is recorded, so frame 150 is the first whose hash includes
            // the generals.
            if (frame == c_firstPart) UseGenerals();
            // One hash is taken for each frame instead of one at the end, so when the runs differ,
            // the first unequal index tells the frame where they parted.
            hashes.push_back(RecordFrames(1).front());
            // Checked after every frame and not once at the end, because an effect may wear off
            // again; one sighting is enough. It stops when the generals start, who would otherwise
            // make an idle act look useful. Erasing keeps the order of the rest.
            if (frame < c_firstPart) std::erase_if(m_acts, [](const Act& act) { return act.HasTouchedSubject(); });
        }
        return hashes;
    }
    // Spells and passives whose subjects nothing happened to.
    std::vector<std::string> ActsInVain() const {
        // Meaningful only after Play. Before it, the list still holds every spell and passive.
        std::vector<std::string> names;
        for (const Act& act : m_acts) names.push_back(act.name);
        return names;
    }

private:
    std::pair<int, int> NextPlace() {
        constexpr int c_columns = 15;
        const int place = m_places++;
        // Fills rows of 15, with 5 between columns and 10 between rows, so x runs from -35 to 35.
        // Place 17 is column 2 of row 1: x = 2 * 5 - 35 = -25 and z = 1 * 10 - 34 = -24.
        return {place % c_columns * 5 - 35, place / c_columns * 10 - 34};
    }
    Act Prepare(const std::string& act, const std::string& hero, int distance) {
        const auto [x, z] = NextPlace();
        // A healer needs a friend who has something to heal, so the medic's subject is on the near
        // side and wounded. All other subjects are enemies.
        const bool isWounded = act == "medic";
        UnitBase& subject = Place("footman", isWounded ? near : far, x, z + distance);
        // Keeps the subject from walking or fighting, so that a change of its place or health
        // comes from someone else.
        subject.Freeze(FreezeStyle::Ice);
        LockstepAttackable& health = *LockstepAttackable::Of(subject);
        // Must happen before the health is recorded below. The act then starts from 50, and the
        // wound itself isn't taken for an effect.
        if (isWounded) health.SetCurrentHealth(Fixed(50));
        return {act, &Place<HeroUnit>(hero, near, x, z), subject, subject.Position.Current(), health.CurrentHP()};
    }
    static void UseAbility(const Act& act) {
        // The ability is initialised from the hero's own definition before it is triggered.
        act.hero->InitHeroAbility(act.hero->HeroAbilityDef());
        act.hero->TriggerHeroAbility({act.place, act.name, ""});
    }
    void UseGenerals() {
        for (const Part& general : c_generals) {
            const auto [x, z] = NextPlace();
            // The generals take the places that follow those of the acts, and only set the ability
            // pending; it is carried out in the frames that come after.
            Place<GeneralUnit>(general.unitId, near, x, z).SetGeneralAbilityPending();
        }
    }

    // Only counts up, so no two groups share a place. Each Pageant starts again at 0, which gives
    // both runs the same layout.
    int m_places = 0;
    // Starts with all spells and passives and shrinks during the first half of Play.
    std::vector<Act> m_acts;
    std::vector<Act> m_heroActs;
};

std::vector<std::int32_t> PlayEverything(const HeroContent& content) {
    // A local, so the whole match is gone when this returns and before the test resets the
    // process.
    Pageant pageant(content);
    std::vector<std::int32_t> hashes = pageant.Play();
    // Demands exactly this one name. It fails when another act does nothing, and also when the
    // earner does affect its subject.
    EXPECT_THAT(pageant.ActsInVain(), testing::ElementsAre("earner")) << "it is of use to its player only";
    return hashes;
}

TEST(EveryAbility, ActsAndDoesSoTheSameWayTwice) {
    const std::vector<Part> everything = Everything();
    // Made once and used by both runs, so that a difference between them can't come from the
    // content.
    const HeroContent content(everything);
    const std::vector<std::int32_t> hashes = PlayEverything(content);
    // Drops process-wide state that the first run left behind. Without it the second run would not
    // start from the same conditions, and the hashes could differ for that reason alone.
    engine::ResetProcess();
    EXPECT_EQ(PlayEverything(content), hashes);
    // Done again so that later tests in this process don't inherit the second run's state.
    engine::ResetProcess();
}

}  // namespace
