/*
 * Scales the lens and shifts the height of a virtual camera by the screen's aspect ratio, whenever
 * the screen's size changes. Both are worked out from the values stored at creation, so repeated
 * changes don't add up.
 */
#include "game/camera/sequences/fov_modifier_aspect_ratio.h"

#include "engine/shown/views/virtual_camera.h"
#include "game/camera/battle/camera_math.h"

void VirtualCameraFOVModifierAspectRatio::Describe(engine::TypeBuilder<VirtualCameraFOVModifierAspectRatio>& type) {
    type.Class<engine::Component>("VirtualCameraFOVModifierAspectRatio");
    ENGINE_FIELDS(m_fovScaleNarrow, m_fovScaleWide, m_fovScaleSuperWide, m_heightAdjustNarrow, m_heightAdjustWide,
                  m_heightAdjustSuperWide);
}

void VirtualCameraFOVModifierAspectRatio::OnCreated() {
    if (const auto* const camera = GetComponent<engine::VirtualCamera>()) m_originalFoV = camera->fieldOfView;
    m_originalPos = transform().LocalPosition();
}

void VirtualCameraFOVModifierAspectRatio::OnUpdate() {
    using namespace CameraMath;
    // The initial size of -1 by -1 matches no screen, so the first call goes through.
    if (std::exchange(m_screenSize, ScreenSize()) == ScreenSize()) return;
    auto* const camera = GetComponent<engine::VirtualCamera>();
    if (!camera) return;
    const auto forScreen = [aspect = ScreenAspect()](float narrow, float wide, float superWide) {
        // Halfway between 4:3 and 16:9, at about 1.56, the result is the mean of narrow and wide.
        if (aspect < c_sixteenByNine) return Mix(narrow, wide, InverseLerp(c_fourByThree, c_sixteenByNine, aspect));
        return Mix(wide, superWide, InverseLerp(c_sixteenByNine, c_superWideAspect, aspect));
    };
    camera->fieldOfView = m_originalFoV * forScreen(m_fovScaleNarrow, m_fovScaleWide, m_fovScaleSuperWide);
    const float height = forScreen(m_heightAdjustNarrow, m_heightAdjustWide, m_heightAdjustSuperWide);
    // Back to the original place first, or the height would pile up. It is then added in world
    // space, so it points up however the parent is turned.
    transform().SetLocalPosition(m_originalPos);
    transform().SetPosition(transform().Position() + engine::Vec3{0, height, 0});
}
