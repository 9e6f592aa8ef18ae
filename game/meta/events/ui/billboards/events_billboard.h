#pragma once

#include "game/frontend/home/home_billboard.h"
#include "game/meta/events/model/data/timed_events_data_store.h"
#include "game/meta/events/ui/themes/theme_parts.h"

// The events that run, in turn; without any, the next one to come. Between two lists of events the clock tells which
// have ended or begun.
class HomeBillboard_Events : public HomeBillboard {
public:
    static void Describe(engine::TypeBuilder<HomeBillboard_Events>& type);

    bool IsShowingSomething() const override { return m_displayedEvent != nullptr; }
    bool TryDisplayContent() override;
    void RefreshCountdownTimer() override;
    void ClearAppearance() override;
    void OnClicked() override;

    void OnEnabled() override;
    void OnUpdate() override;

protected:
    bool HasFirstAnswer() const override;

private:
    void OnPageShown(BaseScreen* screen);
    void CycleToNextActiveEvent();
    void PopulateWithEvent(const GenericEventUIPtr& event);

    engine::Ref<GenericEventUIImage> m_genericEventImage;
    engine::Ref<GenericEventUITint> m_genericEventTint;
    engine::Ref<GenericEventUIGradient> m_genericEventGradient;
    float m_eventCyclePeriod = 4;  // seconds

    std::vector<TimedEventInstancePtr> m_cycledActiveEvents;  // the first to close first
    TimedEventInstancePtr m_displayedActiveEvent;
    FutureTimedEventPtr m_displayedFutureEvent;
    GenericEventUIPtr m_displayedEvent;  // one of these two
    bool m_isOn = false;                 // as its ribbon says
    float m_eventCycleTimer = -1;        // below 0: there is nothing to change to
};
