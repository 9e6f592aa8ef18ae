/*
 * Keeps one generator for the whole process, seeded from the random device at first use and again
 * on reset.
 */
#include "game/core/presentation_random.h"

#include <random>

#include "engine/base/reset.h"

namespace QM {

Random& PresentationRandom() {
    static Random random = [] {
        engine::OnReset([] { PresentationRandom().Seed(std::random_device()()); });
        return Random(std::random_device()());
    }();
    return random;
}

}  // namespace QM
