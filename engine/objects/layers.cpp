#include "engine/objects/layers.h"

#include <algorithm>
#include <iterator>

namespace engine {

int LayerByName(std::string_view name) {
    static constexpr std::string_view c_names[] = {"Default", "UI", "Units", "WalkableTerrain", "UnitSelect"};
    const auto found = std::find(std::begin(c_names), std::end(c_names), name);
    return found == std::end(c_names) ? -1 : static_cast<int>(found - std::begin(c_names));
}

}  // namespace engine
