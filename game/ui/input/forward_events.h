/*
 * Overrides one method for each kind of event and sends them all through the template Forward,
 * whose argument names the interface to call on the target. The component keeps no state but the
 * target, so SetTarget takes effect with the next event, even between a down and its up.
 */
#pragma once

#include "engine/canvas/dispatch.h"

// Hands what the event system tells its object on to another one, but not to that one's parents: a larger area in which
// a button can be hit.
class ForwardUIEvents : public engine::Component,
                        public engine::PointerDownHandler,
                        public engine::PointerUpHandler,
                        public engine::PressLostHandler,
                        public engine::PointerClickHandler,
                        public engine::PointerEnterHandler,
                        public engine::PointerExitHandler,
                        public engine::SubmitHandler,
                        public engine::SelectHandler,
                        public engine::DeselectHandler,
                        public engine::MoveHandler {
public:
    static void Describe(engine::TypeBuilder<ForwardUIEvents>& type);

    engine::SceneObject* Target() const { return m_target.Get(); }
    void SetTarget(engine::Ref<engine::SceneObject> target) { m_target = target; }

    // The unqualified handler names are found through the base classes, so a new kind of event
    // needs its base in the list above as well as an override here.
    void OnPointerDown(engine::PointerEvent& event) override { Forward<PointerDownHandler>(event); }
    void OnPointerUp(engine::PointerEvent& event) override { Forward<PointerUpHandler>(event); }
    void OnPressLost(engine::PointerEvent& event) override { Forward<PressLostHandler>(event); }
    void OnPointerClick(engine::PointerEvent& event) override { Forward<PointerClickHandler>(event); }
    void OnPointerEnter(engine::PointerEvent& event) override { Forward<PointerEnterHandler>(event); }
    void OnPointerExit(engine::PointerEvent& event) override { Forward<PointerExitHandler>(event); }
    void OnSubmit(engine::UiEvent& event) override { Forward<SubmitHandler>(event); }
    void OnSelect(engine::UiEvent& event) override { Forward<SelectHandler>(event); }
    void OnDeselect(engine::UiEvent& event) override { Forward<DeselectHandler>(event); }
    void OnMove(engine::MoveEvent& event) override { Forward<MoveHandler>(event); }

private:
    // Handler::Data ties the event type to the interface: passing a MoveEvent where the handler
    // expects another type fails to compile unless it converts. With no target the event is
    // dropped. The component's own object is refused as target, since executing the handler there
    // would lead back here without end.
    template <class Handler>
    void Forward(typename Handler::Data& event) const {
        if (m_target && m_target != &sceneObject()) engine::Execute<Handler>(*m_target, event);
    }

    engine::Ref<engine::SceneObject> m_target;
};
