/*
 * Registers the fields of both families of button style with the engine and finds the look that
 * belongs to a state. Older styles can be found by name and answer with a pointer that may be
 * null; newer ones answer with a reference. The looks are members of the style asset, so a pointer
 * or reference to one is valid only as long as that asset is.
 */
#include "game/ui/input/buttons/button_style.h"

#include "game/core/utilities/reflection_helper.h"

// The argument only selects the overload. The numbers must match the order of the enumerators, so
// a state added to the enumeration needs its entry here.
const engine::EnumTable& EnumTableOf(ButtonVisualState) {
    static constexpr engine::EnumMember members[] = {{"Default", 0}, {"Pressed", 1}, {"Inactive", 2}, {"Prominent", 3}};
    static constexpr engine::EnumTable table{"ButtonVisualState", members};
    return table;
}

void ButtonVisualStateStyle_Cor::Describe(engine::TypeBuilder<ButtonVisualStateStyle_Cor>& type) {
    type.Record("ButtonVisualStateStyle_Cor");
    ENGINE_FIELDS(m_audioOnClick, m_defaultTint, m_pressedBackgroundTint, m_pressedForegroundTint, m_prominentGlintTint,
                  m_textColor, m_textOpacity);
}

void UIButtonStyle_Cor::Describe(engine::TypeBuilder<UIButtonStyle_Cor>& type) {
    type.Class<engine::Asset>("UIButtonStyle_Cor");
    ENGINE_FIELDS(m_defaultAppearance, m_inactiveAppearance, m_pressedAppearance, m_prominentAppearance,
                  m_defaultSprite, m_pressedBackgroundSprite, m_pressedForegroundSprite, m_prominentGlintSprite);
}

// For "primary" the first try is "Buttons/UIButtonStyle_primary". If that gives nothing, the
// styles in the folder are compared without regard to case, so one named "UIButtonStyle_Primary"
// is found; the first match wins.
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
    // Reached only by a value outside the enumeration, such as one cast from a number.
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
    ENGINE_FIELDS(m_backgroundSprite, m_backgroundColour, m_foregroundImageColour, m_buttonScale, m_audioOnClick,
                  m_showScanline);
}

void UIButtonStyleText::Describe(engine::TypeBuilder<UIButtonStyleText>& type) {
    type.Record("UIButtonStyleText");
    ENGINE_FIELDS(m_textStyle, m_defaultColorIndex, m_pressedColorIndex, m_inactiveColorIndex);
}

// Reads the short form, a list of four such as "Body", "White", "Grey", "Dim": the first loads the
// text style, the others become indices in its palette. Any other count is reported as a fault and
// leaves the fields as they were.
void UIButtonStyleText::LoadShort(const engine::ContentNode& node, engine::Loading& loading) {
    std::vector<std::string> names;
    engine::FieldKind<std::vector<std::string>>::Load(node, names, loading);
    if (names.size() != 4) return loading.Fault("expected a text style and its default, pressed and inactive colour");
    engine::FieldKind<engine::Ref<UITextStyle>>::Load(node.Items()[0], m_textStyle, loading);
    // Colour names can't be looked up without a style, so the indices keep their values, -1 unless
    // set before.
    if (!m_textStyle) return;
    const auto indexOf = [&](const std::string& name) {
        const int index = m_textStyle->GetStyleIndex(name);
        // The lookup goes on after a missing name, so one load reports every wrong colour. The
        // negative index is stored all the same.
        if (index < 0) loading.Fault("the text style has no colour \"" + name + "\"");
        return index;
    };
    m_defaultColorIndex = indexOf(names[1]);
    m_pressedColorIndex = indexOf(names[2]);
    m_inactiveColorIndex = indexOf(names[3]);
}

void UIButtonStyleScanlines::Describe(engine::TypeBuilder<UIButtonStyleScanlines>& type) {
    type.Record("UIButtonStyleScanlines");
    ENGINE_FIELDS(m_scanlineMat, m_scanlineScrollRate, m_scanlineScale, m_pulseScrollRate, m_pulseScale);
}

void UIButtonStyle_Cor_New::Describe(engine::TypeBuilder<UIButtonStyle_Cor_New>& type) {
    type.Class<engine::Asset>("UIButtonStyle_Cor_New");
    ENGINE_FIELDS(m_UIButtonTextStyle, m_defaultAppearance, m_pressedAppearance, m_inactiveAppearance, m_buttonWidth,
                  m_buttonHeight, m_scanlineData);
}

const ButtonVisualStateStyle_Cor_New& UIButtonStyle_Cor_New::GetStateStyle(ButtonVisualState_New state) const {
    if (state == ButtonVisualState_New::Pressed) return m_pressedAppearance;
    // Whatever is neither Pressed nor Inactive gets the default look, so callers have no null to
    // check for.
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
    // The same value as an index that was never set.
    return -1;
}
