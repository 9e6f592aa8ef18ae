#pragma once

#include <functional>
#include <string>

#include "engine/canvas/image.h"
#include "game/audio/playback/ui_audio_type.h"
#include "game/ui/input/buttons/button_style.h"
#include "game/ui/input/buttons/styled_button.h"

// The older family: it shows its look and its text when it is created, and its clicks sound by a type of their own.
class UIButton_Base : public StyledButton {
public:
    static constexpr const char* c_rootTransformName = "AppearanceRoot";

    static void Describe(engine::TypeBuilder<UIButton_Base>& type);

    ButtonClickedEvent::Token AddClickedListener(std::function<void()> action) {
        return m_onClickEvent_Enabled.Add(std::move(action));
    }
    ButtonClickedEvent& onClick_Enabled() { return m_onClickEvent_Enabled; }
    ButtonClickedEvent& onClick_Disabled() { return m_onClickEvent_Disabled; }
    ButtonClickedEvent& onDown_Enabled() { return m_onDownEvent_Enabled; }
    ButtonClickedEvent& onDown_Disabled() { return m_onDownEvent_Disabled; }
    ButtonClickedEvent& onUp_Enabled() { return m_onUpEvent_Enabled; }
    ButtonClickedEvent& onUp_Disabled() { return m_onUpEvent_Disabled; }

    bool Sounds() const override { return m_buttonAudioType && !m_buttonAudioType->AudioID_Enabled.empty(); }
    void OnCreated() override;

private:
    void PlayClickSound(bool enabled) override;

    engine::Ref<UIButtonAudioType> m_buttonAudioType;
};

// The game's button of that family.
class UIButton_Cor : public UIButton_Base {
public:
    static void Describe(engine::TypeBuilder<UIButton_Cor>& type);

    std::string VisualStyleName() const { return m_buttonVisualStyle ? m_buttonVisualStyle->Name() : std::string(); }
    void SetVisualStyleFromString(const std::string& styleName);  // "Primary"; an unknown one leaves it without a style

    ButtonVisualState VisualState() const { return m_buttonVisualState; }
    void SwitchButtonVisualState(ButtonVisualState newState);  // Prominent is only ever set from outside
    void ForceRefreshButtonVisualState() { SwitchButtonVisualState(m_buttonVisualState); }
    void PlayAudio() const;  // the sound of the present look; the button never does so by itself

    engine::Image* image() const { return m_backgroundImage.Get(); }

    void OnCreated() override;

protected:
    virtual void SwitchButtonVisualStyle(const ButtonVisualStateStyle_Cor& styleState);

    void OnPressWhileEnabled() override {}
    void OnMouseDown() override { SwitchButtonVisualState(ButtonVisualState::Pressed); }
    void OnMouseUp() override { OnSetInteractable(Interactable()); }  // a listener may have just switched it off
    void OnSetInteractable(bool interactable) override;

private:
    const ButtonVisualStateStyle_Cor* PresentLook() const;

    engine::Ref<UIButtonStyle_Cor> m_buttonVisualStyle;
    engine::Ref<engine::Image> m_backgroundImage;
    engine::Ref<engine::Image> m_pressedBackgroundImage;
    engine::Ref<engine::Image> m_pressedForegroundImage;
    engine::Ref<engine::Image> m_prominentGlintImage;

    ButtonVisualState m_buttonVisualState = ButtonVisualState::Default;
    ButtonVisualState m_buttonVisualStatePrevious = ButtonVisualState::Default;
};
