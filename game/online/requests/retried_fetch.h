#pragma once

#include <utility>

#include "game/online/requests/retry_timer.h"

// Something that is fetched when it is needed, and then again and again while that fails.
struct RetriedFetch {
    bool isRequired = false;
    RetryTimer retry;

    bool TakeIfDue() {
        const bool isDue = retry.TakeIfDue();
        return std::exchange(isRequired, false) || isDue;
    }
};
