#include "engine/canvas/text_label.h"

namespace engine {

const EnumTable& EnumTableOf(FontStyle) {
    static constexpr EnumMember members[] = {{"Normal", 0},     {"Bold", 1},          {"Italic", 2},
                                             {"Underline", 4},  {"LowerCase", 8},     {"UpperCase", 16},
                                             {"SmallCaps", 32}, {"Strikethrough", 64}};
    static constexpr EnumTable table{"FontStyle", members, true};
    return table;
}

void TextLabel::Describe(TypeBuilder<TextLabel>& type) {
    type.Class<Graphic>("TextLabel");
    type.Field("text", &TextLabel::m_text);
    type.Field("markup", &TextLabel::m_markup);
    type.Field("font", &TextLabel::m_font);
    type.Field("fontSize", &TextLabel::m_fontSize);
    type.Field("autoSize", &TextLabel::m_autoSize);
    type.Field("minFontSize", &TextLabel::m_minFontSize);
    type.Field("maxFontSize", &TextLabel::m_maxFontSize);
    type.Field("style", &TextLabel::m_style);
    type.Field("characterSpacing", &TextLabel::m_characterSpacing);
    type.Field("lineSpacing", &TextLabel::m_lineSpacing);
    type.Field("paragraphSpacing", &TextLabel::m_paragraphSpacing);
    type.Field("alignment", &TextLabel::m_alignment);
    type.Field("wrap", &TextLabel::m_wrap);
}

void TextLabel::SetText(std::string text) {
    if (text == m_text) return;
    m_text = std::move(text);
    MarkPropertiesChanged();
}

std::string TextLabel::EscapeMarkup(std::string_view text) {
    return std::string(text);
}

void TextLabel::MarkPropertiesChanged() {
    m_pendingChanges = true;
    MarkLayout();
    MarkVertices();
}

void TextLabel::LayOutNow() {}

int TextLabel::CharacterCount() const {
    return 0;
}

void TextLabel::SetMaxVisibleCharacters(int count) {
    m_maxVisibleCharacters = count;
}

Vec2 TextLabel::PreferredSize(float /*width*/) const {
    return {};
}

void TextLabel::CalculateHorizontalInputs() {}
void TextLabel::CalculateVerticalInputs() {}

void TextLabel::BuildMesh(VertexStream& /*stream*/) {}

}  // namespace engine
