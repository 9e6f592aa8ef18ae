/*
 * Passes pointer events on to the handlers of another object. Each of the four events goes through
 * the same template, which picks the handlers by their interface. SetButton has to come first;
 * until then events are dropped.
 */
#pragma once

#include "engine/canvas/pointer_event.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/types/type_info.h"

// A place whose taps count as taps on a button elsewhere, which shows them as its own.
class PressForwarder : public engine::Component,
                       public engine::PointerDownHandler,
                       public engine::PointerUpHandler,
                       public engine::PressLostHandler,
                       public engine::PointerClickHandler {
public:
    static void Describe(engine::TypeBuilder<PressForwarder>& type) { type.Class<engine::Component>("PressForwarder"); }

    // Replaces any earlier target.
    void SetButton(engine::SceneObject& button) { m_button = button; }

    void OnPointerDown(engine::PointerEvent& event) override { Forward<engine::PointerDownHandler>(event); }
    void OnPointerUp(engine::PointerEvent& event) override { Forward<engine::PointerUpHandler>(event); }
    void OnPressLost(engine::PointerEvent& event) override { Forward<engine::PressLostHandler>(event); }
    void OnPointerClick(engine::PointerEvent& event) override { Forward<engine::PointerClickHandler>(event); }

private:
    // The interface is named by the caller, so a press reaches only the handlers for presses and a
    // click only those for clicks. All components of that kind on the target get the very same
    // event, so whatever one changes in it the next will see.
    template <class Handler>
    void Forward(engine::PointerEvent& event) const {
        if (!m_button) return;
        for (Handler* const handler : m_button->GetComponents<Handler>()) handler->Handle(event);
    }

    engine::Ref<engine::SceneObject> m_button;
};
