#pragma once

#include "engine/base/reset.h"

namespace engine {

// The one State of this process: made on first use, as new after a process reset. It is never destroyed, because what
// is still alive when the process ends may ask for it.
template <class State>
State& ProcessState() {
    static State* const state = [] {
        static State& made = *new State;
        OnReset([] { made = State(); });
        return &made;
    }();
    return *state;
}

}  // namespace engine
