#pragma once

#include <memory>

#include "engine/canvas/image.h"
#include "engine/types/gradient.h"

// Crops an image's sprite at top and bottom where a wider rectangle would distort it.
class ClippedImageEffect : public engine::MeshModifier {
public:
    static void Describe(engine::TypeBuilder<ClippedImageEffect>& type);

    float OffsetScale() const { return m_offsetScale; }  // 0 shows the sprite's bottom, 1 its top
    void SetOffsetScale(float scale);

    void ModifyMesh(engine::VertexStream& stream) override;
    void OnStarted() override;

private:
    engine::Ref<engine::Image> m_image;
    float m_offsetScale = 0;
};

// Tints the graphic beside it with a gradient.
class UIVertexGradient : public engine::MeshModifier {
public:
    static void Describe(engine::TypeBuilder<UIVertexGradient>& type);

    const engine::Gradient& Gradient() const { return m_gradient; }
    void SetGradient(const engine::Gradient& gradient);

    void ModifyMesh(engine::VertexStream& stream) override;

private:
    engine::Gradient m_gradient;
    float m_angle = 0;  // degrees: 0 runs from bottom to top, 90 from left to right
};
