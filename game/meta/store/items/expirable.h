#pragma once

#include "game/core/text/date_time_helper.h"

// Whatever ends at a time of which the player is told.
class IExpirable {
public:
    virtual ~IExpirable() = default;

    virtual bool IsExpiryTimeKnownAndActive() const = 0;
    virtual QM::DateTime ExpiryTimeUTC() const = 0;
};
