/*
 * Turns the current call stack, at most 64 frames deep, into text.
 */
#include "engine/base/stack_trace.h"

#include <execinfo.h>

#include <array>
#include <cstdlib>
#include <memory>

namespace engine {

std::string StackTrace() {
    std::array<void*, 64> calls{};
    const int count = backtrace(calls.data(), static_cast<int>(calls.size()));
    const std::unique_ptr<char*, decltype(&std::free)> names(backtrace_symbols(calls.data(), count), &std::free);
    std::string trace;
    // Frame 0 is this function itself, so it is left out; without names the result is empty.
    for (int call = 1; names && call < count; ++call) trace += std::string(names.get()[call]) + '\n';
    return trace;
}

}  // namespace engine
