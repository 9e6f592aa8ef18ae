#pragma once

#include <memory>
#include <string>

#include "game/core/text/date_time_helper.h"
#include "game/meta/events/model/data/event_records.h"
#include "game/widgets/display/effects/generic_event_ui.h"

// An event that is announced, and hasn't begun.
struct FutureTimedEvent : IGenericEventUI {
    FutureTimedEvent(std::string eventId, QM::DateTime startTime, int duration_hrs, TimedEventUIType uiType,
                     GenericEventUIConfig genericEventUIDescription);
    // None for one that can't be shown.
    static std::shared_ptr<FutureTimedEvent> FromServerClass(const FutureEventSummary_Server& received);

    TimedEventUIType UIType() const override { return m_uiType; }
    const GenericEventUIConfig* GenericEventUIDescription() const override { return &m_genericUI; }
    std::string UniqueID() const;  // of this event at this time

    std::string EventID;
    QM::DateTime StartTimeUTC, CloseTimeUTC;
    int Duration_hrs = 0;

private:
    TimedEventUIType m_uiType;
    GenericEventUIConfig m_genericUI;
};
using FutureTimedEventPtr = std::shared_ptr<FutureTimedEvent>;
