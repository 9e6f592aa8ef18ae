/*
 * Declares the one-button notice: a definition that code can build or an asset can hold, and the
 * dialog that shows it.
 */
#pragma once

#include <string>

#include "game/ui/dialogs/dialog.h"

using DialogInstance_Info = DialogInstance<class UIDialog_Info, class DialogDefinition_Info>;

// A notice with one button ("button0"), and maybe a picture.
class DialogDefinition_Info : public DialogDefinition_Base<DialogInstance_Info> {
public:
    static void Describe(engine::TypeBuilder<DialogDefinition_Info>& type);

    // Leaves all texts and the picture empty, for a definition whose fields are set afterwards.
    DialogDefinition_Info() = default;
    DialogDefinition_Info(bool preLocalised, std::string title, std::string bodyText, std::string buttonText,
                          std::string subtitle = {}, engine::Ref<engine::Sprite> sprite = {},
                          engine::Ref<UIStyle_Dialog> skin = {}, bool overrideBackgroundClosesDialog = false,
                          bool bgClosesDialog = true);

    // An empty ButtonStringID does not remove the button: Setup then writes "#OK#" on it. Title
    // and subtitle may be empty, too.
    std::string TitleStringID, BodyStringID, SubtitleStringID, ButtonStringID;
    engine::Ref<engine::Sprite> Sprite;
};

class DialogDefinitionAsset_Info : public DialogDefinitionAsset<DialogDefinition_Info> {
public:
    static void Describe(engine::TypeBuilder<DialogDefinitionAsset_Info>& type);
};

class UIDialog_Info : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_Info>& type);

    // Accepts any definition, but fills its own labels only from a DialogDefinition_Info.
    void Setup(const DialogDefinition_Base<>& definition) override;

private:
    engine::Ref<UIText> m_title, m_subtitle, m_body, m_button1Text;
    // The button as a whole; its label is m_button1Text, and Setup hands over both together.
    engine::Ref<engine::SceneObject> m_button1;
    engine::Ref<engine::Image> m_image;
};
