#pragma once

#include <vector>

#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "game/core/messages/listening.h"
#include "game/social/model/guilds/guild_role.h"

// What only some roles of a guild see. Neither may lie on what it switches off, nor below that: it would sleep, too.

// Shows its object from one role on. "NoGuild": to everybody.
class GuildRoleObjectEnabler : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GuildRoleObjectEnabler>& type);

    void OnEnabled() override;
    void OnDisabled() override { m_listening.Stop(); }

private:
    void Refresh();
    void OnSocialPlayerUpdate(const std::string& playerId);
    void OnGuildMemberListUpdate(const std::string& guildId);

    GuildRole m_roleRequired = GuildRole::Member;
    engine::Ref<engine::SceneObject> m_objectToEnable;
    QM::Listening m_listening;
};

// The same for several objects, and never for a player without a guild. It looks each frame.
class DisableIfBelowGuildRank : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<DisableIfBelowGuildRank>& type);

    void OnUpdate() override;

private:
    std::vector<engine::Ref<engine::SceneObject>> m_objectsToDisable;
    GuildRole m_minimumRank = GuildRole::Member;
};
