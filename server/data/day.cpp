/*
 * Converts between calendar days and Unix milliseconds, in UTC throughout, so the time zone of the
 * machine has no say.
 */
#include "server/data/day.h"

#include <chrono>
#include <cstdio>
#include <ctime>

namespace server {
namespace {

std::string FormatTime(int64_t time, const char* format) {
    // Drops the milliseconds: 1999 counts as second 1.
    const std::time_t seconds = time / 1000;
    std::tm parts{};
    gmtime_r(&seconds, &parts);
    char text[40];
    return {text, std::strftime(text, sizeof text, format, &parts)};
}

}  // namespace

std::optional<int64_t> MidnightOf(const std::string& day) {
    using namespace std::chrono;
    int y = 0;
    unsigned m = 0, d = 0;
    // The length rules out short forms such as "2026-1-31", which the pattern alone would accept.
    if (day.size() != 10 || std::sscanf(day.c_str(), "%4d-%2u-%2u", &y, &m, &d) != 3) return std::nullopt;
    const year_month_day calendarDay{year(y), month(m), std::chrono::day(d)};
    // Three numbers needn't make a day: "2026-02-30" ends here.
    if (!calendarDay.ok()) return std::nullopt;
    return sys_days(calendarDay).time_since_epoch().count() * kMillisecondsADay;
}

std::string DayOf(int64_t time) {
    return FormatTime(time, "%Y-%m-%d");
}

std::string IsoTime(int64_t time) {
    return FormatTime(time, "%Y-%m-%dT%H:%M:%SZ");
}

}  // namespace server
