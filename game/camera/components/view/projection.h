#pragma once

#include "engine/shown/pictures/render_texture.h"
#include "engine/shown/views/camera.h"
#include "engine/shown/views/camera_hooks.h"

// Zooms the camera beside it smoothly in and out, without moving it.
class OffCenterProjection : public engine::Component, public engine::CameraHooks {
public:
    static void Describe(engine::TypeBuilder<OffCenterProjection>& type);

    void EnableEffect();
    void DisableEffect();
    bool IsEffectEnabled() const { return m_zoomingIn; }

    void OnUpdate() override;
    void OnBeforeRender() override;

private:
    float m_zoomLevelMax = 1.5f;
    float m_zoomInDuration = 1;  // seconds
    float m_zoomOutDuration = 1;
    engine::Vec2 m_currentPos;  // of the picture's middle, in parts of its size

    float m_currentZoom = 1;
    float m_smoothDampVelZoom = 0;
    bool m_zoomingIn = false;
};

// Gives shaders a small copy of the solid things that the camera beside it sees, as "_ScreenGrabTex".
class GrabScreenCameraEffect : public engine::Component, public engine::CameraHooks {
public:
    static void Describe(engine::TypeBuilder<GrabScreenCameraEffect>& type);

    void OnStarted() override;
    void OnAfterSolids() override;

private:
    std::unique_ptr<engine::RenderTexture> m_screenGrab;
};

// Beside the colliders within which a free camera may be: outside them the picture darkens.
class FreeCameraFadeToBlack : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FreeCameraFadeToBlack>& type);

    void UpdateAllowedArea();

private:
    float m_maxFade = 0.75f;
};
