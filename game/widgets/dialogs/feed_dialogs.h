/*
 * Defines the data with which two dialogs are opened, one for a player's feed and one for events.
 * Both tell the base that their texts are already localized.
 */
#pragma once

#include <string>
#include <utility>

#include "game/ui/dialogs/dialog_definition.h"
#include "game/ui/dialogs/dialog_instance.h"

// Dialogs that list what has happened or is going to. They have no panels yet.

using DialogInstance_PlayerFeed = DialogInstance<class UIDialog_PlayerFeed, class DialogDefinition_PlayerFeed>;

class DialogDefinition_PlayerFeed : public DialogDefinition_Base<DialogInstance_PlayerFeed> {
public:
    // The id is taken by value and moved in, so the definition owns it and the caller's string may
    // go.
    explicit DialogDefinition_PlayerFeed(std::string playerId, engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(true, skin), PlayerId(std::move(playerId)) {}

    std::string PlayerId;
};

using DialogInstance_EventsDebug = DialogInstance<class UIDialog_EventsDebug, class DialogDefinition_EventsDebug>;

class DialogDefinition_EventsDebug : public DialogDefinition_Base<DialogInstance_EventsDebug> {
public:
    DialogDefinition_EventsDebug() : DialogDefinition_Base(true) {}
};
