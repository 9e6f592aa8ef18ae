#include "game/social/ui/feed/feed_filter_cycler.h"
#include "game/social/ui/feed/feed_panel.h"
#include "tests/game/social/ui/guild_member.h"

namespace {

constexpr std::int64_t c_minute = 60'000;

// The guild's chat, with events that the test writes down. The later they are named, the newer they are.
class ChatTest : public GuildMember {
protected:
    void SetUp() override {
        GuildMember::SetUp();
        BeIn(GuildRole::Officer);
    }
    static FeedEventData Event(const std::string& id, const std::string& type, const std::string& payload,
                               std::int64_t age = c_minute) {
        FeedEventData event;
        event.id = id;
        event.type = type;
        event.playerId = event.playerDisplayName = "Ada";
        event.timeStamp = ServerTime::UnixMillisecondsNow() - age;
        event.expireAt = ServerTime::UnixMillisecondsNow() + 60 * c_minute;
        event.payload = *services::Json::Parse(payload);
        return event;
    }
    static FeedEventData Line(const std::string& id, std::int64_t age = c_minute, const std::string& text = "Hoot") {
        return Event(id, "chat", R"({"msg": ")" + text + R"("})", age);
    }
    static void Fill(const std::vector<FeedEventData>& events) {
        Store().UpdateFeedEvents(FeedType::Guild, c_guild, events);
    }
    static void Push(const FeedEventData& event, bool deleted = false) {
        Store().UpdateFeedEvent(FeedType::Guild, c_guild, event, deleted);
    }
    void Open() {
        engine::SceneObject& page = Place("frontend/feed/chat");
        m_page = page;
        m_feed = PartOf<UIPanel_Feed>(page, "Feed");
        RunUntil([&] { return m_feed->EventPanels().size() >= 1; });
        RunFor(1);
    }
    std::string Shown() const {  // by id, from the top
        std::string shown;
        for (const auto& panel : m_feed->EventPanels())
            if (panel->sceneObject().IsActive()) shown += (shown.empty() ? "" : " ") + panel->FeedEvent()->EventId();
        return shown;
    }
    engine::ScrollView& Scroll() const { return *m_feed->GetComponent<engine::ScrollView>(); }

    engine::Ref<engine::SceneObject> m_page;
    engine::Ref<UIPanel_Feed> m_feed;
};

TEST_F(ChatTest, KeepsTheOrderOfTimeAndTakesWhatTheFeedHasNow) {
    Fill({Line("b", 2 * c_minute), Line("a", 3 * c_minute), Event("new", "guild", R"({"guildEventType": "joined"})")});
    Open();
    EXPECT_EQ(Shown(), "a b new");
    Push(Line("between", 5 * c_minute / 2));
    Push(Line("a"), true);
    EXPECT_EQ(Shown(), "between b new");
    const FeedEventPanel* const kept = m_feed->EventPanels()[1].Get();
    Fill({Line("b", 2 * c_minute, "Changed"), Line("last", 0)});
    EXPECT_EQ(Shown(), "b last");
    EXPECT_EQ(m_feed->EventPanels()[0].Get(), kept);
    EXPECT_FALSE(kept->FeedEvent()->IsLocallyDestroyed());
    EXPECT_EQ(Says(kept->sceneObject(), "Message"), "Changed");
}

TEST_F(ChatTest, AnExpiredEventGoesAlsoWhenItsFeedWasReset) {
    FeedEventData brief = Line("brief");
    brief.expireAt = ServerTime::UnixMillisecondsNow() + 2000;
    Fill({brief, Line("stays")});
    Open();
    Store().ResetFeeds();
    Messaging::Dispatch(Messages::OnPlayerGuildStateChanged);  // as after each lost connection
    EXPECT_FALSE(m_feed->sceneObject().FindChild("Empty")->IsActive());
    RunUntil([&] { return Shown() == "stays"; });
    EXPECT_EQ(Shown(), "stays");
}

TEST_F(ChatTest, AHundredEventsAreBuiltFromTheNewestOnAndLeaveTheReaderInPlace) {
    std::vector<FeedEventData> events;
    for (int i = 0; i < 100; ++i) events.push_back(Line(std::to_string(i), (101 - i) * c_minute));
    Fill(events);
    Open();
    RunUntil([&] { return m_feed->EventPanels().size() == 100; });
    RunFor(0.5);
    EXPECT_NEAR(Scroll().NormalizedPosition(engine::Axis::Vertical), 0, 0.001f) << "the end stays in view";

    Scroll().SetNormalizedPosition(engine::Axis::Vertical, 0.5f);
    RunFor(0.5);
    const FeedEventPanel& read = *m_feed->EventPanels()[50];
    const float height = read.transform().Position().y;
    Push(Line("newest", 0));
    Push(events[0], true);
    RunFor(0.5);
    EXPECT_NEAR(read.transform().Position().y, height, 0.01f);
    int contents = 0;
    for (const auto& panel : m_feed->EventPanels()) contents += panel->sceneObject().FindChild("Content")->IsActive();
    EXPECT_LT(contents, 15) << "what is out of view is switched off";
}

TEST_F(ChatTest, WhatCameMeanwhileIsInViewAtOnce) {
    std::vector<FeedEventData> events;
    for (int i = 0; i < 20; ++i) events.push_back(Line(std::to_string(i), (21 - i) * c_minute));
    Fill(events);
    Open();
    engine::SceneObject& tab = *m_feed->sceneObject().Parent()->Parent();
    tab.SetActive(false);
    for (int i = 0; i < 5; ++i) Push(Line("new" + std::to_string(i), 0));
    tab.SetActive(true);
    EXPECT_NEAR(Scroll().NormalizedPosition(engine::Axis::Vertical), 0, 0.001f);
}

TEST_F(ChatTest, TheNewestLineStaysInViewWhenTheWindowGetsFlatter) {
    for (const int lines : {2, 20}) {
        std::vector<FeedEventData> events;
        for (int i = 0; i < lines; ++i) events.push_back(Line(std::to_string(i), (lines - i) * c_minute));
        Fill(events);
        Open();
        auto& page = *engine::RectTransform::Of(*m_page);
        page.SetSize(engine::Axis::Vertical, page.GetRect().height * 0.6f);
        RunFor(0.5);
        EXPECT_TRUE(m_feed->EventPanels().back()->sceneObject().FindChild("Content")->IsActive()) << lines;
        engine::DestroyNow(m_page.Get());
    }
}

TEST_F(ChatTest, WhoReadsStaysInPlaceWhenTheWindowGetsFlatter) {
    std::vector<FeedEventData> events;
    for (int i = 0; i < 20; ++i) events.push_back(Line(std::to_string(i), (21 - i) * c_minute));
    Fill(events);
    Open();
    Scroll().SetNormalizedPosition(engine::Axis::Vertical, 0.5f);
    RunFor(0.5);
    const float scrolled = Scroll().Content()->AnchoredPosition().y;
    auto& page = *engine::RectTransform::Of(*m_page);
    page.SetSize(engine::Axis::Vertical, page.GetRect().height * 0.6f);
    RunFor(0.5);
    EXPECT_NEAR(Scroll().Content()->AnchoredPosition().y, scrolled, 0.01f);
}

TEST_F(ChatTest, IsNarrowedToWhatTheRoleMaySeeAndBeginsAnew) {
    Fill({Line("line"), Event("match", "match", R"({"players": ["a", "b"], "playerDisplayNames": ["Ada", "Ben"],
                                                    "playerGuildNames": ["", ""], "matchTier": 1})")});
    Open();
    auto& filter = PartOf<FeedFilterCycler>(*m_page, "Filter");
    filter.CycleFilter();
    EXPECT_EQ(Shown(), "line");
    m_feed->sceneObject().Parent()->Parent()->SetActive(false);
    m_feed->sceneObject().Parent()->Parent()->SetActive(true);
    RunFor(0.2);
    EXPECT_EQ(Shown(), "line match");
    filter.CycleFilter();
    EXPECT_EQ(Shown(), "line");
}

TEST_F(ChatTest, EveryKindTellsItsSentence) {
    const struct {
        const char *type, *payload, *label, *says;
    } cases[] = {
        {"guild", R"({"guildEventType": "left"})", "Sentence", "Ada</color> has left the guild"},
        {"rename", R"({"nameBefore": "A", "nameAfter": "<b>B"})", "Sentence", "A is now called <color="},
        {"roleChange", R"({"isPromoted": true, "newRole": 1, "actingPlayerName": "Eve"})", "Sentence", ": Officer"},
        {"membershipInvite", "{}", "Sentence", "Into the guild: "},
        {"tierChange", R"({"tierBefore": 1, "tierAfter": 2, "tierDiff": 1})", "Sentence", "a new realm"},
        {"match", R"({"players": ["Ben", "Ada"], "playerDisplayNames": ["Ben", "Ada"], "playerGuildNames": ["", ""]})",
         "Name1", "Ada"},
        {"chat", R"({"msg": "<b>Hoot"})", "Message", "<b>Hoot"},
    };
    std::vector<FeedEventData> events;
    for (const auto& one : cases) events.push_back(Event(one.type, one.type, one.payload));
    events.push_back(Event("unknown", "guild", R"({"guildEventType": "moved"})"));
    Fill(events);
    Open();
    RunUntil([&] { return m_feed->EventPanels().size() == std::size(events); });
    RunFor(0.2);
    ASSERT_EQ(m_feed->EventPanels().size(), std::size(events));
    EXPECT_FALSE(m_feed->EventPanels().back()->sceneObject().IsActive()) << "it has nothing to say";
    for (std::size_t i = 0; i < std::size(cases); ++i) {
        EXPECT_THAT(Says(m_feed->EventPanels()[i]->sceneObject(), cases[i].label), testing::HasSubstr(cases[i].says));
    }
}

}  // namespace
