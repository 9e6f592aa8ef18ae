#pragma once

#include "game/ui/dialogs/dialog.h"

using DialogInstance_DailyLoginRewardsBonus =
    DialogInstance<class UIDialog_DailyLoginRewardsBonus, class DialogDefinition_DailyLoginRewardsBonus>;

// Explains what a streak multiplies the gifts by. All that it says stands in its template.
class DialogDefinition_DailyLoginRewardsBonus : public DialogDefinition_Base<DialogInstance_DailyLoginRewardsBonus> {
public:
    explicit DialogDefinition_DailyLoginRewardsBonus(bool preLocalised, engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(preLocalised, skin) {}
};

class UIDialog_DailyLoginRewardsBonus : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_DailyLoginRewardsBonus>& type) {
        type.Class<UIDialog>("UIDialog_DailyLoginRewardsBonus");
    }
};
