/*
 * Builds the events page from panels that are cloned from hidden templates and kept in one map for
 * each section, by the event's id. A rebuild calls ClearList, then adds labels and events in the
 * order they should appear, then calls RemoveUnused. Each addition goes to the end of its parent,
 * so the order of the calls is the order on the page. Panels of events that are added again are
 * taken back from the unused map, and the rest are destroyed at the end. Banner panels are never
 * cloned: they are ready-made and only shown or hidden.
 */
#include "game/meta/events/ui/list/timed_events_list_display.h"

#include <algorithm>
#include <utility>

#include "engine/objects/scene_object.h"
#include "game/frontend/rewards/rewards_list.h"
#include "game/meta/events/ui/details/active_event_controller.h"
#include "game/meta/events/ui/themes/dress_in_theme.h"
#include "game/widgets/parts.h"

void TimedEventsListDisplay::NonGenericTemplateMapping::Describe(engine::TypeBuilder<NonGenericTemplateMapping>& type) {
    type.Record("NonGenericTemplateMapping");
    ENGINE_FIELDS(ID, m_eventView);
}

void TimedEventsListDisplay::Describe(engine::TypeBuilder<TimedEventsListDisplay>& type) {
    type.Class<SnappableScrollList>("TimedEventsListDisplay");
    ENGINE_FIELDS(m_closedEventTemplate, m_runningEventTemplate, m_futureEventTemplate, m_closedEventsLabel,
                  m_runningEventsLabel, m_futureEventsLabel, m_backSoonFallbackPanel, m_noEventsFallbackPanel,
                  m_bannerPanels);
}

// The templates are objects in the scene themselves, so they are hidden here and only their clones
// are shown.
void TimedEventsListDisplay::OnCreated() {
    for (const NonGenericTemplateMapping& banner : m_bannerPanels) ShowPart(banner.m_eventView, false);
    ShowPart(m_closedEventTemplate, false);
    ShowPart(m_runningEventTemplate, false);
    ShowPart(m_futureEventTemplate, false);
    for (const auto& label : {m_closedEventsLabel, m_runningEventsLabel, m_futureEventsLabel}) ShowPart(label, false);
}

void TimedEventsListDisplay::ClearList() {
    for (Panels* const panels : {&m_closedEvents, &m_runningEvents, &m_futureEvents}) {
        // Panels still unused from an earlier call are kept along with the shown ones. If A and B
        // were cleared and only A was added again, a second ClearList makes both unused; without
        // the merge, B would drop out of the maps and nothing would destroy its panel.
        panels->shown.merge(panels->unused);
        panels->unused = std::exchange(panels->shown, {});
    }
    for (const auto& label : {m_closedEventsLabel, m_runningEventsLabel, m_futureEventsLabel}) ShowPart(label, false);
    // These panels belong to the scene, so they are hidden and not destroyed. Emptying the list
    // also takes them out of TotalEventCount.
    for (const auto& banner : std::exchange(m_shownBannerEvents, {})) ShowPart(banner, false);
    ShowPart(m_backSoonFallbackPanel, false);
    ShowPart(m_noEventsFallbackPanel, false);
}

// Call this after the last event has been added, since a panel destroyed here can't be used again.
void TimedEventsListDisplay::RemoveUnused() {
    for (Panels* const panels : {&m_closedEvents, &m_runningEvents, &m_futureEvents}) {
        for (const auto& [key, panel] : std::exchange(panels->unused, {})) {
            // Hides the panel at once, whenever its destruction takes effect.
            panel->SetActive(false);
            engine::Destroy(panel.Get());
        }
    }
}

bool TimedEventsListDisplay::HasBannerPanel(const std::string& bannerId) const {
    return std::ranges::find(m_bannerPanels, bannerId, &NonGenericTemplateMapping::ID) != m_bannerPanels.end();
}

// Unused panels don't count, so the total is 0 right after ClearList even though old panels still
// exist.
int TimedEventsListDisplay::TotalEventCount() const {
    return static_cast<int>(m_closedEvents.shown.size() + m_runningEvents.shown.size() + m_futureEvents.shown.size() +
                            m_shownBannerEvents.size());
}

void TimedEventsListDisplay::ShowBackSoonPanel() {
    ShowPart(m_backSoonFallbackPanel, true);
}

void TimedEventsListDisplay::ShowNoEventsPanel() {
    ShowPart(m_noEventsFallbackPanel, true);
}

// --- Adding

void TimedEventsListDisplay::AddLabel(const engine::Ref<engine::SceneObject>& label) {
    if (!label) return;
    // The last index is one below the count: among 8 children the label moves to 7, below all that
    // was added before.
    label->SetSiblingIndex(label->Parent()->ChildCount() - 1);
    label->SetActive(true);
}

engine::SceneObject* TimedEventsListDisplay::AddPanel(Panels& panels, engine::SceneObject& panelTemplate,
                                                      const std::string& key) {
    // An id gets one panel in a section; the sections have separate maps and don't check each
    // other.
    if (panels.shown.contains(key)) return nullptr;
    auto known = panels.unused.extract(key);
    // Taking the node out of the unused map saves the panel from RemoveUnused. All sections clone
    // into the parent of the running template.
    engine::SceneObject& panel = known ? *known.mapped() : engine::Instantiate(panelTemplate, &Root());
    panel.SetName("Event_" + key);
    // A panel that is used again still has its old place, so it is moved to the end like a new
    // one.
    panel.SetSiblingIndex(Root().ChildCount() - 1);
    panels.shown.emplace(key, panel);
    return &panel;
}

engine::SceneObject* TimedEventsListDisplay::AddEvent(Panels& panels, const engine::Ref<TimedEventView>& panelTemplate,
                                                      const TimedEventInstancePtr& event) {
    engine::SceneObject* const panel = AddPanel(panels, panelTemplate->sceneObject(), event->EventInstanceID);
    if (!panel) return nullptr;
    // The template is a TimedEventView, so its clones have one as well.
    auto& view = *panel->GetComponent<TimedEventView>();
    view.SetActiveEvent(event);
    // The rewards are read from the view, so it must have its event by now. A new clone is still
    // hidden, hence the search among inactive objects.
    if (auto* const next = panel->GetComponentBelow<UIRewardsList>(engine::Inactive::Include))
        next->ShowGenericRewards(view.NextRewardsExcludingFinal());
    if (auto* const buttons = panel->GetComponent<ActiveEventController>()) buttons->SetActiveEvent(event);
    DressInTheme(*panel, event);
    // Shown last, when the texts, rewards and theme are in place.
    panel->SetActive(true);
    return panel;
}

engine::SceneObject* TimedEventsListDisplay::AddClosedEvent(const TimedEventInstancePtr& event) {
    return AddEvent(m_closedEvents, m_closedEventTemplate, event);
}

engine::SceneObject* TimedEventsListDisplay::AddRunningEvent(const TimedEventInstancePtr& event) {
    return AddEvent(m_runningEvents, m_runningEventTemplate, event);
}

engine::SceneObject* TimedEventsListDisplay::AddFutureEvent(const FutureTimedEventPtr& event) {
    engine::SceneObject* const panel =
        AddPanel(m_futureEvents, m_futureEventTemplate->sceneObject(), event->UniqueID());
    if (!panel) return nullptr;
    panel->GetComponent<FutureEventView>()->SetFutureEvent(event);
    if (auto* const controller = panel->GetComponent<FutureEventController>()) controller->SetFutureEvent(event);
    DressInTheme(*panel, event);
    panel->SetActive(true);
    return panel;
}

engine::SceneObject* TimedEventsListDisplay::AddBannerEvent(const TimedEventInstancePtr& event) {
    const BannerEventUIConfig* const look = event->BannerEventUIDescription();
    // An event that describes no banner gets no panel here.
    if (!look) return nullptr;
    const auto found = std::ranges::find(m_bannerPanels, look->bannerId, &NonGenericTemplateMapping::ID);
    if (found == m_bannerPanels.end() || !found->m_eventView) return nullptr;
    found->m_eventView->SetActiveEvent(event);
    engine::SceneObject& panel = found->m_eventView->sceneObject();
    panel.SetActive(true);
    // Noted so that ClearList can hide the panel and TotalEventCount can count it.
    m_shownBannerEvents.emplace_back(panel);
    return &panel;
}
