#pragma once

#include "engine/base/process_state.h"
#include "game/core/utilities/ranges.h"

// Effects draw from a generator of their own: the computer opponent uses that of the presentation, and must play the
// same match whatever is shown of it.
inline QM::Random& EffectRandom() {
    struct Generator {
        QM::Random random{1};
    };
    return engine::ProcessState<Generator>().random;
}

inline float DrawForEffect(const QM::MinMaxRange& range) {
    return EffectRandom().Range(range.rangeStart, range.rangeEnd);
}
