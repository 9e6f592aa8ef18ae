#pragma once

#include <algorithm>
#include <iterator>
#include <vector>

#include "server/play/feature.h"

namespace server_test {

inline std::vector<server::Rule> AllRules() {
    std::vector<server::Rule> rules;
    for (const server::Feature& feature : server::Features())
        std::ranges::copy(feature.rules, std::back_inserter(rules));
    return rules;
}

}  // namespace server_test
