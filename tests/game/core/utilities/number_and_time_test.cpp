/*
 * Checks how numbers, countdowns, dates and object IDs are turned from text into values and back.
 * Most tests run a table of cases and print the input of a failing one. CountdownString is the
 * only helper here that keeps state between calls: it hands out references to its own texts, so
 * the tests look at addresses as well as contents.
 */
#include <gtest/gtest.h>

#include "engine/base/error.h"
#include "game/core/pools/non_alloc_utils.h"
#include "game/core/text/date_time_helper.h"

namespace {

using namespace std::chrono_literals;
using namespace std::string_literals;

TEST(NonAllocUtils, ParsesShortNumbersInsideTexts) {
    // Spaces around the number are allowed, but anything else after it makes the read fail. "4 2"
    // then still leaves the 4 read so far, while an overflow or a start beyond the end leaves 0.
    const struct {
        std::string_view text;
        int start;
        bool isNumber;
        int number;
    } cases[] = {
        {"  -42  ", 0, true, -42},
        {"+7", 0, true, 7},
        {"tier_12", 5, true, 12},
        {"4 2", 0, false, 4},
        {"--1", 0, false, 0},
        {"-", 0, false, 0},
        {"", 0, false, 0},
        {"12", 7, false, 0},
        {"-2147483648", 0, true, INT32_MIN},
        {"2147483648", 0, false, 0},
        {"99999999999999999999", 0, false, 0},
    };
    for (const auto& [text, start, isNumber, number] : cases) {
        // Starts at a value that no case expects, so a failed read has to overwrite it.
        std::int32_t result = 5;
        EXPECT_EQ(QM::NonAllocUtils::TryParseInt(text, start, result), isNumber) << text;
        EXPECT_EQ(result, number) << text;
    }
}

TEST(CountdownString, RewritesItsTextOnceASecond) {
    QM::NonAllocUtils::CountdownString countdown;
    const std::string& first = countdown.GetFormattedTime("{1}m {2}s", 125.9s);
    // The text keeps the length of its format, 9 characters here, and is filled up with zero
    // characters. Fractions of a second are cut off, not rounded.
    EXPECT_EQ(first, "2m 5s\0\0\0\0"s);
    // Still second 125, so the same string comes back unwritten.
    EXPECT_EQ(&countdown.GetFormattedTime("{1}m {2}s", 125.2s), &first);
    const std::string& second = countdown.GetFormattedTime("{1}m {2}s", 126s);
    // A new second goes into another string, so the text handed out before stays as it was.
    EXPECT_NE(&second, &first);
    EXPECT_EQ(first, "2m 5s\0\0\0\0"s);
    EXPECT_EQ(second, "2m 6s\0\0\0\0"s);
}

TEST(CountdownString, FillsEachPlaceholderOnce) {
    // 3909 s is 1 * 3600 + 5 * 60 + 9. A negative span counts as zero, and a number keeps only its
    // last three digits, so 1005 becomes "005". In the last case the zero-width space vanishes,
    // the second {2} stays as written, and the filling counts characters, not bytes.
    const struct {
        std::string_view format;
        std::chrono::duration<double> span;
        std::string text;
    } cases[] = {
        {"{0}:{1}:{2}", 3909s, "1:5:9\0\0\0\0\0\0"s},
        {"{0}:{1}:{2}", -5s, "0:0:0\0\0\0\0\0\0"s},
        {"{0}h", 1234h, "234h"},
        {"{0}h", 1005h, "005h"},
        {"{2}\u200B{2}é", 10s, "10{2}é\0\0"s},
    };
    for (const auto& [format, span, text] : cases) {
        QM::NonAllocUtils::CountdownString countdown;
        EXPECT_EQ(countdown.GetFormattedTime(format, span), text) << format;
    }
}

TEST(DateTimeHelper, ReadsEveryFormInWhichTimesAreSent) {
    constexpr double kNone = -1;
    // Offsets are subtracted: 14:26:40.250+02:00 is 12:26:40.25 in UTC. 13 digits are read as
    // milliseconds, and 24 hexadecimal digits as an object ID whose first eight hold the seconds.
    // A far year is capped at the start of 2262 rather than refused.
    const struct {
        std::string_view text;
        double seconds;
    } cases[] = {
        {"2020-09-13T12:26:40Z", 1600000000},
        {"2020-09-13 12:26:40", 1600000000},
        {"2020-09-13T14:26:40.250+02:00", 1600000000.25},
        {"2020-09-13T10:56-0130", 1599999960},
        {" 2020-01-01 ", 1577836800},
        {"1600000000", 1600000000},
        {"1600000000000", 1600000000},
        {"5E0BE1000000000000000000", 1577836800},
        {"9999-12-31T23:59:59Z", 9214646400},
        {"2020-02-30", kNone},
        {"2020-09-13T25:00", kNone},
        {"2020-09-13T12:00+2", kNone},
        {"2020-09-13T12:00:00Z later", kNone},
        {"twenty-four characters!!", kNone},
        {"soon", kNone},
        {"", kNone},
    };
    for (const auto& [text, seconds] : cases) {
        QM::DateTime time;
        EXPECT_EQ(QM::DateTimeHelper::TryParseTime(text, time), seconds != kNone) << text;
        if (seconds == kNone) continue;
        EXPECT_EQ(QM::DateTimeHelper::ToUnixTime_Seconds(time), seconds) << text;
    }
}

TEST(ObjectIdHelper, KeepsTheTimeOfCreation) {
    const QM::DateTime date = QM::DateTimeHelper::FromUnixTime_Seconds(1577836800);
    // The date fills the first eight digits, 5E0BE100, and the rest are zeros. The way back needs
    // the full length and raises an error for a shorter ID.
    EXPECT_EQ(QM::ObjectIdHelper::ObjectIdFromDate(date), "5E0BE1000000000000000000");
    EXPECT_EQ(QM::ObjectIdHelper::DateFromObjectId("5E0BE1000000000000000000"), date);
    EXPECT_THROW(QM::ObjectIdHelper::DateFromObjectId("5E0B"), engine::Error);
}

}  // namespace
