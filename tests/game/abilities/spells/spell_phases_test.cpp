/*
 * Follows spells through their phases, from intro through growing, acting and shrinking to the
 * outro, and checks what happens in each. Spells are built from small templates with phases of a
 * tenth of a second, cast into a SpellMatch and watched frame by frame; NotedEffect records when
 * the effect of a spell is switched on, off or reset. Later tests cover spells with rules of their
 * own, such as thrown, repeating or pushing ones. The last group uses a fixture that replaces the
 * status effects of units with counters, to see when a spell takes hold of its target and lets go.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/device/data_folder.h"
#include "game/abilities/abilities_types.h"
#include "game/abilities/effects/spell_effect.h"
#include "game/abilities/spells/aoe.h"
#include "game/abilities/spells/aoe_with_repeatable_transitions.h"
#include "game/abilities/spells/aoe_with_transitions_with_thrown_entity.h"
#include "game/abilities/spells/named/bat_swarm_spell_aoe_with_transitions.h"
#include "game/abilities/spells/named/harvest_of_spirits_lifedrain.h"
#include "game/abilities/spells/named/harvest_of_spirits_view.h"
#include "game/abilities/spells/named/interuptable_status_effect_spell_with_transitions.h"
#include "game/abilities/spells/named/oozrik_ability_spell_aoe_with_transitions.h"
#include "game/abilities/spells/named/oozrik_trail_spell_aoe_with_transitions.h"
#include "game/abilities/spells/named/wall_of_fire_spell.h"
#include "game/abilities/zones/box.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/attacks/hero_ability_component_base.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/movement/lockstep_collider.h"
#include "game/units/movement/thrown_object.h"
#include "game/units/projectiles/thrown_entity.h"
#include "game/units/spawning/battle_host.h"
#include "tests/game/abilities/spell_match.h"

namespace {

using testing::ElementsAre;
using State = SpellWithTransitions::SpellState;

// Writes down what its spell tells it.
class NotedEffect : public SpellEffect {
public:
    // Makes the type known to the engine, which builds template components from their type info.
    static void Describe(engine::TypeBuilder<NotedEffect>& type) { type.Class<SpellEffect>("NotedEffect"); }

    // Switching on requires a duration, as it is dereferenced. It is noted in tenths of a second
    // and rounded, so that 0.2 s reads "on for 2" in spite of small fixed-point errors.
    void EnableEffect(bool enabled, std::optional<Fixed> duration) override {
        SpellEffect::EnableEffect(enabled, duration);
        notes.push_back(enabled ? "on for " + std::to_string(Fixed::RoundToInt(*duration * 10)) : "off");
    }
    void ResetSpell() override { notes.emplace_back("again"); }

    std::vector<std::string> notes;
};

class SpellPhasesTest : public SpellTest {
protected:
    // Intro 0.1 s, growing 0.1 s, acting 0.1 s, shrinking 0.1 s, outro 0.1 s.
    template <class Spell>
    engine::SceneObject& Template() {
        engine::SceneObject& spell = match.Template<Spell, TargetingComponent, TargetZone_Box, NotedEffect>("spell");
        match.AimAtEnemies<TargetZone>(spell);
        match.Set<TargetZone_Box>(spell, "m_transitionType", TargetZone_Box::Transition::AlongZFwd);
        for (const char* phase :
             {"m_introDuration", "m_transitionInDuration", "m_transitionOutDuration", "m_outroDuration"}) {
            match.Set<Spell>(spell, phase, Hundredths(10));
        }
        // The stat covers growing and acting together: 0.2 s less 0.1 s of growing leaves 0.1 s to
        // act.
        match.stats[UnitStatType::AbilityDuration] = Hundredths(20);
        return spell;
    }
    static std::vector<std::string>& NotesOf(const LockstepEntity& spell) {
        return spell.GetComponent<NotedEffect>()->notes;
    }
};

TEST_F(SpellPhasesTest, PhasesFollowEachOtherByTheClock) {
    auto& spell = match.Cast<SpellAOEWithTransitions>(Template<SpellAOEWithTransitions>());
    // The handle turns false when the spell ends, and that stops the loop. The reference still
    // serves afterwards to read the notes.
    const EntityHandle alive(spell);
    std::vector<State> states;
    std::vector<int> openings;  // of the zone, in hundredths
    while (alive) {
        states.push_back(spell.GetSpellState());
        openings.push_back(Fixed::RoundToInt(spell.TargetZone()->GetTransitionPercent() * 100));
        match.RunFrames(1);
    }
    // 0.1 s are a little more than three frames.
    const auto I = State::Intro, T = State::TransitionIn, A = State::Active, O = State::TransitionOut, E = State::Outro;
    // A phase begins when the one before was due to end, not at the frame that noticed it. The
    // intro ends at 0.1 s, which is first seen in frame 4 at about 0.133 s; growing is then a
    // third done, hence 33 as its first opening. Time left over is carried on this way, so just
    // the intro shows four times.
    EXPECT_THAT(states, ElementsAre(I, I, I, I, T, T, T, A, A, A, O, O, O, E, E, E));
    // Closing counts down from 100 but stops at 25, where the zone stays through the outro.
    EXPECT_THAT(openings, ElementsAre(0, 0, 0, 0, 33, 66, 99, 100, 100, 100, 68, 34, 25, 25, 25, 25));
    // The effect is on while the zone grows and acts, 0.2 s in total, and goes off when it starts
    // to shrink.
    EXPECT_THAT(NotesOf(spell), ElementsAre("on for 2", "off"));
}

TEST_F(SpellPhasesTest, PhasesWithoutLengthLastOneFrame) {
    engine::SceneObject& instant = match.Template<SpellWithTransitions>("instant");
    match.Set<SpellWithTransitions>(instant, "m_skipActivePhase", true);
    auto& spell = match.Cast<SpellWithTransitions>(instant);
    const EntityHandle alive(spell);
    // No durations are set and the active phase is to be skipped, yet each state is still seen for
    // one frame. The first check comes before any frame has run, so the spell is in its intro as
    // soon as it is cast.
    for (const State state : {State::Intro, State::TransitionIn, State::Active, State::TransitionOut, State::Outro}) {
        ASSERT_TRUE(alive);
        EXPECT_EQ(spell.GetSpellState(), state);
        match.RunFrames(1);
    }
    EXPECT_FALSE(alive);
}

TEST_F(SpellPhasesTest, TrailLastsByThePassiveAbility) {
    match.stats[UnitStatType::PassiveAbilityDuration] = Fixed(3);
    const auto& trail = match.Cast<SpellWithTransitions>(Template<OozrikTrail_SpellAOEWithTransitions>());
    // The trail reads PassiveAbilityDuration, 3 s here, and not the 0.2 s of AbilityDuration. The
    // growing time is taken off as usual, which leaves 2.9 s.
    EXPECT_EQ(trail.ActiveDuration(), Fixed(3) - Hundredths(10));
}

TEST_F(SpellPhasesTest, EffectsMayActFromIntroToOutro) {
    using Spell = SpellAOEWithTransitions;
    engine::SceneObject& original = Template<Spell>();
    match.Set<Spell>(original, "m_enableSpellEffectTrigger", Spell::SpellEffectEnableTrigger::Intro);
    match.Set<Spell>(original, "m_disableSpellEffectTrigger", Spell::SpellEffectDisableTrigger::Outro);
    auto& spell = match.Cast<Spell>(original);
    // From the start of the intro to the start of the outro lie four phases of 0.1 s, and the
    // effect is told this whole span at once.
    EXPECT_THAT(NotesOf(spell), ElementsAre("on for 4"));
    // Shrinking ends at 0.4 s, a little more than twelve frames, so the outro and with it the end
    // of the effect come with the thirteenth.
    match.RunFrames(12);
    EXPECT_THAT(NotesOf(spell), ElementsAre("on for 4"));
    match.RunFrames(1);
    EXPECT_THAT(NotesOf(spell), ElementsAre("on for 4", "off"));
}

TEST_F(SpellPhasesTest, RepeatsAndTurnsItsBoxAround) {
    using Spell = SpellAOEWithRepeatableTransitions;
    // AbilityUnitCount is the number of rounds for this spell.
    match.stats[UnitStatType::AbilityUnitCount] = Fixed(3);
    engine::SceneObject& original = Template<Spell>();
    match.Set<Spell>(original, "m_reverseTargetZoneOnRepeat", true);
    // One victim near each end of the box. While it has opened by about a third, it can reach just
    // one of them, which tells from which end it grows.
    match.PlaceEnemy({}, Hundredths(-40));
    match.PlaceEnemy({}, Hundredths(40));

    auto& spell = match.Cast<Spell>(original);
    const EntityHandle alive(spell);
    std::vector<State> phases{State::Intro};
    std::vector<int> reachedFirst;  // the end at which the box opens: -1 is its near one
    for (; alive; match.RunFrames(1)) {
        // Frames in which the phase has not changed are passed over, so the zone is looked at in
        // the first frame of each growth.
        if (phases.back() == spell.GetSpellState()) continue;
        phases.push_back(spell.GetSpellState());
        if (phases.back() != State::TransitionIn) continue;
        const auto& inside = spell.TargetZone()->GetTargetEntities();
        // Ends the test if the box holds nobody or both, as the next line reads the first entry.
        ASSERT_EQ(inside.size(), 1u);
        reachedFirst.push_back(inside[0]->Position.Current().z < 0 ? -1 : 1);
    }
    const auto T = State::TransitionIn, A = State::Active, O = State::TransitionOut;
    // Intro and outro happen once, around three rounds of growing, acting and shrinking.
    EXPECT_THAT(phases, ElementsAre(State::Intro, T, A, O, T, A, O, T, A, O, State::Outro));
    EXPECT_THAT(reachedFirst, ElementsAre(-1, 1, -1));
    // The effect is reset between rounds, so "again" stands twice for three rounds.
    EXPECT_THAT(NotesOf(spell), ElementsAre("on for 2", "off", "again", "on for 2", "off", "again", "on for 2", "off"));
}

TEST_F(SpellPhasesTest, ThrownSpellWaitsForItsFlight) {
    using Spell = SpellAOEWithTransitionsWithThrownEntity;
    // The spell finds the id of what is thrown in the caster's hero ability; "flask" is then
    // looked up in prepared.
    match.definition = UnitDefinition(std::make_shared<QM::QMDataObject>(R"({"heroAbility": {"unitId": "flask"}})"));
    engine::SceneObject& flask = match.Template<ThrownEntity, MoveComponentThrownObject>("flask");
    match.Set<ThrownEntity>(flask, "m_moveComponentThrown",
                            engine::Ref<MoveComponentThrownObject>(*flask.GetComponent<MoveComponentThrownObject>()));
    match.Set<MoveComponentThrownObject>(flask, "m_moveSpeed", Fixed(10));
    match.prepared["flask"] = &flask;
    engine::SceneObject& original = Template<Spell>();
    match.Set<Spell>(original, "m_thrownFadeTime", Fixed(9));  // longer than the spell: it ends the flask
    LockstepEntity& caster = match.Place(match.enemy, match.local, {}, {});
    // Taken after the caster was placed, so whatever comes on top belongs to the cast.
    const std::size_t before = match.Entities().GetEntities().size();

    for (const int distance : {5, 10}) {
        auto& spell = match.Cast<Spell>(original, {}, Fixed(distance), &caster);
        // The flight is added to the intro: 5 at a speed of 10 takes 0.5 s and makes 0.6 s, while
        // 10 makes 1.1 s. The second cast must work this out afresh.
        EXPECT_EQ(spell.IntroDuration(), Hundredths(10) + Fixed(distance) / 10);
        // The spell and its flask.
        EXPECT_EQ(match.Entities().GetEntities().size(), before + 2);
        // The longer cast needs 1.1 s of intro and 0.4 s for the rest, 1.5 s in total, so 50
        // frames are enough for both. The flask must be gone as well, although its fade time is
        // far from over.
        match.RunFrames(50);
        EXPECT_EQ(match.Entities().GetEntities().size(), before);
    }
}

TEST_F(SpellPhasesTest, HeroThrowsThePoolItself) {
    using Spell = OozrikAbility_SpellAOEWithTransitions;
    // The mover sits on the spell itself, so no separate entity flies: the pool travels from the
    // hero to its place.
    engine::SceneObject& original =
        match.Template<Spell, TargetingComponent, TargetZone_Box, MoveComponentThrownObject>("pool");
    match.Set<MoveComponentThrownObject>(original, "m_moveSpeed", Fixed(10));
    auto& hero = match.Place<HeroUnit>(match.Template<HeroUnit, LockstepAttackable>("hero"), match.local, {}, {});
    // The ability has to be set up before it can be triggered.
    hero.InitHeroAbility(std::make_shared<QM::QMDataObject>("{}"));
    LockstepActionParams aim;
    aim.m_targetPos = FixedVec3({}, {}, Fixed(5));
    // Aimed at the same point, 5 ahead, at which the spell is cast below.
    hero.TriggerHeroAbility(aim);

    auto& spell = match.Cast<Spell>(original, {}, Fixed(5), &hero);
    EXPECT_EQ(spell.IntroDuration(), Fixed::Half);
    // Although cast at 5, the pool starts where the hero stands.
    EXPECT_EQ(spell.Position.Current().z, Fixed());
    // Half a second is a little more than 15 frames. With the 16th the pool has arrived and starts
    // to grow.
    match.RunFrames(16);
    EXPECT_EQ(spell.GetSpellState(), State::TransitionIn);
    EXPECT_EQ(spell.Position.Current().z, Fixed(5));
}

TEST_F(SpellPhasesTest, AreaSpellLivesByItsStatAnewEachTime) {
    match.stats[UnitStatType::AbilityDuration] = Fixed(1);
    engine::SceneObject& original = match.Template<SpellAOE>("rain");
    // The second cast may get the object of the first from the pool, so its lifetime has to start
    // over: again alive after 30 frames and gone after 31.
    for (int cast = 0; cast < 2; ++cast) {
        const EntityHandle spell = match.Cast(original);
        match.RunFrames(30);
        EXPECT_TRUE(spell);
        match.RunFrames(1);
        EXPECT_FALSE(spell);
    }
}

TEST_F(SpellPhasesTest, BatsPushEachOnceAsTheyPass) {
    using Spell = BatSwarm_SpellAOEWithTransitions;
    engine::SceneObject& original = Template<Spell>();
    // Growing is stretched to one second, so that the moment at which the bats reach the victim
    // lies well inside it.
    match.Set<Spell>(original, "m_transitionInDuration", Fixed(1));
    match.Set<TargetZone_Box>(original, "m_width", Fixed(4));
    match.Set<TargetZone_Box>(original, "m_height", Fixed(20));
    LockstepEntity& victim = match.PlaceEnemy(Fixed(9), Fixed(15));
    auto& health = *LockstepAttackable::Of(victim);
    // Listens to attacks on the victim and keeps the z of the push as a whole number.
    struct Witness : engine::Component {
        static void Describe(engine::TypeBuilder<Witness>& type) { type.Class<engine::Component>("Witness"); }
        void Hear(const AttackInfo& attack, Fixed) { pushedFrom.push_back(attack.m_knockBackVector.z.IntValue()); }
        std::vector<int> pushedFrom;
    };
    Witness& witness = engine::SceneObject::New().AddComponent<Witness>();
    health.SetOnAttacked({&witness, &Witness::Hear});
    match.Cast(original, Fixed(9), Fixed(15));
    // The victim stands in the middle of a box 20 long, which is reached about half a second into
    // the growth, after 0.1 s of intro. Fourteen frames are not enough for that.
    match.RunFrames(14);
    EXPECT_TRUE(witness.pushedFrom.empty());
    match.RunFrames(30);
    // A single entry also proves that the victim was pushed once, though it stayed inside the box
    // while it went on growing.
    EXPECT_THAT(witness.pushedFrom, ElementsAre(14));
    // The bats push but do no damage.
    EXPECT_EQ(HealthOf(victim), 100);
}

TEST_F(SpellPhasesTest, WallLaysItsFiresOneAfterAnother) {
    // The id under which the wall asks for each of its fires.
    match.prepared["abilityPoolOfAOE"] = &match.Template<TestEntity>("fire");
    engine::SceneObject& original = match.Template<WallOfFireSpell>("wall");
    match.Set<WallOfFireSpell>(original, "m_amountOfFireSpots", Fixed(3));
    match.Set<WallOfFireSpell>(original, "m_timeBetweenFireSpots", Fixed::Half);
    match.Set<WallOfFireSpell>(original, "m_distanceBetweenFireSpots", Fixed(2));
    LockstepEntity& caster = match.Place(match.enemy, match.local, {}, {});
    const EntityHandle wall = match.Cast(original, Fixed(9), {}, &caster);

    // A reference to the match's own list, which grows as fires are laid. The caster is a
    // TestEntity too, so the loop looks at growth and not at the total.
    const auto& fires = match.Entities().GetEntitiesOfType(engine::TypeInfo::Of<TestEntity>());
    std::vector<std::pair<int, int>> laid;  // frame and place
    // Ends by itself when the wall is gone.
    for (int frame = 1; wall; ++frame) {
        const std::size_t before = fires.size();
        match.RunFrames(1);
        if (fires.size() > before) laid.emplace_back(frame, fires.back()->Position.Current().x.IntValue());
    }
    // The first fire lies at the caster and the others follow 2 apart towards the point of the
    // cast. Half a second is a little more than 15 frames, so 16 lie between two fires: 2, 18, 34.
    EXPECT_THAT(laid, ElementsAre(std::pair(2, 0), std::pair(18, 2), std::pair(34, 4)));
}

TEST_F(SpellPhasesTest, HarvestTakesAPartOfFullHealthOnce) {
    using Spell = SpellAOEWithTransitions;
    match.stats[UnitStatType::AbilityDamage] = Hundredths(25);
    engine::SceneObject& original =
        match.Template<Spell, TargetingComponent, TargetZone_Box, AttackComponentBase, HarvestOfSpirits_Lifedrain>(
            "harvest");
    match.AimAtEnemies<TargetZone>(original);
    match.Set<TargetZone_Box>(original, "m_width", Fixed(4));
    match.Set<TargetZone_Box>(original, "m_height", Fixed(4));
    match.stats[UnitStatType::AbilityDuration] = Fixed(1);
    LockstepEntity& victim = match.PlaceEnemy({}, {});
    // Wounded on purpose, to tell a part of full health from a part of what is left: a quarter of
    // 100 takes 60 down to 35, a quarter of 60 would leave 45.
    LockstepAttackable::Of(victim)->SetCurrentHealth(Fixed(60));
    match.Cast(original);
    // Nearly the whole second in which the spell acts, so harm done more than once would show.
    match.RunFrames(30);
    EXPECT_EQ(HealthOf(victim), 35);
}

class NotedHarvest : public HarvestOfSpirits_View {
public:
    static void Describe(engine::TypeBuilder<NotedHarvest>& type) { type.Class<HarvestOfSpirits_View>("NotedHarvest"); }
    // Notes the victim by its x instead of making a beam.
    void SpawnBeam(LockstepEntity&, LockstepEntity& victim) override {
        beamed.push_back(victim.Position.Current().x.IntValue());
    }
    std::vector<int> beamed;
};

TEST_F(SpellPhasesTest, HarvestSpreadsItsBeams) {
    auto& view = engine::SceneObject::New().AddComponent<NotedHarvest>();
    engine::SceneObject& soldier = match.Template<UnitBase, LockstepAttackable>("soldier");
    std::vector<EntityHandle> victims;
    for (const int x : {0, 1, 15}) victims.emplace_back(match.Place(soldier, match.remote, Fixed(x), {}));
    LockstepEntity& caster = match.Place(soldier, match.local, {}, Fixed(5));
    // One beam for each call. After the victim at 0 comes the one at 15 and not its neighbour at
    // 1, so the beams spread out before they close the gap.
    for (int beams = 0; beams < 3; ++beams) view.ProcessVictims(&caster, victims);
    EXPECT_THAT(view.beamed, ElementsAre(0, 15, 1));
}

// --- A spell that holds one unit

class Leap : public HeroAbilityComponentBase {
public:
    static void Describe(engine::TypeBuilder<Leap>& type) { type.Class<HeroAbilityComponentBase>("Leap"); }
};

// Places a hero as target 3 away from the spell that holds it, and stands in as the battle host
// that supplies the status effect data. The templates are members and thus ready when the
// constructor's body uses them.
class HoldingSpellTest : public SpellPhasesTest, public BattleHost {
protected:
    using Spell = InteruptableStatusEffect_SpellWithTransitions;

    HoldingSpellTest() {
        BattleHost::Set(this);
        // Has to precede the placing of units: Effects() casts their status effects to Noted
        // without a check.
        UnitStatusEffects::SetCreator(
            [](UnitBase&, LockstepAttackable*, AttackComponentBase*,
               MoveComponentBase*) -> std::unique_ptr<UnitStatusEffects> { return std::make_unique<Noted>(); });
        for (const StatusEffectType type : {StatusEffectType::Rooted, StatusEffectType::Poison}) {
            StatusEffectData& data = effects.m_statusEffectData.emplace_back();
            data.m_statusEffectType = type;
            data.m_valueData.TickRateStatType = UnitStatType::AbilityTickRate;
        }
        // Marks the leap as an ability that moves the hero, which is what frees it from the hold.
        match.Set<HeroAbilityComponentBase>(hero, "m_abilityCategories",
                                            HeroAbilityComponentBase::AbilityCategories::MovesSelf);
        match.Set<Spell>(vines, "m_transitionInDuration", Fixed(1));
        match.Set<Spell>(vines, "m_multiPartVFX", engine::Ref<MultiPartVFX>(*vines.GetComponent<MultiPartVFX>()));
        match.stats[UnitStatType::AbilityDuration] = Fixed(2);
        target = &match.Place<HeroUnit>(hero, match.remote, {}, Fixed(3));
        spell = &match.Cast<Spell>(vines);
        // The vines have no zone to find someone in, so the test names the target.
        spell->AssignTarget(target);
    }
    // Runs before the reset in the base fixture and takes back both global hooks, one of which
    // points to this object.
    ~HoldingSpellTest() override {
        BattleHost::Set(nullptr);
        UnitStatusEffects::SetCreator(nullptr);
    }
    StatusEffectCollection* GetStatusEffectCollection() const override { return &effects; }

    // Counts calls instead of applying anything. The using declaration keeps the base's other
    // overloads of AddStatusEffect visible, which the override would otherwise hide. A type that
    // never came up reads as 0, as the map creates it on access.
    struct Noted : UnitStatusEffects {
        using UnitStatusEffects::AddStatusEffect;
        void AddStatusEffect(StatusEffectData& data, Fixed, Fixed, Fixed, bool, LockstepEntity*) override {
            ++added[data.m_statusEffectType];
        }
        void RemoveStatusEffect(StatusEffectType type, const LockstepEntity&) override { ++removed[type]; }
        std::map<StatusEffectType, int> added, removed;
    };
    Noted& Effects() const { return static_cast<Noted&>(*target->GetStatusEffectManager()); }

    StatusEffectCollection& effects = engine::NewAsset<StatusEffectCollection>();
    engine::SceneObject& hero = match.Template<HeroUnit, LockstepAttackable, Leap>("hero");
    engine::SceneObject& vines = match.Template<Spell, MultiPartVFX>("vines");
    HeroUnit* target;
    Spell* spell;
};

TEST_F(HoldingSpellTest, GoesWithWhomItHoldsUntilItCloses) {
    match.RunFrames(10);
    EXPECT_EQ(Effects().added[StatusEffectType::Rooted], 1);
    EXPECT_EQ(Effects().added[StatusEffectType::Poison], 4);  // at once, then every 0.1 s
    // The spell was cast at the origin and has gone to its target.
    EXPECT_EQ(spell->Position.Current().z, Fixed(3));
    EXPECT_EQ(Effects().removed[StatusEffectType::Rooted], 0);
    // Growing and acting last 2 s together, about 60 frames; 65 have run by now, so the zone has
    // begun to close and the target is let go.
    match.RunFrames(55);
    EXPECT_EQ(Effects().removed[StatusEffectType::Rooted], 1);
}

TEST_F(HoldingSpellTest, TakesTheNearestInItsZone) {
    engine::SceneObject& net = match.Template<Spell, TargetingComponent, TargetZone_Box>("net");
    match.AimAtEnemies<TargetZone>(net);
    match.Set<TargetZone_Box>(net, "m_width", Fixed(20));
    match.Set<TargetZone_Box>(net, "m_height", Fixed(20));
    match.Set<Spell>(net, "m_assignTargetAutomatically", true);
    match.Set<Spell>(net, "m_targetZoneForAutoAssign", engine::Ref<TargetZone>(*net.GetComponent<TargetZone>()));
    // The closest of them all, but a plain entity without status effects, so it has to be passed
    // over.
    match.PlaceEnemy({}, Fixed(1));  // no unit
    HeroUnit& nearer = match.Place<HeroUnit>(hero, match.remote, Fixed(-2), {});
    match.Place<HeroUnit>(hero, match.remote, Fixed(2), {});  // as near, but later
    // Effects() now reads the counters of the expected one. The hero placed by the fixture is in
    // the zone as well, but 3 away instead of 2.
    target = &nearer;
    match.Cast(net);
    EXPECT_EQ(Effects().added[StatusEffectType::Rooted], 1);
}

TEST_F(HoldingSpellTest, LetsGoOfTheDead) {
    // Dies before the first frame: the root is taken off, and the poison never starts.
    LockstepAttackable::Of(*target)->Kill();
    match.RunFrames(1);
    EXPECT_EQ(Effects().removed[StatusEffectType::Rooted], 1);
    EXPECT_EQ(Effects().added[StatusEffectType::Poison], 0);
}

TEST_F(HoldingSpellTest, HeroLeapsOutOfIt) {
    target->InitHeroAbility(std::make_shared<QM::QMDataObject>("{}"));
    // Having the ability ready changes nothing; the hold ends when it is triggered.
    match.RunFrames(3);
    EXPECT_EQ(Effects().removed[StatusEffectType::Rooted], 0);
    target->TriggerHeroAbility({});
    match.RunFrames(1);
    EXPECT_EQ(Effects().removed[StatusEffectType::Rooted], 1);
    // Carries the hero far away, to show that the spell no longer follows and stays at 3.
    target->Position.SetCurrent(FixedVec3({}, {}, Fixed(9)));
    match.RunFrames(10);
    EXPECT_EQ(spell->Position.Current().z, Fixed(3));
    EXPECT_EQ(spell->GetSpellState(), State::TransitionIn);  // and runs on
}

TEST_F(HoldingSpellTest, LooksAsLargeAsWhomItHolds) {
    // Loaded as content, since the list of scales is nested and "./bars" names a child by its
    // path.
    engine::WriteFileSafely(engine::DataFolder::Path() / "cage.json", R"({
        "components": [{"class": "InteruptableStatusEffect_SpellWithTransitions", "m_scaleWithTarget": true,
            "m_objectsToScale": ["./bars"], "m_scaleData": [
                {"MinUnitSize": 3, "MinMass": 100, "ScaleOfSceneObject": [3, 3, 3]},
                {"MinUnitSize": 2, "MinMass": 50, "ScaleOfSceneObject": [2, 2, 2]},
                {"MinUnitSize": 1.5, "MinMass": 20, "ScaleOfSceneObject": [1, 1, 1]}]}],
        "children": [{"name": "bars"}]})");
    // The class named in the data must be registered before the content is loaded.
    RegisterAbilitiesTypes();
    engine::Content::Open(engine::DataFolder::Path());
    auto& cage = match.Cast<Spell>(dynamic_cast<engine::SceneObject&>(*engine::Content::Load("cage")));
    auto& giant = match.Place<UnitBase>(match.Template<UnitBase, LockstepAttackable, LockstepCollider>("giant"),
                                        match.remote, {}, Fixed(3));
    LockstepCollider& body = *LockstepCollider::Of(giant);
    // The first entry that fits by size or by mass wins, from the largest down. Size is the
    // greater of height and radius: a radius of 9 gives 3 at a height of 1. A mass of 60 passes 50
    // and gives 2 for a small body. The last case reaches no entry, so the bars must return from 2
    // to 1.
    const struct {
        int height, radius, mass;
        float scale;
    } cases[] = {{4, 1, 1, 3}, {2, 1, 1, 2}, {1, 9, 1, 3}, {1, 1, 60, 2}, {1, 1, 1, 1}};
    for (const auto& test : cases) {
        body.CollisionHeight = Fixed(test.height);
        body.CollisionRadius = Fixed(test.radius);
        body.Mass = Fixed(test.mass);
        // The scale is worked out when a target is assigned, so the same giant is assigned again
        // after its body has changed.
        cage.AssignTarget(&giant);
        EXPECT_EQ(cage.sceneObject().FindChild("bars")->transform().LocalScale().x, test.scale)
            << test.height << " high, " << test.radius << " wide, mass " << test.mass;
    }
}

}  // namespace
