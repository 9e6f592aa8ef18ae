#pragma once

#include <string>
#include <vector>

#include "game/ui/dialogs/dialog.h"
#include "game/ui/input/input_field.h"

// What may be typed as a name, within the server's limits. Before those have come, nothing.
class DisplayNameRules {
public:
    enum class DoubleSpaces { Allowed, Refused };

    // The character, or 0 to refuse it.
    static char32_t Filter(const std::string& text, int position, char32_t character, DoubleSpaces doubleSpaces);
    static bool IsInputLengthValid(std::string_view name);
    static bool IsWorthSending(const std::string& name);  // of a valid length, and not the present one
};

// Asks for a name, and stays until the server has taken it.
class UIDialog_RenamePlayer : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_RenamePlayer>& type);

    enum class PageState { Renaming, WaitingForServer, Closing };

    void OnSubmit(const std::string& text);
    void Confirm();
    void RefreshInputValidityIndicator(const std::string& text);

    void Setup(const DialogDefinition_Base<>& definition) override;
    void OnShow() override;
    void OnCloseClicked(CloseType /*closeType*/) override { UIDialog::OnCloseClicked(CloseType::CloseNow); }

private:
    void SetPageState(PageState state);
    void Send(const std::string& name);
    void SayWhyNot(const std::string& textId);
    void OnAnswer(bool accepted);
    void RefuseAfterEnter();
    void SayIfTooShort();

    engine::Ref<engine::TextInput> m_inputField;
    engine::Ref<InputFieldEventWrapper> m_inputFieldEventWrapper;
    engine::Ref<engine::SceneObject> m_renameGroup, m_waitingGroup;
    engine::Ref<engine::SceneObject> m_invalidInputIndicator;  // in spite of its name: shown for a valid length
    engine::Ref<engine::SceneObject> m_failureIndicator;       // the server's
    engine::Ref<engine::SceneObject> m_tooShortIndicator;
    std::vector<engine::Ref<engine::SceneObject>> m_closeDialogButtons;
};

// All that it does is in its template.
class UIDialog_ChangeName : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_ChangeName>& type) {
        type.Class<UIDialog>("UIDialog_ChangeName");
    }
};

// On a text field: the player's name, edited in place. One that is refused gives way to the present one.
class RenamePlayerInputField : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<RenamePlayerInputField>& type);

    void OnSubmit(const std::string& text);

    void OnCreated() override;
    void OnEnabled() override { Reset(); }

private:
    void Reset();

    engine::Ref<engine::TextLabel> m_placeholderText;
    engine::Ref<engine::TextInput> m_inputField;
    engine::Ref<InputFieldEventWrapper> m_inputFieldEventWrapper;
};

// On a label: tells how long a name may be. The field beside it then takes no name that the server must refuse as too
// long.
class DisplayNameHint : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<DisplayNameHint>& type);

    void OnEnabled() override;

private:
    engine::Ref<engine::TextInput> m_field;  // optional
};
