/*
 * Shows a style's look on the newer buttons and plays the sound that goes with it.
 * SetButtonVisualState stores the state before it has the look applied, because
 * SwitchButtonVisualState reads the stored state for sprite, colours, scale and label. Without a
 * style the state is kept, but nothing is shown or played.
 */
#include "game/ui/input/buttons/button_new.h"

#include "game/audio/playback/audio_controller.h"

void UIButton_Base_New::Describe(engine::TypeBuilder<UIButton_Base_New>& type) {
    type.Class<StyledButton>("UIButton_Base_New");
    // Content calls these events Interactable and Inactive, while the members behind them say
    // Enabled and Disabled.
    type.Field("m_onClickEvent_Interactable", &UIButton_Base_New::m_onClickEvent_Enabled);
    type.Field("m_onClickEvent_Inactive", &UIButton_Base_New::m_onClickEvent_Disabled);
    type.Field("m_onDownEvent_Interactable", &UIButton_Base_New::m_onDownEvent_Enabled);
    type.Field("m_onDownEvent_Inactive", &UIButton_Base_New::m_onDownEvent_Disabled);
    type.Field("m_onUpEvent_Interactable", &UIButton_Base_New::m_onUpEvent_Enabled);
    type.Field("m_onUpEvent_Inactive", &UIButton_Base_New::m_onUpEvent_Disabled);
    ENGINE_FIELDS(m_backgroundImage, m_foregroundRect, m_foregroundImage, m_labelRect);
    type.Field("m_labelText", &UIButton_Base_New::m_label);
    ENGINE_FIELDS(m_buttonVisualState);
}

void UIButton_Cor_New::Describe(engine::TypeBuilder<UIButton_Cor_New>& type) {
    type.Class<UIButton_Base_New>("UIButton_Cor_New");
    ENGINE_FIELDS(m_buttonVisualStyle, m_scanlineController);
    type.Member("m_buttonVisualStyle", &UIButton_Cor_New::m_buttonVisualStyle, &UIButton_Cor_New::SetStyle);
    type.Member("m_buttonVisualState", &UIButton_Cor_New::VisualState, &UIButton_Cor_New::SetButtonVisualState);
    type.Member("VisualStyleName", &UIButton_Cor_New::VisualStyleName);
}

void UIButton_Cor_New::SetStyle(engine::Ref<UIButtonStyle_Cor_New> style) {
    // With none the earlier style stays, so this can replace a style but not remove it.
    if (!style) return;
    m_buttonVisualStyle = style;
    SwitchButtonVisualState(style->m_defaultAppearance);
}

void UIButton_Cor_New::SetButtonVisualState(ButtonVisualState_New newState) {
    m_buttonVisualState = newState;
    if (m_buttonVisualStyle) SwitchButtonVisualState(m_buttonVisualStyle->GetStateStyle(newState));
}

void UIButton_Cor_New::OnSetInteractable(bool interactable) {
    SetButtonVisualState(interactable ? ButtonVisualState_New::Default : ButtonVisualState_New::Inactive);
}

void UIButton_Cor_New::SwitchButtonVisualState(const ButtonVisualStateStyle_Cor_New& styleState) {
    const UIButtonStyle_Cor_New& style = *m_buttonVisualStyle;
    const ButtonVisualStateStyle_Cor_New& look = style.GetStateStyle(m_buttonVisualState);
    if (m_backgroundRect) m_backgroundRect->SetLocalScale(engine::Vec3{1, 1, 1} * look.m_buttonScale);
    if (m_backgroundImage) {
        m_backgroundImage->SetSprite(look.m_backgroundSprite);
        m_backgroundImage->SetColor(look.m_backgroundColour);
        ShowScanline(styleState.m_showScanline);
    }
    if (m_foregroundImage) m_foregroundImage->SetColor(look.m_foregroundImageColour);
    if (!m_label) return;
    m_label->SetTextStyle(style.TextStyle());
    // The index counts in the palette of the text style set just above, so the two must change
    // together.
    m_label->SetStyleColorIndex(style.GetTextColor(m_buttonVisualState));
    m_label->ApplyStyle(true);
}

// Needs both the background image and a style; SwitchButtonVisualState has made sure of them by
// then. The controller is optional.
void UIButton_Cor_New::ShowScanline(bool shows) {
    m_backgroundImage->SetMaterial(shows ? m_buttonVisualStyle->m_scanlineData.m_scanlineMat : nullptr);
    if (m_scanlineController) m_scanlineController->SetEnabled(shows);
}

// Asks about Default and Pressed because a press plays the sound of the first and its release that
// of the second. The lambda dereferences the style, so the check for one has to come first.
bool UIButton_Cor_New::Sounds() const {
    const auto sounds = [this](ButtonVisualState_New state) {
        return !m_buttonVisualStyle->GetStateStyle(state).m_audioOnClick.empty();
    };
    return m_buttonVisualStyle && (sounds(ButtonVisualState_New::Default) || sounds(ButtonVisualState_New::Pressed));
}

void UIButton_Cor_New::PlayAudio() const {
    if (m_buttonVisualStyle)
        AudioController::Play(m_buttonVisualStyle->GetStateStyle(m_buttonVisualState).m_audioOnClick);
}

void UIButton_Cor_New::_OnDown_Base() {
    // Played before the base class handles the press, so that the sound is still that of the look
    // before Pressed.
    PlayAudio();
    UIButton_Base_New::_OnDown_Base();
}

void UIButton_Cor_New::_OnUp_Base() {
    // A button that is switched off makes no sound on release, though a press on it plays the
    // sound of its present look.
    if (Interactable()) PlayAudio();
    UIButton_Base_New::_OnUp_Base();
}
