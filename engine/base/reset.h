#pragma once

#include <functional>

namespace engine {

// Everything process-wide (loaded scenes, singletons, pools, clocks) names here how it returns to its first state.
// Registered once, run in reverse order of registration.
void OnReset(std::function<void()> reset);

// Back to the state of a process that has just started. For tests, between two of them.
void ResetProcess();

}  // namespace engine
