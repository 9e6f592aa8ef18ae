#pragma once

#include <array>

// The last round trips of one participant, in seconds.
class PingHistory {
public:
    void Record(float seconds);
    float Jitter() const;  // their spread; from four on, without the longest

private:
    std::array<float, 32> m_pingTimes{};
    std::size_t m_nextPingTimeIdx = 0;
};
