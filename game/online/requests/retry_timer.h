#pragma once

#include <optional>

#include "engine/time/clock.h"

// When to ask again for something that the game can't do without: after 2, 4, 8 ... seconds.
class RetryTimer {
public:
    void OnFailure() {
        m_dueAt = engine::Clock::SinceStartUnscaled() + m_delay;
        m_delay *= 2;
    }
    bool IsWaiting() const { return m_dueAt.has_value(); }
    // True once for each failure.
    bool TakeIfDue() {
        if (!m_dueAt || engine::Clock::SinceStartUnscaled() < *m_dueAt) return false;
        m_dueAt.reset();
        return true;
    }
    void Reset() { *this = {}; }

private:
    double m_delay = 2;
    std::optional<double> m_dueAt;
};
