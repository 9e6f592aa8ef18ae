#pragma once

#include <span>
#include <utility>
#include <vector>

// Choices in proportion to weights, for what the players of a match need not agree on.
namespace QM::Probability {

int Random(std::span<const float> weights);  // the index chosen; -1 when no weight is above 0

// The key chosen, or -1. Leaves the items sorted by weight.
int Random(std::vector<std::pair<int, float>>& items);

}  // namespace QM::Probability
