#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "game/core/text/date_time_helper.h"

// What the device's own clock shows, in its time zone. A DateTime here is that local time, never a universal one.
namespace QM::DeviceTime {

DateTime Now();
DateTime FromUniversal(DateTime universal);
DateTime ToUniversal(DateTime local);

// To whole seconds, as settings keep it: "2026-12-27T18:30:00".
std::string ToText(DateTime local);
std::optional<DateTime> FromText(std::string_view text);  // none for another text

}  // namespace QM::DeviceTime
