/*
 * Lets a text field be edited through the on-screen keyboard where there is one, and reports the
 * result as submit or cancel. With a keyboard, a click opens it and OnLateUpdate copies its text
 * into the field until it closes; without one, the field edits itself and its end of editing is
 * passed on as submit.
 */
#include "game/ui/input/input_field.h"

#include "game/ui/overlays/screen_blocker.h"

void InputFieldEx::Describe(engine::TypeBuilder<InputFieldEx>& type) {
    type.Class<engine::TextInput>("InputFieldEx");
}

void InputFieldEventWrapper::Describe(engine::TypeBuilder<InputFieldEventWrapper>& type) {
    type.Class<engine::Component>("InputFieldEventWrapper");
    ENGINE_FIELDS(m_onSubmit, m_onCancel, m_inputField);
    type.Operation("BeginEditing", &InputFieldEventWrapper::BeginEditing);
}

void InputFieldEventWrapper::OnCreated() {
    if (!m_inputField) m_inputField = GetComponent<engine::TextInput>();
    const bool hasKeyboard = engine::OnScreenKeyboard::IsSupported();
    // Either the wrapper or the field is enabled, never both, so a click isn't answered twice.
    SetEnabled(hasKeyboard);
    if (!m_inputField) return;
    m_inputField->SetEnabled(!hasKeyboard);
    if (hasKeyboard) return;
    // Holds a reference instead of a bare pointer, because the field may outlive the wrapper.
    m_inputField->OnEndEdit().Add([wrapper = engine::Ref<InputFieldEventWrapper>(this)](const std::string& text) {
        if (wrapper) wrapper->m_onSubmit.Raise(text);
    });
}

void InputFieldEventWrapper::OnPointerClick(engine::PointerEvent& event) {
    BeginEditing();
    event.Use();
}

void InputFieldEventWrapper::BeginEditing() {
    // A further click while the keyboard is open must not open a second one.
    if (m_keyboard || !m_inputField) return;
    engine::TextInput& field = *m_inputField;
    if (!engine::OnScreenKeyboard::IsSupported()) return field.Activate();

    if (const auto blocker = UITouchKeyboardBlocker::Instance()) blocker->ShowWithAutoHide();
    engine::OnScreenKeyboard::SetHidesInput(field.HidesMobileInput());
    m_keyboard = engine::OnScreenKeyboard::Open(
        field.Text(), {.type = field.GetKeyboardType(),
                       .autocorrection = field.GetInputType() == engine::InputType::AutoCorrect,
                       .multiline = field.IsMultiLine(),
                       .secure = field.GetInputType() == engine::InputType::Password});
    if (field.Placeholder()) field.Placeholder()->SetEnabled(false);
}

void InputFieldEventWrapper::OnLateUpdate() {
    using Status = engine::OnScreenKeyboard::Status;
    if (!m_keyboard || !m_inputField) return;
    const auto keyboard = m_keyboard;
    const Status status = keyboard->GetStatus();
    // With any other status, such as a cancel, the field keeps the text of the last visible frame.
    if (status == Status::Visible || status == Status::Done) {
        m_inputField->SetText(keyboard->Text());
        keyboard->SetText(m_inputField->Text());  // without what the field refused
    }
    if (status == Status::Visible) return;
    // Comes before the events, so that a listener can call BeginEditing again or disable this
    // object without meeting the old keyboard.
    EndEditing();
    return status == Status::Done ? m_onSubmit.Raise(m_inputField->Text()) : m_onCancel.Raise();
}

// A keyboard left open would keep the screen blocked.
void InputFieldEventWrapper::OnDisabled() {
    if (!m_keyboard) return;
    m_keyboard->Close(engine::OnScreenKeyboard::Status::Canceled);
    // Neither submit nor cancel is raised on this path.
    EndEditing();
}

void InputFieldEventWrapper::EndEditing() {
    m_keyboard = nullptr;
    // The placeholder was hidden for editing and returns only if the field is empty.
    if (m_inputField && m_inputField->Placeholder())
        m_inputField->Placeholder()->SetEnabled(m_inputField->Text().empty());
}
