#pragma once

#include <chrono>
#include <optional>
#include <string>
#include <string_view>

namespace QM {

using DateTime = std::chrono::system_clock::time_point;  // universal time

}  // namespace QM

// Dates outside 1900 to 2261 become the nearest within, so that the time between any of them and today can be told.
namespace QM::DateTimeHelper {

inline constexpr DateTime UnixEpochDateTime{};

DateTime FromUnixTime_Seconds(double secondsSinceUnixEpoch);
DateTime FromUnixTime_Milliseconds(double millisecondsSinceUnixEpoch);
double ToUnixTime_Seconds(DateTime dateTime);
double ToUnixTime_Milliseconds(DateTime dateTime);

// ISO 8601: "2020-09-13T12:26:40.5+02:00", with less of it from the right; universal time unless it names an offset.
std::optional<DateTime> ParseISOString(std::string_view dateString);

// Any form in which the backend sends times: ISO 8601, an object id, or a count of seconds or milliseconds.
bool TryParseTime(std::string_view s, DateTime& result);

// The day as the player's language writes it in figures: "13/09/2020".
std::string ToShortDate(DateTime dateTime);

}  // namespace QM::DateTimeHelper

// The backend's object ids have 24 characters and begin with the time of their creation.
namespace QM::ObjectIdHelper {

std::string ObjectIdFromDate(DateTime date);
DateTime DateFromObjectId(std::string_view id);  // raises an error when the id is none

}  // namespace QM::ObjectIdHelper
