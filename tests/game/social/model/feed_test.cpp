#include <gmock/gmock.h>

#include "engine/base/reset.h"
#include "game/social/model/feeds/activity_feed_provider.h"

namespace {

using testing::ElementsAre;

FeedEventData Event(const std::string& json) {
    return BaseRequest::ParseResponseOrMessage<FeedEventData>(json);
}

class FeedTest : public testing::Test {
protected:
    ~FeedTest() override { engine::ResetProcess(); }
    std::vector<std::string> Ids() const {
        std::vector<std::string> ids;
        for (const FeedEventPtr& event : feed->EventList()) ids.push_back(event->EventId());
        return ids;
    }
    template <class Kind>
    const Kind& Get(const std::string& id) const {
        return dynamic_cast<const Kind&>(*feed->GetEvent(id));
    }

    FeedPtr feed = std::make_shared<Feed>(Feed::Type::Guild, "owls");
};

TEST_F(FeedTest, KeepsWhatItCanReadOfEachKind) {
    feed->UpdateEventList({
        Event(R"({"id": "chat", "type": "chat", "playerId": "p1", "playerName": "Ada", "time": 5, "expireAt": 9,
                  "payload": {"msg": "<b>Hoot"}})"),
        Event(R"({"id": "match", "type": "match", "payload": {"sessionId": "s", "winnerIndex": 1, "matchTier": 3,
                  "players": ["p1", "p2"], "playerDisplayNames": ["Ada", "Ben"], "playerGuildNames": ["Owls", ""],
                  "playerRanks": [-1, 300], "scores": [1, 2, 3]}})"),
        Event(R"({"id": "no guild names", "type": "match", "payload": {"players": ["p1", "p2"],
                  "playerDisplayNames": ["Ada", "Ben"]}})"),
        Event(R"({"id": "nobody", "type": "match", "payload": {"players": ["p1", null],
                  "playerDisplayNames": ["Ada", "Ben"], "playerGuildNames": ["", ""]}})"),
        Event(R"({"id": "founded", "type": "guild", "payload": {"guildId": "owls", "guildEventType": "created"}})"),
        Event(R"({"id": "invite", "type": "membershipInvite", "playerId": "p2"})"),
        Event(R"({"id": "unknown card", "type": "cardDonationRequest",
                  "payload": {"unitId": "uNobody", "endTime": 9, "requestedCount": 1}})"),
        Event(R"({"id": "rename", "type": "rename", "payload": {"nameBefore": "A", "nameAfter": "B"}})"),
        Event(R"({"id": "role", "type": "roleChange", "payload": {"isPromoted": true, "newRole": 2}})"),
        Event(R"({"id": "tier", "type": "tierChange", "payload": {"tierBefore": 2, "tierAfter": 3, "tierDiff": 1}})"),
        Event(R"({"id": "same tier", "type": "tierChange", "payload": {"tierBefore": 2, "tierAfter": 2}})"),
        Event(R"({"id": "broken", "type": "chat", "payload": {"msg": 7}})"),
        Event(R"({"id": "of tomorrow", "type": "dance"})"),
    });
    EXPECT_THAT(Ids(), ElementsAre("chat", "match", "founded", "invite", "rename", "role", "tier"));

    EXPECT_EQ(Get<FeedEventChat>("chat").ChatMessage(), "<b>Hoot");
    EXPECT_EQ(Get<FeedEventChat>("chat").PlayerDisplayName(), "Ada");
    const auto& match = Get<FeedEventMatch>("match");
    EXPECT_EQ(match.GetPlayerDisplayName(1), "Ben");
    EXPECT_EQ(match.GetPlayerInitialRank(0), std::nullopt);
    EXPECT_EQ(match.GetPlayerInitialRank(1), 300);
    EXPECT_EQ(match.GetPlayerScore(1), 0) << "a list of another length counts for nothing";
    EXPECT_EQ(Get<FeedEventGuild>("founded").GuildEventSubType(), FeedEventGuild::EventSubType::Created);
    EXPECT_EQ(Get<FeedEventGuild>("founded").GuildId(), "owls");
    EXPECT_EQ(Get<FeedEventRoleChange>("role").NewRole(), GuildRole::CoLeader);
    EXPECT_EQ(feed->GetCountOfEventTypeInFeed<FeedEventMembershipInvite>(), 1);
    EXPECT_TRUE(feed->HasMembershipInviteOrRequestWithPlayer("p2"));
}

TEST_F(FeedTest, AChangedEventStaysTheSameObjectUntilItsFeedLosesIt) {
    feed->UpdateEvent(Event(R"({"id": "b", "type": "chat", "time": 20})"));
    feed->UpdateEvent(Event(R"({"id": "a", "type": "chat", "time": 10})"));
    EXPECT_THAT(Ids(), ElementsAre("a", "b"));
    const FeedEventPtr event = feed->GetEvent("a");
    feed->UpdateEvent(Event(R"({"id": "a", "type": "chat", "time": 30})"));
    EXPECT_EQ(feed->GetEvent("a"), event);
    EXPECT_THAT(Ids(), ElementsAre("b", "a"));
    EXPECT_FALSE(event->IsLocallyDestroyed());
    feed->UpdateEvent(Event(R"({"id": "a", "type": "chat", "time": 30, "payload": {"msg": "Hoot"}})"));
    feed->UpdateEvent(Event(R"({"id": "a", "type": "chat", "time": 30, "payload": {"msg": 7}})"));
    EXPECT_EQ(Get<FeedEventChat>("a").ChatMessage(), "Hoot") << "what can't be read changes nothing";

    const FeedEventPtr other = feed->GetEvent("b");
    other->LocallyDestroyThisEvent();
    EXPECT_TRUE(other->IsLocallyDestroyed());
    EXPECT_THAT(Ids(), ElementsAre("a"));
    feed = nullptr;
    EXPECT_TRUE(event->IsLocallyDestroyed());
}

}  // namespace
