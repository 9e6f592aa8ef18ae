/*
 * Holds three components for an event that has not started, each keeping its own pointer to that
 * event. The list of the events page sets the same event on the view and on the controller of one
 * panel, since neither passes it to the other.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/canvas/text_label.h"
#include "game/core/components/cached_component.h"
#include "game/meta/events/model/data/future_timed_event.h"
#include "game/meta/events/ui/themes/theme_parts.h"
#include "game/ui/text/data_binding.h"
#include "game/widgets/currency/timers/front_end_timer.h"

// Offers an event that is announced to bindings.
class FutureEventView : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<FutureEventView>& type);

    // This is a reference to the member itself, so it shows another event after the next
    // SetFutureEvent; copy it to keep the old one.
    const FutureTimedEventPtr& FutureEvent() const { return m_futureEvent; }
    void SetFutureEvent(const FutureTimedEventPtr& futureEvent);

    // The keys here and below are the ones TimedEventView uses for its members of the same names.
    std::string EventTitle() const { return TextOfTheme("title"); }
    std::string EventGroupTitle() const { return TextOfTheme("groupTitle"); }
    std::string RelativeTimeString() const;  // "March", "In 5 days" or "Soon"; empty without an event
    static std::string GetSeasonString(QM::DateTime dateTime);

private:
    std::string TextOfTheme(const char* key) const;

    FutureTimedEventPtr m_futureEvent;
};

// Its button explains the rules of the event.
class FutureEventController : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FutureEventController>& type);

    // Only stores the pointer: no binding is refreshed here.
    void SetFutureEvent(FutureTimedEventPtr futureEvent) { m_futureEvent = std::move(futureEvent); }
    void OnRulesClicked();

private:
    FutureTimedEventPtr m_futureEvent;
};

// A row of the developers' list.
class UIFutureTimedEvent : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<UIFutureTimedEvent>& type);

    void Populate(const FutureTimedEventPtr& instance);

private:
    engine::Ref<engine::SceneObject> m_root;
    engine::Ref<engine::TextLabel> m_idText;
    engine::Ref<FrontEndTimer> m_startTimer;
    std::vector<engine::Ref<GenericEventUIImage>> m_genericEventImages;

    FutureTimedEventPtr m_displayedEvent;
};
