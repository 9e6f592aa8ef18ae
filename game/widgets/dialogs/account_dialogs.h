/*
 * Defines what a caller hands over to open each of these dialogs: at most a skin, and to the base
 * whether the texts are already localized. Each alias declares its panel and its definition by
 * name only. So the definition can derive from a base that names its own instance, and callers
 * need not include the panel.
 */
#pragma once

#include "game/ui/dialogs/dialog_definition.h"
#include "game/ui/dialogs/dialog_instance.h"

// Dialogs about the player's consent, name and device. Their panels belong to the features that open them.

using DialogInstance_GDPRConfirmation =
    DialogInstance<class UIDialog_GDPRConfirmation, class DialogDefinition_GDPRConfirmation>;

class DialogDefinition_GDPRConfirmation : public DialogDefinition_Base<DialogInstance_GDPRConfirmation> {
public:
    // The skin may be left out, and explicit keeps a bare skin from turning into a dialog
    // unnoticed. True stands for texts that need no lookup.
    explicit DialogDefinition_GDPRConfirmation(engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(true, skin) {}
};

using DialogInstance_PlayerProfile = DialogInstance<class UIDialog_PlayerProfile, class DialogDefinition_PlayerProfile>;

class DialogDefinition_PlayerProfile : public DialogDefinition_Base<DialogInstance_PlayerProfile> {
public:
    explicit DialogDefinition_PlayerProfile(engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(false, skin) {}
};

using DialogInstance_RenamePlayer = DialogInstance<class UIDialog_RenamePlayer, class DialogDefinition_RenamePlayer>;

class DialogDefinition_RenamePlayer : public DialogDefinition_Base<DialogInstance_RenamePlayer> {
public:
    explicit DialogDefinition_RenamePlayer(engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(false, skin) {}
    // Of the dialogs here this one alone overrides the answer; the others keep that of the base.
    bool EndsWithSession() const override { return true; }
};

using DialogInstance_CometNotifications =
    DialogInstance<class UIDialog_CometNotifications, class DialogDefinition_CometNotifications>;

// Asks whether the game may tell of chests that are ready.
class DialogDefinition_CometNotifications : public DialogDefinition_Base<DialogInstance_CometNotifications> {
public:
    // Takes no skin, so callers cannot choose one; the base falls back on its own default.
    DialogDefinition_CometNotifications() : DialogDefinition_Base(false) {}
};

using DialogInstance_CometNotifications_SettingsOS =
    DialogInstance<class UIDialog_CometNotifications_SettingsOS, class DialogDefinition_CometNotifications_SettingsOS>;

// Sends the player to the device's settings for that.
class DialogDefinition_CometNotifications_SettingsOS
    : public DialogDefinition_Base<DialogInstance_CometNotifications_SettingsOS> {
public:
    DialogDefinition_CometNotifications_SettingsOS() : DialogDefinition_Base(false) {}
};
