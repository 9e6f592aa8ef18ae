/*
 * Checks the abilities of generals, and the hammer and black hole that some abilities bring,
 * against exact numbers. The fixture writes small JSON units to a temporary folder, opens it as
 * the game's content and serves as unit source and battle host, so a test controls stats,
 * definition and effects through its fields. Stats have to be set before the unit that uses them
 * is placed. Generals' abilities are mostly stepped by hand through Use, without running the
 * match, while the hammer, the black hole and the preview need whole frames.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <map>

#include "engine/base/reset.h"
#include "engine/engine.h"
#include "engine/shown/models/frame_draws.h"
#include "game/abilities/abilities_types.h"
#include "game/abilities/general/lightning_hammer.h"
#include "game/abilities/general/vesperine_life_drain.h"
#include "game/abilities/spells/named/thaloq_skyweaver_black_hole.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/health/status_effects.h"
#include "game/units/kinds/general_unit.h"
#include "game/units/movement/lockstep_collider.h"
#include "game/units/spawning/battle_host.h"
#include "tests/game/sim/shared_stats.h"
#include "tests/game/sim/test_match.h"

namespace {

using testing::ElementsAre;
using HoleState = ThaloqSkyweaverBlackHole::BlackHoleState;

// Everybody is a point, so that distances are exact.
constexpr std::pair<const char*, const char*> c_content[] = {
    {"animations", R"({"asset": "UnitAnimationMetaData", "AnimSets": [{"Name": "HeroAbility", "Duration": 2}]})"},
    {"soldier", R"({"components": [{"class": "UnitBase"}, {"class": "LockstepAttackable"},
        {"class": "LockstepCollider"}, {"class": "MoveComponentGround"}]})"},
    {"bird", R"({"extends": "soldier", "components": [{"class": "UnitBase", "UnitSubtypes": "Air"}]})"},
    {"tower", R"({"components": [{"class": "UnitTower"}, {"class": "LockstepAttackable"}]})"},
    {"general", R"({"components": [{"class": "GeneralUnit", "m_animationMetaData": "animations"},
        {"class": "LockstepAttackable"}]})"},
    {"striker", R"({"extends": "general", "components": [{"class": "GeneralAbilityCompAttackArena"}]})"},
    {"ring lord", R"({"extends": "general", "components": [{"class": "GeneralAbilityComp_Brugnar",
        "m_aoeRangeMax": 16, "m_hitFlyingUnits": false, "m_damageAOEExpandDuration": 1, "m_buffAOEExpandDuration": 9,
        "m_damageCurve": [1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1,
                          0.25, 0.25, 0.25, 0.25, 0.25, 0.25, 0.25, 0.25, 0.25, 0.25, 0.25, 0.25, 0.25, 0.25, 0.25, 0.25]}]})"},
    {"summoner", R"({"extends": "general", "components": [{"class": "GeneralAbilityComp_SpawnUnits",
        "m_initialDelay": 0.25, "m_spawns": [{"RelativeSpawnPositions": [[1, 0, 2], [-1, 0, 2]], "Delay": 0.25},
                                             {"RelativeSpawnPositions": [[0, 0, 5]], "Delay": 0.5}]}]})"},
    {"drainer", R"({"extends": "general", "components": [{"class": "GeneralAbilityComp_VesperineLifeDrain",
        "m_attackDuration": 4, "m_ticksPerSecond": 5, "m_damageToTowerHealRatio": 0.25}]})"},
    {"deck", R"({"components": [{"class": "TestEntity"}, {"class": "LockstepResourceBar"}]})"},
    {"striker with preview", R"({"extends": "striker", "components": [{"class": "MeshRenderer"},
        {"class": "GeneralAbilityCompAttackArena", "m_abilityPreVisRenderer": ["./"]}]})"},
    {"hammer lord", R"({"extends": "general", "components": [{"class": "AttackComponentBase"},
        {"class": "GeneralAbilityComp_LordArgentorLightningHammer",
         "m_spawns": [{"RelativeSpawnPositions": [[0, 0, 0]]}]}]})"},
    {"bolt", R"({"asset": "Material"})"},
    {"hammer",
     R"({"components": [{"class": "LordArgentorLightningHammer", "m_lightningArcMaterial": "bolt", "m_arcExpandSpeed": 10,
        "m_arcCooldownTime": 0.1, "m_knockbackStrength": "None"}]})"},
    {"black hole", R"({"components": [{"class": "ThaloqSkyweaverBlackHole", "m_startOrbsIntroSpeedStart": 100,
        "m_startOrbsIntroSpeedEnd": 100, "m_blackHoleGravRadius": 0.5, "m_blackHoleGravityStrengthMin": 2,
        "m_blackHoleGravityStrengthMax": 2, "m_preImplosionTime": 0.5, "m_fadingTime": 0.5,
        "m_startOrbs": "./Orbs", "m_blackHoleSceneObject": "./Hole"}],
        "children": [{"name": "Orbs"}, {"name": "Hole"}]})"},
};

// A player whose deck can be supplied by a test. It stays null except where the resource bar
// matters.
class Commander : public TestPlayer {
public:
    using TestPlayer::TestPlayer;
    LockstepEntity* DeckEntity() const override { return deck; }
    LockstepEntity* deck = nullptr;
};

// Notes who got which effect.
class NotedEffects : public UnitStatusEffects {
public:
    // Stands in for a unit's real effects manager: it records the call and applies nothing.
    explicit NotedEffects(UnitBase& unit) : m_unit(unit) {}
    void AddStatusEffect(StatusEffectData& data, Fixed, Fixed duration, Fixed, bool, LockstepEntity*) override {
        EXPECT_EQ(data.m_statusEffectType, StatusEffectType::BrugnarrBuff);
        // Equals the AbilityDuration that the test puts into the stats, so the buff must last as
        // long as that stat says.
        EXPECT_EQ(duration, Fixed(7));
        s_strengthened.push_back(&m_unit);
    }
    // Static because every unit has a manager of its own, while the test wants one list in the
    // order of the calls. The fixture's destructor empties it, as it holds pointers to units of
    // that match.
    static inline std::vector<const LockstepEntity*> s_strengthened;

private:
    UnitBase& m_unit;
};

class GeneralAbilitiesTest : public testing::Test, public TestMatch, public UnitSource, public BattleHost {
protected:
    GeneralAbilitiesTest() {
        RegisterAbilitiesTypes();
        // The deck is made of this class, which must be registered before the content that names
        // it is opened.
        engine::TypeRegistry::Add<TestEntity>();
        UnitSource::Set(this);
        BattleHost::Set(this);
        std::filesystem::create_directories(m_folder);
        // Each stream is a temporary that closes at the end of its statement, so the files are
        // complete on disk before the folder is opened.
        for (const auto& [name, text] : c_content) std::ofstream(m_folder / (std::string(name) + ".json")) << text;
        engine::Content::Open(m_folder);
        // A mistake in the JSON above is reported here, in every test, before it can show up as a
        // puzzling number.
        EXPECT_THAT(engine::Content::Check(), testing::IsEmpty());
        players = {&near, &far};
        Start();
    }
    ~GeneralAbilitiesTest() override {
        UnitSource::Set(nullptr);
        BattleHost::Set(nullptr);
        // Without this, units of later tests would still get NotedEffects if the test before had
        // installed it.
        UnitStatusEffects::SetCreator(nullptr);
        NotedEffects::s_strengthened.clear();
        engine::ResetProcess();
        std::filesystem::remove_all(m_folder);
    }

    // Everybody starts with 1000 health.
    template <class Entity = UnitBase>
    Entity& Place(const std::string& name, MatchPlayer& player, Fixed x, Fixed z = {},
                  LockstepEntity* parent = nullptr) {
        // Casting to a reference throws for content that is no scene object, such as "bolt" or
        // "animations".
        auto& original = dynamic_cast<engine::SceneObject&>(*engine::Content::Load(name));
        return static_cast<Entity&>(Entities().SpawnInternal(original, parent, FixedVec3(x, Fixed(), z),
                                                             EntitySpawnType::Default, [&](LockstepEntity& entity) {
                                                                 // Unlike the owner and definition, health is not set
                                                                 // here; it comes from the Health stat.
                                                                 entity.SetPlayer(&player);
                                                                 entity.SetFaction(player.Faction(), true, false);
                                                                 entity.ApplyUnitDefinition(&definition);
                                                             }));
    }
    GeneralUnit& PlaceGeneral(const std::string& name) { return Place<GeneralUnit>(name, near, Fixed(), Fixed()); }

    // Steps the ability as the general's behaviour tree does, until it ends. The frames that it took.
    int Use(GeneralUnit& general, std::string_view trigger = {}, bool hasImpact = false) {
        HeroAbilityComponentBase& ability = *general.GetHeroAbilityComp();
        // Begins a new use each time, which lets a test call Use repeatedly on the same general.
        ability.Init(general);
        // Events are delivered once, after Init and before the first step. An empty trigger sends
        // none.
        if (!trigger.empty()) ability.OnTriggerEvent(trigger);
        if (hasImpact) ability.OnImpactEvent();
        // Starts at 1 because the step that ends the ability doesn't enter the loop's body. An
        // ability that ends at once gives 1, and one that never ends gives 1000. Only the ability
        // is stepped, so nobody else acts meanwhile.
        int frames = 1;
        while (!ability.LockstepSimulate(Manager().TimeStep()) && frames < 1000) ++frames;
        return frames;
    }

    static Fixed Health(const LockstepEntity& entity) { return LockstepAttackable::Of(entity)->CurrentHP(); }
    // Assumes that the unit started with 1000. Where a test sets another health first, it has to
    // compare Health itself.
    static float Lost(const LockstepEntity& entity) { return 1000 - Health(entity).FloatValue(); }

    std::unique_ptr<EntityStats> CreateStats(LockstepEntity&, UnitStatsInfoPtr) const override {
        return std::make_unique<SharedStats>(stats);
    }
    LockstepEntity* SpawnUnit(const std::string& unitId, LockstepEntity* parent, FixedVec3 place, EntitySpawnType, int,
                              UnitStatsInfoPtr, const StatsData_Container*) override {
        // Kept as text, so that a failed comparison prints readable positions.
        spawnedAt.push_back(place.ToString());
        // What is spawned belongs to its parent's player, so the parent may not be null. The id
        // must be a name in c_content.
        return &Place<LockstepEntity>(unitId, *parent->Player(), place.x, place.z, parent);
    }
    StatusEffectCollection* GetStatusEffectCollection() const override { return effects; }

    Commander near{0, true};
    Commander far{1, false};
    std::map<UnitStatType, Fixed> stats{{UnitStatType::Health, Fixed(1000)}, {UnitStatType::AbilityDamage, Fixed(100)}};
    // Null unless a test supplies a collection, so most tests here run without data for status
    // effects.
    StatusEffectCollection* effects = nullptr;
    std::vector<std::string> spawnedAt;
    UnitDefinition definition{std::make_shared<QM::QMDataObject>(
        R"({"unitId": "someone", "heroAbility": {"unitId": "hammer", "amountOfSpawns": 3}})")};

private:
    // The process id keeps test processes that run side by side out of each other's files. Tests
    // within one process reuse the name, each after the previous one removed the folder.
    const std::filesystem::path m_folder =
        std::filesystem::temp_directory_path() / ("general_abilities_test_" + std::to_string(getpid()));
};

TEST_F(GeneralAbilitiesTest, TheArenaIsStruckOnceInAUse) {
    GeneralUnit& general = PlaceGeneral("striker");
    const UnitBase& enemy = Place("soldier", far, Fixed(20));
    // Stands as far away as the soldier, on the other side. Both lose the full 100, so neither
    // direction nor being a general changes the damage.
    const UnitBase& enemyGeneral = Place("general", far, Fixed(-20));
    const UnitBase& friendly = Place("soldier", near, Fixed(1));
    EXPECT_EQ(Use(general), 61) << "two seconds, and what the steps fall short of a thirtieth";
    EXPECT_EQ(Lost(enemy), 100);
    EXPECT_EQ(Lost(enemyGeneral), 100);
    EXPECT_EQ(Lost(friendly), 0);
    // The second use strikes again: once in a use doesn't mean once in a lifetime.
    Use(general);
    EXPECT_EQ(Lost(enemy), 200);
}

TEST_F(GeneralAbilitiesTest, ARingHurtsLessFartherOutAndEverybodyOnce) {
    GeneralUnit& general = PlaceGeneral("ring lord");
    // The range is 16 and the curve has 16 samples of 1 followed by 16 of 0.25. At 4 the progress
    // is 4 / 16 = 0.25, which gives the full 100. At 12 it is 0.75, which gives 25. The one at 17
    // is out of range.
    const UnitBase& close = Place("soldier", far, Fixed(4));
    const UnitBase& farther = Place("soldier", far, Fixed(12));
    const UnitBase& beyond = Place("soldier", far, Fixed(17));
    // Well within the range, so it is spared only because m_hitFlyingUnits is false.
    const UnitBase& bird = Place("bird", far, Fixed(5));
    // The same ability can send a ring of damage or one of buffs; the event's name chooses which.
    Use(general, "Damage_AOE");
    EXPECT_EQ(Lost(close), 100);
    EXPECT_EQ(Lost(farther), 25);
    EXPECT_EQ(Lost(beyond), 0);
    EXPECT_EQ(Lost(bird), 0);
}

TEST_F(GeneralAbilitiesTest, ARingStrengthensFriendsButNoObjective) {
    stats[UnitStatType::AbilityDuration] = Fixed(7);
    StatusEffectCollection collection;
    // The collection needs an entry of this type, as its data is what reaches AddStatusEffect.
    collection.m_statusEffectData.emplace_back().m_statusEffectType = StatusEffectType::BrugnarrBuff;
    effects = &collection;
    // Installed before any unit is placed, so that the units below get the recording manager. The
    // generic parameters accept whatever else the creator is passed.
    UnitStatusEffects::SetCreator([](UnitBase& unit, auto...) -> std::unique_ptr<UnitStatusEffects> {
        return std::make_unique<NotedEffects>(unit);
    });
    GeneralUnit& general = PlaceGeneral("ring lord");
    // The general is on its own side and at the ring's centre, so being an objective is what keeps
    // it out of the list.
    general.UnitSubtypes = UnitSubTypes::Objective;
    // Growing steadily to 16 over nine seconds, the ring would have come only to about 3.6 after
    // two. Reaching 14 shows that the duration was cut.
    const UnitBase& friendly = Place("soldier", near, Fixed(14));
    // An enemy inside the ring, who must not be strengthened.
    Place("soldier", far, Fixed(4));
    // A duration of nine seconds is cut to the two that the use lasts.
    Use(general, "Buff_AOE");
    EXPECT_THAT(NotedEffects::s_strengthened, ElementsAre(&friendly));
}

TEST_F(GeneralAbilitiesTest, WavesComeInTurnAndTurnWithTheGeneralOnlyAhead) {
    GeneralUnit& general = PlaceGeneral("summoner");
    // Half a turn. An offset of (1, 2) ends up at (1, -2) and not at (-1, -2): the distance ahead
    // follows the general, the sideways part stays as it is.
    general.Orientation.Init(Fixed::Half);
    Use(general);
    const auto at = [](int x, int z) { return FixedVec3(Fixed(x), Fixed(), Fixed(z)).ToString(); };
    // Three waves from two patterns, so the third wave uses the first pattern again: 2 + 1 + 2 = 5
    // places. The order matters in this comparison.
    EXPECT_THAT(spawnedAt, ElementsAre(at(1, -2), at(-1, -2), at(0, -5), at(1, -2), at(-1, -2)));
}

TEST_F(GeneralAbilitiesTest, ADrainHealsOnlyWithinTheGeneralsHalfOfItsHealth) {
    stats[UnitStatType::AbilityDamage] = Fixed(800);
    GeneralUnit& general = PlaceGeneral("drainer");
    const UnitBase& first = Place("soldier", far, Fixed(10));
    const UnitBase& second = Place("soldier", far, Fixed(-10));
    const UnitBase& tower = Place("tower", far, Fixed(15));
    // The drain gives far more than there is room for. From 400 the healing stops at 499, just
    // below half of 1000, and from 600 it goes up to the full 1000.
    for (const auto& [before, after] : {std::pair{400, 499}, std::pair{600, 1000}}) {
        // Restored for each round, so that Lost measures this use alone.
        for (const UnitBase* victim : {&first, &second}) LockstepAttackable::Of(*victim)->SetCurrentHealth(Fixed(1000));
        general.OverrideGeneralCurrentHealth(Fixed(before));
        // Four seconds at about 30 steps each. The tolerance allows for the time step not being
        // exactly a thirtieth.
        EXPECT_NEAR(Use(general, {}, true), 120, 1);
        EXPECT_EQ(Health(general), Fixed(after));
        // Each misses the first of its twenty ticks, or that and the second.
        EXPECT_NEAR(Lost(first) + Lost(second), 800, 100);
        // This tower is an enemy within reach of the ability, and still is not drained.
        EXPECT_EQ(Lost(tower), 0);
    }
}

TEST_F(GeneralAbilitiesTest, TheTowerTakesItsShareOfADrain) {
    GeneralUnit& general = PlaceGeneral("drainer");
    const UnitBase& tower = Place("tower", near, Fixed(5));
    const UnitBase& victim = Place("soldier", far, Fixed(10));
    RunFrames(1);  // the tower has joined the match
    // Both are given room to heal. About 100 is drained, a quarter for the tower and the rest for
    // the general, so neither reaches a limit that would distort the shares.
    LockstepAttackable::Of(tower)->SetCurrentHealth(Fixed(500));
    general.OverrideGeneralCurrentHealth(Fixed(600));
    Use(general, {}, true);
    // With nothing drained, the two comparisons below would hold for zeros and prove nothing.
    ASSERT_GT(Lost(victim), 0);
    EXPECT_NEAR(Health(tower).FloatValue() - 500, Lost(victim) / 4, 0.1f);
    EXPECT_NEAR(Health(general).FloatValue() - 600, Lost(victim) * 3 / 4, 0.1f);
}

TEST_F(GeneralAbilitiesTest, LightningJumpsTwiceAndWeakens) {
    stats[UnitStatType::AbilityDamage] = Fixed(10);
    stats[UnitStatType::AbilitySplashDamage] = Fixed(100);
    stats[UnitStatType::AbilityEffectRadius] = Fixed(2);
    stats[UnitStatType::ChainEffectRadius] = Fixed(4);
    GeneralUnit& general = PlaceGeneral("hammer lord");
    std::vector<const UnitBase*> row;
    // They stand at 1, 4, 7, 10 and 13. With a chain radius of 4, a jump reaches the next in the
    // row, 3 away, but not the one after it at 6.
    for (int i = 0; i < 5; ++i) row.push_back(&Place("soldier", far, Fixed(1 + 3 * i)));

    // Only initialised and never stepped: the test places the hammers itself, as children of the
    // general.
    general.GetHeroAbilityComp()->Init(general);
    // Taken before the hammers exist, so that the numbers they draw on being placed are counted.
    // In a lockstep match one draw more or less shifts every random number that follows.
    const std::uint32_t drawnBefore = Manager().GameRNG().NumbersDrawn();
    auto& hammer = Place<LordArgentorLightningHammer>("hammer", near, Fixed(), Fixed(), &general);
    auto& late = Place<LordArgentorLightningHammer>("hammer", near, Fixed(1), Fixed(), &general);
    // The reference can't be used once the hammer is gone, but the handle can still be asked.
    const EntityHandle life(hammer);
    RunFrames(35);  // the bolt that struck the first has not faded yet
    ASSERT_FALSE(engine::DrawnThisFrame().empty());
    // The first of the row stands at x = 1, and its bolt is drawn one unit above the ground.
    EXPECT_EQ(engine::DrawnThisFrame().front().placement.Point({}), (engine::Vec3{1, 1, 0}));
    RunFrames(10);
    EXPECT_EQ(hammer.Arcs().size(), 3u);
    EXPECT_TRUE(late.Arcs().empty()) << "whom it would strike was picked before";
    // A heading for each hammer, one number for the strike's arc and two for each jump.
    EXPECT_EQ(Manager().GameRNG().NumbersDrawn() - drawnBefore, 2 + 1 + 2 * 2u);
    std::vector<float> lost;
    for (const UnitBase* unit : row) lost.push_back(Lost(*unit));
    // The first loses the 100 of the strike and the 10 of AbilityDamage. The strike's part halves
    // to 50 at the first jump and is down to nothing at the second, so the third unit is hit by an
    // arc but loses no health.
    EXPECT_THAT(lost, ElementsAre(110, 50, 0, 0, 0));
    RunFrames(15);
    EXPECT_FALSE(life) << "its last arc has faded";
}

// Adds an enemy at a distance of 6 from where the holes appear, within their radius of 8, and a
// way to cast holes of different duration.
class BlackHoleTest : public GeneralAbilitiesTest {
protected:
    BlackHoleTest() {
        stats[UnitStatType::AbilityEffectRadius] = Fixed(8);
        stats[UnitStatType::AbilityTickRate] = Fixed::Half;
        stats[UnitStatType::AbilityTickDamage] = Fixed(10);
        victim = &Place("soldier", far, Fixed(6));
    }
    ThaloqSkyweaverBlackHole& Cast(int seconds) {
        // Set before the hole is placed. Two holes in one test can thus differ in duration, though
        // they share the map.
        stats[UnitStatType::AbilityDuration] = Fixed(seconds);
        return Place<ThaloqSkyweaverBlackHole>("black hole", near, Fixed());
    }
    bool IsCaught() const {
        // Two things mark a caught unit: knockback is forced on it, and it no longer collides with
        // other units.
        return LockstepAttackable::Of(*victim)->ForceKnockback() &&
               !LockstepCollider::Of(*victim)->EnableUnitCollisions();
    }

    UnitBase* victim;
};

TEST_F(BlackHoleTest, DrawsInHurtsImplodesAndLeaves) {
    // Also inside the radius, at 7. It shows that a general is hurt like others but not moved.
    const UnitBase& general = Place("general", far, Fixed(), Fixed(7));
    ThaloqSkyweaverBlackHole& hole = Cast(1);
    const EntityHandle life(hole);
    // The orbs have left the hole's object while they fly in, and are its child again once they
    // have arrived.
    EXPECT_FALSE(hole.sceneObject().FindChild("Orbs")) << "they fly by themselves";
    RunFrames(20);
    EXPECT_TRUE(hole.sceneObject().FindChild("Orbs"));
    EXPECT_TRUE(IsCaught());
    const FixedVec3 place = victim->Position.Current();
    EXPECT_LT(place.MagnitudeXZ(), Fixed(6));
    // The gravity radius is the fraction 0.5 of the effect radius 8, so the pull leads from 6
    // towards 4 and hasn't arrived yet.
    EXPECT_GT(place.MagnitudeXZ(), Fixed(4)) << "towards the ring at half its radius";
    EXPECT_NE(place.z, Fixed()) << "it spins";
    // Now 60 frames, about two seconds, have passed. One second of duration and half a second
    // before the implosion are over, so the victim is free, while the fading may still be going
    // on.
    RunFrames(40);
    EXPECT_FALSE(IsCaught());
    // 130 in all. With a tick rate of half a second and a duration of one, the ticks come at 0,
    // 0.5 and 1.
    EXPECT_EQ(Lost(*victim), 3 * 10 + 100) << "ticks at once, after half a second and at the end, then the implosion";
    EXPECT_EQ(Lost(general), Lost(*victim));
    EXPECT_EQ(general.Position.Current().z, 7);
    RunFrames(10);
    EXPECT_FALSE(life);
}

TEST(BlackHoleSpin, APartTurnsFasterTowardsTheTick) {
    using Spin = ThaloqSkyweaverBlackHole::BlackHoleSpinClass;
    // The tilt makes the two spaces differ. Turning about the world's upright axis leaves a
    // downward forward unchanged, whereas the object's own upright axis now lies flat and swings
    // it sideways.
    const engine::Quat tilted = engine::Quat::AngleAxis(90, {1, 0, 0});  // its forward looks down
    const struct {
        Spin::Space space;
        engine::Vec3 forward;
    } cases[] = {{Spin::Space::World, {0, -1, 0}}, {Spin::Space::Local, {0.7071f, -0.7071f, 0}}};
    for (const auto& test : cases) {
        Spin spin;
        spin.Transform = engine::SceneObject::New("ring").transform();
        spin.Transform->SetRotation(tilted);
        spin.SpeedMinMax = {1, 3};
        // The curve returns its input, so half the progress gives a speed halfway between 1 and 3,
        // which is 2.
        spin.SpeedCurve = FixedAnimationCurve::Sample([](float progress) { return progress; });
        spin.RotatingAxis = {0, 1, 0};
        spin.RotationSpace = test.space;
        // Two times 90 degrees a second for a quarter of a second is 45 degrees, hence the 0.7071
        // in the local case.
        spin.UpdateRotation(Fixed::Half, Fixed::One / 4);  // twice 90 degrees a second
        EXPECT_NEAR(Length(spin.Transform->Forward() - test.forward), 0, 0.01) << static_cast<int>(test.space);
    }
    // A plain test has no fixture to do this, and the objects made in the loop would otherwise
    // stay.
    engine::ResetProcess();
}

TEST_F(BlackHoleTest, TheLastOfTwoFreesTheirVictim) {
    ThaloqSkyweaverBlackHole& first = Cast(1);
    ThaloqSkyweaverBlackHole& second = Cast(3);
    // Just over a second: the first hole's duration has ended, but not its half second before the
    // implosion. It has let go already, while the second still pulls.
    RunFrames(35);
    EXPECT_EQ(first.GetState(), HoleState::PreImplosion);
    EXPECT_FALSE(first.Holds(*victim));
    // By now the first has imploded. Its end must not release a unit that another hole is holding.
    RunFrames(30);
    EXPECT_TRUE(IsCaught());
    EXPECT_TRUE(second.Holds(*victim));
    // Destroying the hole skips its implosion, so the release has to happen on this path as well.
    second.Destroy();  // before its time
    RunFrames(2);
    EXPECT_FALSE(IsCaught());
}

TEST_F(GeneralAbilitiesTest, TheGroundShowsTheAbilityWhileMoreThanItsCostIsThere) {
    // Replaced before the general is placed, because that is when the definition is applied. A
    // charge time of 0 leaves the resources as what decides whether the preview shows.
    definition = UnitDefinition(
        std::make_shared<QM::QMDataObject>(R"({"unitId": "someone", "unitData": {"GeneralAbilityChargeTime": 0}})"));
    // The deck must be known to the player before the general's ability looks for its resource
    // bar.
    near.deck = &Place<LockstepEntity>("deck", near, Fixed());
    GeneralUnit& general = PlaceGeneral("striker with preview");
    const auto& ability = static_cast<const GeneralAbilityComp_Base&>(*general.GetHeroAbilityComp());
    near.deck->ResourceBar()->MaxValue = Fixed(10);
    // Without any gain by itself, the bar holds exactly what the test adds, however many frames
    // run.
    near.deck->ResourceBar()->SetGainRateMultiplier(Fixed());
    near.deck->ResourceBar()->AddResources(Fixed(1));
    RunFrames(3);
    // With 1 in the bar the preview stays hidden; with 2 it begins to show. Only a value above 0
    // is asked for afterwards, as it may still be fading in.
    EXPECT_EQ(ability.PrevisVisibility(), 0);
    near.deck->ResourceBar()->AddResources(Fixed(1));
    RunFrames(3);
    EXPECT_GT(ability.PrevisVisibility(), 0);
}

}  // namespace
