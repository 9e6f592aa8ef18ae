/*
 * Runs the events provider against the test client's server, with requests and answers that get
 * lost, come late or are replaced. The provider sends requests, their answers change
 * TimedEventsDataStore, and the tests read the store, count the fetches or compare balances with
 * the server. A lever acts on the next request of the name it is given, so it is set before the
 * call it should hit. PassTime moves the clock ahead in milliseconds, while RunFor lets the client
 * work for some seconds.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/events/model/data/timed_events_provider.h"
#include "game/meta/events/model/event_messages.h"
#include "game/meta/events/ui/list/events_screen.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/player/model/player_requests.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/widget_surroundings.h"
#include "tests/game/client/online/test_client.h"

namespace {

using testing::IsEmpty;
using testing::SizeIs;

constexpr const char* c_getEvents = "Events_GetEventsData";
constexpr std::int64_t c_anHour = 3'600'000;

// A player who has learnt everything and has gems. The events page is loaded, and not open.
class EventsOnline : public testing::Test, public TestClient {
protected:
    // The gems are there to pay for entries and lives, and the last RunFor covers the first fetch,
    // so each test begins with events in the store.
    EventsOnline() {
        SignIn();
        engine::SceneObject& screens = engine::SceneObject::New("Screens");
        m_page = &engine::SceneObject::New("EventsScreen", &screens).AddComponent<EventsScreen>();
        screens.AddComponent<ScreenManager>();
        GachaManager::Dev_AwardCurrency(CurrencyType::hardCurrency, 500);
        Messaging::AddListener(Messages::OnTimedEventPlayerEntryUpdated, this, &EventsOnline::OnEntryUpdated);
        RunFor(2);
    }

    void LookAtEvents() { ScreenManager::Instance()->SetCurrentScreen(m_page.Get()); }
    // One that sells lives.
    static TimedEventInstancePtr Event() {
        for (const TimedEventInstancePtr& event : Store().RunningEvents()) {
            if (event->BattleLadderProgression && !event->BattleLadderProgression->PurchaseLives.empty()) return event;
        }
        return nullptr;
    }
    // Plays one fight through a developers' request and waits until its result is in.
    void Fight(const std::string& eventId, bool won) {
        GSRequestTracker::Send(TimedEvents_DEV_FakeBattleLadderRequest(eventId, won));
        RunFor(0.5);
    }
    std::size_t Fetches() { return RequestsSeen(c_getEvents).size(); }
    // Asks the server itself for the account, past all that the client keeps, and compares each
    // currency the server lists. A payment booked twice or missed after a lost answer shows up
    // here.
    void ExpectToHoldWhatTheServerSays() {
        const auto details = Ask(services::BackendClient::Current(), services::BackendRequest::AccountDetails());
        for (const auto& [currency, amount] : details.body["currencies"].Members())
            EXPECT_EQ(PlayerManager::Player().GetCurrencyCount(CurrencyHelper::GetCurrencyTypeFromString(currency)),
                      amount.AsInt())
                << currency;
    }
    static TimedEventsProvider& Provider() { return *TimedEventsProvider::Instance(); }
    static TimedEventsDataStore& Store() { return *TimedEventsDataStore::Instance(); }

    int entryUpdates = 0;

private:
    void OnEntryUpdated(const PlayerEventRecordPtr& /*entry*/) { ++entryUpdates; }

    engine::Ref<BaseScreen> m_page;
};

}  // namespace

TEST_F(EventsOnline, SomethingAlwaysRunsAndSomethingIsAlwaysToCome) {
    ASSERT_TRUE(Store().HasGoodData());
    LookAtEvents();
    // Four weeks in steps of six hours, 112 checks in all. After each jump the client has four
    // seconds to fetch what is new, and the next change must then lie in the future again.
    for (int hour = 0; hour < 28 * 24; hour += 6) {
        SCOPED_TRACE(hour);
        ASSERT_TRUE(Event());
        ASSERT_THAT(Store().FutureEvents(), testing::Not(IsEmpty()));
        ASSERT_GT(*Store().GetNextDueRefreshTime(), ServerTime::UTCTimeNow());
        PassTime(6 * c_anHour);
        RunFor(4);
    }
}

TEST_F(EventsOnline, AreFetchedOnceAtTheStart) {
    // The one fetch was made while the fixture was built; signing in and starting up must not each
    // cause their own.
    EXPECT_EQ(Fetches(), 1);
}

TEST_F(EventsOnline, AreFetchedOnTheHourSoonerWhenThePlayerLooks) {
    const auto passNextChange = [&] {
        const auto wait = *Store().GetNextDueRefreshTime() - ServerTime::UTCTimeNow();
        // Goes half a second beyond the change, so that it is surely due.
        PassTime(std::chrono::duration_cast<std::chrono::milliseconds>(wait).count() + 500);
    };
    std::size_t before = Fetches();
    passNextChange();
    RunFor(15);
    EXPECT_EQ(Fetches(), before);
    // The data is out of date and the page is closed: nothing is fetched for 15 seconds, and the
    // page's buttons are held back until fresh data has come.
    EXPECT_FALSE(Provider().AllowUIInteractions());
    LookAtEvents();
    RunFor(1);
    EXPECT_EQ(Fetches(), before + 1);
    EXPECT_TRUE(Provider().AllowUIInteractions());

    // The page stays open this time, so the fetch comes without a further look. The 100 seconds
    // after it show that it is not repeated until the next change.
    before = Fetches();
    passNextChange();
    RunFor(4);
    EXPECT_EQ(Fetches(), before + 1);
    RunFor(100);
    EXPECT_EQ(Fetches(), before + 1);
}

TEST_F(EventsOnline, AServerWhoseHourLagsIsAskedAgain) {
    LookAtEvents();
    const QM::DateTime change = *Store().GetNextDueRefreshTime();
    // The hour as a count since the epoch, to be compared with the stamp in the answer.
    const auto hour = std::chrono::duration_cast<std::chrono::hours>(change.time_since_epoch()).count();
    const auto answerWith = [&](std::int64_t hourStamp) {
        Levers().AnswerNextWith(c_getEvents,
                                R"({"scriptData": {"eventInstances": [], "playerEntries": [], "hourStamp": )" +
                                    std::to_string(hourStamp) + "}}");
    };
    // The answer is stamped one hour before the change, as from a server that has not got there
    // yet, and it has no events.
    answerWith(hour - 1);
    const std::size_t before = Fetches();
    PassTime(std::chrono::duration_cast<std::chrono::milliseconds>(change - ServerTime::UTCTimeNow()).count() + 500);
    RunFor(10);
    // The stale answer is one fetch and the true one at least another. Events can be found again
    // only because the second was made.
    EXPECT_GE(Fetches(), before + 2);
    EXPECT_TRUE(Event());
}

TEST_F(EventsOnline, EntriesAndLivesEndAsTheServerHasThemWhateverIsLost) {
    const struct {
        const char* name;
        std::function<void(const char*)> mishap;
        // Tells what the server has done in the end: a lost request never reached it, while a lost
        // answer means that the deed was done and the client has to find out.
        bool isDone;
    } cases[] = {{"the request", [&](const char* key) { Levers().LoseNextRequest(key); }, false},
                 {"the answer", [&](const char* key) { Levers().LoseNextAnswer(key); }, true},
                 {"nothing", [](const char*) {}, true}};
    for (const auto& loss : cases) {
        SCOPED_TRACE(loss.name);
        const TimedEventInstancePtr event = Event();
        ASSERT_TRUE(event);
        ASSERT_FALSE(event->GetHasActiveEntry());
        const int entries = event->GetPreviousEntryCount();
        const UICostPtr cost = event->EntryConfig.NextEntryCostOrNull();
        // The currency has to be the one the next entry costs, and there is none if that entry is
        // free.
        const auto currency = cost ? std::optional(cost->CurrencyType()) : std::nullopt;

        loss.mishap("Events_EnrollPlayer");
        Provider().RequestEnrollmentInEventInstance(event->EventInstanceID, currency);
        // Asked twice in a row, as by a double tap; still only one entry may come of it.
        Provider().RequestEnrollmentInEventInstance(event->EventInstanceID, currency);
        RunFor(15);
        // The flag adds 0 or 1 to the count. A lost request leaves no entry, and the rest of the
        // loop needs one.
        EXPECT_EQ(event->GetPreviousEntryCount(), entries + loss.isDone);
        EXPECT_EQ(event->GetHasActiveEntry(), loss.isDone);
        ExpectToHoldWhatTheServerSays();
        if (!loss.isDone) continue;

        Fight(event->EventInstanceID, true);
        // Loses as many fights as there are lives, so that a bought life is what brings the entry
        // back.
        for (int i = 0; i < event->BattleLadderProgression->Lives; ++i) Fight(event->EventInstanceID, false);
        const PlayerEventRecordPtr entry = event->GetPrimaryActiveEntry();
        EXPECT_EQ(entry->BattleLadderProgression->CurrentWins(), 1);
        // Forgets the updates from the fights, so that those counted below come from the purchase.
        entryUpdates = 0;
        loss.mishap("Events_PurchaseLife");
        Provider().RequestLifePurchase(event->EventInstanceID, entry->EntryNumber, CurrencyType::hardCurrency);
        RunFor(15);
        EXPECT_TRUE(entry->BattleLadderProgression->ExtraLifeActive());
        EXPECT_GT(entryUpdates, 0) << "the details screen waits for it";
        ExpectToHoldWhatTheServerSays();

        loss.mishap("Events_UpdateEntryState");
        // Ends the entry, which the next case needs too: it begins by asserting that none is
        // active.
        Provider().RequestMarkPlayerEntryFinalized(entry);
        RunFor(15);
        EXPECT_TRUE(entry->IsFinalized);
        EXPECT_FALSE(event->GetHasActiveEntry());
    }
}

TEST_F(EventsOnline, ALifeThatWasPaidAsTheLineBrokeCanBeUsed) {
    const TimedEventInstancePtr event = Event();
    Provider().RequestEnrollmentInEventInstance(event->EventInstanceID, std::nullopt);
    ASSERT_TRUE(RunUntil([&] { return event->GetHasActiveEntry(); }));
    Fight(event->EventInstanceID, true);
    for (int i = 0; i < event->BattleLadderProgression->Lives; ++i) Fight(event->EventInstanceID, false);
    const PlayerEventRecordPtr entry = event->GetPrimaryActiveEntry();
    Levers().LoseNextAnswer("Events_PurchaseLife");
    Provider().RequestLifePurchase(event->EventInstanceID, entry->EntryNumber, CurrencyType::hardCurrency);
    // In this second the request gets through and its answer is lost. Only then does the line go,
    // so the life is paid for and the client can't ask about it.
    RunFor(1);
    Levers().SetOffline(true);
    RunFor(15);
    Levers().SetOffline(false);
    // The test asks for nothing more: back on line, the client has to find the life on its own.
    EXPECT_TRUE(RunUntil([&] { return entry->BattleLadderProgression->ExtraLifeActive(); }));
}

TEST_F(EventsOnline, EachRungPaysOnceThoughItsAnswerIsLost) {
    const TimedEventInstancePtr event = Event();
    Provider().RequestEnrollmentInEventInstance(event->EventInstanceID, std::nullopt);
    RunFor(1);
    Fight(event->EventInstanceID, true);
    Fight(event->EventInstanceID, true);
    const PlayerEventRecordPtr entry = event->GetPrimaryActiveEntry();
    ASSERT_TRUE(entry);
    std::vector<std::size_t> awarded;
    // Hits the first claim only, that of rung 0, which must still report success with its rewards.
    Levers().LoseNextAnswer("Events_ClaimReward");
    for (const int rung : {0, 1, 5}) {
        Provider().ClaimBattleLadderRewards(entry, rung, [&](bool success, const std::vector<RewardItem>& rewards) {
            // 99 stands for a failed claim. With two wins rung 5 is not reached, so it has to
            // fail, and three numbers in all show that each claim called back once.
            awarded.push_back(success ? rewards.size() : 99);
        });
        RunFor(15);
    }
    const auto& rewards = event->BattleLadderProgression->Rewards;
    EXPECT_THAT(awarded, testing::ElementsAre(rewards[0].size(), rewards[1].size(), 99u));
    EXPECT_THAT(entry->BattleLadderProgression->ClaimedRewards(), SizeIs(2));
    ExpectToHoldWhatTheServerSays();
}

TEST_F(EventsOnline, TheServerCanSwitchThemOffAndOnAgain) {
    const auto setKillSwitch = [&](bool on) {
        // Changes the server's own data, so the client has to notice the switch without the test
        // asking for a fetch.
        Levers().ChangeData("events", [on](services::Json& events) { events["killSwitch"] = on; });
        RunFor(3);
    };
    setKillSwitch(true);
    EXPECT_FALSE(Store().HasGoodData());
    EXPECT_EQ(Store().TotalScheduledEvents(), 0);
    EXPECT_EQ(Store().ServerDeclinedMessage(), TimedEventsDataStore::ServerDeclinedMsgType::BackSoon);
    setKillSwitch(false);
    EXPECT_TRUE(Event());

    const std::size_t before = Fetches();
    // The order to fetch again comes with the answer to a request that has nothing to do with
    // events. It must cause one fetch and no more.
    Levers().AnswerNextWith("Player_ValidateLevel",
                            R"({"scriptData": {"contextAgnosticPayloads": {"invalidateTimedEvents": true}}})");
    PassTime(0);
    RunFor(3);
    EXPECT_EQ(Fetches(), before + 1);
    EXPECT_TRUE(Event());
}

TEST_F(EventsOnline, AnotherPlayerSeesOnlyHisOwnEntries) {
    Provider().RequestEnrollmentInEventInstance(Event()->EventInstanceID, std::nullopt);
    RunFor(1);
    EXPECT_THAT(Store().PlayerEntries(), SizeIs(1));
    // Holds the answer back, so that the player logs out while the request is still open.
    Levers().DelayNext("Events_UpdateEntryState", 1000);
    bool isEnded = false;
    Provider().RequestMarkPlayerEntryFinalized(Store().PlayerEntries().front(), [&](bool success) {
        isEnded = true;
        EXPECT_FALSE(success);
    });
    Messaging::Dispatch(Messages::OnLogout);
    RunFor(5);
    // Whoever waits for the callback must hear of the failure. The check inside the callback would
    // pass unnoticed if it were never called, hence the flag.
    EXPECT_TRUE(isEnded);
}

// What the developers' tools ask for.
TEST_F(EventsOnline, EntriesAreWipedAndTheStoreIsLookedAtAgain) {
    Provider().RequestEnrollmentInEventInstance(Event()->EventInstanceID, std::nullopt);
    ASSERT_TRUE(RunUntil([] { return Event()->GetHasActiveEntry(); }));
    GSRequestTracker::Send(TimedEvents_DEV_ClearParticipationsRequest());
    RunFor(0.5);
    // The request wiped the entries on the server only; the store learns of it with this refresh.
    Provider().SoftRefreshTimedEventsData();
    EXPECT_TRUE(RunUntil([] { return Store().PlayerEntries().empty(); }));

    // Makes the look at the store due now. Once done, it must set itself a later time, or it would
    // be due again at each step.
    Store().SetTimeToRefreshStoreItems(ServerTime::UTCTimeNow());
    RunFor(0.5);
    EXPECT_GT(Store().TimeToRefreshStoreItems(), ServerTime::UTCTimeNow()) << "the next change";
}
