#pragma once

#include "game/meta/quests/ui/page/quest_comet_panel.h"

// The developers' buttons of the page. It never shows: they do nothing in this build.
class QuestsDevOptionsPanel : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<QuestsDevOptionsPanel>& type);

    void OnCreated() override;

private:
    void OnOptionsButtonClicked() {}
    void OnLogRandomQuestsClicked() {}
    void OnSaveRandomQuestsToCSVClicked() {}
    void OnRerollQuestsClicked() {}
    void OnCycleCometClicked() {}
    void OnGainRerollPointsClicked() {}
    void OnAdvanceRerollTimerClicked() {}
    void OnSignalProgressClicked() {}

    engine::Ref<QuestCometPanel> m_cachedDailyQuestPanel;
};
