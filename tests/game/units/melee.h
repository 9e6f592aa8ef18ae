/*
 * Builds a lasting battle between two mirrored lines of mixed units and runs it for 200 frames,
 * after which Step advances it one frame at a time.
 */
#pragma once

#include "game/units/projectiles/bullet_manager.h"
#include "tests/game/units/test_battle.h"

// Two lines of units that have met and go on fighting for ever.
class Melee : public TestBattle {
public:
    explicit Melee(int count, const std::filesystem::path& content = Units()) : TestBattle(20, content) {
        engine::SceneObject::New("bullets").AddComponent<BulletManager>();
        constexpr const char* c_kinds[] = {"footman", "gunner", "lancer", "footman", "dragon", "archer"};
        constexpr int c_row = 16;
        for (int i = 0; i < count; ++i) {
            const bool isNear = i % 2 == 0;
            const int place = i / 2;
            // Both units of a pair share kind and x. After sixteen places a new row begins 2
            // farther back, so place 17 stands at x = -14 and z = 5 or -5.
            const int z = 3 + place / c_row * 2;
            UnitBase& unit = Place(c_kinds[place % std::size(c_kinds)], isNear ? near : far, place % c_row * 2 - c_row,
                                   isNear ? -z : z);
            LockstepAttackable::Of(unit)->SetInitialHealth(Fixed::CreateFromInt(500000), true);
            units.push_back(&unit);
        }
        RunFrames(200);
    }
    void Step() { Entities().Simulate(++m_frame, Manager().TimeStep()); }

    // Takes the highest id within a player's range, so 200037 counts as 37. Only present entities
    // are looked at, and none gives 0.
    int SpawnedSoFar() const {
        int newest = 0;
        for (const LockstepEntity* entity : Entities().GetEntities()) {
            newest = std::max(newest, entity->EntityId() % c_idsOfAPlayer);
        }
        return newest;
    }

    std::vector<UnitBase*> units;

private:
    static constexpr int c_idsOfAPlayer = 100000;
    int m_frame = 1000;
};
