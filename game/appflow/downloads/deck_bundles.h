#pragma once

#include <string>
#include <vector>

#include "game/appflow/bundles/bundles_set.h"

// The bundles that a match needs of a deck.
struct BundlesSet {
    static BundlesSet_QM FromEquippedDeck();  // with its general
    static BundlesSet_QM FromDeck(const std::vector<std::string>& unitIds);
};
