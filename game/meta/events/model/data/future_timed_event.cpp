#include "game/meta/events/model/data/future_timed_event.h"

#include <chrono>
#include <utility>

FutureTimedEvent::FutureTimedEvent(std::string eventId, QM::DateTime startTime, int duration_hrs,
                                   TimedEventUIType uiType, GenericEventUIConfig genericEventUIDescription)
    : EventID(std::move(eventId)),
      StartTimeUTC(startTime),
      CloseTimeUTC(startTime + std::chrono::hours(duration_hrs)),
      Duration_hrs(duration_hrs),
      m_uiType(uiType),
      m_genericUI(std::move(genericEventUIDescription)) {}

FutureTimedEventPtr FutureTimedEvent::FromServerClass(const FutureEventSummary_Server& /*received*/) {
    return nullptr;
}

std::string FutureTimedEvent::UniqueID() const {
    const auto start = std::chrono::duration_cast<std::chrono::milliseconds>(StartTimeUTC.time_since_epoch());
    return EventID + "_" + std::to_string(start.count());
}
