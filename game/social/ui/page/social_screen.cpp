#include "game/social/ui/page/social_screen.h"

void SocialScreen::Describe(engine::TypeBuilder<SocialScreen>& type) {
    type.Class<CorvaneCarouselScreen>("SocialScreen");
}

// --- Not there yet

void SocialScreen::ActivatePage(const std::string& /*pageId*/) {}
void SocialScreen::RefreshCardDonationBlockTimer() {}
void SocialScreen::ShowGuildMemberProfile(const std::string& /*playerId*/) {}
void SocialScreen::ShowGuildConfigDialog() {}
void SocialScreen::OnGuildRowClicked(const std::string& /*guildId*/) {}
void SocialScreen::OnGuildConfigClicked() {}
void SocialScreen::ShowPlayerFeed() {}
void SocialScreen::OnCreateCardDonationRequestClicked() {}
void SocialScreen::OnCreateCardDonationRequestClickedWhileDisabled() {}

std::optional<SocialScreen::NotificationDisplay> SocialScreen::GetNotificationDisplay() const {
    return std::nullopt;
}
