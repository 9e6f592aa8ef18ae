#pragma once

#include "game/core/utilities/ranges.h"

// Sound draws from a generator of its own: the computer opponent uses that of the presentation, and must play the same
// match whether or not anyone listens. It is seeded by the date, which a match that is to be repeated sets by its seed.
QM::Random& SoundRandom();

inline int DrawForSound(const QM::IntRange& range) {
    return SoundRandom().Range(range.RangeStart, range.RangeEnd);
}

inline float DrawForSound(const QM::MinMaxRange& range) {
    return SoundRandom().Range(range.rangeStart, range.rangeEnd);
}
