#pragma once

#include "engine/canvas/canvas.h"
#include "engine/shown/views/camera.h"
#include "game/core/components/cached_component.h"

// Shrinks its rectangle on screens that are narrower than the one it was made for.
class UIScaleToFit : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<UIScaleToFit>& type);

    void Fit();
    void OnUpdate() override { Fit(); }

private:
    float m_referenceAspectRatio = 1.7777778f;
};

// Lets the camera beside it draw where a rectangle of the canvas lies, as that is when this is enabled.
class AlignCameraToRectTransform : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AlignCameraToRectTransform>& type);

    void OnEnabled() override;

private:
    engine::Ref<engine::RectTransform> m_targetRectTransform;
    engine::Ref<engine::Canvas> m_canvas;
};

// Turns its object towards a camera: that of UI3D1, unless another is set.
class BillboardTransform : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<BillboardTransform>& type);

    void OnUpdate() override;

private:
    engine::Ref<engine::Camera> m_camera3D;
    bool m_cylindricalBillboard = false;  // stays upright
};

// One scale for all three axes.
class UniformScale : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UniformScale>& type);

    float Scale() const { return m_scale; }
    void SetScale(float scale) { m_scale = scale; }

    void OnLateUpdate() override;

private:
    float m_scale = 1;
};
