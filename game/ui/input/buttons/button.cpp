/*
 * Applies a visual style to the older buttons and plays their sounds. Creation, a press, a release
 * and a switch of interactability all end in SwitchButtonVisualState, which records the state
 * first and then paints the layers and the label with the look that belongs to it. Without a style
 * the state still changes, but nothing is painted.
 */
#include "game/ui/input/buttons/button.h"

#include <utility>

#include "game/audio/playback/audio_controller.h"
#include "game/core/utilities/extension_methods.h"

namespace {

// An alpha of 0 switches the layer off instead of drawing it unseen; any other alpha switches it
// on. A button may lack the layer altogether.
void ShowButtonLayer(const engine::Ref<engine::Image>& layer, const engine::Ref<engine::Sprite>& sprite,
                     engine::Color tint) {
    if (!layer) return;
    layer->SetSprite(sprite);
    layer->SetColor(tint);
    layer->SetEnabled(tint.a != 0);
}

}  // namespace

void UIButton_Base::Describe(engine::TypeBuilder<UIButton_Base>& type) {
    type.Class<StyledButton>("UIButton_Base");
    ENGINE_FIELDS(m_onClickEvent_Enabled, m_onClickEvent_Disabled, m_onDownEvent_Enabled, m_onDownEvent_Disabled,
                  m_onUpEvent_Enabled, m_onUpEvent_Disabled);
    type.Field("m_labelTextObject", &UIButton_Base::m_label);
    ENGINE_FIELDS(m_buttonAudioType);
}

void UIButton_Base::OnCreated() {
    StyledButton::OnCreated();
    if (m_label) m_label->LazyInitFontStyle();
    // Without an id, code has written the text before the button was first shown.
    if (GetTextMode() == TextMode::StringID && !StringID().empty()) LocaliseText();
    if (GetTextMode() == TextMode::Manual && !ManualText().empty()) SetManualText(ManualText());
    // Virtual: UIButton_Cor answers by going to Default or Inactive, so a button created switched
    // off starts with its inactive look.
    OnSetInteractable(Interactable());
}

void UIButton_Base::PlayClickSound(bool enabled) {
    if (m_buttonAudioType)
        AudioController::Play(enabled ? m_buttonAudioType->AudioID_Enabled : m_buttonAudioType->AudioID_Disabled);
}

void UIButton_Cor::Describe(engine::TypeBuilder<UIButton_Cor>& type) {
    type.Class<UIButton_Base>("UIButton_Cor");
    ENGINE_FIELDS(m_buttonVisualStyle, m_backgroundImage, m_pressedBackgroundImage, m_pressedForegroundImage,
                  m_prominentGlintImage);
    type.Member("VisualStyleName", &UIButton_Cor::VisualStyleName, &UIButton_Cor::SetVisualStyleFromString);
    type.Operation("SwitchButtonVisualState", &UIButton_Cor::SwitchButtonVisualState);
}

void UIButton_Cor::OnCreated() {
    UIButton_Base::OnCreated();
    ForceRefreshButtonVisualState();
}

void UIButton_Cor::OnSetInteractable(bool interactable) {
    // Prominent is not restored here: a release or a switch brings the button to Default or
    // Inactive, whatever it showed before.
    SwitchButtonVisualState(interactable ? ButtonVisualState::Default : ButtonVisualState::Inactive);
}

void UIButton_Cor::SetVisualStyleFromString(const std::string& styleName) {
    // An unknown name leaves no style, so the refresh paints nothing and the layers keep what they
    // last showed.
    m_buttonVisualStyle = UIButtonStyle_Cor::Find(styleName);
    ForceRefreshButtonVisualState();
}

void UIButton_Cor::SwitchButtonVisualState(ButtonVisualState newState) {
    m_buttonVisualStatePrevious = std::exchange(m_buttonVisualState, newState);
    if (const auto* const look = PresentLook()) SwitchButtonVisualStyle(*look);
}

const ButtonVisualStateStyle_Cor* UIButton_Cor::PresentLook() const {
    return m_buttonVisualStyle ? m_buttonVisualStyle->GetStateStyle(m_buttonVisualState) : nullptr;
}

// Needs m_buttonVisualStyle to be set. SwitchButtonVisualState ensures it, as PresentLook gives no
// look without a style.
void UIButton_Cor::SwitchButtonVisualStyle(const ButtonVisualStateStyle_Cor& styleState) {
    const UIButtonStyle_Cor& style = *m_buttonVisualStyle;
    ShowButtonLayer(m_backgroundImage, style.m_defaultSprite, styleState.m_defaultTint);
    ShowButtonLayer(m_pressedBackgroundImage, style.m_pressedBackgroundSprite, styleState.m_pressedBackgroundTint);
    ShowButtonLayer(m_pressedForegroundImage, style.m_pressedForegroundSprite, styleState.m_pressedForegroundTint);
    ShowButtonLayer(m_prominentGlintImage, style.m_prominentGlintSprite, styleState.m_prominentGlintTint);
    if (!m_label) return;
    if (styleState.m_textColor) m_label->SetColor(*styleState.m_textColor);
    // Comes after the colour, whose own alpha would otherwise replace this opacity.
    QM::ExtensionMethods::SetAlpha(*m_label, styleState.m_textOpacity);
    m_label->SetEnabled(styleState.m_textOpacity != 0);
}

void UIButton_Cor::PlayAudio() const {
    if (const auto* const look = PresentLook()) AudioController::Play(look->m_audioOnClick);
}
