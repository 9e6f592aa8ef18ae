#pragma once

#include <vector>

#include "engine/objects/transform.h"

// Points on a model at which hits are shown.
struct ImpactPositions {
    static void Describe(engine::TypeBuilder<ImpactPositions>& type);

    engine::Vec3 GetImpactPosition(int index) const;  // in the world
    // Without points: where the model is. Without a model: the given position.
    engine::Vec3 GetImpactWorldPositionClosestTo(engine::Vec3 position) const;

    engine::Ref<engine::Transform> m_attachTransform;
    std::vector<engine::Vec3> m_localRelativeImpactPositions;
};
