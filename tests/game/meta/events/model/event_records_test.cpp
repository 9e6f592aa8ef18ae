/*
 * Reads one full answer to an events fetch from JSON into ReceivedTimedEvents and checks field by
 * field what arrives. Some fields are left out on purpose, to show the values that stand in for
 * them. Neither the store nor a client takes part, so a failure here points to the reading of
 * records alone.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/meta/events/model/data/event_requests.h"

namespace {

using testing::ElementsAre;

TEST(EventRecords, AFetchTellsEventsEntriesAndWhatIsToCome) {
    const auto answer = ReadRecord<ReceivedTimedEvents>(ParseJson(R"({
        "hourStamp": 496000,
        "eventInstances": [{
            "eventInstanceId": "frost-1", "startDate": "2026-12-21T08:00:00Z", "endDate": "2026-12-28T08:00:00Z",
            "config": {
                "ui": {"type": "generic", "genericConfig": {"strings": {"title": "STR_FROST"}}},
                "progression": {"battleLadder": {"maxWins": 2, "lives": 3,
                    "rewards": [[], [{"currencyType": "softCurrency", "amountToGive": 50}]],
                    "purchaseLives": [{"currencyType": "hardCurrency", "cost": 10, "purchasesAllowed": true}]}},
                "entry": {"cost": {"varying": [{"currencyType": "hardCurrency", "amount": 20}]}},
                "shardCollection": {"currency": "eventShardFrost", "virtualGoods": ["a"], "virtualGood": "x"},
                "presetDeckData": {},
                "store": {"showDynamicStoreItems": {"virtualGoods": ["a", "x"]}, "endEarly_hrs": 1.5}}}],
        "playerEntries": [{"_id": {"$oid": "5f"}, "eventInstanceId": "frost-1", "entryNumber": 2, "status": "ABORTED",
                           "state": {"progression": {"battleLadder": {"wins": 1, "claimedRewards": [0]}}}}],
        "futureEvents": [{"eventId": "lantern", "duration_hrs": 72}]})"));

    const TimedEventInstance_Server& frost = answer.eventInstances->at(0);
    // The event has no status at all, which must not count as aborted.
    EXPECT_FALSE(frost.IsAborted());
    // The empty list at position 0 is kept; dropping it would move each reward to an earlier win.
    EXPECT_EQ(frost.config.progression.battleLadder->Rewards.at(1).at(0).AmountToGive(), 50);
    // No life count is sent, and a purchase then gives one life.
    EXPECT_EQ(frost.config.progression.battleLadder->PurchaseLives.at(0).lifeCount, 1);
    EXPECT_EQ(frost.config.entry->cost->varying.at(0).Amount(), 20);
    // Without 'freeEntries' there are none, so the first entry already costs something.
    EXPECT_EQ(frost.config.entry->freeEntries.numberPerEvent, 0);
    // The single "virtualGood" is put behind those of the list.
    EXPECT_THAT(frost.config.shardCollection->virtualGoods, ElementsAre("a", "x"));
    // An empty object still counts as present, with its index at 0.
    EXPECT_EQ(frost.config.presetDeckData->featuredUnitIndex, 0);
    // A float holds 1.5 exactly, so plain equality will do.
    EXPECT_EQ(frost.config.store.endEarly_hrs, 1.5f);
    EXPECT_TRUE(frost.config.store.replaceStoreIds.replacements.empty());

    const PlayerEventRecord_Server& entry = answer.playerEntries->at(0);
    // The id is taken out of the object around "$oid".
    EXPECT_EQ(entry.OID(), "5f");
    EXPECT_TRUE(entry.IsAborted());
    EXPECT_THAT(entry.state->progression.battleLadder->claimedRewards, ElementsAre(0));
    EXPECT_EQ(answer.futureEvents.at(0).duration_hrs, 72);
}

}  // namespace
