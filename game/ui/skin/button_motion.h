#pragma once

#include "engine/canvas/graphic.h"
#include "engine/canvas/pointer_event.h"

class StyledButton;

// What the skin's buttons do beyond the colours of their style: the face sinks onto the lip while it is pressed and
// brightens under the mouse, and the icon has the label's colour.
class ButtonMotion : public engine::Component, public engine::PointerEnterHandler, public engine::PointerExitHandler {
public:
    static void Describe(engine::TypeBuilder<ButtonMotion>& type);

    void OnPointerEnter(engine::PointerEvent& event) override { m_underMouse = event.pointerId < 0; }
    void OnPointerExit(engine::PointerEvent& /*event*/) override { m_underMouse = false; }
    void OnCreated() override;
    void OnLateUpdate() override;
    void OnDisabled() override;

private:
    bool IsPressed() const;
    void Show(float sunk, float shine);

    engine::Ref<engine::RectTransform> m_face;
    engine::Ref<engine::Graphic> m_shine;
    engine::Ref<engine::Graphic> m_icon;

    engine::Ref<StyledButton> m_button;
    float m_sunk = 0;  // these two from 0 to 1
    float m_shining = 0;
    bool m_underMouse = false;
};
