/*
 * Checks what is advertised to the player and in which order, from single boards up to the whole
 * home page. The first fixture builds boards from JSON and fixes the server's clock, so that time
 * passes only by stepping frames or setting that clock. Its tests flip what the boards hold, or
 * send event data, and look at what is visible after the next step. The order of the store's goods
 * is checked with a signed-in client, and the last test taps real boards in the running front end
 * to see where they lead.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <array>

#include "game/core/text/date_time_helper.h"
#include "game/frontend/home/home_place.h"
#include "game/meta/events/ui/billboards/events_billboard.h"
#include "game/meta/events/ui/events_ui_types.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/ui/widgets/store_billboards.h"
#include "game/online/providers/online_surroundings.h"
#include "game/online/requests/server_time.h"
#include "game/player/model/player_requests.h"
#include "game/ui/screens/base_screen.h"
#include "tests/game/client/frontend/front_end_client.h"
#include "tests/game/client/journeys/event_evening.h"
#include "tests/game/client/online/test_client.h"
#include "tests/game/ui/test_widgets.h"

namespace {

using testing::ElementsAre;

// Advertises when it is told to.
class TestBillboard : public HomeBillboard {
public:
    // The name given here is the one by which the JSON in the tests asks for this class.
    static void Describe(engine::TypeBuilder<TestBillboard>& type) { type.Class<HomeBillboard>("TestBillboard"); }

    // Both answers come from the same flag, so a board without content neither claims to show
    // something nor agrees to display it.
    bool IsShowingSomething() const override { return hasContent; }
    bool TryDisplayContent() override { return hasContent; }
    void RefreshCountdownTimer() override {}
    void OnClicked() override {}

    // A board starts out full and answered, so a test sets only the exceptions. The flags are read
    // on every call, and a change needs no further call to be stored.
    bool hasContent = true, hasAnswer = true;

protected:
    bool HasFirstAnswer() const override { return hasAnswer; }
};

// The fixture is its own RecoveredRewards, which lets it decide what counts as the home screen
// while a test runs.
class Billboards : public WidgetsTest, private RecoveredRewards {
protected:
    Billboards() {
        // The types have to be registered before Make reads JSON that names them.
        RegisterEventsUITypes();
        engine::TypeRegistry::Add<HomePlace, HomeBillboardSelector, HomeBillboard, TestBillboard>();
        RecoveredRewards::Set(this);
        // In milliseconds this is 15 January 2027, 08:00 UTC. It lies after the start of the
        // events below, 1 January, and before their ends in February and March.
        ServerTime::SetServerTime(1'800'000'000'000);
        ServerTime::SetClientOffset(0);
    }
    // The pointer that the constructor handed out would otherwise outlive the fixture.
    ~Billboards() override { RecoveredRewards::Set(nullptr); }

    // Sends the message that a screen begins to show. The screen is a fresh object each time,
    // which is enough because IsHomeScreen accepts any.
    static void ShowHome() {
        Messaging::Dispatch(Messages::OnScrnShowStart, &engine::SceneObject::New("Home").AddComponent<BaseScreen>());
    }
    TestBillboard& Of(const char* name) { return The<TestBillboard>(name); }
    // Joins the names of all visible boards. An empty string means that none is seen, and two at
    // once would give "AB", so comparing with a single name also proves that the others are
    // hidden.
    std::string Seen() {
        std::string seen;
        for (const char* name : {"First", "A", "B", "C"}) seen += Of(name).Visible() ? name : "";
        return seen;
    }

private:
    bool IsHomeScreen(const BaseScreen& /*screen*/) const override { return true; }
};

}  // namespace

TEST_F(Billboards, TakeTurnsBehindTheOneThatGoesFirst) {
    Make(
        R"({"components": [{"class": "HomePlace"}, {"class": "HomeBillboardSelector", "m_priorityBillboard": "*/First", "m_billboardCycleTime": 10,
                             "m_cyclableBillboards": ["*/A", "*/B", "*/C"]}],
             "children": [{"name": "First", "components": [{"class": "HomePlace"}, {"class": "TestBillboard"}]},
                          {"name": "A", "components": [{"class": "HomePlace"}, {"class": "TestBillboard"}]},
                          {"name": "B", "components": [{"class": "HomePlace"}, {"class": "TestBillboard"}]},
                          {"name": "C", "components": [{"class": "HomePlace"}, {"class": "TestBillboard"}]}]})");
    // Only A and B have something to show from here on, so First gives up its precedence and C has
    // to be passed over.
    Of("First").hasContent = Of("C").hasContent = false;
    // A has content already, yet one board in the cycle without its first answer holds them all
    // back.
    Of("B").hasAnswer = false;
    ShowHome();
    Frames(4);
    EXPECT_EQ(Seen(), "") << "one doesn't know yet what it has";
    Of("B").hasAnswer = true;
    Frames(2);
    std::vector<std::string> seen;
    // One frame of 10.01 seconds is just longer than the cycle time of 10, so each step ends
    // exactly one turn.
    for (int turn = 0; turn < 3; ++turn) {
        seen.push_back(Seen());
        Frames(1, 10.01);
    }
    EXPECT_THAT(seen, ElementsAre("A", "B", "A"));

    // Who comes back finds what stands below it where it was.
    Messaging::Dispatch(Messages::OnScrnHideCompl, &engine::SceneObject::New("Home").AddComponent<BaseScreen>());
    EXPECT_EQ(Seen(), "");
    EXPECT_FALSE(The<HomePlace>().IsEmpty());
    ShowHome();
    // The loop took its third step after its last look, so the turn had passed on to B before the
    // screen was hidden. Coming back goes on with the next one, A.
    Frames(1, 0.1);
    EXPECT_EQ(Seen(), "A");

    // What lies around it was away for a moment.
    for (const bool shown : {false, true}) m_made->SetActive(shown);
    // Switching the whole tree off and on passes the turn on as well, from A to B.
    Frames(1);
    EXPECT_EQ(Seen(), "B");

    Of("First").hasContent = true;
    // The refresh brings the priority board forward within a frame, though B's turn of 10 seconds
    // has hardly begun.
    Of("First").OnRefreshRequired.Raise();
    Frames(1);
    EXPECT_EQ(Seen(), "First");
    Of("First").hasContent = false;
    // No refresh is raised this time, so it takes the end of the turn to notice that First has run
    // out.
    Frames(1, 10.01);
    EXPECT_EQ(Seen(), "A");

    // The next offer may come soon after one's end.
    Of("A").hasContent = Of("B").hasContent = false;
    // B has lost its content too but does not say so. A's refresh alone must be enough to find
    // that nobody is left.
    Of("A").OnRefreshRequired.Raise();
    Frames(1);
    EXPECT_EQ(Seen(), "");
    EXPECT_FALSE(The<HomePlace>().IsEmpty());
    // The place still counts as filled when the last board has gone. It has to be empty after
    // these two steps, 20.02 seconds later.
    Frames(2, 10.01);
    EXPECT_TRUE(The<HomePlace>().IsEmpty());
}

TEST_F(Billboards, EventsTakeTurnsUntilTheyEnd) {
    // Replaces all running events by the given pairs of id and end. Each starts on 1 January 2027
    // and has its own id as its title, so the label tells which event is on show.
    const auto receive = [](const std::vector<std::pair<std::string, const char*>>& events) {
        std::vector<TimedEventInstance_Server> received;
        for (const auto& [id, end] : events)
            received.push_back(ReadRecord<TimedEventInstance_Server>(
                ParseJson(R"({"eventInstanceId": ")" + id + R"(", "startDate": "2027-01-01", "endDate": ")" + end +
                          R"(", "config": {"ui": {"type": "Generic", "genericConfig": {"strings": {"title": ")" + id +
                          R"("}}}}})")));
        TimedEventsDataStore::Instance()->UpdateEntireTimedEventsData(received, {}, {});
    };
    // Every title is a key into these texts, and each key is translated to itself.
    WriteTexts(R"(<Str ID="late" Loc="late"/><Str ID="soon" Loc="soon"/>)");
    auto& billboard = *Make(R"({"components": [{"class": "HomeBillboard_Events", "m_itemTitleText": "*/Title"}],
                                "children": [{"name": "Title", "components": [{"class": "RectTransform"}, {"class": "TextLabel"}]}]})")
                           .GetComponent<HomeBillboard_Events>();
    const auto shown = [&] { return The<engine::TextLabel>("Title").Text(); };
    EXPECT_FALSE(billboard.TryDisplayContent());
    // The one that ends later is sent first, so seeing "soon" first shows that the order follows
    // the end and not the data.
    receive({{"late", "2027-03-01"}, {"soon", "2027-02-01"}});
    EXPECT_TRUE(billboard.TryDisplayContent());
    EXPECT_EQ(shown(), "soon");
    // A step of 4.1 seconds is enough for the board to move on to its next event.
    Frames(1, 4.1);
    EXPECT_EQ(shown(), "late");
    EXPECT_TRUE(billboard.TryDisplayContent());
    EXPECT_EQ(shown(), "late") << "a refresh leaves the one on show alone";
    Frames(1, 4.1);
    EXPECT_EQ(shown(), "soon");

    TimedEventsDataStore::Instance()->InvalidateTimedDeals();
    // With "soon" gone a single event is left, and after its turn it has to follow itself instead
    // of leaving the label empty.
    receive({{"late", "2027-03-01"}});
    EXPECT_TRUE(billboard.TryDisplayContent());
    EXPECT_EQ(shown(), "late");
    Frames(1, 4.1);
    EXPECT_EQ(shown(), "late");
}

TEST_F(Billboards, EventsEndAndBeginByTheClock) {
    WriteTexts(R"(<Str ID="old" Loc="old"/><Str ID="new" Loc="new"/><Str ID="STR_EVENTS_BANNER_ACTIVE_EVENT" Loc="now"/>
                  <Str ID="STR_EVENTS_BANNER_FUTURE_EVENT" Loc="next"/>)");
    // Both kinds of event carry the same description of their look, a running one under config.ui
    // and an announced one under uiConfig.
    const auto look = [](const std::string& title) {
        return R"({"type": "Generic", "genericConfig": {"strings": {"title": ")" + title + R"("}}})";
    };
    const std::string running = R"({"eventInstanceId": "old", "startDate": "2027-01-01", "endDate": "2027-02-01",
                                    "config": {"ui": )" +
                                look("old") + "}}";
    // It runs for 48 hours from 3 February, so nothing runs between the end of the old event on
    // the 1st and that day.
    const std::string announced =
        R"({"eventId": "new", "startDate": "2027-02-03", "duration_hrs": 48, "uiConfig": )" + look("new") + "}";
    TimedEventsDataStore::Instance()->UpdateEntireTimedEventsData(
        {ReadRecord<TimedEventInstance_Server>(ParseJson(running))}, {},
        {ReadRecord<FutureEventSummary_Server>(ParseJson(announced))});
    auto& billboard =
        *Make(
             R"({"components": [{"class": "HomeBillboard_Events", "m_bannerTitleText": "*/Banner", "m_itemTitleText": "*/Title"}],
                  "children": [{"name": "Banner", "components": [{"class": "RectTransform"}, {"class": "TextLabel"}]},
                               {"name": "Title", "components": [{"class": "RectTransform"}, {"class": "TextLabel"}]}]})")
             .GetComponent<HomeBillboard_Events>();
    // These are the edges: the day before the end, the end itself, when the event no longer runs,
    // and the start, when the new one already does.
    const std::pair<const char*, const char*> days[] = {
        {"2027-01-31", "now: old"}, {"2027-02-01", "next: new"}, {"2027-02-03", "now: new"}};
    for (const auto& [day, said] : days) {
        const double time = QM::DateTimeHelper::ToUnixTime_Milliseconds(*QM::DateTimeHelper::ParseISOString(day));
        // The data is not sent again between the days. Only the clock moves, so the board has to
        // work out by itself what is current.
        ServerTime::SetServerTime(static_cast<std::int64_t>(time));
        EXPECT_TRUE(billboard.TryDisplayContent());
        EXPECT_EQ(The<engine::TextLabel>("Banner").Text() + ": " + The<engine::TextLabel>("Title").Text(), said);
    }
}

namespace {
class AdvertisedGoods : public testing::Test, public TestClient {};
}  // namespace

TEST_F(AdvertisedGoods, ComeInTheOrderInWhichTheyLeaveTheStore) {
    SignIn();
    OrderedMap<std::string, VirtualGood> goods;
    StoreTimersList timers;
    // Zero hours leave the good without any timer entry, which is not the same as one that has run
    // out. Two hours give an end 7'200'000 milliseconds from now.
    const auto add = [&](const std::string& id, std::vector<std::string> tags, int hoursLeft) {
        goods[id].shortCode = id;
        goods[id].tags = std::move(tags);
        if (hoursLeft > 0) timers.expiry[id].timerEnd = ServerTime::UnixMillisecondsNow() + hoursLeft * 3'600'000;
    };
    // They are added in an order that differs from the expected one. Running timers come first,
    // the shortest in front, then a good whose timer has not started. Special packs follow,
    // "buyonce" before "buymulti_2", and a plain pack is not advertised.
    add("rare", {"specialpack", "buymulti_2"}, 0);
    add("late", {"expiry_timer_5h"}, 9);
    add("rarer", {"specialpack", "buyonce"}, 0);
    add("waiting", {"expiry_timer_5h"}, 0);
    add("soon", {"expiry_timer_5h"}, 2);
    add("plain", {"pack"}, 0);
    StoreManager::Instance()->AddOrUpdateVirtualGoods(goods, {}, {}, timers);
    std::vector<std::string> shown;
    // Goods that the store holds besides these are skipped, which leaves the order of the ones
    // added here as it was.
    for (const StoreItemPtr& item : HomeBillboard_StoreItems::DisplayableItems())
        if (goods.Contains(item->StoreId())) shown.push_back(item->StoreId());
    EXPECT_THAT(shown, ElementsAre("soon", "late", "waiting", "rarer", "rare"));
}

namespace {
class BillboardsAtHome : public FrontEndClient {
protected:
    // Compares all four boards, so it fails if the named one is hidden as well as if another is
    // seen beside it.
    static bool IsAlone(const std::string& name) {
        return std::ranges::all_of(std::array{"PrimeTime", "Events", "Offer", "Good"}, [&](const std::string& board) {
            return At("Boards/" + board).GetComponent<HomeBillboard>()->Visible() == (board == name);
        });
    }
};
}  // namespace

TEST_F(BillboardsAtHome, AdvertiseOneThingAfterTheOtherAndLeadToIt) {
    // Whatever changes ends a board's turn early, so none is sure to be seen at a certain moment.
    const auto awaitAlone = [this](const std::string& name) {
        Await("the board " + name, [&] { return IsAlone(name); });
        EXPECT_TRUE(At("Boards/" + name).GetComponent<HomeBillboard>()->IsShowingSomething()) << name;
        Step("billboard_" + name);
    };
    Start();
    UnlockEventsPage();
    GoToTheBusiestDay();
    EnterFrontEnd();
    awaitAlone("PrimeTime");
    Wait(12);
    EXPECT_TRUE(IsAlone("PrimeTime")) << "it gives no turn to the others";
    // PrimeTime has kept the place to itself until now. Three days later the other three must get
    // their turns.
    Levers().MoveClock(std::chrono::milliseconds(std::chrono::days(3)).count());
    GSRequestTracker::Send(Player_ValidateLevelRequest());  // any answer tells the time
    Show("StoreScreen");                                    // the countdowns of what is seen there begin
    Wait(12);
    for (const char* const board : {"Events", "Offer", "Good"}) {
        // The tap of the round before led away from home, so each round has to return there first.
        GoHome();
        awaitAlone(board);
        Tap(std::string("Boards/") + board + "/Content");
        Wait(2);
        // The dialog of a full-screen pack is accepted for each board. Otherwise Events must lead
        // to its own screen and the other two to the store.
        EXPECT_TRUE(Shown() == (board == std::string("Events") ? "EventsScreen" : "StoreScreen") ||
                    Dialog() == "DLG_FullScreenStorePack")
            << board << " led to " << Shown() << ", " << Dialog();
    }
}
