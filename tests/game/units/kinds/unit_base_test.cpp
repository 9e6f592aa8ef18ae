/*
 * Runs units of several kinds through short simulated matches and checks what they do frame by
 * frame. Barracks is both the match and the source of units and stats: a test builds a template
 * from a list of component types, sets fields by their reflected names, places units for one of
 * two players and runs frames. Small recording classes note what units ask of attacks, effects,
 * cameras, sound and gates. The hooks are global, set by constructors and cleared by destructors,
 * so two of a kind must not overlap. Where chance matters, draws from the match's generator are
 * counted or compared.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>

#include "engine/base/reset.h"
#include "engine/content/content.h"
#include "engine/device/data_folder.h"
#include "engine/shown/new_asset.h"
#include "game/sim/commands/action.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/animation/animation_event_timeline_progression.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/attacks/hero_ability_component_base.h"
#include "game/units/health/die_after_time_component.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/health/status_effects.h"
#include "game/units/kinds/general_unit.h"
#include "game/units/kinds/unit_without_attackable.h"
#include "game/units/spawning/arena_spawn_zone.h"
#include "game/units/spawning/distance_based_spawn_component.h"
#include "game/units/spawning/general_troop_spawner.h"
#include "game/units/targeting/unit_activatable.h"
#include "game/units/targeting/unit_activator.h"
#include "game/units/targeting/unit_targeting_component.h"
#include "game/units/units_types.h"
#include "tests/game/sim/test_match.h"

namespace {

using testing::ElementsAre;

constexpr Fixed Hundredths(int number) {
    return Fixed::CreateFromHundredths(number);
}

// Notes what a unit asks of its attack.
class NotedAttack : public AttackComponentBase {
public:
    static void Describe(engine::TypeBuilder<NotedAttack>& type) { type.Class<AttackComponentBase>("NotedAttack"); }
    // The flag is kept as given: true where the unit has picked a clip anew, false where the
    // attack goes on with the current one. A test can then read the whole sequence back.
    void SetNeedToTriggerAttack(bool resetAnim) override { newClips.push_back(resetAnim); }
    // Counts the frames on which the unit lets its attack run, so a spawning, frozen or
    // ability-using unit leaves the number as it is.
    void LockstepSimulate(Fixed) override { ++steps; }

    std::vector<bool> newClips;
    int steps = 0;
};

class SomeAbility : public HeroAbilityComponentBase {
public:
    static void Describe(engine::TypeBuilder<SomeAbility>& type) {
        type.Class<HeroAbilityComponentBase>("SomeAbility");
    }
};

class Numbers : public EntityStats {
public:
    // Health and duration are the same for whichever unit asks. Other stats come back as the
    // caller's fallback, which may be empty.
    std::optional<Fixed> GetStatValue(UnitStatType type, const LockstepEntity&,
                                      std::optional<Fixed> fallback) const override {
        if (type == UnitStatType::Health) return Fixed(100);
        if (type == UnitStatType::Duration) return Fixed(2);
        return fallback;
    }
};

class CommanderWithDeck : public TestPlayer {
public:
    using TestPlayer::TestPlayer;
    // Null until a fixture assigns a deck, so only the general's tests have resources to spend.
    LockstepEntity* DeckEntity() const override { return deck; }
    void LockHeroAbilityCard(LockstepEntity&, bool locked) override { isCardLocked = locked; }

    LockstepEntity* deck = nullptr;
    bool isCardLocked = false;
};

// Units made of the parts that a test names, each with 100 health.
class Barracks : public TestMatch, public UnitSource {
public:
    // The members owner and enemy are declared further down but are already built when this body
    // runs. The unit source is registered before Start, so it is in place for whatever the match
    // begins with.
    Barracks() {
        UnitSource::Set(this);
        players = {&owner, &enemy};
        Start();
    }
    ~Barracks() override { UnitSource::Set(nullptr); }

    std::unique_ptr<EntityStats> CreateStats(LockstepEntity&, UnitStatsInfoPtr) const override {
        return std::make_unique<Numbers>();
    }

    // Only the place is noted and no unit comes of it, so callers must cope with a null result.
    LockstepEntity* SpawnUnit(const std::string&, LockstepEntity*, FixedVec3 place, EntitySpawnType, int,
                              UnitStatsInfoPtr, const StatsData_Container*) override {
        spawnedAt.push_back(place);
        return nullptr;
    }
    // Handed out by reference, so a test can put gates in after the match has started.
    const std::vector<ArenaSpawnZone*>& SpawnZones() const override { return gates; }

    // The unit component goes in first and the parts follow in the order they are written, as a
    // fold over the comma runs from left to right.
    template <class Unit, class... Parts>
    engine::SceneObject& Template(const std::string& name) {
        engine::SceneObject& made = engine::ObjectLife::NewOwnTemplate(name);
        engine::ObjectLife::AddTemplateComponent(made, engine::TypeInfo::Of<Unit>());
        (engine::ObjectLife::AddTemplateComponent(made, engine::TypeInfo::Of<Parts>()), ...);
        return made;
    }
    // Writes a member found by its reflected name, so no setter is needed. A refused write fails
    // the test but ends only this function; the caller runs on.
    template <class Owner, class T>
    static void Set(engine::SceneObject& object, std::string_view field, T value) {
        Owner& part = *object.GetComponent<Owner>();
        ASSERT_TRUE(part.Type().FindMember(field)->write(part, engine::ToValue(value))) << field;
    }

    // The callback gives the new unit its player, then that player's faction, then its definition.
    // The unit stands at x and y zero, with z in whole units. The cast is unchecked, so Unit must
    // be a type that the template really holds.
    template <class Unit = UnitBase>
    Unit& Place(engine::SceneObject& original, MatchPlayer& player, int z = 0) {
        const FixedVec3 place{{}, {}, Fixed(z)};
        return static_cast<Unit&>(
            Entities().SpawnInternal(original, nullptr, place, EntitySpawnType::Default, [&](LockstepEntity& unit) {
                unit.SetPlayer(&player);
                unit.SetFaction(player.Faction(), true, false);
                unit.ApplyUnitDefinition(&definition);
            }));
    }
    // The damage has no attacker behind it, so a test can hurt a unit without placing an enemy.
    static void Wound(LockstepEntity& unit, Fixed damage) {
        LockstepAttackable::Of(unit)->ApplyAttack(AttackInfo(nullptr, damage, HitFXStyle::None));
    }

    std::vector<ArenaSpawnZone*> gates;
    std::vector<FixedVec3> spawnedAt;
    CommanderWithDeck owner{0, true};
    CommanderWithDeck enemy{1, false};
    // Several expectations come from these numbers: a cost of 2 leaves 3 of 5 resources, a charge
    // time of 1 is over within 40 frames but not within 20, a speed modifier of 2 makes a clip of
    // 1.5 last 3, and a range of 5 takes in an enemy 3 away but not one 12 away.
    UnitDefinition definition{std::make_shared<QM::QMDataObject>(
        R"({"unitId": "someone", "unitData": {"GeneralAbilityCost": 2, "GeneralAbilityChargeTime": 1,
                                              "heroAbilityStateSpeedModifier": 2},
            "behaviourTargetter": {"aggroRange": 5}, "heroAbility": {}})")};
};

// With no clips the set still has its name and duration but nothing to choose from, a case that
// the giant's death makes use of.
AnimationSet SetOf(std::string name, int clips, Fixed duration = Fixed::One) {
    AnimationSet set;
    set.Name = std::move(name);
    set.Duration = duration;
    for (int i = 0; i < clips; ++i) set.AddNewEntry(i);
    return set;
}

class UnitTest : public testing::Test {
protected:
    // A destructor's body runs before its members go, so match is destroyed after the process-wide
    // state has been reset.
    ~UnitTest() override { engine::ResetProcess(); }

    // A model with a clip layer, as units have it whether they are drawn or not.
    engine::SceneObject& Animated(engine::SceneObject& unit, std::vector<AnimationSet> sets) {
        // Alters the given template and returns it, so a call can wrap Template directly, and it
        // has to come before Place. The controller gets no parameters here; a test that reads one
        // must set a controller of its own.
        auto& data = engine::NewAsset<UnitAnimationMetaData>();
        data.AnimSets = std::move(sets);
        engine::ObjectLife::AddTemplateComponent(unit, engine::TypeInfo::Of<engine::Animator>());
        Barracks::Set<UnitBase>(unit, "m_animationMetaData", engine::Ref<UnitAnimationMetaData>(data));
        Barracks::Set<UnitBase>(unit, "m_sharedAnimationController",
                                engine::Ref<engine::AnimatorController>(engine::NewAsset<engine::AnimatorStates>()));
        return unit;
    }
    // The number includes whatever was drawn earlier, so tests compare two readings.
    static std::uint32_t Drawn() { return Barracks::Manager().GameRNG().NumbersDrawn(); }

    Barracks match;
};

// The object of a destroyed unit is handed out again for the next one of the same template, so
// what it gathered in its first life must be gone in the second.
TEST_F(UnitTest, SpawnsLivesDiesAndIsReusedAsNew) {
    engine::SceneObject& footman = match.Template<UnitBase, LockstepAttackable, NotedAttack>("footman");
    UnitBase& unit = match.Place(footman, match.owner);
    NotedAttack& attack = static_cast<NotedAttack&>(*unit.AttackComponent());
    // Running a frame doesn't end the spawn phase here: until OnFinishSpawn the unit can't be
    // targeted and its attack gets no step.
    match.RunFrames(1);
    EXPECT_TRUE(unit.IsSpawning());
    EXPECT_FALSE(unit.IsTargetable());
    EXPECT_EQ(attack.steps, 0);

    unit.OnFinishSpawn();
    match.RunFrames(1);
    EXPECT_TRUE(unit.IsTargetable());
    EXPECT_EQ(attack.steps, 1);

    // Freezes add up; the latest gives the look.
    unit.Freeze(FreezeStyle::Ice);
    // Two freezes less one thaw leave one open, so the unit stays frozen, and as Stun came last it
    // is the style reported.
    unit.Freeze(FreezeStyle::Stun);
    unit.Freeze(FreezeStyle::None);
    EXPECT_EQ(unit.GetFreezeStyle(), FreezeStyle::Stun);
    match.RunFrames(1);
    EXPECT_EQ(attack.steps, 1);

    // The first life ends with much left behind: movement overridden, one freeze still open and a
    // wound as large as its health.
    unit.SetMovementOverridden(true);
    match.Wound(unit, Fixed(100));
    unit.Destroy();
    match.RunFrames(1);
    UnitBase& next = match.Place(footman, match.owner);
    // The same address shows that the object was reused. With a fresh one the checks below would
    // prove nothing, so the test stops here if it differs.
    ASSERT_EQ(&next, &unit);
    EXPECT_TRUE(next.IsSpawning());
    EXPECT_FALSE(next.IsDead());
    EXPECT_FALSE(next.BT_IsFrozen());
    EXPECT_FALSE(next.MovementOverridden());
    // One freeze and one thaw must balance. Had the old freeze been carried over, the count would
    // go from 1 to 2 and back to 1, and the unit would remain frozen.
    next.Freeze(FreezeStyle::Ice);
    next.Freeze(FreezeStyle::None);
    EXPECT_FALSE(next.BT_IsFrozen());
}

TEST_F(UnitTest, DrawsItsClipsInOneOrder) {
    // With so many clips, an index taken from the wrong draw would match by chance only about once
    // in a thousand.
    constexpr int c_clips = 1000;
    engine::SceneObject& giant = Animated(
        match.Template<UnitBase, LockstepAttackable>("giant"),
        {SetOf("Exit Idle Alternative", c_clips), SetOf("Attack", c_clips), SetOf("Death", 0), SetOf("Idle", c_clips)});
    // A copy, so stepping it leaves the match's generator alone. It is taken before Place draws
    // and stepped by hand in the expected order, which isn't that of the list above: the exit clip
    // stands first there but is drawn third.
    QM::Random expected = match.Manager().GameRNG();
    expected.Next();  // Idle
    expected.Next();  // Attack
    const int exit = expected.Range(0, c_clips);
    expected.Next();  // the injured idle
    UnitBase& unit = match.Place(giant, match.owner);
    EXPECT_EQ(unit.GetIdleAlternativeAnimVariantAnimVariantIndex(), exit);
    // Equal hashes show that placing the unit drew these numbers and no more, so the empty death
    // set cost none.
    EXPECT_EQ(match.Manager().GameRNG().CalcSyncCheckHash(), expected.CalcSyncCheckHash());
    // With no clip to choose from, death reports -1 in place of an index.
    EXPECT_EQ(unit.OnDeath(), -1);
}

TEST_F(UnitTest, AttacksShareAClipForAWhile) {
    engine::SceneObject& archer =
        Animated(match.Template<UnitBase, LockstepAttackable, NotedAttack>("archer"), {SetOf("Attack", 3)});
    match.Set<UnitBase>(archer, "m_assignNewAttackAnimEachAttack", false);
    // A clip lasts 1, so three attacks in a row come to 3 and pass the 2.5 set here. The first,
    // fourth and seventh attack therefore take a new clip and the others share it.
    match.Set<UnitBase>(archer, "m_attackAnimDurationForMultuAttackPerAnim", Hundredths(250));
    UnitBase& unit = match.Place(archer, match.owner);
    // Read after placing the unit, because that draws numbers of its own.
    const std::uint32_t before = Drawn();
    for (int i = 0; i < 7; ++i) unit.TriggerAttack({});
    EXPECT_THAT(static_cast<NotedAttack&>(*unit.AttackComponent()).newClips,
                ElementsAre(true, false, false, true, false, false, true));
    EXPECT_EQ(Drawn() - before, 3 * 2u);  // the attack, and one for both directions
}

TEST_F(UnitTest, AnAttackTurnsToTheSideOnWhichItsTargetStands) {
    engine::SceneObject& archer =
        Animated(match.Template<UnitBase, LockstepAttackable, NotedAttack, UnitTargetingComponent>("archer"),
                 {SetOf("Attack", 1), SetOf("Attack_Left", 1), SetOf("Attack_Right", 1)});
    // The controller from Animated declares no parameters, so one with AttackTurn is written to
    // the data folder, loaded and set over it.
    engine::WriteFileSafely(engine::DataFolder::Path() / "leaning.json",
                            R"({"asset": "AnimatorStates", "parameters": [{"name": "AttackTurn"}]})");
    RegisterUnitsTypes();
    engine::Content::Open(engine::DataFolder::Path());
    match.Set<UnitBase>(archer, "m_sharedAnimationController",
                        engine::Ref<engine::Object>(engine::Content::Load("leaning")));
    auto& priority = engine::NewAsset<UnitTargetingPriority>();
    match.Set<UnitTargetingComponent>(archer, "m_targetingPriority", engine::Ref<engine::Object>(priority));
    UnitBase& unit = match.Place(archer, match.owner);
    UnitBase& enemy = match.Place(match.Template<UnitBase, LockstepAttackable>("enemy"), match.enemy);
    // An enemy that is still spawning isn't targetable, so the search below would not return it.
    enemy.OnFinishSpawn();
    match.RunFrames(1);
    for (const int side : {-1, 1}) {
        // The enemy stands at x = -3 and then at 3 while the archer stays at 0. The target is
        // looked up anew before each attack, and the turn follows it, -1 and then 1.
        enemy.Position.Init(FixedVec3(Fixed(3 * side), {}, {}));
        ASSERT_EQ(unit.Targeter()->FindTarget(true), &enemy);
        unit.TriggerAttack({});
        EXPECT_NEAR(unit.GetAnimator()->GetFloat("AttackTurn"), side, 0.01f);
    }
}

TEST_F(UnitTest, FlinchesWithOneDrawForEachWound) {
    engine::SceneObject& footman = match.Template<UnitBase, LockstepAttackable>("footman");
    // Measures the draws that a single wound causes, so earlier wounds and the placing of units
    // don't count.
    const auto drawsOf = [&](UnitBase& unit, int damage) {
        const std::uint32_t before = Drawn();
        match.Wound(unit, Fixed(damage));
        return Drawn() - before;
    };
    UnitBase& unit = match.Place(footman, match.owner);
    EXPECT_EQ(drawsOf(unit, 1), 0u) << "while it spawns";
    unit.OnFinishSpawn();
    EXPECT_EQ(drawsOf(unit, 1), 1u);
    EXPECT_EQ(drawsOf(unit, 1), 1u) << "again: it has no cooldown";
    EXPECT_EQ(drawsOf(unit, 0), 0u);
    // This is far beyond the health of 100, so the wound kills, and a dying unit doesn't flinch.
    EXPECT_EQ(drawsOf(unit, 1000), 0u) << "when it dies";

    engine::SceneObject& stoic = match.Template<UnitBase, LockstepAttackable>("stoic");
    // With a cooldown the second wound in the same frame draws nothing, while the footman above
    // draws for both.
    match.Set<UnitBase>(stoic, "m_hitResponseCooldown", Hundredths(10));
    UnitBase& slower = match.Place(stoic, match.owner);
    slower.OnFinishSpawn();
    EXPECT_EQ(drawsOf(slower, 1), 1u);
    EXPECT_EQ(drawsOf(slower, 1), 0u);
    match.RunFrames(7);  // at most twice the cooldown
    EXPECT_EQ(drawsOf(slower, 1), 1u);
}

TEST(AnimationEvents, ComeOnceAPassInTheirOrder) {
    AnimationSet set = SetOf("Idle", 1);
    // The impact is an event of its own besides the two in the timeline, and it is reported ahead
    // of them.
    set.ImpactTiming = Fixed::Half;
    set.Timelines[0].TimeLineData.resize(2);
    set.Timelines[0].TimeLineData[0].EventParamS = "late";
    set.Timelines[0].TimeLineData[0].Timing = Fixed::One;
    set.Timelines[0].TimeLineData[1].EventParamS = "first";
    AnimationEventTimeLineProgression progress(set, 0, Fixed(2), true);
    std::vector<const AnimationEventTimeLineData*> due;
    const auto step = [&] {
        // The list isn't emptied here, so ProgressTimings has to begin it afresh each time;
        // otherwise the second step would still show the events of the first.
        progress.ProgressTimings(Hundredths(25), due);  // half a second at double speed
        std::vector<std::string> names;
        for (const auto* event : due) names.push_back(event->EventParamS);
        return names;
    };
    // Each step covers half of a clip that lasts 1. The second ends exactly at 1 and brings the
    // late event, the third has nothing left to give, and the fourth gives all three again. Events
    // due together keep the order of the timeline, which is why the late one comes before the
    // first one there.
    EXPECT_THAT(step(), ElementsAre("", "first"));
    EXPECT_THAT(step(), ElementsAre("late"));
    EXPECT_THAT(step(), ElementsAre()) << "exactly at the end the pass is not over";
    EXPECT_THAT(step(), ElementsAre("", "late", "first"));
}

TEST_F(UnitTest, AHeroStandsStillDuringItsAbility) {
    engine::SceneObject& knight =
        Animated(match.Template<HeroUnit, LockstepAttackable, NotedAttack, SomeAbility>("knight"),
                 {SetOf("HeroAbility", 1, Hundredths(150))});
    HeroUnit& hero = match.Place<HeroUnit>(knight, match.owner);
    NotedAttack& attack = static_cast<NotedAttack&>(*hero.AttackComponent());
    hero.OnFinishSpawn();
    hero.InitHeroAbility(match.definition.HeroAbilityDef());
    hero.TriggerHeroAbility({{}, "knight", ""});
    EXPECT_TRUE(hero.IsHeroAbilityTriggered());
    EXPECT_EQ(hero.GetAbilityDuration(), Fixed(3));

    // The result is the index of the chosen clip, 0 because the set has just one.
    EXPECT_EQ(hero.OnHeroAbilityStart(Fixed::One), 0);
    match.RunFrames(3);
    EXPECT_EQ(attack.steps, 0);
    // With the ability under way, a freeze also locks the owner's card, and the thaw unlocks it.
    hero.Freeze(FreezeStyle::Ice);
    EXPECT_TRUE(match.owner.isCardLocked);
    hero.Freeze(FreezeStyle::None);
    EXPECT_FALSE(match.owner.isCardLocked);
    // Ending the ability lets the attack run again from the next frame on.
    hero.OnAbilityExecutionFinished();
    EXPECT_FALSE(hero.IsHeroAbilityTriggered());
    match.RunFrames(1);
    EXPECT_EQ(attack.steps, 1);

    // One that is taken away in the middle of it leaves nothing to the next.
    hero.OnHeroAbilityStart(Fixed::One);
    // Destroyed with the ability still open. The next knight may be given the same object, so its
    // progress flag must start cleared.
    hero.Destroy();
    match.RunFrames(1);
    EXPECT_FALSE(match.Place<HeroUnit>(knight, match.owner).IsHeroAbilityInProgress());
}

class Marcher : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<Marcher>& type) { type.Class<ComponentBase>("Marcher"); }
    // Moves by the same pace each frame, whatever the time step. It also runs during the spawn
    // phase, as the tests that use it don't call OnFinishSpawn.
    void LockstepSimulate(Fixed) override {
        m_entity->Position.SetCurrent(m_entity->Position.Current() + FixedVec3({}, {}, Fixed(pace)));
    }
    int pace = 2;
};

TEST_F(UnitTest, AHeroSendsUnitsFromWhereItStandsAndEffectsFromWhereItCame) {
    struct Looks : BattleLooks {
        // The hook lasts as long as this local object, so it is gone when the test returns.
        Looks() { BattleLooks::Set(this); }
        ~Looks() override { BattleLooks::Set(nullptr); }
        void ShowEffect(const engine::SceneObject&, engine::Vec3 place) override { shownAt.push_back(place.z); }
        std::vector<float> shownAt;
    } looks;
    // The hero starts at z = 3 and one frame of marching takes it to 5. The wolf is sent from the
    // current place, 5, while the effect appears at 3, where the hero was before that frame.
    HeroUnit& hero =
        match.Place<HeroUnit>(match.Template<HeroUnit, LockstepAttackable, Marcher>("druid"), match.owner, 3);
    match.RunFrames(1);
    hero.SpawnUnit("wolf");
    hero.SpawnVFX(hero.sceneObject());
    EXPECT_THAT(match.spawnedAt, ElementsAre(FixedVec3({}, {}, Fixed(5))));
    EXPECT_THAT(looks.shownAt, ElementsAre(3));
}

class GeneralTest : public UnitTest, public QM::MessageTarget {
protected:
    GeneralTest() {
        QM::Messaging::AddListener(Messages::OnGeneralWounded, this, &GeneralTest::OnWounded);
        QM::Messaging::AddListener(Messages::OnGeneralAbilityReady, this, &GeneralTest::OnReady);
        // The deck is placed and handed to the owner before the general comes, so the general
        // finds its resources there from the start.
        deck = &match.Place<LockstepEntity>(match.Template<TestEntity, LockstepResourceBar>("deck"), match.owner);
        deck->ResourceBar()->MaxValue = Fixed(10);
        // With no gain over time, the bar changes only by what a test adds and what the general
        // spends.
        deck->ResourceBar()->SetGainRateMultiplier(Fixed());
        match.owner.deck = deck;
        engine::SceneObject& commander =
            match.Template<GeneralUnit, LockstepAttackable, SomeAbility, LockstepActions>("general");
        // The trigger action sits on an object below the one that m_actionsParent names. The tree
        // is put together on the templates before placing, so that the placed general has the
        // action too.
        engine::SceneObject& actions = engine::ObjectLife::NewOwnTemplate("actions");
        engine::SceneObject& ability = engine::ObjectLife::NewOwnTemplate("ability");
        engine::ObjectLife::AddTemplateComponent(ability, engine::TypeInfo::Of<LockstepAction_GeneralAbilityTrigger>());
        engine::ObjectLife::SetTemplateParent(ability, actions);
        engine::ObjectLife::SetTemplateParent(actions, commander);
        match.Set<LockstepActions>(commander, "m_actionsParent", engine::Ref<engine::Transform>(actions.transform()));
        general = &match.Place<GeneralUnit>(commander, match.owner);
    }
    // Keeps the count from each message, so one that should not have come shows up as an extra
    // entry.
    void OnWounded(int, int wounds) { announced.push_back(wounds); }
    void OnReady(bool) { ++timesReady; }

    LockstepEntity* deck;
    GeneralUnit* general;
    std::vector<int> announced;
    int timesReady = 0;
};

TEST_F(GeneralTest, WoundsCountAtHalfAndAtTheEnd) {
    struct Change {
        int health;
        int wounds;
        std::vector<int> announced;
    };
    // With 100 health, 40 is below half and makes one wound, and 0 makes two. Rising to 60 takes
    // the wound back without a message, and falling to 40 again isn't announced a second time:
    // only a new highest count is.
    const Change changes[] = {{40, 1, {1}}, {60, 0, {}}, {40, 1, {}}, {0, 2, {2}}};
    for (const Change& change : changes) {
        announced.clear();
        general->OverrideGeneralCurrentHealth(Fixed(change.health));
        match.RunFrames(1);
        EXPECT_EQ(general->WoundsCount(), change.wounds) << change.health;
        EXPECT_EQ(announced, change.announced) << change.health;
    }
}

TEST_F(GeneralTest, TheAbilityIsChargedPaidAndUsedOnce) {
    // This covers the cost of 2 from the start, so the refusal after 20 frames is for want of
    // charge and not of resources.
    deck->ResourceBar()->AddResources(Fixed(5));
    match.RunFrames(20);
    EXPECT_FALSE(general->OnAbilityTriggerAttempted());
    match.RunFrames(20);
    EXPECT_EQ(timesReady, 1);
    EXPECT_TRUE(general->AbilityIsCharged());

    EXPECT_TRUE(general->OnAbilityTriggerAttempted());
    EXPECT_FALSE(general->OnAbilityTriggerAttempted()) << "the first is on its way";
    // The cost is set aside at once, 5 less 2, but the ability becomes pending only after the
    // action has been carried out some frames later. By then the bar has really spent it, so the
    // figure that ignores pending spending is 3 as well.
    EXPECT_EQ(deck->ResourceBar()->Available(), Fixed(3));
    EXPECT_FALSE(general->BT_GeneralAbilityPending());
    match.RunFrames(10);
    EXPECT_EQ(deck->ResourceBar()->AvailableIgnoringPendingSpending(), Fixed(3));
    EXPECT_TRUE(general->BT_GeneralAbilityPending());
    // Starting the ability uses up the pending request. Charging resumes only after
    // OnAbilityExecutionFinished, so the 40 frames in between leave the charge at zero.
    general->OnHeroAbilityStart(Fixed::One);
    EXPECT_FALSE(general->BT_GeneralAbilityPending());
    match.RunFrames(40);
    EXPECT_EQ(general->AbilityChargePercent(), Fixed()) << "it doesn't charge while it is used";
    general->OnAbilityExecutionFinished();
    match.RunFrames(40);
    EXPECT_EQ(timesReady, 2);
}

TEST_F(GeneralTest, ItsAbilityShakesTheCameraThatIsSeen) {
    struct Shots : BattleShots {
        Shots() { BattleShots::Set(this); }
        ~Shots() override { BattleShots::Set(nullptr); }
        void ShakeActiveCamera(CameraShake size) override { shakes.push_back(size); }
        std::vector<CameraShake> shakes;
    } shots;
    HeroAbilityComponentBase& ability = *general->GetHeroAbilityComp();
    ability.Init(*general);
    // The last name is not one of the shakes and passes without one, so four events give three
    // entries.
    for (const char* event : {"CameraShake_Big", "CameraShake_Medium", "CameraShake_Small", "Ability"})
        ability.OnTriggerEvent(event);
    EXPECT_THAT(shots.shakes, ElementsAre(CameraShake::Big, CameraShake::Medium, CameraShake::Small));
}

TEST_F(UnitTest, DormantUnitsWakeForEnemiesThatAreAwake) {
    auto& priority = engine::NewAsset<BaseTargetingPriority>();
    engine::SceneObject& statue =
        match.Template<UnitActivatable, LockstepAttackable, TargetingComponent, UnitActivatorEnemyInRange>("statue");
    match.Set<TargetingComponent>(statue, "m_targetingPriority", engine::Ref<BaseTargetingPriority>(priority));
    match.Set<UnitActivatorEnemyInRange>(statue, "m_targetingComponent",
                                         engine::Ref<TargetingComponent>(statue.GetComponent<TargetingComponent>()));
    const auto placeDormant = [&](MatchPlayer& player, int z) -> UnitActivatable& {
        auto& unit = match.Place<UnitActivatable>(statue, player, z);
        // Put to sleep before the spawn phase ends, so that the unit is already dormant when it
        // would otherwise become targetable.
        unit.SetIsActivated(false);
        unit.OnFinishSpawn();
        unit.GetComponent<UnitActivatorEnemyInRange>()->Init(unit);
        return unit;
    };
    UnitActivatable& sleeper = placeDormant(match.owner, 0);
    // A dormant enemy 2 away is well within the range of 5 but must not wake the sleeper. The
    // intruder that does wake it stands farther off, at 3.
    placeDormant(match.enemy, 2);
    UnitActivatorEnemyInRange& activator = *sleeper.GetComponent<UnitActivatorEnemyInRange>();
    EXPECT_FALSE(sleeper.IsTargetable());
    // A dormant unit takes no damage: its health stays at 100.
    match.Wound(sleeper, Fixed(50));
    EXPECT_EQ(sleeper.Attackable()->m_currentHP, Fixed(100));
    // The activator is stepped by hand, so no other component runs and the outcome is its work
    // alone.
    activator.LockstepSimulate(Fixed::One);
    EXPECT_FALSE(sleeper.IsActivated());

    UnitBase& intruder = match.Place(match.Template<UnitBase, LockstepAttackable>("intruder"), match.enemy, 3);
    intruder.OnFinishSpawn();
    activator.LockstepSimulate(Fixed::One);
    EXPECT_TRUE(sleeper.IsActivated());
    // Waking goes by stages: activated first, targetable once it stops being inactive, and taking
    // part only when the finishedActivating trigger arrives from its timeline.
    sleeper.OnStopBeingInactive();
    EXPECT_TRUE(sleeper.IsTargetable());
    EXPECT_FALSE(sleeper.TakesPart());
    AnimationEventTimeLineData awake;
    awake.EventType = AnimationEventTimeLine::AnimationEventType::Trigger;
    awake.EventParamS = "finishedActivating";
    sleeper.OnTimelineTriggerEvent(awake);
    EXPECT_TRUE(sleeper.TakesPart());
}

TEST(AnimationSetTest, AVariantGoesWithAllThatBelongsToIt) {
    AnimationSet set = SetOf("attack", 3);
    set.AnimSpeedMultipliers = {1, 2, 3};
    set.AnimationClipsSpecial.resize(2);  // the last has no special one
    // First the last variant goes, and as it has no special clip that list stays at 2. Then index
    // 0 goes from each list. What is left is the old middle variant with its multiplier of 2.
    for (const std::size_t special : {2, 1}) {
        set.RemoveEntry(special == 2 ? 2 : 0);
        EXPECT_EQ(set.AnimationClipsSpecial.size(), special);
    }
    EXPECT_THAT(set.AnimSpeedMultipliers, ElementsAre(2));
    EXPECT_EQ(set.AnimationClips.size(), 1u);
    EXPECT_EQ(set.Timelines.size(), 1u);
}

TEST(AnimationSetTest, StatsReadItsValuesByName) {
    UnitAnimationMetaData animations;
    // The wanted set is second and its duration differs from that of the first, so a lookup that
    // ignored the name would be noticed.
    animations.AnimSets = {SetOf("Spawn", 1), SetOf("Attack", 1, Hundredths(80))};
    animations.AnimSets[1].ImpactTiming = Hundredths(30);
    const auto numberOf = [&](const char* set, const char* member) {
        const QM::DataValue value = animations.GetValue(set, member);
        // An unknown set or member gives a value that holds no Fixed, and get_if then returns
        // null. The -1 marks this, as none of the numbers here is negative.
        const Fixed* const number = std::get_if<Fixed>(&value);
        return number ? *number : Fixed(-1);
    };
    EXPECT_EQ(numberOf("Attack", "Duration"), Hundredths(80));
    EXPECT_EQ(numberOf("Attack", "ImpactTiming"), Hundredths(30));
    EXPECT_EQ(numberOf("Attack", "Speed"), Fixed(-1));
    EXPECT_EQ(numberOf("Flight", "Duration"), Fixed(-1));
}

// A line across the arena at z = 1.
class Gate : public ArenaSpawnZone, public ArenaCapturePoint {
public:
    bool IsInUse() const override { return true; }
    // The call is const but its result is not, so the cast gives back this same object in its role
    // as capture point.
    ArenaCapturePoint* GetCapturePoint() const override { return const_cast<Gate*>(this); }
    bool IsOwned() const override { return isOwned; }
    // True when one end lies below 1 and the other at 1 or beyond, in either direction: 0 to 2 and
    // 2 to 0 both cross, 2 to 4 doesn't.
    bool LineIntersects(FixedVec3 start, FixedVec3 end) const override {
        return (start.z < Fixed::One) != (end.z < Fixed::One);
    }
    void SetSpawnParams(const std::string& unitId, int count, Fixed interval) override {
        sends = unitId + " x" + std::to_string(count) + " every " + std::to_string(interval.IntValue());
    }
    bool CanCapture(const UnitBase&) const override { return true; }
    void AdvanceCaptureProgress(int, UnitBase&, int amount) override { progress += amount; }

    bool isOwned = false;
    int progress = 0;
    std::string sends;
};

TEST_F(UnitTest, AUnitCapturesAGateOnce) {
    Gate gate;
    match.gates = {&gate};
    engine::SceneObject& scout = match.Template<UnitBase, LockstepAttackable, Marcher>("scout");
    match.Set<UnitBase>(scout, "m_capturePointContribution", 3);
    UnitBase& unit = match.Place(scout, match.owner);
    // The scout marches from 0 to 2, over the line, and adds its 3. Turning back from 2 to 0
    // crosses the line again, but the same unit adds nothing more.
    match.RunFrames(1);
    EXPECT_EQ(gate.progress, 3);
    unit.GetComponent<Marcher>()->pace = -2;
    match.RunFrames(1);
    EXPECT_EQ(gate.progress, 3);

    // The second scout has not captured anything yet, so it is the ownership alone that keeps the
    // progress at 3.
    gate.isOwned = true;
    match.Place(scout, match.enemy);
    match.RunFrames(1);
    EXPECT_EQ(gate.progress, 3);
}

TEST_F(UnitTest, ATrailGrowsOnlyWhileTheUnitMoves) {
    UnitBase& unit = match.Place(
        match.Template<UnitBase, LockstepAttackable, Marcher, DistanceBasedSpawnComponent>("snail"), match.owner);
    // Two frames at a pace of 2 leave marks at 0, 2 and 4, the starting place included. The five
    // still frames add none.
    match.RunFrames(2);
    unit.GetComponent<Marcher>()->pace = 0;
    match.RunFrames(5);
    EXPECT_THAT(match.spawnedAt, ElementsAre(FixedVec3(), FixedVec3({}, {}, Fixed(2)), FixedVec3({}, {}, Fixed(4))));
}

TEST_F(UnitTest, TroopsStandInTheSameFormationOnBothSides) {
    SpawnGroup group;
    group.m_groupOffsetZ = Fixed(4);
    // Each point is an angle and a radius about the group's centre: 0 lies ahead along z, 90 to
    // the side along x.
    group.m_spawnPoints = {{Fixed(), Fixed(1)}, {Fixed(90), Fixed(2)}};
    auto& spawner = *match.Template<TestEntity, GeneralTroopSpawner>("camp").GetComponent<GeneralTroopSpawner>();
    LockstepEntity& general = match.Place<LockstepEntity>(*match.idlerTemplate, match.owner, 10);
    // The spawner is used straight from its template without being placed. Init ties it to the
    // general whose place and orientation it goes by.
    spawner.Init(general);

    group.BeginSpawning(Fixed::One);
    group.LockstepSimulate(Fixed::Half, spawner);
    // 10 for the general, 4 for the group and 1 for the radius make 15; the second point has z =
    // 14 and x = 2. Begun with one, the two come in separate steps; begun with zero, as below,
    // both come in a single step.
    EXPECT_THAT(match.spawnedAt, ElementsAre(FixedVec3({}, {}, Fixed(15))));
    group.LockstepSimulate(Fixed::Half, spawner);
    EXPECT_THAT(match.spawnedAt, ElementsAre(testing::_, FixedVec3(Fixed(2), {}, Fixed(14))));

    // After half a turn the offsets along z count backwards, 10 - 4 - 1 = 5 and 10 - 4 = 6, while
    // x keeps its sign and stays 2.
    general.Orientation.Init(Fixed::Half);
    match.spawnedAt.clear();
    group.BeginSpawning(Fixed());
    group.LockstepSimulate(Fixed::Half, spawner);
    EXPECT_THAT(match.spawnedAt, ElementsAre(FixedVec3({}, {}, Fixed(5)), FixedVec3(Fixed(2), {}, Fixed(6))));
}

TEST_F(GeneralTest, SendsItsGroupsInTurnUntilTheEnd) {
    // Each group has its own x offset and a single point of radius 0, so the x of a spawned unit
    // tells which group it came from.
    engine::WriteFileSafely(engine::DataFolder::Path() / "warlord.json", R"({"components": [
        {"class": "GeneralUnit", "m_generalTroopSpawner": "./"}, {"class": "LockstepAttackable"},
        {"class": "GeneralTroopSpawner", "m_groupsPerWave": 2, "m_riftdoorSpawnsPerActivation": 4,
         "m_riftdoorSpawnInterval": 3, "m_spawnGroups": [
            {"m_groupOffsetX": 1, "m_spawnPoints": [{"m_radius": 0}]},
            {"m_groupOffsetX": 2, "m_spawnPoints": [{"m_radius": 0}]},
            {"m_groupOffsetX": 3, "m_spawnPoints": [{"m_radius": 0}]}]}]})");
    // The types are registered before the load, because the file names its components by class.
    RegisterUnitsTypes();
    engine::Content::Open(engine::DataFolder::Path());
    auto& warlord =
        match.Place<GeneralUnit>(dynamic_cast<engine::SceneObject&>(*engine::Content::Load("warlord")), match.owner);
    match.RunFrames(3);
    EXPECT_TRUE(match.spawnedAt.empty()) << "it has no troops yet";

    warlord.GetComponent<GeneralTroopSpawner>()->SetTroopParameters("footman", Fixed::One);
    match.RunFrames(70);
    std::string groups;
    for (const FixedVec3& place : match.spawnedAt) groups += std::to_string(place.x.IntValue());
    // Groups take turns across the waves: 1 and 2, then 3 and 1, then 2 and 3. Within a wave they
    // come in the order of the list, so the second wave reads 13.
    EXPECT_EQ(groups, "121323") << "two in each of three waves";
    match.Manager().EndOfflineMatch();
    // At the pace of the waves so far this is long enough for another one, had the match not
    // ended.
    match.RunFrames(40);
    EXPECT_EQ(match.spawnedAt.size(), 6u);

    Gate gate;
    warlord.ApplyRiftdoorSpawnParams(gate);
    EXPECT_EQ(gate.sends, "footman x4 every 3");
}

TEST_F(UnitTest, LooksAtAnEnemyInReachWhenItAppears) {
    engine::SceneObject& guard = match.Template<UnitBase, LockstepAttackable, UnitTargetingComponent>("guard");
    auto& priority = engine::NewAsset<UnitTargetingPriority>();
    match.Set<UnitTargetingComponent>(guard, "m_targetingPriority", engine::Ref<engine::Object>(priority));
    match.Set<UnitBase>(guard, "m_faceInitialTargetOnSpawn", true);
    // The transform to mirror is the guard's own, so the flip can be read off the placed unit.
    match.Set<UnitBase>(guard, "m_XFlipForRemotePlayer", engine::Ref<engine::Transform>(guard.transform()));
    UnitBase& intruder = match.Place(match.Template<UnitBase, LockstepAttackable>("intruder"), match.enemy, -3);
    intruder.OnFinishSpawn();
    match.RunFrames(1);

    // From 0 the intruder is 3 behind, within the range of 5, and the guard turns by half. From 9
    // the distance is 12, and the guard keeps facing forward.
    const UnitBase& near = match.Place(guard, match.owner);
    EXPECT_EQ(near.Orientation.Current(), Fixed::Half) << "behind it";
    EXPECT_EQ(near.transform().LocalScale().x, 1);
    EXPECT_EQ(match.Place(guard, match.owner, 9).Orientation.Current(), Fixed()) << "too far away";
    EXPECT_EQ(match.Place(guard, match.enemy, 9).transform().LocalScale().x, -1) << "the other side is mirrored";
}

TEST_F(UnitTest, SaysNothingUntilItsLastLineHasFaded) {
    struct Voices : BattleSound {
        Voices() { BattleSound::Set(this); }
        ~Voices() override { BattleSound::Set(nullptr); }
        // The result is how long the line lasts, and the unit holds back other lines for that time
        // and the rest after it.
        float PlayVoiceLine(LockstepEntity&, std::string_view line) override {
            lines.emplace_back(line);
            return 1;
        }
        std::vector<std::string> lines;
    } voices;
    UnitBase& unit = match.Place(match.Template<UnitBase, LockstepAttackable>("bard"), match.owner);
    unit.PlayVO("greeting", true);
    // A line that comes too early is dropped and not kept for later: chatter is refused at once
    // and again after 43 frames, and after 46 only the farewell is heard.
    unit.PlayVO("chatter", false);
    match.RunFrames(43);
    unit.PlayVO("chatter", false);
    EXPECT_THAT(voices.lines, ElementsAre("greeting"));
    match.RunFrames(3);  // a second of speech, half a second of rest
    unit.PlayVO("farewell", false);
    EXPECT_THAT(voices.lines, ElementsAre("greeting", "farewell"));
}

TEST_F(UnitTest, AUnitWithoutHealthEndsAfterItsTime) {
    auto& unit = match.Place<UnitWithoutAttackable>(
        match.Template<UnitWithoutAttackable, DieAfterTimeComponent>("cloud"), match.owner);
    // The ten frames of spawning don't count towards the duration of 2 that Numbers gives. The
    // next 60 just fill it and one more ends the unit, which fits thirty frames a second.
    match.RunFrames(10);
    unit.OnFinishSpawn();
    match.RunFrames(60);
    EXPECT_FALSE(unit.IsDead());
    match.RunFrames(1);
    EXPECT_TRUE(unit.IsDead());
}

}  // namespace
