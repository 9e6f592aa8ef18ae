/*
 * Chooses the size record and font that a style uses for a character set, and looks up its
 * colours. Both getters first run SelectForLanguageIfNeeded, which hands the current language's
 * set to SelectCharSet; that picks the record and then loads the font. m_initialised ends this
 * once a font is there. The palette functions don't depend on the language: one turns a name into
 * an index, another an index into an entry.
 */
#include "game/ui/text/text_style.h"

#include <algorithm>
#include <iterator>

#include "game/core/text/font_settings.h"

void UITextStyleDef::Describe(engine::TypeBuilder<UITextStyleDef>& type) {
    type.Record("UITextStyleDef");
    ENGINE_FIELDS(m_fontSet, m_size, m_autoSize, m_minSize, m_maxSize, m_charSpacing, m_lineSpacing, m_paraSpacing);
}

void UITextStyleColor::Describe(engine::TypeBuilder<UITextStyleColor>& type) {
    type.Record("UITextStyleColor");
    ENGINE_FIELDS(m_name, m_col, m_useGradient, m_topLeft, m_topRight, m_bottomLeft, m_bottomRight);
}

// Reads the same node twice, once as the name and once as the colour.
void UITextStyleColor::LoadShort(const engine::ContentNode& node, engine::Loading& loading) {
    engine::FieldKind<std::string>::Load(node, m_name, loading);
    engine::FieldKind<engine::Color>::Load(node, m_col, loading);
}

void UITextStyle::Describe(engine::TypeBuilder<UITextStyle>& type) {
    type.Class<QM::TextStyle>("UITextStyle");
    ENGINE_FIELDS(m_useSmallCaps, m_useNewSettings, m_useBold, m_useItalics, m_underline, m_strikethrough,
                  m_forceLowercase, m_forceUppercase, m_outline, m_styleDefs, m_styleColors);
}

// --- Font and sizes

const UITextStyleDef* UITextStyle::GetActiveStyleDef() {
    SelectForLanguageIfNeeded();
    // The index is 0 even when there are no records, hence the check. The pointer leads into the
    // vector, so it holds only until records are added or removed.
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
    // A style without records keeps the font it had. A placeholder goes on, because its debug font
    // depends on no record.
    if (!IsPlaceholderObject && m_styleDefs.empty()) return;
    m_activeFontAsset = engine::Resources::Load<engine::FontAsset>(
        IsPlaceholderObject ? QM::TextStylesAndFontsManager::c_debugFontResourceName
                            : QM::FontSettings::Font::GetFontResourceName(m_fontName, m_fontVariant, charSet));
}

void UITextStyle::UpdateActiveStyleDef() {
    const auto found = std::ranges::find(m_styleDefs, m_activeFontSet, &UITextStyleDef::m_fontSet);
    // If the third record is the first to list the set, the index is 2; if none lists it, 0.
    m_activeStyleDef = IsPlaceholderObject || found == m_styleDefs.end() ? 0 : found - m_styleDefs.begin();
}

// --- The palette

int UITextStyle::GetStyleIndex(std::string_view name) const {
    // Of several entries with one name, the first wins.
    const auto found = std::ranges::find(m_styleColors, name, &UITextStyleColor::m_name);
    return found == m_styleColors.end() ? -1 : static_cast<int>(found - m_styleColors.begin());
}

const UITextStyleColor& UITextStyle::GetStyleColorObject(int index) const {
    // Static, because callers get a reference that must outlive this call. The -1 of a failed
    // search by name ends here too.
    static const UITextStyleColor white;
    return index >= 0 && index < std::ssize(m_styleColors) ? m_styleColors[index] : white;
}

std::vector<std::string> UITextStyle::GetStyleColorNames() const {
    // This extra name shifts the list by one: palette index 2 stands at position 3.
    std::vector<std::string> names{"<Ignore>"};
    for (const UITextStyleColor& color : m_styleColors) names.push_back(color.m_name);
    return names;
}
