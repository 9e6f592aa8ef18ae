#include "game/ui/input/buttons/button_style.h"

#include "game/core/utilities/reflection_helper.h"

const engine::EnumTable& EnumTableOf(ButtonVisualState) {
    static constexpr engine::EnumMember members[] = {{"Default", 0}, {"Pressed", 1}, {"Inactive", 2}, {"Prominent", 3}};
    static constexpr engine::EnumTable table{"ButtonVisualState", members};
    return table;
}

void ButtonVisualStateStyle_Cor::Describe(engine::TypeBuilder<ButtonVisualStateStyle_Cor>& type) {
    type.Record("ButtonVisualStateStyle_Cor");
    type.Field("m_audioOnClick", &ButtonVisualStateStyle_Cor::m_audioOnClick);
    type.Field("m_defaultTint", &ButtonVisualStateStyle_Cor::m_defaultTint);
    type.Field("m_pressedBackgroundTint", &ButtonVisualStateStyle_Cor::m_pressedBackgroundTint);
    type.Field("m_pressedForegroundTint", &ButtonVisualStateStyle_Cor::m_pressedForegroundTint);
    type.Field("m_prominentGlintTint", &ButtonVisualStateStyle_Cor::m_prominentGlintTint);
    type.Field("m_textColor", &ButtonVisualStateStyle_Cor::m_textColor);
    type.Field("m_textOpacity", &ButtonVisualStateStyle_Cor::m_textOpacity);
}

void UIButtonStyle_Cor::Describe(engine::TypeBuilder<UIButtonStyle_Cor>& type) {
    type.Class<engine::Asset>("UIButtonStyle_Cor");
    type.Field("m_defaultAppearance", &UIButtonStyle_Cor::m_defaultAppearance);
    type.Field("m_inactiveAppearance", &UIButtonStyle_Cor::m_inactiveAppearance);
    type.Field("m_pressedAppearance", &UIButtonStyle_Cor::m_pressedAppearance);
    type.Field("m_prominentAppearance", &UIButtonStyle_Cor::m_prominentAppearance);
    type.Field("m_defaultSprite", &UIButtonStyle_Cor::m_defaultSprite);
    type.Field("m_pressedBackgroundSprite", &UIButtonStyle_Cor::m_pressedBackgroundSprite);
    type.Field("m_pressedForegroundSprite", &UIButtonStyle_Cor::m_pressedForegroundSprite);
    type.Field("m_prominentGlintSprite", &UIButtonStyle_Cor::m_prominentGlintSprite);
}

UIButtonStyle_Cor* UIButtonStyle_Cor::Find(std::string_view styleName) {
    const std::string name = "UIButtonStyle_" + std::string(styleName);
    if (auto* const exact = engine::Resources::Load<UIButtonStyle_Cor>("Buttons/" + name)) return exact;
    for (UIButtonStyle_Cor* style : engine::Resources::LoadAll<UIButtonStyle_Cor>("Buttons")) {
        if (QM::EqualIgnoringCase(style->Name(), name)) return style;
    }
    return nullptr;
}

const ButtonVisualStateStyle_Cor* UIButtonStyle_Cor::GetStateStyle(ButtonVisualState state) const {
    switch (state) {
        case ButtonVisualState::Default:
            return &m_defaultAppearance;
        case ButtonVisualState::Pressed:
            return &m_pressedAppearance;
        case ButtonVisualState::Inactive:
            return &m_inactiveAppearance;
        case ButtonVisualState::Prominent:
            return &m_prominentAppearance;
    }
    return nullptr;
}

// --- The newer family

const engine::EnumTable& EnumTableOf(ButtonVisualState_New) {
    static constexpr engine::EnumMember members[] = {{"Default", 0}, {"Pressed", 1}, {"Inactive", 2}};
    static constexpr engine::EnumTable table{"ButtonVisualState_New", members};
    return table;
}

void ButtonVisualStateStyle_Cor_New::Describe(engine::TypeBuilder<ButtonVisualStateStyle_Cor_New>& type) {
    type.Record("ButtonVisualStateStyle_Cor_New");
    type.Field("m_backgroundSprite", &ButtonVisualStateStyle_Cor_New::m_backgroundSprite);
    type.Field("m_backgroundColour", &ButtonVisualStateStyle_Cor_New::m_backgroundColour);
    type.Field("m_foregroundImageColour", &ButtonVisualStateStyle_Cor_New::m_foregroundImageColour);
    type.Field("m_buttonScale", &ButtonVisualStateStyle_Cor_New::m_buttonScale);
    type.Field("m_audioOnClick", &ButtonVisualStateStyle_Cor_New::m_audioOnClick);
    type.Field("m_showScanline", &ButtonVisualStateStyle_Cor_New::m_showScanline);
}

void UIButtonStyleText::Describe(engine::TypeBuilder<UIButtonStyleText>& type) {
    type.Record("UIButtonStyleText");
    type.Field("m_textStyle", &UIButtonStyleText::m_textStyle);
    type.Field("m_defaultColorIndex", &UIButtonStyleText::m_defaultColorIndex);
    type.Field("m_pressedColorIndex", &UIButtonStyleText::m_pressedColorIndex);
    type.Field("m_inactiveColorIndex", &UIButtonStyleText::m_inactiveColorIndex);
}

void UIButtonStyleText::LoadShort(const engine::ContentNode& node, engine::Loading& loading) {
    std::vector<std::string> names;
    engine::FieldKind<std::vector<std::string>>::Load(node, names, loading);
    if (names.size() != 4) return loading.Fault("expected a text style and its default, pressed and inactive colour");
    engine::FieldKind<engine::Ref<UITextStyle>>::Load(node.Items()[0], m_textStyle, loading);
    if (!m_textStyle) return;
    const auto indexOf = [&](const std::string& name) {
        const int index = m_textStyle->GetStyleIndex(name);
        if (index < 0) loading.Fault("the text style has no colour \"" + name + "\"");
        return index;
    };
    m_defaultColorIndex = indexOf(names[1]);
    m_pressedColorIndex = indexOf(names[2]);
    m_inactiveColorIndex = indexOf(names[3]);
}

void UIButtonStyleScanlines::Describe(engine::TypeBuilder<UIButtonStyleScanlines>& type) {
    type.Record("UIButtonStyleScanlines");
    type.Field("m_scanlineMat", &UIButtonStyleScanlines::m_scanlineMat);
    type.Field("m_scanlineScrollRate", &UIButtonStyleScanlines::m_scanlineScrollRate);
    type.Field("m_scanlineScale", &UIButtonStyleScanlines::m_scanlineScale);
    type.Field("m_pulseScrollRate", &UIButtonStyleScanlines::m_pulseScrollRate);
    type.Field("m_pulseScale", &UIButtonStyleScanlines::m_pulseScale);
}

void UIButtonStyle_Cor_New::Describe(engine::TypeBuilder<UIButtonStyle_Cor_New>& type) {
    type.Class<engine::Asset>("UIButtonStyle_Cor_New");
    type.Field("m_UIButtonTextStyle", &UIButtonStyle_Cor_New::m_UIButtonTextStyle);
    type.Field("m_defaultAppearance", &UIButtonStyle_Cor_New::m_defaultAppearance);
    type.Field("m_pressedAppearance", &UIButtonStyle_Cor_New::m_pressedAppearance);
    type.Field("m_inactiveAppearance", &UIButtonStyle_Cor_New::m_inactiveAppearance);
    type.Field("m_buttonWidth", &UIButtonStyle_Cor_New::m_buttonWidth);
    type.Field("m_buttonHeight", &UIButtonStyle_Cor_New::m_buttonHeight);
    type.Field("m_scanlineData", &UIButtonStyle_Cor_New::m_scanlineData);
}

const ButtonVisualStateStyle_Cor_New& UIButtonStyle_Cor_New::GetStateStyle(ButtonVisualState_New state) const {
    if (state == ButtonVisualState_New::Pressed) return m_pressedAppearance;
    return state == ButtonVisualState_New::Inactive ? m_inactiveAppearance : m_defaultAppearance;
}

int UIButtonStyle_Cor_New::GetTextColor(ButtonVisualState_New state) const {
    switch (state) {
        case ButtonVisualState_New::Default:
            return m_UIButtonTextStyle.m_defaultColorIndex;
        case ButtonVisualState_New::Pressed:
            return m_UIButtonTextStyle.m_pressedColorIndex;
        case ButtonVisualState_New::Inactive:
            return m_UIButtonTextStyle.m_inactiveColorIndex;
    }
    return -1;
}
