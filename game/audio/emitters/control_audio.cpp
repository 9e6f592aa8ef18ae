/*
 * Gives controls of the interface their sounds: on request, at a click, and when a toggle changes.
 * They are played without a position, and no reference is kept, so nothing here can stop them
 * again.
 */
#include "game/audio/emitters/control_audio.h"

#include "engine/objects/scene_object.h"
#include "game/audio/playback/audio_controller.h"

void UIAudioPlay::Describe(engine::TypeBuilder<UIAudioPlay>& type) {
    type.Class<engine::Component>("UIAudioPlay");
    ENGINE_FIELDS(m_audioToPlay);
    type.Operation("PlayAudio", &UIAudioPlay::PlayAudio);
}

void UIAudioPlay::PlayAudio() {
    // The name of the enum's member serves as the sound's id, so renaming a member asks for a
    // different sound.
    AudioController::Play(engine::EnumName(m_audioToPlay));
}

void UIButtonAudioPlayer::Describe(engine::TypeBuilder<UIButtonAudioPlayer>& type) {
    type.Class<engine::Component>("UIButtonAudioPlayer");
    ENGINE_FIELDS(m_buttonAudioType);
}

void UIButtonAudioPlayer::OnPointerClick(engine::PointerEvent&) {
    const auto* const button = GetComponent<engine::Button>();
    // The button has to be on the same object; without it, or without a type, the click stays
    // silent.
    if (!button || !m_buttonAudioType) return;
    // A button that cannot be used still answers a click, with a sound of its own.
    AudioController::Play(button->IsInteractable() ? m_buttonAudioType->AudioID_Enabled
                                                   : m_buttonAudioType->AudioID_Disabled);
}

void UIToggleAudio::Describe(engine::TypeBuilder<UIToggleAudio>& type) {
    type.Class<engine::Component>("UIToggleAudio");
    ENGINE_FIELDS(m_toggleOnAudio, m_toggleOffAudio);
    type.Operation("OnToggleValueChanged", &UIToggleAudio::OnToggleValueChanged);
}

void UIToggleAudio::OnToggleValueChanged(bool toggle) {
    AudioController::Play(toggle ? m_toggleOnAudio : m_toggleOffAudio);
}
