#include "game/meta/events/model/data/timed_events_provider.h"
#include "game/meta/events/model/event_messages.h"
#include "game/meta/events/ui/list/events_screen.h"
#include "game/meta/events/ui/list/future_event.h"
#include "game/meta/events/ui/list/timed_event_view.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/player/model/player_requests.h"
#include "tests/game/client/frontend/front_end_client.h"
#include "tests/game/client/journeys/event_evening.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::StartsWith;
using Declined = TimedEventsDataStore::ServerDeclinedMsgType;

constexpr std::int64_t c_aDay = 24 * 3'600'000;

class EventsPage : public FrontEndClient {
protected:
    void Open(int day) {
        StartAt(day);
        Tap("EventsNavButton");
        Await("the events", [] { return Store().HasGoodData(); });
        Wait(2);
    }
    // At noon of the day of the cycle, which begins on a Monday.
    void StartAt(int day) {
        Unlock();
        const auto now =
            static_cast<std::int64_t>(QM::DateTimeHelper::ToUnixTime_Milliseconds(ServerTime::UTCTimeNowOrOfDevice()));
        const auto start = static_cast<std::int64_t>(
            QM::DateTimeHelper::ToUnixTime_Milliseconds(*QM::DateTimeHelper::ParseISOString("2026-11-02T00:00:00Z")));
        constexpr std::int64_t c_cycle = 28 * c_aDay;
        Levers().MoveClock(((start - now) % c_cycle + c_cycle) % c_cycle + day * c_aDay + c_aDay / 2);
        EnterFrontEnd();
    }
    void Unlock() {
        Start();
        UnlockEventsPage();
    }
    static bool Advertises(const char* text) {
        const engine::SceneObject* const message = Find("EventsNavButton/Message");
        return message && message->GetComponent<engine::TextLabel>()->Text() == QM::Text::Get(text);
    }
    static TimedEventsDataStore& Store() { return *TimedEventsDataStore::Instance(); }
    static bool IsShown(const char* snapButton) { return At("EventsScreen/Buttons").FindChild(snapButton)->IsActive(); }
    // What the list shows, from its top.
    static std::vector<engine::SceneObject*> Listed() {
        std::vector<engine::SceneObject*> shown;
        for (const auto& child : At("EventsScreen/Items").Children()) {
            if (child->IsActive()) shown.push_back(child.Get());
        }
        return shown;
    }
    static std::vector<std::string> Names() {
        std::vector<std::string> names;
        for (const engine::SceneObject* shown : Listed()) names.push_back(shown->Name());
        return names;
    }
};

}  // namespace

TEST_F(EventsPage, ListsWhatRunsAndWhatIsToCome) {
    Open(1);
    std::vector<std::string> names = Names();
    ASSERT_GT(names.size(), 5);
    names.resize(5);
    ASSERT_THAT(names, ElementsAre("RunningLabel", StartsWith("Event_mirror"), StartsWith("Event_lanternMarch"),
                                   "FutureLabel", StartsWith("Event_doubleTime")));
    EXPECT_FALSE(IsShown("Banners"));
    EXPECT_TRUE(IsShown("ToCome"));
    EXPECT_FALSE(IsShown("Top"));

    // A rebuilt list keeps its panels and its place.
    Tap("EventsScreen/Buttons/ToCome");
    Wait(1.5);
    const auto place = [] {
        return At("EventsScreen/Items").GetComponent<engine::RectTransform>()->AnchoredPosition().y;
    };
    const float scrolled = place();
    EXPECT_GT(scrolled, 400);
    const std::vector<engine::SceneObject*> before = Listed();
    const int count = At("EventsScreen/Items").ChildCount();
    for (int i = 0; i < 20; ++i) Messaging::Dispatch(Messages::OnTimedEventsRefreshed);
    Wait(0.5);
    EXPECT_EQ(Listed(), before);
    EXPECT_EQ(At("EventsScreen/Items").ChildCount(), count);
    EXPECT_NEAR(place(), scrolled, 1);
}

TEST_F(EventsPage, ABannerLeadsToTheStore) {
    Open(3);
    ASSERT_EQ(Names().front(), "MarketDay");
    EXPECT_TRUE(IsShown("Banners"));
    Tap("MarketDay");
    Wait(1);
    EXPECT_EQ(Shown(), "StoreScreen");
}

TEST_F(EventsPage, SaysThatTheyComeBackUntilTheyAreKnown) {
    Unlock();
    for (int failures = 0; failures < 5; ++failures) Levers().FailNext("Events_GetEventsData", "busy");
    EnterFrontEnd();
    Tap("EventsNavButton");
    Wait(1);
    ASSERT_FALSE(Store().HasGoodData());
    EXPECT_THAT(Names(), Contains("BackSoon"));
}

TEST_F(EventsPage, SaysWhyItIsEmpty) {
    Open(1);
    Store().InvalidateAndWipeClientData(true, Declined::None);
    EXPECT_THAT(Names(), Contains("NoEvents"));
    EXPECT_TRUE(IsShown("Top"));
    Store().InvalidateAndWipeClientData(true, Declined::BackSoon);
    EXPECT_THAT(Names(), Contains("BackSoon"));
}

TEST_F(EventsPage, AsksAgainWhenOneComesAndItKnowsNothing) {
    Open(1);
    GoHome();
    Store().InvalidateAndWipeClientData(true, Declined::None);
    Tap("EventsNavButton");
    Await("the events", [] { return Store().HasGoodData(); });
    Wait(0.5);
    EXPECT_THAT(Names(), Contains("RunningLabel"));
}

// Two goods for its shards, and a comet at the top. The first entry is free.
TEST_F(EventsPage, TellsBindingsWhatAnEventGives) {
    Open(1);
    const auto& events = Store().RunningEvents();
    const auto march = std::ranges::find_if(events, &TimedEventInstance::HasAnyLinkedVirtualGoods);
    ASSERT_NE(march, events.end());
    auto& view = engine::SceneObject::New("View").AddComponent<TimedEventView>();
    EXPECT_FALSE(view.PrimaryLinkedVirtualGood() || view.FinalGachaReward() || view.NextEntryIsFree());
    EXPECT_TRUE(view.FinalRewards().empty());
    view.SetActiveEvent(*march);
    EXPECT_EQ(view.PrimaryLinkedVirtualGood()->StoreId(), "lanternPack");
    EXPECT_EQ(view.SecondaryLinkedVirtualGood()->StoreId(), "lanternChest");
    EXPECT_EQ(view.FinalGachaReward()->InstantGachaBoxId(), "EventComet");
    EXPECT_EQ(view.FinalRewards().size(), 1u);
    EXPECT_TRUE(view.NextEntryIsFree());
}

TEST_F(EventsPage, ExplainsTheRulesOfWhatIsToCome) {
    Open(1);
    EXPECT_EQ(Find("EventsScreen")->GetComponentBelow<FutureEventView>()->EventGroupTitle(),
              QM::Text::Get("STR_EVENTS_GROUP"));
    Find("EventsScreen")->GetComponentBelow<FutureEventController>()->OnRulesClicked();
    Wait(1);
    EXPECT_EQ(TextAt("DLG_EventRules/Event"), QM::Text::Get("STR_EVENTS_DOUBLE_TIME_TITLE"));
    EXPECT_EQ(TextAt("DLG_EventRules/TitleB"), QM::Text::Get("STR_EVENTS_RULES_DOUBLE_TIME_TITLE"));
}

TEST_F(EventsPage, IsNotAdvertisedWhileItIsLocked) {
    EnterFrontEnd();
    Await("the events", [] { return Store().HasGoodData(); });
    Wait(2);
    EXPECT_FALSE(Advertises("STR_NAVIGATION_EVENTS_TOAST_NEW"));
}

TEST_F(EventsPage, IsAdvertisedOnceItIsOpen) {
    Unlock();
    EnterFrontEnd();
    Await("the toast", [] { return Advertises("STR_NAVIGATION_EVENTS_TOAST_NEW"); });
}

TEST_F(EventsPage, ItsToastCountsDownTheLastDayOfWhatWasEntered) {
    const auto waitFor = [this](std::chrono::milliseconds time) {
        Levers().MoveClock(time.count());
        GSRequestTracker::Send(Player_ValidateLevelRequest());  // any answer tells the time
        Wait(6);                                                // an earlier toast goes
        Messaging::Dispatch(Messages::OnTimedEventsRefreshed);
    };
    StartAt(0);
    Await("the events", [] { return Store().HasGoodData(); });
    const TimedEventInstancePtr event =
        *std::ranges::min_element(Store().RunningEvents(), {}, &TimedEventInstance::CloseTimeUTC);
    TimedEventsProvider::Instance()->RequestEnrollmentInEventInstance(event->EventInstanceID, std::nullopt);
    Await("the entry", [] { return !Store().GetRunningEnrolledEvents().empty(); });
    waitFor({});
    Wait(1);
    EXPECT_FALSE(Find("EventsNavButton/Message")) << "it goes on for days";
    waitFor(std::chrono::duration_cast<std::chrono::milliseconds>(event->CloseTimeUTC - ServerTime::UTCTimeNow() -
                                                                  std::chrono::hours(3)));
    Await("the toast", [] { return Find("EventsNavButton/Message") != nullptr; });
    const std::string before = TextAt("EventsNavButton/Message");
    Levers().MoveClock(60'000);
    GSRequestTracker::Send(Player_ValidateLevelRequest());
    Await("a minute less", [&] { return TextAt("EventsNavButton/Message") != before; });
}

// The page stays open for four weeks.
TEST_F(EventsPage, SomethingAlwaysRunsWhileGoodsComeAndGo) {
    Open(0);
    const auto isSold = [](const char* good) {
        return StoreManager::Instance()->GetStoreItem(good)->ShouldShowInStore();
    };
    for (int day = 0; day < 28; ++day) {
        SCOPED_TRACE(day);
        const bool isMarketDay = day % 7 == 3;
        EXPECT_THAT(Names(), testing::AllOf(Contains("RunningLabel"), Contains("FutureLabel")));
        EXPECT_EQ(Names().front() == "MarketDay", isMarketDay);
        EXPECT_EQ(isSold("marketPack"), isMarketDay);
        EXPECT_EQ(isSold("lanternPack"), day < 14);
        EXPECT_EQ(isSold("frostPack"), day >= 14);
        Levers().MoveClock(c_aDay);
        GSRequestTracker::Send(Player_ValidateLevelRequest());  // any answer tells the time
        Wait(6);
    }
}
