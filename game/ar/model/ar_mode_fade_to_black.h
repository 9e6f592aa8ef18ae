#pragma once

#include <vector>

#include "engine/objects/component.h"
#include "engine/shown/bodies/collider.h"

// Knows where a free camera may be in augmented reality. While there is no such camera, nothing darkens.
class ARModeFadeToBlack : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ARModeFadeToBlack>& type);

    void SetFreeCameraFadeSettings(const std::vector<engine::Collider*>& colliders, float maxFade);

private:
    std::vector<engine::Ref<engine::Collider>> m_colliders;
    float m_maxFade = 0;
};
