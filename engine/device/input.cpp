#include "engine/device/input.h"

#include <algorithm>
#include <bitset>
#include <functional>
#include <string>
#include <utility>

#include "engine/base/error.h"
#include "engine/base/process_state.h"
#include "engine/time/clock.h"
#include "engine/time/loop.h"

namespace engine {

namespace {

// Keys or buttons, each up or down, and what changed since the frame before.
template <class Name, std::size_t Count>
struct Switches {
    std::bitset<Count> held, pressed, released;

    void Press(Name name) {
        if (!held[Index(name)]) pressed.set(Index(name));
        held.set(Index(name));
    }
    void Release(Name name) {
        if (held[Index(name)]) released.set(Index(name));
        held.reset(Index(name));
    }
    void NextFrame() {
        pressed.reset();
        released.reset();
    }
    static std::size_t Index(Name name) { return static_cast<std::size_t>(name); }
};

enum class Pointer { Touch };

struct Frame {
    std::vector<Touch> touches;
    Switches<Pointer, 1> touch;  // down from the first finger's touch until the last one leaves
    Vec2 mousePosition;
    Vec2 scroll;
    Switches<MouseButton, 3> buttons;
    Switches<Key, static_cast<std::size_t>(Key::Count)> keys;
    std::vector<Vec2> drags;
    PressMoment latestPress;
    bool forgotPresses = false;  // which came after that one
    std::string typed;
    Composition composed;
};

// What the mouse did.
struct MouseEvent {
    std::function<bool(Frame&)> apply;  // false when it has to wait for the next frame, and with it whatever came later
    std::optional<MouseButton> pressed = {}, released = {};

    bool IsPress() const { return pressed.has_value(); }
    bool Ends(const MouseEvent& press) const { return released == press.pressed; }
};

struct FingerEvent : Touch {
    PressMoment moment;

    bool IsPress() const { return phase == TouchPhase::Began; }
    bool Ends(const FingerEvent& press) const { return HasLeft() && fingerId == press.fingerId; }
};

struct InputState {
    Frame now;
    Frame next;  // gathers what happens until the next reading
    Vec2 mouseDelta;
    std::optional<Rect> textCaret;
    bool compositionEnded = false;  // in this frame: nobody gets text, so that the input method begins anew
    std::vector<FingerEvent> fingerEvents;
    std::vector<MouseEvent> mouseEvents;
    bool touchSupported = false;
    bool mousePresent = true;
    bool joinedLoop = false;
};

// Whoever asks first makes the frame loop read the input from its next frame on.
InputState& Current() {
    InputState& state = ProcessState<InputState>();
    if (!std::exchange(state.joinedLoop, true)) Loop::Join(FrameStep::Input, InputSource::ReadFrame);
    return state;
}

void NotePress(PressMoment moment, Frame& frame) {
    moment.isHurried = std::exchange(frame.forgotPresses, false);
    frame.latestPress = moment;
}

// Whoever taps more often than slow frames can tell wants an answer to the latest taps, not to each in its turn.
template <class Event>
void ForgetOldPresses(std::vector<Event>& waiting, Frame& frame) {
    constexpr int c_mostThatWait = 4;  // two cards: a tap on each, and one on its place
    while (std::ranges::count_if(waiting, &Event::IsPress) > c_mostThatWait) {
        const auto press = std::ranges::find_if(waiting, &Event::IsPress);
        const auto end = std::find_if(press, waiting.end(), [&](const Event& event) { return event.Ends(*press); });
        if (end != waiting.end()) waiting.erase(end);
        waiting.erase(press);
        frame.forgotPresses = true;
    }
}

// False when the event has to wait: a finger shows one phase a frame, so that no tap is too quick to be seen, and comes
// down where it touched, however far it has gone since.
bool ApplyFinger(const FingerEvent& event, Frame& frame) {
    const auto touch = std::ranges::find(frame.touches, event.fingerId, &Touch::fingerId);
    if (event.phase == TouchPhase::Began) {
        if (touch != frame.touches.end()) return false;
        frame.touches.push_back(event);
        NotePress(event.moment, frame);
        return true;
    }
    if (touch == frame.touches.end()) return true;  // never came down: nothing to move or lift
    const Vec2 movement = event.position - touch->position;
    const bool hidesItsPress = touch->phase == TouchPhase::Began && (event.HasLeft() || movement != Vec2{});
    if (touch->HasLeft() || hidesItsPress) return false;

    if (touch == frame.touches.begin() && movement != Vec2{}) frame.drags.push_back(movement);
    const TouchPhase phase = touch->phase == TouchPhase::Began ? TouchPhase::Began : event.phase;
    *touch = event;
    touch->phase = phase;
    return true;
}

void ReadFingers(InputState& state) {
    std::vector<Touch>& touches = state.next.touches;
    std::erase_if(touches, std::mem_fn(&Touch::HasLeft));
    for (Touch& touch : touches) touch.phase = TouchPhase::Stationary;

    std::vector<FingerEvent> waiting;
    for (const FingerEvent& event : state.fingerEvents) {
        const bool mustWait = std::ranges::count(waiting, event.fingerId, &Touch::fingerId) > 0;
        if (mustWait || !ApplyFinger(event, state.next)) waiting.push_back(event);
    }
    ForgetOldPresses(waiting, state.next);
    state.fingerEvents = std::move(waiting);

    const bool down = !std::ranges::all_of(touches, &Touch::HasLeft);
    down ? state.next.touch.Press(Pointer::Touch) : state.next.touch.Release(Pointer::Touch);
}

// A button is heard of where it was pressed or let go, however far the mouse has gone since.
bool ApplyMove(Vec2 position, Frame& frame) {
    const Vec2 movement = position - frame.mousePosition;
    if (movement == Vec2{}) return true;
    if (frame.buttons.pressed.any() || frame.buttons.released.any()) return false;
    if (frame.buttons.held[static_cast<std::size_t>(MouseButton::Left)]) frame.drags.push_back(movement);
    frame.mousePosition = position;
    return true;
}

// As of a finger, a frame shows a button's press or its end: no click is too quick to be seen.
bool ApplyPress(MouseButton button, PressMoment moment, Frame& frame) {
    if (frame.buttons.released[static_cast<std::size_t>(button)]) return false;
    frame.buttons.Press(button);
    NotePress(moment, frame);
    return true;
}
bool ApplyRelease(MouseButton button, Frame& frame) {
    if (frame.buttons.pressed[static_cast<std::size_t>(button)]) return false;
    frame.buttons.Release(button);
    return true;
}

PressMoment ThisMoment() {
    return {Clock::SinceStartUnscaled(), Clock::FrameCount()};
}

void ReadMouse(InputState& state) {
    std::vector<MouseEvent>& events = state.mouseEvents;
    auto event = events.begin();
    while (event != events.end() && event->apply(state.next)) ++event;
    events.erase(events.begin(), event);
    ForgetOldPresses(events, state.next);
}

struct AxisKeys {
    std::string_view name;
    Key negative, positive;
};
constexpr AxisKeys axes[] = {{"Horizontal", Key::Left, Key::Right}, {"Vertical", Key::Down, Key::Up}};

struct ButtonKey {
    std::string_view name;
    Key key;
};
constexpr ButtonKey buttonKeys[] = {{"Submit", Key::Enter}, {"Submit", Key::Space}, {"Cancel", Key::Escape}};

}  // namespace

const std::vector<Touch>& Input::Touches() {
    return Current().now.touches;
}
bool Input::TouchSupported() {
    return Current().touchSupported;
}
Vec2 Input::MousePosition() {
    return Current().now.mousePosition;
}
Vec2 Input::MouseDelta() {
    return Current().mouseDelta;
}
Vec2 Input::Scroll() {
    return Current().now.scroll;
}
bool Input::MousePresent() {
    return Current().mousePresent;
}

bool Input::WasPressed(Key key) {
    return Current().now.keys.pressed[static_cast<std::size_t>(key)];
}
bool Input::IsHeld(Key key) {
    return Current().now.keys.held[static_cast<std::size_t>(key)];
}
bool Input::WasReleased(Key key) {
    return Current().now.keys.released[static_cast<std::size_t>(key)];
}
const std::string& Input::TypedText() {
    return Current().now.typed;
}
void Input::AskForText(const Rect& caret) {
    InputState& state = Current();
    if (!state.compositionEnded) state.textCaret = caret;
}
const Composition& Input::Composed() {
    return Current().now.composed;
}
std::string Input::EndComposition() {
    InputState& state = Current();
    state.next.composed = {};
    std::string text = std::exchange(state.now.composed, {}).text;
    state.compositionEnded |= !text.empty();
    return text;
}
Input::Keystrokes Input::TakeKeys() {
    Frame& now = Current().now;
    Keystrokes taken{{}, std::exchange(now.typed, {})};
    for (std::size_t key = 0; key < now.keys.pressed.size(); ++key) {
        if (now.keys.pressed[key]) taken.pressed.push_back(static_cast<Key>(key));
    }
    now.keys = {};
    return taken;
}
bool Input::WasPressed(MouseButton button) {
    return Current().now.buttons.pressed[static_cast<std::size_t>(button)];
}
bool Input::IsHeld(MouseButton button) {
    return Current().now.buttons.held[static_cast<std::size_t>(button)];
}
bool Input::WasReleased(MouseButton button) {
    return Current().now.buttons.released[static_cast<std::size_t>(button)];
}

bool Input::PointerPressed() {
    return Current().now.touch.pressed.any() || WasPressed(MouseButton::Left);
}
bool Input::PointerHeld() {
    return Current().now.touch.held.any() || IsHeld(MouseButton::Left);
}
bool Input::PointerReleased() {
    return Current().now.touch.released.any() || WasReleased(MouseButton::Left);
}
const std::vector<Vec2>& Input::PointerDrags() {
    return Current().now.drags;
}
PressMoment Input::LatestPress() {
    return Current().now.latestPress;
}

float Input::Axis(std::string_view name) {
    const auto axis = std::ranges::find(axes, name, &AxisKeys::name);
    if (axis == std::end(axes)) throw Error("no input axis \"" + std::string(name) + "\"");
    return static_cast<float>(IsHeld(axis->positive)) - static_cast<float>(IsHeld(axis->negative));
}

bool Input::WasButtonPressed(std::string_view name) {
    bool known = false;
    for (const ButtonKey& button : buttonKeys) {
        if (button.name != name) continue;
        if (WasPressed(button.key)) return true;
        known = true;
    }
    if (!known) throw Error("no input button \"" + std::string(name) + "\"");
    return false;
}

void InputSource::SetTouchSupported(bool supported) {
    Current().touchSupported = supported;
}
void InputSource::SetMousePresent(bool present) {
    Current().mousePresent = present;
}

void InputSource::Finger(const Touch& touch) {
    Current().fingerEvents.push_back({touch, ThisMoment()});
}

void InputSource::MoveMouse(Vec2 position) {
    Current().mouseEvents.push_back({[=](Frame& frame) { return ApplyMove(position, frame); }});
}
void InputSource::Scroll(Vec2 amount) {
    Current().mouseEvents.push_back({[=](Frame& frame) {
        frame.scroll = frame.scroll + amount;
        return true;
    }});
}
void InputSource::Press(MouseButton button) {
    const PressMoment moment = ThisMoment();
    Current().mouseEvents.push_back(
        {.apply = [=](Frame& frame) { return ApplyPress(button, moment, frame); }, .pressed = button});
}
void InputSource::Release(MouseButton button) {
    Current().mouseEvents.push_back(
        {.apply = [=](Frame& frame) { return ApplyRelease(button, frame); }, .released = button});
}
void InputSource::LetGoOfPointers() {
    Current().mouseEvents.clear();
    Current().fingerEvents.clear();
    for (const MouseButton button : {MouseButton::Left, MouseButton::Right, MouseButton::Middle}) Release(button);
    for (Touch touch : Input::Touches()) {
        touch.phase = TouchPhase::Canceled;
        Finger(touch);
    }
}
void InputSource::Press(Key key) {
    Current().next.keys.Press(key);
}
void InputSource::Release(Key key) {
    Current().next.keys.Release(key);
}

void InputSource::Type(std::string_view text) {
    Current().next.typed += text;
}
void InputSource::Compose(Composition composition) {
    Current().next.composed = std::move(composition);
}
const std::optional<Rect>& InputSource::AskedForText() {
    return Current().textCaret;
}

void InputSource::ReadFrame() {
    InputState& state = Current();
    ReadFingers(state);
    ReadMouse(state);
    state.mouseDelta = state.next.mousePosition - state.now.mousePosition;
    state.now = state.next;
    state.textCaret.reset();
    state.compositionEnded = false;

    state.next.touch.NextFrame();
    state.next.buttons.NextFrame();
    state.next.keys.NextFrame();
    state.next.scroll = {};
    state.next.drags.clear();
    state.next.typed.clear();
}

}  // namespace engine
