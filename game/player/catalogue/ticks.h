#pragma once

#include "engine/fixed/fixed.h"

// Effects over time, as the simulation counts them and as cards tell them. In seconds.
struct Ticks {
    static constexpr Fixed c_shortestTickRate = Fixed::CreateRaw(409);

    // One tick when the rate is below the shortest; none without a duration.
    static int CalculateTotalTicks(Fixed duration, Fixed tickRate) {
        return tickRate < c_shortestTickRate ? 1 : Fixed::Ceil(duration / tickRate);
    }
    static Fixed CalculateTotalValue(Fixed tickValue, Fixed duration, Fixed tickRate) {
        return tickValue * CalculateTotalTicks(duration, tickRate);
    }
};
