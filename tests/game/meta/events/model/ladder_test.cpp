/*
 * Checks the battle ladder from its bare numbers up to the claiming of its rewards. The first
 * tests need no client: they build BattleLadderConfig from JSON and put BattleLadderEventProgress
 * on top of it. LadderClaims then signs in a client, enters an event and lets
 * BattleLadderClaimProvider claim what the entry has reached. Claims start by looking at an entry
 * or by giving it up, and their results are read after RunFor has let the answers come in.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/events/model/data/timed_events_provider.h"
#include "game/meta/events/model/event_messages.h"
#include "game/meta/events/model/ladder/battle_ladder_claims.h"
#include "game/ui/input/pointer_input_module.h"
#include "tests/game/client/online/test_client.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// The result of TryReadRecord is dereferenced unasked, so the text must be one that can be read as
// a ladder, however odd its numbers are.
BattleLadderConfig LadderOf(const char* json) {
    return *TryReadRecord<BattleLadderConfig>(ParseJson(json));
}

// Cards at the third win, a comet at the fifth.
BattleLadderConfig Ladder() {
    // Places in the list count from 0: the empty lists hold the places of wins without a reward,
    // so the third win is at index 2.
    return LadderOf(R"({"maxWins": 5, "lives": 3,
        "purchaseLives": [{"currencyType": "hardCurrency", "cost": 10}, {"currencyType": "hardCurrency", "cost": 20}],
        "rewards": [[], [], [{"unitId": "uLancer", "amountToGive": 8}], [], [{"instantGachaBoxId": "EventComet"}]]})");
}

}  // namespace

TEST(BattleLadder, ShowsWhatIsNewAndWhatComesNext) {
    auto way = BattleLadderEventProgress::CreateDefaultFromConfig(Ladder());
    EXPECT_FALSE(way.HasPendingRewards());
    way.UpdateWithNewState({.wins = 1});
    EXPECT_TRUE(way.HasPendingWinReveal(2)) << "the rungs without a reward lead up to it";
    // A rung with nothing on it must still be claimed in its turn, so the claim at hand is rung 0
    // with an empty list.
    EXPECT_EQ(way.HasPendingRewards()->nextLadderIdxToClaim, 0);
    EXPECT_THAT(way.HasPendingRewards()->rewards, IsEmpty());
    way.SetSeenWinReveal(0);
    EXPECT_FALSE(way.HasPendingWinReveal(2));

    // Progress built from a state takes its wins and losses as already seen. Only what comes later
    // through UpdateWithNewState is there to be revealed.
    const BattleLadderEventProgress seen(Ladder(), {.wins = 2, .losses = 1});
    EXPECT_FALSE(seen.HasPendingWinReveal(1) || seen.HasPendingWinReveal(2) || seen.HasPendingStrikeReveal(0));

    EXPECT_THAT(Ladder().GetNextRewards(0).rewards, SizeIs(1));
    // Seen from 0, the next reward is the one at index 2, with the comet still behind it. From 3
    // it is the comet at index 4, the last. From 5 nothing follows.
    EXPECT_FALSE(Ladder().GetNextRewards(0).isLastReward);
    EXPECT_TRUE(Ladder().GetNextRewards(3).isLastReward);
    EXPECT_THAT(Ladder().GetNextRewards(5).rewards, IsEmpty());
}

TEST(BattleLadder, BoughtLivesKeepAnEntryInPlay) {
    // Three lives and one bought make four, so three losses leave one.
    const BattleLadderEventProgress bought(Ladder(), {.wins = 1, .losses = 3, .purchasedLives = 1});
    EXPECT_TRUE(bought.IsInPlay());
    // A bought life takes a strike away: 3 - 1 = 2 are shown, at 0 and 1.
    EXPECT_TRUE(bought.IsStruck(1));
    EXPECT_FALSE(bought.IsStruck(2));
    EXPECT_FALSE(BattleLadderEventProgress(Ladder(), {.losses = 3}).IsInPlay());
    EXPECT_EQ(Ladder().GetLifePrice(0)->cost, 10);
    // Only two prices are listed; any later purchase costs as much as the last of them.
    EXPECT_EQ(Ladder().GetLifePrice(4)->cost, 20);
}

TEST(BattleLadder, WhatMakesNoSenseIsNotThere) {
    for (const char* const ladder : {R"({"maxWins": 1000000000, "lives": 3, "rewards": [[]]})", R"({"maxWins": 0})",
                                     R"({"maxWins": -5, "rewards": [[], []], "purchaseLives": [{"cost": -3}]})"}) {
        SCOPED_TRACE(ladder);
        const BattleLadderConfig config = LadderOf(ladder);
        // Counts far too high and below zero go in both ways, through the constructor and through
        // an update, as each must cope with them.
        BattleLadderEventProgress way(config, {.wins = 2'000'000'000, .losses = -7});
        way.UpdateWithNewState({.wins = -4, .purchasedLives = 2'000'000'000});
        EXPECT_FALSE(way.HasPendingRewards());
        EXPECT_FALSE(way.HasPendingWinReveal(0));
        EXPECT_FALSE(way.IsStruck(0));
        EXPECT_THAT(config.GetFinalRewards(), IsEmpty());
        EXPECT_FALSE(config.GetLifePrice(-1));
    }
}

namespace {

// A player who has entered an event and looks at it.
class LadderClaims : public testing::Test, public TestClient {
protected:
    // The first RunFor lets the events arrive, as the choice is made from those running. An event
    // whose ladder ends in a chest is taken, since the last two tests need one, and it is entered
    // without naming a currency.
    LadderClaims() {
        SignIn();
        Messaging::AddListener(Messages::OnTimedEventsBattleLadderRewardsClaimed, this, &LadderClaims::OnClaimed);
        RunFor(2);
        for (const TimedEventInstancePtr& event : TimedEventsDataStore::Instance()->RunningEvents()) {
            if (event->HasFinalGachaInLadder()) m_event = event;
        }
        TimedEventsProvider::Instance()->RequestEnrollmentInEventInstance(m_event->EventInstanceID, std::nullopt);
        RunFor(1);
    }

    // Each win is a request of its own and gets time to be answered before the next is sent.
    void Win(int times) {
        for (int i = 0; i < times; ++i) {
            GSRequestTracker::Send(TimedEvents_DEV_FakeBattleLadderRequest(m_event->EventInstanceID, true));
            RunFor(0.3);
        }
    }
    void Look(double seconds) {
        Claims().SetVisibleRecord(m_event->GetPrimaryActiveEntry());
        RunFor(seconds);
    }
    std::size_t TimesAsked() { return RequestsSeen("Events_ClaimReward").size(); }
    // Asks for the most recent entry, not the active one, so that it still works once the entry is
    // finalized.
    const BattleLadderEventProgress& Way() const { return *m_event->GetMostRecentEntry()->BattleLadderProgression; }
    static BattleLadderClaimProvider& Claims() { return *BattleLadderClaimProvider::Instance(); }

    TimedEventInstancePtr m_event;
    std::vector<int> claimed;
    int failures = 0;

private:
    void OnClaimed(int rung, const std::vector<RewardItem>& /*rewards*/, bool /*force*/) {
        // The message comes after a failed claim as well. Whether the rung is marked as claimed by
        // then tells the two apart.
        Way().IsClaimed(rung) ? claimed.push_back(rung) : void(++failures);
    }
};

}  // namespace

// Whoever gives one up and looks at another loses nothing, and ends only the one that was given up.
TEST_F(LadderClaims, AnEntryThatWasGivenUpIsClaimedBeforeItEndsWhateverIsLookedAt) {
    const PlayerEventRecordPtr givenUp = m_event->GetPrimaryActiveEntry();
    Win(3);
    for (const TimedEventInstancePtr& event : TimedEventsDataStore::Instance()->RunningEvents()) {
        // From here on m_event is another event, and the given-up entry is reached through givenUp
        // alone.
        if (event != givenUp->LinkedInstance) m_event = event;
    }
    TimedEventsProvider::Instance()->RequestEnrollmentInEventInstance(m_event->EventInstanceID, std::nullopt);
    RunFor(1);
    Levers().DelayNext("Events_ClaimReward", 1000);
    Claims().FinalizeWhenClaimed(givenUp);
    RunFor(0.3);
    Look(4);
    // Four seconds pass with the other entry in view, and the given-up one is still not ended.
    // Only when nothing is looked at are its three rungs all claimed and the entry finalized.
    EXPECT_FALSE(givenUp->IsFinalized);
    Claims().SetVisibleRecord(nullptr);
    RunFor(4);
    EXPECT_EQ(givenUp->BattleLadderProgression->ClaimedRewards().size(), 3u);
    EXPECT_TRUE(givenUp->IsFinalized);
    EXPECT_TRUE(m_event->GetHasActiveEntry());
}

TEST_F(LadderClaims, AllThatIsReachedIsClaimedOneAfterTheOther) {
    Win(3);
    // Holds the first claim back, so that it is still under way when the view is closed and opened
    // again.
    Levers().DelayNext("Events_ClaimReward", 1000);
    Look(0.3);
    EXPECT_TRUE(PointerInputModule_QM::ShouldRestrictToTag());
    // Out and in again during the claim.
    Claims().SetVisibleRecord(nullptr);
    // Leaving lifts the limit on input at once, even with the answer still to come.
    EXPECT_FALSE(PointerInputModule_QM::ShouldRestrictToTag());
    RunFor(0.2);
    Look(4);
    EXPECT_THAT(claimed, ElementsAre(0, 1, 2));
    // Three rungs and three requests: coming back did not ask a second time for the claim that was
    // under way.
    EXPECT_EQ(TimesAsked(), 3u);
    EXPECT_EQ(failures, 0);
    EXPECT_FALSE(PointerInputModule_QM::IsInputRestricted());
}

TEST_F(LadderClaims, AFailedClaimWaitsForTheNextLookAndKeepsTheEntry) {
    Win(1);
    Levers().AnswerNextWith("Events_ClaimReward", R"({"error": {"reason": "busy"}})");
    Claims().FinalizeWhenClaimed(m_event->GetPrimaryActiveEntry());
    RunFor(3);
    // One failure in three seconds shows that the claim isn't repeated by itself; it takes the
    // second call below.
    EXPECT_EQ(failures, 1);
    EXPECT_TRUE(m_event->GetHasActiveEntry()) << "else its reward would be lost";
    Claims().FinalizeWhenClaimed(m_event->GetPrimaryActiveEntry());
    RunFor(3);
    EXPECT_THAT(claimed, ElementsAre(0));
    EXPECT_FALSE(m_event->GetHasActiveEntry());
}

TEST_F(LadderClaims, OnlyTheChestAnswersUntilItIsOpened) {
    // Six wins reach rungs 0 to 5, and the chest is on the last.
    Win(6);
    Look(5);
    EXPECT_THAT(claimed, SizeIs(6));
    ASSERT_TRUE(Claims().PendingFinalGachaClaim());
    EXPECT_EQ(Claims().PendingGachaRung(), 5);
    EXPECT_EQ(PointerInputModule_QM::RestrictedTags(), BattleLadderClaimProvider::c_finalGachaButtonTag);

    // The rewards of a rung are handed out once. The second call gets an empty list, so the same
    // chest can't be shown twice.
    const std::vector<RewardItem> granted = Claims().GetMostRecentRewardsForPip(5, true);
    ASSERT_THAT(granted, SizeIs(1));
    EXPECT_GT(granted.front().GachaAwarded()->RewardCount(), 0);
    EXPECT_THAT(Claims().GetMostRecentRewardsForPip(5, true), IsEmpty());
    // The rung is claimed already; this call ends the waiting for the chest and frees the input.
    Claims().OnFinalGachaClaimed();
    EXPECT_FALSE(Claims().PendingFinalGachaClaim());
    EXPECT_FALSE(PointerInputModule_QM::IsInputRestricted());
}

TEST_F(LadderClaims, AChestThatNobodyCanOpenBarsNothing) {
    Win(6);
    Look(5);
    ASSERT_TRUE(Claims().PendingFinalGachaClaim());
    const std::size_t fetches = RequestsSeen("Player_GetInventory").size();
    // Wipes the events while the chest still waits, which leaves no entry to open it from. The
    // wait must end by itself, or the input would stay limited to a button that is gone.
    TimedEventsDataStore::Instance()->InvalidateTimedDeals();
    RunFor(1);
    EXPECT_FALSE(Claims().PendingFinalGachaClaim());
    EXPECT_FALSE(PointerInputModule_QM::IsInputRestricted());
    EXPECT_EQ(RequestsSeen("Player_GetInventory").size(), fetches + 1) << "its contents are the player's";
}
