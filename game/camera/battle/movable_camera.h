#pragma once

#include <vector>

#include "engine/device/input.h"
#include "game/camera/battle/camera_base.h"

// A camera that a finger drags over the ground and two fingers zoom, for a caller that grants it input. It glides on
// when let go, springs back into its bounds, and stays in the middle sideways while it is fully zoomed out.
class MovableCamera : public CameraBase {
public:
    static void Describe(engine::TypeBuilder<MovableCamera>& type);

    void Init(int playerIdx) override;
    void SetPlayerIndex(int playerIdx);  // back to where it began
    bool ProcessCameraMovement(float dT, bool canProcessInput) override;
    float PinchZoomSpeed() const { return m_pinchZoomSpeed; }

private:
    bool Pinch();
    bool Drag(bool reset);  // whether it is held
    void BounceIntoBounds();
    void Recentre(float dT);
    void Translate(engine::Vec3 alongOwnAxes);
    bool IsZoomedOut() const { return CameraComponent()->fieldOfView >= m_startingFov; }

    engine::Ref<engine::Transform> m_RotatorTransform;
    engine::Rect m_cameraBoundingRect;  // x and z
    float m_dragDecelerationInBounds = 5;
    float m_dragDecelerationOutBounds = 10;
    float m_bounceSpeed = 5;
    float m_minDragSpeed = 0.01f;  // units a frame
    float m_recenterSpeed = 20;
    float m_minFov = 0;
    float m_maxFov = 0;
    float m_pinchZoomSpeed = 0.25f;  // degrees a pixel
    bool m_allowZoom = false;
    bool m_allowScroll = true;

    int m_currentPlayerIdx = 0;
    float m_startingFov = 0;
    engine::Vec3 m_startingCameraPos;
    float m_dragDeceleration = 0;
    engine::Vec3 m_lastMousePos;  // on the ground
    engine::Vec3 m_dragVector;    // units a frame
    std::vector<engine::Touch> m_lastTouches;
    bool m_hasZoomed = false;
};
