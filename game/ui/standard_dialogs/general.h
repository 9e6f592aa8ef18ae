/*
 * Declares the general dialog in its parts: the definition holds what to show, the asset wraps a
 * definition as content, the instance joins a definition with the callback for its result, and the
 * dialog class puts the values on screen.
 */
#pragma once

#include <string>

#include "game/ui/dialogs/dialog.h"

// Needed ahead of their definitions, because the instance names both as template arguments, while
// the definition's base class names the instance.
class DialogDefinition_General;
class UIDialog_General;

// A class of its own and not an alias, as for the other standard dialogs, because it can also
// start from an asset's name.
class DialogInstance_General : public DialogInstance<UIDialog_General, DialogDefinition_General> {
public:
    DialogInstance_General(DialogResultCallback callback, const DialogDefinition_General& definition);
    // With the definition of the loaded asset of that name, if there is one.
    DialogInstance_General(DialogResultCallback callback, const std::string& definitionId);
};

// A question or a notice, with up to two buttons ("button0", "button1") and a picture on each side.
class DialogDefinition_General : public DialogDefinition_Base<DialogInstance_General> {
public:
    static void Describe(engine::TypeBuilder<DialogDefinition_General>& type);

    // Leaves the texts and pictures empty. Shown like this, the dialog would still get an "#OK#"
    // button from Setup.
    DialogDefinition_General() = default;
    DialogDefinition_General(bool preLocalised, std::string title, std::string subtitle, std::string body,
                             std::string button1text, std::string button2text, bool showDismissButton);
    DialogDefinition_General(engine::Ref<UIStyle_Dialog> skin, bool preLocalised, std::string title,
                             std::string subtitle, std::string bodytext, std::string button1text,
                             std::string button2text, engine::Ref<engine::Sprite> left,
                             engine::Ref<engine::Sprite> right, engine::Ref<engine::Sprite> top,
                             engine::Ref<engine::Sprite> bottom, bool overrideBackgroundClosesDialog,
                             bool bgClosesDialog, bool showDismissButton);

    std::string Title, Subtitle, BodyText;
    engine::Ref<engine::Sprite> Sprite_left, Sprite_right, Sprite_top, Sprite_bottom;
    std::string Button1Text, Button2Text;
    // Counts as a way out: when true, a dialog without button texts gets no "#OK#" button.
    bool ShowDismissButton = false;
};

class DialogDefinitionAsset_General : public DialogDefinitionAsset<DialogDefinition_General> {
public:
    static void Describe(engine::TypeBuilder<DialogDefinitionAsset_General>& type);
};

class UIDialog_General : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_General>& type);

    void Setup(const DialogDefinition_Base<>& definition) override;

private:
    engine::Ref<UIText> m_title, m_subtitle, m_body;
    // The buttons themselves, apart from their labels, so that a whole button can be shown or
    // hidden. The dismiss button has no label here.
    engine::Ref<engine::SceneObject> m_button1, m_button2, m_dismissButton;
    engine::Ref<UIText> m_button1Text, m_button2Text;
    engine::Ref<engine::Image> m_image_left, m_image_right, m_image_top, m_image_bottom;
};
