/*
 * Each late update projects the tracked place to screen pixels and scales them to canvas units for
 * the local position.
 */
#include "game/battleview/bars/world_tracking.h"

#include "engine/device/device.h"
#include "engine/shown/views/camera.h"
#include "game/battleview/hud/hud.h"
#include "game/battleview/hud_parts.h"
#include "game/camera/battle/camera_manager.h"

void HUDTrackWorldPosition::Describe(engine::TypeBuilder<HUDTrackWorldPosition>& type) {
    type.Class<QM::CachedComponent>("HUDTrackWorldPosition");
    type.UpdatePriority(CameraManager::c_updatePriority + 100);
}

void HUDTrackWorldPosition::OnLateUpdate() {
    const engine::Camera* const camera = BattleCamera();
    const int screenHeight = engine::Device::Current().screenHeight;
    if (!m_trackingElement || !camera || !HUD::Instance() || screenHeight <= 0) return;
    constexpr float c_offScreen = 5000;
    const engine::Vec3 point = camera->WorldToScreen(m_trackingElement->GetTrackedWorldPosition());
    // One factor serves both axes: a reference height of 1080 on a screen 2160 high gives 0.5.
    const float unitsPerPixel =
        HUD::Instance()->GetCanvasScaler().ReferenceResolution().y / static_cast<float>(screenHeight);
    // A point behind the camera would still project onto the screen, so its height is replaced by
    // one far outside.
    transform().SetLocalPosition({point.x * unitsPerPixel, point.z < 0 ? c_offScreen : point.y * unitsPerPixel, 0});
}
