#include "game/social/ui/feed/feed_event_panel.h"

#include "engine/canvas/rect_transform.h"
#include "engine/time/clock.h"
#include "game/online/requests/server_time.h"
#include "game/social/ui/feed/feed_panel.h"
#include "game/widgets/navigation/lists/list_parts.h"

void FeedEventPanel::Describe(engine::TypeBuilder<FeedEventPanel>& type) {
    type.Class<engine::Component>("FeedEventPanel");
    ENGINE_FIELDS(m_contentRoot, m_eventAge);
}

void FeedEventPanel::Init(UIPanel_Feed& feedPanel, const FeedPtr& feed, const FeedEventPtr& feedEvent) {
    const bool isAnother = feedEvent != m_feedEvent;  // what changes in the same one is told by a message
    m_feedPanel = feedPanel;
    m_feed = feed;
    m_feedEvent = feedEvent;
    m_rootLayoutElement = GetComponent<engine::LayoutElement>();
    if (isAnother) Refresh();
}

void FeedEventPanel::Refresh() {
    UpdateEventAge();
}

void FeedEventPanel::Hide() {
    sceneObject().SetActive(false);
}

void FeedEventPanel::UpdateEventAge() {
    constexpr float c_steps = 1;  // seconds
    m_ageTimer = c_steps;
    if (m_eventAge && m_feedEvent) m_eventAge->SetText(m_feedEvent->GetEventAgeString());
}

// --- Its life

void FeedEventPanel::OnEnabled() {
    m_listening.To(Messages::OnFeedEventUpdate, this, &FeedEventPanel::OnFeedEventUpdate);
    if (m_feedEvent) Refresh();  // it heard nothing while a filter hid it
}

void FeedEventPanel::OnDisabled() {
    m_listening.Stop();
}

void FeedEventPanel::OnFeedEventUpdate(FeedType /*feedType*/, const std::string& /*feedId*/,
                                       const std::string& eventId) {
    if (m_feedEvent && m_feedEvent->EventId() == eventId) Refresh();
}

void FeedEventPanel::OnUpdate() {
    if (!m_feedEvent || !m_feedPanel) return;
    if (HasExpired()) return m_feedPanel->OnEventExpired(*this);
    const bool isInView = IsInView();
    if (m_contentRoot && m_contentRoot->IsActive() != isInView) m_contentRoot->SetActive(isInView);
    m_ageTimer -= engine::Clock::UnscaledDeltaTime();
    if (isInView && m_ageTimer <= 0) UpdateEventAge();
}

bool FeedEventPanel::HasExpired() const {
    return ServerTime::IsServerTimeValid() && ServerTime::UTCTimeNow() >= m_feedEvent->ExpiryTime();
}

bool FeedEventPanel::IsInView() const {
    const engine::RectTransform* const area = engine::RectTransform::Of(sceneObject());
    return !area || LiesBetween(*area, m_feedPanel->FeedCullingBottom(), m_feedPanel->FeedCullingTop());
}
