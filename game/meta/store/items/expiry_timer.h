/*
 * Keeps either a length that waits for its start or an end time, and derives the timer's state
 * from these two whenever it is asked. The setters fill one and clear the other, so at most one is
 * set; with neither there is no timer. Nothing ticks here: a running timer turns into an expired
 * one only because a later call compares its end with the server's clock.
 */
#pragma once

#include <chrono>
#include <cstdint>
#include <optional>

#include "game/core/text/date_time_helper.h"
#include "game/online/requests/server_time.h"

// Until when something is on offer, by the server's clock. It may be a length whose start is still to come.
class ExpiryTimer {
public:
    enum class TimerState { NoTimer, UnstartedTimer, TimerRunning, TimerExpired };

    void SetTimerUnstarted(std::chrono::seconds duration) {
        m_expiryDuration = duration;
        m_expiryTimeUTC.reset();
    }
    void SetTimerRunning(QM::DateTime endTime) {
        m_expiryDuration.reset();
        m_expiryTimeUTC = endTime;
    }
    void SetupPreviouslyStartedExpiryTimer(std::int64_t unixMilliseconds) {
        SetTimerRunning(QM::DateTimeHelper::FromUnixTime_Milliseconds(unixMilliseconds));
    }
    void CancelTimer() {
        m_expiryDuration.reset();
        m_expiryTimeUTC.reset();
    }

    // Without the server's clock an end is never reached.
    TimerState GetExpiryTimerState() const {
        if (!m_expiryTimeUTC) return m_expiryDuration ? TimerState::UnstartedTimer : TimerState::NoTimer;
        return HasPassedIn(std::chrono::seconds(0)) ? TimerState::TimerExpired : TimerState::TimerRunning;
    }
    bool IsExpiryTimerRunning() const { return GetExpiryTimerState() == TimerState::TimerRunning; }
    bool IsExpiryTimerRunningOrPending() const {
        return IsExpiryTimerRunning() || GetExpiryTimerState() == TimerState::UnstartedTimer;
    }
    std::optional<QM::DateTime> GetExpiryTimeIfTimerIsActive() const {
        return IsExpiryTimerRunning() ? m_expiryTimeUTC : std::nullopt;
    }
    // Stays true after the end as well: with an end at 12:00:10 it turns true at 12:00:08.
    bool TimerIsAboutToEnd() const { return m_expiryTimeUTC && HasPassedIn(std::chrono::seconds(2)); }

protected:
    const std::optional<std::chrono::seconds>& ExpiryDuration() const { return m_expiryDuration; }

private:
    bool HasPassedIn(std::chrono::seconds time) const {
        // Callers make sure first that there is an end time, as it is dereferenced here. Reaching
        // the end exactly counts as passed.
        return ServerTime::IsServerTimeValid() && ServerTime::UTCTimeNow() + time >= *m_expiryTimeUTC;
    }

    std::optional<std::chrono::seconds> m_expiryDuration;  // while it hasn't started
    std::optional<QM::DateTime> m_expiryTimeUTC;
};
