#pragma once

#include <memory>

#include "engine/device/on_screen_keyboard.h"
#include "engine/objects/component.h"
#include "game/audio/playback/audio_id.h"

// The sounds of the text field on its object: by its keyboard's status where it has an InputFieldEventWrapper, else by
// its focus.
class UIInputFieldAudio : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UIInputFieldAudio>& type);
    void OnUpdate() override;

private:
    using Status = engine::OnScreenKeyboard::Status;
    void FollowKeyboard(const std::shared_ptr<engine::OnScreenKeyboard>& keyboard);

    AudioID m_audioOnFocus = "UI_Dialog_Show";
    AudioID m_audioOffFocus = "UI_Dialog_Dismiss";
    AudioID m_audioOnCancel = "UI_Back";
    AudioID m_audioOnSubmit = "UI_Select";

    bool m_inputFieldFocused = false;
    std::shared_ptr<engine::OnScreenKeyboard> m_keyboard;
    Status m_keyboardStatus = Status::Visible;
};
