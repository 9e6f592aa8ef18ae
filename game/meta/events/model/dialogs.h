#pragma once

#include "game/ui/dialogs/dialog_definition.h"
#include "game/widgets/display/effects/generic_event_ui.h"

using DialogInstance_EventRules = DialogInstance<class UIDialog_EventRules, class DialogDefinition_EventRules>;

// Explains the rules of a timed event, in its own look.
class DialogDefinition_EventRules : public DialogDefinition_Base<DialogInstance_EventRules> {
public:
    explicit DialogDefinition_EventRules(GenericEventUIPtr eventUI, engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(true, skin), EventUI(std::move(eventUI)) {}

    GenericEventUIPtr EventUI;
};
