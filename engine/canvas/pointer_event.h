#pragma once

#include <vector>

#include "engine/canvas/canvas_component.h"
#include "engine/device/input.h"
#include "engine/shown/views/camera.h"

namespace engine {

class CanvasRaycaster;

// What every notice of the event system carries. A handler that has dealt with it says so.
struct UiEvent {
    virtual ~UiEvent() = default;
    bool used = false;
    void Use() { used = true; }
};

// Something that lies under a point of the screen.
struct RaycastHit {
    Ref<SceneObject> object;
    Ref<CanvasRaycaster> raycaster;
    Ref<const Camera> camera;  // that draws it; none for a canvas over the screen itself
    Vec2 screenPosition;
};

// The record of one finger or mouse button, from press to release. Handlers share it: what one of them writes holds for
// the rest of the press.
struct PointerEvent : UiEvent {
    static constexpr int LeftMouse = -1, RightMouse = -2, MiddleMouse = -3;

    int pointerId = LeftMouse;  // fingers: 0 and up
    MouseButton button = MouseButton::Left;
    Vec2 position;  // pixels from the screen's bottom left
    Vec2 delta;     // since the frame before
    Vec2 pressPosition;
    Vec2 scrollDelta;
    RaycastHit current;  // what lies under the pointer,
    RaycastHit press;    // and what lay there when it went down

    Ref<SceneObject> entered;
    std::vector<Ref<SceneObject>> enteredChain;  // that object and all above it: each was told
    Ref<SceneObject> pressed;                    // handled the press, or would handle the click
    Ref<SceneObject> rawPressed;                 // lay under it
    Ref<SceneObject> lastPressed;
    Ref<SceneObject> dragged;

    bool eligibleForClick = false;
    bool dragging = false;
    bool useDragThreshold = true;
    int clickCount = 0;
    double clickTime = 0;  // real time

    const Camera* PressCamera() const { return press.camera.Get(); }
};

enum class MoveDirection { None, Left, Up, Right, Down };

// A step from one control to the next, by keys.
struct MoveEvent : UiEvent {
    Vec2 moveVector;
    MoveDirection direction = MoveDirection::None;
};

// What a component can hear from the event system: it derives from the handlers of the notices that it wants.
#define ENGINE_EVENT_HANDLER(Kind, Event)              \
    class Kind##Handler {                              \
    public:                                            \
        using Data = Event;                            \
        virtual void On##Kind(Event& event) = 0;       \
        void Handle(Event& event) { On##Kind(event); } \
                                                       \
    protected:                                         \
        ~Kind##Handler() = default;                    \
    }
ENGINE_EVENT_HANDLER(PointerEnter, PointerEvent);
ENGINE_EVENT_HANDLER(PointerExit, PointerEvent);
ENGINE_EVENT_HANDLER(PointerDown, PointerEvent);
ENGINE_EVENT_HANDLER(PointerUp, PointerEvent);
ENGINE_EVENT_HANDLER(PressLost, PointerEvent);  // instead of up: it was let go while input was blocked
ENGINE_EVENT_HANDLER(PointerClick, PointerEvent);
ENGINE_EVENT_HANDLER(InitializePotentialDrag, PointerEvent);
ENGINE_EVENT_HANDLER(BeginDrag, PointerEvent);
ENGINE_EVENT_HANDLER(Drag, PointerEvent);
ENGINE_EVENT_HANDLER(EndDrag, PointerEvent);
ENGINE_EVENT_HANDLER(Drop, PointerEvent);
ENGINE_EVENT_HANDLER(Scroll, PointerEvent);
ENGINE_EVENT_HANDLER(Select, UiEvent);
ENGINE_EVENT_HANDLER(Deselect, UiEvent);
ENGINE_EVENT_HANDLER(UpdateSelected, UiEvent);
ENGINE_EVENT_HANDLER(Move, MoveEvent);
ENGINE_EVENT_HANDLER(Submit, UiEvent);
ENGINE_EVENT_HANDLER(Cancel, UiEvent);
#undef ENGINE_EVENT_HANDLER

}  // namespace engine
