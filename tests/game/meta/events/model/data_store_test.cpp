/*
 * Feeds hand-written server answers to the timed events data store and checks what it then shows,
 * sorts, prices and tells. Event and Entry build JSON text, Receive parses it into
 * ReceivedTimedEvents and passes its three lists to UpdateEntireTimedEventsData, and the tests
 * read the result back through Store(). The store is a singleton that keeps its state between two
 * calls of Receive, and several tests rely on this to compare one answer with the next. Where a
 * blank start matters, InvalidateTimedDeals is called first.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <ctime>
#include <iomanip>
#include <sstream>

#include "game/meta/events/model/data/event_requests.h"
#include "game/meta/events/model/data/timed_events_data_store.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/player/model/player_manager.h"
#include "game/widgets/widget_surroundings.h"
#include "tests/game/client/online/test_client.h"

namespace {

using testing::IsEmpty;

// What the server would send, written by hand with single quotes. "{+5}" stands for the time in five hours.
class ReceivedEvents : public testing::Test, public TestClient {
protected:
    ReceivedEvents() { SignIn(); }

    // Quotes are swapped before parsing, so no text given here may hold an apostrophe of its own.
    // Each Fill removes the mark it was given, which is why searching again from the start comes
    // to an end. Ordinary braces are followed by a quote or a closing brace, never by a sign, so
    // they are not taken for marks.
    static services::Json Read(std::string text) {
        std::ranges::replace(text, '\'', '"');
        for (std::size_t at = text.find("{+"); at != std::string::npos; at = text.find("{+")) Fill(text, at);
        for (std::size_t at = text.find("{-"); at != std::string::npos; at = text.find("{-")) Fill(text, at);
        return ParseJson(text);
    }
    // The event began nine hours ago. Config is put behind the ui block and must begin with a
    // comma; more is put before 'config' and must end with one.
    static std::string Event(const std::string& id, const std::string& end, const std::string& config = "",
                             const std::string& more = "") {
        return "{'eventInstanceId': '" + id + "', 'startDate': '{-9}', 'endDate': '" + end + "', " + more +
               "'config': {'ui': {'type': 'generic', 'genericConfig': {}}" + config + "}}";
    }
    // The state text goes inside its own braces and needs no comma around it. Left out, it gives
    // an empty state object, which is not the same as a record without a state.
    static std::string Entry(const std::string& id, const std::string& event, int number, const std::string& end,
                             const std::string& state = "") {
        return "{'_id': {'$oid': '" + id + "'}, 'eventInstanceId': '" + event +
               "', 'entryNumber': " + std::to_string(number) + ", 'endDate': '" + end + "', 'state': {" + state + "}}";
    }
    // The three texts are list contents without brackets, with commas between their items. Both
    // the instances and the entries are dereferenced, so their lists are written even when empty.
    static void Receive(const std::string& events, const std::string& entries = "", const std::string& future = "") {
        const auto answer =
            ReadRecord<ReceivedTimedEvents>(Read("{'eventInstances': [" + events + "], 'playerEntries': [" + entries +
                                                 "], 'futureEvents': [" + future + "]}"));
        Store().UpdateEntireTimedEventsData(*answer.eventInstances, *answer.playerEntries, answer.futureEvents);
    }
    // A space follows each id, the last one too, so expected strings end in a space. The order of
    // the list is part of what is compared.
    template <class List>
    static std::string Ids(const List& events) {
        std::string ids;
        for (const auto& event : events) ids += event->EventInstanceID + " ";
        return ids;
    }
    static TimedEventsDataStore& Store() { return *TimedEventsDataStore::Instance(); }

private:
    // For "{+5}" the number read is "+5", which std::stoi takes with its sign, so 5 * 3600 = 18000
    // seconds are added to the server's time. Whole seconds are used, so the date can lie up to a
    // second early. gmtime matches the Z at the end of the text, and the replaced part includes
    // both braces.
    static void Fill(std::string& text, std::size_t at) {
        const std::size_t end = text.find('}', at);
        const std::time_t time =
            ServerTime::UnixMillisecondsNow() / 1000 + 3600 * std::stoi(text.substr(at + 1, end - at - 1));
        std::ostringstream date;
        date << std::put_time(std::gmtime(&time), "%Y-%m-%dT%H:%M:%SZ");
        text.replace(at, end + 1 - at, date.str());
    }
};

}  // namespace

TEST_F(ReceivedEvents, OnlyThoseThatMakeSenseAreShown) {
    // A price that can't be used hides the whole event: an unknown currency, an amount of -5 or an
    // empty 'varying' list. An unknown virtual good, a 'minClient' that is no version or an absurd
    // 'endEarly_hrs' does not. The last case is a bare number where an object is expected.
    const std::pair<std::string, bool> cases[] = {
        {Event("e", "{+1}"), true},
        {Event("e", "soon"), false},
        {"{'eventInstanceId': 'e', 'startDate': '{-1}', 'endDate': '{+1}', 'config': {}}", false},
        {"{'eventInstanceId': 'e', 'startDate': '{-1}', 'endDate': '{+1}', 'config': {'ui': {'type': 'Banner'}}}",
         false},
        {Event("e", "{+1}", ", 'entry': {'cost': {'fixedCost': {'currencyType': 'pebbles', 'amount': 5}}}"), false},
        {Event("e", "{+1}", ", 'entry': {'cost': {'fixedCost': {'currencyType': 'hardCurrency', 'amount': -5}}}"),
         false},
        {Event("e", "{+1}", ", 'entry': {'cost': {'varying': []}}"), false},
        {Event("e", "{+1}", ", 'entry': {'cost': {'fixedCost': {'currencyType': 'hardCurrency', 'amount': 5}}}"), true},
        {Event("e", "{+1}", ", 'progression': {'battleLadder': {'maxWins': 1000000000, 'lives': 3}}"), false},
        {Event("e", "{+1}", ", 'progression': {'battleLadder': {'maxWins': 0}}"), true},
        {Event("e", "{+1}", ", 'shardCollection': {'currency': 'eventShardFrost', 'virtualGoods': ['unknown']}"), true},
        {Event("e", "{+1}", ", 'shardCollection': {'currency': 'pebbles', 'virtualGoods': []}"), false},
        {Event("e", "{+1}", ", 'store': {'endEarly_hrs': 3e38, 'showDynamicStoreItems': {}}"), true},
        {Event("e", "{+1}", "", "'minClient': '99.0.0', "), false},
        {Event("e", "{+1}", "", "'minClient': 'newest', "), true},
        {"7", false}};
    for (const auto& [event, isShown] : cases) {
        // All the readable cases share the id "e", so without the wipe a case could pass or fail
        // by the event of the case before it.
        Store().InvalidateTimedDeals();
        Receive(event);
        // The flag is compared with a count: true means exactly one event, false means none.
        EXPECT_EQ(Store().AllEvents().size(), isShown) << event;
    }
}

TEST_F(ReceivedEvents, AreListedByWhatIsLeftOfThem) {
    // The type is written BANNER here and Banner among the future events; both must be known as
    // banners, whatever the case of their letters.
    const std::string banner =
        "{'eventInstanceId': 'banner', 'startDate': '{-9}', 'endDate': '{+2}', 'config': "
        "{'ui': {'type': 'BANNER', 'bannerConfig': {'bannerId': 'market'}}}}";
    Receive(Event("b", "{+5}") + "," + Event("over", "{-1}") + "," + Event("a", "{+5}") + "," + banner, "",
            "{'eventId': 'late', 'startDate': '{+9}', 'duration_hrs': 72, 'uiConfig': {'type': 'Generic', "
            "'genericConfig': {}}}, {'eventId': 'soon', 'startDate': '{+1}', 'uiConfig': {'type': 'Generic', "
            "'genericConfig': {}}}, {'eventId': 'secret', 'startDate': '{+1}', 'uiConfig': {'type': 'Generic', "
            "'genericConfig': {}, 'hideUntilActive': true}}, {'eventId': 'banner', 'startDate': '{+1}', 'uiConfig': "
            "{'type': 'Banner', 'bannerConfig': {}}}");
    // Ended events and banners stay in this list. The events a and b end at the same hour, and the
    // two lists give them in opposite order: a first here, b first among the running ones.
    EXPECT_EQ(Ids(Store().AllEvents()), "a b banner over ");
    EXPECT_EQ(Ids(Store().RunningEvents()), "b a ");
    EXPECT_EQ(Ids(Store().RunningBanners()), "banner ");
    EXPECT_EQ(Ids(Store().ClosedEvents()), "over ");
    // Four are announced and two are kept: the banner and the one with 'hideUntilActive' drop out.
    // They arrive as late, soon and must come out by start time.
    ASSERT_EQ(Store().FutureEvents().size(), 2u);
    EXPECT_EQ(Store().FutureEvents().front()->EventID, "soon");
    // The start in one hour comes before the end of the banner in two and the start of late in
    // nine, so it sets the time of the next refresh.
    EXPECT_EQ(Store().GetNextDueRefreshTime(), Store().FutureEvents().front()->StartTimeUTC);
    // Four received instances and two future events that were kept make 6.
    EXPECT_EQ(Store().TotalScheduledEvents(), 6);

    const TimedEventInstancePtr held = Store().GetEventInstanceFromId("a");
    // The same id comes again with an end in the past. The store has to change the object it
    // already holds instead of making another, or pointers kept elsewhere would go stale.
    Receive(Event("a", "{-1}"));
    EXPECT_EQ(Store().GetEventInstanceFromId("a"), held) << "screens that show it see the change";
    EXPECT_EQ(held->CurrentRunningState(), TimedEventInstance::RunningState::Ended);
    Receive("");
    // With nothing running and nothing announced there is no time to wait for, which is told apart
    // from a time that has passed.
    EXPECT_EQ(Store().GetNextDueRefreshTime(), std::nullopt);
}

TEST_F(ReceivedEvents, TheNextEntryCostsMoreWithEachBeforeIt) {
    const std::string event = Event("e", "{+5}",
                                    ", 'entry': {'freeEntries': {'numberPerEvent': 1}, 'cost': {'varying': "
                                    "[{'currencyType': 'hardCurrency', 'amount': 20}, {'currencyType': "
                                    "'hardCurrency', 'amount': 40}]}}, 'progression': {'battleLadder': "
                                    "{'maxWins': 2, 'lives': 1}}");
    std::string entries, costs;
    for (int number = 1; number <= 4; ++number) {
        // Each pass asks for the price with one entry more than the last: none is free, one costs
        // 20, two cost 40, and with three the last price of the list is repeated.
        Receive(event, entries);
        const UICostPtr cost = Store().AllEvents().front()->EntryConfig.NextEntryCostOrNull();
        costs += cost ? std::to_string(*cost->CurrencyAmount()) + " " : "free ";
        // Even entries reach the two wins that 'maxWins' asks for, odd ones stop at one. Only the
        // fourth is left unfinalized.
        const std::string wins = number % 2 == 0 ? "2" : "1";
        entries += (number > 1 ? "," : "") + Entry(std::to_string(number), "e", number, "{-1}",
                                                   "'finalized': " + std::string(number < 4 ? "true" : "false") +
                                                       ", 'progression': {'battleLadder': {'wins': " + wins + "}}");
    }
    EXPECT_EQ(costs, "free 20 40 40 ");
    // This answer has the same event without its 'entry' block.
    Receive(Event("e", "{+5}"), entries);
    EXPECT_TRUE(Store().AllEvents().front()->EntryConfig.NextEntryCostOrNull())
        << "an answer without prices keeps them";

    // An entry of an event nobody knows and a record without any id come along; neither may be
    // counted or upset the rest.
    Receive(event, entries + "," + Entry("9", "unknown", 1, "{+1}") + ",{'status': 'ABORTED', 'state': {}}");
    const TimedEventInstance& held = *Store().AllEvents().front();
    EXPECT_EQ(held.GetPreviousEntryCount(), 4);
    EXPECT_EQ(held.GetPrimaryActiveEntry()->EntryNumber, 4) << "it is over, but not finished";
    EXPECT_EQ(held.GetPrimaryActiveEntry()->UniqueEntryId(), "e_4");
    // Entries 2 and 4 both have two wins, but 4 is still active, so only 2 counts.
    EXPECT_EQ(held.CountSuccessfulInactiveEntries(), 1);
    Store().InvalidateButPreserveClientData();
    // Entry 4 was active a moment ago; this wipe takes the entries away from the event.
    EXPECT_FALSE(held.GetHasActiveEntry());
}

TEST_F(ReceivedEvents, AnEntryChangesAloneAndTellsSo) {
    // Gathers the id of each entry it is told of, so that one string shows how many messages came
    // and in which order.
    struct Heard : QM::MessageTarget {
        Heard() { listening.To(Messages::OnTimedEventPlayerEntryUpdated, this, &Heard::Hear); }
        void Hear(const PlayerEventRecordPtr& entry) { told += entry->DB_OID + " "; }
        std::string told;
        QM::Listening listening;
    } heard;
    // The result says whether the record was taken.
    const auto update = [](const std::string& id, const std::string& record) {
        return Store().UpdateIndividualPlayerEventRecordState(id, ReadRecord<PlayerEventRecord_Server>(Read(record)));
    };
    const std::string wins = "'progression': {'battleLadder': {'wins': 2}}";
    Receive(Event("e", "{+5}", ", 'progression': {'battleLadder': {'maxWins': 5, 'lives': 3}}"),
            Entry("one", "e", 1, "{+5}") + "," + Entry("two", "e", 2, "{+5}"));
    const PlayerEventRecordPtr one = Store().GetPlayerEventRecordFromOID("one");
    EXPECT_TRUE(update("one", Entry("one", "e", 1, "{+5}", wins)));
    EXPECT_EQ(one->BattleLadderProgression->CurrentWins(), 2);
    EXPECT_EQ(Store().GetPlayerEventRecordFromOID("two")->BattleLadderProgression->CurrentWins(), 0);
    // The record has no id of its own; the one given to the call decides which entry is aborted.
    EXPECT_TRUE(update("one", "{'status': 'ABORTED', 'state': {}}"));
    EXPECT_FALSE(one->IsActive());
    // An entry that the store doesn't hold is refused, not added.
    EXPECT_FALSE(update("three", Entry("three", "e", 3, "{+5}", wins)));
    EXPECT_FALSE(update("two", "{}")) << "it says nothing of a state";
    // Only the two updates that were taken are told. Neither the full answer before them nor the
    // two refused ones send this message.
    EXPECT_EQ(heard.told, "one one ");

    Store().RemovePlayerEventRecord("one");
    EXPECT_FALSE(Store().GetPlayerEventRecordFromOID("one"));
    EXPECT_EQ(Store().AllEvents().front()->GetPreviousEntryCount(), 1);
}

TEST_F(ReceivedEvents, ChangeTheStoreUntilTheyStop) {
    const engine::Ref<StoreManager> store = StoreManager::Instance();
    // Looks the item up again at each call, so that it shows the state after the latest answer.
    const auto isShown = [&] { return store->GetStoreItem("marketPack")->CustomVis_Visible; };
    const std::string goods =
        ", 'store': {'showDynamicStoreItems': {'virtualGoods': ['marketPack', 'unknown']}, 'endEarly_hrs': 1.5, "
        "'replaceStoreIds': {'replacements': [{'replace': 'armyPack', 'with': 'marketPack'}]}}";
    Store().InvalidateTimedDeals();
    Receive(Event("market", "{+5}", goods));
    EXPECT_TRUE(isShown());
    EXPECT_EQ(store->CheckForReplacementStoreId("armyPack"), "marketPack");
    // 1.5 hours are 90 minutes: the event closes in five hours, and the store must change back
    // after three and a half.
    EXPECT_EQ(Store().AllEvents().front()->CloseTimeUTC - *Store().TimeToRefreshStoreItems(), std::chrono::minutes(90));

    // The event still runs for an hour, but 1.5 hours before its end is already half an hour ago,
    // so its changes to the store no longer hold.
    Receive(Event("market", "{+1}", goods));
    EXPECT_FALSE(isShown());
    EXPECT_EQ(store->CheckForReplacementStoreId("armyPack"), std::nullopt);

    Receive(Event("market", "{+5}", goods));
    // The event is gone from the answer, yet the pack stays visible; InvalidateTimedDeals is what
    // hides it and ends the replacements.
    Receive("");
    EXPECT_TRUE(isShown()) << "until the next wipe";
    Store().InvalidateTimedDeals();
    EXPECT_FALSE(isShown());
    EXPECT_FALSE(Store().IsCurrentlyReplacingStoreItems());
}

TEST_F(ReceivedEvents, CountWhatTheirShardsBuy) {
    Receive(Event("frost", "{+5}",
                  ", 'shardCollection': {'currency': 'eventShardFrost', 'virtualGoods': "
                  "['frostPack', 'frostChest'], 'virtualGood': 'marketPack'}"));
    // The two in the list and the single 'virtualGood' are joined into one list of three.
    EXPECT_EQ(Store().AllEvents().front()->LinkedVirtualGoods()->size(), 3u);
    EXPECT_EQ(Store().GetCountOfClaimableVirtualGoods(), 0);
    // 170 shards pay for three at 50 each, with 20 left over.
    PlayerManager::Player().ApplyCurrencyDelta(CurrencyType::eventShardFrost, 170);
    EXPECT_EQ(Store().GetCountOfClaimableVirtualGoods(), 3) << "of the one for 50";
}
