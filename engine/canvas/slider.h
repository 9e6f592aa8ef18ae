#pragma once

#include "engine/canvas/button.h"

namespace engine {

// A number from 0 to 1, which the player sets by a press on the slider or a drag along it. 0 is at the left, or at the
// bottom of an upright one.
class Slider : public Control, public InitializePotentialDragHandler, public DragHandler {
public:
    static void Describe(TypeBuilder<Slider>& type);

    float Value() const { return m_value; }
    void SetValue(float value);   // and tells, if it is another
    void ShowValue(float value);  // tells nobody
    Event<float>& OnValueChanged() { return m_onValueChanged; }

    void OnPointerDown(PointerEvent& event) override;
    void OnInitializePotentialDrag(PointerEvent& event) override { event.useDragThreshold = false; }
    void OnDrag(PointerEvent& event) override;
    void OnEnabled() override { ShowValue(m_value); }

private:
    void Follow(const PointerEvent& event);

    float m_value = 0;
    bool m_upright = false;
    Ref<RectTransform> m_fill;    // reaches from the start to the value
    Ref<RectTransform> m_handle;  // lies there
    Event<float> m_onValueChanged;
};

}  // namespace engine
