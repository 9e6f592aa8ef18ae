#include "game/ui/text/text_style.h"

#include <algorithm>
#include <iterator>

#include "game/core/text/font_settings.h"

void UITextStyleDef::Describe(engine::TypeBuilder<UITextStyleDef>& type) {
    type.Record("UITextStyleDef");
    type.Field("m_fontSet", &UITextStyleDef::m_fontSet);
    type.Field("m_size", &UITextStyleDef::m_size);
    type.Field("m_autoSize", &UITextStyleDef::m_autoSize);
    type.Field("m_minSize", &UITextStyleDef::m_minSize);
    type.Field("m_maxSize", &UITextStyleDef::m_maxSize);
    type.Field("m_charSpacing", &UITextStyleDef::m_charSpacing);
    type.Field("m_lineSpacing", &UITextStyleDef::m_lineSpacing);
    type.Field("m_paraSpacing", &UITextStyleDef::m_paraSpacing);
}

void UITextStyleColor::Describe(engine::TypeBuilder<UITextStyleColor>& type) {
    type.Record("UITextStyleColor");
    type.Field("m_name", &UITextStyleColor::m_name);
    type.Field("m_col", &UITextStyleColor::m_col);
    type.Field("m_useGradient", &UITextStyleColor::m_useGradient);
    type.Field("m_topLeft", &UITextStyleColor::m_topLeft);
    type.Field("m_topRight", &UITextStyleColor::m_topRight);
    type.Field("m_bottomLeft", &UITextStyleColor::m_bottomLeft);
    type.Field("m_bottomRight", &UITextStyleColor::m_bottomRight);
}

void UITextStyleColor::LoadShort(const engine::ContentNode& node, engine::Loading& loading) {
    engine::FieldKind<std::string>::Load(node, m_name, loading);
    engine::FieldKind<engine::Color>::Load(node, m_col, loading);
}

void UITextStyle::Describe(engine::TypeBuilder<UITextStyle>& type) {
    type.Class<QM::TextStyle>("UITextStyle");
    type.Field("m_useSmallCaps", &UITextStyle::m_useSmallCaps);
    type.Field("m_useNewSettings", &UITextStyle::m_useNewSettings);
    type.Field("m_useBold", &UITextStyle::m_useBold);
    type.Field("m_useItalics", &UITextStyle::m_useItalics);
    type.Field("m_underline", &UITextStyle::m_underline);
    type.Field("m_strikethrough", &UITextStyle::m_strikethrough);
    type.Field("m_forceLowercase", &UITextStyle::m_forceLowercase);
    type.Field("m_forceUppercase", &UITextStyle::m_forceUppercase);
    type.Field("m_outline", &UITextStyle::m_outline);
    type.Field("m_styleDefs", &UITextStyle::m_styleDefs);
    type.Field("m_styleColors", &UITextStyle::m_styleColors);
}

// --- Font and sizes

const UITextStyleDef* UITextStyle::GetActiveStyleDef() {
    SelectForLanguageIfNeeded();
    return m_activeStyleDef < m_styleDefs.size() ? &m_styleDefs[m_activeStyleDef] : nullptr;
}

engine::FontAsset* UITextStyle::GetActiveFontAsset() {
    SelectForLanguageIfNeeded();
    return m_activeFontAsset.Get();
}

void UITextStyle::SelectForLanguageIfNeeded() {
    if (m_initialised) return;
    const QM::LanguageInfo* const language = QM::Languages::GetCurrentLanguageInfo();
    SelectCharSet(language ? language->CharSet : QM::CharSet::Latin);
    m_initialised = static_cast<bool>(m_activeFontAsset);
}

void UITextStyle::SelectCharSet(QM::CharSet charSet) {
    m_activeFontSet = charSet;
    UpdateActiveStyleDef();
    if (!IsPlaceholderObject && m_styleDefs.empty()) return;
    m_activeFontAsset = engine::Resources::Load<engine::FontAsset>(
        IsPlaceholderObject ? QM::TextStylesAndFontsManager::c_debugFontResourceName
                            : QM::FontSettings::Font::GetFontResourceName(m_fontName, m_fontVariant, charSet));
}

void UITextStyle::UpdateActiveStyleDef() {
    const auto found = std::ranges::find(m_styleDefs, m_activeFontSet, &UITextStyleDef::m_fontSet);
    m_activeStyleDef = IsPlaceholderObject || found == m_styleDefs.end() ? 0 : found - m_styleDefs.begin();
}

// --- The palette

int UITextStyle::GetStyleIndex(std::string_view name) const {
    const auto found = std::ranges::find(m_styleColors, name, &UITextStyleColor::m_name);
    return found == m_styleColors.end() ? -1 : static_cast<int>(found - m_styleColors.begin());
}

const UITextStyleColor& UITextStyle::GetStyleColorObject(int index) const {
    static const UITextStyleColor white;
    return index >= 0 && index < std::ssize(m_styleColors) ? m_styleColors[index] : white;
}

std::vector<std::string> UITextStyle::GetStyleColorNames() const {
    std::vector<std::string> names{"<Ignore>"};
    for (const UITextStyleColor& color : m_styleColors) names.push_back(color.m_name);
    return names;
}
