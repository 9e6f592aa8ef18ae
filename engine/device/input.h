#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"

namespace engine {

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

// A finger on the screen during one frame.
struct Touch {
    int fingerId = 0;
    TouchPhase phase = TouchPhase::Began;
    Vec2 position;  // pixels from the screen's bottom left
    float pressure = 0;
    bool indirect = false;  // from a pad or remote, not on the screen itself

    bool HasLeft() const { return phase == TouchPhase::Ended || phase == TouchPhase::Canceled; }
};

enum class MouseButton { Left, Right, Middle };

// The device's back button counts as Escape.
// clang-format off
enum class Key {
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    Up, Down, Left, Right, Space, Enter, Escape, Tab, Backspace, Delete, BackQuote,
    LeftShift, RightShift, LeftControl, RightControl, LeftAlt, RightAlt,
    Count,
};
// clang-format on

// What an input method, as for Japanese, makes of the keys before the player accepts it. It is nobody's text yet.
struct Composition {
    std::string text;  // UTF-8
    int caret = 0;     // characters before it
    bool operator==(const Composition&) const = default;
};

struct PressMoment {
    double time = 0;         // real time
    std::int64_t frame = 0;  // during which it was made, as the clock counts them
    bool isHurried = false;  // so many came just before it that some were forgotten
};

// Touch screen, mouse and keys as they were read at the start of the frame.
class Input {
public:
    static const std::vector<Touch>& Touches();  // in the order in which the fingers came down
    static bool TouchSupported();

    static Vec2 MousePosition();  // pixels from the screen's bottom left
    static Vec2 MouseDelta();
    static Vec2 Scroll();
    static bool MousePresent();

    // Went down or up in this frame; a quick tap does both in one.
    static bool WasPressed(Key key);
    static bool IsHeld(Key key);
    static bool WasReleased(Key key);
    static const std::string& TypedText();  // what the keys came to in the player's own layout; UTF-8

    // Whoever lets the player write asks in each frame, and tells where on the screen the caret is. The window gives
    // text only then: at all other times the keys belong to the game, whatever input method the player has.
    static void AskForText(const Rect& caret);
    static const Composition& Composed();
    static std::string EndComposition();  // for who stops asking: what it had come to

    // What the keyboard did in this frame, for one reader alone: nobody who asks later in the frame sees any of it.
    struct Keystrokes {
        std::vector<Key> pressed;
        std::string typed;
    };
    static Keystrokes TakeKeys();
    static bool WasPressed(MouseButton button);
    static bool IsHeld(MouseButton button);
    static bool WasReleased(MouseButton button);

    // The primary pointer: the first finger to touch, or the left mouse button.
    static bool PointerPressed();
    static bool PointerHeld();
    static bool PointerReleased();
    // Each movement of the held primary pointer since the frame before, in order.
    static const std::vector<Vec2>& PointerDrags();
    // When the latest press was made: a slow frame tells of quick taps one after the other.
    static PressMoment LatestPress();

    // Named as in the settings of the event system: the axes "Horizontal" and "Vertical" from -1 to 1, the buttons
    // "Submit" and "Cancel". An error for other names.
    static float Axis(std::string_view name);
    static bool WasButtonPressed(std::string_view name);
};

// Where input comes from: the window tells it, and so do tests. It is seen from the next frame's reading on.
class InputSource {
public:
    static void SetTouchSupported(bool supported);
    static void SetMousePresent(bool present);

    // A finger comes down (Began), moves, or leaves (Ended, Canceled).
    static void Finger(const Touch& touch);
    static void MoveMouse(Vec2 position);
    static void Scroll(Vec2 amount);
    static void Press(MouseButton button);
    static void Release(MouseButton button);
    // Nobody hears any more of what fingers and the mouse did since the last reading, only that all has been let go.
    static void LetGoOfPointers();
    static void Press(Key key);
    static void Release(Key key);
    static void Type(std::string_view text);
    static void Compose(Composition composition);      // in place of the one before
    static const std::optional<Rect>& AskedForText();  // in this frame: where the caret is

    // The start of a frame. The frame loop does it; tests without one do it by hand.
    static void ReadFrame();
};

}  // namespace engine
