#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "game/units/health/status_effects.h"
#include "game/units/movement/charge.h"
#include "game/units/projectiles/bullet_manager.h"
#include "game/units/targeting/box_target_zone.h"
#include "tests/game/units/test_battle.h"

namespace {

using testing::IsSupersetOf;

// Holds a unit that was hit by it for a second.
class Chill : public UnitStatusEffects {
public:
    explicit Chill(UnitBase& unit) : m_unit(unit) {}
    static std::unique_ptr<UnitStatusEffects> On(UnitBase& unit, LockstepAttackable*, AttackComponentBase*,
                                                 MoveComponentBase*) {
        return std::make_unique<Chill>(unit);
    }

    // The amounts passed in are ignored: any effect holds for one second. The freeze is sent only
    // when no hold is running, so another hit during a hold merely sets the time back to a full
    // second.
    void AddStatusEffect(StatusEffectData&, Fixed, Fixed, Fixed, bool, LockstepEntity*) override {
        if (m_timeLeft <= 0) m_unit.Freeze(FreezeStyle::Ice);
        m_timeLeft = Fixed::One;
    }
    // The thaw is sent in the step in which the time left reaches zero or passes it. The early
    // return keeps later steps from sending it again.
    void LockstepSimulate(Fixed timeStep) override {
        if (m_timeLeft <= 0) return;
        m_timeLeft -= timeStep;
        if (m_timeLeft <= 0) m_unit.Freeze(FreezeStyle::None);
    }
    // A unit that is not held gets no thaw. Clearing the time lets the same object start a new
    // hold later.
    void Cleanup() override {
        if (m_timeLeft > 0) m_unit.Freeze(FreezeStyle::None);
        m_timeLeft = Fixed();
    }

private:
    // Not owned: the unit has to outlive this object.
    UnitBase& m_unit;
    Fixed m_timeLeft;  // seconds
};

// Everybody near the entity.
class BoxOnTheWay : public engine::Component, public BoxTargetZone {
public:
    static void Describe(engine::TypeBuilder<BoxOnTheWay>& type) { type.Class<engine::Component>("BoxOnTheWay"); }

    // Has to run before GetTargetEntities(), which goes through the parent for position and
    // factions.
    void Init(const UnitDefinition*, LockstepEntityReference* parent) override { m_parent = parent; }
    Fixed Width() const override { return Fixed::One; }
    Fixed Height() const override { return Fixed::CreateFromInt(12); }
    void SetBoxSize(Fixed, Fixed) override {}
    void SetTransitionPercent(Fixed, bool) override {}
    // Searches a circle of radius one half around the parent's current position; the box size
    // reported above plays no part. The returned list is a member that the next call clears and
    // refills, so whoever wants to keep it has to copy it.
    std::vector<LockstepEntity*>& GetTargetEntities() override {
        m_found.clear();
        LockstepEntityManager::RadiusQuery around;
        around.pos = m_parent->Entity()->Position.Current();
        around.searchRangeOuter = Fixed::Half;
        around.factions = m_parent->Entity()->TargetFactions();
        TestMatch::Entities().GetAllAttackablesInsideRadius(around, m_found);
        return m_found;
    }

private:
    LockstepEntityReference* m_parent = nullptr;
    std::vector<LockstepEntity*> m_found;
};

// Places are written as the near side sees them. For the far side z is negated and x is kept, so
// {1, false, "squad", 4, -8} is played at x 4, z 8.
struct Order {
    int frame;
    bool isNear;  // whose card; the other side's places are mirrored
    const char* card;
    int x, z;
};
// Each frame scans the whole list for an exact match, so the order of rows matters only within one
// frame: at frame 1 the near squad is played before the far one.
constexpr Order c_orders[] = {
    {1, true, "squad", -4, -8},     {1, false, "squad", 4, -8},    {10, true, "archer", 0, -10},
    {10, false, "mage", 0, -10},    {30, true, "hero", 3, -6},     {40, false, "lancer", 3, -10},
    {60, true, "ballista", 5, -9},  {60, false, "gunner", -5, -9}, {80, true, "golem", -6, -4},
    {90, false, "dragon", -2, -9},  {120, false, "mine", -3, 2},   {200, true, "lancer", 0, -10},
    {240, false, "mage", 4, -10},   {300, true, "dragon", 0, -10}, {330, true, "squad", 0, -8},
    {420, true, "ballista", 2, -9}, {480, true, "gunner", -2, -9}, {510, false, "squad", -8, -14},
};

// What happens at least once: states that last, kinds of entity, and more that a look at each frame shows.
const std::string c_mechanisms[] = {"BT_Corvane_Spawn",
                                    "BT_Corvane_SpawnViaRiftdoor",
                                    "BT_Corvane_Inactive",
                                    "BT_Corvane_Inactive_Exit",
                                    "BT_Corvane_MoveToTarget",
                                    "BT_Corvane_Attack",
                                    "BT_Corvane_TurretIdle",
                                    "BT_Corvane_KnockBack",
                                    "BT_Corvane_Frozen",
                                    "BT_Corvane_HeroAbilityFaceTarget",
                                    "BT_Corvane_HeroAbility",
                                    "BT_Corvane_GeneralAbility",
                                    "BT_Corvane_Death",
                                    "BT_Corvane_MatchEnded",
                                    "UnitGroupSpawner",
                                    "ProjectileUnit",
                                    "PiercedShotProjectileUnit",
                                    "BeamProjectileUnit",
                                    "RangeAttackingEntity",
                                    "bullet",
                                    "charge",
                                    "flight"};

class War : public TestBattle {
public:
    War() {
        engine::TypeRegistry::Add<BoxOnTheWay>();
        UnitStatusEffects::SetCreator(&Chill::On);
        statusEffects.m_statusEffectData.emplace_back().m_statusEffectType = StatusEffectType::Freeze;
        engine::SceneObject::New("bullets").AddComponent<BulletManager>();
        for (TestCommander* side : {&near, &far}) {
            // Mirrors the base: with a direction of 1 the general stands at z -15 and the tower at
            // -13, with -1 they stand at 15 and 13.
            const int towards = side->PlayDirection();
            Place<GeneralUnit>("general", *side, 0, -15 * towards);
            Place("tower", *side, 6, -13 * towards);
        }
        Place("footman", far, -18, 0, EntitySpawnType::RiftdoorSpawner);
        Place("golem", near, -8, 0, EntitySpawnType::InactiveInsideSpawner);
    }
    // The creator is a static setting that outlasts the match, so it is taken back here and does
    // not carry over into what runs next.
    ~War() override { UnitStatusEffects::SetCreator(nullptr); }

    StatusEffectCollection* GetStatusEffectCollection() const override { return &statusEffects; }

    // The frame limit keeps a stalemate from running forever.
    void Run() {
        while (near.IsGeneralAlive() && far.IsGeneralAlive() && Manager().CurrentFrame() < 5000) Advance();
        // Counted before the match is ended, because the test compares it with what is left after
        // the closing 120 frames: more than 0 here, 0 then.
        losersAtTheEnd = Entities().GetStandardEntitiesInFaction(far.Faction());
        // If the frame limit is reached with both generals alive, the near side counts as the
        // winner.
        winnerPeerId = (near.IsGeneralAlive() ? near : far).PeerId();
        Manager().EndOfflineMatch();
        for (int i = 0; i < 120; ++i) Advance();
    }

    // One per Advance(), closing frames included, so two runs of different length differ as well.
    std::vector<std::int32_t> hashes;
    int losersAtTheEnd = 0;
    std::set<std::string> seen;  // states, and kinds of entity
    // Mutable because GetStatusEffectCollection() is const yet hands out a pointer to non-const.
    mutable StatusEffectCollection statusEffects;

private:
    void Advance() {
        const int frame = Manager().CurrentFrame();
        for (const Order& order : c_orders) {
            if (order.frame == frame)
                Play(order.card, order.isNear ? near : far, order.x, order.isNear ? order.z : -order.z);
        }
        // front() needs a hero in the arena at this frame. Its card is played at frame 30, so an
        // order moved beyond frame 100 would leave the list empty.
        if (frame == 100) UseAbility(*Entities().GetEntitiesOfType(engine::TypeInfo::Of<HeroUnit>()).front(), 0, 5);
        if (frame == 150) UseAbility(*near.general, 0, 0);
        hashes.push_back(RecordFrames(1).front());
        for (LockstepEntity* entity : Entities().GetEntities()) Note(*entity);
    }

    // One entity can add several names: its type, the words for what it is doing, and the type of
    // each active task in its tree. Entities without a tree leave early, but only after the first
    // part is noted.
    void Note(LockstepEntity& entity) {
        seen.insert(std::string(entity.Type().ShortName()));
        const auto* bullets = dynamic_cast<const BulletManager*>(&entity);
        // The manager being there is not enough; it has to hold a bullet at the moment of the
        // look.
        if (bullets && !bullets->Bullets().empty()) seen.insert("bullet");
        const auto* charger = entity.GetComponent<MoveComponentCharge>();
        if (charger && charger->BT_IsCharging()) seen.insert("charge");
        // Limited to units, so that a projectile high in the air does not count as flight.
        if (entity.AsUnit() && entity.Position.Current().y > Fixed::CreateFromInt(3)) seen.insert("flight");
        engine::BehaviourTree* tree = entity.GetComponent<engine::BehaviourTree>();
        if (!tree) return;
        for (const auto& task : tree->Tasks()) {
            if (task->IsActive()) seen.insert(std::string(task->Type().ShortName()));
        }
    }
};

TEST(BattleTest, TwoArmiesFightToTheEndTheSameWayTwice) {
    std::vector<std::int32_t> first;
    for (int run = 0; run < 2; ++run) {
        {
            War war;
            war.Run();
            if (run == 0) first = war.hashes;
            // In the first run the list is compared with its own copy, so only the second run can
            // fail here.
            EXPECT_EQ(war.hashes, first);
            EXPECT_THAT(war.seen, IsSupersetOf(c_mechanisms));
            // Who wins follows from c_orders and the pieces placed by War; a change to either may
            // turn this result around.
            EXPECT_FALSE(war.far.IsGeneralAlive());
            EXPECT_GT(war.losersAtTheEnd, 0);
            EXPECT_EQ(war.Entities().GetStandardEntitiesInFaction(war.far.Faction()), 0) << "the losers fall";
            EXPECT_GT(war.Entities().GetStandardEntitiesInFaction(war.near.Faction()), 0);
        }
        // Comes after the inner block, when War is already destroyed, so that the second run does
        // not start with what the first left behind.
        engine::ResetProcess();
    }
}

}  // namespace
