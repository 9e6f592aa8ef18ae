#pragma once

#include "engine/objects/transform.h"

// Fits the virtual camera beside it to the screen's shape: a wider lens for 4:3, so that a shot keeps its sides.
class VirtualCameraFOVModifierAspectRatio : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<VirtualCameraFOVModifierAspectRatio>& type);
    static constexpr float c_superWideAspect = 2;

    void OnCreated() override;  // not at its start, which comes a frame after the shot's first picture
    void OnEnabled() override { OnUpdate(); }
    void OnUpdate() override;

private:
    // At 4:3, 16:9 and 2:1.
    float m_fovScaleNarrow = 1, m_fovScaleWide = 1, m_fovScaleSuperWide = 1;
    float m_heightAdjustNarrow = 0, m_heightAdjustWide = 0, m_heightAdjustSuperWide = 0;

    float m_originalFoV = 0;
    engine::Vec3 m_originalPos;  // below its parent, which may turn with a general
    engine::Vec2 m_screenSize{-1, -1};
};
