/*
 * Keeps a label in step with the length of a text field. OnStarted finds the label, subscribes to
 * the field's changes and shows the first count, and OnDestroyed ends the subscription.
 */
#include "game/ui/text/entry_length_label.h"

#include <algorithm>

#include "engine/text/utf8.h"
#include "game/ui/text/label_format.h"

void UITextEntryLengthLabel::Describe(engine::TypeBuilder<UITextEntryLengthLabel>& type) {
    type.Class<engine::Component>("UITextEntryLengthLabel");
    ENGINE_FIELDS(m_referencedInputField, m_lengthLabelFormat);
}

void UITextEntryLengthLabel::OnStarted() {
    if (!m_referencedInputField || m_referencedInputField->CharacterLimit() == 0) return sceneObject().SetActive(false);
    m_lengthLabel = GetComponent<UIText>();
    m_listener = m_referencedInputField->OnValueChanged().Add([this](const std::string& text) { ShowLengthOf(text); });
    // The event reports only changes, so the text already in the field is counted here.
    ShowLengthOf(m_referencedInputField->Text());
}

void UITextEntryLengthLabel::OnDestroyed() {
    // The listener holds a pointer to this component and must not outlive it.
    if (m_referencedInputField) m_referencedInputField->OnValueChanged().Remove(m_listener);
}

void UITextEntryLengthLabel::ShowLengthOf(const std::string& text) {
    if (!m_lengthLabel) return;
    const int limit = m_referencedInputField->CharacterLimit();
    // Counts characters rather than bytes, since one character can take several bytes in UTF-8.
    const int length = static_cast<int>(engine::CharactersOf(text).size());
    // The count shown never exceeds the limit: 12 characters with a limit of 10 show as 10.
    m_lengthLabel->SetText(FormatLabel(m_lengthLabelFormat, std::min(length, limit), limit));
}
