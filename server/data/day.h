#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace server {

inline constexpr int64_t kMillisecondsAnHour = 60 * 60 * 1000;
inline constexpr int64_t kMillisecondsADay = 24 * kMillisecondsAnHour;

// When a day such as "2026-01-31" begins, UTC; nothing for what is none.
std::optional<int64_t> MidnightOf(const std::string& day);

// Of a time in Unix milliseconds, UTC.
std::string DayOf(int64_t time);    // "2026-01-31"
std::string IsoTime(int64_t time);  // "2026-01-31T08:30:00Z", as clients read it

// Of a day, counted from 1970-01-01: 0 is Monday.
constexpr int WeekdayOf(int64_t day) {
    return static_cast<int>((day + 3) % 7);
}

}  // namespace server
