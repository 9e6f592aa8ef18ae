#pragma once

#include <chrono>
#include <cstdint>

#include "game/core/text/date_time_helper.h"

// The server's clock, by which every timer of the game runs.
class ServerTime {
public:
    static bool IsServerTimeValid();  // both the time and the player's offset are known
    static bool IsServerRefreshRequired();

    // Each raises an error while its value is not known.
    static QM::DateTime UTCTimeNow();
    static std::int64_t UnixMillisecondsNow();
    static std::chrono::milliseconds LocalTimeOffsetFromServerPerspective();

    static QM::DateTime UTCTimeNowOrOfDevice();  // by the device's clock while the server's time is not known

    static void SetServerTime(std::int64_t serverTimeInUnixMilliseconds);  // 0 or less is no time, and changes nothing
    static void SetClientOffset(float clientOffsetInHours);
    static void Refresh();
    static void Forget();  // as before the first answer: for tests of what must do without the clock
};
