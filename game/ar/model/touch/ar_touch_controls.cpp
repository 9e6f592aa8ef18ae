/*
 * Turns the touches of each frame into dragging, turning and scaling. The update fits the collider
 * to the viewing distance; the late update reads the touches, opens or closes a gesture, and
 * passes an open one to Move, which calls the virtual setters. A gesture counts only once a touch
 * has hit the controlled object, and its state is cleared when a finger lifts. By default,
 * positions go to the AR controller, which shifts the rig and not the content.
 */
#include "game/ar/model/touch/ar_touch_controls.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/layers.h"
#include "game/ar/model/ar_mode_manager.h"
#include "game/match/flow/game_manager.h"
#include "game/match/players/player_input_handler.h"

using engine::Touch;
using engine::TouchPhase;
using engine::Vec2;
using engine::Vec3;

void ARTouchControls::Describe(engine::TypeBuilder<ARTouchControls>& type) {
    type.Class<engine::Component>("ARTouchControls");
    ENGINE_FIELDS(m_controlledObject, m_defaultColliderRadius, m_defaultColliderYOffset, m_xViewpointTouchLimit,
                  m_yViewpointTouchLimit, m_enableRotation, m_enableScaling, m_enableMoving, m_maximumDragDistance,
                  m_scalingDeadzone, m_minimumColliderRadius, m_distanceColliderMultiplier, m_boxColliderHeight);
}

namespace {

Vec2 ScreenPointOf(const engine::Camera& camera, const engine::SceneObject& object) {
    const Vec3 point = camera.WorldToScreen(object.transform().Position());
    return {point.x, point.y};
}

}  // namespace

// The finger that switched AR off was never seen to leave the screen.
void ARTouchControls::OnEnabled() {
    // Zero stands for no position yet, here as in m_objectTouchOffset and m_lastHit.
    m_lastDragScreenPosition = {};
    EndGesture();
}

// --- The touch collider: as large as a finger finds it, however far away

void ARTouchControls::OnUpdate() {
    const engine::Camera* const camera = ARView::CurrentCamera();
    const ARController* const controller = ARModeManager::Controller();
    if (!m_controlledObject || !m_objectCollider || !camera || !controller) return;
    const float distance = engine::Length(camera->transform().Position() - controller->PointOfInterest());
    // With the default values, a distance of 40 gives a radius of 4, while a distance of 5 would
    // give 0.5 and is raised to the minimum of 1.
    const float radius = std::max(m_minimumColliderRadius, distance * m_distanceColliderMultiplier);
    if (auto* const sphere = dynamic_cast<engine::SphereCollider*>(m_objectCollider.Get())) sphere->radius = radius;
    if (auto* const box = dynamic_cast<engine::BoxCollider*>(m_objectCollider.Get()))
        box->size = {2 * radius, m_boxColliderHeight, 2 * radius};
}

// --- Gestures

void ARTouchControls::OnLateUpdate() {
    const std::vector<Touch> touches = services::ARKit::Get().Touches();
    // Read even while no gesture is active, because it compares with the frame before.
    m_gesture.Read(touches);
    FollowTouches(touches);
    if (m_touchActive) Move(touches);
}

void ARTouchControls::FollowTouches(const std::vector<Touch>& touches) {
    for (const Touch& touch : touches) {
        // One lifted finger ends the gesture for both. The finger that remains does nothing until
        // another touch begins.
        if (touch.phase == TouchPhase::Ended) return EndGesture();
        // A second finger that joins an active gesture does not restart it, so a drag can turn
        // into a pinch.
        if (touch.phase == TouchPhase::Began && !m_touchActive) BeginGesture();
    }
}

// The slider may have scaled the content since the last one.
void ARTouchControls::BeginGesture() {
    // Blocking is checked only here: a gesture that has begun may run on into the margins of the
    // view.
    m_touchActive = !ShouldBlockInput();
    if (m_touchActive && ARModeManager::IsInstanceCreated())
        m_normalisedScale = ARModeManager::Instance()->GetNormalisedScale();
}

void ARTouchControls::EndGesture() {
    // The last drag position and the last hit survive, since later gestures still use them.
    m_touchActive = m_touchBeginSuccess = m_pinchUnlocked = false;
    m_firstTouchScaleDelta = 0;
    m_objectTouchOffset = {};
}

void ARTouchControls::Move(const std::vector<Touch>& touches) {
    if (touches.empty()) return;
    const bool isAlone = touches.size() == 1;
    const Vec2 point = isAlone ? touches.front().position : m_gesture.middle;
    // The distance is 0 with one finger, so this stays 0 until a second joins and then keeps their
    // first distance.
    if (m_firstTouchScaleDelta == 0) m_firstTouchScaleDelta = m_gesture.distance;
    // With a dead zone of 50, fingers that began 200 pixels apart unlock scaling at 150 or 250. It
    // then stays unlocked until the gesture ends, even if they return to 200.
    if (m_gesture.pinch != 0 && std::abs(m_firstTouchScaleDelta - m_gesture.distance) >= m_scalingDeadzone)
        m_pinchUnlocked = true;
    if (m_lastDragScreenPosition == Vec2{}) m_lastDragScreenPosition = point;
    // Tried again each frame until it succeeds, so a finger that slides onto the object takes hold
    // of it then.
    if (!m_touchBeginSuccess) m_touchBeginSuccess = IsTouchNearObject(point);
    if (!m_touchBeginSuccess) return;

    if (isAlone && m_enableMoving) return DragMove(point);
    if (m_gesture.turn == 0) return;
    if (m_enableRotation) SetRotation(-m_gesture.turn);
    // Fingers that move 50 pixels apart take 0.1 off the normalised scale.
    if (m_gesture.pinch != 0 && m_enableScaling && m_pinchUnlocked) SetScale(m_gesture.pinch / -500);
}

// From behind, so that a camera inside the collider finds it, too.
bool ARTouchControls::IsTouchNearObject(Vec2 screenPoint) const {
    // With the default drag distance of 150, the ray starts 300 along the line of sight and runs
    // back towards the camera. All hits are examined, so other colliders in front do not hide the
    // object.
    const engine::Camera* const camera = ARView::CurrentCamera();
    if (!m_controlledObject || !camera) return false;
    const engine::Ray ray = camera->ScreenRay(screenPoint);
    return std::ranges::any_of(
        engine::AllHits({ray.At(2 * m_maximumDragDistance), -ray.direction}),
        [&](const engine::RayHit& hit) { return hit.collider->sceneObject().IsBelow(*m_controlledObject); });
}

bool ARTouchControls::ShouldBlockInput() const {
    const engine::Camera* const camera = ARView::CurrentCamera();
    if (!camera) return true;
    const engine::Rect view = camera->PixelRect();
    // A single touch in the margin is enough to block. With a limit of 0.1 and a view 1000 pixels
    // wide that starts at 0, this means x below 100 or above 900.
    return std::ranges::any_of(services::ARKit::Get().Touches(), [&](const Touch& touch) {
        const float x = (touch.position.x - view.x) / view.width, y = (touch.position.y - view.y) / view.height;
        return x < m_xViewpointTouchLimit || x > 1 - m_xViewpointTouchLimit || y < m_yViewpointTouchLimit ||
               y > 1 - m_yViewpointTouchLimit;
    });
}

// --- What they do

std::optional<engine::RayHit> ARTouchControls::SurfaceUnder(Vec2 screenTouchPosition) {
    const engine::Camera* const camera = ARView::CurrentCamera();
    if (!camera || !m_controlledObject) return std::nullopt;
    // Measured once per drag, so that the object keeps its distance from the finger instead of
    // jumping under it. An object at (400, 300) touched at (420, 310) gives (-20, -10), which is
    // added to each later touch.
    if (m_objectTouchOffset == Vec2{})
        m_objectTouchOffset = ScreenPointOf(*camera, *m_controlledObject) - screenTouchPosition;
    // Only the ARSceneObject layer counts as a surface, at whatever distance.
    return engine::FirstHit(camera->ScreenRay(screenTouchPosition + m_objectTouchOffset),
                            std::numeric_limits<float>::infinity(),
                            engine::LayerMask(engine::LayerByName("ARSceneObject")));
}

std::optional<Vec3> ARTouchControls::PointAtHeight(Vec2 screenTouchPosition, float height) const {
    const engine::Camera* const camera = ARView::CurrentCamera();
    if (!camera) return std::nullopt;
    const engine::Ray ray = camera->ScreenRay(screenTouchPosition + m_objectTouchOffset);
    // From a height of 10 with a downward slope of 0.5, a plane at 0 is met after 20.
    const float distance = (height - ray.origin.y) / ray.direction.y;  // level rays meet it nowhere
    // Negative distances lie behind the camera. The negated form also turns away NaN, which 0 / 0
    // gives for a level ray within the plane itself.
    if (!(distance > 0 && distance <= m_maximumDragDistance)) return std::nullopt;
    return ray.At(distance);
}

void ARTouchControls::DragMove(Vec2 screenTouchPosition) {
    if (const auto surface = SurfaceUnder(screenTouchPosition)) {
        const Vec3 point = surface->point;
        SetPosition(point);
        m_lastHit = point;
        m_lastDragScreenPosition = screenTouchPosition;
    } else if (m_lastHit != Vec3{}) {
        // Past the edge of the surfaces, the drag goes on at the height of the last hit; m_lastHit
        // stays unchanged, so that height does not drift.
        if (const auto point = PointAtHeight(screenTouchPosition, m_lastHit.y)) SetPosition(*point);
    }
}

void ARTouchControls::SetRotation(float turnAmount) {
    if (!m_controlledObject) return;
    engine::Transform& place = m_controlledObject->transform();
    // Multiplied from the left, the turn is about the vertical axis outside the object, not about
    // the object's own tilted one.
    place.SetRotation(engine::Quat::Euler({0, turnAmount, 0}) * place.Rotation());
}

void ARTouchControls::SetScale(float pinchAmount) {
    m_normalisedScale = std::clamp(m_normalisedScale + pinchAmount, 0.0f, 1.0f);
    if (ARModeManager::IsInstanceCreated()) ARModeManager::Instance()->SetScale(m_normalisedScale);
}

void ARTouchControls::SetPosition(Vec3 position) {
    ARController* const controller = ARModeManager::Controller();
    if (!controller) return;
    // Must come first: AlignWithPointOfInterest subtracts the point of interest from the position
    // it gets.
    controller->SetPointOfIntrest({});
    controller->AlignWithPointOfInterest(position);
}

void ARTouchControls::TurnContent(float degrees) {
    ARController* const controller = ARModeManager::Controller();
    // Only the turn about the vertical axis is carried over; any tilt in the old rotation is
    // dropped.
    if (controller)
        controller->SetRotation(engine::Quat::Euler({0, controller->Rotation().EulerAngles().y + degrees, 0}));
}

// --- The battle

void ARLocalGameplayControls::Describe(engine::TypeBuilder<ARLocalGameplayControls>& type) {
    type.Class<ARTouchControls>("ARLocalGameplayControls");
}

void ARLocalGameplayControls::OnEnabled() {
    ARTouchControls::OnEnabled();
    m_objectCollider = GetComponent<engine::Collider>();
    // An object without a collider gets a box, which OnUpdate can size just as it does a sphere.
    if (!m_objectCollider) m_objectCollider = &sceneObject().AddComponent<engine::BoxCollider>();
    m_controlledObject = &sceneObject();
    // Sizes the collider at once, not only at the next update. It needs both references, so it
    // comes last.
    OnUpdate();
}

bool ARLocalGameplayControls::ShouldBlockInput() const {
    if (ARTouchControls::ShouldBlockInput()) return true;
    // Without a valid game manager or an input handler, only the base class's rules block.
    const PlayerInputHandler* const input =
        GameManager::IsInstanceValid() ? GameManager::Instance()->GetPlayerInputHandler() : nullptr;
    return input && !input->IsIdle();
}
