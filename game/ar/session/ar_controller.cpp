/*
 * Runs the AR session and places the camera's rig so that the unmoving content appears moved,
 * turned and scaled. Enabling the component starts a routine that checks availability, starts the
 * session and waits for tracking; disabling it undoes this. The placement methods share the scale,
 * rotation and point of interest, and convert points into the rig's space before they change the
 * rig.
 */
#include "game/ar/session/ar_controller.h"

#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"
#include "game/ar/session/ar_view.h"

using services::ARKit;

void ARController::Describe(engine::TypeBuilder<ARController>& type) {
    type.Class<engine::Component>("ARController");
    ENGINE_FIELDS(m_ARCamera);
}

void ARController::StartService() {
    constexpr int c_frameRate = 60;
    // Saved only if nothing is saved yet; a second start without a stop would otherwise take 60
    // for the original rate.
    if (!m_originalTargetFramerate) m_originalTargetFramerate = engine::Clock::TargetFrameRate();
    engine::Clock::SetTargetFrameRate(c_frameRate);
    m_awakeScreen = engine::AwakeScreen::Hold();
    if (!m_ARCamera) m_ARCamera = GetComponent<engine::Camera>();
    if (!m_ARCamera) m_ARCamera = engine::Camera::Main();
    // Ends a session routine that may still be waiting, so that two never run side by side.
    StopAllRoutines();
    StartRoutine(RunSession());
}

engine::Routine ARController::RunSession() {
    ARKit& kit = ARKit::Get();
    const auto isChecked = [&kit] {
        return kit.State() != ARKit::SessionState::None && kit.State() != ARKit::SessionState::CheckingAvailability;
    };
    if (!isChecked()) {
        kit.CheckAvailability();
        co_await engine::Until{isChecked};
    }
    if (kit.State() == ARKit::SessionState::Unsupported || !m_ARCamera) co_return;
    kit.SetBackgroundRendering(m_backgroundRendering);
    kit.StartSession(*m_ARCamera);
    // Set before tracking is reached, so that StopService also ends a session that never got that
    // far.
    m_sessionStarted = true;
    co_await engine::Until{&ARController::IsRunning};
    ++m_arActivationCount;
}

void ARController::StopService() {
    // Comes first, so that a routine still waiting for availability cannot start a session after
    // the stop.
    StopAllRoutines();
    if (m_sessionStarted) ARKit::Get().StopSession();
    m_sessionStarted = false;
    if (m_originalTargetFramerate) engine::Clock::SetTargetFrameRate(*m_originalTargetFramerate);
    m_originalTargetFramerate.reset();
    m_awakeScreen.reset();
}

void ARController::RestartService() {
    StopService();
    StartService();
}

void ARController::WarmUpArSystems() {
    if (m_arActivationCount > 0) return;
    sceneObject().SetActive(true);
    // Runs apart from the component's own routines, which StartService and StopService stop.
    engine::Routines::Start(EndWarmUp(this));
}

engine::Routine ARController::EndWarmUp(engine::Ref<ARController> controller) {
    co_await engine::RealSeconds{5};
    if (controller && !ARView::IsOn()) controller->sceneObject().SetActive(false);
}

void ARController::SetBackgroundRendering(bool value) {
    m_backgroundRendering = value;
    ARKit::Get().SetBackgroundRendering(value);
}

void ARController::SetHumanBodyEstimation(bool value) {
    m_humanBodyEstimation = value;
    ARKit::Get().SetBodyTracking(value);
}

engine::Transform* ARController::Rig() const {
    return m_ARCamera ? m_ARCamera->transform().Parent() : nullptr;
}

// Moves the rig so that this point of it comes to lie at the point of interest.
void ARController::KeepPointOfInterest(engine::Transform& rig, engine::Vec3 inRig) {
    // The rig is turned by the inverse rotation and scaled by m_scale, so this offset cancels the
    // point's own. Unturned, with scale 3 and interest at zero, a point at (0, 0, 2) puts the rig
    // at (0, 0, -6).
    rig.SetLocalPosition(m_rotation.Inverse() * (-inRig * m_scale) + m_pointOfInterest);
}

void ARController::SetScale(float value) {
    m_scale = value;
    engine::Transform* const rig = Rig();
    if (!rig) return;
    // Has to precede the new local scale, as the conversion must still use the old one.
    KeepPointOfInterest(*rig, rig->InverseTransformPoint(m_pointOfInterest));
    rig->SetLocalScale({value, value, value});
}

void ARController::SetRotation(engine::Quat value) {
    engine::Transform* const rig = Rig();
    if (!rig) return;
    // Stored before the rig is placed, because KeepPointOfInterest reads it.
    m_rotation = value;
    KeepPointOfInterest(*rig, rig->InverseTransformPoint(m_pointOfInterest));
    rig->SetLocalRotation(value.Inverse());
}

void ARController::AlignWithPointOfInterest(engine::Vec3 position) {
    engine::Transform* const rig = Rig();
    if (!rig) return;
    const engine::Vec3 inRig = rig->InverseTransformPoint(position - m_pointOfInterest);
    rig->SetLocalPosition(m_rotation.Inverse() * (-inRig * m_scale));
}

void ARController::ResetTrackingTransforms() {
    m_pointOfInterest = {};
    m_rotation = {};
    for (engine::Transform* const part : {m_ARCamera ? &m_ARCamera->transform() : nullptr, Rig()}) {
        if (!part) continue;
        part->SetLocalPosition({});
        part->SetLocalRotation({});
    }
    // m_scale itself is kept, and OnLateUpdate applies it again while the session tracks.
    if (engine::Transform* const rig = Rig()) rig->SetLocalScale({1, 1, 1});
}

void ARController::OnLateUpdate() {
    engine::Transform* const rig = Rig();
    if (rig && m_sessionStarted && IsRunning()) rig->SetLocalScale({m_scale, m_scale, m_scale});
}
