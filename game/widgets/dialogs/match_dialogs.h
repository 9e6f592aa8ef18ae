/*
 * Carries the data for two dialogs around a match from the caller to their panels. The definitions
 * only store what they are given and check none of it.
 */
#pragma once

#include <string>
#include <utility>

#include "game/ui/dialogs/dialog_definition.h"
#include "game/ui/dialogs/dialog_instance.h"

// Dialogs before and after a match. Their panels belong to the features that open them.

using DialogInstance_ChangeTier = DialogInstance<class UIDialog_ChangeTier, class DialogDefinition_ChangeTier>;

class DialogDefinition_ChangeTier : public DialogDefinition_Base<DialogInstance_ChangeTier> {
public:
    // The new tier comes first. Both are plain numbers, so swapped arguments would compile and
    // turn a rise into a fall.
    DialogDefinition_ChangeTier(int newTier, int previousTier, engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(false, skin), NewTier(newTier), PreviousTier(previousTier) {}

    int NewTier, PreviousTier;
};

using DialogInstance_PrivateMatchmaker =
    DialogInstance<class UIDialog_PrivateMatchmaker, class DialogDefinition_PrivateMatchmaker>;

// An invitation to an unranked match, sent or received.
class DialogDefinition_PrivateMatchmaker : public DialogDefinition_Base<DialogInstance_PrivateMatchmaker> {
public:
    enum class Context { Sender, Recipient };

    // The context has no default, so each caller must say which side of the invitation the dialog
    // is for.
    DialogDefinition_PrivateMatchmaker(std::string targetPlayerId, Context context,
                                       engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(true, skin), TargetPlayerId(std::move(targetPlayerId)), DialogContext(context) {}

    std::string TargetPlayerId;
    Context DialogContext;
};
