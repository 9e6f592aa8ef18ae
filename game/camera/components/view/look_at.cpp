/*
 * Swings a watched point from place to place as messages name them, and separately keeps interface
 * elements free of roll. LookAt sets the start, the goal and the speed of a swing; OnUpdate
 * carries it forward, moves the primary transform and turns the rotating one towards the
 * secondary. Messages are heard only between OnEnabled and OnDisabled.
 */
#include "game/camera/components/view/look_at.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "game/match/flow/game_manager.h"

namespace {

// Around the origin; straight where there is no one way around it.
engine::Vec3 SwingBetween(engine::Vec3 from, engine::Vec3 to, float part) {
    const engine::Vec3 start = Normalized(from), end = Normalized(to);
    const float sine = Length(Cross(start, end));
    // Equal or opposite directions bring the sine close to zero, and it is the divisor below.
    if (sine < 1e-4f) return Lerp(from, to, part);
    const float angle = std::atan2(sine, Dot(start, end));
    // Direction and length are blended apart: halfway from (2, 0, 0) to (0, 0, 4) the point lies
    // at 45 degrees and 3 from the origin.
    const engine::Vec3 direction = (start * std::sin(angle * (1 - part)) + end * std::sin(angle * part)) / sine;
    return direction * engine::Lerp(Length(from), Length(to), part);
}

}  // namespace

void LookAtWorldPosFromMessage::Describe(engine::TypeBuilder<LookAtWorldPosFromMessage>& type) {
    type.Class<engine::Component>("LookAtWorldPosFromMessage");
    ENGINE_FIELDS(m_messageStringId, m_lookAtBaseSpeed, m_speedOverDistanceScaler, m_rotationTransform,
                  m_lookAtPrimaryTransform, m_lookAtSecondaryTransform, m_minHeight, m_minTimeBetweenActionLooks);
}

void LookAtWorldPosFromMessage::OnEnabled() {
    m_listening.To(m_messageStringId, this, &LookAtWorldPosFromMessage::LookAt);
}

void LookAtWorldPosFromMessage::OnDisabled() {
    m_listening.Stop();
}

void LookAtWorldPosFromMessage::OnStarted() {
    m_sourceWorldPos = transform().Position();
    m_targetWorldPos = m_sourceWorldPos + engine::Vec3{1, 0, 0};
    // Counts as arrived, so the first updates rest on the target, one unit along x from the
    // object, until a message comes.
    m_progress = 1;
}

void LookAtWorldPosFromMessage::LookAt(engine::Vec3 place) {
    // A place that arrives during the pause is dropped, not kept for later.
    if (m_timeUntilReadyForNewPosition > 0) return;
    place.y = std::max(place.y, m_minHeight);
    if (GameManager::IsInstanceCreated() && GameManager::Instance()->GameplaySpaceMirrored()) place.z = -place.z;
    // Starts from wherever the last swing has got to, so that breaking it off causes no jump.
    m_sourceWorldPos = m_currentLookAtPos;
    m_targetWorldPos = place;

    const engine::Vec3 way = m_targetWorldPos - m_sourceWorldPos;
    // The squared distance sets the pace. With the defaults, 20 units give 0.4, raised to 0.5, so
    // the speed is 2.5 and the swing takes 0.4 seconds; 50 units give 12.5 and 0.08 seconds. A
    // scaler of zero would divide by zero, so it takes the top pace.
    const float haste = m_speedOverDistanceScaler > 0 ? Dot(way, way) / m_speedOverDistanceScaler : 10;
    m_currentTargetLookatSpeed = std::clamp(haste, 0.5f, 10.0f) * m_lookAtBaseSpeed;
    m_progress = 0;
    m_timeUntilReadyForNewPosition = m_minTimeBetweenActionLooks;
}

void LookAtWorldPosFromMessage::OnUpdate() {
    const float seconds = engine::Clock::DeltaTime();
    m_progress = std::min(m_progress + seconds * m_currentTargetLookatSpeed, 1.0f);
    m_currentLookAtPos = SwingBetween(m_sourceWorldPos, m_targetWorldPos, m_progress);
    if (m_lookAtPrimaryTransform) m_lookAtPrimaryTransform->SetPosition(m_currentLookAtPos);
    if (m_rotationTransform && m_lookAtSecondaryTransform) {
        // Read after the primary has moved, so a secondary that hangs from it is already in this
        // frame's place.
        m_rotationTransform->LookAt(m_lookAtSecondaryTransform->Position());
    }
    m_timeUntilReadyForNewPosition = std::max(m_timeUntilReadyForNewPosition - seconds, 0.0f);
}

void AlignRotationWithScreen::Describe(engine::TypeBuilder<AlignRotationWithScreen>& type) {
    type.Class<engine::Component>("AlignRotationWithScreen");
    ENGINE_FIELDS(m_runtimeUpdateEachFrame);
}

// Angles of (10, 20, 30) become (10, 20, 0).
void AlignRotationWithScreen::Align() {
    const engine::Vec3 angles = transform().Rotation().EulerAngles();
    transform().SetRotation(engine::Quat::Euler({angles.x, angles.y, 0}));
}

void AlignRotationWithScreen::OnUpdate() {
    if (!m_runtimeUpdateEachFrame || !transform().HasChanged()) return;
    Align();
    // Align itself changes the transform, so the mark is cleared after it; otherwise each frame
    // would align again.
    transform().ClearChanged();
}
