#pragma once

#include <chrono>
#include <cstdlib>
#include <string>

// When a test's client and server first start, on each day and at each hour that the test is run: a Sunday's noon.
// CORVANE_TEST_DATE, in seconds since 1970, shows what another date changes.
inline std::chrono::system_clock::time_point FirstTestDate() {
    using namespace std::chrono;
    if (const char* const date = std::getenv("CORVANE_TEST_DATE"))
        return system_clock::time_point(seconds(std::stoll(date)));
    return sys_days(2026y / December / 27) + hours(12);
}
