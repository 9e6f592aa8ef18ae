#pragma once

#include "game/ui/dialogs/dialog_definition.h"
#include "game/ui/dialogs/dialog_instance.h"

using DialogInstance_CardRequestWeekendConstraint =
    DialogInstance<class UIDialog_CardRequestWeekendConstraint, class DialogDefinition_CardRequestWeekendConstraint>;

// Explains that an epic card can be asked for only at the weekend. Its panel belongs to the guilds.
class DialogDefinition_CardRequestWeekendConstraint
    : public DialogDefinition_Base<DialogInstance_CardRequestWeekendConstraint> {
public:
    explicit DialogDefinition_CardRequestWeekendConstraint(engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(true, skin) {}
};
