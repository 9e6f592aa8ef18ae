#include "game/social/ui/page/guild_toast.h"

#include <utility>

#include "game/ui/screens/screen_manager.h"
#include "game/ui/text/wording.h"

void GuildNotificationToast::Describe(engine::TypeBuilder<GuildNotificationToast>& type) {
    type.Class<AbstractNotificationToast<>>("GuildNotificationToast");
}

void GuildNotificationToast::OnEnabled() {
    AbstractNotificationToast::OnEnabled();
    m_listening.To(Messages::OnPlayerGuildStateChanged, this, &GuildNotificationToast::OnPlayerGuildStateChanged);
    OnPlayerGuildStateChanged();
}

void GuildNotificationToast::OnDisabled() {
    m_listening.Stop();
    AbstractNotificationToast::OnDisabled();
}

void GuildNotificationToast::OnPlayerGuildStateChanged() {
    const engine::Ref<SocialDataStore> store = SocialDataStore::Instance();
    if (store->PlayerGuildState() == PlayerGuildState::Unknown) return;
    const GuildPtr& guild = store->CurrentGuild();
    const KnownGuild now = guild ? KnownGuild{guild->GuildId(), guild->Profile()->GuildDisplayName()} : KnownGuild();
    const std::optional<KnownGuild> before = std::exchange(m_guild, now);
    const bool isSeen = ScreenManager::Instance() && ScreenManager::Instance()->IsScreenActive<SocialScreen>();
    if (!before || before->id == now.id || isSeen) return;
    m_news = (guild ? Wording("STR_NAVIGATION_GUILD_TOAST_JOINED", Words(now.name))
                    : Wording("STR_NAVIGATION_GUILD_TOAST_LEFT", Words(before->name)))
                 .ForLabel();
    RequestRefreshUI();
}

std::optional<std::string> GuildNotificationToast::DetermineMessageToShow() {
    if (m_news) return std::exchange(m_news, std::nullopt);
    return IsShown() ? std::optional<std::string>("") : std::nullopt;  // it stays as it is
}
