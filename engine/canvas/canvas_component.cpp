/*
 * Finds the listeners for a canvas notice, on one object or down through its active children, and
 * gives canvas components their RectTransform or an error.
 */
#include "engine/canvas/canvas_component.h"

#include "engine/base/guard.h"
#include "engine/canvas/interface_of.h"

namespace engine {

void CanvasComponent::Describe(TypeBuilder<CanvasComponent>& type) {
    type.Class<Component>("CanvasComponent");
}

RectTransform& CanvasComponent::rectTransform() const {
    RectTransform* const place = RectTransform::Of(sceneObject());
    if (!place) throw Error("\"" + Name() + "\" lies on a canvas and needs a RectTransform");
    return *place;
}

void TellCanvasNotice(const SceneObject& object, void (CanvasNotices::*notice)(), Reach reach) {
    // A list of its own, so a listener that adds or removes components does not disturb the loop.
    const std::vector<Component*> components = object.Components();
    for (Component* component : components) {
        // Asked right before its call, so a component that an earlier listener switched off hears
        // nothing.
        if (!component->IsActiveAndEnabled()) continue;
        auto* const listener = InterfaceOf<CanvasNotices>(*component);
        if (listener) Guarded(component, "a notice of the canvas", [&] { (listener->*notice)(); });
    }
    if (reach == Reach::Object) return;
    for (const Ref<SceneObject>& child : object.Children()) {
        if (child && child->IsActive()) TellCanvasNotice(*child, notice, reach);
    }
}

}  // namespace engine
