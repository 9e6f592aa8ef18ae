#pragma once

#include <string>
#include <string_view>

#include "engine/canvas/image.h"
#include "game/ui/input/buttons/button_style.h"
#include "game/ui/input/buttons/styled_button.h"

// The newer family. It applies neither look nor text when it is created: its template shows both.
class UIButton_Base_New : public StyledButton {
public:
    static constexpr const char* c_rootTransformName = "Btn_AppearanceRoot";
    static constexpr const char* c_foregroundTransformName = "Btn_Foreground";
    static constexpr const char* c_textLabelTransformName = "Btn_Label";

    static void Describe(engine::TypeBuilder<UIButton_Base_New>& type);

    ButtonClickedEvent& onClick_Interactable() { return m_onClickEvent_Enabled; }
    ButtonClickedEvent& onClick_Inactive() { return m_onClickEvent_Disabled; }
    ButtonClickedEvent& onDown_Interactable() { return m_onDownEvent_Enabled; }
    ButtonClickedEvent& onDown_Inactive() { return m_onDownEvent_Disabled; }
    ButtonClickedEvent& onUp_Interactable() { return m_onUpEvent_Enabled; }
    ButtonClickedEvent& onUp_Inactive() { return m_onUpEvent_Disabled; }

    bool IsMissingATextObject() const { return GetTextMode() != TextMode::None && !m_label; }
    template <class... Arguments>
    void SetTextFormattedWithFallback(std::string_view formatPreferred, std::string_view formatFallback,
                                      const Arguments&... arguments) {
        SetTextManual(FormatLabel(formatPreferred, arguments...), FormatLabel(formatFallback, arguments...));
    }

    ButtonVisualState_New VisualState() const { return m_buttonVisualState; }
    virtual void ForceRefreshButtonVisualState() = 0;

protected:
    engine::Ref<engine::Image> m_backgroundImage;
    engine::Ref<engine::RectTransform> m_foregroundRect;
    engine::Ref<engine::Image> m_foregroundImage;
    engine::Ref<engine::RectTransform> m_labelRect;

    ButtonVisualState_New m_buttonVisualState = ButtonVisualState_New::Default;
};

// The game's button of that family. A press sounds like the look that it leaves, and so does the release.
class UIButton_Cor_New : public UIButton_Base_New {
public:
    static constexpr const char* c_scanlineTransformName = "Btn_Scanline";

    static void Describe(engine::TypeBuilder<UIButton_Cor_New>& type);

    std::string VisualStyleName() const { return m_buttonVisualStyle ? m_buttonVisualStyle->Name() : std::string(); }
    void SetStyle(engine::Ref<UIButtonStyle_Cor_New> style);  // none changes nothing
    void SetButtonVisualState(ButtonVisualState_New newState);
    void ForceRefreshButtonVisualState() override { SetButtonVisualState(m_buttonVisualState); }
    void PlayAudio() const;
    bool Sounds() const override;

protected:
    // Shows the look of the present state; the scanline alone follows `styleState`.
    virtual void SwitchButtonVisualState(const ButtonVisualStateStyle_Cor_New& styleState);

    void _OnDown_Base() override;
    void _OnUp_Base() override;
    void OnPressWhileEnabled() override {}
    void OnMouseDown() override { SetButtonVisualState(ButtonVisualState_New::Pressed); }
    void OnMouseUp() override { OnSetInteractable(Interactable()); }  // a listener may have just switched it off
    void OnSetInteractable(bool interactable) override;

private:
    void ShowScanline(bool shows);

    engine::Ref<UIButtonStyle_Cor_New> m_buttonVisualStyle;
    engine::Ref<engine::Component> m_scanlineController;  // content names its class: "./Btn_Scanline:Class"
};
