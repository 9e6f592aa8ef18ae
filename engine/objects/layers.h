#pragma once

#include <string_view>

namespace engine {

class ContentNode;
class Loading;

// Layers sort objects for cameras and ray casts.
int LayerByName(std::string_view name);  // -1 when there is none

constexpr int LayerMask(int layer) {
    return layer < 0 ? 0 : 1 << layer;
}

// How fields read them: a number or a name; for a mask a number, a list of names, or { "except": [names] }.
void LoadLayer(const ContentNode& node, int& layer, Loading& loading);
void LoadLayerMask(const ContentNode& node, int& mask, Loading& loading);

}  // namespace engine
