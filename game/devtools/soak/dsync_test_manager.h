#pragma once

#include <string>

#include "engine/base/process_state.h"

// While a soak test for desyncs runs, the computer plays the person's side.
struct DsyncTestManager {
    static DsyncTestManager& Instance() { return engine::ProcessState<DsyncTestManager>(); }

    bool IsTestActive = false;
    std::string AIDef;  // may be empty
};
