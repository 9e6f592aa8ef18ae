#include "engine/window/window_events.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <iterator>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/process_state.h"
#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/device/render_settings.h"
#include "engine/text/utf8.h"
#include "engine/time/loop.h"
#include "engine/window/clipboard.h"

namespace engine {
namespace {

struct KeyRow {
    SDL_Scancode from, to;
    Key first;  // the others follow in the same order
};

constexpr KeyRow c_keys[] = {
    {SDL_SCANCODE_A, SDL_SCANCODE_Z, Key::A},
    {SDL_SCANCODE_0, SDL_SCANCODE_0, Key::Digit0},
    {SDL_SCANCODE_1, SDL_SCANCODE_9, Key::Digit1},
    {SDL_SCANCODE_F1, SDL_SCANCODE_F12, Key::F1},
    {SDL_SCANCODE_UP, SDL_SCANCODE_UP, Key::Up},
    {SDL_SCANCODE_DOWN, SDL_SCANCODE_DOWN, Key::Down},
    {SDL_SCANCODE_LEFT, SDL_SCANCODE_LEFT, Key::Left},
    {SDL_SCANCODE_RIGHT, SDL_SCANCODE_RIGHT, Key::Right},
    {SDL_SCANCODE_SPACE, SDL_SCANCODE_SPACE, Key::Space},
    {SDL_SCANCODE_RETURN, SDL_SCANCODE_RETURN, Key::Enter},
    {SDL_SCANCODE_KP_ENTER, SDL_SCANCODE_KP_ENTER, Key::Enter},
    {SDL_SCANCODE_ESCAPE, SDL_SCANCODE_ESCAPE, Key::Escape},
    {SDL_SCANCODE_AC_BACK, SDL_SCANCODE_AC_BACK, Key::Escape},
    {SDL_SCANCODE_TAB, SDL_SCANCODE_TAB, Key::Tab},
    {SDL_SCANCODE_BACKSPACE, SDL_SCANCODE_BACKSPACE, Key::Backspace},
    {SDL_SCANCODE_DELETE, SDL_SCANCODE_DELETE, Key::Delete},
    {SDL_SCANCODE_GRAVE, SDL_SCANCODE_GRAVE, Key::BackQuote},
    {SDL_SCANCODE_LSHIFT, SDL_SCANCODE_LSHIFT, Key::LeftShift},
    {SDL_SCANCODE_RSHIFT, SDL_SCANCODE_RSHIFT, Key::RightShift},
    {SDL_SCANCODE_LCTRL, SDL_SCANCODE_LCTRL, Key::LeftControl},
    {SDL_SCANCODE_RCTRL, SDL_SCANCODE_RCTRL, Key::RightControl},
    {SDL_SCANCODE_LALT, SDL_SCANCODE_LALT, Key::LeftAlt},
    {SDL_SCANCODE_RALT, SDL_SCANCODE_RALT, Key::RightAlt},
};

void TellKey(const SDL_KeyboardEvent& event) {
    const SDL_Scancode code = event.keysym.scancode;
    const bool pastes = event.type == SDL_KEYDOWN && code == SDL_SCANCODE_V && (event.keysym.mod & KMOD_CTRL) != 0;
    if (pastes && SDL_IsTextInputActive()) return InputSource::Type(Clipboard::Text());
    const auto row =
        std::ranges::find_if(c_keys, [code](const KeyRow& keys) { return code >= keys.from && code <= keys.to; });
    if (row == std::end(c_keys) || event.repeat) return;
    const Key key = static_cast<Key>(static_cast<int>(row->first) + (code - row->from));
    event.type == SDL_KEYDOWN ? InputSource::Press(key) : InputSource::Release(key);
}

// The player is behind the marked part, or at the end where the input method doesn't say.
void TellComposition(const char* text, int marked, int markedLength) {
    const int length = static_cast<int>(CharactersOf(text).size());
    const int caret = marked < 0 ? length : marked + std::max(markedLength, 0);
    InputSource::Compose({text, std::min(caret, length)});
}

std::optional<MouseButton> ButtonOf(const SDL_MouseButtonEvent& event) {
    switch (event.button) {
        case SDL_BUTTON_LEFT:
            return MouseButton::Left;
        case SDL_BUTTON_RIGHT:
            return MouseButton::Right;
        case SDL_BUTTON_MIDDLE:
            return MouseButton::Middle;
        default:
            return {};
    }
}

PixelSize DrawableSize(SDL_Window& window) {
    PixelSize size;
    SDL_GL_GetDrawableSize(&window, &size.width, &size.height);
    return size;
}

// From parts of the window, counted from its top left, to the pixels that are drawn, from their bottom left.
Vec2 ToScreen(Vec2 part, SDL_Window& window) {
    const auto [width, height] = DrawableSize(window);
    const Rect picture = PictureIn(window);
    const Device& device = Device::Current();
    const float right = part.x * static_cast<float>(width) / picture.width;
    const float up = ((1 - part.y) * static_cast<float>(height) - picture.y) / picture.height;
    return {right * static_cast<float>(device.screenWidth), up * static_cast<float>(device.screenHeight)};
}

// The mouse's place is told in points, which may be larger than pixels.
Vec2 ToScreen(int x, int y, SDL_Window& window) {
    int width = 1, height = 1;
    SDL_GetWindowSize(&window, &width, &height);
    return ToScreen({(static_cast<float>(x) + 0.5f) / static_cast<float>(width),
                     (static_cast<float>(y) + 0.5f) / static_cast<float>(height)},
                    window);
}

// Who drags something off the picture holds it at the edge, as at that of a screen.
Vec2 OnPicture(Vec2 place) {
    const Device& device = Device::Current();
    return {std::clamp(place.x, 0.0f, static_cast<float>(device.screenWidth)),
            std::clamp(place.y, 0.0f, static_cast<float>(device.screenHeight))};
}

struct FingersDown {
    std::vector<std::optional<SDL_FingerID>> ids;  // by the game's number
};

// X11 counts its touches up from 1, and the canvas heeds finger 0. Here each has the lowest number that is free. None
// for one that was let go of before.
std::optional<int> NumberOf(const SDL_TouchFingerEvent& event) {
    auto& ids = ProcessState<FingersDown>().ids;
    auto at = std::ranges::find(ids, std::optional(event.fingerId));
    if (at == ids.end() && event.type != SDL_FINGERDOWN) return std::nullopt;
    if (at == ids.end()) at = std::ranges::find(ids, std::optional<SDL_FingerID>());
    if (at == ids.end()) at = ids.emplace(at);
    *at = event.type == SDL_FINGERUP ? std::nullopt : std::optional(event.fingerId);
    return static_cast<int>(at - ids.begin());
}

void TellFinger(const SDL_TouchFingerEvent& event, SDL_Window& window) {
    const Vec2 place = ToScreen({event.x, event.y}, window);
    if (event.type == SDL_FINGERDOWN && OnPicture(place) != place) return;  // it rests on a bar
    const std::optional<int> number = NumberOf(event);
    if (!number) return;
    Touch touch;
    touch.fingerId = *number;
    touch.phase = event.type == SDL_FINGERDOWN ? TouchPhase::Began
                  : event.type == SDL_FINGERUP ? TouchPhase::Ended
                                               : TouchPhase::Moved;
    touch.position = OnPicture(place);
    touch.pressure = event.pressure;
    InputSource::Finger(touch);
}

void TellButton(const SDL_MouseButtonEvent& event, SDL_Window& window) {
    const Vec2 place = ToScreen(event.x, event.y, window);
    InputSource::MoveMouse(OnPicture(place));
    const std::optional<MouseButton> button = ButtonOf(event);
    if (!button) return;
    if (event.type == SDL_MOUSEBUTTONUP) return InputSource::Release(*button);
    if (OnPicture(place) == place) InputSource::Press(*button);
}

// The window hears of no button that is let go elsewhere. Whoever must not take this for a tap has been told before.
void LetGoOfAll() {
    InputSource::LetGoOfPointers();
    ProcessState<FingersDown>().ids.clear();
}

struct Minimised {
    bool now = false;
};

void TellWindow(const SDL_WindowEvent& event, SDL_Window& window) {
    switch (event.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            return TellSize(window);
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            return Loop::ApplicationFocused(true);
        case SDL_WINDOWEVENT_FOCUS_LOST:
            Loop::ApplicationFocused(false);
            return LetGoOfAll();
        case SDL_WINDOWEVENT_MINIMIZED:
            ProcessState<Minimised>().now = true;
            Loop::ApplicationPaused(true);
            return LetGoOfAll();
        case SDL_WINDOWEVENT_SHOWN:
        case SDL_WINDOWEVENT_RESTORED:  // a maximised window says so, too, when it gets smaller
            if (std::exchange(ProcessState<Minimised>().now, false)) Loop::ApplicationPaused(false);
            return;
        default:
            return;
    }
}

}  // namespace

SDL_Rect InWindow(const Rect& part, SDL_Window& window) {
    constexpr int c_points = 1000;
    const Vec2 first = ToScreen(0, 0, window);
    const Vec2 point = (ToScreen(c_points, c_points, window) - first) * (1.0f / c_points);
    const auto place = [](float points) { return static_cast<int>(std::ceil(points)); };
    return {place((part.x - first.x) / point.x), place((part.YMax() - first.y) / point.y),
            std::max(place(part.width / point.x), 1), std::max(place(-part.height / point.y), 1)};
}

void TellEvent(const SDL_Event& event, SDL_Window& window) {
    switch (event.type) {
        case SDL_QUIT:
            return Loop::Quit();
        case SDL_WINDOWEVENT:
            return TellWindow(event.window, window);
        case SDL_APP_LOWMEMORY:
            return Loop::LowMemory();
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            return TellKey(event.key);
        case SDL_TEXTINPUT:
            return InputSource::Type(event.text.text);
        case SDL_TEXTEDITING:
            return TellComposition(event.edit.text, event.edit.start, event.edit.length);
        case SDL_TEXTEDITING_EXT:  // a long one, which is ours to free
            TellComposition(event.editExt.text, event.editExt.start, event.editExt.length);
            return SDL_free(event.editExt.text);
        case SDL_MOUSEMOTION:
            return InputSource::MoveMouse(OnPicture(ToScreen(event.motion.x, event.motion.y, window)));
        case SDL_MOUSEWHEEL:
            return InputSource::Scroll({event.wheel.preciseX, event.wheel.preciseY});
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            return TellButton(event.button, window);
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            return TellFinger(event.tfinger, window);
        default:
            return;
    }
}

PixelSize PictureSizeIn(PixelSize window) {
    return {window.width, std::min(window.height, window.width * 3 / 4)};
}

void TellSize(SDL_Window& window) {
    const PixelSize whole = DrawableSize(window);
    // Who draws where nobody looks gets the size that he asks for.
    const bool isSeen = SDL_GetCurrentVideoDriver() != std::string_view("offscreen");
    const auto [width, height] = isSeen ? PictureSizeIn(whole) : whole;
    RenderSettings::Current().WindowResized(width, height);
}

Rect PictureIn(SDL_Window& window) {
    const PixelSize whole = DrawableSize(window), picture = Device::Current().PhysicalSize();
    const int below = (whole.height - picture.height + 1) / 2;
    return {0, static_cast<float>(below), static_cast<float>(picture.width), static_cast<float>(picture.height)};
}

}  // namespace engine
