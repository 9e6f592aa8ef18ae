#include "engine/canvas/text_input.h"

namespace engine {

const EnumTable& EnumTableOf(ContentType) {
    static constexpr EnumMember members[] = {{"Standard", 0}, {"Autocorrected", 1}, {"Integer", 2},
                                             {"Decimal", 3},  {"Alphanumeric", 4},  {"Name", 5},
                                             {"Email", 6},    {"Password", 7},      {"Custom", 8}};
    static constexpr EnumTable table{"ContentType", members};
    return table;
}

const EnumTable& EnumTableOf(InputType) {
    static constexpr EnumMember members[] = {{"Standard", 0}, {"AutoCorrect", 1}, {"Password", 2}};
    static constexpr EnumTable table{"InputType", members};
    return table;
}

const EnumTable& EnumTableOf(LineType) {
    static constexpr EnumMember members[] = {{"SingleLine", 0}, {"MultiLineSubmit", 1}, {"MultiLineNewline", 2}};
    static constexpr EnumTable table{"LineType", members};
    return table;
}

void TextInput::Describe(TypeBuilder<TextInput>& type) {
    type.Class<Control>("TextInput");
    type.Field("text", &TextInput::m_text);
    type.Field("characterLimit", &TextInput::m_characterLimit);
    type.Field("contentType", &TextInput::m_contentType);
    type.Field("lineType", &TextInput::m_lineType);
    type.Field("hideMobileInput", &TextInput::m_hideMobileInput);
    type.Field("label", &TextInput::m_label);
    type.Field("placeholder", &TextInput::m_placeholder);
    type.Field("onValueChanged", &TextInput::m_onValueChanged);
    type.Field("onEndEdit", &TextInput::m_onEndEdit);
}

void TextInput::SetText(std::string text) {
    m_text = std::move(text);
}

void TextInput::SetCharacterLimit(int limit) {
    m_characterLimit = limit;
}

void TextInput::SetContentType(ContentType type) {
    m_contentType = type;
}

void TextInput::Activate() {}
void TextInput::Deactivate() {}
void TextInput::OnPointerClick(PointerEvent& /*event*/) {}
void TextInput::OnSelect(UiEvent& /*event*/) {}
void TextInput::OnDeselect(UiEvent& /*event*/) {}
void TextInput::OnUpdateSelected(UiEvent& /*event*/) {}
void TextInput::OnSubmit(UiEvent& /*event*/) {}
void TextInput::OnLateUpdate() {}
void TextInput::OnDisabled() {}

}  // namespace engine
