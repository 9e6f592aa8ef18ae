#pragma once

#include <string>
#include <utility>

#include "game/social/model/guilds/guild.h"
#include "game/ui/dialogs/dialog_definition.h"
#include "game/ui/dialogs/dialog_instance.h"

// What opens something of guilds from elsewhere.

using DialogInstance_ConfigureGuild =
    DialogInstance<class UIDialog_ConfigureGuild, class DialogDefinition_ConfigureGuild>;

// Founds a guild, or edits the one that it is given.
class DialogDefinition_ConfigureGuild : public DialogDefinition_Base<DialogInstance_ConfigureGuild> {
public:
    explicit DialogDefinition_ConfigureGuild(GuildProfilePtr displayedGuild, engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(true, skin), DisplayedGuild(std::move(displayedGuild)) {}

    GuildProfilePtr DisplayedGuild;
};

using DialogInstance_JoinGuild = DialogInstance<class UIDialog_JoinGuild, class DialogDefinition_JoinGuild>;

// Shows a guild, which the player may join.
class DialogDefinition_JoinGuild : public DialogDefinition_Base<DialogInstance_JoinGuild> {
public:
    explicit DialogDefinition_JoinGuild(GuildProfilePtr displayedGuild, engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(true, skin), DisplayedGuild(std::move(displayedGuild)) {}

    GuildProfilePtr DisplayedGuild;
};

// For ScreenManager::Show("SocialScreen", ...): opens it on one of its tabs, "chat", "profile" or "chest".
struct SocialScreenPayload {
    std::string pageId;
};
