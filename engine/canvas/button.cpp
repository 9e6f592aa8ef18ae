#include "engine/canvas/button.h"

namespace engine {

void Control::Describe(TypeBuilder<Control>& type) {
    type.Class<CanvasComponent>("Control");
    type.Field("interactable", &Control::m_interactable);
}

bool Control::IsInteractable() const {
    return m_interactable;
}

void Control::OnPointerDown(PointerEvent& /*event*/) {}

void Button::Describe(TypeBuilder<Button>& type) {
    type.Class<Control>("Button");
    type.Field("onClick", &Button::m_onClick);
}

void Button::OnPointerClick(PointerEvent& /*event*/) {
    Press();
}

void Button::OnSubmit(UiEvent& /*event*/) {
    Press();
}

void Button::Press() {}

}  // namespace engine
