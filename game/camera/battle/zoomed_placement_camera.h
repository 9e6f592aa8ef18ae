#pragma once

#include "game/camera/battle/camera_base.h"

// The camera through which the battle is played. It comes closer as the match opens, and while a card is dragged it
// zooms and pans so that the ground under the finger stays there.
class ZoomedPlacementCamera : public CameraBase {
public:
    static void Describe(engine::TypeBuilder<ZoomedPlacementCamera>& type);

    static constexpr float k_arenaHalfLength = 34;
    static constexpr float k_arenaMinX = -18;
    static constexpr float k_arenaMaxX = 20;

    void Init(int playerIdx) override;
    bool ProcessCameraMovement(float dT, bool canProcessInput) override;
    // The raise is the part of the screen's height by which the place that counts lies above the finger.
    void SetZoomParams(bool zoomIn, bool constrainToTerritory, float cursorRaisePercent);

private:
    void DollyIn(float dT);
    void ZoomIn(float dT);
    void ZoomOut(float dT);
    void ShowZoom(float share) const;

    engine::Ref<engine::Transform> m_moveCamTransform;  // what is panned; the engine camera hangs below it
    float m_fovAtMaxZoom = 0;
    float m_fovAtMaxZoom_BigRatio = 0;  // on screens wider than 16:9
    float m_introZoomInDist = 0;
    float m_introZoomInDuration = 0;
    float m_zoomSpeed = 0.5f;  // a second

    engine::Ref<engine::Camera> m_unzoomedRaycastCamera;
    engine::Vec3 m_centredPos;
    engine::Vec3 m_initialCamLocalPos;
    float m_introZoomInTimer = 1;  // the part of the dolly that is left

    bool m_allowZoomIn = false;
    bool m_constrainToTerritory = false;
    float m_cursorRaisePercent = 0;
    float m_zoomLerp = 0;
    bool m_wasZoomed = false;
    engine::Vec3 m_lastZoomedPos;  // from where it zooms out
    float m_lastZoomedLerp = 0;
};
