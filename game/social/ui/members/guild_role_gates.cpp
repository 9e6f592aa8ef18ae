#include "game/social/ui/members/guild_role_gates.h"

#include "game/online/session/game_server_backend.h"
#include "game/social/model/players/social_data_store.h"
#include "game/widgets/parts.h"

void GuildRoleObjectEnabler::Describe(engine::TypeBuilder<GuildRoleObjectEnabler>& type) {
    type.Class<engine::Component>("GuildRoleObjectEnabler");
    ENGINE_FIELDS(m_roleRequired, m_objectToEnable);
}

void GuildRoleObjectEnabler::OnEnabled() {
    m_listening.To(Messages::OnPlayerGuildStateChanged, this, &GuildRoleObjectEnabler::Refresh);
    m_listening.To(Messages::OnSocialPlayerUpdate, this, &GuildRoleObjectEnabler::OnSocialPlayerUpdate);
    m_listening.To(Messages::OnGuildMemberListUpdate, this, &GuildRoleObjectEnabler::OnGuildMemberListUpdate);
    Refresh();
}

void GuildRoleObjectEnabler::Refresh() {
    ShowPart(m_objectToEnable, SocialDataStore::Instance()->GetLocalPlayerGuildRole() >= m_roleRequired);
}

void GuildRoleObjectEnabler::OnSocialPlayerUpdate(const std::string& playerId) {
    if (playerId == GameServerBackend::Instance()->UserId()) Refresh();
}

void GuildRoleObjectEnabler::OnGuildMemberListUpdate(const std::string& guildId) {
    if (guildId == SocialDataStore::Instance()->CurrentGuildId()) Refresh();
}

void DisableIfBelowGuildRank::Describe(engine::TypeBuilder<DisableIfBelowGuildRank>& type) {
    type.Class<engine::Component>("DisableIfBelowGuildRank");
    ENGINE_FIELDS(m_objectsToDisable, m_minimumRank);
}

void DisableIfBelowGuildRank::OnUpdate() {
    const bool isAllowed = SocialDataStore::IsInstanceValid() && SocialDataStore::Instance()->LocalPlayerIsInGuild() &&
                           SocialDataStore::Instance()->GetLocalPlayerGuildRole() >= m_minimumRank;
    for (const engine::Ref<engine::SceneObject>& object : m_objectsToDisable) ShowPart(object, isAllowed);
}
