#include "engine/canvas/input_module.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/canvas/dispatch.h"
#include "engine/canvas/event_system.h"
#include "engine/canvas/raycaster.h"
#include "engine/canvas/tap_series.h"
#include "engine/device/device.h"
#include "engine/time/clock.h"

namespace engine {
namespace {

constexpr double c_doubleClickSeconds = 0.3;
constexpr float c_leastMove = 0.6f;    // of a navigation axis
constexpr float c_oneSpot = 4;         // drag thresholds between two taps,
constexpr Vec2 c_fullSize{1280, 720};  // and fewer in a smaller picture, whose buttons lie nearer together

struct MousePointer {
    int id;
    MouseButton button;
};
constexpr MousePointer c_mousePointers[] = {{PointerEvent::LeftMouse, MouseButton::Left},
                                            {PointerEvent::RightMouse, MouseButton::Right},
                                            {PointerEvent::MiddleMouse, MouseButton::Middle}};

// Also when it has come down again since.
bool WasLifted(const PointerEvent& pointer) {
    if (pointer.pointerId < 0) return Input::WasReleased(pointer.button) || !Input::IsHeld(pointer.button);
    const auto touch = std::ranges::find(Input::Touches(), pointer.pointerId, &Touch::fingerId);
    return touch == Input::Touches().end() || touch->HasLeft() || touch->phase == TouchPhase::Began;
}

RaycastHit FirstHitAt(Vec2 position) {
    const std::vector<RaycastHit> hits = RaycastAll(position);
    return hits.empty() ? RaycastHit{} : hits.front();
}

MoveDirection DirectionOf(Vec2 move) {
    if (Length(move) < c_leastMove) return MoveDirection::None;
    if (std::abs(move.x) > std::abs(move.y)) return move.x > 0 ? MoveDirection::Right : MoveDirection::Left;
    return move.y > 0 ? MoveDirection::Up : MoveDirection::Down;
}

}  // namespace

void InputModule::Describe(TypeBuilder<InputModule>& type) {
    type.Class<Component>("InputModule");
    ENGINE_FIELDS(forceActive, inputActionsPerSecond, repeatDelay, horizontalAxis, verticalAxis, submitButton,
                  cancelButton);
}

bool InputModule::IsSupported() const {
    return forceActive || Input::MousePresent() || Input::TouchSupported();
}

bool InputModule::ShouldActivate() const {
    return forceActive || Input::WasButtonPressed(submitButton) || Input::WasButtonPressed(cancelButton) ||
           Input::Axis(horizontalAxis) != 0 || Input::Axis(verticalAxis) != 0 || Input::MouseDelta() != Vec2{} ||
           Input::WasPressed(MouseButton::Left) || !Input::Touches().empty();
}

void InputModule::Activate() {
    EventSystem& system = GetEventSystem();
    if (!system.Selected()) system.SetSelected(system.FirstSelected());
}

void InputModule::Deactivate() {
    CancelPointers();
}

void InputModule::Process() {
    m_removedPointers.clear();
    const EventSystem& system = GetEventSystem();
    // The window of another program is in front. What is let go there is never heard of here.
    if (!system.HasFocus() && Device::Current().type == "Desktop") return CancelPointers();

    const bool used = SendUpdateToSelected();
    if (system.SendsNavigation() && !used && !SendMoveToSelected()) SendSubmitToSelected();
    if (!ProcessTouches() && Input::MousePresent()) ProcessMouse();
}

EventSystem& InputModule::GetEventSystem() const {
    return *GetComponent<EventSystem>();
}

// --- Pointers

const PointerEvent* InputModule::Pointer(int pointerId) const {
    const auto found = m_pointers.find(pointerId);
    return found == m_pointers.end() ? nullptr : &found->second;
}

PointerEvent& InputModule::GetPointer(int pointerId) {
    PointerEvent& pointer = m_pointers[pointerId];
    pointer.pointerId = pointerId;
    return pointer;
}

void InputModule::RemovePointer(int pointerId) {
    m_removedPointers.push_back(m_pointers.extract(pointerId));
}

PointerEvent& InputModule::ReadPointer(int pointerId, Vec2 position) {
    const bool isNew = !Pointer(pointerId);
    PointerEvent& pointer = GetPointer(pointerId);
    pointer.used = false;
    pointer.delta = isNew ? Vec2{} : position - pointer.position;
    pointer.position = position;
    return pointer;
}

// Whoever was told of a press, a drag or an entry hears of its end. Nothing is clicked.
void InputModule::CancelPointers() {
    while (!m_pointers.empty()) {
        PointerEvent& pointer = m_pointers.begin()->second;
        RemovePointer(pointer.pointerId);
        pointer.current = {};
        Release(pointer, true);
    }
}

void InputModule::EndLiftedPresses() {
    m_lastBlocked = Clock::SinceStartUnscaled();
    if (Input::PointerPressed()) {
        const Vec2 position = Input::Touches().empty() ? Input::MousePosition() : Input::Touches().front().position;
        AddTap(FirstHitAt(position).object.Get(), position);
    }
    m_removedPointers.clear();
    std::vector<int> lifted;
    for (const auto& [id, pointer] : m_pointers) {
        if (WasLifted(pointer)) lifted.push_back(id);
    }
    for (const int id : lifted) {
        if (!Pointer(id)) return;  // a handler switched the module off
        PointerEvent& pointer = GetPointer(id);
        const bool isTouch = id >= 0;
        if (isTouch) RemovePointer(id);
        if (pointer.pressed) Execute<PressLostHandler>(*pointer.pressed, pointer);
        EndPress(pointer);
        if (isTouch) EnterObject(pointer, nullptr);
    }
}

bool InputModule::ProcessTouches() {
    const std::vector<Touch> touches = Input::Touches();
    for (const Touch& touch : touches) {
        if (!Reads(touch)) continue;
        PointerEvent& pointer = ReadPointer(touch.fingerId, touch.position);
        // A touch that the device took back points at nothing, so it clicks and drops nothing.
        pointer.current = touch.phase == TouchPhase::Canceled ? RaycastHit{} : FirstHitAt(touch.position);
        ProcessPress(pointer, touch.phase == TouchPhase::Began, touch.HasLeft(), true);
        if (touch.HasLeft()) {
            RemovePointer(touch.fingerId);
        } else if (Pointer(touch.fingerId)) {
            ProcessMove(pointer);
            ProcessDrag(pointer);
        }
    }
    return !touches.empty();
}

void InputModule::ProcessMouse() {
    const Vec2 position = Input::MousePosition();
    const RaycastHit hit = FirstHitAt(position);
    for (const auto& [id, button] : c_mousePointers) {
        PointerEvent& pointer = ReadPointer(id, position);
        pointer.button = button;
        pointer.scrollDelta = Input::Scroll();
        pointer.current = hit;
        ProcessPress(pointer, Input::WasPressed(button), Input::WasReleased(button), false);
        if (!Pointer(id)) return;  // a handler switched the module off
        if (button == MouseButton::Left) ProcessMove(pointer);
        ProcessDrag(pointer);
    }
    if (Input::Scroll() != Vec2{}) ExecuteUp<ScrollHandler>(hit.object.Get(), GetPointer(PointerEvent::LeftMouse));
}

// --- The steps for one pointer

void InputModule::ProcessPress(PointerEvent& pointer, bool pressed, bool released, bool isTouch) {
    if (pressed) Press(pointer, isTouch);
    if (released) ProcessDrag(pointer);  // it may have gone far in a slow frame, or all its way
    if (released) Release(pointer, isTouch);
}

void InputModule::Press(PointerEvent& pointer, bool isTouch) {
    const Ref<SceneObject> pointed = pointer.current.object;
    // One that was made before a block ended may be told of only afterwards, in slow frames.
    pointer.eligibleForClick = AddTap(pointed.Get(), pointer.position) && Input::LatestPress().time >= m_lastBlocked;
    pointer.delta = {};
    pointer.dragging = false;
    pointer.useDragThreshold = true;
    pointer.pressPosition = pointer.position;
    pointer.press = pointer.current;
    DeselectIfChanged(pointed.Get(), pointer);
    if (isTouch) EnterObject(pointer, pointed.Get());

    const bool reaches = MayPress(pointed.Get());
    Ref<SceneObject> pressed = reaches ? FindHandler<PointerDownHandler>(pointed.Get()) : nullptr;
    if (pressed) {
        Execute<PointerDownHandler>(*pressed, pointer);
    } else if (reaches && MayClick()) {
        pressed = FindHandler<PointerClickHandler>(pointed.Get());
    }

    const double now = Clock::SinceStartUnscaled();
    const bool again = pressed && pressed == pointer.lastPressed && now - pointer.clickTime < c_doubleClickSeconds;
    pointer.clickCount = again ? pointer.clickCount + 1 : 1;
    pointer.clickTime = now;
    pointer.pressed = pressed;
    pointer.rawPressed = pointed;
    pointer.dragged = FindHandler<DragHandler>(pointed.Get());
    if (reaches && pointer.dragged) Execute<InitializePotentialDragHandler>(*pointer.dragged, pointer);
}

bool InputModule::AddTap(SceneObject* pointed, Vec2 position) const {
    const Device& device = Device::Current();
    const float size = std::min({static_cast<float>(device.screenWidth) / c_fullSize.x,
                                 static_cast<float>(device.screenHeight) / c_fullSize.y, 1.0f});
    const float reach = c_oneSpot * static_cast<float>(GetEventSystem().PixelDragThreshold()) * size;
    return TapSeries::Latest().Add(pointed, position, reach, Input::LatestPress());
}

void InputModule::Release(PointerEvent& pointer, bool isTouch) {
    if (pointer.pressed) Execute<PointerUpHandler>(*pointer.pressed, pointer);
    const Ref<SceneObject> pointed = pointer.current.object;
    const Ref<SceneObject> clicked = FindHandler<PointerClickHandler>(pointed.Get());
    if (clicked && clicked == pointer.pressed && pointer.eligibleForClick && MayClick()) {
        Execute<PointerClickHandler>(*clicked, pointer);
    } else if (pointer.dragged && pointer.dragging) {
        ExecuteUp<DropHandler>(pointed.Get(), pointer);
    }
    EndPress(pointer);
    EnterObject(pointer, isTouch ? nullptr : pointed.Get());
}

void InputModule::EndPress(PointerEvent& pointer) {
    pointer.eligibleForClick = false;
    pointer.lastPressed = std::exchange(pointer.pressed, nullptr);
    pointer.rawPressed = nullptr;
    if (pointer.dragged && pointer.dragging) Execute<EndDragHandler>(*pointer.dragged, pointer);
    pointer.dragging = false;
    pointer.dragged = nullptr;
}

void InputModule::ProcessMove(PointerEvent& pointer) {
    EnterObject(pointer, pointer.current.object.Get());
}

void InputModule::ProcessDrag(PointerEvent& pointer) {
    if (!pointer.dragged || pointer.delta == Vec2{}) return;
    const float threshold = pointer.useDragThreshold ? static_cast<float>(GetEventSystem().PixelDragThreshold()) : 0;
    const Vec2 way = pointer.position - pointer.pressPosition;
    if (!pointer.dragging && Length(way) >= threshold) {
        TapSeries::Latest().TakeBack();
        // It began as soon as it had come so far, however much farther a slow frame shows it.
        const Vec2 begin = pointer.pressPosition + way * (threshold / std::max(Length(way), 1.0f));
        const Vec2 position = std::exchange(pointer.position, begin);
        Execute<BeginDragHandler>(*pointer.dragged, pointer);
        pointer.position = position;
        pointer.dragging = true;
    }
    if (!pointer.dragging || !pointer.dragged) return;
    if (pointer.pressed != pointer.dragged) {
        if (pointer.pressed) Execute<PointerUpHandler>(*pointer.pressed, pointer);
        pointer.eligibleForClick = false;
        pointer.pressed = nullptr;
        pointer.rawPressed = nullptr;
    }
    if (pointer.dragged) Execute<DragHandler>(*pointer.dragged, pointer);
}

void InputModule::EnterObject(PointerEvent& pointer, SceneObject* object) {
    if (pointer.entered == object && (object || pointer.enteredChain.empty())) return;
    std::vector<Ref<SceneObject>> chain;
    for (SceneObject* at = object; at; at = at->Parent()) chain.emplace_back(at);
    const std::vector<Ref<SceneObject>> before = std::exchange(pointer.enteredChain, chain);
    const auto isIn = [](const auto& objects, const Ref<SceneObject>& one) {
        return std::ranges::find(objects, one) != objects.end();
    };
    for (const Ref<SceneObject>& left : before) {
        if (left && !isIn(chain, left)) Execute<PointerExitHandler>(*left, pointer);
    }
    pointer.entered = object;
    for (const Ref<SceneObject>& reached : chain) {
        if (reached && !isIn(before, reached)) Execute<PointerEnterHandler>(*reached, pointer);
    }
}

void InputModule::DeselectIfChanged(SceneObject* pointed, UiEvent& event) {
    EventSystem& system = GetEventSystem();
    if (system.Selected() != FindHandler<SelectHandler>(pointed)) system.SetSelected(nullptr, event);
}

// --- Keys

bool InputModule::SendUpdateToSelected() {
    SceneObject* const selected = GetEventSystem().Selected();
    UiEvent event;
    if (selected) Execute<UpdateSelectedHandler>(*selected, event);
    return event.used;
}

// A held direction moves at once, then after a delay, then at a steady rate.
bool InputModule::SendMoveToSelected() {
    MoveEvent event;
    event.moveVector = {Input::Axis(horizontalAxis), Input::Axis(verticalAxis)};
    event.direction = DirectionOf(event.moveVector);
    if (event.direction == MoveDirection::None) {
        m_moveCount = 0;
        return false;
    }
    if (Dot(event.moveVector, m_lastMove) <= 0) m_moveCount = 0;
    const double now = Clock::SinceStartUnscaled();
    const double wait = m_moveCount == 1 ? repeatDelay : 1 / inputActionsPerSecond;
    if (m_moveCount > 0 && now - m_lastMoveTime < wait) return false;

    ++m_moveCount;
    m_lastMove = event.moveVector;
    m_lastMoveTime = now;
    if (SceneObject* const selected = GetEventSystem().Selected()) Execute<MoveHandler>(*selected, event);
    return event.used;
}

bool InputModule::SendSubmitToSelected() {
    SceneObject* const selected = GetEventSystem().Selected();
    if (!selected) return false;
    UiEvent event;
    if (Input::WasButtonPressed(submitButton)) Execute<SubmitHandler>(*selected, event);
    if (Input::WasButtonPressed(cancelButton)) Execute<CancelHandler>(*selected, event);
    return event.used;
}

}  // namespace engine
