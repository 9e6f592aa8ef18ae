#pragma once

#include <optional>
#include <string>

#include "game/frontend/pages/carousel_screen.h"

// The page of guilds: how to find one, or the player's own with its tabs. Who opens it hands over a
// SocialScreenPayload.
class SocialScreen : public CorvaneCarouselScreen {
public:
    static void Describe(engine::TypeBuilder<SocialScreen>& type);

    static constexpr const char* c_defaultTabPageId = "chat";
    static constexpr const char* c_profileTabPageId = "profile";

    void ActivatePage(const std::string& pageId);  // a tab
    void RefreshCardDonationBlockTimer();          // until the player may ask for cards again

    // --- What its rows and buttons open
    static void ShowGuildMemberProfile(const std::string& playerId);
    static void ShowGuildConfigDialog();  // founds a guild, or edits the player's own
    void OnGuildRowClicked(const std::string& guildId);
    void OnGuildConfigClicked();
    void ShowPlayerFeed();
    void OnCreateCardDonationRequestClicked();
    void OnCreateCardDonationRequestClickedWhileDisabled();

    std::optional<NotificationDisplay> GetNotificationDisplay() const override;
};
