#include "engine/canvas/scroll_view.h"

namespace engine {

const EnumTable& EnumTableOf(ScrollLimits) {
    static constexpr EnumMember members[] = {{"Unrestricted", 0}, {"Elastic", 1}, {"Clamped", 2}};
    static constexpr EnumTable table{"ScrollLimits", members};
    return table;
}

void ScrollView::Describe(TypeBuilder<ScrollView>& type) {
    type.Class<CanvasComponent>("ScrollView");
    type.Field("content", &ScrollView::m_content);
    type.Field("viewport", &ScrollView::m_viewport);
    type.Field("horizontal", &ScrollView::m_horizontal);
    type.Field("vertical", &ScrollView::m_vertical);
    type.Field("limits", &ScrollView::m_limits);
    type.Field("elasticity", &ScrollView::m_elasticity);
    type.Field("inertia", &ScrollView::m_inertia);
    type.Field("decelerationRate", &ScrollView::m_decelerationRate);
    type.Field("scrollSensitivity", &ScrollView::m_scrollSensitivity);
    type.Field("onValueChanged", &ScrollView::m_onValueChanged);
}

RectTransform& ScrollView::Viewport() const {
    return m_viewport ? *m_viewport : rectTransform();
}

Vec2 ScrollView::NormalizedPosition() const {
    return {};
}

void ScrollView::SetNormalizedPosition(Vec2 /*position*/) {}
void ScrollView::SetNormalizedPosition(Axis /*axis*/, float /*position*/) {}

void ScrollView::SetVelocity(Vec2 velocity) {
    m_velocity = velocity;
}

void ScrollView::StopMovement() {}
void ScrollView::OnInitializePotentialDrag(PointerEvent& /*event*/) {}
void ScrollView::OnBeginDrag(PointerEvent& /*event*/) {}
void ScrollView::OnDrag(PointerEvent& /*event*/) {}
void ScrollView::OnEndDrag(PointerEvent& /*event*/) {}
void ScrollView::OnScroll(PointerEvent& /*event*/) {}
void ScrollView::OnLateUpdate() {}
void ScrollView::OnDisabled() {}

}  // namespace engine
