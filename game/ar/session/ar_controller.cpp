#include "game/ar/session/ar_controller.h"

void ARController::Describe(engine::TypeBuilder<ARController>& type) {
    type.Class<engine::Component>("ARController");
    type.Field("m_ARCamera", &ARController::m_ARCamera);
}

void ARController::StartService() {}
void ARController::StopService() {}
void ARController::RestartService() {
    StopService();
    StartService();
}
void ARController::CheckAvailability() {}
void ARController::WarmUpArSystems() {}

void ARController::SetBackgroundRendering(bool value) {
    m_backgroundRendering = value;
    services::ARKit::Get().SetBackgroundRendering(value);
}
void ARController::SetHumanBodyEstimation(bool value) {
    services::ARKit::Get().SetBodyTracking(value);
}

void ARController::AlignWithPointOfInterest(engine::Vec3 /*position*/) {}
void ARController::SetScale(float value) {
    m_scale = value;
}
void ARController::SetRotation(engine::Quat value) {
    m_rotation = value;
}
void ARController::ResetTrackingTransforms() {}
