#pragma once

#include <string>

#include "game/social/model/guilds/guild.h"
#include "game/ui/text/data_binding.h"

// What templates bind to show a guild, and a player's place in one.

// A guild's profile: the player's own, or the one that it was given.
class GuildProfileView : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<GuildProfileView>& type);

    void Init(const std::string& guildId);  // empty: the player's own
    void Refresh();
};

class GuildView : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<GuildView>& type);

    void Init(SocialPlayerPtr player, GuildProfilePtr guildProfile);  // each may be none
};
