#include "game/social/model/feeds/feed.h"

#include <algorithm>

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

void Feed::UpdateEventList(const std::vector<FeedEventData>& events) {
    m_events.clear();
    for (const FeedEventData& data : events) {
        const FeedEventPtr event = FeedEvent::Create(data.type);
        if (!event) continue;
        event->Init();
        if (event->PopulateFrom(shared_from_this(), data)) {
            m_events.push_back(event);
        } else {
            event->LocallyDestroyThisEvent();
        }
    }
    Messaging::Dispatch(Messages::OnFeedEventListUpdate, m_feedType, m_feedId);
}

void Feed::UpdateEvent(const FeedEventData& data) {
    FeedEventPtr event = GetEvent(data.id);
    const bool isNew = !event;
    if (isNew) {
        event = FeedEvent::Create(data.type);
        if (!event) return;
        event->Init();
    }
    const bool isValid = event->PopulateFrom(shared_from_this(), data);
    if (isNew && !isValid) return event->LocallyDestroyThisEvent();
    if (isNew) m_events.push_back(event);
    std::ranges::stable_sort(m_events, {}, &FeedEvent::TimeStamp);
    Messaging::Dispatch(Messages::OnFeedEventUpdate, m_feedType, m_feedId, data.id);
    if (isNew) Messaging::Dispatch(Messages::OnFeedEventListUpdate, m_feedType, m_feedId);
}

bool Feed::LocallyDestroyEvent(std::string_view eventId) {
    const auto found = std::ranges::find(m_events, eventId, &FeedEvent::EventId);
    if (found == m_events.end()) return false;
    m_events.erase(found);
    Messaging::Dispatch(Messages::OnFeedEventListUpdate, m_feedType, m_feedId);
    return true;
}
