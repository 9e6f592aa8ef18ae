/*
 * Tests attacks inside a running lockstep match, from the timing of a swing through splash, shaped
 * damage, lifesteal and ramps to auras, status effects and a mine. The fixture builds templates
 * from component types, sets their fields as content would, and spawns entities from them for the
 * local or the remote player. The match is then stepped by frames, or damage is applied directly,
 * and health is read back. Stats come from one table for all entities, and tests put their numbers
 * there before they spawn. The tick and muzzle curve tests call their code without a match.
 */
#include <gtest/gtest.h>

#include <map>

#include "engine/base/reset.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/animation/animation_event_timeline_progression.h"
#include "game/units/attacks/attack_component_ranged_aoe.h"
#include "game/units/attacks/attack_damage_ramp.h"
#include "game/units/attacks/attack_on_tick_component.h"
#include "game/units/attacks/attack_over_time_component.h"
#include "game/units/attacks/attack_with_status_effect_component.h"
#include "game/units/attacks/tick_manager.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/projectiles/range_attacking_entity.h"
#include "game/units/spawning/battle_host.h"
#include "game/units/targeting/targeting_component.h"
#include "tests/game/sim/shared_stats.h"
#include "tests/game/sim/test_match.h"

namespace {

// Fixed has 4096 raw units to one, so this step is about 0.0332 s and 30 steps make 4080, just
// short of a second. Whole seconds are therefore passed on step 31, not on step 30.
const Fixed c_rawStep = Fixed::CreateRaw(136);

// Every entity of the match has the same numbers.
class SameStatsForAll : public UnitSource {
public:
    // The object registers itself as the source for the whole process, so only one should exist at
    // a time. It withdraws when destroyed, or a pointer to a dead object would be left behind.
    SameStatsForAll() { UnitSource::Set(this); }
    ~SameStatsForAll() override { UnitSource::Set(nullptr); }

    std::unique_ptr<EntityStats> CreateStats(LockstepEntity&, UnitStatsInfoPtr) const override {
        return std::make_unique<SharedStats>(stats);
    }

    std::map<UnitStatType, Fixed> stats{{UnitStatType::Health, Fixed(100)}, {UnitStatType::AttackDamage, Fixed(10)}};
};

class AttacksTest : public testing::Test {
protected:
    AttacksTest() { match.Start(); }
    // Members are destroyed after this body, so the process state is reset while the match and the
    // unit source still exist.
    ~AttacksTest() override { engine::ResetProcess(); }

    template <class Entity = TestEntity, class... Parts>
    engine::SceneObject& Template() {
        // The entity component goes in first and the parts follow in the order of the template
        // arguments. The running number keeps two templates of one test from sharing a pool.
        engine::SceneObject& original =
            engine::ObjectLife::NewOwnTemplate("fighter" + std::to_string(++templates));  // pools go by name
        engine::ObjectLife::AddTemplateComponent(original, engine::TypeInfo::Of<Entity>());
        (engine::ObjectLife::AddTemplateComponent(original, engine::TypeInfo::Of<Parts>()), ...);
        if (auto* const health = original.GetComponent<LockstepAttackable>()) health->CollisionRadius = Fixed::One;
        return original;
    }
    // As content would set it.
    template <class Part>
    static void Set(engine::SceneObject& original, const char* field, const engine::Value& value) {
        // The template must already hold a Part. An unknown field or a value that cannot be
        // written fails the test, but ASSERT returns from this function only, so the caller
        // carries on.
        Part& part = *original.GetComponent<Part>();
        const engine::MemberInfo* const member = part.Type().FindMember(field);
        ASSERT_TRUE(member && member->write(part, value)) << field;
    }
    // Gives the template's TargetingComponent a new priority with the ten lowest subtype bits set.
    // The result refers to that component and can be passed straight to Set for a field of another
    // part. The template needs its TargetingComponent before this is called.
    static engine::Value TargetingEnemies(engine::SceneObject& original) {
        auto priority = std::make_unique<BaseTargetingPriority>();
        priority->TargetUnitSubTypes = static_cast<UnitSubTypes>(0x3ff);
        auto& targeting = *original.GetComponent<TargetingComponent>();
        Set<TargetingComponent>(original, "m_targetingPriority",
                                engine::Ref<engine::Object>(engine::ObjectLife::Own(std::move(priority))));
        return engine::Ref<engine::Object>(targeting);
    }

    LockstepEntity& Spawn(engine::SceneObject& original, int x, MatchPlayer& player) {
        // Owner, faction and definition are set in the callback rather than after the call, so the
        // entity receives them as part of being spawned. The player decides the sides: entities of
        // match.local and match.remote are enemies.
        return match.Entities().SpawnInternal(original, nullptr, FixedVec3(Fixed::CreateFromInt(x), Fixed(), Fixed()),
                                              EntitySpawnType::Default, [&](LockstepEntity& entity) {
                                                  entity.SetPlayer(&player);
                                                  entity.SetFaction(player.Faction(), true, false);
                                                  entity.ApplyUnitDefinition(&fighter);
                                              });
    }
    LockstepEntity& SpawnVictim(int x) { return Spawn(victim, x, match.remote); }
    static int HealthOf(const LockstepEntity& entity) { return LockstepAttackable::Of(entity)->CurrentHP().IntValue(); }

    // Must stay ahead of victim, whose initializer calls Template and counts this up; members are
    // initialised in the order they are declared.
    int templates = 0;
    TestMatch match;
    SameStatsForAll units;
    // The splash reaches 5 units and takes 3 targets, and those beyond the struck one get half the
    // damage.
    UnitDefinition fighter{
        std::make_shared<QM::QMDataObject>(std::string_view(R"({"behaviourAttack": {"splashRange": 5, "maxTargets": 3,
                             "secondaryTargetDamagePercent": 0.5}})"))};
    engine::SceneObject& victim = Template<TestEntity, LockstepAttackable>();
};

// --- The cycle

class AttackCycleTest : public AttacksTest {
protected:
    AttackCycleTest() {
        attackerTemplate = &Template<Swordsman, LockstepAttackable, AttackOverTimeComponent>();
        // The whole swing of 0.6 s is about 2457 raw, which the 19th step of 136 passes. The
        // impact at 0.2 s is about 819, which the 7th step passes. The frame counts in the tests
        // below follow from these two.
        swing.Duration = Fixed::CreateFromHundredths(60);
        swing.ImpactTiming = Fixed::CreateFromHundredths(20);
        swing.Timelines.resize(1);
    }
    // Kept out of the constructor so that a test can first change or replace attackerTemplate. The
    // cast relies on that template being built with Swordsman as its entity.
    void Meet() {
        attacker = static_cast<Swordsman*>(&Spawn(*attackerTemplate, 0, match.local));
        enemy = &SpawnVictim(1);
        attack = attacker->GetComponent<AttackOverTimeComponent>();
        attack->BT_SetTarget(*enemy);
        RequestAttack();
    }
    // The callback and the timings are handed over before the trigger is raised, so both are in
    // place when the swing begins in the next frame.
    void RequestAttack() {
        attack->SetOnAttackTimelineEndedCallback({attacker, &Swordsman::OnSwingEnded});
        attack->SetAttackEventTimings(swing, 0);
        attack->SetNeedToTriggerAttack(true);
    }

    class Swordsman : public TestEntity {
    public:
        // Templates are put together from type information, so the class has to describe itself
        // and name its base.
        static void Describe(engine::TypeBuilder<Swordsman>& type) { type.Class<TestEntity>("Swordsman"); }
        void OnSwingEnded() { ++swingsEnded; }
        int swingsEnded = 0;
    };

    engine::SceneObject* attackerTemplate;
    AnimationSet swing;
    Swordsman* attacker = nullptr;
    LockstepEntity* enemy = nullptr;
    AttackOverTimeComponent* attack = nullptr;
};

TEST_F(AttackCycleTest, StrikesOnItsFrameAndEndsWithItsAnimation) {
    Meet();
    // Six steps after the start make 816 raw, just short of the impact, and the seventh strikes.
    // After 18 steps, at 2448, the swing is still going; the 19th ends it. The long run afterwards
    // shows that a single request gives a single strike.
    match.RunFrames(1 + 6);  // the start, then 0.199 s
    EXPECT_EQ(HealthOf(*enemy), 100);
    match.RunFrames(1);
    EXPECT_EQ(HealthOf(*enemy), 90);
    match.RunFrames(11);
    EXPECT_TRUE(attack->IsAttacking());
    match.RunFrames(1);
    EXPECT_FALSE(attack->IsAttacking());
    match.RunFrames(30);
    EXPECT_EQ(HealthOf(*enemy), 90);
    EXPECT_EQ(attacker->swingsEnded, 1);
}

TEST_F(AttackCycleTest, ContinuousAttackGoesOnUntilTheTargetStepsAway) {
    Set<AttackOverTimeComponent>(*attackerTemplate, "m_useContinuousAttack", true);
    Meet();
    // One frame for the start, 19 for the first swing and 7 to the impact of the second make two
    // strikes of 10.
    match.RunFrames(1 + 19 + 7);
    EXPECT_EQ(HealthOf(*enemy), 80);
    // The enemy is put out of reach without any call to the attack, which has to notice the
    // distance and end by itself.
    enemy->Position.SetCurrent(FixedVec3(Fixed::CreateFromInt(20), Fixed(), Fixed()));
    match.RunFrames(30);
    EXPECT_EQ(HealthOf(*enemy), 80);
    EXPECT_FALSE(attack->IsAttacking());
}

TEST_F(AttackCycleTest, EndIsToldOnceAlthoughAnEarlierStartWasDropped) {
    Meet();
    // The dropped request had already handed over the same callback. If it stayed registered, the
    // end of the second request would be counted twice.
    attack->StopAttack();  // before it began
    RequestAttack();
    match.RunFrames(25);
    EXPECT_EQ(attacker->swingsEnded, 1);
}

TEST_F(AttackCycleTest, AnotherTargetStopsTheSwing) {
    Meet();
    match.RunFrames(3);
    EXPECT_EQ(attack->TargetName(), enemy->Name());
    // Three frames in, the impact is still ahead, so the first enemy must stay unhurt. The change
    // of target stops the swing and tells the callback within this call, not in a later frame.
    attack->BT_SetTarget(SpawnVictim(2));
    EXPECT_FALSE(attack->IsAttacking());
    EXPECT_EQ(attacker->swingsEnded, 1);
    match.RunFrames(20);
    EXPECT_EQ(HealthOf(*enemy), 100);
    attack->BT_SetTarget({});
    EXPECT_EQ(attack->TargetName(), "");
}

// Four points make three segments of 1365 raw, and 3 * 1365 = 4095, so an alpha of 1, raw 4096,
// lies beyond the last segment and must still give the last point. Raw 1365 falls on the joint
// after the first segment and gives point 3. A single point is its own answer, and an empty curve
// gives the zero vector.
TEST(MuzzleCurve, HasAPointForEveryBearing) {
    const auto point = [](int x) { return FixedVec3(Fixed::CreateFromInt(x), Fixed(), Fixed()); };
    const std::vector<FixedVec3> curve{point(0), point(3), point(6), point(9)};
    const struct {
        std::span<const FixedVec3> curve;
        Fixed alpha;
        FixedVec3 expected;
    } cases[] = {
        {curve, Fixed(), point(0)},
        {curve, Fixed::One, point(9)},  // a third is not exact: the last segment ends short of 1
        {curve, Fixed::CreateRaw(1365), point(3)},
        {std::span(curve).first(1), Fixed::Half, point(0)},
        {{}, Fixed::Half, FixedVec3()},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(AttackOverTimeComponent::FindAttackPosOnCurve(c.curve, c.alpha), c.expected) << c.alpha;
    }
}

// --- Damage

TEST_F(AttacksTest, SplashReachesTheNearestAndHalvesTheirDamage) {
    LockstepEntity& shooter = Spawn(Template<TestEntity, AttackComponentRangedAOE>(), -20, match.local);
    std::vector<LockstepEntity*> victims;
    for (const int x : {4, 1, 0, 2, -3}) victims.push_back(&SpawnVictim(x));
    match.RunFrames(1);
    // The victim at 0 is struck for 10. The other four are all within the range of 5, but the
    // limit of 3 includes the struck one, so only those at 1 and 2 lose 5 each. The ones at 4 and
    // -3 are left out.
    shooter.GetComponent<AttackComponentBase>()->ApplyRangedDamage(victims[2], KnockbackStrength::None, {});
    std::vector<int> health;
    for (const LockstepEntity* each : victims) health.push_back(HealthOf(*each));
    EXPECT_EQ(health, (std::vector{100, 95, 90, 95, 100}));
}

TEST_F(AttacksTest, EachFurtherVictimOfASplashShowsItsOwnImpact) {
    struct Looks : BattleLooks {
        Looks() { BattleLooks::Set(this); }
        ~Looks() override { BattleLooks::Set(nullptr); }
        void ShowEffect(const engine::SceneObject&, engine::Vec3 place) override { shownAt.push_back(place.x); }
        std::vector<float> shownAt;
    };
    engine::SceneObject& original = Template<TestEntity, AttackComponentRangedAOE>();
    Set<AttackComponentRangedAOE>(original, "m_secondaryImpactTemplate",
                                  engine::Ref<engine::Object>(engine::ObjectLife::NewOwnTemplate("spark")));
    auto& attack = *Spawn(original, -20, match.local).GetComponent<AttackComponentBase>();
    LockstepEntity& struck = SpawnVictim(0);
    SpawnVictim(2);
    SpawnVictim(-3);
    match.RunFrames(1);
    // Showing effects must not change how many random numbers the match draws, or two machines
    // that simulate the same battle would drift apart. The first hit runs without a BattleLooks
    // and the second with one. A health of 100 outlasts both, so the same victims are found again.
    const auto drawnByAHit = [&] {
        const std::uint32_t before = match.Manager().GameRNG().NumbersDrawn();
        attack.ApplyRangedDamage(&struck, KnockbackStrength::None, {});
        return match.Manager().GameRNG().NumbersDrawn() - before;
    };
    const std::uint32_t unseen = drawnByAHit();
    Looks looks;
    EXPECT_EQ(drawnByAHit(), unseen) << "the clients would part";
    // The struck victim is not in the list: only the two others show the secondary impact, the
    // nearer one first.
    ASSERT_EQ(looks.shownAt.size(), 2u);
    EXPECT_NEAR(looks.shownAt[0], 2, 0.5);
    EXPECT_NEAR(looks.shownAt[1], -3, 0.5);
}

TEST_F(AttacksTest, ATriangleOpensAheadOfWhoStrikes) {
    LockstepEntity& breather = Spawn(Template<TestEntity, AttackComponentBase>(), 0, match.local);
    const struct {
        int x, z;
        bool isHit;
    } cases[] = {{0, 6, true}, {2, 6, true}, {4, 6, false}, {0, 10, false}, {0, -6, false}, {6, 0, false}};
    std::vector<LockstepEntity*> victims;
    for (const auto& test : cases) {
        victims.push_back(&SpawnVictim(0));
        // Spawn takes only an x, so z is set afterwards, and the occupied tile is then brought up
        // to date by hand to match the new place.
        victims.back()->Position.SetCurrent({Fixed(test.x), {}, Fixed(test.z)});
        victims.back()->UpdateCurrentlyOccupiedTile();
    }
    // The 30 given here replaces the stat of 10, so a hit leaves 70. A length of 8 excludes z =
    // 10, the points beside and behind are outside the shape, and at z = 6 its edge runs between x
    // = 2 and x = 4.
    breather.GetComponent<AttackComponentBase>()->TriggerAOEAttack(
        {}, {}, Fixed(8), AttackComponentBase::AttackShapetype::Triangle, EntityFactionSet::Everything(), std::nullopt,
        Fixed(30));
    for (std::size_t i = 0; i < std::size(cases); ++i)
        EXPECT_EQ(HealthOf(*victims[i]), cases[i].isHit ? 70 : 100) << cases[i].x << ", " << cases[i].z;
}

TEST_F(AttacksTest, LifestealGivesNoMoreThanTheVictimHad) {
    units.stats[UnitStatType::AttackDamage] = Fixed(100);
    units.stats[UnitStatType::Lifesteal] = Fixed(1);
    LockstepEntity& vampire = Spawn(Template<TestEntity, LockstepAttackable, AttackComponentBase>(), 0, match.local);
    LockstepEntity& prey = SpawnVictim(1);
    LockstepAttackable::Of(vampire)->SetCurrentHealth(Fixed::CreateFromInt(20));
    LockstepAttackable::Of(prey)->SetCurrentHealth(Fixed::CreateFromInt(30));
    // A strike of 100 with full lifesteal may heal only the 30 that the prey had, so the attacker
    // ends at 20 + 30 = 50. Healing by the full strike would give far more.
    vampire.GetComponent<AttackComponentBase>()->ApplyDamageTo(&prey);
    EXPECT_EQ(HealthOf(prey), 0);
    EXPECT_EQ(HealthOf(vampire), 50);
}

TEST_F(AttacksTest, AlternativeDamageReplacesAGivenAmount) {
    units.stats[UnitStatType::AltDamage] = Fixed(7);
    engine::SceneObject& original = Template<TestEntity, TargetingComponent, AttackComponentBase>();
    Set<AttackComponentBase>(original, "m_altDamageConfig", TargetingEnemies(original));
    auto& attack = *Spawn(original, 0, match.local).GetComponent<AttackComponentBase>();
    // Against the enemy the alternative stat of 7 is doubled by the boost to 14 and the given 50
    // is dropped. The second victim belongs to the attacker's own side, so the targeting does not
    // match it and the 50 comes back, without the boost.
    attack.ApplyStatBoost(Fixed::CreateFromInt(2), Fixed::One);
    const Fixed given = Fixed::CreateFromInt(50);
    EXPECT_EQ(attack.GetDamageAmount(SpawnVictim(1), given), 14);
    EXPECT_EQ(attack.GetDamageAmount(Spawn(victim, 2, match.local), given), given);
}

TEST_F(AttackCycleTest, RampGrowsWhileTheAttackGoesOn) {
    units.stats[UnitStatType::DamageRampEndMultiplier] = Fixed(3);
    units.stats[UnitStatType::DamageRampChangeDuration] = Fixed(4);
    units.stats[UnitStatType::DamageRampRefreshRate] = Fixed(2);
    // The template is replaced before Meet spawns from it. The attack must be continuous, because
    // a single swing lasts 0.6 s while the ramp needs 4 s of unbroken attack.
    attackerTemplate = &Template<Swordsman, LockstepAttackable, AttackOverTimeComponent, AttackDamageRamp>();
    Set<AttackOverTimeComponent>(*attackerTemplate, "m_useContinuousAttack", true);
    Set<AttackDamageRamp>(*attackerTemplate, "m_attackComponent",
                          engine::Ref<engine::Object>(*attackerTemplate->GetComponent<AttackOverTimeComponent>()));
    Meet();
    const auto damageAfter = [&](int frames) {
        match.RunFrames(frames);
        return attack->GetDamageAmount(*enemy);
    };
    // The ramp is refreshed every 2 s, and 60 frames are 8160 raw, short of the 8192 that make 2
    // s, so the damage is still 10. By frame 63 the first refresh has set the multiplier to 1 + (3
    // - 1) * 2 / 4 = 2. By frame 123 the 4 s are over and it stays at 3.
    EXPECT_EQ(damageAfter(60), 10);
    EXPECT_EQ(damageAfter(3), 20);
    EXPECT_EQ(damageAfter(60), 30);
    EXPECT_EQ(damageAfter(60), 30);
}

TEST_F(AttacksTest, AuraStrikesOnceASecond) {
    units.stats[UnitStatType::AttackRange] = Fixed(5);
    engine::SceneObject& original = Template<TestEntity, TargetingComponent, AttackOnTickComponent>();
    Set<AttackOnTickComponent>(original, "m_aoeTargets", TargetingEnemies(original));
    Set<AttackOnTickComponent>(original, "m_attackShapeType", 1);
    Spawn(original, 0, match.local);
    const LockstepEntity& near = SpawnVictim(3);
    const LockstepEntity& far = SpawnVictim(10);
    // Forty frames are about 1.3 s, enough for a strike at the start and one a second later: 100 -
    // 2 * 10 = 80. The victim at 10 stands beyond the range of 5.
    match.RunFrames(40);
    EXPECT_EQ(HealthOf(near), 80);
    EXPECT_EQ(HealthOf(far), 100);
}

// A match that knows poison, and writes down how much of it is applied.
class PoisonTest : public AttacksTest {
protected:
    // The creator is a plain function for the whole process and makes recorders that end up inside
    // units, so they report to a static list. That list outlives a single test and has to be
    // emptied here.
    PoisonTest() {
        UnitStatusEffects::SetCreator(
            [](UnitBase&, LockstepAttackable*, AttackComponentBase*,
               MoveComponentBase*) -> std::unique_ptr<UnitStatusEffects> { return std::make_unique<Recorded>(); });
        applied.clear();
    }

    // The using declaration keeps the base class's other AddStatusEffect overloads visible, which
    // the override would otherwise hide.
    struct Recorded : UnitStatusEffects {
        using UnitStatusEffects::AddStatusEffect;
        void AddStatusEffect(StatusEffectData&, Fixed damage, Fixed, Fixed, bool, LockstepEntity*) override {
            applied.push_back(damage.IntValue());
        }
    };
    // Offers a single status effect whose damage is read from the PoisonDamage stat. The
    // collection is mutable because the const getter hands out a pointer that allows changes.
    struct Host : BattleHost {
        Host() {
            BattleHost::Set(this);
            poison.m_statusEffectData.resize(1);
            poison.m_statusEffectData[0].m_valueData.DamageStatType = UnitStatType::PoisonDamage;
        }
        ~Host() override { BattleHost::Set(nullptr); }
        StatusEffectCollection* GetStatusEffectCollection() const override { return &poison; }
        mutable StatusEffectCollection poison;
    } host;
    static inline std::vector<int> applied;
};

TEST_F(PoisonTest, ShotIsAsPoisonousAsItsShooterWas) {
    units.stats[UnitStatType::PoisonDamage] = Fixed(6);
    engine::SceneObject& dart = Template<TestEntity, AttackWithStatusEffectComponent>();
    Set<AttackWithStatusEffectComponent>(dart, "m_useAttackDataFromParent", true);
    LockstepEntity& shooter = Spawn(victim, 0, match.local);
    LockstepEntity& shot = match.Entities().SpawnInternal(dart, &shooter, {}, EntitySpawnType::Default);
    // The shooter is destroyed before the first frame, and after that frame the stat falls to 0.
    // The 6 can therefore come only from what the shot took over earlier. The second victim is no
    // UnitBase, so it adds no entry.
    shooter.Destroy();
    match.RunFrames(1);
    units.stats[UnitStatType::PoisonDamage] = Fixed(0);
    LockstepEntity& unit = Spawn(Template<UnitBase, LockstepAttackable>(), 1, match.remote);
    shot.GetComponent<AttackComponentBase>()->ApplyDamageTo(&unit);
    shot.GetComponent<AttackComponentBase>()->ApplyDamageTo(&SpawnVictim(2));  // no unit
    EXPECT_EQ(applied, std::vector{6});
}

// --- A mine

TEST_F(AttacksTest, MineStrikesAllAroundOnceAndIsGone) {
    units.stats[UnitStatType::AbilityEffectRadius] = Fixed(3);
    units.stats[UnitStatType::AbilityDamage] = Fixed(40);
    using Mine = RangeAttackingEntity;
    engine::SceneObject& original = Template<Mine, TargetingComponent, AttackComponentBase>();
    Set<Mine>(original, "m_targetingComponent", TargetingEnemies(original));
    Set<Mine>(original, "m_attackComp", engine::Ref<engine::Object>(*original.GetComponent<AttackComponentBase>()));
    LockstepEntity& layer = Spawn(victim, -20, match.local);
    // The handle turns false once its entity is gone, so it can still be asked after the mine has
    // destroyed itself, where a plain reference would dangle.
    const EntityHandle mine = match.Entities().SpawnInternal(original, &layer, FixedVec3(), EntitySpawnType::Default);
    LockstepEntity& far = SpawnVictim(10);
    // The enemy at 10 is outside the radius of 3, so its presence alone must not set the mine off.
    match.RunFrames(35);
    ASSERT_TRUE(mine);

    LockstepEntity& near = SpawnVictim(2);
    // The strike uses the ability damage of 40, not the attack stat of 10. A second one would
    // leave 20 instead of 60.
    match.RunFrames(35);
    EXPECT_FALSE(mine);
    EXPECT_EQ(HealthOf(near), 60);
    EXPECT_EQ(HealthOf(far), 100);
}

// --- Ticks

TEST(TickInstance, TicksAtOnceThenOnceARateUntilItsDurationEnds) {
    // The first step ticks at once. One second, 4096 raw, is passed on step 31 at 4216, and two
    // seconds on step 61 at 8296. The excess is carried over: a timer set back to zero at each
    // tick would reach its third tick on step 62. With a rate of 3 and a duration of 5 the tick
    // due at 6 s does not come.
    const struct {
        Fixed duration;
        Fixed rate;
        std::vector<int> steps;
    } cases[] = {
        {Fixed::CreateFromInt(3), Fixed::One, {1, 31, 61, 91}},  // the last falls on the end
        {Fixed::CreateFromInt(2), Fixed::Half, {1, 16, 31, 46, 61}},
        {Fixed::CreateFromInt(5), Fixed::CreateFromInt(3), {1, 91}},
    };
    for (const auto& c : cases) {
        std::vector<int> ticks;
        int step = 0;
        // The callback reads the step counter by reference. The 199 steps reach about 6.6 s, past
        // the longest duration and the 6 s mark, so a tick that came after the end would be
        // recorded.
        TickManager::TickInstance tick(c.rate, c.duration, [&] { ticks.push_back(step); });
        while (++step < 200) tick.LockstepSimulate(c_rawStep);
        EXPECT_EQ(ticks, c.steps) << c.duration;
    }
}

// The number of ticks is rounded up, so 2.5 s at one tick a second gives 3 ticks of 6 / 3 = 2, and
// a duration shorter than the rate gives one tick with the whole 6. For a rate of 300 raw, about
// 0.07 s, both fields are -1 instead of a share, so a caller has to check for that.
TEST(TickManagerTest, SharesATotalOutOverItsTicks) {
    const Fixed total = Fixed::CreateFromInt(6);
    const struct {
        Fixed duration;
        Fixed rate;
        int value;
        int ticks;
    } cases[] = {
        {Fixed::CreateFromInt(3), Fixed::One, 2, 3},
        {Fixed::CreateFromHundredths(250), Fixed::One, 2, 3},
        {Fixed::Half, Fixed::One, 6, 1},
        {Fixed::CreateFromInt(3), Fixed::CreateRaw(300), -1, -1},
    };
    for (const auto& c : cases) {
        const TickManager::TickValue tick = TickManager::CalculateTickValue(total, c.duration, c.rate);
        EXPECT_EQ(tick.value, c.value);
        EXPECT_EQ(tick.totalAmountOfTicks, c.ticks);
    }
}

}  // namespace
