/*
 * Holds small components that place or scale their own object, or the camera beside it, by the
 * screen or by another camera. They don't call each other and share no state. Three of them work
 * again in each frame, while the alignment to a rectangle is worked out once, on being enabled.
 */
#include "game/ui/cameras/placement.h"

#include <algorithm>

#include "engine/device/device.h"
#include "game/ui/cameras/ui_camera.h"

void UIScaleToFit::Describe(engine::TypeBuilder<UIScaleToFit>& type) {
    type.Class<QM::CachedComponent>("UIScaleToFit");
    ENGINE_FIELDS(m_referenceAspectRatio);
}

void UIScaleToFit::Fit() {
    const engine::Device& device = engine::Device::Current();
    // Both values are divisors below, so the scale stays as it was until they are positive.
    if (device.screenHeight <= 0 || m_referenceAspectRatio <= 0) return;
    const float aspect = static_cast<float>(device.screenWidth) / static_cast<float>(device.screenHeight);
    // Made for 16:9, a screen of 1024 by 768 gives 1.333 / 1.778 = 0.75. One of 2400 by 1080 would
    // give 1.25 and is held at 1, so nothing grows.
    const float scale = std::min(aspect / m_referenceAspectRatio, 1.0f);
    transform().SetLocalScale({scale, scale, 1});
}

void AlignCameraToRectTransform::Describe(engine::TypeBuilder<AlignCameraToRectTransform>& type) {
    type.Class<engine::Component>("AlignCameraToRectTransform");
    ENGINE_FIELDS(m_targetRectTransform, m_canvas);
}

void AlignCameraToRectTransform::OnEnabled() {
    auto* const own = GetComponent<engine::Camera>();
    const engine::Device& device = engine::Device::Current();
    if (!own || !m_targetRectTransform || !m_canvas || device.screenWidth <= 0 || device.screenHeight <= 0) return;

    const engine::Camera* const drawing = m_canvas->EventCamera();
    const auto onScreen = [&](engine::Vec3 world) {
        // Without an event camera the canvas lies directly on the screen, and its world corners
        // are pixels already.
        const engine::Vec3 pixel = drawing ? drawing->WorldToScreen(world) : world;
        return engine::Vec2{pixel.x / static_cast<float>(device.screenWidth),
                            pixel.y / static_cast<float>(device.screenHeight)};
    };
    const std::array<engine::Vec3, 4> corners = m_targetRectTransform->WorldCorners();
    // Corners 0 and 2 lie diagonally opposite and are enough for the viewport. On a screen of 1920
    // by 1080, {480, 270} and {1440, 810} become {0.25, 0.25, 0.5, 0.5}.
    const engine::Vec2 low = onScreen(corners[0]), high = onScreen(corners[2]);
    own->viewport = {low.x, low.y, high.x - low.x, high.y - low.y};
}

void BillboardTransform::Describe(engine::TypeBuilder<BillboardTransform>& type) {
    type.Class<engine::Component>("BillboardTransform");
    ENGINE_FIELDS(m_camera3D, m_cylindricalBillboard);
}

void BillboardTransform::OnUpdate() {
    // Tried again in each frame until a camera of that layer is known, then kept.
    if (!m_camera3D) m_camera3D = UICamera::GetCameraForLayer(UICamera::Layer::UI3D1);
    if (!m_camera3D) return;
    engine::Vec3 target = m_camera3D->transform().Position();
    // With the target at its own height the object turns only about the vertical axis.
    if (m_cylindricalBillboard) target.y = transform().Position().y;
    // There is no direction to look in when both positions are the same, as with an upright one
    // straight below the camera.
    if (target != transform().Position()) transform().LookAt(target);
}

void UniformScale::Describe(engine::TypeBuilder<UniformScale>& type) {
    type.Class<engine::Component>("UniformScale");
    ENGINE_FIELDS(m_scale);
    type.Member("Scale", &UniformScale::Scale, &UniformScale::SetScale);
}

void UniformScale::OnLateUpdate() {
    // Written late in each frame, so it replaces a scale that something else set during the
    // update.
    transform().SetLocalScale({m_scale, m_scale, m_scale});
}
