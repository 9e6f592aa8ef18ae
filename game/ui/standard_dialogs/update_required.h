/*
 * Declares a notice with a title and a body, together with the component that displays it and can
 * open the store page.
 */
#pragma once

#include <string>

#include "game/ui/dialogs/dialog.h"

using DialogInstance_UpdateRequired =
    DialogInstance<class UIDialog_UpdateRequired, class DialogDefinition_UpdateRequired>;

// This version can't play any more. Nothing closes it; its button leads to the store.
class DialogDefinition_UpdateRequired : public DialogDefinition_Base<DialogInstance_UpdateRequired> {
public:
    // Both texts are taken by value and moved into the fields. The skin may be left out, and the
    // base then receives an empty reference.
    DialogDefinition_UpdateRequired(bool preLocalised, std::string title, std::string bodyText,
                                    engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(preLocalised, skin),
          TitleStringID(std::move(title)),
          BodyStringID(std::move(bodyText)) {}

    std::string TitleStringID, BodyStringID;
};

class UIDialog_UpdateRequired : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_UpdateRequired>& type);

    // Reads the two texts only if the definition is a DialogDefinition_UpdateRequired.
    void Setup(const DialogDefinition_Base<>& definition) override;
    void OpenStorePage();

private:
    engine::Ref<UIText> m_title, m_body;
};
