/*
 * Answers questions about a single pointer, whether the device has a mouse, a touch screen or
 * both. MouseCounts decides which source is read, and PrimaryTouch picks one finger and remembers
 * its id for the next question.
 */
#include "game/core/components/input_qm.h"

#include <algorithm>

#include "engine/base/process_state.h"
#include "engine/device/input.h"

namespace QM {

namespace {

struct PreferredFinger {
    int id = 0;
};

// Many desktops list a touch screen beside the mouse that the player uses: it counts while no finger is down.
bool MouseCounts() {
    return !engine::Input::TouchSupported() || (engine::Input::MousePresent() && engine::Input::Touches().empty());
}

// With fingers 3 and 5 down and 3 remembered, 3 counts. Once 3 is gone from the list, the first
// remaining touch, 5, is remembered instead and keeps its place even if 3 comes down again. With
// no touches the remembered id is left as it was.
const engine::Touch* PrimaryTouch() {
    const std::vector<engine::Touch>& touches = engine::Input::Touches();
    if (touches.empty()) return nullptr;
    int& preferredFingerId = engine::ProcessState<PreferredFinger>().id;
    const auto preferred = std::ranges::find(touches, preferredFingerId, &engine::Touch::fingerId);
    const engine::Touch& primary = preferred == touches.end() ? touches.front() : *preferred;
    preferredFingerId = primary.fingerId;
    return &primary;
}

engine::Vec3 OnScreen(engine::Vec2 position) {
    return {position.x, position.y, 0};
}

}  // namespace

bool Input_QM::IsTouching() {
    if (MouseCounts()) return engine::Input::IsHeld(engine::MouseButton::Left);
    return !engine::Input::Touches().empty();
}

engine::Vec3 Input_QM::PrimaryTouchPosition() {
    if (MouseCounts()) return OnScreen(engine::Input::MousePosition());
    const engine::Touch* const primary = PrimaryTouch();
    return primary ? OnScreen(primary->position) : engine::Vec3{};
}

bool Input_QM::IsPrimaryTouchReleased() {
    // Asked even when the mouse counts, so this call too can change the remembered finger.
    const engine::Touch* const primary = PrimaryTouch();
    return engine::Input::PointerReleased() || (primary && primary->HasLeft());
}

bool Input_QM::IsBackButtonPressed() {
    return engine::Input::WasPressed(engine::Key::Escape);
}

}  // namespace QM
