#pragma once

#include <algorithm>
#include <cstdint>

namespace server {

// So many of something a second, of which some may be saved up.
class Allowance {
public:
    Allowance(int perSecond, int savedAtMost) : m_perSecond(perSecond), m_most(savedAtMost * 1000), m_left(m_most) {}

    bool Take(std::int64_t nowMilliseconds) {
        m_left = std::min(m_most, m_left + (nowMilliseconds - m_lastTime) * m_perSecond);
        m_lastTime = nowMilliseconds;
        if (m_left < 1000) return false;
        m_left -= 1000;
        return true;
    }

private:
    std::int64_t m_perSecond;
    std::int64_t m_most;  // in thousandths, as the next
    std::int64_t m_left;
    std::int64_t m_lastTime = 0;
};

}  // namespace server
