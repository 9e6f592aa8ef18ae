#include "engine/base/reset.h"

#include <utility>
#include <vector>

namespace engine {
namespace {

std::vector<std::function<void()>>& Resets() {
    static std::vector<std::function<void()>> resets;
    return resets;
}

}  // namespace

void OnReset(std::function<void()> reset) {
    Resets().push_back(std::move(reset));
}

void ResetProcess() {
    const auto resets = Resets();  // one of them may be the first to use something that registers its own
    for (auto reset = resets.rbegin(); reset != resets.rend(); ++reset) (*reset)();
}

}  // namespace engine
