#include "engine/base/reset.h"

#include <functional>
#include <utility>
#include <vector>

#include "engine/base/before_reset.h"

namespace engine {
namespace {

std::vector<std::function<void()>>& Resets() {
    static std::vector<std::function<void()>> resets;
    return resets;
}

std::vector<std::function<void()>>& FirstSteps() {
    static std::vector<std::function<void()>> steps;
    return steps;
}

}  // namespace

void BeforeReset(std::function<void()> step) {
    FirstSteps().push_back(std::move(step));
}

void OnReset(std::function<void()> reset) {
    Resets().push_back(std::move(reset));
}

void ResetProcess() {
    for (const auto& step : FirstSteps()) step();
    const auto resets = Resets();  // one of them may be the first to use something that registers its own
    for (auto reset = resets.rbegin(); reset != resets.rend(); ++reset) (*reset)();
}

}  // namespace engine
