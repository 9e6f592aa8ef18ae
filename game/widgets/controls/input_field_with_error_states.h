#pragma once

#include <string>

#include "engine/base/math.h"
#include "engine/canvas/image.h"
#include "engine/canvas/sprite.h"
#include "engine/canvas/text_input.h"
#include "engine/objects/component.h"
#include "engine/types/type_info.h"
#include "game/ui/text/ui_text.h"

// A form's field with a caption and a ground that tell what is wrong with the entry.
class InputFieldWithErrorStates : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<InputFieldWithErrorStates>& type);

    enum class State { Default, Missing, Invalid, ProfanityFiltered };

    void SetState(State state);
    engine::TextInput* InputField() const { return m_inputField.Get(); }

    void OnCreated() override { SetState(m_state); }

private:
    engine::Ref<engine::TextInput> m_inputField;
    engine::Ref<UIText> m_label;
    engine::Color m_labelColorDefault, m_labelColorError;
    engine::Ref<engine::Image> m_inputBackground;
    engine::Ref<engine::Sprite> m_inputBackgroundValid, m_inputBackgroundInvalid;
    std::string m_defaultLabelText, m_emptyLabelText, m_invalidLabelText, m_profanityFilteredLabelText;

    State m_state = State::Default;
};
