#pragma once

#include <functional>

namespace engine {

// Runs when the process is reset, before anything that OnReset names. For what gives back to others when it ends, so
// that they are still there.
void BeforeReset(std::function<void()> step);

}  // namespace engine
