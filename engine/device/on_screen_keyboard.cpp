#include "engine/device/on_screen_keyboard.h"

#include "engine/base/error.h"
#include "engine/base/process_state.h"

namespace engine {

namespace {

struct State {
    bool supported = false;
    bool hidesInput = false;
    std::weak_ptr<OnScreenKeyboard> open;  // the last one opened
};

State& Current() {
    return ProcessState<State>();
}

}  // namespace

bool OnScreenKeyboard::IsSupported() {
    return Current().supported;
}
void OnScreenKeyboard::SetSupported(bool supported) {
    Current().supported = supported;
}
bool OnScreenKeyboard::HidesInput() {
    return Current().hidesInput;
}
void OnScreenKeyboard::SetHidesInput(bool hides) {
    Current().hidesInput = hides;
}

std::shared_ptr<OnScreenKeyboard> OnScreenKeyboard::Open(std::string text, const KeyboardOptions& options) {
    if (!IsSupported()) throw Error("this device has no on-screen keyboard");
    if (const auto before = Shown()) before->Close(Status::LostFocus);
    auto keyboard = std::make_shared<OnScreenKeyboard>();
    keyboard->m_text = std::move(text);
    keyboard->m_options = options;
    Current().open = keyboard;
    return keyboard;
}

std::shared_ptr<OnScreenKeyboard> OnScreenKeyboard::Shown() {
    auto open = Current().open.lock();
    return open && open->m_status == Status::Visible ? open : nullptr;
}

}  // namespace engine
