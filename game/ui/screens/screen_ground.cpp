#include "game/ui/screens/screen_ground.h"

#include "engine/base/process_state.h"
#include "game/ui/cameras/ui_camera.h"

namespace {

struct GroundRequests {
    std::shared_ptr<int> token = std::make_shared<int>();
};

}  // namespace

void ScreenGround::Describe(engine::TypeBuilder<ScreenGround>& type) {
    type.Class<engine::Component>("ScreenGround");
    ENGINE_FIELDS(m_ground);
}

std::shared_ptr<void> ScreenGround::Request() {
    return engine::ProcessState<GroundRequests>().token;
}

void ScreenGround::OnLateUpdate() {
    const bool isRequested = engine::ProcessState<GroundRequests>().token.use_count() > 1;
    const engine::Camera* const models = UICamera::GetCameraForLayer(UICamera::Layer::UI3D1);
    m_ground->SetActive(isRequested && !(models && models->IsActiveAndEnabled()));
}
