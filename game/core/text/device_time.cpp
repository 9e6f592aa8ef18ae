/*
 * Shifts times between universal and local by the clock's offset and writes local ones as text
 * without a zone.
 */
#include "game/core/text/device_time.h"

#include <cstdio>

#include "engine/time/clock.h"

namespace QM::DeviceTime {

DateTime Now() {
    return FromUniversal(engine::Clock::UtcNow());
}
DateTime FromUniversal(DateTime universal) {
    // The offset is the one the clock gives at the time of the call, whatever date is passed.
    return universal + engine::Clock::LocalOffset();
}
DateTime ToUniversal(DateTime local) {
    return local - engine::Clock::LocalOffset();
}

std::string ToText(DateTime local) {
    // Rounding down keeps the remainder between 0 and 24 hours, before 1970 too.
    const auto day = std::chrono::floor<std::chrono::days>(local);
    const std::chrono::year_month_day date(day);
    const std::chrono::hh_mm_ss time(std::chrono::floor<std::chrono::seconds>(local - day));
    char text[64];
    std::snprintf(text, sizeof text, "%04d-%02u-%02uT%02d:%02d:%02d", static_cast<int>(date.year()),
                  static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()),
                  static_cast<int>(time.hours().count()), static_cast<int>(time.minutes().count()),
                  static_cast<int>(time.seconds().count()));
    return text;
}

std::optional<DateTime> FromText(std::string_view text) {
    // ToText writes no offset and the parser then applies none, so the local time comes back
    // unchanged.
    return DateTimeHelper::ParseISOString(text);
}

}  // namespace QM::DeviceTime
