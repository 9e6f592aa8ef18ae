#include "game/core/components/input_qm.h"

#include <algorithm>

#include "engine/base/process_state.h"
#include "engine/device/input.h"

namespace QM {

namespace {

struct PreferredFinger {
    int id = 0;
};

engine::Vec3 OnScreen(engine::Vec2 position) {
    return {position.x, position.y, 0};
}

}  // namespace

bool Input_QM::IsTouching() {
    if (engine::Input::TouchSupported()) return !engine::Input::Touches().empty();
    return engine::Input::IsHeld(engine::MouseButton::Left);
}

engine::Vec3 Input_QM::PrimaryTouchPosition() {
    if (!engine::Input::TouchSupported()) return OnScreen(engine::Input::MousePosition());
    const std::vector<engine::Touch>& touches = engine::Input::Touches();
    if (touches.empty()) return {};

    int& preferredFingerId = engine::ProcessState<PreferredFinger>().id;
    auto primary = std::find_if(touches.begin(), touches.end(),
                                [&](const engine::Touch& touch) { return touch.fingerId == preferredFingerId; });
    if (primary == touches.end()) primary = touches.begin();
    preferredFingerId = primary->fingerId;
    return OnScreen(primary->position);
}

bool Input_QM::IsBackButtonPressed() {
    return engine::Input::WasPressed(engine::Key::Escape);
}

}  // namespace QM
