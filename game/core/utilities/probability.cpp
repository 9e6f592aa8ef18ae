/*
 * Draws a key with a chance in proportion to its weight: the running total of the sorted weights
 * is followed until it passes a random point within their sum.
 */
#include "game/core/utilities/probability.h"

#include <algorithm>

#include "game/core/utilities/presentation_random.h"

namespace QM::Probability {

int Random(std::span<const float> weights) {
    std::vector<std::pair<int, float>> items;
    for (const float weight : weights) items.emplace_back(static_cast<int>(items.size()), weight);
    return Random(items);
}

int Random(std::vector<std::pair<int, float>>& items) {
    std::ranges::sort(items, {}, &std::pair<int, float>::second);
    float sum = 0;
    for (const auto& [key, weight] : items) sum += weight;
    // Written as a negation so that a NaN sum gives -1 too, as an empty list does.
    if (!(sum > 0)) return -1;
    constexpr float kMargin = 1e-14f;  // keeps a weight of 0 from being chosen
    const float chosen = PresentationRandom().Range(kMargin, sum - kMargin);
    float total = 0;
    // Weights 0.5, 0 and 1.5 are sorted to 0, 0.5, 1.5 with the sum 2; a draw of 0.3 gives index
    // 0, one of 1.2 index 2.
    for (const auto& [key, weight] : items) {
        total += weight;
        if (total > chosen) return key;
    }
    return items.back().first;  // the draw was the whole sum
}

}  // namespace QM::Probability
