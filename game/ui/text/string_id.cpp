/*
 * Puts the text found by block and id into a label, with the stored values filled in if there are
 * any. The setters store their value and then call RefreshTextFromStringID, the one place that
 * writes the label. It needs a label linked beforehand, and a disabled component writes only when
 * forced.
 */
#include "game/ui/text/string_id.h"

#include "engine/objects/scene.h"
#include "game/ui/text/label_format.h"

void UIStringID::Describe(engine::TypeBuilder<UIStringID>& type) {
    type.Class<QM::CachedComponent>("UIStringID");
    ENGINE_FIELDS(m_stringID, m_textBlock, m_doNotLocalize, m_textObject, m_values);
    for (const char* name : {"StringID", "m_stringID"})
        type.Member(name, &UIStringID::StringID, &UIStringID::SetStringID);
    type.Member("TextBlock", &UIStringID::TextBlock, &UIStringID::SetTextBlock);
    type.Member("Value1", &UIStringID::Value1, &UIStringID::SetValue1);
    type.Member("Value2", &UIStringID::Value2, &UIStringID::SetValue2);
}

void UIStringID::RefreshAll() {
    for (UIStringID* label : engine::Scenes::FindAll<UIStringID>()) label->RefreshTextFromStringID(false);
}

void UIStringID::OnCreated() {
    LinkToTextObject();
    RefreshTextFromStringID(false);
}

void UIStringID::SetStringID(std::string stringID) {
    m_stringID = std::move(stringID);
    RefreshTextFromStringID(false);
}

void UIStringID::SetTextBlock(std::string textBlock) {
    m_textBlock = std::move(textBlock);
    RefreshTextFromStringID(false);
}

void UIStringID::SetValueAt(std::size_t index, std::string value) {
    // An equal value leaves the label alone. A first empty one still counts: it grows the list,
    // and from then on the text goes through formatting.
    if (index < m_values.size() && m_values[index] == value) return;
    // Setting Value2 first makes two entries, so "{0}" has an empty string to take instead of no
    // argument.
    if (index >= m_values.size()) m_values.resize(index + 1);
    m_values[index] = std::move(value);
    RefreshTextFromStringID(true);
}

bool UIStringID::LinkToTextObject() {
    if (!m_textObject) m_textObject = GetComponent<engine::TextLabel>();
    return static_cast<bool>(m_textObject);
}

void UIStringID::RefreshTextFromStringID(bool force) {
    if ((!Enabled() && !force) || !m_textObject) return;
    const std::string text = m_doNotLocalize ? m_stringID : QM::Text::Get(m_textBlock, m_stringID);
    // With no values the text skips formatting, so its placeholders reach the label as written.
    if (m_values.empty()) return m_textObject->SetText(text);
    const std::vector<QM::DataValue> arguments(m_values.begin(), m_values.end());
    m_textObject->SetText(FormatLabelWith(text, arguments));
}

bool UIStringID::EditorRefreshTextFromStringID() {
    // Doesn't count on OnCreated having linked the label already.
    if (!LinkToTextObject()) return false;
    RefreshTextFromStringID(false);
    return m_textObject->Text() != QM::Text::c_missing && m_textObject->Text() != QM::Text::c_missingBlock;
}
