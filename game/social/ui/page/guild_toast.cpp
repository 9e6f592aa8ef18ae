#include "game/social/ui/page/guild_toast.h"

#include <utility>

#include "game/social/model/guilds/guilds_provider.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/standard_dialogs/ask.h"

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
    if (!before || before->id == now.id) return;
    const Wording news = guild ? Wording("STR_NAVIGATION_GUILD_TOAST_JOINED", ShortName(now.name))
                               : Wording("STR_NAVIGATION_GUILD_TOAST_LEFT", ShortName(before->name));
    if (ScreenManager::Instance() && ScreenManager::Instance()->IsScreenActive<SocialScreen>()) {
        // The page shows a new guild by itself; but nobody would know why it suddenly shows others.
        const bool wasRemoved = !guild && !GuildsProvider::Instance()->IsLeaving();
        if (wasRemoved) {
            Ask({.title = "STR_SOCIAL_GUILDS_PERMISSIONS_NOGUILD", .body = news, .buttons = {Yes("STR_OK")}});
        }
        return;
    }
    m_news = news.ForLabel();
    RequestRefreshUI();
}

std::optional<std::string> GuildNotificationToast::DetermineMessageToShow() {
    if (m_news) return std::exchange(m_news, std::nullopt);
    return IsShown() ? std::optional<std::string>("") : std::nullopt;  // it stays as it is
}
