#include "server/data/day.h"

#include <chrono>
#include <cstdio>

namespace server {

std::optional<int64_t> MidnightOf(const std::string& day) {
    using namespace std::chrono;
    int y = 0;
    unsigned m = 0, d = 0;
    if (day.size() != 10 || std::sscanf(day.c_str(), "%4d-%2u-%2u", &y, &m, &d) != 3) return std::nullopt;
    const year_month_day calendarDay{year(y), month(m), std::chrono::day(d)};
    if (!calendarDay.ok()) return std::nullopt;
    return sys_days(calendarDay).time_since_epoch().count() * kMillisecondsADay;
}

}  // namespace server
