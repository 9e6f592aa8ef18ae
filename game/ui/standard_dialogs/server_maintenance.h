#pragma once

#include <string>

#include "game/ui/dialogs/dialog.h"

using DialogInstance_ServerMaintenance =
    DialogInstance<class UIDialog_ServerMaintenance, class DialogDefinition_ServerMaintenance>;

// The body is always an id, and its text gets the hours ("{0}") and minutes ("{1}") that are left. Without a button
// text only code closes it.
class DialogDefinition_ServerMaintenance : public DialogDefinition_Base<DialogInstance_ServerMaintenance> {
public:
    DialogDefinition_ServerMaintenance(bool preLocalised, std::string title, std::string bodyText,
                                       std::string buttonText, engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(preLocalised, skin),
          TitleStringID(std::move(title)),
          BodyStringID(std::move(bodyText)),
          ButtonStringID(std::move(buttonText)) {}

    std::string TitleStringID, BodyStringID, ButtonStringID;
};

class UIDialog_ServerMaintenance : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_ServerMaintenance>& type);

    void Setup(const DialogDefinition_Base<>& definition) override;  // interrupts a lesson of the tutorial
    void UpdateTimerString();
    void OpenWebsite();

    void OnUpdate() override { UpdateTimerString(); }

private:
    engine::Ref<UIText> m_title, m_body, m_buttonText;
    engine::Ref<engine::SceneObject> m_button;

    std::string m_bodyString;
};
