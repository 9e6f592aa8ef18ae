/*
 * Casts spells with one effect each in a small match and checks, frame by frame, what becomes of
 * the units in and around the zone. A test sets the values it needs in match.stats, builds a spell
 * with Template, spawns it with Cast and then runs frames. Health and status effects are the main
 * evidence, and a handle to the spell tells when it has ended. A second is 30 frames, and effects
 * that strike at once show in frame 2, which is where the expected frame numbers come from.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/abilities/effects/apply_status_effect.h"
#include "game/abilities/effects/blast.h"
#include "game/abilities/effects/confuse.h"
#include "game/abilities/effects/damage_over_time.h"
#include "game/abilities/effects/freeze_effect.h"
#include "game/abilities/effects/jade_vinecloud.h"
#include "game/abilities/effects/multi_blast.h"
#include "game/abilities/effects/pitlaunchers.h"
#include "game/abilities/effects/rings_of_torment.h"
#include "game/abilities/effects/slow_down.h"
#include "game/abilities/spells/aoe.h"
#include "game/abilities/spells/aoe_with_transitions.h"
#include "game/abilities/zones/circle.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/kinds/general_unit.h"
#include "tests/game/abilities/effects_match.h"

namespace {

using testing::ElementsAre;
using testing::Pair;
using Side = BaseTargetingPriority::TargetFactionsEnum;

// Spells of the local player, each with one effect on everybody within 8 of it, and units that stand still.
class SpellEffects : public testing::Test {
protected:
    // Defaults that a test overrides before it casts. The duration of 2 seconds keeps a plain
    // spell open for about 60 frames.
    SpellEffects() {
        match.stats = {{UnitStatType::AbilityDuration, Fixed(2)},
                       {UnitStatType::AttackDamage, Fixed(10)},
                       {UnitStatType::MovementSpeed, Fixed(4)}};
    }
    // This body runs before the members are destroyed, so match still exists while the process is
    // reset.
    ~SpellEffects() override { engine::ResetProcess(); }

    template <class Spell, class Effect>
    engine::SceneObject& Template(Side side = Side::Enemy) {
        engine::SceneObject& spell =
            engine::ObjectLife::NewOwnTemplate("spell" + std::to_string(++templates));  // pools go by name
        for (const engine::TypeInfo* part :
             {&engine::TypeInfo::Of<Spell>(), &engine::TypeInfo::Of<TargetingComponent>(),
              &engine::TypeInfo::Of<TargetZone_Circle>(), &engine::TypeInfo::Of<AttackComponentBase>(),
              &engine::TypeInfo::Of<Effect>()}) {
            // Every part has to be there before the link below, which ties the zone to the
            // targeting component of the same spell.
            engine::ObjectLife::AddTemplateComponent(spell, *part);
        }
        match.SetTargets(spell, side);
        match.Link<TargetZone_Circle, TargetingComponent>(spell, "m_targetingComponent");
        match.Set<TargetZone_Circle>(spell, "m_transitionType", TargetZone_Circle::Transition::None);
        match.Set<TargetZone_Circle>(spell, "m_radius", Fixed(8));
        return spell;
    }
    // At the arena's centre.
    LockstepEntity& Cast(engine::SceneObject& spell, LockstepEntity* caster = nullptr) {
        // The spell belongs to the local player whoever the caster is, and without a caster too.
        // Tests that run on past the spell's end keep an EntityHandle to the result, which turns
        // false when the spell is gone, and not the reference.
        return match.Entities().SpawnInternal(spell, caster, {}, EntitySpawnType::Default, [&](LockstepEntity& cast) {
            cast.SetPlayer(&match.local);
            cast.SetFaction(match.local.Faction(), true, false);
            cast.ApplyUnitDefinition(&definition);
        });
    }
    UnitBase& Enemy(int x) { return match.Place(footman, match.remote, x); }
    // Puts the unit there at once, with no walk between, and brings its occupied tile in line with
    // the new place.
    static void Move(LockstepEntity& unit, int x) {
        unit.Position.Init({Fixed(x), {}, {}});
        unit.UpdateCurrentlyOccupiedTile();
    }
    int HealthOf(const LockstepEntity& unit) { return match.HealthOf(unit).IntValue(); }
    bool IsSlow(const UnitBase& unit) {
        const auto effects = unit.GetStatusEffectManager()->GetCurrentStatusEffects();
        return std::find(effects.begin(), effects.end(), StatusEffectType::Slow) != effects.end();
    }
    // Whenever the unit's health changes: the frame and its health then.
    std::vector<std::pair<int, int>> HealthChanges(const LockstepEntity& unit, int frames) {
        // Frames count from 1, the first one run here. The old health is replaced as a change is
        // noted, so each entry is compared with the one before. Several changes within one frame
        // show as a single entry with their sum.
        std::vector<std::pair<int, int>> changes;
        for (int frame = 1, health = HealthOf(unit); frame <= frames; ++frame) {
            match.RunFrames(1);
            if (health != HealthOf(unit)) changes.emplace_back(frame, health = HealthOf(unit));
        }
        return changes;
    }

    // Gives the templates of one test the names spell1, spell2 and so on.
    int templates = 0;
    // Must stand before footman, whose initialiser already uses it.
    EffectsMatch match;
    // Shared by every spell that a test casts.
    UnitDefinition definition{std::make_shared<QM::QMDataObject>(
        R"({"unitId": "spell", "behaviourAttack": {}, "heroAbility": {"amountOfSpawns": 1}})")};
    engine::SceneObject& footman =
        match.Template<UnitBase, MoveComponentGround, AttackComponentBase, UnitTargetingComponent>("footman");
};

// --- Damage

TEST_F(SpellEffects, ABlastStrikesEachOnceACast) {
    // Within the radius of 8 stands one enemy, and the other waits at 20. They change places, then
    // the first comes back to the same open spell: it still has 90 of its 100 health, so that cast
    // has not struck it again.
    engine::SceneObject& spell = Template<SpellAOEWithTransitions, SpellEffect_Blast>();
    UnitBase& inside = Enemy(0);
    UnitBase& late = Enemy(20);
    Cast(spell);
    match.RunFrames(5);
    EXPECT_EQ(HealthOf(inside), 90);
    Move(inside, 20);
    Move(late, 0);
    match.RunFrames(5);
    Move(inside, 0);
    match.RunFrames(5);
    EXPECT_EQ(HealthOf(inside), 90);
    EXPECT_EQ(HealthOf(late), 90);

    // The first spell is still open after 15 of its 60 frames. Only the new one strikes, which
    // takes the enemy from 90 to 80.
    Cast(spell);
    match.RunFrames(5);
    EXPECT_EQ(HealthOf(inside), 80);
}

TEST_F(SpellEffects, ABlastIsSeenOnItsVictimAndHeardWhileItIsOpen) {
    struct Looks : BattleLooks {
        // Signs on and off with its own lifetime, so that no pointer to this local object is left
        // behind when the test ends. Sound below does the same.
        Looks() { BattleLooks::Set(this); }
        ~Looks() override { BattleLooks::Set(nullptr); }
        void ShowEffect(const engine::SceneObject& effect, engine::Vec3) override { shown.push_back(effect.Name()); }
        std::vector<std::string> shown;
    } looks;
    struct Sound : BattleSound {
        Sound() { BattleSound::Set(this); }
        ~Sound() override { BattleSound::Set(nullptr); }
        void SwitchSound(engine::Component&, std::string_view id, LockstepEntity&, float) override {
            heard.emplace_back(id);
        }
        void StopSound(engine::Component& source, float seconds) override {
            // Stops from sources other than spell effects are passed over, or they would end up in
            // the list as well.
            if (dynamic_cast<SpellEffect*>(&source)) heard.push_back(std::to_string(seconds));
        }
        std::vector<std::string> heard;
    } sound;
    engine::SceneObject& spell = Template<SpellAOEWithTransitions, SpellEffect_Blast>();
    match.Set<SpellEffect_Blast>(spell, "m_impactTemplate",
                                 engine::Ref<engine::Object>(engine::ObjectLife::NewOwnTemplate("sparks")));
    match.Set<SpellEffect_Blast>(spell, "m_audioOnEnable", std::string("Blast"));
    match.Set<SpellEffect_Blast>(spell, "m_audioFadeOutLength", 0.5f);
    Enemy(5);
    Cast(spell);
    // Longer than the spell's 60 frames, so that the stop at its end is heard too. The fade of 0.5
    // appears with the six decimals of std::to_string.
    match.RunFrames(100);
    EXPECT_THAT(looks.shown, ElementsAre("sparks"));
    EXPECT_THAT(sound.heard, ElementsAre("Blast", "0.500000"));
}

TEST_F(SpellEffects, ABlastMayHaveADamageOfItsOwnAndWaitForItsPhase) {
    // Differs from the attack damage of 10, so the result tells which of the two was used.
    match.stats[UnitStatType::AbilityDamage] = Fixed(30);
    engine::SceneObject& spell = Template<SpellAOEWithTransitions, SpellEffect_Blast>();
    match.Set<SpellEffect_Blast>(spell, "m_damageStatSource", UnitStatType::AbilityDamage);
    match.Set<SpellEffect_Blast>(spell, "m_limitToSpellActive", true);
    match.Set<SpellAOEWithTransitions>(spell, "m_transitionInDuration", Fixed::One);
    UnitBase& enemy = Enemy(0);
    Cast(spell);
    // Without the limit the blast would come in frame 2. The opening phase of one second adds 30
    // frames, which gives 32, and 100 less 30 leaves 70.
    EXPECT_THAT(HealthChanges(enemy, 60), ElementsAre(Pair(32, 70)));
}

TEST_F(SpellEffects, ALifeDrainHealsItsCasterForEachVictim) {
    match.stats[UnitStatType::AbilityLifedrain] = Fixed(5);
    // At 20 the caster is outside the zone, and its health is lowered next so that there is room
    // to heal.
    UnitBase& caster = match.Place(footman, match.local, 20);
    LockstepAttackable::Of(caster)->SetCurrentHealth(Fixed(10));
    for (int x : {-1, 0, 1}) Enemy(x);
    Cast(Template<SpellAOEWithTransitions, SpellEffect_Lifedrain>(), &caster);
    // Three victims at 5 each raise it from 10 to 25, all in one frame.
    EXPECT_THAT(HealthChanges(caster, 30), ElementsAre(Pair(2, 25)));
}

TEST_F(SpellEffects, DamageOverTimeTicksWhileTheSpellIsOpen) {
    match.stats[UnitStatType::AbilityTickRate] = Fixed::One;
    match.stats[UnitStatType::AbilityDamage] = Fixed(7);
    match.stats[UnitStatType::AbilityLifedrain] = Fixed(5);
    UnitBase& caster = match.Place(footman, match.local, 20);
    LockstepAttackable::Of(caster)->SetCurrentHealth(Fixed(10));
    UnitBase& enemy = Enemy(0);
    Cast(Template<SpellAOEWithTransitions, SpellEffect_LifedrainOverTime>(), &caster);
    // One tick a second at 7 damage: frames 2, 32 and 62. The next would fall in frame 92, which
    // is still watched, but by then the spell of 2 seconds is over.
    EXPECT_THAT(HealthChanges(enemy, 100), ElementsAre(Pair(2, 93), Pair(32, 86), Pair(62, 79)));
    // Three ticks on one victim give three times 5 on top of 10.
    EXPECT_EQ(HealthOf(caster), 25);
}

TEST_F(SpellEffects, TimedBlastsKeepTheirSpellAliveUntilTheyFaded) {
    match.stats[UnitStatType::AbilityUnitCount] = Fixed(3);
    engine::SceneObject& spell = Template<SpellAOE, SpellEffect_MultiBlast>();
    match.Link<SpellEffect_MultiBlast, TargetZone_Circle>(spell, "m_targetArea");
    match.Set<SpellEffect_MultiBlast>(spell, "m_timeBeforeEachBlast", Fixed::Half);
    UnitBase& enemy = Enemy(0);
    const EntityHandle cast = Cast(spell);
    // More than the 2 seconds of the duration stat: three waits of half a second make 1.5, and 3
    // more follow.
    EXPECT_EQ(static_cast<SpellAOE&>(*cast.Get()).RemainingTimeToLive(), Fixed::CreateFromHundredths(450));
    // Half a second is 15 frames, so the blasts come at 16, 31 and 46 with 10 damage each. The
    // lifetime of 4.5 seconds is 135 frames: the spell is there after 130 and gone after 140.
    EXPECT_THAT(HealthChanges(enemy, 130), ElementsAre(Pair(16, 90), Pair(31, 80), Pair(46, 70)));
    EXPECT_TRUE(cast);
    match.RunFrames(10);
    EXPECT_FALSE(cast);
}

// --- Divers

TEST_F(SpellEffects, ADiverFliesCrashesHurtsAndLingers) {
    // 900 frames, far more than the test runs, so the spell's end at 270 comes from the effect and
    // not from the duration.
    match.stats[UnitStatType::AbilityDuration] = Fixed(30);
    UnitBase& thrower = match.Place(footman, match.local, 20);  // no general: the caster's place counts
    UnitBase& enemy = Enemy(0);
    const EntityHandle cast = Cast(Template<SpellAOE, SpellEffect_Pitlaunchers>(), &thrower);
    // A reference into the spell, to be used only while the handle holds.
    const auto& divers = *cast->GetComponent<SpellEffect_Pitlaunchers>();
    EXPECT_EQ(divers.FlightDistance(), Fixed(55));

    using State = SpellEffect_Pitlaunchers::State;
    // The first entry gives back() something to compare with from the start.
    std::vector<std::pair<int, State>> states{{0, State::Idle}};
    std::vector<int> hurtIn;
    int frame = 0;
    // The limit ends the loop if the spell should never go away.
    while (cast && frame < 400) {
        const int health = HealthOf(enemy);
        match.RunFrames(1);
        ++frame;
        if (health != HealthOf(enemy)) hurtIn.push_back(frame);
        // The handle is asked again because the frame just run may have ended the spell.
        if (cast && divers.GetDiverState(0) != states.back().second) {
            states.emplace_back(frame, divers.GetDiverState(0));
        }
    }
    // 5.875 s of flight, 1 s of crash, 2 s of lingering.
    EXPECT_THAT(states, ElementsAre(Pair(0, State::Idle), Pair(1, State::Flying), Pair(178, State::Crashing),
                                    Pair(209, State::Damage), Pair(210, State::PostDamage)));
    // The frame in which the state passes from Damage to PostDamage. From there 2 seconds, or 60
    // frames, lead to the end at 270.
    EXPECT_THAT(hurtIn, ElementsAre(210));
    EXPECT_EQ(frame, 270);
}

// --- Wanderers

TEST_F(SpellEffects, AVinecloudHealsTheWoundedOneAfterAnother) {
    match.stats[UnitStatType::AbilityRange] = Fixed(5);
    match.stats[UnitStatType::HealAmount] = Fixed(20);
    UnitBase& near = match.Place(footman, match.local, 1);
    UnitBase& far = match.Place(footman, match.local, -4);
    // Nearest to the centre but unhurt, so it must be passed over.
    UnitBase& healthy = match.Place(footman, match.local, 0);
    for (UnitBase* wounded : {&near, &far}) LockstepAttackable::Of(*wounded)->SetCurrentHealth(Fixed(50));
    engine::SceneObject& spell = Template<SpellAOE, SpellEffect_JadeVinecloud>(Side::Friendly);
    // Read only after the cast, so setting it after building the template is early enough. At 900
    // frames it can't be what ends the spell within the 140 run here.
    match.stats[UnitStatType::AbilityDuration] = Fixed(30);
    const EntityHandle cast = Cast(spell);
    match.RunFrames(40);
    // One heal of 20 has reached the nearer of the two, and the other is still waiting.
    EXPECT_EQ(HealthOf(near), 70);
    EXPECT_EQ(HealthOf(far), 50);
    match.RunFrames(100);  // two heals, then it fades
    EXPECT_EQ(HealthOf(near), 70);
    EXPECT_EQ(HealthOf(far), 70);
    EXPECT_EQ(HealthOf(healthy), 100);
    EXPECT_FALSE(cast);
}

TEST_F(SpellEffects, AVinecloudHealsGeneralsBelowHalfUpToIt) {
    match.stats[UnitStatType::AbilityRange] = Fixed(5);
    match.stats[UnitStatType::HealAmount] = Fixed(20);
    // One heal a cast, so each case shows the result of a single heal.
    match.stats[UnitStatType::HealCount] = Fixed(1);
    engine::SceneObject& spell = Template<SpellAOE, SpellEffect_JadeVinecloud>(Side::Friendly);
    engine::SceneObject& original = match.Template<GeneralUnit, AttackComponentBase, UnitTargetingComponent>("general");
    GeneralUnit& general = match.Place<GeneralUnit>(original, match.local);
    // Half is 50. From 20 the heal of 20 counts in full, from 40 it stops at 50 instead of 60, at
    // exactly 50 nothing is added, and from 60 it counts in full again.
    constexpr struct { int health, healed; } cases[] = {{20, 40}, {40, 50}, {50, 50}, {60, 80}};
    for (const auto& [health, healed] : cases) {
        LockstepAttackable::Of(general)->SetCurrentHealth(Fixed(health));
        Cast(spell);
        match.RunFrames(50);
        EXPECT_EQ(HealthOf(general), healed) << "from " << health;
    }
}

TEST_F(SpellEffects, RingsSeekOnWhenTheirUnitLeavesTheMatch) {
    match.stats[UnitStatType::AbilityRange] = Fixed(8);
    match.stats[UnitStatType::AbilityDuration] = Fixed(30);
    // The nearer of the two, so it is sought first. It is destroyed before it is struck, and the
    // effect has to turn to the other.
    UnitBase& lost = Enemy(4);
    UnitBase& other = Enemy(-5);
    const EntityHandle cast = Cast(Template<SpellAOE, SpellEffect_RingsOfTorment>());
    match.RunFrames(32);
    lost.Destroy();
    match.RunFrames(40);
    EXPECT_EQ(HealthOf(other), 90);
    match.RunFrames(60);
    // Still one strike of 10 after 60 more frames. The spell is over after 132 frames in all, long
    // before its 900 are up.
    EXPECT_EQ(HealthOf(other), 90);
    EXPECT_FALSE(cast) << "one strike, then it fades";
}

// --- Status effects

TEST_F(SpellEffects, SlowIsLiftedOnLeavingWhileConfusionLingers) {
    match.stats[UnitStatType::Duration] = Fixed(2);
    match.stats[UnitStatType::AttackDamage] = Fixed::Half;
    engine::SceneObject& confusion = Template<SpellAOEWithTransitions, SpellEffect_Confuse>();
    match.Set<SpellEffect_Confuse>(confusion, "m_confuseLingerDuration", Fixed::One);
    UnitBase& enemy = Enemy(0);
    UnitBase& objective = Enemy(1);
    // Marked before the cast, so that the slowing spell meets it as an objective from its first
    // frame.
    objective.UnitSubtypes = UnitSubTypes::Objective;
    Cast(confusion);
    Cast(Template<SpellAOEWithTransitions, SpellEffect_SlowDown>());
    match.RunFrames(40);
    EXPECT_TRUE(IsSlow(enemy));
    EXPECT_FALSE(IsSlow(objective));
    EXPECT_TRUE(enemy.IsConfused);

    // Out of the zone after 40 frames, while both spells are still open. What ends now ends
    // because the enemy left.
    Move(enemy, 20);
    match.RunFrames(2);
    EXPECT_FALSE(IsSlow(enemy));
    // The linger of one second is 30 frames. The checks lie on both sides of it, 22 and 34 frames
    // after the enemy left.
    match.RunFrames(20);
    EXPECT_TRUE(enemy.IsConfused);
    match.RunFrames(12);
    EXPECT_FALSE(enemy.IsConfused);
}

TEST_F(SpellEffects, AFreezeHoldsEachOnceACast) {
    // 15 frames, much shorter than the 60 for which the spell stays open.
    match.stats[UnitStatType::Duration] = Fixed::Half;
    UnitBase& enemy = Enemy(0);
    Cast(Template<SpellAOEWithTransitions, SpellEffect_Freeze_Effect>());
    match.RunFrames(5);
    EXPECT_TRUE(enemy.BT_IsFrozen());
    match.RunFrames(25);  // the spell goes on
    // Frame 30: the enemy still stands in the open zone, and a second freeze would be holding it
    // now.
    EXPECT_FALSE(enemy.BT_IsFrozen());
}

TEST_F(SpellEffects, AStatusEffectIsAppliedOnceOrAgainAndAgain) {
    match.stats[UnitStatType::Duration] = Fixed::Half;
    // A quarter of a second, shorter than the stun of half a second, so repeated stuns overlap
    // without a gap.
    match.stats[UnitStatType::AbilityTickRate] = Fixed::CreateFromHundredths(25);
    for (const bool again : {false, true}) {
        engine::SceneObject& spell = Template<SpellAOEWithTransitions, SpellEffect_ApplyStatusEffect>();
        match.Set<SpellEffect_ApplyStatusEffect>(spell, "m_statusEffectType", StatusEffectType::Stun);
        match.Set<SpellEffect_ApplyStatusEffect>(spell, "m_useTickRate", again);
        UnitBase& enemy = Enemy(0);
        Cast(spell);
        match.RunFrames(5);
        EXPECT_TRUE(enemy.BT_IsFrozen());
        // Arrives after 5 frames. A single stun, even one begun then, would be over by frame 30,
        // so only repetition can still hold either enemy at the check.
        UnitBase& late = Enemy(1);
        match.RunFrames(25);
        EXPECT_EQ(enemy.BT_IsFrozen(), again);
        EXPECT_EQ(late.BT_IsFrozen(), again);
        // Lets this spell end before the next round, whose checks look at two new enemies.
        match.RunFrames(90);
    }
}

}  // namespace
