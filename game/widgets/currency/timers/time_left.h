#pragma once

#include <chrono>
#include <optional>

#include "game/core/text/date_time_helper.h"
#include "game/online/requests/server_time.h"

// Coarse enough for the time between any two dates.
using TimeLeft = std::chrono::microseconds;

// By the server's clock; below 0 after the end, and none while that clock is not known.
inline std::optional<TimeLeft> TimeUntil(QM::DateTime end) {
    if (!ServerTime::IsServerTimeValid()) return std::nullopt;
    const auto sinceEpoch = [](QM::DateTime time) { return std::chrono::floor<TimeLeft>(time.time_since_epoch()); };
    return sinceEpoch(end) - sinceEpoch(ServerTime::UTCTimeNow());
}

inline bool IsStillAhead(QM::DateTime end) {
    return TimeUntil(end) > TimeLeft::zero();
}

inline double TotalHours(TimeLeft time) {
    return std::chrono::duration<double, std::chrono::hours::period>(time).count();
}
