#pragma once

#include "engine/base/process_state.h"
#include "engine/time/clock.h"
#include "game/core/utilities/ranges.h"

// Sound draws from a generator of its own: the computer opponent uses that of the presentation, and must play the same
// match whether or not anyone listens. It is seeded by the date, which a match that is to be repeated sets by its seed.
inline QM::Random& SoundRandom() {
    struct Generator {
        QM::Random random{
            static_cast<std::uint32_t>(engine::Clock::UtcNow().time_since_epoch() / std::chrono::milliseconds(1))};
    };
    return engine::ProcessState<Generator>().random;
}

inline int DrawForSound(const QM::IntRange& range) {
    return SoundRandom().Range(range.RangeStart, range.RangeEnd);
}

inline float DrawForSound(const QM::MinMaxRange& range) {
    return SoundRandom().Range(range.rangeStart, range.rangeEnd);
}
