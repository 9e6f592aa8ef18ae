#include "game/widgets/display/viewer/placers.h"

#include "engine/device/input.h"
#include "engine/objects/transform.h"
#include "engine/shown/views/camera.h"
#include "game/core/components/input_qm.h"
#include "game/ui/cameras/ui_camera.h"

void ResetHeight::Describe(engine::TypeBuilder<ResetHeight>& type) {
    type.Class<engine::Component>("ResetHeight");
    ENGINE_FIELDS(m_height);
}

void ResetHeight::OnLateUpdate() {
    const engine::Vec3 position = transform().Position();
    transform().SetPosition({position.x, m_height, position.z});
}

void ResetOrientation::Describe(engine::TypeBuilder<ResetOrientation>& type) {
    type.Class<engine::Component>("ResetOrientation");
}

void ResetOrientation::OnLateUpdate() {
    transform().SetRotation({});
}

void PositionMarkerToInput::Describe(engine::TypeBuilder<PositionMarkerToInput>& type) {
    type.Class<engine::Component>("PositionMarkerToInput");
    ENGINE_FIELDS(m_offset);
}

void PositionMarkerToInput::OnUpdate() {
    const engine::Camera* const camera = UICamera::GetCameraForLayer(UICamera::Layer::UI2);
    if (!camera || !engine::Input::PointerHeld()) return;
    transform().SetPosition(camera->ScreenToWorld(QM::Input_QM::PrimaryTouchPosition()) - m_offset);
}
