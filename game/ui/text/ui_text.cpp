/*
 * Copies font, spacing, size, font flags, outline and colour from a style onto a label. All of it
 * goes through ApplyStyle: creation and LazyInitFontStyle call it unforced, the setters forced. It
 * keeps the record applied last in m_currentStyleDef, and an unforced call that finds the same
 * record and font changes nothing.
 */
#include "game/ui/text/ui_text.h"

#include "game/core/utilities/extension_methods.h"

void UIText::Describe(engine::TypeBuilder<UIText>& type) {
    type.Class<engine::TextLabel>("UIText");
    ENGINE_FIELDS(m_textStyle, m_useStyleSize, m_styleColorIdx);
    // Both names lead to one setter, so a write by either restyles the label.
    for (const char* name : {"textStyle", "m_textStyle"}) type.Member(name, &UIText::textStyle, &UIText::SetTextStyle);
    for (const char* name : {"useStyleScale", "m_useStyleSize"}) {
        type.Member(name, &UIText::useStyleScale, &UIText::SetUseStyleScale);
    }
    for (const char* name : {"styleColorIndex", "m_styleColorIdx"}) {
        type.Member(name, &UIText::styleColorIndex, &UIText::SetStyleColorIndex);
    }
}

void UIText::OnCreated() {
    // Comes before the base class's own start, so that this already finds the style's font in
    // place.
    ApplyStyle(false);
    TextLabel::OnCreated();
}

void UIText::LazyInitFontStyle() {
    if (!m_currentStyleDef) ApplyStyle(false);
}

void UIText::ApplyStyle(bool force) {
    if (!m_textStyle || m_textStyle->IsPlaceholderObject) return;
    UITextStyle& style = *m_textStyle;
    const UITextStyleDef* const def = style.GetActiveStyleDef();
    // One record may serve several character sets, each with a font of its own.
    if (!force && def == m_currentStyleDef && (!def || Font() == style.GetActiveFontAsset())) return;
    // Noted even when there is none: the label then keeps its looks, and a record that turns up
    // later counts as a change.
    m_currentStyleDef = def;
    if (!def) return;

    SetFont(style.GetActiveFontAsset());
    SetCharacterSpacing(def->m_charSpacing);
    SetLineSpacing(def->m_lineSpacing);
    SetParagraphSpacing(def->m_paraSpacing);
    if (m_useStyleSize) ApplySize(*def);
    ApplyFontStyle(style);
    SetOutline(style.m_outline);
    // An index past the palette's end gives the default entry, not the label's own colour.
    if (m_styleColorIdx >= 0) ApplyColor(style.GetStyleColorObject(m_styleColorIdx));
}

void UIText::ApplySize(const UITextStyleDef& def) {
    // Has to be read before SetAutoSize below changes the answer.
    const bool hasOwnBounds = IsAutoSized() && MaxFontSize() > 0 && MinFontSize() > 0;
    // A record with both bounds at 0 has none to give. An auto-sized label with bounds 12 and 40
    // keeps them, while a fixed one goes on and gets the record's size, such as 30.
    if (hasOwnBounds && def.m_maxSize == 0 && def.m_minSize == 0) return;
    // With size and upper bound both 0 the record says nothing about size.
    if (def.m_size == 0 && def.m_maxSize == 0) return;
    SetAutoSize(def.m_autoSize);
    if (!def.m_autoSize) return SetFontSize(def.m_size);
    SetMinFontSize(def.m_minSize);
    SetMaxFontSize(def.m_maxSize);
}

void UIText::ApplyFontStyle(const UITextStyle& style) {
    using engine::FontStyle;
    // Starts from the label's present flags each time, so every call changes one flag and keeps
    // the results of those before it.
    const auto set = [this](FontStyle flag, bool on) { SetStyle(QM::ExtensionMethods::SetFlag(Style(), flag, on)); };
    set(FontStyle::SmallCaps, style.m_useSmallCaps);
    if (!style.m_useNewSettings) return;
    set(FontStyle::Bold, style.m_useBold);
    set(FontStyle::Italic, style.m_useItalics);
    set(FontStyle::Underline, style.m_underline);
    set(FontStyle::Strikethrough, style.m_strikethrough);
    set(FontStyle::LowerCase, style.m_forceLowercase);
    set(FontStyle::UpperCase, style.m_forceUppercase);
}

void UIText::ApplyColor(const UITextStyleColor& color) {
    SetColor(color.m_col);
    SetHasGradient(color.m_useGradient);
    // Without a gradient the label's earlier corner colours aren't touched.
    if (color.m_useGradient) SetGradient({color.m_topLeft, color.m_topRight, color.m_bottomLeft, color.m_bottomRight});
}
