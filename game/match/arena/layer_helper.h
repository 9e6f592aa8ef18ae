/*
 * Looks two layers up by name and keeps their masks as statics for everyone. Until Init has run
 * both are 0, a mask that holds no layer.
 */
#pragma once

#include "engine/objects/component.h"
#include "engine/objects/layers.h"

// The masks of what a player's ray can hit.
class LayerHelper : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<LayerHelper>& type) { type.Class<engine::Component>("LayerHelper"); }
    static void Init() {
        WalkableTerrainMask = engine::LayerMask(engine::LayerByName("WalkableTerrain"));
        UnitSelectColliderMask = engine::LayerMask(engine::LayerByName("UnitSelect"));
    }

    static inline int WalkableTerrainMask = 0;
    static inline int UnitSelectColliderMask = 0;
};
