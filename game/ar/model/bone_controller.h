#pragma once

#include <vector>

#include "engine/objects/scene_object.h"

// On the root of a model that can follow a body in augmented reality, where its parts must be of their true size.
class BoneController : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<BoneController>& type);

    void SetModelAtUnitScale(bool unitScale);  // false gives them the scales that they had

    std::vector<engine::Ref<engine::Transform>> m_scaledTransforms;

private:
    std::vector<engine::Vec3> m_savedScales;  // while they are at unit scale
};
