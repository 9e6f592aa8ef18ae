/*
 * Converts between dates, Unix times, ISO 8601 text and the backend's object ids. Parsed forms all
 * end in FromUnixTime_Seconds, which brings them into the supported range, so that rule has one
 * place. The small Take helpers each consume the front of a string view, and ParseISOString chains
 * them from left to right. TryParseTime tries the forms in a fixed order, and the object id
 * functions use the same seconds as their first eight hexadecimal digits.
 */
#include "game/core/text/date_time_helper.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/base/error.h"
#include "game/core/text/text_format.h"
#include "game/core/text/unicode.h"

namespace QM {

namespace {

using std::chrono::sys_days;
using std::chrono::year;

constexpr std::size_t kObjectIdSize = 24;

constexpr std::chrono::seconds kEarliest = sys_days(year(1900) / 1 / 1).time_since_epoch();
// A signed 64-bit count of nanoseconds from 1970 runs out in April 2262, so the limit lies just
// before that.
constexpr std::chrono::seconds kLatest = sys_days(year(2262) / 1 / 1).time_since_epoch();

bool TakeNumber(std::string_view& text, std::size_t digits, int& number) {
    if (text.size() < digits) return false;
    const auto read = std::from_chars(text.data(), text.data() + digits, number);
    // from_chars stops at the first character that is no digit, so "1:" fails as a two-digit
    // number. It does accept a minus, which would let "-1" pass as two digits without the second
    // test.
    if (read.ptr != text.data() + digits || text[0] == '-') return false;
    text.remove_prefix(digits);
    return true;
}

bool Take(std::string_view& text, std::string_view anyOf) {
    if (text.empty() || anyOf.find(text[0]) == anyOf.npos) return false;
    text.remove_prefix(1);
    return true;
}

bool TakeFraction(std::string_view& text, double& seconds) {
    // When the text is digits to its end the search gives npos, which min turns into the length.
    const std::size_t digits = std::min(text.find_first_not_of("0123456789"), text.size());
    // Adds to what is there: "25" adds 2 * 0.1 + 5 * 0.01 = 0.25.
    for (std::size_t i = 0; i < digits; ++i) seconds += (text[i] - '0') * std::pow(0.1, i + 1);
    text.remove_prefix(digits);
    return digits > 0;
}

// "Z", "+02", "+0200" or "+02:00" as seconds; nothing at all is "Z".
bool TakeOffset(std::string_view& text, int& offset) {
    if (text.empty() || Take(text, "Zz")) return true;
    // Read before Take removes the sign from the text.
    const int sign = text[0] == '-' ? -1 : 1;
    int hours = 0, minutes = 0;
    if (!Take(text, "+-") || !TakeNumber(text, 2, hours)) return false;
    // A colon demands minutes after it, and so does any text left after the hours; "+02" alone
    // leaves nothing and is complete.
    const bool hasMinutes = Take(text, ":") || !text.empty();
    if (hasMinutes && !TakeNumber(text, 2, minutes)) return false;
    // "-0330" gives -(3 * 3600 + 30 * 60) = -12600.
    offset = sign * (hours * 3600 + minutes * 60);
    return hours < 24 && minutes < 60;
}

// Divided only afterwards: a whole number of seconds must come out whole.
double MicrosecondsOf(DateTime date) {
    return static_cast<double>(std::chrono::floor<std::chrono::microseconds>(date).time_since_epoch().count());
}

std::optional<double> SecondsOf(std::string_view id) {
    // Eight hexadecimal digits fill 32 bits exactly and cannot overflow: "5F5E1000" is 1600000000.
    std::uint32_t seconds = 0;
    if (id.size() < 8) return std::nullopt;
    const auto read = std::from_chars(id.data(), id.data() + 8, seconds, 16);
    if (read.ptr != id.data() + 8) return std::nullopt;
    return seconds;
}

}  // namespace

namespace DateTimeHelper {

DateTime FromUnixTime_Seconds(double secondsSinceUnixEpoch) {
    // clamp lets NaN through, and converting it to an integer below would be undefined. Infinities
    // are caught by the clamp.
    if (std::isnan(secondsSinceUnixEpoch)) return UnixEpochDateTime;
    const double seconds = std::clamp<double>(secondsSinceUnixEpoch, kEarliest.count(), kLatest.count());
    // Whole seconds apart: a double has no room for a date's nanoseconds.
    const double whole = std::floor(seconds);
    // Never negative, because floor goes down before 1970 too: -0.25 becomes -1 and 0.75.
    const auto rest = std::chrono::duration<double>(seconds - whole);
    return UnixEpochDateTime + std::chrono::seconds(static_cast<std::int64_t>(whole)) +
           std::chrono::round<std::chrono::microseconds>(rest);
}

DateTime FromUnixTime_Milliseconds(double millisecondsSinceUnixEpoch) {
    return FromUnixTime_Seconds(millisecondsSinceUnixEpoch / 1000);
}

double ToUnixTime_Seconds(DateTime dateTime) {
    return MicrosecondsOf(dateTime) / 1e6;
}

double ToUnixTime_Milliseconds(DateTime dateTime) {
    return MicrosecondsOf(dateTime) / 1e3;
}

std::optional<DateTime> ParseISOString(std::string_view dateString) {
    std::string_view text = TrimWhiteSpace(dateString);
    int yearNumber = 0, month = 0, day = 0, hours = 0, minutes = 0, wholeSeconds = 0, offset = 0;
    double seconds = 0;
    const bool hasDate = TakeNumber(text, 4, yearNumber) && Take(text, "-") && TakeNumber(text, 2, month) &&
                         Take(text, "-") && TakeNumber(text, 2, day);
    const std::chrono::year_month_day date(year(yearNumber), std::chrono::month(static_cast<unsigned>(month)),
                                           std::chrono::day(static_cast<unsigned>(day)));
    // Fields that were not read are still zero, which is harmless as hasDate is tested first. ok()
    // turns away days such as 30 February.
    if (!hasDate || !date.ok()) return std::nullopt;
    // A date alone is midnight, universal time. After the separator hours and minutes are
    // required, seconds and fraction are not.
    if (Take(text, "Tt ")) {
        if (!TakeNumber(text, 2, hours) || !Take(text, ":") || !TakeNumber(text, 2, minutes)) return std::nullopt;
        if (Take(text, ":") && !TakeNumber(text, 2, wholeSeconds)) return std::nullopt;
        if (Take(text, ".,") && !TakeFraction(text, seconds)) return std::nullopt;
        if (!TakeOffset(text, offset)) return std::nullopt;
    }
    // Text left over makes the whole string invalid, so a date followed by other words is not half
    // accepted.
    if (!text.empty() || hours > 23 || minutes > 59 || wholeSeconds > 59) return std::nullopt;
    const std::int64_t days = sys_days(date).time_since_epoch().count();
    // The offset is how far local time is ahead, so it is subtracted: 12:26:40 at +02:00 is
    // 10:26:40 universal.
    seconds += static_cast<double>(days * 86400 + hours * 3600 + minutes * 60 + wholeSeconds - offset);
    return FromUnixTime_Seconds(seconds);
}

bool TryParseTime(std::string_view s, DateTime& result) {
    if (const auto date = ParseISOString(s)) {
        result = *date;
        return true;
    }
    // An object id may consist of digits alone, so this length is tested before a plain count. The
    // result is left untouched when every form fails.
    const auto seconds = s.size() == kObjectIdSize ? SecondsOf(s) : std::nullopt;
    if (seconds) {
        result = FromUnixTime_Seconds(*seconds);
        return true;
    }
    const auto count = ParseInteger(s);
    if (!count) return false;
    // As seconds this lies in the year 5138, as milliseconds in March 1973. A count below it,
    // negative ones included, is therefore read as seconds, and 1600000000 and 1600000000000 give
    // the same date.
    constexpr std::int64_t kFewestMilliseconds = 100'000'000'000;
    const auto number = static_cast<double>(*count);
    result = *count < kFewestMilliseconds ? FromUnixTime_Seconds(number) : FromUnixTime_Milliseconds(number);
    return true;
}

std::string ToShortDate(DateTime dateTime) {
    // Rounds down to the day in universal time, also before 1970; no time zone is applied.
    const std::chrono::year_month_day date(std::chrono::floor<std::chrono::days>(dateTime));
    return Format(Culture::Current().shortDate, static_cast<int>(static_cast<unsigned>(date.day())),
                  static_cast<int>(static_cast<unsigned>(date.month())), static_cast<int>(date.year()));
}

}  // namespace DateTimeHelper

namespace ObjectIdHelper {

std::string ObjectIdFromDate(DateTime date) {
    const DataValue seconds(static_cast<std::int64_t>(DateTimeHelper::ToUnixTime_Seconds(date)));
    // Padded to eight digits and followed by sixteen zeros to make 24 characters: 1600000000 gives
    // "5F5E1000" and the zeros. Fractions of a second are dropped above.
    return FormatText(Culture::Invariant(), "{0:X8}0000000000000000", {&seconds, 1});
}

DateTime DateFromObjectId(std::string_view id) {
    // Reads the first eight characters only; the rest of the id plays no part.
    const auto seconds = SecondsOf(id);
    if (!seconds) throw engine::Error("\"" + std::string(id) + "\" is no object id");
    return DateTimeHelper::FromUnixTime_Seconds(*seconds);
}

}  // namespace ObjectIdHelper

}  // namespace QM
