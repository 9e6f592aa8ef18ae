#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/objects/object.h"
#include "game/core/messages/screen_messages.h"

class UIDialog;
template <class InstanceType = void>
class DialogDefinition_Base;

// How a dialog was answered: a button's id, "" for a tap that dismissed it, none for its close control or a reload.
using DialogChoice = std::optional<std::string>;
using DialogResultCallback = std::function<void(const DialogChoice& choice)>;

// One occurrence of a dialog, from the queue to its answer. Always held by a shared pointer, and never used twice.
template <>
class DialogInstance<> : public std::enable_shared_from_this<DialogInstance<>> {
public:
    explicit DialogInstance(DialogResultCallback callback) : m_callback(std::move(callback)) {}
    virtual ~DialogInstance() = default;

    virtual const DialogDefinition_Base<>* BaseDefinition() const = 0;  // may be none
    std::string DialogObjectName() const;

    bool IsVisible() const;  // it is the current one
    bool IsCompleted() const { return m_completed; }
    void CloseNow(const DialogChoice& choice = std::nullopt);  // shown or still queued; a second time does nothing

    UIDialog* BoundDialogUI() const { return m_boundDialogUI.Get(); }  // while it is shown
    void BindToUIDialog(UIDialog& panel);
    void UnbindFromUIDialog() { m_boundDialogUI = nullptr; }

protected:
    // Sound and mixer snapshot of the definition. Overrides call them first.
    virtual void OnShow();
    virtual void OnClose();

private:
    friend class UIDialogManager;

    DialogResultCallback m_callback;
    engine::Ref<UIDialog> m_boundDialogUI;
    bool m_completed = false;
    std::optional<std::string> m_previousAudioSnapshot;  // to go back to
};

// The instance of one kind, which keeps its own copy of the definition:
//
//     using DialogInstance_Info = DialogInstance<class UIDialog_Info, class DialogDefinition_Info>;
template <class UIType, class DataType>
class DialogInstance : public DialogInstance<> {
public:
    using DefinitionType = DataType;

    explicit DialogInstance(DialogResultCallback callback) : DialogInstance<>(std::move(callback)) {}
    DialogInstance(DialogResultCallback callback, const DataType& definition)
        : DialogInstance<>(std::move(callback)), m_definition(std::make_unique<DataType>(definition)) {}

    DataType* Definition() const { return m_definition.get(); }
    const DialogDefinition_Base<>* BaseDefinition() const override { return m_definition.get(); }
    UIType* BoundDialogUI() const { return dynamic_cast<UIType*>(DialogInstance<>::BoundDialogUI()); }

protected:
    std::unique_ptr<DataType> m_definition;
};
