/*
 * Keeps one generator in per-process state and seeds it from the system's random device on
 * construction.
 */
#include "game/core/utilities/presentation_random.h"

#include <random>

#include "engine/base/process_state.h"

namespace QM {

namespace {

struct Generator {
    Random random{std::random_device()()};
};

}  // namespace

Random& PresentationRandom() {
    return engine::ProcessState<Generator>().random;
}

}  // namespace QM
