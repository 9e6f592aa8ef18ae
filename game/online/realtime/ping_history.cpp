#include "game/online/realtime/ping_history.h"

#include <algorithm>

void PingHistory::Record(float seconds) {
    m_pingTimes[m_nextPingTimeIdx] = seconds;
    m_nextPingTimeIdx = (m_nextPingTimeIdx + 1) % m_pingTimes.size();
}

float PingHistory::Jitter() const {
    int count = 0;
    float shortest = 10;
    float longest = 0;
    for (const float ping : m_pingTimes) {
        if (ping <= 0) continue;
        ++count;
        shortest = std::min(shortest, ping);
        longest = std::max(longest, ping);
    }
    if (count == 0) return 0;

    float between = shortest;
    for (const float ping : m_pingTimes) {
        if (ping < longest) between = std::max(between, ping);
    }
    return (count >= 4 && between > shortest ? between : longest) - shortest;
}
