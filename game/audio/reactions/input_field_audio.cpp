#include "game/audio/reactions/input_field_audio.h"

#include "engine/canvas/text_input.h"
#include "game/audio/playback/audio_controller.h"
#include "game/ui/input/input_field.h"

void UIInputFieldAudio::Describe(engine::TypeBuilder<UIInputFieldAudio>& type) {
    type.Class<engine::Component>("UIInputFieldAudio");
    ENGINE_FIELDS(m_audioOnFocus, m_audioOffFocus, m_audioOnCancel, m_audioOnSubmit);
}

void UIInputFieldAudio::OnUpdate() {
    // Where there is no keyboard on the screen the wrapper leaves the editing to the field.
    const auto* const wrapper = GetComponent<InputFieldEventWrapper>();
    if (wrapper && engine::OnScreenKeyboard::IsSupported()) {
        const auto shown = engine::OnScreenKeyboard::Shown();
        return FollowKeyboard(shown.get() == wrapper->Keyboard() ? shown : nullptr);
    }

    const auto* const field = GetComponent<engine::TextInput>();
    if (!field || field->IsEditing() == m_inputFieldFocused) return;
    m_inputFieldFocused = field->IsEditing();
    AudioController::Play(m_inputFieldFocused ? m_audioOnFocus : m_audioOffFocus);
}

// The wrapper may drop a keyboard in the frame in which it closes, so the one that is remembered is asked first.
void UIInputFieldAudio::FollowKeyboard(const std::shared_ptr<engine::OnScreenKeyboard>& keyboard) {
    const auto playForStatus = [this] {
        m_keyboardStatus = m_keyboard->GetStatus();
        switch (m_keyboardStatus) {
            case Status::Visible:
                return AudioController::Play(m_audioOnFocus);
            case Status::Done:
                return AudioController::Play(m_audioOnSubmit);
            case Status::Canceled:
                return AudioController::Play(m_audioOnCancel);
            default:
                return AudioController::Play(m_audioOffFocus);
        }
    };
    if (m_keyboard && m_keyboard->GetStatus() != m_keyboardStatus) playForStatus();
    if (std::exchange(m_keyboard, keyboard) != keyboard && keyboard) playForStatus();
}
