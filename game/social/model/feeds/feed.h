#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/types/enum_table.h"
#include "game/core/messages/messaging.h"
#include "game/social/model/feeds/feed_event.h"

// Whose events a feed has. Feed::Type.
enum class FeedType { Unknown, Guild, Player };
const engine::EnumTable& EnumTableOf(FeedType);

namespace Messages {
// With the id of the player or guild whose feed it is.
inline constexpr QM::Message<FeedType, std::string> OnFeedEventListUpdate{
    "OnFeedEventListUpdate"};  // some came or went
inline constexpr QM::Message<FeedType, std::string, std::string> OnFeedEventUpdate{"OnFeedEventUpdate"};  // that event
}  // namespace Messages

// What has happened to a player, or in a guild, oldest first. It lies in the SocialDataStore.
class Feed : public std::enable_shared_from_this<Feed> {
public:
    using Type = ::FeedType;
    static Type ParseFeedType(std::string_view text);  // of the backend

    Feed(Type feedType, std::string feedId) : m_feedType(feedType), m_feedId(std::move(feedId)) {}

    Type FeedType() const { return m_feedType; }
    const std::string& FeedId() const { return m_feedId; }  // of the player or guild

    const std::vector<FeedEventPtr>& EventList() const { return m_events; }
    FeedEventPtr GetEvent(std::string_view eventId) const;  // may be none
    bool ContainsEvent(const FeedEvent& event) const;       // this very object
    template <class Kind>
    int GetCountOfEventTypeInFeed() const {
        int count = 0;
        for (const FeedEventPtr& event : m_events) count += event->IsOfType(Kind::c_eventType);
        return count;
    }
    bool HasMembershipInviteOrRequestWithPlayer(const std::string& playerId) const;

    // --- What the backend tells
    void UpdateEventList(const std::vector<FeedEventData>& events);  // in place of all
    void UpdateEvent(const FeedEventData& data);                     // that of its id, or a new one
    bool LocallyDestroyEvent(std::string_view eventId);              // false: there was none

private:
    FeedEventPtr Read(const FeedEventData& data);  // none unless the feed may keep it
    void TellOfList();

    Type m_feedType;
    std::string m_feedId;
    std::vector<FeedEventPtr> m_events;
    std::optional<int> m_toldInvitations;  // none: the badge still counts those of another feed
};
using FeedPtr = std::shared_ptr<Feed>;
