#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <string>

namespace server {

// So many of something in a time, of which some may be saved up.
class Allowance {
public:
    Allowance(int count, int savedAtMost, std::int64_t inMilliseconds = 1000)
        : m_count(count), m_one(inMilliseconds), m_most(savedAtMost * m_one), m_left(m_most) {}

    bool Take(std::int64_t nowMilliseconds, int count = 1) {
        m_left = LeftAt(nowMilliseconds);
        m_lastTime = nowMilliseconds;
        if (m_left < count * m_one) return false;
        m_left -= count * m_one;
        return true;
    }
    bool Has(std::int64_t nowMilliseconds) const { return LeftAt(nowMilliseconds) >= m_one; }
    bool IsWhole(std::int64_t nowMilliseconds) const { return LeftAt(nowMilliseconds) == m_most; }
    bool IsHalfSpent() const { return m_left < m_most / 2; }  // after the last time that some was taken

private:
    std::int64_t LeftAt(std::int64_t now) const { return std::min(m_most, m_left + (now - m_lastTime) * m_count); }

    std::int64_t m_count;
    std::int64_t m_one;  // in the parts that a millisecond brings, as the next
    std::int64_t m_most;
    std::int64_t m_left;
    std::int64_t m_lastTime = 0;
};

// The same for each player, address or whoever else takes from it.
class Allowances {
public:
    explicit Allowances(const Allowance& whole) : m_whole(whole) {}

    bool Take(const std::string& who, std::int64_t nowMilliseconds) {
        return Of(who, nowMilliseconds).Take(nowMilliseconds);
    }
    Allowance& Of(const std::string& who, std::int64_t nowMilliseconds) {
        // Whole ones needn't be kept. To look for them each time would cost more, the more players there are.
        if (m_begun.size() >= m_mostBegun) {
            std::erase_if(m_begun, [=](const auto& one) { return one.second.IsWhole(nowMilliseconds); });
            m_mostBegun = 2 * m_begun.size() + 100;
        }
        return m_begun.try_emplace(who, m_whole).first->second;
    }

private:
    Allowance m_whole;
    std::map<std::string, Allowance> m_begun;
    std::size_t m_mostBegun = 100;
};

}  // namespace server
