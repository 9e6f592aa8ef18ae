#include "game/social/ui/page/guild_row.h"

#include "game/audio/playback/audio_controller.h"
#include "game/core/text/text.h"
#include "game/online/providers/property_provider.h"
#include "game/widgets/parts.h"

void GuildRow::Describe(engine::TypeBuilder<GuildRow>& type) {
    type.Class<AbstractSocialRow>("GuildRow");
    ENGINE_FIELDS(m_socialScreen, m_clanName, m_memberCount, m_clanRank, m_emblem, m_privateIcon, m_audioOnClick);
    type.Operation("OnClicked", &GuildRow::OnClicked);
}

void GuildRow::Refresh(int /*rowIdx*/, const std::any& dataObject, engine::ScrollView* /*parentScrollView*/) {
    const GuildProfile& guild = *std::any_cast<const GuildProfilePtr&>(dataObject);
    const GuildConfigInfo* const rules = PropertyProvider::GuildConfigInfo();
    m_guildId = guild.GuildId();
    m_clanName->SetText(guild.GuildDisplayName());
    m_memberCount->SetText(
        QM::Text::GetFormatted("STR_SOCIAL_GUILDS_MEMBER_COUNT", guild.NumMembers(), rules ? rules->maxSize : 0));
    m_clanRank->SetText(QM::Format("{0:n0}", guild.GuildPoints()));
    m_emblem->Refresh(GuildEmblemInstance(guild.EmblemConfig()));
    ShowPart(m_privateIcon, guild.IsPrivate());
}

void GuildRow::OnClicked() {
    m_socialScreen->OnGuildRowClicked(m_guildId);
    AudioController::Play(m_audioOnClick);
}
