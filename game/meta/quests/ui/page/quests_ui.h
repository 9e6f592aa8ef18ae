#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/canvas/rect_transform.h"
#include "game/core/messages/listening.h"
#include "game/meta/quests/ui/page/daily_quest_panel.h"
#include "game/meta/quests/ui/page/quest_comet_panel.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/currency/timers/front_end_timer.h"

// The lists of daily and of journey quests, a panel for each, beside the comet that they pay for.
class QuestsUI : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<QuestsUI>& type);

    void SetActiveQuestSection(const std::string& questSection);  // the id of its tab
    void HideQuests() const;                                      // until their intro
    void ShowQuests() const;
    void OnHelpButtonClicked() const;

    void OnCreated() override;
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    bool IsClaimRunning() const;
    void OnNewDailyQuestsReceived(const std::vector<Quest>& quests);
    void OnEnterQuestsScreen();
    void OnLeaveQuestsScreen();
    void OnDailyQuestsRerollCountReceived(int totalRerolls);
    void OnDailyQuestsRerollTimeReceived(std::int64_t rerollTime);
    void OnRerollTimerExpire() const;

    void ShowWhatMoves() const;
    void PopulateQuestList(const std::vector<Quest>& quests);
    static std::vector<Quest> ListedQuests(const std::vector<Quest>& quests);
    void Rebuild(const std::vector<Quest>& listed);
    void UpdateJourneyQuestSectionState();
    void PlayIntro();
    engine::Routine Intro(std::string section) const;

    engine::Ref<engine::SceneObject> m_loadIndicator, m_questContainerTemplate;
    engine::Ref<FrontEndTimer> m_questsResetTimer;
    engine::Ref<engine::SceneObject> m_questsResetTimerPanel;  // the timer and the words around it
    engine::Ref<QuestCometPanel> m_cometPanel;
    engine::Ref<engine::SceneObject> m_cometStage;
    engine::Ref<engine::SceneObject> m_dailyQuestListParent, m_journeyQuestListParent;
    engine::Ref<DailyQuestPanel> m_dailyQuestEntryTemplate, m_journeyQuestEntryTemplate;
    engine::Ref<engine::SceneObject> m_journeyQuestSectionLockedPanel, m_journeyQuestSectionCompletedPanel;
    engine::Ref<UIText> m_journeyQuestSectionLockedText;
    engine::Ref<engine::SceneObject> m_journeyQuestTabButton;

    std::vector<engine::Ref<engine::SceneObject>> m_dailyQuestEntryContainers, m_journeyQuestEntryContainers;
    std::vector<engine::Ref<DailyQuestPanel>> m_allQuestEntryPanels;
    std::string m_activeQuestSection;
    bool m_isEntered = false;        // the page is in sight
    bool m_missedNewQuests = false;  // they came while a claim ran
    bool m_performedInitialJourneyCompleteCheck = false;
    engine::RoutineHandle m_intro;
    QM::Listening m_listening;
};
