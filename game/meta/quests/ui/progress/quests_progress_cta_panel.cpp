#include "game/meta/quests/ui/progress/quests_progress_cta_panel.h"

#include <chrono>

#include "game/meta/quests/model/achievements/achievements_provider.h"
#include "game/meta/quests/model/messages.h"
#include "game/meta/quests/model/quests/quests_provider.h"
#include "game/meta/quests/ui/page/quests_screen.h"
#include "game/meta/quests/ui/progress/goal_bar.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/parts.h"

namespace {

constexpr const char* PageOf(QuestsProgressCTAPanel::DisplayType type) {
    using enum QuestsProgressCTAPanel::DisplayType;
    switch (type) {
        case Quest:
            return QuestsScreen::c_questPageName;
        case Achievement:
            return QuestsScreen::c_achievementsPageName;
        case JourneyQuest:
            return QuestsScreen::c_journeyQuestPageName;
        default:
            return "";
    }
}

}  // namespace

const engine::EnumTable& EnumTableOf(QuestsProgressCTAPanel::DisplayType) {
    static constexpr engine::EnumMember members[] = {
        {"None", 0}, {"Quest", 1}, {"Achievement", 2}, {"JourneyQuest", 3}};
    static constexpr engine::EnumTable table{"QuestsProgressCTAPanel.DisplayType", members};
    return table;
}

void QuestsProgressCTAPanel::Describe(engine::TypeBuilder<QuestsProgressCTAPanel>& type) {
    type.Class<DataBindingView>("QuestsProgressCTAPanel");
    ENGINE_FIELDS(m_root, m_questsResetTimerPanel, m_activeQuestPanel, m_questResetTimer, m_progressSlider, m_questIcon,
                  m_achievementIcon, m_journeyQuestIcon);
    type.Member("QuestTitle", &QuestsProgressCTAPanel::QuestTitle);
    type.Member("QuestProgressString", &QuestsProgressCTAPanel::QuestProgressString);
    type.Operation("OnPanelClicked", &QuestsProgressCTAPanel::OnPanelClicked);
}

void QuestsProgressCTAPanel::OnEnabled() {
    using Self = QuestsProgressCTAPanel;
    m_listening.To(Messages::OnDailyQuestsReceived, this, &Self::RefreshActiveQuest);
    m_listening.To(Messages::OnAchievementsReceived, this, &Self::RefreshActiveAchievement);
    m_listening.To(Messages::OnDailyQuestsRerollTimeReceived, this, &Self::OnDailyQuestsRerollTimeReceived);
    m_listening.To(Messages::OnQuestProgressWidgetRefresh, this, &Self::ForcedRefresh);
    ForcedRefresh();
}

void QuestsProgressCTAPanel::ForcedRefresh() {
    RefreshActiveQuest(QuestsProvider::Instance()->CurrentQuests());
}

// --- What it shows

void QuestsProgressCTAPanel::RefreshActiveQuest(const std::vector<Quest>& quests) {
    const Quest* chosen = nullptr;
    for (const Quest& quest : quests) {
        if (quest.IsOverall() || quest.IsComplete()) continue;
        const bool mayReplace = !chosen || !chosen->IsJourney() || quest.IsJourney();
        if (!chosen || (mayReplace && quest.ProgressPercentage() > chosen->ProgressPercentage())) chosen = &quest;
    }
    if (chosen) {
        m_quest = *chosen;
        return ShowGoal(m_quest, m_quest.IsJourney() ? DisplayType::JourneyQuest : DisplayType::Quest);
    }
    UpdateDisplayedType(DisplayType::None);
    RefreshActiveAchievement(AchievementsProvider::Instance()->AchievementTiers());
}

void QuestsProgressCTAPanel::RefreshActiveAchievement(const std::vector<AchievementTier>& achievementTiers) {
    using enum DisplayType;
    if (m_currentDisplayType == DisplayType::Quest || m_currentDisplayType == JourneyQuest) return;
    const ::Quest* chosen = nullptr;
    for (const AchievementTier& tier : achievementTiers) {
        if (tier.locked || tier.claimed) continue;
        for (const ::Quest& achievement : tier.achievements) {
            if (achievement.IsComplete()) continue;
            if (!chosen || achievement.ProgressPercentage() > chosen->ProgressPercentage()) chosen = &achievement;
        }
    }
    if (chosen) {
        m_achievement = *chosen;
        return ShowGoal(m_achievement, Achievement);
    }
    m_quest = {};
    ShowPart(m_activeQuestPanel, false);
    ShowCountdown(QuestsProvider::Instance()->RerollTime());
    UpdateDisplayedType(None);
}

void QuestsProgressCTAPanel::ShowGoal(const ::Quest& goal, DisplayType type) {
    ShowPart(m_root, true);
    ShowPart(m_activeQuestPanel, true);
    ShowPart(m_questsResetTimerPanel, false);
    FillGoalBar(m_progressSlider, GoalFraction(goal.currentScore, goal.targetScore));
    UpdateDisplayedType(type);
}

void QuestsProgressCTAPanel::ShowCountdown(std::int64_t rerollTime) {
    const bool runs =
        m_questResetTimer && m_questResetTimer->Start(QM::DateTime(std::chrono::milliseconds(rerollTime)));
    ShowPart(m_questResetTimer, runs);
    ShowPart(m_questsResetTimerPanel, runs);
    ShowPart(m_root, runs);
}

void QuestsProgressCTAPanel::OnDailyQuestsRerollTimeReceived(std::int64_t rerollTime) {
    if (m_currentDisplayType == DisplayType::None) ShowCountdown(rerollTime);
}

void QuestsProgressCTAPanel::UpdateDisplayedType(DisplayType newType) {
    using enum DisplayType;
    m_currentDisplayType = newType;
    ShowPart(m_questIcon, newType == None || newType == DisplayType::Quest);
    ShowPart(m_journeyQuestIcon, newType == JourneyQuest);
    ShowPart(m_achievementIcon, newType == Achievement);
    if (newType != None) ShowPart(m_questResetTimer, false);
    RefreshBindings();
}

const ::Quest* QuestsProgressCTAPanel::ShownGoal() const {
    switch (m_currentDisplayType) {
        case DisplayType::Quest:
        case DisplayType::JourneyQuest:
            return &m_quest;
        case DisplayType::Achievement:
            return &m_achievement;
        default:
            return nullptr;
    }
}

std::string QuestsProgressCTAPanel::QuestTitle() const {
    const ::Quest* const goal = ShownGoal();
    return goal ? goal->LocalizedDescription() : std::string();
}

std::string QuestsProgressCTAPanel::QuestProgressString() const {
    const ::Quest* const goal = ShownGoal();
    return goal ? std::to_string(goal->currentScore) + "/" + std::to_string(goal->targetScore) : std::string();
}

void QuestsProgressCTAPanel::OnPanelClicked() const {
    if (const auto screens = ScreenManager::Instance())
        screens->Show<QuestsScreen>(std::string(PageOf(m_currentDisplayType)), StackInteraction::Replace);
}
