#pragma once

#include <string>
#include <vector>

#include "engine/canvas/sprite.h"
#include "game/core/messages/listening.h"
#include "game/social/model/guilds/guild.h"
#include "game/ui/text/data_binding.h"
#include "game/ui/text/wording.h"

// The placeholder for one who has no name yet.
Words ShownNameOf(const SocialPlayer& player);
// May be none.
engine::Sprite* SpriteOf(GuildRole role, const std::vector<engine::Ref<engine::Sprite>>& byRole);

// What templates bind to show a guild, and a player's place in one.

// A guild's profile: the player's own, or the one that it was given. It keeps what it showed when its guild is gone.
class GuildProfileView : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<GuildProfileView>& type);

    void Init(const std::string& guildId);  // empty: the player's own
    void Refresh();

    void OnEnabled() override;
    void OnDisabled() override { m_listening.Stop(); }
    void OnUpdate() override;

private:
    void OnGuildProfileUpdate(const std::string& /*guildId*/) { Refresh(); }
    void Read(const GuildProfile& profile);

    std::string m_guildId;
    GuildPtr m_guild;
    bool m_isCurrentGuild = true;
    int m_numMembers = 0;
    int m_numOnlineMembers = 0;

    std::string m_guildName, m_infoText, m_emblemConfig;
    std::string m_membersButtonLabelText;  // how many are there, and how many are online
    std::string m_guildPoints, m_guildLeaderName, m_guildMemberCount, m_numBattles, m_dateCreated, m_avgBattlePoints;
    float m_winRate = 0;
    QM::Listening m_listening;
};

class GuildView : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<GuildView>& type);

    void Init(SocialPlayerPtr player, GuildProfilePtr guildProfile);  // each may be none

private:
    std::string GuildDisplayName() const;
    std::string PlayerRoleInGuild() const;
    std::string GuildEmblemConfig() const;

    SocialPlayerPtr m_player;
    GuildProfilePtr m_guildProfile;
};
