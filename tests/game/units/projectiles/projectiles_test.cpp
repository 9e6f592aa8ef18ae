/*
 * Fires arrows, straight shots, piercing shots, beams and bullets at placed targets and checks
 * when they strike, whom, and how hard. The fixture writes its JSON templates to a temporary
 * folder, registers the types they name, opens the folder and starts a match with an archer at the
 * origin. Place adds targets along +z with 1000 health, Shoot spawns a shot from the archer, and
 * Damage reads what was lost. A hit takes 100, so the numbers show how many hits landed. Bullets
 * are not entities of their own but entries of a BulletManager, which BulletsTest adds to the
 * match.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/base/reset.h"
#include "engine/engine.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/movement/lockstep_collider.h"
#include "game/units/projectiles/beam_projectile_unit.h"
#include "game/units/projectiles/bullet_manager.h"
#include "game/units/projectiles/pierced_shot_projectile_unit.h"
#include "game/units/targeting/box_target_zone.h"
#include "game/units/units_types.h"
#include "tests/game/sim/test_match.h"

namespace {

// Every hit takes 100 health.
class HundredDamage : public AttackComponentBase {
public:
    static void Describe(engine::TypeBuilder<HundredDamage>& type) { type.Class<AttackComponentBase>("HundredDamage"); }
    void Init(LockstepEntity* entity, LockstepEntityReference* parent, FixedVec3 target, LockstepEntityManager* manager,
              MatchPlayer* player, Fixed speedModifier) override {
        AttackComponentBase::Init(entity, parent, target, manager, player, speedModifier);
        // Set after the base class has run its Init, so that nothing done there can replace it.
        m_damagePerHit = Fixed(100);
    }
};

// A box around the whole arena.
class ArenaZone : public engine::Component, public BoxTargetZone {
public:
    static void Describe(engine::TypeBuilder<ArenaZone>& type) { type.Class<engine::Component>("ArenaZone"); }
    void Init(const UnitDefinition*, LockstepEntityReference*) override {}
    // The width is fixed and SetBoxSize keeps only the height.
    Fixed Width() const override { return Fixed::One; }
    Fixed Height() const override { return m_height; }
    void SetBoxSize(Fixed, Fixed height) override { m_height = height; }
    void SetTransitionPercent(Fixed, bool) override {}
    std::vector<LockstepEntity*>& GetTargetEntities() override {
        // Allies and the archer are in the list too, so sparing them is left to the shot. The list
        // is a member because a reference to it is returned; the next call fills it anew.
        m_inside = TestMatch::Entities().GetAllAttackables();
        return m_inside;
    }

private:
    Fixed m_height = Fixed::One;
    std::vector<LockstepEntity*> m_inside;
};

// Somebody without a size is aimed at exactly.
constexpr std::pair<const char*, const char*> c_targets[] = {
    {"point", R"({"components": [{"class": "TestEntity"}, {"class": "LockstepAttackable"}]})"},
    {"body", R"({"components": [{"class": "TestEntity"}, {"class": "LockstepCollider"},
        {"class": "LockstepAttackable", "CollisionRadius": 0.6, "CollisionHeight": 2}]})"},
    {"arrow", R"({"components": [{"class": "HundredDamage"}, {"class": "ProjectileUnit",
        "m_moveMode": "LerpToTarget", "m_speed": 10, "m_maxRange": 20, "m_maxArcHeight": 2}]})"},
    {"cannon ball", R"({"components": [{"class": "HundredDamage"}, {"class": "ProjectileUnit",
        "m_moveMode": "StraightLine", "m_speed": 10, "m_maxRange": 10}]})"},
    {"spear", R"({"components": [{"class": "HundredDamage"}, {"class": "ArenaZone"},
        {"class": "PiercedShotProjectileUnit", "m_stopDamageAtEndOfDecayArray": true,
         "m_decayInfo": [{"DecayPercentage": 100}, {"DecayPercentage": 50}]}]})"},
    {"endless spear", R"({"extends": "spear", "components": [{"class": "PiercedShotProjectileUnit",
        "m_speed": 30, "m_unlimitedRange": true}]})"},
    {"beam", R"({"components": [{"class": "HundredDamage"}, {"class": "BeamProjectileUnit", "m_rate": 2}]})"},
    {"early beam", R"({"extends": "beam", "components": [{"class": "BeamProjectileUnit", "m_impactDelay": 1}]})"},
    {"sudden beam", R"({"extends": "beam", "components": [{"class": "BeamProjectileUnit", "m_impactDelay": 100}]})"},
    {"beam without rate", R"({"extends": "beam", "components": [{"class": "BeamProjectileUnit", "m_rate": 0}]})"},
    {"bullet", R"({"asset": "BulletDef", "Speed": 30, "Length": 2})"},  // about 1 a frame
};

class ProjectilesTest : public testing::Test {
protected:
    ProjectilesTest() {
        // Types must be known before content that names them is loaded, and the files must be
        // written before the folder is opened.
        RegisterUnitsTypes();
        engine::TypeRegistry::Add<TestEntity>();
        engine::TypeRegistry::Add<HundredDamage>();
        engine::TypeRegistry::Add<ArenaZone>();
        std::filesystem::create_directories(m_folder);
        for (const auto& [name, text] : c_targets) std::ofstream(m_folder / (std::string(name) + ".json")) << text;
        engine::Content::Open(m_folder);
        match.Start();
        archer = &Place("point", match.local, 0);
    }
    ~ProjectilesTest() override {
        // The opened content is let go before its folder is deleted.
        engine::ResetProcess();
        std::filesystem::remove_all(m_folder);
    }

    static engine::SceneObject& Template(std::string_view name) {
        return dynamic_cast<engine::SceneObject&>(*engine::Content::Load(name));
    }

    // Somebody with 1000 health, straight before the archer.
    LockstepEntity& Place(std::string_view name, TestPlayer& owner, int distance) {
        LockstepEntity& entity = match.Spawn(Template(name), 0, distance);
        entity.SetPlayer(&owner);
        entity.SetFaction(owner.Faction(), true, false);
        LockstepAttackable::Of(entity)->SetInitialHealth(Fixed(1000), true);
        return entity;
    }
    static int Damage(const LockstepEntity& entity) {
        // The 1000 must match the health that Place gives.
        return 1000 - LockstepAttackable::Of(entity)->CurrentHP().IntValue();
    }

    template <class Shot = ProjectileUnit>
    Shot& Shoot(std::string_view name) {
        // The cast to a reference throws if the template holds another kind of shot, so a wrong
        // name fails here and not later.
        return dynamic_cast<Shot&>(match.Entities().SpawnInternal(Template(name), archer, archer->Position.Current(),
                                                                  EntitySpawnType::Default));
    }

    TestMatch match;
    LockstepEntity* archer;

private:
    const std::filesystem::path m_folder =
        std::filesystem::temp_directory_path() / ("projectiles_test_" + std::to_string(getpid()));
};

TEST_F(ProjectilesTest, AnArrowRisesAndStrikesInItsSixteenthStep) {
    LockstepEntity& target = Place("point", match.remote, 5);
    auto& arrow = Shoot("arrow");
    arrow.SetTarget(target);
    // A handle tells whether this life of the arrow has ended, even if the object itself is kept
    // for reuse.
    const EntityHandle life(arrow);

    // 5 units at a speed of 10 take half a second, 15 frames. The first step only shows the arrow,
    // 15 more fly it without damage, and the next one strikes.
    match.RunFrames(1);
    EXPECT_EQ(arrow.Position.Current(), archer->Position.Current()) << "its first step shows it at the bow";
    Fixed highest;
    for (int step = 1; step <= 15; ++step) {
        match.RunFrames(1);
        highest = Fixed::Max(highest, arrow.Position.Current().y);
    }
    // The arc shrinks with the distance: 5 of a range of 20 is a quarter of the full height of 2,
    // so 0.5.
    EXPECT_NEAR(highest.FloatValue(), 2 * 5 / 20.0f, 0.01f);
    EXPECT_EQ(Damage(target), 0);
    match.RunFrames(1);
    EXPECT_EQ(Damage(target), 100);

    match.RunFrames(32);
    EXPECT_FALSE(life) << "a second later it is gone";
}

TEST_F(ProjectilesTest, AnArrowFollowsAWalkerButNotSomebodyWhoIsMovedAway) {
    // A shift of 0.9 within one frame is followed, a jump of 3 is not.
    for (const auto& [hundredths, damage] : {std::pair{90, 100}, std::pair{300, 0}}) {
        LockstepEntity& target = Place("point", match.remote, 5);
        Shoot("arrow").SetTarget(target);
        match.RunFrames(5);
        const FixedVec3 aside(Fixed::CreateFromHundredths(hundredths), Fixed(), Fixed());
        target.Position.SetCurrent(target.Position.Current() + aside);
        // 5 and 12 frames make the 17 in which an arrow strikes a target that stands 5 away.
        match.RunFrames(12);
        EXPECT_EQ(Damage(target), damage) << "moved by " << hundredths << " hundredths";
    }
}

TEST_F(ProjectilesTest, AnArrowWhoseTargetIsGoneFliesOnAndStrikesNobody) {
    LockstepEntity& target = Place("point", match.remote, 5);
    // Stands on the same spot as the target, so damage to it would mean that the arrow strikes by
    // place and not by whom it was aimed at.
    const LockstepEntity& neighbour = Place("point", match.remote, 5);
    auto& arrow = Shoot("arrow");
    arrow.SetTarget(target);
    match.RunFrames(5);
    target.Destroy();
    match.RunFrames(12);
    EXPECT_EQ(arrow.CurrentState(), ProjectileUnit::State::Impact);
    // The arrow keeps to the last known place, 5 ahead, and ends there although nobody is left to
    // strike.
    EXPECT_EQ(arrow.Position.Current().z, 5);
    EXPECT_EQ(Damage(neighbour), 0);
}

TEST_F(ProjectilesTest, AStraightShotStrikesTheLastEnemyItTouchedAtTheEndOfItsRange) {
    const LockstepEntity& first = Place("point", match.remote, 3);
    const LockstepEntity& last = Place("point", match.remote, 6);
    const LockstepEntity& ally = Place("point", match.local, 8);
    auto& shot = Shoot("cannon ball");
    // A direction is enough here: the shot flies its whole range of 10 in one second, or 30
    // frames, and strikes only at the end.
    shot.SetTarget(FixedVec3::Forward);
    match.RunFrames(30);
    EXPECT_EQ(Damage(last), 0) << "still flying";
    match.RunFrames(2);
    // Touching the second enemy replaces the first as the one to be struck, and the ally at 8,
    // touched later still, doesn't count.
    EXPECT_EQ(Damage(first), 0);
    EXPECT_EQ(Damage(last), 100);
    EXPECT_EQ(Damage(ally), 0);
}

TEST_F(ProjectilesTest, APiercingShotWeakensWithEveryHitAndEndsAfterItsLast) {
    // The zone covers the arena, so all three are within reach at once and only the two decay
    // entries limit the hits: 100 percent, then 50, then nothing for the third.
    LockstepEntity* const inItsWay[] = {&Place("point", match.remote, 1), &Place("point", match.remote, 2),
                                        &Place("point", match.remote, 3)};
    auto& shot = Shoot("spear");
    shot.SetTarget(*inItsWay[2]);
    match.RunFrames(3);
    EXPECT_EQ(Damage(*inItsWay[0]), 100);
    EXPECT_EQ(Damage(*inItsWay[1]), 50);
    EXPECT_EQ(Damage(*inItsWay[2]), 0);
    // The archer is in the zone as well, so this shows that the shot passes over its own side.
    EXPECT_EQ(Damage(*archer), 0);
    EXPECT_EQ(shot.CurrentState(), ProjectileUnit::State::Impact);
}

TEST_F(ProjectilesTest, APiercingShotThatAimsAtNobodyIsSpent) {
    const LockstepEntity& ahead = Place("point", match.remote, 1);
    auto& shot = Shoot("spear");
    // Given only a direction, the shot is over after one frame, even with an enemy inside its
    // zone.
    shot.SetTarget(FixedVec3::Forward);
    match.RunFrames(1);
    EXPECT_EQ(shot.CurrentState(), ProjectileUnit::State::Impact);
    EXPECT_EQ(Damage(ahead), 0);
}

TEST_F(ProjectilesTest, AReusedPiercingShotFliesAsFarAsANewOne) {
    const UnitDefinition spear(
        std::make_shared<QM::QMDataObject>(R"({"unitId": "spear", "targetZone": {"width": 1}})"));
    LockstepEntity& target = Place("point", match.remote, 20);
    for (const char* life : {"new", "reused"}) {
        LockstepEntity& shot = match.Entities().SpawnInternal(
            Template("spear"), archer, archer->Position.Current(), EntitySpawnType::Default,
            [&](LockstepEntity& entity) { entity.ApplyUnitDefinition(&spear); });
        dynamic_cast<ProjectileUnit&>(shot).SetTarget(target);
        match.RunFrames(25);
        // Both lives must pass the same mark, so anything left over from the first flight that
        // shortens the second shows up here.
        EXPECT_GT(shot.Position.Current().z, Fixed::Half) << life;
        // Gives the first shot time to end and be free again before the next one is spawned.
        match.RunFrames(50);
    }
}

TEST_F(ProjectilesTest, AnEndlessShotFliesATenthBeyondTheBorder) {
    LockstepEntity& atTheMuzzle = Place("point", match.remote, 0);  // gives no direction: straight ahead
    auto& shot = Shoot("endless spear");
    shot.SetTarget(atTheMuzzle);
    // At a speed of 30 the shot covers about 1 a frame, so 45 frames are ample for the 35.2
    // expected below.
    match.RunFrames(45);
    EXPECT_EQ(shot.CurrentState(), ProjectileUnit::State::Impact);
    // The border is 32 from the middle, and a tenth more makes 35.2.
    EXPECT_NEAR(shot.Position.Current().z.FloatValue(), 32 * 1.1f, 0.1f);
}

TEST_F(ProjectilesTest, ABeamStrikesOnceWhenItsTimeIsDownToTheDelay) {
    const struct {
        const char* name;
        // The rate counts twice: the time is the distance divided by the rate, and it also drains
        // at that rate. At rate 2, 6 becomes 3 and lasts 1.5 seconds, 45 frames, so the strike is
        // in the 46th. At rate 1 it is 6 seconds, 180 frames, and a rate of 0 behaves the same
        // instead of dividing by zero.
        int strikesInFrame;
    } beams[] = {
        {"beam", 46},               // 6 away: 3, drained by 2 a second
        {"early beam", 31},         // from 3 down to 1
        {"sudden beam", 1},         // longer before its end than it lasts
        {"beam without rate", 181}  // as at a rate of 1
    };
    for (const auto& [name, strikesInFrame] : beams) {
        LockstepEntity& target = Place("point", match.remote, 6);
        auto& beam = Shoot<BeamProjectileUnit>(name);
        beam.SetTarget(nullptr, target);
        const EntityHandle life(beam);
        // Stops a frame before the strike, so both too early and too late are caught.
        match.RunFrames(strikesInFrame - 1);
        EXPECT_EQ(Damage(target), 0) << name;
        match.RunFrames(1);
        EXPECT_EQ(Damage(target), 100) << name;
        // Long enough for the beam to end; the damage must still be that of one strike.
        match.RunFrames(50);
        EXPECT_EQ(Damage(target), 100) << name;
        EXPECT_FALSE(life) << name;
    }
}

class BulletsTest : public ProjectilesTest {
protected:
    BulletsTest() {
        engine::SceneObject::New("bullets").AddComponent<BulletManager>();
        // The manager takes its place in the match during a frame, so it is fetched only after one
        // has run.
        match.RunFrames(1);
        bullets = BulletManager::OfMatch();
    }

    void FireAt(LockstepEntity& target) {
        // Aimed at somebody: the bullet belongs to this target and harms nobody else.
        bullets->Launch(bulletDef, archer->Faction(), *archer, muzzle, target, muzzle, hit);
    }
    void FireAt(int distance) {
        // Aimed at a point, level with the muzzle, so the bullet flies flat at height 1, through
        // the middle of a body 2 high.
        const FixedVec3 point(Fixed(), Fixed::One, Fixed(distance));
        bullets->Launch(bulletDef, archer->Faction(), *archer, muzzle, point, hit);
    }

    BulletManager* bullets;
    BulletDef& bulletDef = dynamic_cast<BulletDef&>(*engine::Content::Load("bullet"));
    const FixedVec3 muzzle = FixedVec3::Up;
    // Uses archer, which the base fixture has already placed by the time this member is made.
    const AttackInfo hit{archer, Fixed(100), HitFXStyle::Rapid};
};

TEST_F(BulletsTest, ABulletThatMissesEndsWhenItHasPassedItsPoint) {
    FireAt(4);
    match.RunFrames(1);
    EXPECT_NEAR(bullets->Bullets()[0].DrawnLength(), 0.5f, 0.01f) << "it grows as it leaves the barrel";
    // At about 1 a frame the bullet reaches its point, 4 away, in the fourth frame and is still
    // active; the fifth carries it past.
    match.RunFrames(3);
    EXPECT_TRUE(bullets->Bullets()[0].IsActive());
    match.RunFrames(1);
    EXPECT_FALSE(bullets->Bullets()[0].IsActive());
}

TEST_F(BulletsTest, OnlyABulletWithoutTargetHitsWhoeverStandsInItsWay) {
    const LockstepEntity& ally = Place("body", match.local, 2);
    const LockstepEntity& inItsWay = Place("body", match.remote, 4);
    LockstepEntity& target = Place("body", match.remote, 6);
    // The bullet goes through ally and enemy alike on its way to the target behind them.
    FireAt(target);
    match.RunFrames(8);
    EXPECT_EQ(Damage(inItsWay), 0);
    EXPECT_EQ(Damage(target), 100);

    // The same line without a target: the ally at 2 is passed, the enemy at 4 stops the bullet,
    // and the one at 6 keeps the damage from before.
    FireAt(6);
    match.RunFrames(8);
    EXPECT_EQ(Damage(ally), 0);
    EXPECT_EQ(Damage(inItsWay), 100);
    EXPECT_EQ(Damage(target), 100);
    // Finished bullets stay in the list as free entries, so a second shot doesn't lengthen it.
    EXPECT_EQ(bullets->Bullets().size(), 1u) << "the first one was free again";
}

TEST_F(BulletsTest, ABulletOutlivesItsShooterButHitsNobodyInPlaceOfItsTarget) {
    LockstepEntity& target = Place("body", match.remote, 6);
    // On the same spot as the target, so it would be struck if the bullet took whoever stands
    // there once its target is gone.
    const LockstepEntity& neighbour = Place("body", match.remote, 6);
    FireAt(target);
    match.RunFrames(2);
    target.Destroy();
    match.RunFrames(8);
    EXPECT_EQ(Damage(neighbour), 0);
    EXPECT_FALSE(bullets->Bullets()[0].IsActive());

    FireAt(6);
    match.RunFrames(2);
    // The hit names the archer as its source, and it must still count when he is gone before the
    // bullet arrives.
    archer->Destroy();
    match.RunFrames(8);
    EXPECT_EQ(Damage(neighbour), 100);
}

}  // namespace
