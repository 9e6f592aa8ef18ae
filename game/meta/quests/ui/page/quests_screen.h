#pragma once

#include <string>

#include "game/frontend/pages/carousel_screen.h"
#include "game/meta/quests/ui/page/quests_ui.h"
#include "game/ui/scrolling/snap_element_to_top.h"
#include "game/widgets/navigation/tabs/tab_group.h"

// The page of quests and achievements. Its payload is the name of a tab, as text, or nothing: then it opens the one
// that the player has seen last.
class QuestsScreen : public CorvaneCarouselScreen {
public:
    static void Describe(engine::TypeBuilder<QuestsScreen>& type);

    static constexpr const char* c_questPageName = "dailies";
    static constexpr const char* c_journeyQuestPageName = "journey";
    static constexpr const char* c_achievementsPageName = "achievements";

    std::optional<NotificationDisplay> GetNotificationDisplay() const override;  // also fills in the tabs' own
    void OnTabSelected(const std::string& pageId);

    void OnCreated() override;
    void OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnHideCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) override;

private:
    engine::Ref<UINotificationCounter> m_achievementNotifications, m_dailyQuestsNotifications,
        m_journeyQuestsNotifications;
    engine::Ref<UITabGroup> m_tabGroup;
    engine::Ref<SnapVerticalScrollElementToTop> m_dailyQuestScroll, m_journeyQuestScroll;
    engine::Ref<QuestsUI> m_questUI;
};
