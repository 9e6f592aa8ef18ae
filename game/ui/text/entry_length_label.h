#pragma once

#include <string>

#include "engine/canvas/text_input.h"
#include "game/ui/text/ui_text.h"

// Shows how many characters a field holds, and how many it may. Hides its object for a field without a limit.
class UITextEntryLengthLabel : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UITextEntryLengthLabel>& type);

    void OnStarted() override;
    void OnDestroyed() override;

private:
    void ShowLengthOf(const std::string& text);

    engine::Ref<engine::TextInput> m_referencedInputField;
    std::string m_lengthLabelFormat = "{0} / {1}";

    engine::Ref<UIText> m_lengthLabel;
    engine::Event<std::string>::Token m_listener = 0;
};
