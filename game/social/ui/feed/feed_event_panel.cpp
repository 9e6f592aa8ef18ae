#include "game/social/ui/feed/feed_event_panel.h"

#include "game/social/ui/feed/feed_panel.h"

void FeedEventPanel::Describe(engine::TypeBuilder<FeedEventPanel>& type) {
    type.Class<engine::Component>("FeedEventPanel");
    type.Field("m_contentRoot", &FeedEventPanel::m_contentRoot);
    type.Field("m_eventAge", &FeedEventPanel::m_eventAge);
}

void FeedEventPanel::Init(UIPanel_Feed& feedPanel, const FeedPtr& feed, const FeedEventPtr& feedEvent) {
    m_feedPanel = feedPanel;
    m_feed = feed;
    m_feedEvent = feedEvent;
    m_rootLayoutElement = GetComponent<engine::LayoutElement>();
    Refresh();
}

void FeedEventPanel::Refresh() {
    UpdateEventAge();
}

void FeedEventPanel::Hide() {
    sceneObject().SetActive(false);
}

// --- Not there yet

void FeedEventPanel::UpdateEventAge() {}
void FeedEventPanel::OnEnabled() {}
void FeedEventPanel::OnUpdate() {}
void FeedEventPanel::OnDisabled() {}
