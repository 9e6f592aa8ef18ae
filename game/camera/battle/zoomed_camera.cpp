/*
 * Turns a finger's path over the screen into a point to look at. The first SetTarget of a gesture
 * fixes a starting point, later calls add how far the finger has since moved over the ground, and
 * ProcessCameraMovement hands the smoothed result to the look transform before the base class
 * runs. Deactivate has to end a gesture, or the next would go on from the old start.
 */
#include "game/camera/battle/zoomed_camera.h"

#include "engine/time/clock.h"
#include "game/camera/battle/camera_math.h"

void ZoomedCamera::Describe(engine::TypeBuilder<ZoomedCamera>& type) {
    type.Class<CameraClamped>("ZoomedCamera");
    ENGINE_FIELDS(m_lookTransform, m_groundPlaneCam, m_minInitialXZ, m_maxInitialXZ);
}

engine::Vec3 ZoomedCamera::GetGroundPosition(engine::Vec2 normalisedScreenPos, const engine::Camera* camera) {
    if (!camera) return {};
    const engine::Vec2 screen = CameraMath::ScreenSize();
    return CameraMath::GroundUnder(*camera, {normalisedScreenPos.x * screen.x, normalisedScreenPos.y * screen.y});
}

void ZoomedCamera::SetTarget(engine::Vec2 normalisedScreenPos) {
    constexpr float c_followSpeed = 5;
    const engine::Vec3 ground = GetGroundPosition(normalisedScreenPos, m_groundPlaneCam.Get());
    const engine::Matrix4 toLocal = transform().LocalToWorld().Inverse();
    if (!std::exchange(m_hasInitialTarget, true)) {
        // The main camera tells what was touched, while the ground camera only measures movement
        // from here on. The two may see different ground under one finger, so their points are
        // never subtracted from each other.
        const engine::Vec3 touched = toLocal.Point(GetGroundPosition(normalisedScreenPos, engine::Camera::Main()));
        m_initialTarget = CameraMath::ClampOnGround({touched.x, 0, touched.z}, m_minInitialXZ, m_maxInitialXZ);
        m_localTargetSmoothed = m_initialTarget;
        m_initialGroundOfsPos = ground;
    }
    // A difference is turned as a direction, without the object's own position. A start at x = 3
    // and a finger 2 units further along local x give 5, before the limits apply.
    const engine::Vec3 dragged = m_initialTarget + toLocal.Direction(ground - m_initialGroundOfsPos);
    const engine::Vec3 target = CameraMath::ClampOnGround({dragged.x, 0, dragged.z}, MinXZ(), MaxXZ());
    m_localTargetSmoothed =
        CameraMath::Mix(m_localTargetSmoothed, target, c_followSpeed * engine::Clock::UnscaledDeltaTime());
    m_lookTarget = transform().TransformPoint(m_localTargetSmoothed);
}

bool ZoomedCamera::ProcessCameraMovement(float dT, bool canProcessInput) {
    if (m_lookTransform) m_lookTransform->SetPosition(m_lookTarget);
    return CameraClamped::ProcessCameraMovement(dT, canProcessInput);
}
