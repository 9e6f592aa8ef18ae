#pragma once

#include "game/meta/events/model/dialogs.h"
#include "game/ui/dialogs/dialog.h"

// Explains an event's rules, in its own look.
class UIDialog_EventRules : public UIDialogOf<DialogDefinition_EventRules> {
public:
    static void Describe(engine::TypeBuilder<UIDialog_EventRules>& type);

private:
    void Fill(const DialogDefinition_EventRules& rules) override;

    engine::Ref<GenericEventUIView> m_timedEventUIView;  // else that of its own object
};
