/*
 * Two footmen fight for 600 recorded frames, twice, with the process reset in between; both runs
 * must give the same frame hashes, and at most one footman may remain.
 */
#include <gtest/gtest.h>

#include "tests/game/units/test_battle.h"

namespace {

class StatesTest : public testing::Test {
protected:
    ~StatesTest() override { engine::ResetProcess(); }
};

struct Duel {
    std::vector<std::int32_t> hashes;
    int deaths = 0;
    std::size_t left = 0;
};

Duel FightDuel() {
    TestBattle battle;
    // The decks are there already, so they are counted first and subtracted.
    const std::size_t before = battle.Entities().GetEntities().size();
    battle.Place("footman", battle.near, 0, -5);
    battle.Place("footman", battle.far, 1, 5);
    Duel duel;
    duel.hashes = battle.RecordFrames(600);
    duel.left = battle.Entities().GetEntities().size() - before;
    return duel;
}

TEST_F(StatesTest, ADuelGoesFromSpawnToRemovalTheSameWayTwice) {
    const Duel first = FightDuel();
    EXPECT_LE(first.left, 1u) << "somebody lost, and was carried away";
    engine::ResetProcess();
    EXPECT_EQ(FightDuel().hashes, first.hashes);
}

}  // namespace
