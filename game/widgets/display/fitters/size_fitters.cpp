#include "game/widgets/display/fitters/size_fitters.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "engine/canvas/canvas.h"
#include "engine/canvas/layout_element.h"
#include "engine/objects/scene_object.h"
#include "game/ui/layout/configurable_layout_groups.h"

namespace {

const engine::Camera* CameraAbove(const engine::SceneObject& object) {
    const auto* const canvas = object.GetComponentAbove<engine::Canvas>(engine::Inactive::Include);
    return canvas ? canvas->EventCamera() : nullptr;
}

}  // namespace

void FitOtherRectTransform::Describe(engine::TypeBuilder<FitOtherRectTransform>& type) {
    type.Class<QM::CachedComponent>("FitOtherRectTransform");
    ENGINE_FIELDS(m_target);
}

void FitOtherRectTransform::SetTarget(engine::Ref<engine::RectTransform> target) {
    m_target = target;
    TryInit();
}

void FitOtherRectTransform::TryInit() {
    if (!m_target) return;
    m_myParent = cachedRectTrans()->ParentRect();
    m_myCanvasCamera = CameraAbove(sceneObject());
    m_targetCanvasCamera = GetTargetCamera(*m_target);
    m_target_previousRect = {};
    m_init = true;
}

const engine::Camera* FitOtherRectTransform::GetTargetCamera(const engine::Transform& target) const {
    return CameraAbove(target.sceneObject());
}

void FitOtherRectTransform::OnLateUpdate() {
    if (!m_init) TryInit();
    m_init = m_init && m_target;
    if (!m_init || !m_myParent || m_target->GetRect() == m_target_previousRect) return;

    // A canvas gets its camera when it is enabled, which may have been after this was told of it.
    if (!m_myCanvasCamera || !m_targetCanvasCamera) TryInit();
    const engine::Vec3 onScreen =
        m_targetCanvasCamera ? m_targetCanvasCamera->WorldToScreen(m_target->Position()) : m_target->Position();
    const std::optional<engine::Vec2> place =
        m_myParent->ScreenToLocal({onScreen.x, onScreen.y}, m_myCanvasCamera.Get());
    if (!place) return;
    engine::RectTransform& own = *cachedRectTrans();
    constexpr engine::Vec2 c_middle{0.5f, 0.5f};
    m_target_previousRect = m_target->GetRect();
    own.SetPivot(c_middle);
    own.SetAnchorMin(c_middle);
    own.SetAnchorMax(c_middle);
    own.SetAnchoredPosition(*place);
    own.SetSizeDelta({m_target_previousRect.width, m_target_previousRect.height});
}

void HorizontalOrVerticalLayoutGroupFitter::Describe(engine::TypeBuilder<HorizontalOrVerticalLayoutGroupFitter>& type) {
    type.Class<QM::CachedComponent>("HorizontalOrVerticalLayoutGroupFitter");
}

void HorizontalOrVerticalLayoutGroupFitter::OnUpdate() {
    const int children = sceneObject().ChildCount();
    if (std::exchange(m_latestChildCount, children) == children) return;
    if (auto* const group = GetComponent<engine::LineLayoutGroup>()) Refit(*group);
}

void HorizontalOrVerticalLayoutGroupFitter::Refit(engine::LineLayoutGroup& group) {
    const bool horizontal = dynamic_cast<engine::HorizontalLayoutGroup*>(&group) != nullptr;
    if (horizontal ? group.ControlsChildWidth() : group.ControlsChildHeight()) return;
    const engine::Axis axis = horizontal ? engine::Axis::Horizontal : engine::Axis::Vertical;

    const engine::Padding& padding = group.GetPadding();
    float needed = horizontal ? padding.left + padding.right : padding.top + padding.bottom;
    int count = 0;
    for (const engine::Ref<engine::SceneObject>& child : sceneObject().Children()) {
        const engine::RectTransform* const rect = engine::RectTransform::Of(*child);
        if (!rect || !child->IsActiveInHierarchy() || engine::IgnoresLayout(*child)) continue;
        needed += Along(axis, rect->SizeDelta()) + (count++ > 0 ? group.Spacing() : 0);
    }
    const float room = Along(axis, cachedRectTrans()->SizeDelta());
    const float scale = count > 0 && room != 0 ? 1 / std::max(needed / room, 1.0f) : 1;
    transform().SetLocalScale({scale, scale, scale});
    if (count == 0) return;
    if (auto* const row = dynamic_cast<ConfigurableHorizontalLayoutGroup*>(&group)) row->MarkDirty();
    if (auto* const column = dynamic_cast<ConfigurableVerticalLayoutGroup*>(&group)) column->MarkDirty();
}

const engine::EnumTable& EnumTableOf(ScaleFitter::FitMode) {
    static constexpr engine::EnumMember members[] = {{"Width", 0}, {"Height", 1}};
    static constexpr engine::EnumTable table{"ScaleFitter.FitMode", members};
    return table;
}

void ScaleFitter::Describe(engine::TypeBuilder<ScaleFitter>& type) {
    type.Class<engine::CanvasComponent>("ScaleFitter");
    ENGINE_FIELDS(m_fitWithinTransform, m_maximumAspectRatio, m_fitMode);
}

void ScaleFitter::OnUpdate() {
    if (!m_fitWithinTransform) return;
    const auto measure = [this](const engine::Rect& rect) {
        return m_fitMode == FitMode::Width ? rect.width : rect.height;
    };
    const float own = measure(rectTransform().GetRect()), room = measure(m_fitWithinTransform->GetRect());
    const float scale = own != 0 ? std::min(std::abs(room / own), m_maximumAspectRatio) : m_maximumAspectRatio;
    transform().SetLocalScale({scale, scale, transform().LocalScale().z});
}
