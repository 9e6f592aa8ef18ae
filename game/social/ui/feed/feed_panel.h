#pragma once

#include <string>
#include <vector>

#include "engine/canvas/scroll_view.h"
#include "engine/canvas/text_input.h"
#include "game/core/messages/listening.h"
#include "game/social/ui/feed/feed_event_panel.h"
#include "game/ui/input/buttons/button_new.h"
#include "game/ui/panels/panel.h"

// A feed as a list of panels, the newest at the bottom: the guild's chat, or what has happened to the player.
class UIPanel_Feed : public UIPanel {
public:
    static void Describe(engine::TypeBuilder<UIPanel_Feed>& type);

    // Which panel shows a kind of event. The first that fits is taken, so the own ones come before all.
    struct FeedEventPanelDef {
        enum class Filter { None, SelfOnly };
        friend const engine::EnumTable& EnumTableOf(Filter);
        static void Describe(engine::TypeBuilder<FeedEventPanelDef>& type);

        bool MatchesFilter(const FeedEvent& feedEvent) const;

        std::string m_feedEventClassName;
        engine::Ref<FeedEventPanel> m_panelTemplate;
        Filter m_filter = Filter::None;
    };

    // Only events of that kind; the same word again, and all are shown.
    void ApplyEventFilter(const std::string& eventType);
    void ClearEventFilter() { ApplyEventFilter({}); }

    void ScrollToBottom() { m_scrollToBottom = true; }
    void SendUserMessage();                         // what stands in the field
    void OnElementExpanded(FeedEventPanel& panel);  // its height is about to change
    void OnEventExpired(FeedEventPanel& panel);     // it goes, whatever its feed has now

    // World heights, between which a panel can be seen.
    float FeedCullingTop() const { return m_contentsCullingYMax; }
    float FeedCullingBottom() const { return m_contentsCullingYMin; }

    const std::vector<engine::Ref<FeedEventPanel>>& EventPanels() const { return m_eventPanels; }  // the oldest first

    void OnCreated() override;
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    // --- Which feed it shows
    std::string WantedFeedId() const;
    void OnPlayerGuildStateChanged();
    void RefreshFeedState();
    void RefreshCardRequestButton();
    void OnFeedEventListUpdate(FeedType feedType, const std::string& feedId);
    void RefreshFeed();

    // --- Its panels
    const FeedEventPanelDef* DefinitionFor(const FeedEvent& event) const;
    bool TakeEvents(const FeedPtr& feed, const std::vector<FeedEventPtr>& events);
    bool BuildPanels(const FeedPtr& feed, const std::vector<FeedEventPtr>& events);
    FeedEventPanel& SpawnPanel(const FeedEventPanelDef& definition, const FeedPtr& feed, const FeedEventPtr& event);
    void PutInOrder(std::size_t place);
    void RemoveAllPanels();
    bool PassesFilter(const FeedEvent& event) const;

    // --- Scrolling
    struct Place;
    Place PlaceOfView() const;
    void KeepView(const Place& place);  // after panels came or went
    bool IsAtBottom() const;
    void RebuildLayout();
    void ReadCullingBounds();
    void UpdateScrolling();

    // --- Writing
    void OnEndEdit();
    void GiveBack(const std::string& message);

    static constexpr float c_autoScrollRate = 4;  // a second
    static constexpr float c_isAtBottomThreshold = 0.05f;
    static constexpr int c_maxDisplayedEventCount = 100;
    static constexpr int c_panelsPerFrame = 4;  // more would hold up the frame in which the feed is first shown

    FeedType m_feedType = FeedType::Guild;
    engine::Ref<engine::RectTransform> m_contentPanel;
    engine::Ref<engine::ScrollView> m_scrollRect;
    engine::Ref<engine::RectTransform> m_cullingBoundsTop, m_cullingBoundsBot;
    std::vector<FeedEventPanelDef> m_panelDefinitions;
    engine::Ref<engine::RectTransform> m_contentBottomPadding;  // may be none; stays the last
    engine::Ref<engine::TextInput> m_userMessageEntryField;     // may be none
    bool m_restoreScrollPosition = false;
    engine::Ref<UIButton_Cor_New> m_cardRequestButton;  // may be none
    engine::Ref<engine::SceneObject> m_emptyNotice;     // may be none; shown while there is no event
    std::string m_audioOnSent;

    std::vector<engine::Ref<FeedEventPanel>> m_eventPanels;  // the oldest first
    std::string m_feedId;
    std::string m_activeEventFilter;
    bool m_isBuilding = false;  // some events have no panel yet
    bool m_feedChangedOnRefresh = false;

    bool m_scrollToBottom = false;
    bool m_snapToBottom = true;
    float m_scrollLerpTimer = 0;
    float m_scrollLerpFrom = 0;
    float m_viewHeight = 0;  // for which the feed is laid out
    float m_contentsCullingYMax = 0;
    float m_contentsCullingYMin = 0;
    bool m_keepsFocus = false;  // the next line can be typed at once

    QM::Listening m_listening;
};
