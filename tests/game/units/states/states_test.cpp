/*
 * Plays short battles frame by frame and checks what a unit's states do at spawning, attacking,
 * dying, being frozen, using an ability and the end of a match. All tests but the last place units
 * in a TestBattle and, where something has to happen first, run frames before they read health,
 * flags or the active task; the last one drives a bare behaviour tree. The frame counts fit the
 * timings in the test content, so a change there can shift what a test sees. The fixture resets
 * the process after a test, once its battle is gone.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/behaviour/behaviour_tree.h"
#include "engine/device/data_folder.h"
#include "engine/objects/scene.h"
#include "game/battleview/effects/pooled_vfx.h"
#include "game/core/messages/messaging.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/states/fighting/attack.h"
#include "game/units/states/fighting/hero_ability.h"
#include "game/units/states/qm_base_state.h"
#include "tests/game/units/test_battle.h"

namespace {

class StatesTest : public testing::Test {
protected:
    ~StatesTest() override { engine::ResetProcess(); }

    template <class State>
    static bool IsIn(const UnitBase& unit) {
        // Asks the first task of this type alone, so the unit's tree has to hold one: front() on
        // an empty list is undefined.
        return unit.GetComponent<engine::BehaviourTree>()->template FindTasks<State>().front()->IsActive();
    }
    static int HealthOf(const UnitBase& unit) { return unit.Attackable()->m_currentHP.IntValue(); }
};

struct Duel {
    std::vector<std::int32_t> hashes;
    std::size_t left;
};

Duel FightDuel() {
    TestBattle battle;
    // The decks are entities too. They are counted before the fighters come, so that left is 1
    // when one of the two fighters has been removed.
    const std::size_t others = battle.Entities().GetEntities().size();
    battle.Place("footman", battle.near, 0, -5);
    battle.Place("lancer", battle.far, 1, 5);
    const std::vector<std::int32_t> hashes = battle.RecordFrames(300);
    return {hashes, battle.Entities().GetEntities().size() - others};
}

TEST_F(StatesTest, ADuelGoesTheSameWayTwiceFromSpawnToRemoval) {
    const Duel first = FightDuel();
    EXPECT_EQ(first.left, 1u);
    // The first battle has ended inside FightDuel, so the process can be reset here; anything
    // carried over could change the hashes of the second duel.
    engine::ResetProcess();
    EXPECT_EQ(FightDuel().hashes, first.hashes);
}

TEST_F(StatesTest, AChargerStrikesOnceWithItsCharge) {
    TestBattle battle;
    battle.Place("lancer", battle.near, 0, -5);
    UnitBase& victim = battle.Place("tower", battle.far, 0, 5);
    std::vector<int> healths{HealthOf(victim)};
    for (int i = 0; i < 200; ++i) {
        battle.RunFrames(1);
        if (healths.back() != HealthOf(victim)) healths.push_back(HealthOf(victim));
    }
    // The charge takes 60 (300 to 240), the later blows 25 each (240, 215, 190). Further blows are
    // cut off here; had there been fewer, the list would be filled up with zeros and not match.
    healths.resize(4);
    EXPECT_THAT(healths, testing::ElementsAre(300, 240, 215, 190));
}

TEST_F(StatesTest, ABlowIsFinishedThoughItsVictimIsDead) {
    TestBattle battle;
    UnitBase& footman = battle.Place("footman", battle.near, 0, 0);
    UnitBase& victim = battle.Place("tower", battle.far, 0, 2);
    // Waits for the attack to begin, for 60 frames at the most, so that the kill falls into a blow
    // already under way.
    for (int i = 0; i < 60 && !IsIn<BT_Corvane_Attack>(footman); ++i) battle.RunFrames(1);
    LockstepAttackable::Of(victim)->ForceKill(false);
    battle.RunFrames(20);
    EXPECT_TRUE(IsIn<BT_Corvane_Attack>(footman));
    battle.RunFrames(10);
    EXPECT_FALSE(IsIn<BT_Corvane_Attack>(footman)) << "it strikes no second time";
}

TEST_F(StatesTest, WhoeverDiesWhileAppearingNeverTakesPart) {
    TestBattle battle;
    UnitBase& footman = battle.Place("footman", battle.near, 0, 0);
    battle.RunFrames(5);
    LockstepAttackable::Of(footman)->ForceKill(false);
    const std::int32_t id = footman.EntityId();
    for (int i = 0; i < 60; ++i) {
        battle.RunFrames(1);
        ASSERT_FALSE(footman.IsTargetable());
    }
    EXPECT_FALSE(battle.Entities().GetEntityById(id));
}

TEST_F(StatesTest, OnlyTheWinnersTroopsAndBuildingsOutliveTheMatch) {
    struct Case {
        int winnerPeerId;
        bool nearLives, farLives;
    };
    for (const Case& c : {Case{1, true, false}, Case{2, false, true}, Case{-1, false, false}}) {
        {
            TestBattle battle;
            UnitBase& near = battle.Place("footman", battle.near, 0, -10);
            UnitBase& far = battle.Place("footman", battle.far, 0, 10);
            UnitBase& tower = battle.Place("tower", battle.far, 8, 10);
            battle.RunFrames(30);
            // Handed out by WinnerPeerId, so it is set before the match ends: 1 is the near side,
            // 2 the far one, -1 nobody.
            battle.winnerPeerId = c.winnerPeerId;
            battle.Manager().EndOfflineMatch();
            battle.RunFrames(65);
            EXPECT_EQ(near.IsDead(), !c.nearLives) << c.winnerPeerId;
            EXPECT_EQ(far.IsDead(), !c.farLives) << c.winnerPeerId;
            EXPECT_FALSE(tower.IsDead()) << c.winnerPeerId;
        }
        engine::ResetProcess();
    }
}

TEST_F(StatesTest, AFrozenHerosAbilityWaits) {
    TestBattle battle;
    HeroUnit& hero = battle.Place<HeroUnit>("hero", battle.near, 0, 0);
    UnitBase& victim = battle.Place("tower", battle.far, 3, 0);
    const int health = HealthOf(victim);
    hero.InitHeroAbility(hero.HeroAbilityDef());
    hero.TriggerHeroAbility({victim.Position.Current(), "", ""});
    battle.RunFrames(40);
    ASSERT_TRUE(IsIn<BT_Corvane_HeroAbility>(hero));
    // Headings count in turns from the z axis: a target at x 3, z 0 lies a quarter turn away,
    // hence 0.25.
    EXPECT_NEAR(hero.Orientation.Current().FloatValue(), 0.25, 0.01) << "it has turned to its target";

    // Both flags are set by hand here. While the hero is frozen they read as if unset, and the
    // first frame after the thaw brings them back.
    LockstepAttackable::Of(hero)->SetInvincible(true);
    hero.SetIsTargetable(false);
    hero.Freeze(FreezeStyle::Ice);
    battle.RunFrames(60);
    EXPECT_TRUE(IsIn<BT_Corvane_HeroAbility>(hero));
    EXPECT_TRUE(hero.IsTargetable());
    EXPECT_FALSE(LockstepAttackable::Of(hero)->IsInvincible());
    EXPECT_EQ(HealthOf(victim), health);

    hero.Freeze(FreezeStyle::None);
    battle.RunFrames(1);
    EXPECT_FALSE(hero.IsTargetable());
    EXPECT_TRUE(LockstepAttackable::Of(hero)->IsInvincible());
    battle.RunFrames(30);
    EXPECT_LT(HealthOf(victim), health);
    EXPECT_FALSE(hero.IsHeroAbilityInProgress());
}

TEST_F(StatesTest, ARestingHeroShowsItsEffectsWhereItStandsOrWhereItsAbilityWent) {
    // Registered for the length of the test and declared before the battle, so that it is
    // destroyed after it.
    struct Watched : BattleLooks {
        Watched() { BattleLooks::Set(this); }
        ~Watched() override { BattleLooks::Set(nullptr); }
        bool IsWatched() const override { return true; }
    } looks;
    TestBattle battle;
    HeroUnit& hero = battle.Place<HeroUnit>("dreamer", battle.near, 3, 0);
    hero.InitHeroAbility(hero.HeroAbilityDef());
    hero.TriggerHeroAbility({TestBattle::At(-6, 0), "", ""});
    std::vector<float> places;
    // Stops at the first frame that shows an effect, so both must turn up in the same frame: one
    // at x 3, where the hero stands, one at x -6, its target. Without effects it ends after 150
    // frames and fails below.
    for (int i = 0; i < 150 && places.empty(); ++i) {
        battle.RunFrames(1);
        for (const SpawnedPoolableVFX* effect : engine::Scenes::FindAll<SpawnedPoolableVFX>())
            places.push_back(effect->transform().Position().x);
    }
    EXPECT_THAT(places, testing::UnorderedElementsAre(-6, 3));
}

TEST_F(StatesTest, ALessonMakesOneGeneralStrikeHarder) {
    struct Lesson : TestBattle {
        // Zero stands for no override: the far general still deals its own 10.
        Fixed GeneralDamagePerHitOverride(bool ofLocalPlayer) const override { return Fixed(ofLocalPlayer ? 70 : 0); }
    } battle;
    const UnitBase& victim = battle.Place("tower", battle.far, 0, 9);
    for (const auto& [side, damage] : {std::pair(&battle.near, 70), {&battle.far, 10}}) {
        GeneralUnit& general = battle.Place<GeneralUnit>("general", *side, 0, 0);
        EXPECT_EQ(general.AttackComponent()->GetDamageAmount(victim), Fixed(damage));
    }
}

TEST_F(StatesTest, ATreeRemembersAMessageWhileItListens) {
    engine::WriteFileSafely(engine::DataFolder::Path() / "ears.json", R"({"asset": "BehaviourTreeAsset", "root":
        {"task": "BT_Corvane_Utility_SetBoolOnEvent", "m_eventName": "OnHorn", "m_boolName": "heard"}})");
    RegisterUnitsTypes();
    engine::Content::Open(engine::DataFolder::Path());
    auto& tree = engine::SceneObject::New().AddComponent<engine::BehaviourTree>();
    tree.SetAsset(dynamic_cast<engine::BehaviourTreeAsset&>(*engine::Content::Load("ears")));
    tree.Start();
    QM::Messaging::Dispatch("OnHorn");
    EXPECT_EQ(tree.FindVariable<bool>("heard"), nullptr) << "its first step is still to come";
    tree.Tick();
    QM::Messaging::Dispatch("OnHorn");
    ASSERT_TRUE(tree.FindVariable<bool>("heard"));
    EXPECT_TRUE(*tree.FindVariable<bool>("heard"));

    tree.SetVariable("heard", false);
    tree.FindTasks<BT_QMBaseState>().front()->Init();  // its unit's next life begins
    QM::Messaging::Dispatch("OnHorn");
    EXPECT_FALSE(*tree.FindVariable<bool>("heard"));

    // Started and ticked anew, so that it listens again and Stop has something to end.
    tree.Start();
    tree.Tick();
    tree.SetVariable("heard", false);
    tree.Stop();
    QM::Messaging::Dispatch("OnHorn");
    EXPECT_FALSE(*tree.FindVariable<bool>("heard"));
}

}  // namespace
