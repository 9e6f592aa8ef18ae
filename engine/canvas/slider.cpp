/*
 * Turns a press or a drag into a value from 0 to 1 and shows it through the anchors of fill and
 * handle, which so keep their place when their parent's size changes. Input goes through Follow()
 * to SetValue(), which shows the value before it tells the listeners.
 */
#include "engine/canvas/slider.h"

#include <algorithm>

namespace engine {

void Slider::Describe(TypeBuilder<Slider>& type) {
    type.Class<Control>("Slider");
    type.Field("value", &Slider::m_value);
    type.Field("upright", &Slider::m_upright);
    type.Field("fill", &Slider::m_fill);
    type.Field("handle", &Slider::m_handle);
    type.Field("onValueChanged", &Slider::m_onValueChanged);
}

void Slider::SetValue(float value) {
    const float before = m_value;
    ShowValue(value);
    // Compared after limiting: 1.5 on a slider that stands at 1 tells nobody.
    if (m_value != before) m_onValueChanged.Raise(m_value);
}

void Slider::ShowValue(float value) {
    m_value = value > 0 ? std::min(value, 1.0f) : 0;  // what isn't a number, too
    const Axis axis = m_upright ? Axis::Vertical : Axis::Horizontal;
    const auto at = [&](Vec2 anchor) {
        Along(axis, anchor) = m_value;
        return anchor;
    };
    // The lower anchor stays, so the fill grows from its start.
    if (m_fill) m_fill->SetAnchorMax(at(m_fill->AnchorMax()));
    if (!m_handle) return;
    m_handle->SetAnchorMin(at(m_handle->AnchorMin()));
    m_handle->SetAnchorMax(at(m_handle->AnchorMax()));
}

void Slider::OnPointerDown(PointerEvent& event) {
    Control::OnPointerDown(event);
    Follow(event);
}

void Slider::OnDrag(PointerEvent& event) {
    Follow(event);
}

void Slider::Follow(const PointerEvent& event) {
    const std::optional<Vec2> point = rectTransform().ScreenToLocal(event.position, event.PressCamera());
    const Rect track = rectTransform().GetRect();
    const float length = m_upright ? track.height : track.width;
    if (!Takes(event) || !point || length <= 0) return;
    // A track from -100 to 100 pressed at 50 gives 150 / 200 = 0.75.
    SetValue((m_upright ? point->y - track.y : point->x - track.x) / length);
}

}  // namespace engine
