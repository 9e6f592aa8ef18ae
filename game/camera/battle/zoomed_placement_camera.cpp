/*
 * Runs the intro dolly and the zoom for dragging a card, on three separate values: the engine
 * camera's local position, its lens, and the local position of the transform above it. Init
 * records the resting state of all three and must succeed before anything but the base class runs.
 * SetZoomParams only stores what is wanted; each step then zooms in or out accordingly.
 */
#include "game/camera/battle/zoomed_placement_camera.h"

#include "engine/objects/scene_object.h"
#include "game/camera/battle/camera_math.h"
#include "game/core/utilities/math.h"

void ZoomedPlacementCamera::Describe(engine::TypeBuilder<ZoomedPlacementCamera>& type) {
    type.Class<CameraBase>("ZoomedPlacementCamera");
    ENGINE_FIELDS(m_moveCamTransform, m_fovAtMaxZoom, m_fovAtMaxZoom_BigRatio, m_introZoomInDist, m_introZoomInDuration,
                  m_zoomSpeed);
}

void ZoomedPlacementCamera::Init(int playerIdx) {
    CameraBase::Init(playerIdx);
    if (!CameraComponent() || !m_moveCamTransform) return;
    // This inactive copy keeps the view as it is before dolly, zoom and pan. It hangs below this
    // object rather than below the panned transform, so its answers don't shift with the pan.
    engine::SceneObject& unzoomed = engine::SceneObject::New("UnzoomedRaycastCamera", &sceneObject());
    unzoomed.SetActive(false);
    unzoomed.transform().PlaceLike(CameraTransform());
    m_unzoomedRaycastCamera = unzoomed.AddComponent<engine::Camera>();
    m_unzoomedRaycastCamera->fieldOfView = CameraComponent()->fieldOfView;

    m_centredPos = m_moveCamTransform->LocalPosition();
    m_initialCamLocalPos = CameraTransform().LocalPosition();
    m_introZoomInTimer = 1;
    m_zoomLerp = 0;
}

void ZoomedPlacementCamera::SetZoomParams(bool zoomIn, bool constrainToTerritory, float cursorRaisePercent) {
    m_allowZoomIn = zoomIn;
    m_constrainToTerritory = constrainToTerritory;
    m_cursorRaisePercent = cursorRaisePercent;
}

bool ZoomedPlacementCamera::ProcessCameraMovement(float dT, bool canProcessInput) {
    CameraBase::ProcessCameraMovement(dT, canProcessInput);
    // Set only when Init found both the camera and the transform to pan, so the steps below use
    // them unchecked.
    if (!m_unzoomedRaycastCamera) return false;
    DollyIn(dT);
    if (m_allowZoomIn) {
        ZoomIn(dT);
    } else {
        ZoomOut(dT);
    }
    return false;
}

// Its time runs only while the camera is seen: after the intro.
void ZoomedPlacementCamera::DollyIn(float dT) {
    if (m_introZoomInTimer <= 0 || m_introZoomInDuration <= 0) return;
    // The timer holds the part that is left: with a duration of 2 seconds, a step of 0.5 takes it
    // from 1 to 0.75. While the camera is unseen it stands still, but the position is still set.
    if (BlendWeight() > 0) m_introZoomInTimer = CameraMath::Clamp01(m_introZoomInTimer - dT / m_introZoomInDuration);
    const float back = (1 - QM::Math::EaseIn(1 - m_introZoomInTimer)) * m_introZoomInDist;
    CameraTransform().SetLocalPosition(m_initialCamLocalPos - engine::Vec3{0, 0, back});
}

void ZoomedPlacementCamera::ZoomIn(float dT) {
    using namespace CameraMath;
    constexpr float c_panSpeed = 8;
    m_zoomLerp = Clamp01(m_zoomLerp + m_zoomSpeed * dT);
    // The lens has to change before the ground is measured below, or the pan would answer last
    // frame's zoom.
    ShowZoom(SmoothStep(m_zoomLerp));

    const engine::Vec2 probe = PointerPosition() + engine::Vec2{0, m_cursorRaisePercent * ScreenSize().y};
    const engine::Vec3 pan = m_moveCamTransform->LocalPosition();
    // How far the zoomed view is off: if the resting view shows x = 10 at the probe and this one x
    // = 6, the camera must pan 4 further. It is measured anew each frame, so the remaining gap
    // shrinks.
    const engine::Vec3 slipped = GroundUnder(*m_unzoomedRaycastCamera, probe) - GroundUnder(*CameraComponent(), probe);
    const engine::Vec3 target = ClampOnGround(pan + slipped, {k_arenaMinX, -k_arenaHalfLength},
                                              {k_arenaMaxX, m_constrainToTerritory ? 0 : k_arenaHalfLength});
    m_moveCamTransform->SetLocalPosition(Mix(pan, target, c_panSpeed * dT));
    m_wasZoomed = true;
}

void ZoomedPlacementCamera::ZoomOut(float dT) {
    using namespace CameraMath;
    constexpr float c_zoomOutRate = 1.75f;
    if (std::exchange(m_wasZoomed, false)) {
        // The first frame of zooming out keeps the pan and the visible zoom, then restarts the
        // countdown at 1. So the way back takes 1 / 1.75, about 0.57 seconds, even from a zoom
        // that was only half done.
        m_lastZoomedPos = m_moveCamTransform->LocalPosition();
        m_lastZoomedLerp = SmoothStep(std::exchange(m_zoomLerp, 1.0f));
    }
    if (m_zoomLerp <= 0) return;
    m_zoomLerp = Clamp01(m_zoomLerp - c_zoomOutRate * dT);
    const float left = SmoothStep(m_zoomLerp);
    m_moveCamTransform->SetLocalPosition(Mix(m_centredPos, m_lastZoomedPos, left));
    // The share starts from the zoom that was reached: from 0.5 it falls to 0.25 when half is
    // left, and ends at the resting lens.
    ShowZoom(m_lastZoomedLerp * left);
}

void ZoomedPlacementCamera::ShowZoom(float share) const {
    const bool isWide = CameraMath::ScreenAspect() > CameraMath::c_sixteenByNine;
    const float closest = isWide ? m_fovAtMaxZoom_BigRatio : m_fovAtMaxZoom;
    CameraComponent()->fieldOfView = CameraMath::Mix(m_unzoomedRaycastCamera->fieldOfView, closest, share);
}
