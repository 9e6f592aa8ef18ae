#include "game/meta/quests/ui/page/quests_screen.h"

#include "engine/base/process_state.h"
#include "game/core/services/tutorial_progress.h"
#include "game/meta/quests/model/achievements/achievements_provider.h"
#include "game/meta/quests/model/messages.h"
#include "game/meta/quests/model/quests/quests_provider.h"
#include "game/widgets/parts.h"

namespace {

struct LastSeenTab {
    std::string id;
};

std::string& LastTabSelectedID() {
    return engine::ProcessState<LastSeenTab>().id;
}

void ShowFromTop(const engine::Ref<SnapVerticalScrollElementToTop>& list, bool shown) {
    ShowPart(list, shown);
    if (shown) list->MoveToNormalizedPosition(1);
}

}  // namespace

void QuestsScreen::Describe(engine::TypeBuilder<QuestsScreen>& type) {
    type.Class<CorvaneCarouselScreen>("QuestsScreen");
    ENGINE_FIELDS(m_achievementNotifications, m_dailyQuestsNotifications, m_journeyQuestsNotifications, m_tabGroup,
                  m_dailyQuestScroll, m_journeyQuestScroll, m_questUI);
    type.Operation("OnTabSelected", &QuestsScreen::OnTabSelected);
}

void QuestsScreen::OnCreated() {
    CorvaneCarouselScreen::OnCreated();
    std::string& lastTab = LastTabSelectedID();
    if (!TutorialProgress::Get().IsLastSetComplete()) lastTab.clear();
    if (lastTab.empty()) return;
    m_tabGroup->SetAutoActivatePage(false);
    m_tabGroup->ActivatePage(std::string(lastTab));
}

void QuestsScreen::OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    CorvaneCarouselScreen::OnShowStarted(payload, stackInteraction);
    Messaging::Dispatch(Messages::OnRequestTriggerTutorial, "EnterQuestsScreen");
    if (!IsLocked()) Messaging::Dispatch(Messages::OnEnterQuestsScreen);
    const auto* const page = payload.As<std::string>();
    if (page && !page->empty()) m_tabGroup->ActivatePage(*page);
}

void QuestsScreen::OnHideCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    CorvaneCarouselScreen::OnHideCompleted(payload, stackInteraction);
    m_dailyQuestScroll->MoveToNormalizedPosition(1);
    m_journeyQuestScroll->MoveToNormalizedPosition(1);
    Messaging::Dispatch(Messages::OnLeaveQuestsScreen);
}

void QuestsScreen::OnTabSelected(const std::string& pageId) {
    LastTabSelectedID() = pageId;
    if (pageId != c_questPageName && pageId != c_journeyQuestPageName) return;
    ShowFromTop(m_dailyQuestScroll, pageId == c_questPageName);
    ShowFromTop(m_journeyQuestScroll, pageId == c_journeyQuestPageName);
    m_questUI->SetActiveQuestSection(pageId);
}

std::optional<QuestsScreen::NotificationDisplay> QuestsScreen::GetNotificationDisplay() const {
    const bool isTaught = TutorialProgress::Get().IsLastSetComplete();
    const auto [daily, journey] = QuestsProvider::Instance()->GetClaimableQuestCount();
    const int achievements = isTaught ? AchievementsProvider::Instance()->GetClaimableRewardsCount() : 0;
    m_dailyQuestsNotifications->SetNotificationCounterDisplay(daily);
    m_journeyQuestsNotifications->SetNotificationCounterDisplay(journey);
    m_achievementNotifications->SetNotificationCounterDisplay(achievements);
    return NotificationDisplay{isTaught ? daily + journey + achievements : 0};
}
