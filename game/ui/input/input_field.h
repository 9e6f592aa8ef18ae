#pragma once

#include <memory>
#include <string>

#include "engine/canvas/text_input.h"

// A field that is edited after a click, but not when it is only selected.
class InputFieldEx : public engine::TextInput {
public:
    static void Describe(engine::TypeBuilder<InputFieldEx>& type);
    void OnSelect(engine::UiEvent& /*event*/) override {}
};

// Edits a field through the on-screen keyboard, and tells how that ended. Where there is no such keyboard the field is
// edited by itself, and every end is a submit.
class InputFieldEventWrapper : public engine::Component, public engine::PointerClickHandler {
public:
    static void Describe(engine::TypeBuilder<InputFieldEventWrapper>& type);

    void BeginEditing();  // nothing while it is being edited

    engine::TextInput* InputField() const { return m_inputField.Get(); }
    engine::OnScreenKeyboard* Keyboard() const { return m_keyboard.get(); }  // while it is open
    engine::Event<std::string>& OnSubmit() { return m_onSubmit; }
    engine::Event<>& OnCancel() { return m_onCancel; }

    void OnPointerClick(engine::PointerEvent& event) override;
    void OnCreated() override;
    void OnLateUpdate() override;
    void OnDisabled() override;

private:
    void EndEditing();

    engine::Event<std::string> m_onSubmit;
    engine::Event<> m_onCancel;
    engine::Ref<engine::TextInput> m_inputField;  // else the one on its object

    std::shared_ptr<engine::OnScreenKeyboard> m_keyboard;
};
