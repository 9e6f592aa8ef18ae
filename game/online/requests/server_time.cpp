#include "game/online/requests/server_time.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/base/error.h"
#include "engine/base/process_state.h"
#include "engine/time/clock.h"

namespace {

struct ServerClock {
    std::optional<QM::DateTime::duration> localTimeDifference;
    std::optional<std::chrono::milliseconds> serverClientOffset;
    bool serverRefreshPending = false;
};

ServerClock& TheServerClock() {
    return engine::ProcessState<ServerClock>();
}

}  // namespace

bool ServerTime::IsServerTimeValid() {
    return TheServerClock().localTimeDifference && TheServerClock().serverClientOffset;
}

bool ServerTime::IsServerRefreshRequired() {
    return !IsServerTimeValid() || TheServerClock().serverRefreshPending;
}

QM::DateTime ServerTime::UTCTimeNow() {
    const auto& difference = TheServerClock().localTimeDifference;
    if (!difference) throw engine::Error("The server time is not currently known.");
    return engine::Clock::UtcNow() + *difference;
}

std::int64_t ServerTime::UnixMillisecondsNow() {
    return std::chrono::duration_cast<std::chrono::milliseconds>(UTCTimeNow().time_since_epoch()).count();
}

std::chrono::milliseconds ServerTime::LocalTimeOffsetFromServerPerspective() {
    const auto& offset = TheServerClock().serverClientOffset;
    if (!offset) throw engine::Error("The server's view of our local time is not currently known.");
    return *offset;
}

QM::DateTime ServerTime::UTCTimeNowOrOfDevice() {
    return IsServerTimeValid() ? UTCTimeNow() : engine::Clock::UtcNow();
}

void ServerTime::SetServerTime(std::int64_t serverTimeInUnixMilliseconds) {
    if (serverTimeInUnixMilliseconds <= 0) return;
    const QM::DateTime serverTime = QM::DateTimeHelper::FromUnixTime_Milliseconds(serverTimeInUnixMilliseconds);
    TheServerClock().localTimeDifference = serverTime - engine::Clock::UtcNow();
    TheServerClock().serverRefreshPending = false;
}

void ServerTime::SetClientOffset(float clientOffsetInHours) {
    constexpr double c_hoursOfAYear = 366 * 24;  // more would let dates overflow
    const double hours = std::clamp<double>(clientOffsetInHours, -c_hoursOfAYear, c_hoursOfAYear);
    TheServerClock().serverClientOffset = std::chrono::milliseconds(std::llround(hours * 3'600'000));
}

void ServerTime::Refresh() {
    TheServerClock().serverRefreshPending = true;
}

void ServerTime::Forget() {
    TheServerClock() = {};
}
