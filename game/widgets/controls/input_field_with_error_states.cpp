#include "game/widgets/controls/input_field_with_error_states.h"

#include "game/core/text/text.h"

void InputFieldWithErrorStates::Describe(engine::TypeBuilder<InputFieldWithErrorStates>& type) {
    type.Class<engine::Component>("InputFieldWithErrorStates");
    type.Field("m_inputField", &InputFieldWithErrorStates::m_inputField);
    type.Field("m_label", &InputFieldWithErrorStates::m_label);
    type.Field("m_labelColorDefault", &InputFieldWithErrorStates::m_labelColorDefault);
    type.Field("m_labelColorError", &InputFieldWithErrorStates::m_labelColorError);
    type.Field("m_inputBackground", &InputFieldWithErrorStates::m_inputBackground);
    type.Field("m_inputBackgroundValid", &InputFieldWithErrorStates::m_inputBackgroundValid);
    type.Field("m_inputBackgroundInvalid", &InputFieldWithErrorStates::m_inputBackgroundInvalid);
    type.Field("m_defaultLabelText", &InputFieldWithErrorStates::m_defaultLabelText);
    type.Field("m_emptyLabelText", &InputFieldWithErrorStates::m_emptyLabelText);
    type.Field("m_invalidLabelText", &InputFieldWithErrorStates::m_invalidLabelText);
    type.Field("m_profanityFilteredLabelText", &InputFieldWithErrorStates::m_profanityFilteredLabelText);
}

void InputFieldWithErrorStates::SetState(State state) {
    m_state = state;
    const std::string* const captions[] = {&m_defaultLabelText, &m_emptyLabelText, &m_invalidLabelText,
                                           &m_profanityFilteredLabelText};
    const bool isValid = state == State::Default;
    m_label->SetText(QM::Text::GetIfNotNullOrEmpty(*captions[static_cast<int>(state)]));
    m_label->SetColor(isValid ? m_labelColorDefault : m_labelColorError);
    m_inputBackground->SetSprite(isValid ? m_inputBackgroundValid : m_inputBackgroundInvalid);
}
