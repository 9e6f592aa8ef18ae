/*
 * Holds two parallel lists of materials and the side a model belongs to, from which a replacement
 * is chosen. Entries beyond the shorter list are never used.
 */
#pragma once

#include <vector>

#include "engine/objects/component.h"
#include "engine/shown/materials/material.h"

// Knows the opponent's variants of a model's materials. MaterialFXManager asks it.
class PlayerMaterialSwapper : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PlayerMaterialSwapper>& type);
    using Materials = std::vector<engine::Ref<engine::Material>>;

    void Setup(bool isLocalPlayer);
    engine::Ref<engine::Material> Swap(engine::Ref<engine::Material> original) const;

    const Materials& OpponentMaterials() const { return m_opponentPlayerMaterials; }
    // Takes both lists at once, so that their indexes go on matching.
    void OverrideMaterials(Materials localMats, Materials opponentMats);

private:
    Materials m_localPlayerMaterials;  // matched by index
    Materials m_opponentPlayerMaterials;
    bool m_isLocalPlayer = false;
};
