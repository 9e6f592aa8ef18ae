/*
 * Declares a hint's definition and the dialog that shows it, with nothing but a title and a body
 * to fill.
 */
#pragma once

#include <string>

#include "game/ui/dialogs/dialog.h"

using DialogInstance_Guidance = DialogInstance<class UIDialog_Guidance, class DialogDefinition_Guidance>;

// A hint without buttons.
class DialogDefinition_Guidance : public DialogDefinition_Base<DialogInstance_Guidance> {
public:
    // Title and body must be given, though an empty title is allowed for; the skin and the
    // background behaviour have defaults.
    DialogDefinition_Guidance(bool preLocalised, std::string title, std::string bodyText,
                              engine::Ref<UIStyle_Dialog> skin = {}, bool overrideBackgroundClosesDialog = false,
                              bool bgClosesDialog = true)
        : DialogDefinition_Base(preLocalised, skin, overrideBackgroundClosesDialog, bgClosesDialog),
          TitleStringID(std::move(title)),
          BodyStringID(std::move(bodyText)) {}

    std::string TitleStringID, BodyStringID;
};

class UIDialog_Guidance : public UIDialogOf<DialogDefinition_Guidance> {
public:
    static void Describe(engine::TypeBuilder<UIDialog_Guidance>& type);

private:
    // Takes the place of the Setup override that other dialogs have, so there is no check for
    // another kind of definition.
    void Fill(const DialogDefinition_Guidance& guidance) override;

    engine::Ref<UIText> m_title, m_body;
};
