#include "game/social/ui/members/guild_views.h"

#include "game/core/text/text.h"
#include "game/online/providers/property_provider.h"
#include "game/player/model/player_data.h"
#include "game/social/model/players/social_data_store.h"

Words ShownNameOf(const SocialPlayer& player) {
    return Words(player.HasName() ? player.DisplayName() : PlayerData::PlaceholderDisplayName());
}

engine::Sprite* SpriteOf(GuildRole role, const std::vector<engine::Ref<engine::Sprite>>& byRole) {
    const auto place = static_cast<std::size_t>(role);  // NoGuild lies beyond all of them
    return place < byRole.size() ? byRole[place].Get() : nullptr;
}

// --- A guild

void GuildProfileView::Describe(engine::TypeBuilder<GuildProfileView>& type) {
    type.Class<DataBindingView>("GuildProfileView");
    type.Member("GuildName", &GuildProfileView::m_guildName);
    type.Member("InfoText", &GuildProfileView::m_infoText);
    type.Member("EmblemConfig", &GuildProfileView::m_emblemConfig);
    type.Member("MembersButtonLabelText", &GuildProfileView::m_membersButtonLabelText);
    type.Member("GuildPoints", &GuildProfileView::m_guildPoints);
    type.Member("GuildLeaderName", &GuildProfileView::m_guildLeaderName);
    type.Member("MemberCount", &GuildProfileView::m_guildMemberCount);
    type.Member("NumBattles", &GuildProfileView::m_numBattles);
    type.Member("DateCreated", &GuildProfileView::m_dateCreated);
    type.Member("WinRate", &GuildProfileView::m_winRate);
    type.Member("AverageBattlePoints", &GuildProfileView::m_avgBattlePoints);
}

void GuildProfileView::Init(const std::string& guildId) {
    m_guildId = guildId;
    Refresh();
}

void GuildProfileView::OnEnabled() {
    m_listening.To(Messages::OnGuildProfileUpdate, this, &GuildProfileView::OnGuildProfileUpdate);
    m_listening.To(Messages::OnPlayerGuildStateChanged, this, &GuildProfileView::Refresh);
    Refresh();
}

void GuildProfileView::Refresh() {
    const engine::Ref<SocialDataStore> store = SocialDataStore::Instance();
    m_isCurrentGuild = m_guildId.empty();
    m_guild = m_isCurrentGuild ? store->CurrentGuild() : store->GetGuild(m_guildId);
    if (m_guild) Read(*m_guild->Profile());
    RefreshBindings();
}

void GuildProfileView::Read(const GuildProfile& profile) {
    const GuildConfigInfo* const rules = PropertyProvider::GuildConfigInfo();
    m_guildName = profile.GuildDisplayName();
    m_infoText = profile.InfoText();
    m_emblemConfig = profile.EmblemConfig();
    m_guildPoints = QM::Format("{0:n0}", profile.GuildPoints());
    m_guildLeaderName = profile.LeaderDisplayName();
    m_guildMemberCount = QM::Format(rules ? "{0}/{1}" : "{0}", profile.NumMembers(), rules ? rules->maxSize : 0);
    m_numBattles = QM::Format("{0:n0}", profile.NumBattles());
    m_dateCreated = QM::DateTimeHelper::ToShortDate(profile.CreationDate());
    m_winRate = profile.WinRate();
    m_avgBattlePoints = QM::Format("{0:n0}", profile.RankPointsAvg());
}

void GuildProfileView::OnUpdate() {
    if (!m_guild) return;
    const int members = m_guild->MemberCount(), online = m_guild->GetNumOnlineMembers();
    if (members == m_numMembers && online == m_numOnlineMembers) return;
    m_numMembers = members;
    m_numOnlineMembers = online;
    // The members of other guilds aren't known.
    m_membersButtonLabelText = m_isCurrentGuild
                                   ? QM::Text::GetFormatted("STR_SOCIAL_MEMBERSONLINECOUNT", online, members)
                                   : "[NOT AVAILABLE!]";
    RefreshBindings();
}

// --- A player's place in one

void GuildView::Describe(engine::TypeBuilder<GuildView>& type) {
    type.Class<DataBindingView>("GuildView");
    type.Member("GuildDisplayName", &GuildView::GuildDisplayName);
    type.Member("PlayerRoleInGuild", &GuildView::PlayerRoleInGuild);
    type.Member("GuildEmblemConfig", &GuildView::GuildEmblemConfig);
}

void GuildView::Init(SocialPlayerPtr player, GuildProfilePtr guildProfile) {
    m_player = std::move(player);
    m_guildProfile = std::move(guildProfile);
    RefreshBindings();
}

std::string GuildView::GuildDisplayName() const {
    return m_guildProfile ? m_guildProfile->GuildDisplayName() : QM::Text::Get("STR_SOCIAL_GUILDS_NO_GUILD");
}

std::string GuildView::PlayerRoleInGuild() const {
    return m_player && m_player->Role() != GuildRole::NoGuild ? m_player->RoleLocalised() : std::string();
}

std::string GuildView::GuildEmblemConfig() const {
    return m_guildProfile ? m_guildProfile->EmblemConfig() : std::string();
}
