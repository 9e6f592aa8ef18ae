#pragma once

#include <optional>
#include <string>

#include "game/core/messages/listening.h"
#include "game/frontend/pages/carousel_screen.h"
#include "game/social/model/players/social_data_store.h"
#include "game/widgets/currency/timers/front_end_timer.h"
#include "game/widgets/navigation/tabs/tab_group.h"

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

    void OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void Process(float timeStep) override;
    void OnCreated() override;
    void OnUpdate() override;

private:
    void ApplyGuildState();

    engine::Ref<engine::SceneObject> m_guildlessScreenRoot, m_guildedScreenRoot;
    engine::Ref<UITabGroup> m_tabGroup;
    engine::Ref<UINotificationCounter> m_chatNotifications;
    engine::Ref<FrontEndTimer> m_requestBlockTimer;  // may be none
    std::string m_audioOnJoined = "Guild_Joined";
    std::string m_audioOnLeft = "Guild_Left";

    bool m_selectDefaultTab = true;  // once the player's guild is shown
    bool m_wasUnguilded = false;     // since a tab was chosen last
    PlayerGuildState m_playerGuildState = PlayerGuildState::Unknown;
    QM::Listening m_listening;
};
