#pragma once

#include "engine/base/process_state.h"
#include "game/core/utilities/ranges.h"

// Sound draws from a generator of its own: the computer opponent uses that of the presentation, and must play the same
// match whether or not anyone listens.
inline QM::Random& SoundRandom() {
    struct Generator {
        QM::Random random{1};
    };
    return engine::ProcessState<Generator>().random;
}

inline int DrawForSound(const QM::IntRange& range) {
    return SoundRandom().Range(range.RangeStart, range.RangeEnd);
}

inline float DrawForSound(const QM::MinMaxRange& range) {
    return SoundRandom().Range(range.rangeStart, range.rangeEnd);
}
