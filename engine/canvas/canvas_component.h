#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/objects/scene_object.h"

namespace engine {

// What the canvas tells components apart from the notices that all have. CanvasComponent has them; a component with
// another base class derives from this one beside it. Only active, enabled components hear of anything.
class CanvasNotices {
public:
    virtual void OnRectSizeChanged() {}      // by whatever cause; also for a new pivot
    virtual void OnCanvasGroupsChanged() {}  // a canvas group on this object or above it
    virtual void OnCanvasChanged() {}        // another canvas draws it now, or that one changed

protected:
    ~CanvasNotices() = default;
};

// Base of what lies on a canvas.
class CanvasComponent : public Component, public CanvasNotices {
public:
    static void Describe(TypeBuilder<CanvasComponent>& type);

    // Raises an error for an object with another kind of transform.
    RectTransform& rectTransform() const;
};

// The notice to the components of the object, or to those of all that is below it, too.
enum class Reach { Object, Tree };
void TellCanvasNotice(const SceneObject& object, void (CanvasNotices::*notice)(), Reach reach = Reach::Object);

}  // namespace engine
