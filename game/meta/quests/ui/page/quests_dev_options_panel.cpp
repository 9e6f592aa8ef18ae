#include "game/meta/quests/ui/page/quests_dev_options_panel.h"

#include "engine/objects/scene_object.h"

void QuestsDevOptionsPanel::Describe(engine::TypeBuilder<QuestsDevOptionsPanel>& type) {
    type.Class<engine::Component>("QuestsDevOptionsPanel");
    ENGINE_FIELDS(m_cachedDailyQuestPanel);
    type.Operation("OnOptionsButtonClicked", &QuestsDevOptionsPanel::OnOptionsButtonClicked);
    type.Operation("OnLogRandomQuestsClicked", &QuestsDevOptionsPanel::OnLogRandomQuestsClicked);
    type.Operation("OnSaveRandomQuestsToCSVClicked", &QuestsDevOptionsPanel::OnSaveRandomQuestsToCSVClicked);
    type.Operation("OnRerollQuestsClicked", &QuestsDevOptionsPanel::OnRerollQuestsClicked);
    type.Operation("OnCycleCometClicked", &QuestsDevOptionsPanel::OnCycleCometClicked);
    type.Operation("OnGainRerollPointsClicked", &QuestsDevOptionsPanel::OnGainRerollPointsClicked);
    type.Operation("OnAdvanceRerollTimerClicked", &QuestsDevOptionsPanel::OnAdvanceRerollTimerClicked);
    type.Operation("OnSignalProgressClicked", &QuestsDevOptionsPanel::OnSignalProgressClicked);
}

void QuestsDevOptionsPanel::OnCreated() {
    sceneObject().SetActive(false);
}
