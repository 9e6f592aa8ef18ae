#pragma once

#include <string>

#include "engine/base/process_state.h"

// While a soak test for desyncs runs, the computer plays the person's side.
struct DsyncTestManager {
    static DsyncTestManager& Instance() { return engine::ProcessState<DsyncTestManager>(); }

    // Clicks the active object of that name below the panel, or anywhere without one. False: there is no such button.
    static bool PressButton(const std::string& panelObj, const std::string& buttonObj);

    bool IsTestActive = false;
    std::string AIDef;  // may be empty
};
