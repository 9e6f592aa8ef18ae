#include "game/social/model/feeds/feed.h"

#include <algorithm>
#include <utility>

#include "game/player/model/player_messages.h"

const engine::EnumTable& EnumTableOf(FeedType) {
    static constexpr engine::EnumMember members[] = {{"Unknown", 0}, {"Guild", 1}, {"Player", 2}};
    static constexpr engine::EnumTable table{"FeedType", members};
    return table;
}

Feed::Type Feed::ParseFeedType(std::string_view text) {
    return text == "player" ? Type::Player : text == "guild" ? Type::Guild : Type::Unknown;
}

FeedEventPtr Feed::GetEvent(std::string_view eventId) const {
    const auto found = std::ranges::find(m_events, eventId, &FeedEvent::EventId);
    return found == m_events.end() ? nullptr : *found;
}

bool Feed::ContainsEvent(const FeedEvent& event) const {
    return std::ranges::any_of(m_events, [&](const FeedEventPtr& held) { return held.get() == &event; });
}

bool Feed::HasMembershipInviteOrRequestWithPlayer(const std::string& playerId) const {
    return std::ranges::any_of(m_events, [&](const FeedEventPtr& event) {
        return event->IsOfType(FeedEventMembershipInvite::c_eventType) && event->PlayerId() == playerId;
    });
}

FeedEventPtr Feed::Read(const FeedEventData& data) {
    const FeedEventPtr event = FeedEvent::Create(data.type);
    return event && event->PopulateFrom(shared_from_this(), data) ? event : nullptr;
}

void Feed::UpdateEventList(const std::vector<FeedEventData>& events) {
    std::vector<FeedEventPtr> added;
    for (const FeedEventData& data : events) {
        if (const FeedEventPtr event = Read(data)) added.push_back(event);
    }
    m_events = added;
    for (const FeedEventPtr& event : added) event->OnAddedToFeed();
    TellOfList();
}

void Feed::UpdateEvent(const FeedEventData& data) {
    const FeedEventPtr known = GetEvent(data.id);
    const FeedEventPtr added = known ? nullptr : Read(data);
    if (!known && !added) return;
    if (known) known->PopulateFrom(shared_from_this(), data);
    if (added) m_events.push_back(added);
    std::ranges::stable_sort(m_events, {}, &FeedEvent::TimeStamp);
    if (added) added->OnAddedToFeed();
    Messaging::Dispatch(Messages::OnFeedEventUpdate, m_feedType, m_feedId, data.id);
    if (added) TellOfList();
}

bool Feed::LocallyDestroyEvent(std::string_view eventId) {
    const auto found = std::ranges::find(m_events, eventId, &FeedEvent::EventId);
    if (found == m_events.end()) return false;
    const FeedEventPtr removed = *found;  // `eventId` may be its own
    m_events.erase(found);
    TellOfList();
    return true;
}

// The page's badge counts who waits to be let in.
void Feed::TellOfList() {
    const int invitations = GetCountOfEventTypeInFeed<FeedEventMembershipInvite>();
    const bool isRecounted = std::exchange(m_toldInvitations, invitations) != invitations;
    Messaging::Dispatch(Messages::OnFeedEventListUpdate, m_feedType, m_feedId);
    if (isRecounted) Messaging::Dispatch(Messages::OnFENotificationCountChange, "SocialScreen");
}
