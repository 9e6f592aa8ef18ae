#pragma once

#include "engine/canvas/button.h"
#include "game/audio/playback/ui_audio_type.h"

// A standard sound of the interface, for an event of content to call.
class UIAudioPlay : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UIAudioPlay>& type);
    void PlayAudio();

private:
    UIAudioType m_audioToPlay = UIAudioType::UI_Click;
};

// The click of the button on its object.
class UIButtonAudioPlayer : public engine::Component, public engine::PointerClickHandler {
public:
    static void Describe(engine::TypeBuilder<UIButtonAudioPlayer>& type);
    void OnPointerClick(engine::PointerEvent& event) override;

protected:
    engine::Ref<UIButtonAudioType> m_buttonAudioType;
};

// For a toggle's event to call.
class UIToggleAudio : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UIToggleAudio>& type);
    void OnToggleValueChanged(bool toggle);

private:
    AudioID m_toggleOnAudio = "UI_Click";
    AudioID m_toggleOffAudio = "UI_Click";
};
