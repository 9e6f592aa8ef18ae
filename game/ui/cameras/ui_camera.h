#pragma once

#include "engine/canvas/canvas.h"
#include "engine/shown/views/camera.h"

// Makes the camera beside it known as that of one layer of the interface.
class UICamera : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UICamera>& type);

    enum class Layer { UI1, UI3D1, UI2, UI3D2, UI3 };  // in the order of drawing
    friend const engine::EnumTable& EnumTableOf(Layer);

    // The one that was enabled last, also when it is off now; none when it is gone.
    static engine::Camera* GetCameraForLayer(Layer layer);
    static engine::Camera* GetMainUICamera();
    static void DisableCamera(Layer layer);

    void OnEnabled() override;

private:
    Layer m_activeLayer = Layer::UI2;
    bool m_isMainUICamera = false;
};

// Hands the canvas beside it to the camera of a layer. A canvas without a camera would lie over everything.
class CanvasCameraConnector : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CanvasCameraConnector>& type);

    void OnEnabled() override;

private:
    engine::Ref<engine::Canvas> m_canvas;
    UICamera::Layer m_targetCameraLayer = UICamera::Layer::UI2;
};

// Lets the main camera draw over the picture of UI3D1 while that camera is on, and clear the screen otherwise. It
// leaves "depth only" behind when it goes: a battle is drawn below the main camera, too.
class UICameraDependentClearFlags : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UICameraDependentClearFlags>& type);

    static void SetClearFlag(engine::ClearMode newClearFlags);

    void OnLateUpdate() override;  // a camera that came in this frame counts, or it would be wiped once
    void OnDisabled() override { SetClearFlag(engine::ClearMode::Depth); }
};
