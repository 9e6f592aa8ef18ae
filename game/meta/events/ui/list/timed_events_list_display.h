#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/meta/events/ui/list/future_event.h"
#include "game/meta/events/ui/list/timed_event_view.h"
#include "game/widgets/navigation/lists/snappable_scroll_list.h"

// The list of the events page: a panel for each event, below the label of its section.
class TimedEventsListDisplay : public SnappableScrollList {
public:
    static void Describe(engine::TypeBuilder<TimedEventsListDisplay>& type);

    // One ready-made panel for each banner that an event may name.
    struct NonGenericTemplateMapping {
        static void Describe(engine::TypeBuilder<NonGenericTemplateMapping>& type);

        std::string ID;
        engine::Ref<TimedEventView> m_eventView;
    };

    // Panels of events that are added again are used again, until RemoveUnused.
    void ClearList();
    void RemoveUnused();
    void AddClosedLabel() { AddLabel(m_closedEventsLabel); }
    void AddRunningLabel() { AddLabel(m_runningEventsLabel); }
    void AddFutureLabel() { AddLabel(m_futureEventsLabel); }
    // Each gives the panel, or none: the event has one already, or names an unknown banner.
    engine::SceneObject* AddClosedEvent(const TimedEventInstancePtr& event);
    engine::SceneObject* AddRunningEvent(const TimedEventInstancePtr& event);
    engine::SceneObject* AddFutureEvent(const FutureTimedEventPtr& event);
    engine::SceneObject* AddBannerEvent(const TimedEventInstancePtr& event);
    void ShowBackSoonPanel();
    void ShowNoEventsPanel();

    bool HasBannerPanel(const std::string& bannerId) const;
    int TotalEventCount() const;
    engine::ScrollView* ScrollRect() const { return m_listScrollView.Get(); }

    void OnCreated() override;

private:
    struct Panels {
        std::map<std::string, engine::Ref<engine::SceneObject>> shown, unused;  // by the event's id
    };

    static void AddLabel(const engine::Ref<engine::SceneObject>& label);
    engine::SceneObject* AddEvent(Panels& panels, const engine::Ref<TimedEventView>& panelTemplate,
                                  const TimedEventInstancePtr& event);
    engine::SceneObject* AddPanel(Panels& panels, engine::SceneObject& panelTemplate, const std::string& key);
    engine::SceneObject& Root() const { return *m_runningEventTemplate->sceneObject().Parent(); }

    engine::Ref<TimedEventView> m_closedEventTemplate, m_runningEventTemplate;
    engine::Ref<FutureEventView> m_futureEventTemplate;
    engine::Ref<engine::SceneObject> m_closedEventsLabel, m_runningEventsLabel, m_futureEventsLabel;
    engine::Ref<engine::SceneObject> m_backSoonFallbackPanel, m_noEventsFallbackPanel;
    std::vector<NonGenericTemplateMapping> m_bannerPanels;

    Panels m_closedEvents, m_runningEvents, m_futureEvents;
    std::vector<engine::Ref<engine::SceneObject>> m_shownBannerEvents;
};
