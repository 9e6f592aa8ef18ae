/*
 * Follows goal progress from the moment quests are told to the provider until a panel drops down
 * and the home screen shows a quest. The tests hand whole lists to QuestsProvider, let time pass
 * and read the page through its object paths. The first list in a test is only a baseline, so a
 * rise needs two calls of Tell with a higher score in the second. Other states hold a rise back: a
 * delay, a match's results, an opening comet, unfinished training or a battle. The last two tests
 * look at the home screen's own quest bar and at the reward card.
 */
#include "game/core/messages/application_messages.h"
#include "game/frontend/pages/messages.h"
#include "game/meta/chests/opening/opening_comet.h"
#include "game/meta/quests/model/achievements/achievements_provider.h"
#include "game/meta/quests/model/messages.h"
#include "game/meta/quests/model/quests/progress_reveals.h"
#include "game/meta/quests/ui/progress/choosable_quest_reward.h"
#include "game/meta/quests/ui/progress/quests_progress_cta_panel.h"
#include "tests/game/client/frontend/front_end_client.h"
#include "tests/game/meta/quests/ui/hand_written.h"

namespace {

// What tells outside the page how far goals are.
class GoalProgress : public FrontEndClient {
protected:
    static constexpr const char* c_dropDown = "QuestProgress/Panel";

    static void Tell(const std::vector<Quest>& quests) { QuestsProvider::Instance()->SetUpdatedQuests(quests, true); }
    static bool HasDropped() { return Find(c_dropDown) != nullptr; }
    static std::string Told() { return TextAt("QuestProgress/Score") + TextAt("QuestProgress/Target"); }
    static AchievementTier ChapterOf(const std::string& id, int score, int target) {
        AchievementTier chapter;
        chapter.tierId = "chapter";
        chapter.achievements = {QuestOf(id, "", score, target)};
        return chapter;
    }
};

TEST_F(GoalProgress, EachRiseDropsDownOnceTheOtherIsOver) {
    EnterFrontEnd();
    Tell({QuestOf("a", "1", 1, 5), QuestOf("b", "2", 3, 4), QuestOf("c", "3", 2, 4)});
    Wait(4);
    ASSERT_FALSE(HasDropped()) << "nothing is known of what was before";

    // Against the first list a rises from 1 to 3 and b from 3 to its target 4, while c falls and d
    // is new. So two panels are due, one after the other, and only b's has the tick.
    Tell({QuestOf("a", "1", 3, 5), QuestOf("b", "2", 4, 4), QuestOf("c", "3", 1, 4), QuestOf("d", "4", 2, 3)});
    Await("the first", HasDropped);
    Wait(1);
    EXPECT_EQ(Told(), "3/ 5");
    EXPECT_FALSE(Find("QuestProgress/Tick"));
    Await("its end", [] { return Told() != "3/ 5"; });
    Wait(1);
    EXPECT_EQ(Told(), "4/ 4");
    EXPECT_TRUE(Find("QuestProgress/Tick"));
    Await("the end", [] { return !HasDropped(); });
    Wait(1);
    EXPECT_FALSE(HasDropped()) << "scores that fell, and new quests, are no rise";
}

TEST_F(GoalProgress, WaitsForTheAnswerThatBroughtItForAMatchsRewardsAndForAComet) {
    EnterFrontEnd();
    Tell({QuestOf("a", "1", 1, 5)});
    // The wait of 3 seconds outlasts this delay of 1.5, so after it only the results can still
    // hold the panel back.
    QuestProgressReveals::Delay(1.5f);
    Messaging::Dispatch(Messages::OnResultsDisplayOnHomeScreen, true);
    Tell({QuestOf("a", "1", 2, 5)});
    Wait(3);
    EXPECT_FALSE(HasDropped());
    // The comet has to begin before the results end, or nothing would hold the panel back in
    // between.
    OpeningComet::SetIsOpeningComet(true);
    Messaging::Dispatch(Messages::OnResultsDisplayOnHomeScreen, false);
    Wait(1);
    EXPECT_FALSE(HasDropped());
    OpeningComet::SetIsOpeningComet(false);
    Await("the rise", HasDropped);
}

TEST_F(GoalProgress, WhatTheTrainingBroughtDropsDownAfterTheLastLesson) {
    EnterFrontEnd();
    {
        // Training lasts as long as this object, so the closing brace is what lets the rise
        // through.
        const UnfinishedTutorial training;
        Tell({QuestOf("a", "1", 1, 5)});
        Tell({QuestOf("a", "1", 2, 5)});
        Wait(3);
        EXPECT_FALSE(HasDropped());
    }
    Await("the rise", HasDropped);
    EXPECT_EQ(TextAt("QuestProgress/Target"), "/ 5");
}

TEST_F(GoalProgress, WhatABattleBroughtDropsDownAtHomeWhichHoldsItsOffersBackMeanwhile) {
    EnterFrontEnd();
    EnterBattle();
    Tell({QuestOf("a", "1", 1, 5)});
    Tell({QuestOf("a", "1", 4, 5)});
    Messaging::Dispatch(Messages::OnShowAchievementProgress, QuestOf("towers", "", 1, 3), 2);
    Wait(2);
    EXPECT_FALSE(HasDropped()) << "the battle is no place for it";

    // Listens before the return from battle, as the message may go out as soon as home is there.
    struct Listener : QM::MessageTarget {
        void Note() { ++heard; }
        int heard = 0;
    } home;
    Messaging::AddListener(Messages::OnQuestAnimStarted, &home, &Listener::Note);
    ComeBackFromBattle();
    Await("the rise", HasDropped);
    EXPECT_GE(home.heard, 1) << "home wasn't there when it began";
}

TEST_F(GoalProgress, AReloadForgetsTheLastPlayersQuests) {
    EnterFrontEnd();
    Tell({QuestOf("a", "1", 1, 5)});
    // Keeps the rise from 1 to 2 waiting when the reload comes. Afterwards 4 counts as a first
    // score, not as a rise from 1 or 2.
    QuestProgressReveals::Delay(2);
    Tell({QuestOf("a", "1", 2, 5)});
    Messaging::Dispatch(Messages::OnReloadGame);
    Tell({QuestOf("a", "1", 4, 5)});
    Wait(4);
    EXPECT_FALSE(HasDropped());
}

TEST_F(GoalProgress, HomeShowsWhatIsNearestToItsEnd) {
    EnterFrontEnd();
    const auto shown = [] { return TextAt("Quests/Bar/Amount"); };
    const auto journey = [](const std::string& id, int score) {
        return QuestOf(id, id, score, 4, Quest::c_fixedJourneyQuestType);
    };
    // Both a and b are half done, so the first stays. The finished one is nearest of all but is
    // passed over.
    Tell({QuestOf("a", "1", 1, 2), QuestOf("b", "2", 2, 4), QuestOf("done", "3", 3, 3)});
    Wait(0.1);
    EXPECT_EQ(shown(), "1/2") << "a tie changes nothing";
    Tell({journey("j", 1), QuestOf("b", "2", 3, 4)});
    Wait(0.1);
    EXPECT_EQ(shown(), "1/4") << "a journey quest gives way only to another one";
    // Here k at 2/4 takes over from j at 1/4, though b at 3/4 is still nearer than both.
    Tell({journey("j", 1), QuestOf("b", "2", 3, 4), journey("k", 2)});
    Wait(0.1);
    EXPECT_EQ(shown(), "2/4");

    // With only a finished quest left, the bar turns to the achievement at 1/3, and a tap on it
    // leads to the achievements.
    AchievementsProvider::Instance()->SetUpdatedAchievements({ChapterOf("towers", 1, 3)}, {});
    Tell({QuestOf("done", "3", 3, 3)});
    Wait(0.1);
    EXPECT_EQ(shown(), "1/3");
    Tap("Quests/Shown");
    Wait(1.5);
    EXPECT_EQ(Shown(), "QuestsScreen");
    EXPECT_TRUE(Find("Achievements/Items"));
}

TEST_F(GoalProgress, ARewardToChooseIsACardOrASecret) {
    EnterFrontEnd();
    ChoosableQuestReward& reward =
        *CopyOf("frontend/quests/choosable_reward", &At("HomeScreen/Content")).GetComponent<ChoosableQuestReward>();
    reward.ShowUnit("hRanger", 3);
    Wait(0.1);
    EXPECT_EQ(TextAt("choosable_reward/Count"), "x3");
    reward.TogglePulseTweener(true);
    reward.RunClaimAnim();
    Wait(1);
    reward.ShowMystery();
    Wait(0.1);
    EXPECT_TRUE(Find("choosable_reward/Secret") && !Find("choosable_reward/Count"));
}

}  // namespace
