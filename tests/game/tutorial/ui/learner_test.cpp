#include "tests/game/tutorial/ui/learner.h"
#include "engine/base/work_done.h"
#include "game/core/messages/application_messages.h"
#include "game/core/text/languages.h"
#include "game/match/flow/game_manager.h"
#include "game/tutorial/model/tutorial_messages.h"
#include "game/tutorial/ui/looks/button_highlight.h"
#include "game/ui/skin/label_faults.h"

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
    const auto isPointedAt = [] { return engine::Scenes::FindFirst<FTUE_ButtonHighlight>() != nullptr; };
    Await("the hand", isPointedAt);
    Wait(3);
    const engine::WorkDone before = engine::WorkDone::SoFar();
    Wait(1);
    EXPECT_EQ(engine::WorkDone::Since(before), engine::WorkDone{}) << "the hand moves, and nothing is built anew";

    Restart();
    EnterFrontEnd();
    EXPECT_EQ(Lessons().EarliestIncompleteSet(), "frontend_1-1_comet");

    // Something else has begun it: it begins anew.
    Set("battle_FTUE_1").Steps().front().MarkInProgress();
    Tap("Matchmaking/Views/Battle");
    Await("the second battle", [] { return State() == GameStates::ArenaLoader; });
}

TEST_F(Learner, ComesStraightIntoABattleWhenWhatItNeedsIsLate) {
    for (const char* const late : {"Player_GetDecks", "GetUnitDefinitions", "GetGachaDefinitions", "FTUE_GetProgress",
                                   "Guilds_Get", ".propertySet"}) {
        Stop();
        std::filesystem::remove_all(folder);
        Start();
        Levers().DelayNext(late, 12'000);
        Await("the application", [] { return CorvaneFSM::IsInstanceValid(); });
        bool wasAtHome = false;
        CorvaneFSM::Instance()->OnStateChange() = [&](GameStates, GameStates now) {
            wasAtHome |= now == GameStates::FrontEnd;
        };
        AwaitBattle();
        EXPECT_FALSE(wasAtHome) << late;
    }
}

// There is no front end yet to go back to.
TEST_F(Learner, FindsHomeAndTheLessonsBattleWhenItCantBePreparedAtTheStart) {
    struct Cards : QM::MessageTarget {
        Cards() { QM::Messaging::AddListener(Messages::OnRequestTriggerTutorial, this, &Cards::TakeAway); }
        void TakeAway(const std::string& trigger) {
            if (trigger == "SetupMatch") taken = std::exchange(PlayerManager::Player().EquippedDeck(), {});
        }
        DeckData taken;
    };
    Start();
    {
        Cards cards;
        EnterFrontEnd();
        ASSERT_FALSE(cards.taken.GeneralUnitId().empty());
        PlayerManager::Player().EquippedDeck() = cards.taken;
    }
    Tap("Matchmaking/Views/Battle");
    AwaitBattle();
    EXPECT_FALSE(Set("battle_FTUE_0").IsComplete());
}

TEST_F(Learner, ReadsEachLineWholeInEachLanguage) {
    using enum QM::Language;
    AwaitBattle();
    const float room = engine::RectTransform::Of(*Find("Lessons"))->GetRect().width;
    for (const QM::Language language : {en_GB, de_DE, ja_JP, ru_RU}) {
        QM::Languages::SetCurrentLanguage(language);
        for (TutorialSet* const set : Lessons().Data()->TutorialSets()) {
            for (const TutorialStep& step : set->Steps()) {
                if (PayloadType_Game(step.PayloadType()) != PayloadType_Game::ShowLargeTooltip) continue;
                const std::string& line = step.PayloadData()[0];
                QM::Messaging::Dispatch(Messages::OnFTUE_ShowTooltip_Large, line);
                Wait(0.1);
                EXPECT_LT(engine::RectTransform::Of(*Find("Line/Bubble"))->GetRect().width, 0.8f * room) << line;
                EXPECT_THAT(LabelFaults(), testing::Not(testing::Contains(testing::HasSubstr("Lessons/")))) << line;
            }
        }
    }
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

// Until then it holds the battle's end.
TEST_F(Learner, ALessonThatWasCutOffHoldsNobodyInABattle) {
    AwaitBattle();
    Wait(1);
    EXPECT_THAT(Set("battle_FTUE_0").WhatIsOn().Names(), testing::Contains("held end of the match"));
    QM::Messaging::Dispatch(Messages::OnInterruptFTUE);
    WinBattle();
    Await("the next one", [] {
        GoOn();
        return !GameManager::Instance()->IsInGameplayState() && !GameManager::Instance()->IsInGameFinishedState();
    });
    EXPECT_FALSE(Set("battle_FTUE_0").IsComplete());
}

// A won battle is recorded and paid once, whatever happens to the request.
TEST_F(Learner, GetsOneCometForABattleWhateverBecomesOfItsSave) {
    const auto loseAnswers = [](server::Levers& server) {
        for (int times = 0; times < 2; ++times) server.LoseNextAnswer("FTUE_SetProgress");
    };
    const struct {
        const char* name;
        void (*arrange)(server::Levers&);
        bool reloads = false;
    } mishaps[] = {
        {"refused twice",
         [](server::Levers& server) {
             for (int times = 0; times < 2; ++times) server.FailNext("FTUE_SetProgress", "BUSY");
         }},
        {"late", [](server::Levers& server) { server.DelayNext("FTUE_SetProgress", 3000); }},
        {"answers lost", loseAnswers},
        {"reloaded before an answer", loseAnswers, true},
    };
    for (const auto& [name, arrange, reloads] : mishaps) {
        SCOPED_TRACE(name);
        AwaitBattle();
        arrange(Levers());
        FightToTheEnd();
        if (reloads) QM::Messaging::Dispatch(Messages::OnRequestReloadGame, "test");
        Await("the record", [&] { return !TutorialProgress::Get().IsSavePending(); });
        Await("home", [] {
            GoOn();
            return State() == GameStates::FrontEnd && IsUncovered();
        });
        Await("the comet", [] {
            GoOn();
            const PlayerInventory* const inventory = std::as_const(PlayerManager::Player()).Inventory();
            return inventory && std::ranges::count_if(inventory->matchWinGachaBoxList, [](const auto& slot) {
                                    return slot && !slot->gachaBoxType.empty();
                                }) == 1;
        });
        EXPECT_TRUE(Set("battle_FTUE_0").IsComplete());
        EXPECT_EQ(PlayerManager::Player().RankPoints(), 20);
        EXPECT_EQ(RequestsSeen("FTUE_GetProgress"), reloads ? 2 : 1);
        Stop();
        std::filesystem::remove_all(folder);
    }
}

TEST_F(Learner, IsToldOnceWhyAWonBattleDoesntEndWhileTheServersDiskIsFull) {
    AwaitBattle();
    for (int times = 0; times < 3; ++times) Levers().FailNext("FTUE_SetProgress", "SERVER_ERROR");
    // Of another lesson, for which nobody waits. The battle's comes after it.
    constexpr int c_unknownToServer = 99;
    Lessons().Data()->DataStore()->OnSetComplete(c_unknownToServer, {});
    Await("the first attempt", [this] { return RequestsSeen("FTUE_SetProgress") == 1; });
    Wait(1);
    EXPECT_EQ(DialogName(), "");
    WinBattle();
    Await("the reason",
          [] { return DialogText().find(QM::Text::Get("STR_DIALOG_NOT_SAVED_BODY")) != std::string::npos; });
    Tap("DLG_General/First");
    Await("both saves", [this] { return RequestsSeen("FTUE_SetProgress") == 5; });
    EXPECT_EQ(DialogName(), "");
    EnterFrontEnd();
    EXPECT_TRUE(Set("battle_FTUE_0").IsComplete());
}

TEST_F(Learner, EndsTheTrainingOnAServerThatKnowsFewerLessons) {
    constexpr int c_newLesson = 13;
    const auto gold = [] { return PlayerManager::Player().GetCurrencyCount(CurrencyType::softCurrency); };
    Start();
    Levers().ChangeData("tutorial", [](services::Json& tutorial) {
        services::Json known = services::Json::Array();
        for (const services::Json& set : tutorial["sets"].Items()) {
            if (set["id"].AsInt() != c_newLesson) known.Add(set);
        }
        tutorial["sets"] = known;
    });
    AwaitBattle();
    const std::int64_t before = gold();
    for (TutorialSet* const set : Lessons().Data()->TutorialSets()) set->MarkComplete(false);
    Await("the record", [] { return !TutorialProgress::Get().IsSavePending(); });
    EXPECT_EQ(gold(), before + 200);
    Restart();
    EnterFrontEnd();
    EXPECT_TRUE(Lessons().IsLastSetComplete());
}

}  // namespace
