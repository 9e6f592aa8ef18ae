/*
 * Turns an announced event into one that can be shown, with its closing time worked out from start
 * and length. Only events of the generic look get through; for the others FromServerClass gives
 * null.
 */
#include "game/meta/events/model/data/future_timed_event.h"

#include <algorithm>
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

FutureTimedEventPtr FutureTimedEvent::FromServerClass(const FutureEventSummary_Server& received) {
    // 8784 hours, a leap year. The length is held between 0 and this, so a negative one closes the
    // event at its start and a huge one can't push the date out of range.
    constexpr int c_mostHours = 24 * 366;
    const auto start = QM::DateTimeHelper::ParseISOString(received.startDate);
    if (!start || !received.uiConfig || !received.uiConfig->genericConfig) return nullptr;
    if (TimedEventUITypeOf(received.uiConfig->type) != TimedEventUIType::Generic) return nullptr;
    return std::make_shared<FutureTimedEvent>(received.eventId, *start,
                                              std::clamp(received.duration_hrs, 0, c_mostHours),
                                              TimedEventUIType::Generic, *received.uiConfig->genericConfig);
}

std::string FutureTimedEvent::UniqueID() const {
    // The start is part of the id, so an event announced for two dates gives two ids. A start one
    // second after the epoch gives "cup_1000" for the event "cup".
    const auto start = std::chrono::duration_cast<std::chrono::milliseconds>(StartTimeUTC.time_since_epoch());
    return EventID + "_" + std::to_string(start.count());
}
