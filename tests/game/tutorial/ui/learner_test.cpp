#include "tests/game/tutorial/ui/learner.h"

namespace {

TEST_F(Learner, ComesStraightIntoABattleAndGetsHomeByWinningIt) {
    AwaitBattle();
    Wait(1.5);
    Step("Drag a card");
    EXPECT_TRUE(Find("DragBattleCard/Glove"));
    FightToTheEnd();
    EnterFrontEnd();
    Wait(2);
    Step("A comet at home");
    EXPECT_TRUE(Set("battle_FTUE_0").IsComplete());
    EXPECT_THAT(Set("battle_FTUE_0").WhatIsOn().Names(), testing::IsEmpty());
    EXPECT_EQ(PlayerManager::Player().RankPoints(), 20);
    EXPECT_EQ(RequestsSeen("FTUE_SetProgress"), 1);

    Restart();
    EnterFrontEnd();
    EXPECT_EQ(Lessons().EarliestIncompleteSet(), "frontend_1-1_comet");
}

TEST_F(Learner, WhoQuitsABattleBeginsItAgain) {
    AwaitBattle();
    Wait(1);
    EXPECT_THAT(Set("battle_FTUE_0").WhatIsOn().Names(), testing::Contains("dragging hand"));
    GameManager::Instance()->QuitGame();
    Await("the end", [] { return !GameManager::Instance()->IsInGameplayState(); });
    AwaitBattle();
    EXPECT_FALSE(Set("battle_FTUE_0").IsComplete());
    EXPECT_EQ(std::ranges::count(Set("battle_FTUE_0").WhatIsOn().Names(), "end of the battle"), 1);
    EXPECT_EQ(RequestsSeen("FTUE_SetProgress"), 0);
}

}  // namespace
