/*
 * Runs the client's quests, achievements and daily gifts against a test server and checks that
 * both sides agree in the end. The fixture signs a player in, counts the quest messages and offers
 * Win and ExpectWhatTheServerHas as the usual first and last step. In between, levers lose, delay
 * or refuse single requests, or move the server's clock, and RunFor or RunUntil gives the client
 * time to recover. The later tests do this for reports, claims, rerolls and gifts, where a
 * repeated request must neither pay twice nor be forgotten.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/frontend/shell/ui_scene.h"
#include "game/match/surroundings/match_requests.h"
#include "game/meta/progression/model/track/rewards.h"
#include "game/meta/quests/model/achievements/achievement_claims.h"
#include "game/meta/quests/model/achievements/achievements_provider.h"
#include "game/meta/quests/model/gifts/daily_login_rewards_provider.h"
#include "game/meta/quests/model/messages.h"
#include "game/meta/quests/model/quests/quest_claims.h"
#include "game/meta/quests/model/quests/quest_requests.h"
#include "game/meta/quests/model/quests/quests_provider.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"
#include "game/player/model/player_requests.h"
#include "tests/game/client/online/test_client.h"

namespace {

using services::Json;

constexpr const char* c_fetch = "Quests_GetDailyQuests";
constexpr const char* c_report = "Quests_SignalProgress";

class QuestsOfPlayer : public testing::Test, public TestClient {
protected:
    // The listener is added after SignIn, so quests announced during the sign-in are not counted
    // in timesTold.
    QuestsOfPlayer() {
        SignIn();
        Messaging::AddListener(Messages::OnDailyQuestsReceived, this, &QuestsOfPlayer::OnDailyQuestsReceived);
    }
    void OnDailyQuestsReceived(const std::vector<Quest>& quests) {
        ++timesTold;
        last = quests;
    }

    static engine::Ref<QuestsProvider> Provider() { return QuestsProvider::Instance(); }
    // As far as the server can tell.
    void Win() {
        // The match is started and loaded by asking the server directly, and only its end goes
        // through the client's own tracker. That way the client handles the last answer as it
        // would after a real battle. The second that follows leaves time for it to arrive.
        const Json match = Ask("Matchmaking_StartBotMatch", R"({"type": 1})").ScriptData()["botData"];
        Ask("Matchmaking_OnMatchLoaded", Json::Object({{"matchId", match["botMatchSessionId"]}}).ToText());
        GSRequestTracker::Send(Matchmaking_EndBotMatchRequest(0, 3, 0));
        RunFor(1);
    }
    std::size_t Sent(const char* key) { return RequestsSeen(key).size(); }

    static PlayerData& Me() { return PlayerManager::Player(); }
    static std::int64_t Gold() { return Me().GetCurrencyCount(CurrencyType::softCurrency); }
    static std::int64_t Gems() { return Me().GetCurrencyCount(CurrencyType::hardCurrency); }
    // Fetches balances and quests from the server and compares them with what the client holds,
    // quest by quest in the same order. The sizes are asserted first because the loop uses the
    // server's count to index the client's list. A failed assertion ends this helper but not the
    // test that called it.
    void ExpectWhatTheServerHas() {
        const Json balances =
            Ask(services::BackendClient::Current(), services::BackendRequest::AccountDetails()).body["currencies"];
        EXPECT_EQ(Gold(), balances["softCurrency"].AsInt());
        EXPECT_EQ(Gems(), balances["hardCurrency"].AsInt());
        const Json quests = Ask(c_fetch).ScriptData()["quests"];
        ASSERT_EQ(Provider()->GetQuests().size(), quests.Size());
        for (std::size_t place = 0; place < quests.Size(); ++place) {
            const Quest& quest = Provider()->GetQuests()[place];
            EXPECT_EQ(quest.questId, quests.At(place)["questId"].AsString());
            EXPECT_EQ(quest.currentScore, quests.At(place)["currentScore"].AsInt()) << quest.questId;
        }
    }
    // Answering one dialog may bring up the next, hence the second of waiting in each round.
    void CloseDialogs() {
        while (HasDialog()) {
            AnswerDialog({});
            RunFor(1);
        }
    }

    int timesTold = 0;
    std::vector<Quest> last;
};

TEST_F(QuestsOfPlayer, ComeWithTheSignInAndWithOtherAnswers) {
    ASSERT_EQ(Provider()->CurrentDailyQuests().size(), 3u);
    EXPECT_GT(Provider()->RerollTime(), 0);
    EXPECT_EQ(Provider()->CurrentCycledCometDetail().cometType, "shopComet1");
    Win();
    ASSERT_EQ(timesTold, 1) << "the battle's answer has them";
    EXPECT_TRUE(last.front().IsReadyToClaim());
    EXPECT_EQ(Provider()->GetClaimableDailyQuestCount(), 1);
    EXPECT_EQ(last.front().LocalizedTitle(), "First victory");
}

TEST_F(QuestsOfPlayer, AreFoundBySlotAndCountedByKind) {
    // All quests made here have a target of 4, so a score of 2 is half way and 4 or more is
    // complete.
    const auto quest = [](const char* id, const char* slot, const char* type, int score, bool claimed = false) {
        Quest made;
        made.questId = id;
        made.slot = slot;
        made.type = type;
        made.currentScore = score;
        made.targetScore = 4;
        made.claimed = claimed;
        return made;
    };
    const Quest first = quest("first", "daily1", "fixed_ftue", 2), second = quest("second", "daily2", "fixed_ftue", 2);
    Provider()->SetUpdatedQuests({first, second}, false);
    EXPECT_FALSE(Provider()->HasCompletedOneFTUEQuest());
    EXPECT_EQ(Provider()->GetClosestToCompletionDailyQuest(), second) << "of two alike the later one";
    EXPECT_EQ(Provider()->GetQuest("first", "daily2"), second) << "the slot decides";
    EXPECT_EQ(Provider()->GetQuest("second", "nowhere"), first);
    EXPECT_FALSE(Provider()->MarkQuestAsClaimed("first", "daily1")) << "it is not complete";

    // The pushed entry names a quest "old" but lands on the one in slot daily1, whose score rises
    // from 2 to 4 and which can now be marked as claimed. The entry for slot x has neither an id
    // nor a score and fits no quest; it must not disturb the other.
    Levers().Push(
        Session().UserId(), "questsUpdated",
        Json::Parse(R"({"quests": [{"questId": "old", "slot": "daily1", "score": 4}, {"slot": "x"}]})").value());
    RunFor(0.5);
    EXPECT_TRUE(Provider()->MarkQuestAsClaimed("first", "daily1"));
    EXPECT_TRUE(Provider()->HasCompletedOneFTUEQuest());
    // Worked through with the target of 4: a and b are the claimable daily ones, b with 9 points
    // beyond its target, and d is the claimable journey quest. Unclaimed are a, b, d and e, which
    // makes 4, and c is the one claimed. No daily quest is unfinished, so none is closest to
    // completion.
    Provider()->SetUpdatedQuests({quest("a", "daily1", "fixed_ftue", 4), quest("b", "daily2", "daily", 9),
                                  quest("c", "daily3", "daily", 4, true), quest("d", "journey1", "fixed_journey", 4),
                                  quest("e", "overall", "fixed_overall", 4)},
                                 false);
    EXPECT_EQ(Provider()->GetClaimableDailyQuestCount(), 2);
    EXPECT_EQ(Provider()->GetClaimableJourneyQuestCount(), 1);
    EXPECT_EQ(Provider()->GetUnclaimedQuestCount(), 4);
    EXPECT_EQ(Provider()->GetClaimedDailyQuestCount(), 1);
    EXPECT_FALSE(Provider()->GetClosestToCompletionDailyQuest());
}

TEST_F(QuestsOfPlayer, WhatOnlyDevelopersAndSupportNeedWorksToo) {
    AchievementsProvider::Instance()->Dev_ToggleCompleteAll(true);
    RunFor(1);
    EXPECT_EQ(AchievementsProvider::Instance()->GetClaimableRewardsCount(), 5) << "the other chapters are locked";
    DailyLoginRewardsProvider::Instance()->ShowFailureCodeMsgToPlayer("E17");
    RunFor(1);
    ASSERT_TRUE(ShownDialog<DialogDefinition_Info>());
    // The code has to be the very end of the text, after a space, whatever the message before it
    // says.
    EXPECT_TRUE(ShownDialog<DialogDefinition_Info>()->BodyStringID.ends_with(" E17"));
}

TEST_F(QuestsOfPlayer, AreFetchedOnceAndThenWithGrowingPauses) {
    // Lets the traffic of the sign-in die down, so that the count taken next is a steady base.
    RunFor(5);
    const std::size_t before = Sent(c_fetch);
    for (const char* page : {"once", "twice"}) {
        Messaging::Dispatch(Messages::OnEnterQuestsScreen);
        RunFor(1);
        // The same count is expected in both rounds: the first visit sends a fetch, and the
        // second, a second later, sends none.
        EXPECT_EQ(Sent(c_fetch), before + 1) << page;
    }
    RunFor(5);
    // Four refusals keep the client retrying. With tries after 0, 2, 6 and 14 s the pauses double
    // from 2 to 4 to 8 s, so about three tries fall into the 12 s below and the limit of 5 leaves
    // some room.
    for (int failures = 0; failures < 4; ++failures) Levers().FailNext(c_fetch, "NOT_NOW");
    Levers().MoveClock(24 * 60 * 60 * 1000);                // past midnight
    GSRequestTracker::Send(Player_ValidateLevelRequest());  // any answer tells the time
    RunFor(12);
    EXPECT_LE(Sent(c_fetch), before + 1 + 5) << "at once, and after 2, 6 and 14 s";
    // Still the old time, as the refusals aren't used up yet. It moves on only when a fetch
    // succeeds, which is what the next line waits for; after that no more may be sent.
    const std::int64_t yesterday = Provider()->RerollTime();
    ASSERT_TRUE(RunUntil([&] { return Provider()->RerollTime() > yesterday; }, 60));
    const std::size_t after = Sent(c_fetch);
    RunFor(10);
    EXPECT_EQ(Sent(c_fetch), after);
}

// Whoever forces a fetch doesn't know what became of a claim: the page would go on showing the old quest.
TEST_F(QuestsOfPlayer, AForcedFetchIsSentUntilItIsAnswered) {
    RunFor(5);
    const std::size_t before = Sent(c_fetch);
    Levers().FailNext(c_fetch, "SERVER_ERROR");
    Provider()->ForceRequestDailyQuests();
    RunFor(10);
    // The refused fetch and its repetition, and no third one once an answer has come.
    EXPECT_EQ(Sent(c_fetch), before + 2);

    // The next journey quest comes with a level, also while another answer is awaited.
    Levers().DelayNext(c_fetch, 1000);
    Provider()->ForceRequestDailyQuests();
    RunFor(0.2);
    // Arrives 0.2 s into a fetch that takes at least 1 s. That answer may be too old to hold the
    // new quest, so another fetch has to follow: 2 from before, the delayed one and this one make
    // 4.
    Messaging::Dispatch(Messages::OnPlayerLeveledUp);
    RunFor(5);
    EXPECT_EQ(Sent(c_fetch), before + 4);
}

TEST_F(QuestsOfPlayer, AreForgottenWhenTheAccountIsSwapped) {
    ASSERT_FALSE(Provider()->GetQuests().empty());
    Messaging::Dispatch(Messages::OnAccountSwapped);
    EXPECT_TRUE(Provider()->GetQuests().empty());
}

TEST_F(QuestsOfPlayer, TheNextPlayerGetsTheirOwnAlsoWhenTheReloadComesLate) {
    Win();
    // Leaves a report without an answer, which the client would normally send again. It is still
    // open when the first player logs out.
    Levers().LoseNextRequest(c_report);
    Provider()->SignalQuestProgress({{"abilityUsed", {{"generalBrugnarr", 3}}}});
    const std::string first = Session().UserId();
    Session().LogOut();
    RunFor(1);  // the screen fades
    Messaging::Dispatch(Messages::OnRequestReloadGame, "settings_logout");
    Frame();
    SignIn();
    ASSERT_NE(Session().UserId(), first);
    // The first player's victory had made one claimable; the new player has won nothing yet.
    EXPECT_EQ(Provider()->GetClaimableDailyQuestCount(), 0);
    ExpectWhatTheServerHas();
    // Long enough for a repetition. The one report counted is the first player's; a second would
    // have been sent in the name of the next.
    RunFor(10);
    EXPECT_EQ(Sent(c_report), 1u) << "what the first one did counts for nobody else";
}

TEST_F(QuestsOfPlayer, NobodySeesWhatAnotherPlayerHasWhileHisOwnIsStillAwaited) {
    // Pairs each fetch with a check of whether its data is there. The lambdas capture nothing, so
    // they convert to plain function pointers.
    const std::pair<const char*, bool (*)()> known[] = {
        {"DailyLoginRewards_GetRewardData", [] { return DailyLoginRewardsProvider::Instance()->HasValidData(); }},
        {"Player_GetAchievements", [] { return AchievementsProvider::Instance()->PlayerAchievementData() != nullptr; }},
        {"Player_GetRovorodRewardProgress", [] { return RovorodRewardsProgressProvider::Instance()->IsReady(); }}};
    for (const auto& [fetch, isKnown] : known) {
        SCOPED_TRACE(fetch);
        // The player who leaves must have the data first, or its absence later would prove
        // nothing.
        ASSERT_TRUE(RunUntil(isKnown));
        Session().LogOut();
        Messaging::Dispatch(Messages::OnRequestReloadGame, "settings_logout");
        Frame();
        // Set after the reload, so that it hits the next player's fetch. With 5 s of delay that
        // answer is still on its way when the check runs.
        Levers().DelayNext(fetch, 5000);
        SignIn();
        EXPECT_FALSE(isKnown());
    }
}

// What is asked for before the reload is asked for the player who leaves.
TEST_F(QuestsOfPlayer, ASwapOfAccountsBringsTheOtherPlayersAchievements) {
    const auto achievements = AchievementsProvider::Instance();
    Levers().DelayNext("Player_GetAchievements", 500);
    Messaging::Dispatch(Messages::OnAccountSwapped);
    ASSERT_TRUE(RunUntil([&] { return !reloads.empty(); }));
    // Emptied by hand after the reload was asked for, so tiers seen below must come from an answer
    // that arrived later.
    achievements->SetUpdatedAchievements({}, {});
    EXPECT_TRUE(RunUntil([&] { return !achievements->AchievementTiers().empty(); }));
}

// --- Whatever is lost on the way: each is paid once, granted once, and in the end the client has what the server has.

struct Loss {
    const char* name;
    // A pointer to the lever, so that a loop can run the same steps with either kind of loss.
    void (server::Levers::*lose)(std::string key);
};
// The two differ in what the server did. Without the request nothing has happened there; without
// the answer it has done everything, and only the client doesn't know.
constexpr Loss c_losses[] = {{"the request", &server::Levers::LoseNextRequest},
                             {"the answer", &server::Levers::LoseNextAnswer}};

TEST_F(QuestsOfPlayer, ABattleCountsOnceWhateverIsLost) {
    // Asks the server for its total instead of reading the client's, since the question is how
    // often a report was counted.
    const auto abilities = [&] {
        const Json answer = Ask("Player_GetAchievements").ScriptData();
        return answer["playerAchievementData"]["achievementProgress"]["abilities300"]["currentScore"].AsInt();
    };
    const QuestsProvider::ProgressMappings three{{"abilityUsed", {{"generalBrugnarr", 3}}}};
    // Grows along with the reports: 3 and 6 in the loop, 12 and 18 after the two pairs of battles,
    // and 21 at the end.
    int expected = 0;
    for (const Loss& loss : c_losses) {
        SCOPED_TRACE(loss.name);
        Win();
        (Levers().*loss.lose)(c_report);
        Provider()->SignalQuestProgress(three);
        // Time for the repetition. If the server counted a report again after a lost answer, the
        // total would rise by 6 instead of 3.
        RunFor(20);
        EXPECT_EQ(abilities(), expected += 3);
    }
    Win();
    // One attempt loses its answer and one is refused, while a second battle is reported on top.
    // Both must still count exactly once, 3 + 3.
    Levers().LoseNextAnswer(c_report);
    Levers().FailNext(c_report, "SERVER_ERROR");
    Provider()->SignalQuestProgress(three);
    Win();
    Provider()->SignalQuestProgress(three);  // the first one still waits for its answer
    RunFor(30);
    EXPECT_EQ(abilities(), expected += 6);

    // One that the server can't take holds back no other.
    const std::size_t before = Sent(c_report);
    Win();
    Levers().FailNext(c_report, "SERVER_ERROR");
    Provider()->SignalQuestProgress(three);
    Win();
    Provider()->SignalQuestProgress(three);
    RunFor(10);
    const std::vector<Json> reports = RequestsSeen(c_report);
    // Three reports for two battles: the refused one, the other battle's and the repetition. The
    // size is asserted before the list is indexed.
    ASSERT_EQ(reports.size(), before + 3);
    // The second one sent has the higher id, so it is the other battle's report, which went out
    // ahead of the repetition.
    EXPECT_LT(reports[before]["reportId"].AsInt(), reports[before + 1]["reportId"].AsInt());
    EXPECT_EQ(abilities(), expected += 6);

    Win();
    // Keeps a fetch open for 2 s. The report signalled meanwhile has not reached the total after 1
    // s but has after 5.
    Levers().DelayNext(c_fetch, 2000);
    Provider()->RequestDailyQuests();
    Provider()->SignalQuestProgress(three);
    RunFor(1);
    EXPECT_EQ(abilities(), expected) << "it waits for the other answer";
    RunFor(4);
    EXPECT_EQ(abilities(), expected + 3);
}

TEST_F(QuestsOfPlayer, AreClaimedOnceWhateverIsLost) {
    Win();
    const Quest quest = Provider()->GetQuest("ftueWin").value();
    const std::int64_t gold = Gold();
    // Starts a claim, tries a second one for the same quest while the first is open, which must be
    // turned down, and returns what the callback was told. The optional keeps "not told yet" apart
    // from "told that it failed".
    const auto claim = [&] {
        std::optional<bool> told;
        EXPECT_TRUE(QuestClaimProvider::Instance()->StartClaim(quest.questId, quest.slot, -1, true, true,
                                                               [&](bool success) { told = success; }));
        EXPECT_FALSE(QuestClaimProvider::Instance()->StartClaim(quest.questId, quest.slot, -1, true, true, {}));
        EXPECT_TRUE(RunUntil([&] { return told.has_value(); }, 60));
        RunFor(1);
        return told.value_or(false);
    };
    Levers().LoseNextRequest("Quests_ClaimCompletedQuest");
    // The server never saw this claim, so it is reported as failed and the quest stays claimable
    // for the next try.
    EXPECT_FALSE(claim());
    EXPECT_EQ(Provider()->GetQuest("ftueWin")->claimed, false);
    Levers().LoseNextAnswer("Quests_ClaimCompletedQuest");
    // Here the server has paid although its answer was lost. The claim must still end as a
    // success, with 50 gold once and not twice.
    EXPECT_TRUE(claim());
    EXPECT_EQ(Gold(), gold + 50);
    EXPECT_FALSE(Provider()->GetQuest("ftueWin")) << "its successor has come";
    ExpectWhatTheServerHas();
}

TEST_F(QuestsOfPlayer, WhoIsKilledInTheMiddleOfAClaimHasItAfterwards) {
    Win();
    const std::int64_t gold = Gold(), gems = Gems();
    const Quest quest = Provider()->GetQuest("ftueWin").value();
    for (const char* claim :
         {"Quests_ClaimCompletedQuest", "Player_ClaimAchievementReward", "DailyLoginRewards_ClaimReward"}) {
        Levers().LoseNextAnswer(claim);
    }
    QuestClaimProvider::Instance()->StartClaim(quest.questId, quest.slot, -1, true, true, {});
    AchievementClaimProvider::Instance()->StartClaim(0, 2, {});
    DailyLoginRewardsProvider::Instance()->ClaimDailyLoginRewards();
    // Lets the three claims reach the server before the restart; their answers are lost, so the
    // client knows nothing of them.
    RunFor(1);
    Restart();
    EXPECT_EQ(Ask("TrackedResponses_GetPending").ScriptData()["trackedResponses"].Size(), 3u) << "shown at home";
    // At least, not exactly: the quest brings 50 gold and the achievement 5 gems, and the daily
    // gift paid with them may add to either.
    EXPECT_GE(Gold(), gold + 50);
    EXPECT_GE(Gems(), gems + 5);
    EXPECT_FALSE(DailyLoginRewardsProvider::Instance()->IsRewardAvailable());
    ExpectWhatTheServerHas();
}

TEST_F(QuestsOfPlayer, ALostRerollIsPaidOnceAndShown) {
    Win();
    const Quest first = Provider()->GetQuest("ftueWin").value();
    QuestClaimProvider::Instance()->StartClaim(first.questId, first.slot, -1, true, true, {});
    RunFor(2);
    for (const Loss& loss : c_losses) {
        SCOPED_TRACE(loss.name);
        const Quest quest = Provider()->CurrentDailyQuests().front();
        const std::int64_t gems = Gems();
        std::optional<bool> told;
        (Levers().*loss.lose)("Quests_Reroll");
        Quests_RerollRequest::SendFor(quest, Quests_RerollRequest::RerollRequestType::HardCurrency,
                                      [&](bool success) { told = success; });
        RunFor(20);
        // False in both rounds, even when the server has carried out the reroll. The callback
        // therefore doesn't say whether gems were spent; the comparisons below do.
        EXPECT_EQ(told, false);
        // After a lost request the gems and the quest are as before. After a lost answer 5 gems
        // are gone, once, and another quest stands in its place.
        const bool wasCarriedOut = loss.lose == &server::Levers::LoseNextAnswer;
        EXPECT_EQ(Gems(), gems - (wasCarriedOut ? 5 : 0));
        EXPECT_EQ(Provider()->CurrentDailyQuests().front() == quest, !wasCarriedOut);
        ExpectWhatTheServerHas();
    }
}

TEST_F(QuestsOfPlayer, AnAchievementIsClaimedOnceAndItsRisesAreTold) {
    const auto achievements = AchievementsProvider::Instance();
    ASSERT_EQ(achievements->AchievementTiers().size(), 8u);
    Win();
    EXPECT_EQ(achievements->AchievementTiers()[0].achievements[0].currentScore, 1) << "the push has told it";
    const int claimable = achievements->GetClaimableRewardsCount();
    EXPECT_GT(claimable, 0);
    const std::int64_t gems = Gems();
    const auto claim = [&] {
        std::optional<bool> told;
        // The two numbers are the places of the tier and of the achievement within it, as the
        // check of achievements[2] in tier 0 below shows.
        AchievementClaimProvider::Instance()->StartClaim(0, 2, [&](bool success) { told = success; });
        EXPECT_TRUE(RunUntil([&] { return told.has_value(); }, 60));
        RunFor(1);
        return told.value_or(false);
    };
    Levers().LoseNextRequest("Player_ClaimAchievementReward");
    EXPECT_FALSE(claim());
    Levers().LoseNextAnswer("Player_ClaimAchievementReward");
    EXPECT_TRUE(claim());
    EXPECT_EQ(Gems(), gems + 5);
    // One less after two attempts, because the first never reached the server.
    EXPECT_EQ(achievements->GetClaimableRewardsCount(), claimable - 1);
    EXPECT_TRUE(achievements->AchievementTiers()[0].achievements[2].claimed);
    ExpectWhatTheServerHas();
}

TEST_F(QuestsOfPlayer, TheGiftOfTheDayComesOnceWhateverIsLost) {
    const auto gifts = DailyLoginRewardsProvider::Instance();
    constexpr const char* c_claim = "DailyLoginRewards_ClaimReward";
    // Moves the clock, then sends a request so that the client hears of the new time, and waits
    // until the next gift is offered. The assertion ends only this lambda.
    const auto nextDays = [&](int days) {
        Levers().MoveClock(days * 24 * 60 * 60 * 1000LL);
        GSRequestTracker::Send(Quests_GetDailyQuestsRequest());  // any answer tells the time
        ASSERT_TRUE(RunUntil([&] { return gifts->IsRewardAvailable(); }, 60)) << "midnight brings a new one";
    };
    ASSERT_TRUE(gifts->IsRewardAvailable());
    Levers().LoseNextRequest(c_claim);
    gifts->ClaimDailyLoginRewards();
    RunFor(20);
    // Nothing was given, so nothing may be kept for showing, and the gift has to remain on offer.
    EXPECT_FALSE(Me().CachedDailyLoginRewards_ActiveReward);
    EXPECT_TRUE(gifts->IsRewardAvailable());
    CloseDialogs();

    // One round with a lost answer and one without: both must end with the gift kept for showing
    // and no longer on offer.
    for (const bool losesAnswer : {true, false}) {
        if (losesAnswer) Levers().LoseNextAnswer(c_claim);
        gifts->ClaimDailyLoginRewards();
        RunFor(20);
        ASSERT_TRUE(Me().CachedDailyLoginRewards_ActiveReward);
        EXPECT_FALSE(gifts->IsRewardAvailable());
        // Its answer tells balances that hold the gift already.
        Quests_RerollRequest::SendFor(Provider()->CurrentDailyQuests().front(),
                                      Quests_RerollRequest::RerollRequestType::HardCurrency,
                                      [](bool success) { EXPECT_TRUE(success); });
        RunFor(1);
        // The gift is shown only after those balances have come in. If showing it added the gift
        // once more, the client would have more than the server.
        FrontEndUIScene::ShowDailyLoginRewards();
        ExpectWhatTheServerHas();
        nextDays(1);
    }
    EXPECT_EQ(gifts->RewardsStreak(), 2);

    // The gifts were claimed on days 0 and 1 and the loop has moved on to day 2. Two more days
    // make it day 4, so days 2 and 3 were missed and the streak of 2 has to be paid for.
    nextDays(2);
    const std::int64_t gems = Gems();
    Levers().LoseNextAnswer("DailyLoginRewards_PayForRestore");
    gifts->PayForStreak();
    RunFor(20);
    EXPECT_LT(Gems(), gems) << "it was paid";
    // The lost answer is made good without bothering the player with a message.
    EXPECT_FALSE(HasDialog());
    gifts->ClaimDailyLoginRewards();
    RunFor(5);
    // The payment has kept the 2, and the claim of this day makes it 3.
    EXPECT_EQ(gifts->RewardsStreak(), 3);
    FrontEndUIScene::ShowDailyLoginRewards();
    ExpectWhatTheServerHas();
}

}  // namespace
