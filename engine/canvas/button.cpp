/*
 * Selects a control when it is pressed and raises a button's event on a click or submit, as long
 * as the control's own switch and the groups above it allow that.
 */
#include "engine/canvas/button.h"

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/event_system.h"

namespace engine {

void Control::Describe(TypeBuilder<Control>& type) {
    type.Class<CanvasComponent>("Control");
    type.Field("interactable", &Control::m_interactable);
}

bool Control::IsInteractable() const {
    return m_interactable && CanvasGroup::Over(sceneObject()).interactable;
}

void Control::OnPointerDown(PointerEvent& event) {
    EventSystem* const events = EventSystem::Current();
    // Without an event system a press selects nothing.
    if (events && Takes(event)) events->SetSelected(&sceneObject(), event);
}

void Button::Describe(TypeBuilder<Button>& type) {
    type.Class<Control>("Button");
    type.Field("onClick", &Button::m_onClick);
}

void Button::OnPointerClick(PointerEvent& event) {
    if (Takes(event)) m_onClick.Raise();
}

void Button::OnSubmit(UiEvent& /*event*/) {
    // A submit comes from no mouse button, so Takes isn't asked.
    if (IsInteractable()) m_onClick.Raise();
}

}  // namespace engine
