/*
 * Shows the state of an input field through its label's text and colour and its background.
 * SetState is the one place that changes them, and it sets all three together.
 */
#include "game/widgets/controls/input_field_with_error_states.h"

#include "game/core/text/text.h"

void InputFieldWithErrorStates::Describe(engine::TypeBuilder<InputFieldWithErrorStates>& type) {
    type.Class<engine::Component>("InputFieldWithErrorStates");
    ENGINE_FIELDS(m_inputField, m_label, m_labelColorDefault, m_labelColorError, m_inputBackground,
                  m_inputBackgroundValid, m_inputBackgroundInvalid, m_defaultLabelText, m_emptyLabelText,
                  m_invalidLabelText, m_profanityFilteredLabelText);
}

void InputFieldWithErrorStates::SetState(State state) {
    m_state = state;
    // Indexed by the number of the state, so the order must match that of State, and a new state
    // needs a caption here.
    const std::string* const captions[] = {&m_defaultLabelText, &m_emptyLabelText, &m_invalidLabelText,
                                           &m_profanityFilteredLabelText};
    // All states but Default share the error look; only the caption tells them apart.
    const bool isValid = state == State::Default;
    m_label->SetText(QM::Text::GetIfNotNullOrEmpty(*captions[static_cast<int>(state)]));
    m_label->SetColor(isValid ? m_labelColorDefault : m_labelColorError);
    m_inputBackground->SetSprite(isValid ? m_inputBackgroundValid : m_inputBackgroundInvalid);
}
