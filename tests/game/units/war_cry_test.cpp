#include <gtest/gtest.h>

#include "tests/game/units/test_battle.h"

namespace {

// Spurs on the friends within 6.
class WarCry : public LockstepAction_BuffStatRange {
public:
    static void Describe(engine::TypeBuilder<WarCry>& type) { type.Class<LockstepAction_BuffStatRange>("WarCry"); }
    WarCry() { m_targeting.m_targetAreaRadius = Fixed(6); }
};

TEST(WarCryTest, OnlyFriendsInReachAreSpurredOnAndOnlyForAWhile) {
    for (const char* const stat : {"Attack", "Move"}) {
        TestBattle battle;
        UnitBase& crier = battle.Place("footman", battle.near, 0, 0);
        UnitBase& friendNearby = battle.Place("footman", battle.near, 4, 0);
        UnitBase& friendFarAway = battle.Place("footman", battle.near, 12, 0);
        UnitBase& enemy = battle.Place("footman", battle.far, -4, 0);
        auto& cry = crier.sceneObject().AddComponent<WarCry>();
        const std::pair<const char*, engine::Value> fields[] = {
            {"m_statType", std::string(stat)}, {"m_boostMultiplier", Fixed(2)}, {"m_boostTime", Fixed::One}};
        for (const auto& [field, value] : fields) ASSERT_TRUE(cry.Type().FindMember(field)->write(cry, value)) << field;
        cry.Init(&crier);

        const auto isSpurred = [&](const UnitBase& unit) {
            return stat == std::string("Attack") ? unit.AttackComponent()->IsModifierActive()
                                                 : unit.MoveComponent()->IsModifierActive();
        };
        cry.Execute({});
        battle.RunFrames(1);
        EXPECT_TRUE(isSpurred(friendNearby)) << stat;
        EXPECT_FALSE(isSpurred(friendFarAway)) << stat;
        EXPECT_FALSE(isSpurred(enemy)) << stat;
        battle.RunFrames(120);  // its time doesn't run while it appears
        EXPECT_FALSE(isSpurred(friendNearby)) << stat;
        engine::ResetProcess();
    }
}

}  // namespace
