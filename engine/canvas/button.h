#pragma once

#include "engine/canvas/dispatch.h"
#include "engine/types/event.h"

namespace engine {

// Base of the standard controls: a press selects them, unless they or a canvas group above switch them off.
class Control : public CanvasComponent, public PointerDownHandler {
public:
    static void Describe(TypeBuilder<Control>& type);

    bool Interactable() const { return m_interactable; }  // its own switch
    void SetInteractable(bool interactable) { m_interactable = interactable; }
    bool IsInteractable() const;  // with the groups above

    void OnPointerDown(PointerEvent& event) override;

protected:
    // A finger's event or one of the left mouse button, while the player may use the control.
    bool Takes(const PointerEvent& event) const { return event.button == MouseButton::Left && IsInteractable(); }

private:
    bool m_interactable = true;
};

class Button : public Control, public PointerClickHandler, public SubmitHandler {
public:
    static void Describe(TypeBuilder<Button>& type);

    Event<>& OnClick() { return m_onClick; }

    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit(UiEvent& event) override;

private:
    Event<> m_onClick;
};

}  // namespace engine
