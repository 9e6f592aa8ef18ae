#pragma once

#include "engine/base/process_state.h"

// Leads the player to a place in the game. No link does yet.
struct DeepLinkingManager {
    static DeepLinkingManager& Instance() { return engine::ProcessState<DeepLinkingManager>(); }

    bool IsBusy = false;
};
