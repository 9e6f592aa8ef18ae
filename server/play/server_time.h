#pragma once

#include <algorithm>
#include <cstdint>

#include "server/store/database.h"

namespace server {

// Follows a clock, but never goes back. Where the clock reads an earlier time than before, since somebody has set it
// right, this one goes on from the latest moment: or else whoever waits for something would wait for all that time
// again. In Unix milliseconds.
class ServerTime {
public:
    int64_t At(int64_t clock) {
        constexpr int64_t kMinute = 60'000;
        const int64_t behind = m_latest - clock;
        // Set right once more, the clock leaps to about where this one stands.
        const bool isRightAgain = behind < kMinute && m_ahead > behind + kMinute;
        m_ahead = std::max(behind, behind <= 0 || isRightAgain ? 0 : m_ahead);
        return m_latest = clock + m_ahead;
    }
    int64_t Ahead() const { return m_ahead; }

    // Across restarts. Each transaction that writes anything keeps it, so no stored moment is later.
    void Load(Database& database);
    void Keep(Database& database) const;

private:
    int64_t m_latest = 0;
    int64_t m_ahead = 0;  // of the clock
};

}  // namespace server
