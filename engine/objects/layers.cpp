#include "engine/objects/layers.h"

#include <algorithm>
#include <iterator>

#include "engine/types/type_info.h"

namespace engine {

int LayerByName(std::string_view name) {
    static constexpr std::string_view c_names[] = {
        "Default",        "UI",         "Units",         "WalkableTerrain", "UnitSelect", "UI3D1", "UI3D2",
        "Ignore Raycast", "debris_col", "ARSceneObject", "ARMarker"};
    const auto found = std::find(std::begin(c_names), std::end(c_names), name);
    return found == std::end(c_names) ? -1 : static_cast<int>(found - std::begin(c_names));
}

void LoadLayer(const ContentNode& node, int& layer, Loading& loading) {
    if (!node.IsText()) return FieldKind<int>::Load(node, layer, loading);
    const int named = LayerByName(node.Text());
    if (named < 0) return loading.Fault("no layer \"" + node.Text() + "\"");
    layer = named;
}

void LoadLayerMask(const ContentNode& node, int& mask, Loading& loading) {
    if (const ContentNode* const unseen = node.Find("except")) {
        LoadLayerMask(*unseen, mask, loading);
        mask = ~mask;
        return;
    }
    if (!node.IsList()) return FieldKind<int>::Load(node, mask, loading);
    mask = 0;
    for (const ContentNode& item : node.Items()) {
        int layer = -1;
        LoadLayer(item, layer, loading);
        mask |= LayerMask(layer);
    }
}

}  // namespace engine
