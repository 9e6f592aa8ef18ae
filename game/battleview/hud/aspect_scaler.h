#pragma once

#include "engine/base/math.h"
#include "engine/objects/component.h"

// Chooses the reference resolution of the canvas beside it by the shape of the screen.
class HUDAspectScaler : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDAspectScaler>& type);

    void OnCreated() override { OnUpdate(); }
    void OnUpdate() override;

private:
    // Each: the width and height of an aspect, then the resolution for it.
    engine::Vec4 m_wide = {16, 9, 1920, 1080};
    engine::Vec4 m_square = {4, 3, 1920, 1440};

    engine::Vec2 m_screen;
};
