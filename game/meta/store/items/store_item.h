#pragma once

#include <chrono>
#include <optional>

#include "game/core/text/date_time_helper.h"
#include "game/online/requests/server_time.h"

// One entry of the store. So far it only knows when it expires.
class StoreItem {
public:
    enum class TimerState { NoTimer, UnstartedTimer, TimerRunning, TimerExpired };

    // The time is told only with TimerRunning.
    TimerState GetExpiryTimerState(QM::DateTime& expiryTime) const {
        expiryTime = {};
        if (!ExpiryTime) return ExpiryDuration ? TimerState::UnstartedTimer : TimerState::NoTimer;
        if (ServerTime::IsServerTimeValid() && ServerTime::UTCTimeNow() >= *ExpiryTime) return TimerState::TimerExpired;
        expiryTime = *ExpiryTime;
        return TimerState::TimerRunning;
    }

    std::optional<QM::DateTime> ExpiryTime;
    std::optional<std::chrono::seconds> ExpiryDuration;  // from a start that may be still to come
};
