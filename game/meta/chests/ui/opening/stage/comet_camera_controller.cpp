/*
 * Blends two virtual cameras by one number, and limits what the camera sees to the layers of the
 * opening's style. The enabled controller can be reached through Instance, which reads a reference
 * kept for the process. Setting the range only stores it; OnLateUpdate turns it into the weights
 * of the two shots.
 */
#include "game/meta/chests/ui/opening/stage/comet_camera_controller.h"

#include "engine/base/process_state.h"
#include "engine/objects/layers.h"

namespace {

struct CurrentCometCamera {
    engine::Ref<CometCameraController> controller;
};

}  // namespace

void CometCameraController::Describe(engine::TypeBuilder<CometCameraController>& type) {
    type.Class<engine::Component>("CometCameraController");
    ENGINE_FIELDS(m_rigMixingCamera, m_firstCamera, m_secondCamera, m_camera);
    type.Field("Range", &CometCameraController::m_range);
    type.Field<engine::LoadLayerMask>("m_layersToRenderForComets", &CometCameraController::m_layersToRenderForComets);
    type.Field<engine::LoadLayerMask>("m_layersToRenderForChest", &CometCameraController::m_layersToRenderForChest);
}

CometCameraController* CometCameraController::Instance() {
    return engine::ProcessState<CurrentCometCamera>().controller.Get();
}

void CometCameraController::OnEnabled() {
    engine::ProcessState<CurrentCometCamera>().controller = this;
}

void CometCameraController::OnDisabled() {
    // If another controller was enabled in the meantime, the reference already points to that one
    // and must stay.
    if (Instance() == this) engine::ProcessState<CurrentCometCamera>().controller = nullptr;
}

void CometCameraController::SetScreenStyle(GachaOpeningStyle style) {
    if (!m_camera) return;
    m_camera->layers = style == GachaOpeningStyle::Chest ? m_layersToRenderForChest : m_layersToRenderForComets;
}

// The brain takes its shots anew for each frame.
void CometCameraController::OnLateUpdate() {
    // The weights add up to 1: a range of 0.25 gives the first camera 0.75 and the second 0.25.
    if (m_rigMixingCamera) m_rigMixingCamera->Show({{m_firstCamera, 1 - m_range}, {m_secondCamera, m_range}}, 0);
}
