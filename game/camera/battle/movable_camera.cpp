/*
 * Turns touches into movement of the camera, one step a frame. A pinch is tried first and changes
 * the lens; without one, a drag pulls the ground along or, once the finger is up, lets the last
 * movement glide out and bends it back towards the bounds. Both share the drag vector, which is a
 * distance a frame. Init has to come first, because the place and lens it records decide
 * resetting, bouncing, recentring and what counts as zoomed out.
 */
#include "game/camera/battle/movable_camera.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"
#include "game/camera/battle/camera_math.h"
#include "game/core/utilities/math.h"

using engine::Vec3;

void MovableCamera::Describe(engine::TypeBuilder<MovableCamera>& type) {
    type.Class<CameraBase>("MovableCamera");
    ENGINE_FIELDS(m_RotatorTransform, m_cameraBoundingRect, m_dragDecelerationInBounds, m_dragDecelerationOutBounds,
                  m_bounceSpeed, m_minDragSpeed, m_recenterSpeed, m_minFov, m_maxFov, m_pinchZoomSpeed, m_allowZoom,
                  m_allowScroll);
}

void MovableCamera::Init(int playerIdx) {
    CameraBase::Init(playerIdx);
    // This must be recorded before SetPlayerIndex, which moves the camera to it.
    m_startingCameraPos = transform().Position();
    if (CameraComponent()) m_startingFov = CameraComponent()->fieldOfView;
    SetPlayerIndex(playerIdx);
}

void MovableCamera::SetPlayerIndex(int playerIdx) {
    m_currentPlayerIdx = playerIdx;
    if (m_RotatorTransform) m_RotatorTransform->SetLocalRotation({});
    transform().SetPosition(m_startingCameraPos);
}

bool MovableCamera::ProcessCameraMovement(float dT, bool canProcessInput) {
    const bool isSeen = BlendWeight() > 0;
    if (!isSeen && !IsActiveAndEnabled()) return false;
    // A camera that is still active but no longer seen gets this one last pass, which switches it
    // off; after that the early return skips it.
    sceneObject().SetActive(isSeen);
    CameraBase::ProcessCameraMovement(dT, canProcessInput);
    if (!canProcessInput || !CameraComponent()) return false;

    if (m_allowZoom && Pinch()) {
        // Remembered for the next frame without a pinch, where it makes Drag take a new anchor.
        // Otherwise the finger that stays down would be measured from a point held before the
        // zoom, and the view would jump.
        m_hasZoomed = true;
    } else if (m_allowScroll && Drag(std::exchange(m_hasZoomed, false))) {
        return true;
    }
    Recentre(dT);
    return m_hasZoomed;
}

bool MovableCamera::Pinch() {
    const std::vector<engine::Touch>& touches = engine::Input::Touches();
    const std::vector<engine::Touch> last = std::exchange(m_lastTouches, touches);
    if (touches.size() != 2) return false;
    // A finger that is new in this frame counts as not having moved, so a second finger coming
    // down doesn't zoom by itself.
    const auto before = [&](const engine::Touch& touch) {
        const auto known = std::ranges::find(last, touch.fingerId, &engine::Touch::fingerId);
        return known == last.end() || touch.phase == engine::TouchPhase::Began ? touch.position : known->position;
    };
    // Positive when the fingers approach, which widens the view. Fingers that go from 200 to 240
    // pixels apart give -40, and at 0.25 degrees a pixel the lens narrows by 10 degrees, within
    // its limits.
    const float closing =
        Length(before(touches[0]) - before(touches[1])) - Length(touches[0].position - touches[1].position);

    engine::Camera& camera = *CameraComponent();
    if (camera.orthographic) {
        camera.orthographicSize = std::max(camera.orthographicSize + closing, 0.1f);
    } else {
        camera.fieldOfView = std::max(m_minFov, std::min(camera.fieldOfView + closing * m_pinchZoomSpeed, m_maxFov));
    }
    return true;
}

bool MovableCamera::Drag(bool reset) {
    const auto underFinger = [this] {
        return CameraMath::GroundUnder(*CameraComponent(), CameraMath::PointerPosition());
    };
    if (engine::Input::PointerPressed() || reset) m_lastMousePos = underFinger();
    if (engine::Input::PointerHeld()) {
        m_dragVector = m_lastMousePos - underFinger();
        if (IsZoomedOut()) m_dragVector.x = 0;
        Translate(m_dragVector);
        // Read again after the move, because the same finger now lies over other ground; the old
        // point would count this movement twice.
        m_lastMousePos = underFinger();
        m_dragDeceleration = m_dragDecelerationInBounds;
        return true;
    }
    BounceIntoBounds();
    if (Length(m_dragVector) > m_minDragSpeed) {
        Translate(m_dragVector);
        // With a deceleration of 5 at 60 frames a second, the glide loses a twelfth of its speed
        // each frame until it falls to the minimum.
        m_dragVector = CameraMath::Mix(m_dragVector, {}, m_dragDeceleration * engine::Clock::DeltaTime());
    }
    return false;
}

void MovableCamera::BounceIntoBounds() {
    constexpr float c_heightAllowed = 5;
    const engine::Rect& bounds = m_cameraBoundingRect;
    const Vec3 place = transform().Position(), start = m_startingCameraPos;
    // True when clamping changes nothing, that is, when the camera is within the rectangle, whose
    // y is the world's z.
    const bool isOverBounds =
        CameraMath::ClampOnGround(place, {bounds.x, bounds.y}, {bounds.XMax(), bounds.YMax()}) == place;
    if (isOverBounds && std::abs(place.y - start.y) <= c_heightAllowed) return;

    // The pull leads to the nearest point of a line through the starting x and height that runs
    // the length of the bounds, not to the nearest edge.
    const Vec3 away = place - QM::Math3d::ProjectPointOnLineSegment({start.x, start.y, bounds.y},
                                                                    {start.x, start.y, bounds.YMax()}, place);
    // Beyond one unit the pull grows with the distance: at a bounce speed of 5, half a unit away
    // gives 5 and three units give 15.
    const float speed = std::max(m_bounceSpeed, Length(away) * m_bounceSpeed);
    m_dragVector = CameraMath::Mix(m_dragVector, Normalized(away) * -speed, engine::Clock::DeltaTime());
    m_dragDeceleration = m_dragDecelerationOutBounds;
}

void MovableCamera::Recentre(float dT) {
    constexpr float c_nearEnough = 0.1f;
    const Vec3 place = transform().Position();
    if (!IsZoomedOut() || std::abs(place.x - m_startingCameraPos.x) <= c_nearEnough) return;
    transform().SetPosition({CameraMath::Mix(place.x, m_startingCameraPos.x, m_recenterSpeed * dT), place.y, place.z});
}

void MovableCamera::Translate(Vec3 alongOwnAxes) {
    transform().SetPosition(transform().Position() + transform().TransformDirection(alongOwnAxes));
}
