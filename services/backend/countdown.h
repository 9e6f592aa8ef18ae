#pragma once

#include <optional>

#include "engine/time/clock.h"

namespace services {

// A time-out in unscaled time. It counts from the frame in which it is first asked, so that the frame in which the wait
// began, which may have been a long one, doesn't count.
class Countdown {
public:
    explicit Countdown(double seconds) : m_seconds(seconds) {}

    bool HasRunOut() {
        const double now = engine::Clock::SinceStartUnscaled();
        if (!m_start) m_start = now;
        return now - *m_start >= m_seconds;
    }

private:
    double m_seconds;
    std::optional<double> m_start;
};

}  // namespace services
