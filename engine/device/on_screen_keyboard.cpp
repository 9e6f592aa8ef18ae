#include "engine/device/on_screen_keyboard.h"

#include "engine/base/error.h"
#include "engine/base/process_state.h"

namespace engine {

namespace {

struct KeyboardState {
    bool supported = false;
    bool hidesInput = false;
    float coveredPart = 0;
    std::weak_ptr<OnScreenKeyboard> open;  // the last one opened
};

KeyboardState& TheKeyboard() {
    return ProcessState<KeyboardState>();
}

}  // namespace

bool OnScreenKeyboard::IsSupported() {
    return TheKeyboard().supported;
}
void OnScreenKeyboard::SetSupported(bool supported) {
    TheKeyboard().supported = supported;
}
bool OnScreenKeyboard::HidesInput() {
    return TheKeyboard().hidesInput;
}
void OnScreenKeyboard::SetHidesInput(bool hides) {
    TheKeyboard().hidesInput = hides;
}
float OnScreenKeyboard::CoveredPart() {
    return TheKeyboard().coveredPart;
}
void OnScreenKeyboard::SetCoveredPart(float part) {
    TheKeyboard().coveredPart = part;
}

std::shared_ptr<OnScreenKeyboard> OnScreenKeyboard::Open(std::string text, const KeyboardOptions& options) {
    if (!IsSupported()) throw Error("this device has no on-screen keyboard");
    if (const auto before = Shown()) before->Close(Status::LostFocus);
    auto keyboard = std::make_shared<OnScreenKeyboard>();
    keyboard->m_text = std::move(text);
    keyboard->m_options = options;
    TheKeyboard().open = keyboard;
    return keyboard;
}

std::shared_ptr<OnScreenKeyboard> OnScreenKeyboard::Shown() {
    auto open = TheKeyboard().open.lock();
    return open && open->m_status == Status::Visible ? open : nullptr;
}

}  // namespace engine
