/*
 * Checks damage, healing, knockback, aim points and melee reach on a single body, then how towers
 * and units without health begin and end their lives. HealthTest places one victim and connects a
 * Witness to its attack callback, to the kill message and to the battle presentation, so that a
 * test can compare the gathered lists with exact values. TowerMatch plays the battle host, which
 * supplies tower health and models and counts the towers lost.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/objects/scene.h"
#include "engine/shown/new_asset.h"
#include "game/units/attacks/attack_info.h"
#include "game/units/kinds/unit_tower.h"
#include "game/units/kinds/unit_without_attackable.h"
#include "game/units/spawning/battle_host.h"
#include "tests/game/units/bodies.h"

using testing::ElementsAre;

namespace {

// Writes down what health tells the others.
class Witness : public engine::Component, public BattlePresentation {
public:
    static void Describe(engine::TypeBuilder<Witness>& type) { type.Class<engine::Component>("Witness"); }

    // Heals arrive here too, as negative damage: a heal of 2.5 is written down as -2.5.
    void Hear(const AttackInfo&, Fixed damage) { damages.push_back(damage); }
    void OnKill(LockstepEntityReference* killed) { kills.push_back(killed); }
    void SpawnCombatText(LockstepEntity&, engine::Vec3, std::string_view text, HUDCombatTextStyle, bool) override {
        texts.emplace_back(text);
    }

    std::vector<Fixed> damages;
    std::vector<LockstepEntityReference*> kills;
    std::vector<std::string> texts;
};

class HealthTest : public BodiesTest<Bodies> {
protected:
    HealthTest() : witness(engine::SceneObject::New().AddComponent<Witness>()) {
        BattlePresentation::Set(&witness);
        Messaging::AddListener(Messages::OnUnitKilledByOpponent, &witness, &Witness::OnKill);
        victim = &match.Place(Fixed::Zero);
        health = &match.HealthOf(*victim);
        // Set on the placed victim and not on the template, so hits on other bodies are not
        // written down.
        health->SetOnAttacked({&witness, &Witness::Hear});
    }
    // Runs before the base fixture's destructor, so the presentation no longer points to the
    // witness when the process is reset.
    ~HealthTest() override { BattlePresentation::Set(nullptr); }

    void Hit(Fixed damage) { health->ApplyAttack(AttackInfo(nullptr, damage, HitFXStyle::Normal)); }
    // Thrown towards +x, up at 10 and sideways at 4 a second.
    void Throw(int maxBounces) {
        auto& config = engine::NewAsset<KnockbackConfig>();
        config.m_knockbackResponses.push_back({.m_strength = KnockbackStrength::High,
                                               .m_maxVerticalVelocity = Fixed(10),
                                               .m_maxHorizVelocity = Fixed(4),
                                               .m_minVelocityMultiplier = Fixed::One,
                                               .m_maxBounces = maxBounces});
        // The config is set by member name through the type information. If the write is refused,
        // the assertion leaves this helper before the push.
        const engine::MemberInfo& member = *health->Type().FindMember("m_knockbackConfig");
        ASSERT_TRUE(member.write(*health, engine::Ref<engine::Object>(config)));
        Push();
    }
    // Costs 1 health. The source lies at x -5, which is why the victim flies towards +x.
    void Push() {
        AttackInfo push(nullptr, Fixed(1), HitFXStyle::Normal);
        push.SetKnockBack(KnockbackStrength::High, FixedVec3(Fixed(-5), Fixed(), Fixed()), KnockbackVectorType::Source);
        health->ApplyAttack(push);
    }

    Witness& witness;
    LockstepEntity* victim;
    LockstepAttackable* health;
};

// The first hit leaves one raw unit, the smallest step of Fixed, and the second takes exactly
// that. The later hit and heal find a dead unit: health stays at 0, there is one kill, and two
// damages are heard instead of four.
TEST_F(HealthTest, AHitForAllThatIsLeftKillsOnce) {
    Hit(Fixed(100) - Fixed::CreateRaw(1));
    EXPECT_FALSE(health->IsDead);
    // One raw unit divided by 100 would come out as zero, so the bar has to be kept at the
    // smallest value above it.
    EXPECT_EQ(health->GetHealthBarPercentageFixed(), Fixed::CreateRaw(1)) << "not empty while it lives";
    Hit(Fixed::CreateRaw(1));
    EXPECT_TRUE(health->IsDead);
    Hit(Fixed(10));
    health->ApplyHeal(nullptr, Fixed(10));
    EXPECT_EQ(health->CurrentHP(), Fixed::Zero);
    EXPECT_THAT(witness.kills, ElementsAre(victim->Ref()));
    EXPECT_EQ(witness.damages.size(), 2u);
}

// 100 - 1.5 leaves 98.5, and 2.5 more would make 101. Health stops at 100 while the witness still
// hears the full -2.5.
TEST_F(HealthTest, AHealStopsAtTheInitialHealthButCountsInFull) {
    Hit(Fixed(1) + Fixed::Half);
    health->ApplyHeal(nullptr, Fixed(2) + Fixed::Half);
    EXPECT_EQ(health->CurrentHP(), Fixed(100));
    EXPECT_THAT(witness.damages, ElementsAre(Fixed(1) + Fixed::Half, Fixed(-2) - Fixed::Half));
    // Damage and healing are rounded differently for display: 1.5 reads 1, while 2.5 reads +3.
    EXPECT_THAT(witness.texts, ElementsAre("1", "+3"));
}

// The hit for 50 has to come before the invincibility. After it, the empty hit and Kill() go
// unheard and only the heal counts, which gives 60 health and two entries: the first hit and the
// heal.
TEST_F(HealthTest, TheInvincibleCanOnlyBeHealed) {
    Hit(Fixed(50));
    health->SetInvincible(true);
    Hit(Fixed::Zero);
    health->Kill();
    health->ApplyHeal(nullptr, Fixed(10));
    EXPECT_EQ(health->CurrentHP(), Fixed(60));
    EXPECT_EQ(witness.damages.size(), 2u);
    // Gets past the invincibility where Kill() does not, and announces no kill by an opponent.
    health->ForceKill(true);
    EXPECT_TRUE(health->IsDead);
    EXPECT_TRUE(witness.kills.empty());
}

TEST_F(HealthTest, NothingHurtsAfterTheMatch) {
    match.Manager().EndOfflineMatch();
    health->Kill();
    EXPECT_EQ(health->CurrentHP(), Fixed(100));
    EXPECT_TRUE(witness.damages.empty());
}

TEST_F(HealthTest, AThrownUnitBouncesTwiceAndKeepsAThirdOfItsSpeedEachTime) {
    Throw(2);
    LockstepAttackableKnockBack& knockBack = health->KnockBack();
    // Turns the waiting throw into motion. From here on IsKnockedBack() is false while
    // IsInMotion() is true, so a true after the next push would mean that a second throw was
    // waiting.
    ASSERT_TRUE(knockBack.ConsumeKnockBack());
    Push();
    EXPECT_FALSE(knockBack.IsKnockedBack()) << "a hit during the throw changes nothing";

    const Fixed step = match.Manager().TimeStep();
    std::vector<Fixed> stepsAlongGround;  // each length once
    int landings = 0;
    // The cap on landings ends the loop if the body keeps bouncing, and the count below then
    // fails.
    while (knockBack.IsInMotion() && landings < 10) {
        const Fixed before = victim->Position.Current().x;
        knockBack.LockstepSimulate(step);
        const FixedVec3 place = victim->Position.Current();
        // Compared with the last entry only, so a run of equal steps becomes one entry. Fixed
        // point makes this exact: equal steps give equal differences.
        if (stepsAlongGround.empty() || stepsAlongGround.back() != place.x - before) {
            stepsAlongGround.push_back(place.x - before);
        }
        if (place.y == 0) ++landings;
    }
    // Two bounces make three landings, as the last one ends the throw.
    EXPECT_EQ(landings, 3);
    // Each bounce keeps 35 hundredths of the speed: 4, then about 1.4, then about 0.49 a second.
    // The products below are taken from left to right; grouping them otherwise could round
    // differently.
    const Fixed kept = Fixed::CreateFromHundredths(35);
    const Fixed speed(4);
    EXPECT_THAT(stepsAlongGround, ElementsAre(speed * step, speed * kept * step, speed * kept * kept * step));
}

TEST_F(HealthTest, AFlyerIsShovedAtItsHeight) {
    victim->UnitSubtypes = UnitSubTypes::Air;
    victim->Position.SetCurrent(FixedVec3(Fixed(), Fixed(3), Fixed()));
    Throw(2);
    ASSERT_TRUE(health->KnockBack().ConsumeKnockBack());
    int frames = 0;
    // A throw that never ended would stop at 100 frames and fail the count below.
    for (; health->KnockBack().IsInMotion() && frames < 100; ++frames) {
        health->KnockBack().LockstepSimulate(match.Manager().TimeStep());
        EXPECT_EQ(victim->Position.Current().y, Fixed(3));
    }
    EXPECT_EQ(frames, 18) << "10 upwards, less half of gravity each second, and the frame in which it ends";
    // At 4 a second this asks for more than one second of travel.
    EXPECT_GT(victim->Position.Current().x, Fixed(4));
}

TEST_F(HealthTest, TheHitThatKillsThrowsAndTheNextLifeStandsStill) {
    // The push inside Throw() does 1 damage, just what is left, so one and the same hit kills and
    // throws.
    health->SetCurrentHealth(Fixed(1));
    Throw(0);
    health->SetForceKnockback(true);
    EXPECT_TRUE(health->IsDead);
    EXPECT_TRUE(health->KnockBack().IsKnockedBack());
    // The throw was never consumed, so it is still waiting here. A new life has to drop it
    // together with the death.
    health->Init(*victim);
    EXPECT_FALSE(health->IsKnockedBack());
    EXPECT_FALSE(health->IsDead);
}

TEST_F(HealthTest, ShotsAimAtTheSideThatFacesTheShooter) {
    for (int i = 0; i < 50; ++i) {
        const auto drawn = match.Manager().GameRNG().NumbersDrawn();
        const FixedVec3 aim = health->GetTargetPosition(FixedVec3(Fixed(10), Fixed(), Fixed()));
        // The number of draws is part of what is checked: one more or one fewer would shift what
        // later users of the same generator get.
        EXPECT_EQ(match.Manager().GameRNG().NumbersDrawn(), drawn + 2);
        // Derived from radius 1 and height 2.
        EXPECT_GE(aim.x, Fixed::CreateRaw(-8));
        // Only the distance from the axis is fixed, at three quarters of the radius; the direction
        // varies within the half that faces the shooter at x 10.
        EXPECT_NEAR(aim.xz().Magnitude().FloatValue(), 0.75f, 0.01f);
        // 0.35 times the height of 2 gives 0.7, and the random part adds less than 1, so y lies
        // from 0.7 up to but not including 1.7.
        EXPECT_GE(aim.y, Fixed::CreateFromHundredths(35) * 2);
        EXPECT_LT(aim.y, Fixed::CreateFromHundredths(35) * 2 + Fixed::One);
    }
}

TEST_F(HealthTest, MeleeReachStretchesAlongTheFacing) {
    LockstepAttackable& other = match.HealthOf(match.Place(Fixed::Zero, Fixed(5)));  // ahead of the victim
    other.EllipseAspectRatio = Fixed(2);
    const Fixed own = Fixed::CreateFromHundredths(175), others = Fixed::CreateFromHundredths(75);
    Fixed reach, otherReach;
    health->CalcMeleeAttackRanges(other, reach, otherReach);
    // In line with the facing, the ratio of 2 doubles the second term: 1.75 + 0.75 * 2 = 3.25 for
    // the victim and 0.75 + 1.75 * 2 = 4.25 for the other.
    EXPECT_EQ(reach, own + others * 2);
    EXPECT_EQ(otherReach, others + own * 2);
    victim->Position.SetCurrent(FixedVec3(Fixed(5), Fixed(), Fixed(5)));  // now beside the other one
    health->CalcMeleeAttackRanges(other, reach, otherReach);
    // From the side the ratio does not count: 1.75 + 0.75 = 2.5.
    EXPECT_EQ(reach, own + others);
}

// --- Towers and units without health

class TowerMatch : public TestMatch, public BattleHost {
public:
    TowerMatch() {
        BattleHost::Set(this);
        Start();
    }
    ~TowerMatch() override { BattleHost::Set(nullptr); }

    template <class Unit>
    Unit& Place(bool withHealth) {
        engine::SceneObject& original = engine::ObjectLife::NewOwnTemplate(engine::TypeInfo::Of<Unit>().FullName());
        engine::ObjectLife::AddTemplateComponent(original, engine::TypeInfo::Of<Unit>());
        // Left out for the kind of unit that has to answer IsDead() without a LockstepAttackable.
        if (withHealth) engine::ObjectLife::AddTemplateComponent(original, engine::TypeInfo::Of<LockstepAttackable>());
        return static_cast<Unit&>(
            Entities().SpawnInternal(original, nullptr, {}, EntitySpawnType::Default,
                                     [this](LockstepEntity& spawned) { spawned.SetPlayer(&local); }));
    }
    // Place() spawns for the local player, so the towers here get the 500.
    Fixed SpireHealthOverride(bool ofLocalPlayer) const override { return Fixed(ofLocalPlayer ? 500 : 0); }
    void OnTowerDestroyed(UnitTower&) override { ++towersLost; }
    const TowerContainer* TowerModels() const override { return models; }

    int towersLost = 0;
    // Not owned, and null unless a test sets it, so a tower also has to work without models.
    const TowerContainer* models = nullptr;
};

using TowerTest = BodiesTest<TowerMatch>;

TEST_F(TowerTest, ItsEndIsReportedOnce) {
    UnitTower& tower = match.Place<UnitTower>(true);
    LockstepAttackable& health = *LockstepAttackable::Of(tower);
    EXPECT_EQ(health.InitialHP(), 500);
    health.ApplyAttack(AttackInfo(nullptr, Fixed(499), HitFXStyle::Normal));
    EXPECT_EQ(match.towersLost, 0);
    // 499 of 500 left one point. The first call takes it and reports the loss; the second finds
    // the tower dead and must not report again.
    health.Kill();
    health.Kill();
    EXPECT_EQ(match.towersLost, 1);
}

TEST_F(TowerTest, RuinsAppearWhereItFell) {
    auto& models = engine::NewAsset<TowerContainer>();
    models.m_towerStandardInfo.TowerTemplate = engine::ObjectLife::NewOwnTemplate("keep");
    models.m_towerStandardInfo.TowerDestructionTemplate = engine::ObjectLife::NewOwnTemplate("rubble");
    match.models = &models;
    UnitTower& tower = match.Place<UnitTower>(true);
    const engine::MemberInfo& place = *tower.Type().FindMember("m_standardTowerTransform");
    // The tower's own transform serves as the place for the model, which therefore becomes its
    // direct child and can be counted below.
    ASSERT_TRUE(place.write(tower, engine::Ref<engine::Object>(tower.transform())));
    tower.Init(nullptr, {});
    tower.Init(nullptr, {});
    ASSERT_EQ(tower.sceneObject().ChildCount(), 1) << "the model of an earlier life is gone";
    EXPECT_EQ(tower.sceneObject().Child(0).Name(), "__model");

    // The ruins are roots of the scene and not children of the tower, so they are looked up by
    // name.
    const auto rubble = [&] {
        std::vector<engine::SceneObject*> found;
        for (const auto& root : tower.sceneObject().GetScene()->Roots()) {
            if (root->Name() == "__deathRemains") found.push_back(root.Get());
        }
        return found;
    };
    // Prepared by Init() but kept inactive, and still only one after two calls.
    ASSERT_EQ(rubble().size(), 1u);
    EXPECT_FALSE(rubble()[0]->IsActive());
    // Moved after the ruins were made, so the matching position below shows that they are put in
    // place at death and not in Init().
    tower.transform().SetPosition({3, 0, 4});
    tower.OnDeath();
    EXPECT_TRUE(rubble()[0]->IsActive());
    EXPECT_EQ(rubble()[0]->transform().Position(), (engine::Vec3{3, 0, 4}));
}

TEST_F(TowerTest, HitsFlashOnTheModelThatIsSeen) {
    auto& models = engine::NewAsset<TowerContainer>();
    models.m_towerStandardInfo.TowerTemplate = engine::ObjectLife::NewOwnTemplate("keep");
    models.m_towerARInfo.TowerTemplate = engine::ObjectLife::NewOwnTemplate("small keep");
    match.models = &models;
    UnitTower& tower = match.Place<UnitTower>(true);
    // Both models hang under the same transform, so the test tells them apart by name.
    for (const char* place : {"m_standardTowerTransform", "m_ARTowerTransform"}) {
        ASSERT_TRUE(tower.Type().FindMember(place)->write(tower, engine::Ref<engine::Object>(tower.transform())));
    }
    tower.Init(nullptr, {});
    EXPECT_EQ(tower.ActiveModel()->Name(), "__model");
    ARView::Instance().isOn = true;
    EXPECT_EQ(tower.ActiveModel()->Name(), "__ARmodel");
    // The view is a shared instance, so it is switched back for whoever uses it next.
    ARView::Instance().isOn = false;
}

TEST_F(TowerTest, AUnitWithoutHealthLivesUntilItIsMarked) {
    UnitWithoutAttackable& unit = match.Place<UnitWithoutAttackable>(false);
    EXPECT_FALSE(unit.IsDead());
    unit.SetMarkedForDeath();
    EXPECT_TRUE(unit.IsDead());
    // A new life has to clear the mark, or the unit would start out dead.
    unit.Init(nullptr, {});
    EXPECT_FALSE(unit.IsDead());
}

}  // namespace
