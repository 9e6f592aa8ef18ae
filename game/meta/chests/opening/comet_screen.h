#pragma once

#include "engine/base/process_state.h"

// Where a chest is opened. No player can get one yet.
struct CometScreen {
    static CometScreen& Instance() { return engine::ProcessState<CometScreen>(); }

    bool IsOpeningComet = false;
};
