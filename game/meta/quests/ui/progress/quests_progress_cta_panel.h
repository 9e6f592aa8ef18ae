#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/canvas/rect_transform.h"
#include "game/core/messages/listening.h"
#include "game/meta/quests/model/achievements/achievement_records.h"
#include "game/ui/text/data_binding.h"
#include "game/widgets/currency/timers/front_end_timer.h"

// Home's way to the quests. It shows the quest that is nearest to its end, else such an achievement, else when new
// quests come.
class QuestsProgressCTAPanel : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<QuestsProgressCTAPanel>& type);

    enum class DisplayType { None, Quest, Achievement, JourneyQuest };
    friend const engine::EnumTable& EnumTableOf(DisplayType);

    std::string QuestTitle() const;
    std::string QuestProgressString() const;  // "3/5"
    void ForcedRefresh();
    void OnPanelClicked() const;

    void OnEnabled() override;
    void OnDisabled() override { m_listening.Stop(); }

private:
    const ::Quest* ShownGoal() const;
    void RefreshActiveQuest(const std::vector<Quest>& quests);
    void RefreshActiveAchievement(const std::vector<AchievementTier>& achievementTiers);
    void ShowGoal(const Quest& goal, DisplayType type);
    void ShowCountdown(std::int64_t rerollTime);
    void OnDailyQuestsRerollTimeReceived(std::int64_t rerollTime);
    void UpdateDisplayedType(DisplayType newType);

    engine::Ref<engine::SceneObject> m_root;  // hidden while there is neither a goal nor a countdown
    engine::Ref<engine::SceneObject> m_questsResetTimerPanel, m_activeQuestPanel;
    engine::Ref<FrontEndTimer> m_questResetTimer;
    engine::Ref<engine::RectTransform> m_progressSlider;
    engine::Ref<engine::SceneObject> m_questIcon, m_achievementIcon, m_journeyQuestIcon;

    Quest m_quest, m_achievement;
    DisplayType m_currentDisplayType = DisplayType::None;
    QM::Listening m_listening;
};
