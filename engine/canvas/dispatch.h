#pragma once

#include "engine/base/guard.h"
#include "engine/canvas/pointer_event.h"

namespace engine {

// Whether an active, enabled component of the object itself handles the notice.
template <class Handler>
bool CanHandle(const SceneObject& object) {
    for (Handler* handler : object.GetComponents<Handler>()) {
        if (dynamic_cast<Component*>(handler)->IsActiveAndEnabled()) return true;
    }
    return false;
}

// The notice to all active, enabled handlers of this object, in component order. False when there is none.
//
//     Execute<PointerClickHandler>(*m_target, event);
template <class Handler>
bool Execute(const SceneObject& object, typename Handler::Data& event) {
    std::vector<std::pair<Ref<Component>, Handler*>> handlers;  // any of them may end or switch off the next
    for (Handler* handler : object.GetComponents<Handler>()) {
        auto* const component = dynamic_cast<Component*>(handler);
        if (component->IsActiveAndEnabled()) handlers.emplace_back(component, handler);
    }
    for (const auto& [component, handler] : handlers) {
        if (!component || !component->IsActiveAndEnabled()) continue;
        Guarded(component.Get(), "an event of the canvas", [&] { handler->Handle(event); });
    }
    return !handlers.empty();
}

// The nearest object at or above this one that handles the notice, or none.
template <class Handler>
SceneObject* FindHandler(SceneObject* object) {
    while (object && !CanHandle<Handler>(*object)) object = object->Parent();
    return object;
}

// The notice to that object. None when there is none.
template <class Handler>
SceneObject* ExecuteUp(SceneObject* object, typename Handler::Data& event) {
    SceneObject* const handler = FindHandler<Handler>(object);
    if (handler) Execute<Handler>(*handler, event);
    return handler;
}

}  // namespace engine
