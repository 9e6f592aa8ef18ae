#pragma once

#include <string>

#include "engine/canvas/layout_element.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "game/core/messages/listening.h"
#include "game/social/model/feeds/feed.h"

class UIPanel_Feed;

// One event in a feed's list. Each kind has a panel of its own, whose overrides call these.
class FeedEventPanel : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FeedEventPanel>& type);

    // Again whenever the feed may have another object for the event.
    void Init(UIPanel_Feed& feedPanel, const FeedPtr& feed, const FeedEventPtr& feedEvent);
    virtual void Refresh();  // after Init, and whenever the event has changed
    void Hide();
    void UpdateEventAge();

    const FeedPtr& Feed() const { return m_feed; }
    const FeedEventPtr& FeedEvent() const { return m_feedEvent; }  // that which the feed has now
    UIPanel_Feed* FeedPanel() const { return m_feedPanel.Get(); }

    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

protected:
    // The event as a kind; none when it is another one.
    template <class Kind>
    const Kind* EventAs() const {
        return dynamic_cast<const Kind*>(m_feedEvent.get());
    }
    engine::LayoutElement* RootLayoutElement() const { return m_rootLayoutElement.Get(); }  // its height is the panel's

private:
    void OnFeedEventUpdate(FeedType feedType, const std::string& feedId, const std::string& eventId);
    bool HasExpired() const;
    bool IsInView() const;

    engine::Ref<engine::SceneObject> m_contentRoot;  // off while the panel is out of view
    engine::Ref<engine::TextLabel> m_eventAge;

    engine::Ref<engine::LayoutElement> m_rootLayoutElement;
    FeedPtr m_feed;
    FeedEventPtr m_feedEvent;
    engine::Ref<UIPanel_Feed> m_feedPanel;
    float m_ageTimer = 0;  // seconds until the age may be another one
    QM::Listening m_listening;
};
